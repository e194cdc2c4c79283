#pragma once

#include <string>
#include <vector>

#include "data/config/RewardType.h"

namespace GameUI::Popups {

// One kind of reward that the player earned in a battle: what it is worth once, and as often as he earned it.
struct MedalRewardData {
  MedalRewardData(GameLogic::Reward::RewardType rt, float vcur, float rcur, float pcur, float scur, float exp,
                  int count);

  bool IsTakenPlaceReward() const;
  // Below 0 when this one stands first: places, then what brought more credits.
  int CompareTo(const MedalRewardData& other) const;

  GameLogic::Reward::RewardType Type;
  float VCur, RCur, PCur, SCur, Exp;
  float TotalVCur, TotalRCur, TotalPCur, TotalSCur, TotalExp;
  int Count;
};

struct TotalRewardsValues {
  explicit TotalRewardsValues(const std::vector<MedalRewardData>& rows);

  bool IsEmpty() const;
  // Season points count only for who has joined the current season.
  float EarnedSCur() const;
  std::string ToText() const;

  float TotalVCur = 0;
  float TotalRCur = 0;
  float TotalPCur = 0;
  float TotalExp = 0;
  float TotalSCur = 0;
};

}  // namespace GameUI::Popups
