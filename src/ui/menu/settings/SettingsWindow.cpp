/*
 * Decides which parts of the settings window are shown, and saves the options when it is disabled.
 * What depends on the scene is settled once at creation, while the player's permissions are looked
 * up again at each enabling.
 */
#include "ui/menu/settings/SettingsWindow.h"

#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "profile/LocalUser.h"
#include "ui/framework/windows/TabTextButtonController.h"

namespace GameUI {

REGISTER(SettingsWindow)

void SettingsWindow::OnCreated() {
  TabsWindowBase::OnCreated();
  const bool isInMenu = CustomSceneManager::IsCurrentSceneIsMenu();
  for (const engine::Ref<engine::Object>& object : _onlyMenuObjects) {
    object->SetActive(isInMenu);
  }
  for (const engine::Ref<engine::Object>& object : _onlyInGameObjects) {
    object->SetActive(!isInMenu);
  }
}

void SettingsWindow::OnEnabled() {
  TabsWindowBase::OnEnabled();
  _debugTabBtnGO->SetActive(LocalUser::Permission().Admin);
  _regionTabBtnGO->SetActive(LocalUser::Permission().Admin || LocalUser::Permission().Tester);
  // Comes after both tab buttons are switched on or off, so that the view is updated from their
  // final state.
  _tabTextBtnCtrl->UpdateView();
}

// Also before it is destroyed.
void SettingsWindow::OnDisabled() {
  TabsWindowBase::OnDisabled();
  OptionsManager::Instance().Save();
}

}  // namespace GameUI
