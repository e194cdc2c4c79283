#include "progression/GroupedSeasonPass.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"

namespace Seasons {

bool GroupedSeasonPass::ValidateSeasonsData() const {
  const SeasonData& common = *_common.Data;
  const SeasonData& legendary = *_legendary.Data;
  const auto fail = [&](const char* format, auto commonValue, auto legendaryValue) {
    engine::Log::Error(Format(format, common.ID(), commonValue, legendary.ID(), legendaryValue));
    return false;
  };
  if (common.GroupID() != legendary.GroupID()) {
    return fail("ERROR! [CombinedSeasonPass.ValidateSeasonsData] Group IDs are not the same! {0}=>{1}, {2}=>{3}",
                common.GroupID(), legendary.GroupID());
  }
  const auto& commonSteps = common.RewardItems();
  const auto& legendarySteps = legendary.RewardItems();
  if (commonSteps.size() != legendarySteps.size()) {
    return fail(
        "ERROR! [CombinedSeasonPass.ValidateSeasonsData] Lengths of two seasons are not the same! {0}=>{1}, {2}=>{3}",
        commonSteps.size(), legendarySteps.size());
  }
  for (std::size_t i = 0; i < commonSteps.size(); ++i) {
    if (commonSteps[i].NeededSeasonPointsCount != legendarySteps[i].NeededSeasonPointsCount) {
      return fail(
          "ERROR! [CombinedSeasonPass.ValidateSeasonsData] NeededSeasonPointsCount values are not the same, but must "
          "be! ID:{0}=>V:{1}, ID:{2}=>V:{3}",
          commonSteps[i].NeededSeasonPointsCount, legendarySteps[i].NeededSeasonPointsCount);
    }
  }
  return true;
}

bool GroupedSeasonPass::SetUserPasses(const std::shared_ptr<UserSeasonPass>& common,
                                      const std::shared_ptr<UserSeasonPass>& legendary) {
  const auto belongs = [](const DataToPassBinder& track, const std::shared_ptr<UserSeasonPass>& pass,
                          const char* name) {
    if (pass == nullptr || pass->ID() == track.Data->ID()) {
      return true;
    }
    engine::Log::Error(Format("[CombinedSeasonPass.SetUserPasses {0}] IDs are not the same! {1} and {2}!", name,
                              track.Data->ID(), pass->ID()));
    return false;
  };
  if (!belongs(_common, common, "Common") || !belongs(_legendary, legendary, "Legendary")) {
    return false;
  }
  _common.Pass = common;
  _legendary.Pass = legendary;
  return true;
}

}  // namespace Seasons
