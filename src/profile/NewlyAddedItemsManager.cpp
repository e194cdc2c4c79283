/*
 * Keeps a list of new items for each item type and sets or clears the mark on the items
 * themselves. Adding and inspecting change list and mark together; the counting methods only read
 * them. WeaponHelper combines new weapons and new parts, going from a part to the weapons that it
 * fits.
 */
#include "profile/NewlyAddedItemsManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"
#include "foundation/LogTexts.h"

void NewlyAddedItemsManager::OnNewItemAdded(const std::shared_ptr<JexItem>& item) {
  if (item == nullptr) {
    return;
  }
  if (!item->CanBeUsed()) {
    const JexItem& given = *item;
    engine::Log::Error(Format(
        "[NewlyAddedItemsManager] {0}, ID={1}, SystemName={2} has been ignored because it can`t be used! CanBeUsed() "
        "returned false!",
        ShortNameOf(typeid(given)), item->ItemID(), item->SystemName()));
    return;
  }
  Items& items = _items[item->ItemType()];
  // Compares pointers: the same object is listed once however often it is added, but two objects
  // with equal IDs would both stand here.
  if (std::ranges::find(items, item) == items.end()) {
    items.push_back(item);
  }
  item->ChangeNewAddedStatus(true);
}

// Takes the pointer by value because the caller may pass an element of the list itself. The copy
// keeps the item alive and unchanged while erase moves or destroys that element.
void NewlyAddedItemsManager::OnNewItemInspected(std::shared_ptr<JexItem> item) {
  if (item != nullptr) {
    std::erase(_items[item->ItemType()], item);
    item->ChangeNewAddedStatus(false);
  }
}

// A type that is named twice is counted twice.
int NewlyAddedItemsManager::GetNewItemsCount(const std::vector<JexItemType>& types) {
  int count = 0;
  for (const JexItemType type : types) {
    count += GetNewItemsCount(type);
  }
  return count;
}

namespace {

using WeaponHelper = NewlyAddedItemsManager::WeaponHelper;

// The cast is unchecked and relies on the lists being keyed by each item's own ItemType(). Returns
// a copy, so callers can erase from it without touching the manager's list.
template <class T>
std::vector<std::shared_ptr<T>> NewItems(JexItemType type) {
  std::vector<std::shared_ptr<T>> items;
  for (const std::shared_ptr<JexItem>& item : NewlyAddedItemsManager::GetNewItemsOfType(type)) {
    items.push_back(std::static_pointer_cast<T>(item));
  }
  return items;
}

// A part with no allowed weapons fits nothing and is dropped.
std::vector<std::shared_ptr<WeaponPart>> PartsFor(int weaponID) {
  std::vector<std::shared_ptr<WeaponPart>> parts = NewItems<WeaponPart>(JexItemType::WEAPON_PART);
  std::erase_if(parts, [weaponID](const auto& part) {
    return std::ranges::none_of(part->AllowedWeapons(), [weaponID](const auto& w) { return w->ItemID() == weaponID; });
  });
  return parts;
}

}  // namespace

void WeaponHelper::GetNewWeaponsCountByItsSlots(int& main, int& sidearm, int& third) {
  // Indexed by the slot number itself, so index 0 stays unused. Weapons with a slot outside 1 to 3
  // aren't counted.
  int counts[4] = {};
  for (const std::shared_ptr<Weapon>& weapon : NewItems<Weapon>(JexItemType::WEAPON)) {
    if (weapon->Slot() >= 1 && weapon->Slot() <= 3) {
      ++counts[weapon->Slot()];
    }
  }
  main = counts[1];
  sidearm = counts[2];
  third = counts[3];
}

void WeaponHelper::GetNewWeaponsPartsCountByItsSlots(int& main, int& sidearm) {
  main = sidearm = 0;
  for (const std::shared_ptr<WeaponPart>& part : NewItems<WeaponPart>(JexItemType::WEAPON_PART)) {
    for (const std::shared_ptr<Weapon>& weapon : part->AllowedWeapons()) {
      // Each condition adds 0 or 1. A new part that fits two marked weapons of slot 1 and one of
      // slot 2 adds 2 to main and 1 to sidearm; weapons without a mark add nothing.
      main += weapon->IsNewlyAdded() && weapon->Slot() == 1;
      sidearm += weapon->IsNewlyAdded() && weapon->Slot() == 2;
    }
  }
}

// Counts items, not pairs: a new part that fits three weapons of this type adds 1, and those
// weapons needn't be marked.
int WeaponHelper::GetCountWeaponsAndWeaponParts(WeaponType type) {
  const auto isOfType = [type](const std::shared_ptr<Weapon>& weapon) { return weapon->WeaponType() == type; };
  const auto fitsType = [&isOfType](const std::shared_ptr<WeaponPart>& part) {
    return std::ranges::any_of(part->AllowedWeapons(), isOfType);
  };
  return static_cast<int>(std::ranges::count_if(NewItems<Weapon>(JexItemType::WEAPON), isOfType) +
                          std::ranges::count_if(NewItems<WeaponPart>(JexItemType::WEAPON_PART), fitsType));
}

std::vector<std::shared_ptr<WeaponPart>> WeaponHelper::GetNewWeaponPartsForWeapon(WeaponPart::Type type, int weaponID) {
  std::vector<std::shared_ptr<WeaponPart>> parts = PartsFor(weaponID);
  std::erase_if(parts, [type](const auto& part) { return part->PartType() != type; });
  return parts;
}
int WeaponHelper::GetNewWeaponPartsCountForWeapon(WeaponPart::Type type, int weaponID) {
  return static_cast<int>(GetNewWeaponPartsForWeapon(type, weaponID).size());
}
int WeaponHelper::GetNewWeaponPartsCountForWeapon(int weaponID) {
  return static_cast<int>(PartsFor(weaponID).size());
}

// A new weapon is entered once for itself and again for each new part that fits it, so with two
// such parts it stands there three times. Types without a match get no key.
WeaponHelper::ByType WeaponHelper::GetNewWeaponsAndWeaponPartsItems(int slot) {
  ByType weapons;
  for (const std::shared_ptr<Weapon>& weapon : NewItems<Weapon>(JexItemType::WEAPON)) {
    if (weapon->Slot() == slot) {
      weapons[weapon->WeaponType()].push_back(weapon);
    }
  }
  for (const std::shared_ptr<WeaponPart>& part : NewItems<WeaponPart>(JexItemType::WEAPON_PART)) {
    for (const std::shared_ptr<Weapon>& weapon : part->AllowedWeapons()) {
      if (weapon->IsNewlyAdded() && weapon->Slot() == slot) {
        weapons[weapon->WeaponType()].push_back(weapon);
      }
    }
  }
  return weapons;
}

int WeaponHelper::GetCountOfNewlyAddedWeapons(const ByType& weapons, ::WeaponType type) {
  const auto found = weapons.find(type);
  // Looks at the marks as they are now, so weapons inspected since the map was made drop out.
  // Repeated entries are counted each time.
  return found == weapons.end() ? 0 : static_cast<int>(std::ranges::count_if(found->second, &Weapon::IsNewlyAdded));
}
