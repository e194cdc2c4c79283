/*
 * Shows a button with the icon and name of a dropped weapon and passes a press on to the shot
 * controller. Activate remembers the drop in _curDropedWpn, PickUpItem uses it, and Deactivate or
 * disabling the panel clears it.
 */
#include "battle/hud/controls/HUDPickUpPanel.h"

#include "battle/hud/HUDHelpers.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/drops/DropWeaponBehaviour.h"
#include "data/catalogue/Weapon.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/localisation/Localisation.h"
#include "engine/render/Texture.h"
#include "engine/text/Format.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDPickUpPanel)

namespace {

// Prefers the icon of the skin on the drop; without a skin, or without an asset at that path, the
// weapon's own icon serves.
Ref<engine::Texture> IconOf(const Weapon& weapon, const DroppedWeaponData& drop) {
  if (const auto skin = drop.WpnParts.find(WeaponPart::Type::SKIN); skin != drop.WpnParts.end()) {
    const std::string path = Format("GUI/Icons/Items/WeaponSkin/{0}_{1}", weapon.ModelName(), skin->second);
    if (engine::Assets::Has(path)) {
      return engine::Assets::Load<engine::Texture>(path);
    }
  }
  return weapon.Ico();
}

}  // namespace

void HUDPickUpPanel::Activate(const Ref<DropWeaponBehaviour>& droppedWpn) {
  // Repeated calls for the same drop end here, which also keeps a colour set since then.
  if (droppedWpn == _curDropedWpn) {
    return;
  }
  const DroppedWeaponData& drop = droppedWpn->DropData();
  const std::shared_ptr<Weapon> weapon = FindCatalogueWeapon(drop.WpnID);
  if (!weapon) {
    engine::Log::Error(Format("[HUDPickUpPanel.Activate] Can't find weapon in shop! WeaponID={0}.", drop.WpnID));
    return;
  }
  Owner().SetActive(true);
  _buttonIconSprite->SetTexture(IconOf(*weapon, drop));
  _weaponNameLabel->SetText(engine::Localisation::Translate(weapon->Name()));
  // Set only after the catalogue lookup succeeded, so an unknown weapon doesn't replace the
  // remembered drop.
  _curDropedWpn = droppedWpn;
  SetSpriteColor(engine::Colour::White());
}

void HUDPickUpPanel::Deactivate() {
  Owner().SetActive(false);
  _curDropedWpn = nullptr;
}

void HUDPickUpPanel::PickUpItem() {
  // The controller may be gone by now; the lock keeps it alive for the call.
  if (const std::shared_ptr<ShotController> shots = _shotCtrl.lock(); shots && _curDropedWpn) {
    shots->PickDroppedWeapon(_curDropedWpn);
  }
}

void HUDPickUpPanel::SetSpriteColor(const engine::Colour& color) {
  _buttonIconSprite->SetColour(color);
}

}  // namespace GameUI::Battle::HUD
