#pragma once

#include <functional>
#include <memory>

#include "data/json/UserInfo.h"
#include "engine/reflect/Enum.h"

namespace GameLogic::JSON {
struct JSON_GameDailyBonusEvent;
}

NAMED_ENUM(GameEventType, None = 0, NewLevel = 10, AddBattleChest = 16)

// Something that happened to the player and that the web server wants confirmed.
class GameEvent : public std::enable_shared_from_this<GameEvent> {
 public:
  using Record = GameLogic::JSON::JSON_LocalUserTotalInfo::JSON_Event;
  enum class Result { Confirmed, Refused, Unknown };
  using Handler = std::function<void(Result result, const std::string& text)>;

  explicit GameEvent(const Record& json) : GameEvent(json.uid, json.i, static_cast<GameEventType>(json.et)) {}
  virtual ~GameEvent() = default;

  int UserID() const { return _userID; }
  int EventID() const { return _eventID; }
  GameEventType Type() const { return _type; }
  // The confirmation has ended, well or not.
  bool IsProcessed() const { return _isProcessed; }
  void SetProcessed() { _isProcessed = true; }
  // Those of a type are sorted by it.
  virtual int Order() const { return 0; }

  // Tells the web server, and hands its answer to the game-logic server. Unknown means that no server could be reached,
  // or that it still wants the confirmation. What this gives exists until the handler was called; none when the event
  // is being confirmed already, and the handler hears nothing.
  std::weak_ptr<void> Confirm(Handler onDone);
  virtual std::string ToText() const;

 protected:
  GameEvent(int userID, int eventID, GameEventType type) : _userID(userID), _eventID(eventID), _type(type) {}

  // Behind the address.
  virtual std::string ConfirmationParameters() const;
  // What the player gets. When the player's record was loaded after the confirmation, the rewards are in it already.
  virtual void OnConfirmed(bool areRewardsLoaded);

 private:
  int _userID;
  int _eventID;
  GameEventType _type;
  bool _isProcessed = false;
};

// The player reached a level.
class GameNewLvlEvent : public GameEvent {
 public:
  // Throws ParseError for bad data; without any the level is 0.
  explicit GameNewLvlEvent(const Record& json);

  int Level() const { return _level; }
  int Order() const override { return _level; }
  // The one to show after this one was confirmed, or none.
  const std::shared_ptr<GameNewLvlEvent>& NextNewLvlEvent() const { return _next; }
  // The player watched the advert for it, which the server rewards.
  bool ShowedAds() const { return _showedAds; }
  void SetShowedAds(bool value) { _showedAds = value; }
  std::string ToText() const override;

 protected:
  std::string ConfirmationParameters() const override;
  void OnConfirmed(bool areRewardsLoaded) override;

 private:
  int _level = 0;
  bool _showedAds = false;
  std::shared_ptr<GameNewLvlEvent> _next;
};

// A battle gave the player a chest. The game itself doesn't use it.
class GameAddBattleChestEvent : public GameEvent {
 public:
  using GameEvent::GameEvent;
  std::string ToText() const override;
};

// A gift for each day of play. No server sends it any more with the player's record.
class GameDailyBonusEvent : public GameEvent {
 public:
  explicit GameDailyBonusEvent(const GameLogic::JSON::JSON_GameDailyBonusEvent& json);

  int Day() const { return _day; }
  int VCur() const { return _vCur; }
  int RCur() const { return _rCur; }
  bool IsX2() const { return _isX2; }
  // Twice as much, from then on.
  void SetDouble(bool isDouble);
  std::string ToText() const override;

 protected:
  std::string ConfirmationParameters() const override;
  void OnConfirmed(bool areRewardsLoaded) override;

 private:
  int _day = 0;
  int _vCur = 0;
  int _rCur = 0;
  bool _isX2 = false;
  int _bonusMultyplier = 1;
};
