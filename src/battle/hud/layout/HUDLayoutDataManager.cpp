/*
 * Keeps two layout texts in the settings, the player's and the default one, under keys that end in
 * the version, so a raised VERSION no longer finds the older texts. Storing the player's text
 * saves the settings before it raises the event.
 */
#include "battle/hud/layout/HUDLayoutDataManager.h"

#include "engine/settings/Settings.h"

namespace GameHUDLayoutConstruction {

using engine::Settings;

namespace {

std::string UserKey(int version) {
  return "GameHUDConstructorJsonDataKey_" + std::to_string(version);
}

std::string DefaultKey(int version) {
  return "GameHUDConstructorDefaultJsonDataKey_" + std::to_string(version);
}

}  // namespace

void HUDLayoutDataManager::Store(const std::string& layoutJSON) {
  if (!layoutJSON.empty()) {
    Settings::SetText(UserKey(VERSION), layoutJSON);
    Settings::Save();
    OnLayoutHasBeenChangedEvent();
  }
}

std::string HUDLayoutDataManager::GetUserLayoutJSON() const {
  return Settings::GetText(UserKey(VERSION));
}

void HUDLayoutDataManager::StoreDefaultLayoutIfNeed(const std::string& layoutJSON) {
  if (layoutJSON.empty() || layoutJSON == GetDefaultLayoutJSON()) {
    return;
  }
  Settings::SetText(DefaultKey(VERSION), layoutJSON);
  // With VERSION at 25 this deletes the keys 0 to 24 of both kinds. The player's text of the
  // current version stays, even though the default has changed.
  for (int version = 0; version < VERSION; ++version) {
    Settings::Delete(DefaultKey(version));
    Settings::Delete(UserKey(version));
  }
}

std::string HUDLayoutDataManager::GetDefaultLayoutJSON() const {
  return Settings::GetText(DefaultKey(VERSION));
}

}  // namespace GameHUDLayoutConstruction
