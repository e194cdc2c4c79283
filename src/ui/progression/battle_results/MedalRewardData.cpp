/*
 * Multiplies the worth of each reward by its count and adds the rows up into the totals the tabs
 * show. Rows and totals are computed once, in their constructors, so changing a count or a price
 * afterwards doesn't update them.
 */
#include "ui/progression/battle_results/MedalRewardData.h"

#include <algorithm>

#include "engine/text/Format.h"
#include "profile/LocalUser.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"

using GameLogic::Reward::RewardType;

namespace GameUI::Popups {

MedalRewardData::MedalRewardData(RewardType rt, float vcur, float rcur, float pcur, float scur, float exp, int count)
    : Type(rt), VCur(vcur), RCur(rcur), PCur(pcur), SCur(scur), Exp(exp), Count(count) {
  const auto times = static_cast<float>(count);
  TotalVCur = vcur * times;
  TotalRCur = rcur * times;
  TotalPCur = pcur * times;
  TotalSCur = scur * times;
  TotalExp = exp * times;
}

bool MedalRewardData::IsTakenPlaceReward() const {
  // Relies on the order of RewardType: a value inserted between the ends of either range would
  // count as a place too.
  return (Type >= RewardType::End1stDM && Type <= RewardType::End8stDM) ||
         (Type >= RewardType::End1stTeamWin && Type <= RewardType::End5stTeamDraw);
}

int MedalRewardData::CompareTo(const MedalRewardData& other) const {
  // Places stand before all other rewards, however many credits those brought; only within the
  // same group are values compared.
  if (IsTakenPlaceReward() != other.IsTakenPlaceReward()) {
    return IsTakenPlaceReward() ? -1 : 1;
  }
  const auto higherFirst = [](auto own, auto others) { return own > others ? -1 : own < others ? 1 : 0; };
  return IsTakenPlaceReward() ? higherFirst(Type, other.Type) : higherFirst(TotalVCur, other.TotalVCur);
}

TotalRewardsValues::TotalRewardsValues(const std::vector<MedalRewardData>& rows) {
  for (const MedalRewardData& row : rows) {
    TotalVCur += row.TotalVCur;
    TotalRCur += row.TotalRCur;
    TotalPCur += row.TotalPCur;
    TotalExp += row.TotalExp;
    TotalSCur += row.TotalSCur;
  }
}

bool TotalRewardsValues::IsEmpty() const {
  // The raw season points count here, even for a player to whom EarnedSCur gives none.
  return TotalVCur == 0 && TotalRCur == 0 && TotalPCur == 0 && TotalExp == 0 && TotalSCur == 0;
}

float TotalRewardsValues::EarnedSCur() const {
  const auto pass = LocalUser::CurrentSeasonPass();
  // Without a current pass, or data for it, there is no season to have joined, so the points count
  // as zero.
  if (pass == nullptr || pass->Common().Data == nullptr) {
    return 0;
  }
  const auto& joined = LocalUser::Seasons();
  return std::ranges::find(joined, pass->Common().Data->ID(), &Seasons::UserSeason::ID) != joined.end() ? TotalSCur : 0;
}

std::string TotalRewardsValues::ToText() const {
  return Format(
      "[TotalRewardsValues] IsEmpty={0}, TotalVCur={1}, TotalRCur={2}, TotalPCur={3}, TotalExp={4}, TotalSCur={5}",
      IsEmpty(), TotalVCur, TotalRCur, TotalPCur, TotalExp, TotalSCur);
}

}  // namespace GameUI::Popups
