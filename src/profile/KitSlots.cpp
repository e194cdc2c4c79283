/*
 * Searches the places of a kit, counted from 1, for weapons and killstreaks.
 */
#include "profile/KitSlots.h"

bool WeaponSlot::IsSet(const Weapon& weapon) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    const ItemRef held = GetSlotItemModel(slot);
    // By id, so another object of the same weapon matches too.
    if (held != nullptr && held->ItemID() == weapon.ItemID()) {
      return true;
    }
  }
  return false;
}

bool WeaponSlot::AreAllWeaponEquipped() const {
  // Places 4 to 7 may stay empty.
  return GetSlotItemModel(1) != nullptr && GetSlotItemModel(2) != nullptr && GetSlotItemModel(3) != nullptr;
}

KillStreakSlot::Slot KillStreakSlot::IsSet(const KillStreak& killStreak) const {
  for (int slot = 1; slot <= SlotsCount(); ++slot) {
    if (GetSlotItemModel(slot).get() == &killStreak) {
      return static_cast<Slot>(slot);
    }
  }
  return Slot::None;
}
