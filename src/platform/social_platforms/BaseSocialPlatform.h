#pragma once

#include <any>
#include <cstdint>
#include <string>

#include "engine/core/Event.h"

namespace SocialPlatforms {

// The phone platform's own achievements and leaderboards, which follow those of the game. None signs in by itself: the
// log-in does. What fails is logged, and not tried again.
class BaseSocialPlatform {
 public:
  virtual ~BaseSocialPlatform() = default;

  // They don't come while the player isn't signed in.
  engine::Event<> OnAchievementsLoaded;
  engine::Event<> OnLeaderboardsLoaded;

  // For log lines.
  virtual const char* Name() const = 0;
  // False on a device without it, where its screens never open.
  static bool IsAvailable();
  // The player is signed in.
  virtual bool IsReady() const = 0;
  virtual void Init() {}
  // Answers that are on their way are not heard.
  virtual void Dispose() {}

  virtual void LoadAchievements() = 0;
  // These two know what was loaded last. The record is of the platform's own kind; empty when there is none.
  virtual std::any GetAchievement(const std::string& socialID) const = 0;
  virtual void UnlockAchievement(const std::string& achievementID) = 0;
  virtual void ShowAchievementsUI();

  virtual std::string KillsLeaderboardID() const = 0;
  virtual std::string CupsLeaderboardID() const = 0;
  virtual std::string ExpLeaderboardID() const = 0;
  virtual void LoadLeaderboards() = 0;
  virtual void SubmitScore(const std::string& leaderboardID, std::int64_t score) = 0;
  virtual void ShowLeaderboardsUI();
};

}  // namespace SocialPlatforms

class SocialPlatformFactory {
 public:
  static SocialPlatforms::BaseSocialPlatform& Get();
};
