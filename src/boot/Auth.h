#pragma once

#include <cstdint>
#include <string>

#include "boot/AuthBase.h"
#include "data/ErrorInfo.h"

class AjaxRequest;

// Logs the device in at the web server, and keeps the result for the whole run.
class Auth {
 public:
  // The server let the player in.
  inline static engine::Event<> OnValid;
  // The server's answer is no, or no answer to work with. Without any answer it asks on.
  inline static engine::Event<ErrorInfo::CODE> OnError;

  // Ends in one of the two events.
  static void Check();
  // This device has a player at the server.
  static bool IsRegistered();
  // Forgets the registration, also in the settings: the next log-in makes a new player.
  static void Clear();

  // 0 before any log-in.
  static std::uint32_t UserID() { return _userID; }
  // Of the session. A secret.
  static const std::string& Key() { return _key; }
  static void SetSession(std::uint32_t userID, std::string key) {
    _userID = userID;
    _key = std::move(key);
  }
  // The player is bound to no account of a platform.
  static bool IsGuest() { return _isGuest; }
  static void SetIsGuest(bool isGuest) { _isGuest = isGuest; }
  static bool IsIPV6() { return _isIPV6; }

  // How this platform logs in; none before the first Check.
  static const engine::Ref<AuthBase>& CurrentAuth() { return _currentAuth; }

 private:
  static void RequestAuth(const std::string& url, const DeviceInfo& info);
  static void OnCheck(const std::string& answer, AjaxRequest& request);
  static void OnRequestFail(const std::string& error, AjaxRequest& request);
  // Why the player isn't let in; NONE when he is.
  static ErrorInfo::CODE Accept(const std::string& answer);
  static bool IsLastVersion(const std::string& version);
  static void OnAuthError(ErrorInfo::CODE code);

  inline static std::uint32_t _userID = 0;
  inline static std::string _key;
  inline static bool _isGuest = false;
  inline static bool _isIPV6 = false;
  inline static engine::Ref<AuthBase> _currentAuth;
};
