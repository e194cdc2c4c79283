#pragma once

#include "progression/Quest.h"

namespace Quests {

// One of the player's daily quests.
class ActiveQuest : public Quest {
 public:
  NAMED_ENUM_IN_CLASS(QuestState, None = -1, InProgress = 0, Rewarded = 1)

  ActiveQuest(const Quest& quest, std::uint8_t index, QuestState state, std::int16_t currentValue)
      : Quest(quest), _index(index), _state(state), _currentValue(currentValue) {}

  // Its place among them, from 0.
  std::uint8_t Index() const { return _index; }
  QuestState State() const { return _state; }
  // Of TargetValue. May go beyond it.
  std::int16_t CurrentValue() const { return _currentValue; }
  bool IsCompleted() const { return _currentValue >= TargetValue(); }

  void AddValue(int value);
  void ResetValue() { _currentValue = 0; }
  void OnRewardHasBeenTaken() { _state = QuestState::Rewarded; }
  using Quest::SetReward;

 private:
  std::uint8_t _index;
  QuestState _state;
  std::int16_t _currentValue;
};

}  // namespace Quests
