/*
 * Declares the social platform that works from the achievements loaded last, so lookups and
 * unlocks depend on an earlier successful load.
 */
#pragma once

#include "foundation/Singleton.h"
#include "platform/BaseSocialPlatform.h"

namespace SocialPlatforms {

// Never signs in by itself: the log-in does.
class GooglePlayManagerSocialPlatform : public BaseSocialPlatform, public Singleton<GooglePlayManagerSocialPlatform> {
 public:
  const char* Name() const override { return "GooglePlayManagerSocialPlatform"; }
  bool IsReady() const override;
  void LoadAchievements() override;
  std::optional<engine::PlatformAchievement> GetAchievement(std::string_view socialID) const override;
  void UnlockAchievement(const std::string& achievementID) override;

 private:
  const engine::PlatformAchievement* Find(std::string_view id, std::string_view method) const;

  // Empty until the first load succeeds. Each later success replaces it whole, which ends the life
  // of pointers from Find.
  std::vector<engine::PlatformAchievement> _loadedAchievements;
};

}  // namespace SocialPlatforms
