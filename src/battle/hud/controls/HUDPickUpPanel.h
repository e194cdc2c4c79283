/*
 * Declares the panel that offers a dropped weapon and holds the current offer between its
 * activation and the press.
 */
#pragma once

#include <memory>

#include "battle/hud/BaseHUDObject.h"
#include "engine/math/Colour.h"

class DropWeaponBehaviour;
class ShotController;

namespace GameUI::Battle::HUD {

// Offers the weapon that lies at the player's feet.
class HUDPickUpPanel : public BaseHUDObject {
 public:
  void Init(const std::shared_ptr<ShotController>& shotCtrl) { _shotCtrl = shotCtrl; }
  void Activate(const engine::Ref<DropWeaponBehaviour>& droppedWpn);
  void Deactivate();
  void PickUpItem();
  void SetSpriteColor(const engine::Colour& color);

 protected:
  // Forgetting the drop matters when the panel is disabled from outside: otherwise Activate would
  // take the same drop for one already shown and return early.
  void OnDisabled() override { _curDropedWpn = nullptr; }

 private:
  engine::Ref<engine::TextureWidget> _buttonIconSprite;
  engine::Ref<engine::Label> _weaponNameLabel;

  engine::Ref<DropWeaponBehaviour> _curDropedWpn;
  // Weak, so the panel doesn't prolong the controller's life.
  std::weak_ptr<ShotController> _shotCtrl;

  COMPONENT(HUDPickUpPanel, BaseHUDObject)
  FIELDS(_buttonIconSprite, _weaponNameLabel)
  METHODS(PickUpItem)
};

}  // namespace GameUI::Battle::HUD
