/*
 * Gives each weapon button one shared way to show whether it is chosen, and lets the gun's button
 * add its picture and ammunition on top of that.
 */
#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Object.h"

namespace GameUI::Battle::HUD {

// A weapon that can be chosen; dim while another is in the hands.
class HUDWeaponPanelItemBase : public engine::Component {
 public:
  const engine::Ref<engine::Widget>& MainWidget() const { return _mainWidget; }
  void SetSelection(bool selected);

 private:
  engine::Ref<engine::Widget> _mainWidget;
  engine::Ref<engine::Object> _selectionFrameGO;
  engine::Ref<engine::Object> _unselectedFrameGo;

  COMPONENT(HUDWeaponPanelItemBase, engine::Component)
  FIELDS(_mainWidget, _selectionFrameGO, _unselectedFrameGo)
};

// Adds nothing to its base, but gives the knife a type of its own, which HUDWeaponPanel names in
// its field.
class HUDKnifePanelItemBase : public HUDWeaponPanelItemBase {
  COMPONENT(HUDKnifePanelItemBase, HUDWeaponPanelItemBase)
  FIELDS()
};

// A gun's picture and ammunition. Missing labels are skipped.
class HUDMainWeaponPanelItemView : public HUDWeaponPanelItemBase {
 public:
  void SetAmmoValues(int loaded, int reserve);
  void SetAmmoValuesState(bool active);
  void SetWeaponTexture(const BattleWeapon* wpn);

 private:
  // Has to be set, unlike the two labels: SetWeaponTexture uses it without a check.
  engine::Ref<engine::SpriteWidget> _wpnSprite;
  engine::Ref<engine::Label> _ammoLoadedLabel;
  engine::Ref<engine::Label> _ammoReserveLabel;

  COMPONENT(HUDMainWeaponPanelItemView, HUDWeaponPanelItemBase)
  FIELDS(_wpnSprite, _ammoLoadedLabel, _ammoReserveLabel)
};

}  // namespace GameUI::Battle::HUD
