#include "profile/WeaponSlot.h"

#include "data/catalogue/Weapon.h"

bool WeaponSlot::AreAllWeaponEquipped() const {
  return GetSlotItemModel(1) != nullptr && GetSlotItemModel(2) != nullptr && GetSlotItemModel(3) != nullptr;
}

bool WeaponSlot::IsSet(const Weapon& weapon) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    const ItemRef held = GetSlotItemModel(slot);
    if (held != nullptr && held->ItemID() == weapon.ItemID()) {
      return true;
    }
  }
  return false;
}
