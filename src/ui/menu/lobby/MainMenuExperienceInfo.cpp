/*
 * Shows the user's experience as current over maximum while the hover is on, and keeps the windows
 * blocked for that time; switching the hover off lifts the block unless a popup is open.
 */
#include "ui/menu/lobby/MainMenuExperienceInfo.h"

#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

REGISTER(MainMenuExperienceInfo)

void MainMenuExperienceInfo::OnHoverEnabled() {
  // The text is made anew at each showing, so it holds the figures of that moment.
  _valueLabel->SetText(Format("{0}/{1}", Vexil::Utils::GetMoneyFormattedStr(LocalUser::Exp()),
                              Vexil::Utils::GetMoneyFormattedStr(LocalUser::MaxExp())));
  WindowsManager::Instance()->Block(true);
}

void MainMenuExperienceInfo::OnHoverDisabled() {
  // A popup that came meanwhile keeps them blocked.
  WindowsManager::Instance()->Block(PopupManager::HasInstance() && PopupManager::Instance()->IsAnyPopupOpen());
}

}  // namespace GameUI
