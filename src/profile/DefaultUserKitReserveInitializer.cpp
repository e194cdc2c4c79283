/*
 * Holds a set of items until a load finds a kit that can take them. Keep stores the set in the
 * static Backup; Apply looks for a kit and hands the set to Fill. Fill looks up each item by its
 * id in the present inventory and equips it through the kit's own slots, so the usual checks and
 * requests of those slots apply.
 */
#include "profile/DefaultUserKitReserveInitializer.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "profile/Inventory.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"

using engine::Log;

std::string DefaultUserKitReserveInitializer::ToText() const {
  // Tolerates none, since a reserve may lack any of the single items.
  const auto id = [](const auto& item) { return item == nullptr ? "null" : std::to_string(item->ItemID()); };
  return Format(
      "[DefaultUserKitReserveInitializer] Weapons.Count={0},\nWears.Count={1},\nGrenade={2},\nBooster={3},\n"
      "Killstreak_1={4},\nKillstreak_2={5}",
      Weapons.size(), Wears.size(), id(Grenade), id(Booster), id(Killstreak_1), id(Killstreak_2));
}

// Takes the reserve by value and moves it in; an earlier backup is destroyed by the assignment.
void DefaultUserKitReserveInitializer::Keep(DefaultUserKitReserveInitializer reserve) {
  Backup = std::make_unique<DefaultUserKitReserveInitializer>(std::move(reserve));
  Log::Error(Format("[DefaultUserKitReserveInitializer.ctor] New backup has been created! {0}", *Backup));
}

namespace {

// The catalogue may have loaded anew since: the object that the player owns now, or none.
template <class T>
std::shared_ptr<T> Owned(const std::shared_ptr<T>& item) {
  // Compared by id, as an old pointer may refer to an object that the inventory no longer holds.
  Inventory& inventory = Inventory::Instance();
  return item == nullptr ? nullptr : Inventory::FindItemByID(inventory.Items<T>(), item->ItemID());
}
template <class T>
std::vector<std::shared_ptr<T>> Owned(std::vector<std::shared_ptr<T>> items) {
  for (std::shared_ptr<T>& item : items) {
    item = Owned(item);
  }
  // Items no longer owned leave the list: of ids 5 and 9, with 9 gone, only 5 is passed on.
  std::erase(items, nullptr);
  return items;
}

void Fill(const UserKit& kit, const DefaultUserKitReserveInitializer& reserve) {
  kit.WeaponSlot().Set(Owned(reserve.Weapons));
  kit.View().Dress(Owned(reserve.Wears));
  // The slot logs an error for none, so an item that is missing is skipped here.
  if (const std::shared_ptr<Grenade> grenade = Owned(reserve.Grenade)) {
    kit.GrenadeSlot().Set(grenade, true);
  }
  if (const std::shared_ptr<Booster> booster = Owned(reserve.Booster)) {
    kit.BoosterSlot().Set(booster);
  }
  const std::shared_ptr<KillStreak> first = Owned(reserve.Killstreak_1);
  const std::shared_ptr<KillStreak> second = Owned(reserve.Killstreak_2);
  // The two are set in one call, so with either one missing neither is set.
  if (first != nullptr && second != nullptr) {
    kit.KillStreakSlot().Set(first, KillStreakSlot::Slot::First, second, KillStreakSlot::Slot::Second);
  }
}

}  // namespace

void DefaultUserKitReserveInitializer::Apply(UserKitsController& kits) {
  if (Backup == nullptr) {
    return;
  }
  Log::Error(
      Format("[LocalUser.Init] Default user kit is bought but empty. Reserve initializer will be used! "
             "DefaultUserKitReserveInitializer.Backup={0}",
             *Backup));
  // Takes the first kit in list order that isn't empty as a whole but still lacks a weapon.
  const auto found = std::ranges::find_if(kits.Kits(), [](const std::shared_ptr<UserKit>& kit) {
    return !kit->IsEmpty() && !kit->WeaponSlot().AreAllWeaponEquipped();
  });
  if (found == kits.Kits().end()) {
    Log::Error(
        Format("[LocalUser.Init] Default user kit slot is not bought but empty. "
               "DefaultUserKitReserveInitializer.Backup={0}",
               *Backup));
    // Backup stays as it is, for a later call to try again.
    return;
  }
  // Backup is emptied before Fill runs, so the reserve is used once even if Fill throws. The
  // exchanged pointer lives until the end of this statement, which keeps the reference valid
  // throughout.
  Fill(**found, *std::exchange(Backup, nullptr));
  Log::Error("[LocalUser.Init] Default user kit initializer SUCCESS!");
}
