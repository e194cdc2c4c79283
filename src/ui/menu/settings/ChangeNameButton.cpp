/*
 * Has the windows make room first, and only then shows the popup for changing the name.
 */
#include "ui/menu/settings/ChangeNameButton.h"

#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/GameWindowsManager.h"

namespace GameUI {

REGISTER(ChangeNameButton)

void ChangeNameButton::OnChangeNameBtnClicked() {
  GameWindowsManager::MakeRoomForPopup();
  PopupManager::Instance()->ShowPopup(PopupType::ChangeNamePopup);
}

}  // namespace GameUI
