#pragma once

#include "engine/core/Event.h"

// Marks the ratings and the clans in the lobby when the player's level opens them, until he has looked.
class RecentlyUnlockedFunctionalityManager {
 public:
  inline static engine::Event<> OnRatingsHasBeenUnlocked;
  inline static engine::Event<> OnClansHasBeenUnlocked;

  // Follows the player's level from now on.
  static void Init();
  // Takes the marks away, as the game starts anew.
  static void Clean();

  static bool IsRatingsRecentlyUnlocked() { return _isRatings; }
  static bool IsClansRecentlyUnlocked() { return _isClans; }
  // The player has looked. Remembered on this device.
  static void OnRatingsInspected();
  static void OnClansInspected();

 private:
  static void OnLevelChanged();

  inline static bool _isRatings = false;
  inline static bool _isClans = false;
};
