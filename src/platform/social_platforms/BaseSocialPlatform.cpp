/*
 * Forwards the availability check and the two built-in screens to GamePlatform, and chooses the
 * platform that the game gets from the factory.
 */
#include "platform/social_platforms/BaseSocialPlatform.h"

#include "platform/social_platforms/AndroidSocialPlatforms.h"

bool SocialPlatforms::BaseSocialPlatform::IsAvailable() {
  return engine::GamePlatform::Instance().IsAvailable();
}

void SocialPlatforms::BaseSocialPlatform::ShowAchievementsUI() {
  engine::GamePlatform::Instance().ShowAchievements();
}

void SocialPlatforms::BaseSocialPlatform::ShowLeaderboardsUI() {
  engine::GamePlatform::Instance().ShowLeaderboards();
}

// Hands out the singleton itself, so callers don't own it.
SocialPlatforms::BaseSocialPlatform& SocialPlatformFactory::Get() {
  return SocialPlatforms::GooglePlayManagerSocialPlatform::Instance();
}
