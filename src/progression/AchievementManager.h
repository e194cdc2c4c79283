#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "data/config/RewardType.h"
#include "engine/core/OrderedMap.h"
#include "engine/realtime/Values.h"
#include "foundation/Singleton.h"

namespace GameLogic::JSON {
struct JSON_AchievementBase;
}

// A goal that the web server sets. The digits of its code carry its type, family and grade.
class Achievement {
 public:
  NAMED_ENUM_IN_CLASS_OF(AchievementType, std::uint8_t, None, Kill, GameMode, Buy, KillZombie, Medal)
  NAMED_ENUM_IN_CLASS(RewardType, NONE, ACHIEVEMENT_REWARD_VCUR, ACHIEVEMENT_REWARD_RCUR, ACHIEVEMENT_REWARD_CHEST_TYPE,
                      ACHIEVEMENT_REWARD_MEDAL)

  // Throws ParseError for a code that is no number.
  explicit Achievement(const GameLogic::JSON::JSON_AchievementBase& json);

  int ID() const { return _id; }
  std::int64_t CodeID() const { return _code; }
  // Its family: the code without the grade.
  std::int64_t CodeSubID() const { return _code / 100; }
  int Grade() const { return static_cast<int>(_code % 100); }
  AchievementType Type() const { return static_cast<AchievementType>(_code / 10'000'000'000); }
  const std::string& SystemName() const { return _systemName; }
  bool Enabled() const { return _enabled; }
  // The player level from which it is offered.
  int UserLvl() const { return _userLevel; }
  int MaxValue() const { return _maxValue; }
  RewardType RType() const { return _rewardType; }
  // An amount, a chest type or a medal.
  int Reward() const { return _reward; }

  // Of MaxValue.
  int Value() const { return _value; }
  bool IsCompleted() const { return _isCompleted; }
  void SetProgress(int value, bool isCompleted) {
    _value = value;
    _isCompleted = isCompleted;
  }

 private:
  int _id;
  std::int64_t _code;
  std::string _systemName;
  bool _enabled;
  int _userLevel;
  int _maxValue;
  RewardType _rewardType;
  int _reward;
  int _value = 0;
  bool _isCompleted = false;
};

class AchievementManager : public Singleton<AchievementManager> {
 public:
  // Throws InvalidOperation for an empty list and a repeated id.
  void InitBaseList(const std::vector<GameLogic::JSON::JSON_AchievementBase>& json);
  // By id, in the server's order.
  const engine::OrderedMap<int, std::shared_ptr<Achievement>>& BaseAchievementsList() const { return _achievements; }
  // With what the game-logic server counted: the id of each achievement and its table.
  void Update(const engine::Table& progress);

 private:
  engine::OrderedMap<int, std::shared_ptr<Achievement>> _achievements;
};
