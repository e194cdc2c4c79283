#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/services/GamePlatform.h"

namespace SocialPlatforms {

// The phone platform's own achievements, which follow those of the game.
class BaseSocialPlatform {
 public:
  virtual ~BaseSocialPlatform() = default;

  // Doesn't come while the player isn't signed in.
  engine::Event<> OnAchievementsLoaded;

  // For log lines.
  virtual const char* Name() const = 0;
  // The player is signed in.
  virtual bool IsReady() const = 0;
  virtual void Init() {}
  virtual void LoadAchievements() = 0;
  // These two know what was loaded last.
  virtual std::optional<engine::PlatformAchievement> GetAchievement(std::string_view socialID) const = 0;
  virtual void UnlockAchievement(const std::string& achievementID) = 0;
};

}  // namespace SocialPlatforms

class SocialPlatformFactory {
 public:
  static SocialPlatforms::BaseSocialPlatform& Get();
};
