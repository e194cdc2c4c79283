/*
 * Serves two Android stores with one set of methods: the constructors just fill a Store record,
 * from which the shared code takes its name, boards and log prefixes. Requests go to GamePlatform
 * and their answers come back in lambdas. LoadAchievements fills _loadedAchievements, and both
 * looking up and unlocking search that list, so an id is unknown until a load has succeeded. The
 * lambdas hold a plain pointer to the platform, which therefore has to outlive its requests.
 */
#include "platform/social_platforms/AndroidSocialPlatforms.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::GamePlatform;
using engine::Log;
using engine::PlatformAchievement;

namespace SocialPlatforms {

// Boards points to a member and not to a value, so the ids are taken from the current deployment
// each time they are asked for. The initialisers have to stay in the order of Store's fields.
GooglePlayManagerSocialPlatform::GooglePlayManagerSocialPlatform()
    : AndroidSocialPlatform({.Name = "GooglePlayManagerSocialPlatform",
                             .Boards = &Deployment::GooglePlayBoards,
                             .MethodTag = "[GooglePlayManagerSocialPlatform.{0}(...)]",
                             .LoadTag = "[GooglePlayManagerSocialPlatform] LoadAchievements",
                             .ScoreTag = "GooglePlayManagerSocialPlatforms"}) {}

HuaweiSocialPlatform::HuaweiSocialPlatform()
    : AndroidSocialPlatform({.Name = "HuaweiSocialPlatform",
                             .Boards = &Deployment::HuaweiBoards,
                             .MethodTag = "[HuaweiSocialPlatform.{0}]",
                             .LoadTag = "[HuaweiSocialPlatform.LoadAchievements]",
                             .ScoreTag = "[HuaweiSocialPlatform.SubmitScore]"}) {}

// Puts the method's name in place of {0}: "[HuaweiSocialPlatform.{0}]" with "GetAchievement" gives
// "[HuaweiSocialPlatform.GetAchievement]".
std::string AndroidSocialPlatform::Tag(const char* method) const {
  return Format(_store.MethodTag, method);
}

bool AndroidSocialPlatform::IsReady() const {
  // There may be no user at all, which counts as not signed in.
  const std::optional<engine::PlatformUser> user = GamePlatform::Instance().User();
  return user && user->Authenticated;
}

void AndroidSocialPlatform::LoadAchievements() {
  if (!IsReady()) {
    Log::Warning(Format("{0} Canot load IsReady is false", _store.LoadTag));
    return;
  }
  // An answer without a list keeps the achievements of the load before. The event is raised all
  // the same, so a listener can't take it as proof of fresh data.
  GamePlatform::Instance().LoadAchievements([this](std::optional<std::vector<PlatformAchievement>> loaded) {
    if (loaded) {
      _loadedAchievements = std::move(*loaded);
    } else {
      Log::Error(Tag("OnAchievementsLoadedHandler") + " achievements is null!");
    }
    OnAchievementsLoaded();
  });
}

// The method's name serves just the warning. The result points into _loadedAchievements and holds
// only until the next load replaces the list.
const PlatformAchievement* AndroidSocialPlatform::Find(const std::string& id, const char* method) const {
  const auto found = std::ranges::find(_loadedAchievements, id, &PlatformAchievement::Id);
  if (found == _loadedAchievements.end()) {
    Log::Warning(Tag(method) + " Achievement has not been found in _loadedAchievements. achievementID=" + id);
    return nullptr;
  }
  return &*found;
}

std::any AndroidSocialPlatform::GetAchievement(const std::string& socialID) const {
  const PlatformAchievement* found = Find(socialID, "GetAchievement");
  // Copies the record, so what the caller gets survives a later load.
  return found == nullptr ? std::any() : *found;
}

void AndroidSocialPlatform::UnlockAchievement(const std::string& achievementID) {
  const PlatformAchievement* found = Find(achievementID, "UnlockAchievement");
  if (found == nullptr) {
    return;
  }
  if (found->Completed) {
    Log::Warning(Tag("UnlockAchievement") + " Achievement already completed. achievementID=" + achievementID);
    return;
  }
  // The answer may come after another load has replaced the list, when the pointer found above
  // would no longer be valid. So the id is captured by value and looked up again.
  GamePlatform::Instance().ReportProgress(achievementID, 100, [this, achievementID](bool isReported) {
    const auto reported = std::ranges::find(_loadedAchievements, achievementID, &PlatformAchievement::Id);
    if (!isReported) {
      Log::Warning(Tag("UnlockAchievement") + " Error! ReportProgress achievementID=" + achievementID);
    } else if (reported != _loadedAchievements.end()) {
      reported->Percent = 100;
    }
  });
}

void AndroidSocialPlatform::LoadLeaderboards() {
  if (IsReady()) {
    // The boards are taken from the end: kills first, then cups, then experience.
    LoadScores({ExpLeaderboardID(), CupsLeaderboardID(), KillsLeaderboardID()});
  }
}

// Asks for one board at a time: each answer calls this again with a list shorter by one, so three
// boards take three requests, and the fourth call finds the list empty and raises the event. The
// result of a request is ignored, so a board that fails doesn't stop the rest.
void AndroidSocialPlatform::LoadScores(std::vector<std::string> boards) {
  if (boards.empty()) {
    return OnLeaderboardsLoaded();
  }
  const std::string board = boards.back();
  boards.pop_back();
  GamePlatform::Instance().LoadScores(board, [this, boards](bool) { LoadScores(boards); });
}

void AndroidSocialPlatform::SubmitScore(const std::string& leaderboardID, std::int64_t score) {
  Log::Info(Format("{0} leaderboardID:{1} score:{2}", _store.ScoreTag, leaderboardID, score));
  GamePlatform::Instance().ReportScore(leaderboardID, score, [this, leaderboardID, score](bool isReported) {
    if (!isReported) {
      Log::Error(Format("{0} Error! leaderboardID={1}, score={2}", Tag("SubmitScore"), leaderboardID, score));
    }
  });
}

}  // namespace SocialPlatforms
