#pragma once

#include "data/json/UserInfo.h"

enum class GameEventType { None = 0, NewLevel = 10, AddBattleChest = 16 };

// Something that happened to the player and that the web server wants confirmed.
class GameEvent {
 public:
  using Record = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_Event;

  explicit GameEvent(const Record& json)
      : _userID(json.uid), _eventID(json.i), _type(static_cast<GameEventType>(json.et)) {}
  virtual ~GameEvent() = default;

  int UserID() const { return _userID; }
  int EventID() const { return _eventID; }
  GameEventType Type() const { return _type; }
  // Those of a type are sorted by it.
  virtual int Order() const { return 0; }

 private:
  int _userID;
  int _eventID;
  GameEventType _type;
};

// The player reached a level.
class GameNewLvlEvent : public GameEvent {
 public:
  // Throws ParseError for bad data; without any the level is 0.
  explicit GameNewLvlEvent(const Record& json);
  int Level() const { return _level; }
  int Order() const override { return _level; }

 private:
  int _level = 0;
};
