/*
 * Holds a user's public data and online status. Derived classes may set the data directly, but the
 * status is private and goes through SetOnlineStatus.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/reflect/Enum.h"

// The order matters: SetOnlineStatus takes InBattle for the highest known value, so a status added
// after it needs a new bound there.
NAMED_ENUM_OF(UserOnlineStatus, std::uint8_t, Offline, Online, InBattle)

// What everybody may know of a user.
class Player {
 public:
  Player() = default;
  Player(int userID, std::string name, int level, int trophies)
      : _userID(userID), _name(std::move(name)), _level(level), _trophies(trophies) {}
  virtual ~Player() = default;

  int UserID() const { return _userID; }
  const std::string& Name() const { return _name; }
  int Level() const { return _level; }
  int Trophies() const { return _trophies; }
  virtual UserOnlineStatus OnlineStatus() const { return _onlineStatus; }
  // Whose status only newer clients know is there, and may be called.
  virtual void SetOnlineStatus(UserOnlineStatus status) {
    // A received 3, one above InBattle, becomes Online.
    _onlineStatus = status > UserOnlineStatus::InBattle ? UserOnlineStatus::Online : status;
  }
  virtual std::string ToText() const;

 protected:
  int _userID = 0;
  std::string _name;
  int _level = 0;
  int _trophies = 0;

 private:
  UserOnlineStatus _onlineStatus = UserOnlineStatus::Offline;
};
