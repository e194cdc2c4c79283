/*
 * Posts the player's experience, trophies and kills to the leaderboards of the current social
 * platform. SubscribeToUsersEvents ties one lasting object to the change events and posts the
 * current values at once; each handler then passes its total to Submit. Submit compares it with
 * the score kept in the settings, and stores the new one only after handing it to the platform.
 */
#include "progression/LeaderboardsHelper.h"

#include "engine/core/Log.h"
#include "engine/settings/Settings.h"
#include "foundation/ExceptionAnalytic.h"
#include "platform/social_platforms/BaseSocialPlatform.h"
#include "profile/LocalUser.h"

using engine::Log;
using SocialPlatforms::BaseSocialPlatform;

namespace {

struct Total {
  const char* Key;
  // A pointer to a method rather than an id, because the board's id comes from whichever platform
  // is in use when the score is sent.
  std::string (BaseSocialPlatform::*Board)() const;
  const char* Method;
  const char* Name;
};

void Submit(const Total& total, int score) {
  // Only an equal score is skipped. A lower one, such as 90 trophies after 100, is posted as well.
  if (score == engine::Settings::GetInt(total.Key)) {
    return;
  }
  Log::Info(Format("[LeaderboardsHelper.{0}(long score = {1})]", total.Method, score));
  BaseSocialPlatform& platform = SocialPlatformFactory::Get();
  // The score isn't stored on this path, so the same value is tried again at the next change or
  // start.
  if (!platform.IsReady()) {
    Log::Warning(Format("Cannot send Leaderboard {0} Scores. IsReady={1}", total.Name, false));
    return;
  }
  platform.SubmitScore((platform.*total.Board)(), score);
  engine::Settings::SetInt(total.Key, score);
}

}  // namespace

void LeaderboardsHelper::Init() {
  try {
    SubscribeToUsersEvents();
  } catch (const engine::Error& error) {
    ExceptionAnalytic::Instance().AddException("[LeaderboardsHelper.Init()] Exception! Msg={0}, StackTrace={1}",
                                               error.Message(), error.StackTrace());
  }
}

void LeaderboardsHelper::SubscribeToUsersEvents() {
  // The events keep a pointer to this object, so it is static and outlives this call.
  static LeaderboardsHelper ear;
  // The exchange sets the flag and gives its old value, so the handlers are added on the first
  // call only. Added twice, they would run twice for each change.
  if (!std::exchange(ear._isSubscribedToUsersEvents, true)) {
    LocalUser::OnExpChangedEvent.Add(&ear, &LeaderboardsHelper::OnUserExpChagned);
    LocalUser::OnTrophiesChangedEvent.Add(&ear, &LeaderboardsHelper::OnUserTrophiesChanged);
    StatisticManager::OnUserHasBeenUpdatedEvent.Add(&ear,
                                                    &LeaderboardsHelper::StatisticManager_OnUserHasBeenUpdatedEvent);
  }
  // These run on repeated calls too. They post what changed before the subscription, and retry
  // scores that the platform wasn't ready for.
  ear.OnUserExpChagned();
  ear.OnUserTrophiesChanged();
  ear.StatisticManager_OnUserHasBeenUpdatedEvent(StatisticManager::Instance().LocalUserAdvanced());
}

void LeaderboardsHelper::OnUserExpChagned() {
  SubmitExpScore(LocalUser::Exp());
}

void LeaderboardsHelper::OnUserTrophiesChanged() {
  SubmitCupsScore(LocalUser::Trophies());
}

// A record that is still on its way is nobody's.
void LeaderboardsHelper::StatisticManager_OnUserHasBeenUpdatedEvent(const StatisticManager::Rating& updatedUser) {
  // The event passes a record along, and only the one with the player's own id may reach the
  // player's board.
  if (updatedUser != nullptr && updatedUser->UserID() == LocalUser::UserID()) {
    SubmitKillsScore(static_cast<int>(updatedUser->Kill));
  }
}

void LeaderboardsHelper::SubmitExpScore(int score) {
  Submit({"LBH_EXP_SCORE", &BaseSocialPlatform::ExpLeaderboardID, "SubmitExpScore", "Exp"}, score);
}

void LeaderboardsHelper::SubmitCupsScore(int score) {
  Submit({"LBH_CUP_SCORE", &BaseSocialPlatform::CupsLeaderboardID, "SubmitCupsScore", "Cups"}, score);
}

void LeaderboardsHelper::SubmitKillsScore(int score) {
  Submit({"LBH_KILL_SCORE", &BaseSocialPlatform::KillsLeaderboardID, "SubmitKillsScore", "Kill"}, score);
}

void LeaderboardsHelper::ShowLeaderboardsUI() {
  SocialPlatformFactory::Get().ShowLeaderboardsUI();
}
