/*
 * Keeps a local copy of the platform's achievements and answers from it. LoadAchievements fills
 * the copy and raises OnAchievementsLoaded; GetAchievement and UnlockAchievement look ids up there
 * through Find, so before a successful load they find nothing. An unlock is reported to the
 * platform first and noted in the copy when that succeeded.
 */
#include "platform/GooglePlayManagerSocialPlatform.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/text/Format.h"

using engine::GamePlatform;
using engine::Log;
using engine::PlatformAchievement;

SocialPlatforms::BaseSocialPlatform& SocialPlatformFactory::Get() {
  return SocialPlatforms::GooglePlayManagerSocialPlatform::Instance();
}

namespace SocialPlatforms {

// No user and a user who isn't authenticated both count as not signed in.
bool GooglePlayManagerSocialPlatform::IsReady() const {
  const std::optional<engine::PlatformUser> user = GamePlatform::Instance().User();
  return user && user->Authenticated;
}

void GooglePlayManagerSocialPlatform::LoadAchievements() {
  if (!IsReady()) {
    Log::Warning("[GooglePlayManagerSocialPlatform] LoadAchievements Canot load IsReady is false");
    return;
  }
  GamePlatform::Instance().LoadAchievements([this](std::optional<std::vector<PlatformAchievement>> loaded) {
    // A failed load keeps the earlier list and raises no event.
    if (!loaded) {
      Log::Warning("[GooglePlayManagerSocialPlatform] The achievements could not be loaded");
      return;
    }
    // Replaced before the event, so that listeners already find the new achievements.
    _loadedAchievements = std::move(*loaded);
    OnAchievementsLoaded();
  });
}

// The pointer leads into _loadedAchievements and is good until the next load replaces the list.
// The method name serves the warning alone.
const PlatformAchievement* GooglePlayManagerSocialPlatform::Find(std::string_view id, std::string_view method) const {
  const auto found = std::ranges::find(_loadedAchievements, id, &PlatformAchievement::Id);
  if (found == _loadedAchievements.end()) {
    Log::Warning(
        Format("[GooglePlayManagerSocialPlatform.{0}(...)] Achievement has not been found in _loadedAchievements. "
               "achievementID={1}",
               method, id));
    return nullptr;
  }
  return &*found;
}

std::optional<PlatformAchievement> GooglePlayManagerSocialPlatform::GetAchievement(std::string_view socialID) const {
  const PlatformAchievement* found = Find(socialID, "GetAchievement");
  // Hands out a copy, which a later load can't invalidate.
  return found == nullptr ? std::nullopt : std::optional(*found);
}

void GooglePlayManagerSocialPlatform::UnlockAchievement(const std::string& achievementID) {
  const PlatformAchievement* found = Find(achievementID, "UnlockAchievement");
  if (found == nullptr) {
    return;
  }
  if (found->Completed) {
    Log::Warning(
        Format("[GooglePlayManagerSocialPlatform.UnlockAchievement(...)] Achievement already completed. "
               "achievementID={0}",
               achievementID));
    return;
  }
  // The id is captured by value, and not the pointer found above, because the answer may come
  // after another load.
  GamePlatform::Instance().ReportProgress(achievementID, 100, [this, achievementID](bool isReported) {
    if (!isReported) {
      Log::Warning(
          Format("[GooglePlayManagerSocialPlatform.UnlockAchievement(...)] Error! ReportProgress achievementID={0}",
                 achievementID));
      return;
    }
    // Searched again for the same reason; if the new list lacks the achievement, there is nothing
    // to note.
    const auto reported = std::ranges::find(_loadedAchievements, achievementID, &PlatformAchievement::Id);
    if (reported != _loadedAchievements.end()) {
      reported->Percent = 100;
    }
  });
}

}  // namespace SocialPlatforms
