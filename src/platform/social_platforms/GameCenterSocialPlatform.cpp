/*
 * Serves achievements and leaderboards through GamePlatform, with answers that can be cut off by
 * Dispose. A successful load of achievements fills _templates, which lookups search and without
 * which IsReady stays false. Leaderboards are requested together and their answers counted, and
 * the last one raises the closing event.
 */
#include "platform/social_platforms/GameCenterSocialPlatform.h"

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/web/Deployment.h"

using engine::GamePlatform;
using engine::Log;

namespace SocialPlatforms {
namespace {

// Joins the app's package id and the deployment's suffix with a dot: "a.b" and "kills" give
// "a.b.kills".
std::string BoardID(std::string LeaderboardIds::* suffix) {
  return engine::App::PackageId() + "." + Deployment::Current().GameCenterBoards.*suffix;
}

}  // namespace

// Notes the number of disposals at the time of the request and compares it when the answer comes:
// asked at 0, answered after one Dispose at 1, the answer is dropped. Requests made after Dispose
// are heard again. The return type is deduced, so this definition has to stay above the methods
// that use it.
template <class Handler>
auto GameCenterSocialPlatform::Heard(Handler handler) {
  return [this, handler, disposals = _disposals](auto answer) {
    if (disposals == _disposals) {
      handler(std::move(answer));
    }
  };
}

bool GameCenterSocialPlatform::IsReady() const {
  const std::optional<engine::PlatformUser> user = GamePlatform::Instance().User();
  // A loaded but empty list is enough here, as just the presence of _templates is tested.
  return GamePlatform::Instance().IsInitialised() && user && user->Authenticated && _templates;
}

void GameCenterSocialPlatform::LoadAchievements() {
  GamePlatform::Instance().LoadAchievements(Heard([this](auto loaded) {
    if (!loaded) {
      Log::Error("[GameCenterSocialPlatform.OnAchievementsLoadedHandler(Result)] Fail! Error: code=null, msg=");
      // Keeps the list of an earlier load and raises no event, so after a failed first load the
      // platform isn't ready.
      return;
    }
    _templates = std::move(loaded);
    OnAchievementsLoaded();
  }));
}

// The result is empty both before the first load and for an unknown id.
std::any GameCenterSocialPlatform::GetAchievement(const std::string& socialID) const {
  if (_templates) {
    const auto found = std::ranges::find(*_templates, socialID, &engine::PlatformAchievement::Id);
    if (found != _templates->end()) {
      return AchievementTemplateWrapper(*found);
    }
  }
  return {};
}

void GameCenterSocialPlatform::UnlockAchievement(const std::string& achievementID) {
  GamePlatform::Instance().ReportProgress(achievementID, 100, nullptr);
}

std::string GameCenterSocialPlatform::KillsLeaderboardID() const {
  return BoardID(&LeaderboardIds::Kills);
}

std::string GameCenterSocialPlatform::CupsLeaderboardID() const {
  return BoardID(&LeaderboardIds::Cups);
}

std::string GameCenterSocialPlatform::ExpLeaderboardID() const {
  return BoardID(&LeaderboardIds::Exp);
}

void GameCenterSocialPlatform::LoadLeaderboards() {
  // Has to equal the number of ids in the loop below, or the closing event comes too early or not
  // at all.
  constexpr int BOARDS = 3;
  OnLeaderboardsLoaded();
  // Reset before the first request, so that an answer that comes at once is counted too.
  _loadedLeaderboardsCount = 0;
  try {
    for (const std::string& board : {KillsLeaderboardID(), ExpLeaderboardID(), CupsLeaderboardID()}) {
      const auto onLoaded = [this, board](bool isLoaded) {
        if (!isLoaded) {
          Log::Error(
              Format("[GameCenterSocialPlatform.OnLeaderboardInfoLoadedHandler] Fail! Leaderboard Error=null, Title=, "
                     "Identifier={0}, Description=",
                     board));
        }
        // A failed board counts as well: the event comes with the third answer, whatever the
        // results.
        if (++_loadedLeaderboardsCount == BOARDS) {
          OnLeaderboardsLoaded();
        }
      };
      GamePlatform::Instance().LoadScores(board, Heard(onLoaded));
    }
  } catch (const engine::Error& error) {
    // A throw ends the loop, so the boards after it aren't requested and the count stays below
    // three.
    Log::Error(
        Format("[GameCenterSocialPlatform.LoadLeaderboards()] Exception has been caught while requeesting. Exception "
               "msg={0}, stacktrace={1}",
               error.Message(), error.StackTrace()));
  }
}

void GameCenterSocialPlatform::SubmitScore(const std::string& leaderboardID, std::int64_t score) {
  const auto onSubmitted = [](bool isReported) {
    if (!isReported) {
      Log::Error("[GameCenterSocialPlatform.OnScoreSubmittedHandler] Fail! Error: code=null, msg=");
    }
  };
  GamePlatform::Instance().ReportScore(leaderboardID, score, Heard(onSubmitted));
}

}  // namespace SocialPlatforms
