/*
 * Chooses the picture that stands for a piece of wear or a weapon, and looks up the slot of a
 * weapon type in the shop's list. Both picture methods return an empty reference for a null item.
 * They test what they found with IsStubTexture and log an error when just a stub is left, but
 * still return it.
 */
#include <algorithm>

#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"
#include "profile/WeaponPartSlot.h"

namespace Vexil {

using TextureRef = engine::Ref<engine::Texture>;

TextureRef Utils::ParseTextureForWear(const std::shared_ptr<Wear>& wear) {
  if (wear == nullptr) {
    return {};
  }
  // Clothes are too large for a small picture.
  const bool isBig = wear->WearType() == JexWearType::Shirts || wear->WearType() == JexWearType::Pants;
  const TextureRef icon = isBig ? wear->IcoBig() : wear->Ico();
  if (IsStubTexture(icon)) {
    engine::Log::Error(Format("[Utis.ParseTextureForWear] Can't parse texture for wear {0}.", wear->SystemName()));
  }
  return icon;
}

TextureRef Utils::ParseTextureForWeapon(const std::shared_ptr<Weapon>& weapon) {
  if (weapon == nullptr) {
    return {};
  }
  TextureRef icon;
  // The skin's pictures come before the weapon's own: first its small one, then its big one when
  // the small one is a stub.
  if (const std::shared_ptr<WeaponPart> skin = weapon->IncludedPartsSlot()[WeaponPart::Type::SKIN]) {
    icon = IsStubTexture(skin->Ico()) ? skin->IcoBig() : skin->Ico();
    if (!IsStubTexture(icon)) {
      return icon;
    }
  }
  icon = weapon->Ico();
  if (IsStubTexture(icon)) {
    engine::Log::Error(
        Format("[Utis.ParseTextureForWeapon] Can't parse texture for weapon {0}.", weapon->SystemName()));
  }
  return icon;
}

int Utils::GetSlotByWeaponType(WeaponType type) {
  const auto& weapons = ShopManager::Instance().Weapons();
  // The first weapon of the type decides the slot. For an unknown type the result is 0, and the
  // log entry is what tells it from a found slot.
  const auto first = std::ranges::find(weapons, type, &Weapon::WeaponType);
  if (first == weapons.end()) {
    engine::Log::Error(Format("Have not slot for weapon type {0}", type));
    return 0;
  }
  return (*first)->Slot();
}

}  // namespace Vexil
