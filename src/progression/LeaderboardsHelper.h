#pragma once

#include "foundation/Singleton.h"
#include "progression/StatisticManager.h"

// Posts the player's experience, trophies and kills to the platform's boards whenever they change. What was handed over
// last is remembered across runs, and not posted again.
class LeaderboardsHelper : public engine::EventTarget {
 public:
  // When the player is loaded.
  static void Init();
  static void SubscribeToUsersEvents();

  static void SubmitExpScore(int score);
  static void SubmitCupsScore(int score);
  static void SubmitKillsScore(int score);
  static void ShowLeaderboardsUI();

 private:
  void OnUserExpChagned();
  void OnUserTrophiesChanged();
  void StatisticManager_OnUserHasBeenUpdatedEvent(const StatisticManager::Rating& updatedUser);

  bool _isSubscribedToUsersEvents = false;
};
