/*
 * Finds the picture of a weapon in its skin. One overload picks the skin from the weapon's parts
 * and passes it to the other, which loads the picture by name. Either falls back on the weapon's
 * plain icon.
 */
#include "ui/shop/weapons/WeaponPicture.h"

#include "engine/assets/Assets.h"
#include "engine/text/Format.h"
#include "profile/WeaponPartSlot.h"

namespace GameUI {

engine::Ref<engine::Texture> PictureOf(const Weapon& weapon) {
  const WeaponPartSlot& parts = weapon.IsBuyed() ? weapon.PartSlot() : weapon.IncludedPartsSlot();
  const WeaponPartSlot::PartRef skin = parts[WeaponPart::Type::SKIN];
  return skin ? PictureOf(weapon, *skin) : weapon.Ico();
}

engine::Ref<engine::Texture> PictureOf(const Weapon& weapon, const WeaponPart& skin) {
  // Model name M and skin S give a path that ends in WeaponSkin/M_S.
  const std::string path = Format("GUI/Icons/Items/WeaponSkin/{0}_{1}", weapon.ModelName(), skin.SystemName());
  const engine::Ref<engine::Texture> picture = engine::Assets::Load<engine::Texture>(path);
  return picture ? picture : weapon.Ico();
}

}  // namespace GameUI
