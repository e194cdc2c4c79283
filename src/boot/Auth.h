#pragma once

#include <cstdint>
#include <string>

// The log-in of this device, kept for the whole run.
class Auth {
 public:
  // 0 before any log-in.
  static std::uint32_t UserID() { return _userID; }
  // Of the session. A secret.
  static const std::string& Key() { return _key; }
  static void SetSession(std::uint32_t userID, std::string key) {
    _userID = userID;
    _key = std::move(key);
  }

 private:
  inline static std::uint32_t _userID = 0;
  inline static std::string _key;
};
