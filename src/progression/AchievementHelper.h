#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "foundation/Singleton.h"

// Repeats the player's completed achievements on the phone's platform, where they have ids of their own.
class AchievementHelper : public Singleton<AchievementHelper>, public engine::EventTarget {
 public:
  AchievementHelper();

  // Unlocks the completed ones as soon as the platform has told its own.
  void LoadAchievements();
  void UnlockPlatformAchievement(int serverAchievementID);
  // Empty when the platform has none for it.
  std::string GetSocialIDByServerID(int id) const;

 private:
  void OnAchievementsLoaded();

  // By the server's id.
  std::map<int, std::string> _mobileReference;
};
