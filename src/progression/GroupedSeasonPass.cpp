/*
 * Joins the data of two seasons and the player's passes into one season pass, and works out from
 * the player's season points which step is current, how far it has come and how many rewards wait.
 * Step costs are read from the common track alone, so the results hold for both tracks only if
 * ValidateSeasonsData finds them alike. The position on the steps needs no pass; only
 * UntakenStepsCount reads the passes that SetUserPasses stores.
 */
#include "progression/GroupedSeasonPass.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"
#include "profile/LocalUser.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"

namespace Seasons {

// Neither season may be null: the icon's path reads the legendary id at once, and the other
// methods use both Data pointers without a check.
GroupedSeasonPass::GroupedSeasonPass(const std::shared_ptr<SeasonData>& common,
                                     const std::shared_ptr<SeasonData>& legendary)
    : _common{common, nullptr},
      _legendary{legendary, nullptr},
      _ico(Format("Gui/Icons/Seasons/Season_{0}", legendary->ID())) {}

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
  // This check has to come before the loop, which uses the common track's length to index both
  // lists.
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
    // No pass is accepted, so passing none also clears a track that had one.
    if (pass == nullptr || pass->ID() == track.Data->ID()) {
      return true;
    }
    engine::Log::Error(Format("[CombinedSeasonPass.SetUserPasses {0}] IDs are not the same! {1} and {2}!", name,
                              track.Data->ID(), pass->ID()));
    return false;
  };
  // Both passes are checked before either is stored. A wrong legendary pass therefore can't leave
  // a new common one beside the old legendary one.
  if (!belongs(_common, common, "Common") || !belongs(_legendary, legendary, "Legendary")) {
    return false;
  }
  _common.Pass = common;
  _legendary.Pass = legendary;
  return true;
}

// ---- steps

namespace {

const std::vector<SeasonData::RewardItem>& Steps(const GroupedSeasonPass::DataToPassBinder& track) {
  return track.Data->RewardItems();
}

}  // namespace

int GroupedSeasonPass::StepsCount() const {
  return static_cast<int>(Steps(_common).size());
}

int GroupedSeasonPass::GetNeededSeasonPointsForStep(int stepIndex) const {
  // StepsCount() itself is out of range: with 3 steps the valid indexes are 0 to 2.
  if (stepIndex < 0 || stepIndex >= StepsCount()) {
    engine::Log::Error(
        Format("[GroupedSeasonPass.GetNeededSeasonPointsForStep] Can't get needed season points for step index '{0}'. "
               "-1 WILL BE RETURNED! StepsCount={1}",
               stepIndex, StepsCount()));
    return -1;
  }
  return Steps(_common)[static_cast<std::size_t>(stepIndex)].NeededSeasonPointsCount;
}

int GroupedSeasonPass::CurrenStepIndex() const {
  const auto isAhead = [](const SeasonData::RewardItem& step) {
    // Having exactly the needed points counts as reached. With costs of 100, 250 and 500 and 250
    // points, the first two steps are reached and the current index is 2. The search stops at the
    // first match, so the costs must rise from step to step.
    return LocalUser::SeasonPoints() < step.NeededSeasonPointsCount;
  };
  const auto& steps = Steps(_common);
  const auto found = std::ranges::find_if(steps, isAhead);
  return found == steps.end() ? -1 : static_cast<int>(found - steps.begin());
}

int GroupedSeasonPass::PrevStepIndex() const {
  // At step 0 this is -1. When all steps are reached the current index is -1, and the limit turns
  // the resulting -2 into -1, so there is no previous step then either.
  return std::max(CurrenStepIndex() - 1, -1);
}

int GroupedSeasonPass::NextStepIndex() const {
  const int current = CurrenStepIndex();
  // The last step has no next one: with 3 steps and current index 2, 3 is past the end and the
  // result is -1.
  return current == -1 || current + 1 >= StepsCount() ? -1 : current + 1;
}

float GroupedSeasonPass::CurrentStepProgress() const {
  const int current = CurrenStepIndex();
  if (current == -1) {
    return 1;
  }
  // The first step has none before it, so its span begins at 0 points.
  const int begin = current == 0 ? 0 : GetNeededSeasonPointsForStep(current - 1);
  const int end = GetNeededSeasonPointsForStep(current);
  // With costs of 100, 250 and 500 and 300 points, the current span is 250 to 500 and the progress
  // is 50 / 250 = 0.2. While costs rise, the divisor is above 0, because the begin is reached and
  // the end isn't.
  return static_cast<float>(LocalUser::SeasonPoints() - begin) / static_cast<float>(end - begin);
}

int GroupedSeasonPass::UntakenStepsCount() const {
  // Without a common pass the count is 0, even if there is a legendary one.
  if (_common.Pass == nullptr) {
    return 0;
  }
  const int current = CurrenStepIndex();
  // Indexes start at 0, so the current index equals the number of steps reached before it; -1
  // stands for all of them.
  const int reached = current == -1 ? StepsCount() : current;
  // StepNum counts from 1, and the steps before it are the taken ones. With 4 steps reached, a
  // common pass at 3 has 4 - 2 = 2 untaken and a legendary pass at 1 has 4, so the result is 4,
  // not the sum of 6.
  const auto untaken = [reached](const UserSeasonPass& pass) { return reached - (pass.StepNum() - 1); };
  const int common = untaken(*_common.Pass);
  return _legendary.Pass == nullptr ? common : std::max(common, untaken(*_legendary.Pass));
}

engine::TimeSpan GroupedSeasonPass::TimeToEndSeason() const {
  // The result turns negative once the end date has passed, and IsSeasonOver relies on that.
  return _common.Data->EndDate().ToUtc() - UnixTime::UnixTimestampToDateTime(UnixTime::CurrentPHPTime());
}

std::string GroupedSeasonPass::Term(const char* what) const {
  // For "name" and a legendary id of 12 the key is "Seasons/name_12". Like the icon, the texts go
  // by the legendary season's id, not the common one's.
  return Format("Seasons/{0}_{1}", what, _legendary.Data->ID());
}

}  // namespace Seasons
