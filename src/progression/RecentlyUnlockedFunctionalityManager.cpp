/*
 * Marks a feature as new when the player reaches the level that opens it, and drops the mark once
 * he has looked. A change of level runs Unlock for both features; an inspection runs Inspect,
 * which stores a key that keeps Unlock from marking again at that level. The marks live in memory
 * and Clean resets them, but the stored keys stay.
 */
#include "progression/RecentlyUnlockedFunctionalityManager.h"

#include <string>

#include "data/config/Configuration.h"
#include "engine/settings/Settings.h"
#include "profile/LocalUser.h"

using engine::Settings;

namespace {

std::string SeenKey(const char* feature) {
  // The level is part of the key, as in RecentlyUnlockedFunctionality_Clans_5.
  return std::string("RecentlyUnlockedFunctionality_") + feature + "_" + std::to_string(LocalUser::Level());
}

void Inspect(bool& isUnlocked, const char* feature) {
  // Without a mark nothing is stored, so ordinary visits don't write settings.
  if (isUnlocked) {
    isUnlocked = false;
    Settings::SetInt(SeenKey(feature), 1);
  }
}

void Unlock(bool& isUnlocked, const char* feature, int level, const engine::Event<>& event) {
  if (LocalUser::Level() == level && !Settings::Has(SeenKey(feature))) {
    // Set before the event, so that listeners who ask for the mark already find it.
    isUnlocked = true;
    event();
  }
}

}  // namespace

void RecentlyUnlockedFunctionalityManager::Init() {
  // Removed first, so that a repeated Init doesn't leave two listeners.
  LocalUser::OnLevelChangedEvent.Remove(&RecentlyUnlockedFunctionalityManager::OnLevelChanged);
  LocalUser::OnLevelChangedEvent.Add(&RecentlyUnlockedFunctionalityManager::OnLevelChanged);
}

void RecentlyUnlockedFunctionalityManager::Clean() {
  _isRatings = false;
  _isClans = false;
}

void RecentlyUnlockedFunctionalityManager::OnRatingsInspected() {
  Inspect(_isRatings, "Ratings");
}
void RecentlyUnlockedFunctionalityManager::OnClansInspected() {
  Inspect(_isClans, "Clans");
}

void RecentlyUnlockedFunctionalityManager::OnLevelChanged() {
  Unlock(_isRatings, "Ratings", Configuration::MinLevelToUseLeagerboards(), OnRatingsHasBeenUnlocked);
  Unlock(_isClans, "Clans", Configuration::MinLevelToEnterClan(), OnClansHasBeenUnlocked);
}
