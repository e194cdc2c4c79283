#include "ui/menu/settings/ChangeNameButton.h"

#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

REGISTER(ChangeNameButton)

void ChangeNameButton::OnChangeNameBtnClicked() {
  PopupManager::Instance()->ShowPopup(PopupType::ChangeNamePopup);
}

}  // namespace GameUI
