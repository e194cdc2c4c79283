#pragma once

#include <vector>

#include "ui/framework/windows/TabsWindowBase.h"

namespace GameUI {

namespace Additional {
class TabTextButtonController;
}

// The player's options, in the menu and over a battle. They count at once, and are stored when the window closes.
class SettingsWindow : public TabsWindowBase {
 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::vector<engine::Ref<engine::Object>> _onlyInGameObjects;
  std::vector<engine::Ref<engine::Object>> _onlyMenuObjects;
  engine::Ref<engine::Object> _debugTabBtnGO;
  engine::Ref<engine::Object> _regionTabBtnGO;
  engine::Ref<Additional::TabTextButtonController> _tabTextBtnCtrl;

  COMPONENT(SettingsWindow, TabsWindowBase)
  FIELDS(_onlyInGameObjects, _onlyMenuObjects, _debugTabBtnGO, _regionTabBtnGO, _tabTextBtnCtrl)
};

}  // namespace GameUI
