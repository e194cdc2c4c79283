#pragma once

#include <cstdint>
#include <string>

#include "data/catalogue/Icon.h"
#include "data/config/RewardType.h"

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
  // What it counts in battles, when it is of the type Medal.
  GameLogic::Reward::RewardType RewardMedalType() const;
  const std::string& SystemName() const { return _systemName; }
  // Terms.
  std::string Name() const { return "Achivements/ach" + std::to_string(_code) + "name"; }
  std::string Description() const { return "Achivements/ach" + std::to_string(_code) + "desc"; }
  // None when there is no such picture.
  engine::Ref<engine::Texture> Ico() const { return _ico.Get(); }
  void UnloadIcon() { _ico.Unload(); }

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
  bool HasTakenReward() const { return _hasTakenReward; }
  void SetHasTakenReward(bool value) { _hasTakenReward = value; }
  // The reward can be taken.
  bool IsDone() const { return _isCompleted && !_hasTakenReward; }
  // The player was told that it is completed.
  bool IsInspectedByUser() const { return _isInspected; }
  void SetInspectedByUser(bool value) { _isInspected = value; }

  // Orders by code.
  int CompareTo(const Achievement& other) const { return (_code > other._code) - (_code < other._code); }
  std::string ToText() const;

 private:
  int _id;
  std::int64_t _code;
  std::string _systemName;
  Icon _ico;
  bool _enabled;
  int _userLevel;
  int _maxValue;
  RewardType _rewardType;
  int _reward;
  int _value = 0;
  bool _isCompleted = false;
  bool _hasTakenReward = false;
  bool _isInspected = false;
};
