/*
 * Switches a button between its locked and unlocked looks and fills in the level that the locked
 * text names.
 */
#include "ui/framework/windows/ButtonWithLimitedAccess.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/Utils.h"

namespace GameUI::AccessLimition {

REGISTER(ButtonWithLimitedAccess)

void ButtonWithLimitedAccess::SetLockState(bool isLocked) {
  Vexil::Utils::ChangeGameObjectActiveState(_unlockStateGO, !isLocked);
  Vexil::Utils::ChangeGameObjectActiveState(_lockStateGO, isLocked);
  // Enabled must be the opposite of locked, so equal values mean the button has to change;
  // otherwise it is left alone.
  if (_btnComp && _btnComp->IsEnabled() == isLocked) {
    _btnComp->SetIsEnabled(!isLocked);
  }
}

void ButtonWithLimitedAccess::FillAccessMinLevel(int minLevelToAccess) {
  if (_minAccessLvlParams) {
    _minAccessLvlParams->Set("LEVEL", std::to_string(minLevelToAccess));
  }
}

}  // namespace GameUI::AccessLimition
