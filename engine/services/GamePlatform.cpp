/*
 * Plays a sign-in service from values held in memory. Initialise has to come before Authenticate,
 * and the signed-in state that this sets decides what the other requests yield. Results are
 * settled during the call and delivered through PostToMainThread.
 */
#include "engine/services/GamePlatform.h"

#include "engine/core/Frame.h"
#include "engine/core/Log.h"

namespace engine {

std::shared_ptr<GamePlatform> GamePlatform::StandIn() {
  return std::make_shared<DesktopPlatform>();
}

// Takes an empty callback as a wish for no answer.
void DesktopPlatform::Answer(Done done, bool result) const {
  if (done != nullptr) {
    PostToMainThread([done = std::move(done), result] { done(result); });
  }
}

void DesktopPlatform::Initialise(bool, Done done) {
  _initialised = true;
  Answer(std::move(done), true);
}

void DesktopPlatform::Authenticate(Done done) {
  // Computed anew each time, so a call while Known is empty also ends an earlier sign-in.
  _signedIn = _initialised && Known.has_value();
  Answer(std::move(done), _signedIn);
}

void DesktopPlatform::SignOut() {
  _signedIn = false;
}

std::optional<PlatformUser> DesktopPlatform::User() const {
  // A copy is marked as authenticated; Known itself stays as it was set.
  std::optional<PlatformUser> user = _signedIn ? Known : std::nullopt;
  if (user) {
    user->Authenticated = true;
  }
  return user;
}

void DesktopPlatform::RequestIdentity(std::function<void(std::optional<IdentitySignature>)> done) {
  PostToMainThread([done = std::move(done), identity = _signedIn ? Identity : std::nullopt] { done(identity); });
}

void DesktopPlatform::LoadAchievements(std::function<void(std::optional<std::vector<PlatformAchievement>>)> done) {
  // None means not signed in, while an empty list means signed in without achievements.
  std::optional<std::vector<PlatformAchievement>> list;
  if (_signedIn) {
    list = Achievements;
  }
  PostToMainThread([done = std::move(done), list = std::move(list)] { done(list); });
}

void DesktopPlatform::ReportProgress(const std::string& achievement, double percent, Done done) {
  bool found = false;
  for (PlatformAchievement& known : Achievements) {
    if (_signedIn && known.Id == achievement) {
      found = true;
      known.Percent = percent;
      // Follows the latest report, not the highest: 100 completes it, and a later 40 makes it
      // incomplete again.
      known.Completed = percent >= 100;
      known.LastReported = Time::UtcNow();
    }
  }
  // False when signed out as well as for an unknown id.
  Answer(std::move(done), found);
}

void DesktopPlatform::ReportScore(const std::string& leaderboard, std::int64_t score, Done done) {
  if (_signedIn) {
    // Every report is added, also a lower or repeated score; no best one is picked.
    Scores.emplace_back(leaderboard, score);
  }
  Answer(std::move(done), _signedIn);
}

void DesktopPlatform::LoadScores(const std::string&, Done done) {
  Answer(std::move(done), _signedIn);
}

void DesktopPlatform::ShowAchievements() {
  Log::Info("[Platform] There is no screen of achievements on a desktop");
}

void DesktopPlatform::ShowLeaderboards() {
  Log::Info("[Platform] There is no screen of leaderboards on a desktop");
}

}  // namespace engine
