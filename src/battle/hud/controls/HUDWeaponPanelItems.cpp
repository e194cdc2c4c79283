/*
 * Writes a weapon button's look straight into its widgets and keeps no copy of what it was given,
 * so the caller has to call again whenever the choice, the ammunition or the weapon changes.
 */
#include "battle/hud/controls/HUDWeaponPanelItems.h"

#include "battle/hud/HUDHelpers.h"
#include "battle/weapons/BattleWeapon.h"
#include "data/catalogue/Weapon.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDWeaponPanelItemBase)
REGISTER(HUDKnifePanelItemBase)
REGISTER(HUDMainWeaponPanelItemView)

void HUDWeaponPanelItemBase::SetSelection(bool selected) {
  _mainWidget->SetAlpha(selected ? 1 : 0.4f);
  Vexil::Utils::ChangeGameObjectActiveState(_selectionFrameGO, selected);
  Vexil::Utils::ChangeGameObjectActiveState(_unselectedFrameGo, !selected);
}

// The slash parts the two numbers, so it is left out when no loaded label stands before it: 30 and
// 90 read "30" and "/90", or just "90" without the first label.
void HUDMainWeaponPanelItemView::SetAmmoValues(int loaded, int reserve) {
  if (_ammoLoadedLabel) {
    _ammoLoadedLabel->SetText(std::to_string(loaded));
  }
  if (_ammoReserveLabel) {
    _ammoReserveLabel->SetText(Format(_ammoLoadedLabel ? "/{0}" : "{0}", reserve));
  }
}

void HUDMainWeaponPanelItemView::SetAmmoValuesState(bool active) {
  for (const engine::Ref<engine::Label>& label : {_ammoLoadedLabel, _ammoReserveLabel}) {
    if (label) {
      label->Owner().SetActive(active);
    }
  }
}

// The weapon's own model name goes first, and the catalogue is searched by id just when that name
// is empty. A null weapon or an unknown id is reported, and the sprite keeps the picture it had.
void HUDMainWeaponPanelItemView::SetWeaponTexture(const BattleWeapon* wpn) {
  if (wpn == nullptr) {
    ExceptionAnalytic::Instance().AddException("You try to update weapon scheme texture, but current weapon is null!");
  } else if (!wpn->ModelName().empty()) {
    _wpnSprite->SetSpriteName(wpn->ModelName());
  } else if (const std::shared_ptr<Weapon> listed = FindCatalogueWeapon(wpn->WeaponID())) {
    _wpnSprite->SetSpriteName(listed->ModelName());
  } else {
    ExceptionAnalytic::Instance().AddException(
        "[HUDWeaponPanelItemView.SetWeaponTexture(...)] Cant find weapon with id {0} in shop.", wpn->WeaponID());
  }
}

}  // namespace GameUI::Battle::HUD
