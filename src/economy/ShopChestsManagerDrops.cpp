/*
 * Turns the drops of an opened chest into currency, experience and owned items, and after the
 * tutorial's chest puts them into the player's kits. AddItemsFromResult hands the drops one by one
 * to Add, which chooses by drop type what to change. For the tutorial's chest it then offers the
 * drops to the kits, and FillKits looks after those still short of weapons. Adding has to come
 * before equipping, because a drop is equipped only when the inventory already has it. The
 * functions keep no state of their own; they change the shared inventory, the local user and the
 * kits.
 */
#include <algorithm>

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/DefaultUserKitReserveInitializer.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"

using Chests::ChestResult;
using KitRef = std::shared_ptr<UserKit>;
using enum Chests::ChestResult::DropType;

// ---- what dropped becomes the player's

namespace {

// For good. None when there is no such item, or when the player has one of its chain.
template <class T>
std::shared_ptr<T> AddItem(const ShopManager::List<T>& shopList, int id, bool markAsNew) {
  const std::shared_ptr<T> item = ShopManager::Find(shopList, id);
  if (item == nullptr) {
    return nullptr;
  }
  // Types that have no upgrades skip this at compile time, so T needs no Upgrade() then. An item
  // without an upgrade, or with one of which no level is owned yet, goes on to be added.
  if constexpr (std::is_base_of_v<IUpgradableJexItem, T>) {
    if (item->Upgrade() != nullptr && item->Upgrade()->GetLastOwnedLevel() != nullptr) {
      ExceptionAnalytic::Instance().AddException(
          "[ShopChestsManager.AddItem] Already has some level of its item! Must be rewarded as some other type! T={0}, "
          "id={1}",
          engine::DottedName(typeid(T)), id);
      return nullptr;
    }
  }
  ShopManager::PrepareItemForUsing(item);
  Inventory::Instance().AddItem(item, markAsNew);
  return item;
}

// The drop's Value is how long the item is lent. The item is returned even when it is owned for
// good and nothing was added; null means only that the catalogue lacks it.
template <class T>
std::shared_ptr<T> AddItemWithDuration(const ShopManager::List<T>& shopList, const ChestResult::Item& drop,
                                       bool markAsNew) {
  const std::shared_ptr<T> item = ShopManager::Find(shopList, drop.ItemID);
  // Bought and without a duration counts as owned for good, and such an item is left untouched.
  // One that is lent already passes, so a further drop prepares it again with the new Value.
  const bool isOwnedForGood = item != nullptr && item->IsBuyed() && !item->Duration();
  if (item != nullptr && !isOwnedForGood) {
    ShopManager::PrepareItemWithDurationForUsing(item, drop.Value);
    Inventory::Instance().AddItem(item, markAsNew);
  }
  return item;
}

// For supplies that are counted: the item enters the inventory first, then its count changes by
// way of the drop's Value. That has to fit a signed 16-bit number, so 32767 at most.
template <class T>
void AddPieces(const ShopManager::List<T>& shopList, const ChestResult::Item& drop, bool markAsNew) {
  if (const std::shared_ptr<T> item = ShopManager::Find(shopList, drop.ItemID)) {
    ShopManager::PrepareItemForUsing(item);
    Inventory::Instance().AddItem(item, markAsNew);
    item->ChangeCount(static_cast<std::int16_t>(drop.Value), true);
  }
}

// What a drop's fields mean depends on its type. Currencies and experience read only Value, as an
// amount; cards, wear, parts and lasting weapons read only ItemID; blueprints, supplies and lent
// items need both.
void Add(const ChestResult::Item& drop, bool markAsNew) {
  ShopManager& shop = ShopManager::Instance();
  Inventory& inventory = Inventory::Instance();
  switch (drop.DType) {
    case VCUR:
      // The setters take the new total, not the difference: with 100 held and a drop of 50,
      // SetVCur gets 150.
      return LocalUser::SetVCur(LocalUser::VCur() + drop.Value);
    case RCUR:
      return LocalUser::SetRCur(LocalUser::RCur() + drop.Value);
    case EXP:
      return LocalUser::SetExp(LocalUser::Exp() + drop.Value);
    case PCUR:
      return LocalUser::SetPVPCur(LocalUser::PVPCur() + drop.Value);
    case ENHANCER:
      AddItemWithDuration(shop.Enhancers(), drop, markAsNew);
      return;
    case WEAPON_PART:
      AddItem(shop.WeaponParts(), drop.ItemID, markAsNew);
      return;
    case BOOSTER:
      return AddPieces(shop.Boosters(), drop, markAsNew);
    case CARD:
      return inventory.AddCard(drop.ItemID, markAsNew);
    case BLUEPRINT_WEAR:
    case BLUEPRINT_WEAPON:
      inventory.AddBlueprint(drop.ItemID, drop.Value);
      return;
    case WEAPON:
      // AddItem runs first and gives null when the catalogue lacks the weapon, so null can reach
      // CheckDefaultWeaponParts.
      return shop.CheckDefaultWeaponParts(AddItem(shop.Weapons(), drop.ItemID, markAsNew), true);
    case WEAR:
      AddItem(shop.Wears(), drop.ItemID, markAsNew);
      return;
    case GRENADE:
      return AddPieces(shop.Grenades(), drop, markAsNew);
    case WEAPON_TEMPORAL:
      return shop.CheckDefaultWeaponParts(AddItemWithDuration(shop.Weapons(), drop, markAsNew), true);
    case KILLSTREAK:
      AddItem(shop.KillStreaks(), drop.ItemID, markAsNew);
      return;
  }
  // Each case above returns, so only a type without a case gets here. It gives the player nothing,
  // and the caller goes on with the next drop.
  ExceptionAnalytic::Instance().AddException(
      "[ShopChestsManager.AddItemsFromResult(ChestResult)] Drop type {0} does not exist. UserID:{1}", drop.DType,
      LocalUser::UserID());
}

// ---- the first chest of a player fills his kits

// The explosive and the tactical grenade that the player has, in one change.
void EquipGrenades(const UserKit& kit) {
  Inventory& inventory = Inventory::Instance();
  const std::shared_ptr<Grenade> explosive = inventory.GetNotEmptyGrenade(GrenadeSlotNumber::Explosive);
  const std::shared_ptr<Grenade> tactical = inventory.GetNotEmptyGrenade(GrenadeSlotNumber::Tactical);
  // This is settled before the first Set, because it decides which call is the last one. With an
  // explosive and a new tactical grenade the calls are Set(explosive, false) and Set(tactical,
  // true); if the tactical one is already in the slot, a single Set(explosive, true) remains.
  const bool isTacticalNew = tactical != nullptr && !kit.GrenadeSlot().IsSet(*tactical);
  if (explosive != nullptr) {
    kit.GrenadeSlot().Set(explosive, !isTacticalNew);
  }
  if (isTacticalNew) {
    kit.GrenadeSlot().Set(tactical, true);
  }
}

// Machine guns are for the first kit, the others share what else there is.
bool IsForKit(const Weapon& weapon, int kitSlot) {
  // Cold arms and hand guns suit any kit. For other weapons the slot decides: a machine gun gives
  // true only for DEFAULT_KIT_SLOT_ID, and a type not named here gives true only elsewhere.
  switch (weapon.WeaponType()) {
    case WeaponType::ONE_HANDED_COLD_ARMS:
    case WeaponType::HAND_GUN:
      return true;
    case WeaponType::MACHINE_GUN:
      return kitSlot == UserKitsController::DEFAULT_KIT_SLOT_ID;
    default:
      return kitSlot != UserKitsController::DEFAULT_KIT_SLOT_ID;
  }
}

// The first owned item of each of these kinds that the player has.
template <class T, class Kind, class Get>
std::vector<std::shared_ptr<T>> FirstOfEach(std::initializer_list<Kind> kinds, Get kindOf) {
  // The result follows the order of kinds, and a kind without an owned item leaves no gap. Asked
  // for 1, 2 and 3 with weapons only in 1 and 3, it holds two entries, so a position doesn't tell
  // the kind.
  const std::vector<std::shared_ptr<T>>& owned = Inventory::Instance().Items<T>();
  std::vector<std::shared_ptr<T>> firsts;
  for (const Kind kind : kinds) {
    if (const auto found = std::ranges::find(owned, kind, kindOf); found != owned.end()) {
      firsts.push_back(*found);
    }
  }
  return firsts;
}

// Null when fewer are owned, so EquipFromInventory can ask for a second kill streak without
// counting them first.
template <class T>
std::shared_ptr<T> Owned(std::size_t index) {
  const auto& owned = Inventory::Instance().Items<T>();
  return index < owned.size() ? owned[index] : nullptr;
}

// Without a kit the items wait for one.
void EquipFromInventory(const KitRef& kit) {
  using enum KillStreakSlot::Slot;
  // Collected before the kit is looked at, because both ways need the same picks: Keep stores
  // them, or they are put on at once.
  DefaultUserKitReserveInitializer items{
      .Weapons = FirstOfEach<Weapon>({1, 2, 3}, &Weapon::Slot),
      .Wears = FirstOfEach<Wear>({JexWearType::Masks, JexWearType::Others}, &Wear::WearType),
      .Grenade = Owned<Grenade>(0),
      .Booster = Owned<Booster>(0),
      .Killstreak_1 = Owned<KillStreak>(0),
      .Killstreak_2 = Owned<KillStreak>(1)};
  if (kit == nullptr) {
    return DefaultUserKitReserveInitializer::Keep(std::move(items));
  }
  kit->WeaponSlot().Set(items.Weapons);
  kit->View().Dress(items.Wears);
  // The Grenade picked above serves only the stored set. For a real kit EquipGrenades makes its
  // own choice of an explosive and a tactical one.
  EquipGrenades(*kit);
  if (items.Booster != nullptr) {
    kit->BoosterSlot().Set(items.Booster);
  }
  // A second kill streak is there only when a first is, so one test covers both. With a single one
  // the kit's places stay as they are.
  if (items.Killstreak_2 != nullptr) {
    kit->KillStreakSlot().Set(items.Killstreak_1, First, items.Killstreak_2, Second);
  }
}

// Who has a full kit gets its weapons into the others, too.
void FillKits(const std::vector<KitRef>& kits) {
  // Gives the first kit in use whose weapons are complete, or with false the first that lacks
  // some. Empty kits never match, and null means that no kit does.
  const auto find = [&kits](bool isFull) {
    const auto found = std::ranges::find_if(kits, [isFull](const KitRef& kit) {
      return !kit->IsEmpty() && kit->WeaponSlot().AreAllWeaponEquipped() == isFull;
    });
    return found == kits.end() ? nullptr : *found;
  };
  const KitRef full = find(true);
  if (full == nullptr) {
    engine::Log::Error(
        "[ShopChestsManager.AddItemsFromResult(...)] Error! firstKitWithAllWpnsEquipped is null! We are going to try "
        "equip something from inventory!");
    // This search can fail as well, as when there are no kits or all are empty. EquipFromInventory
    // then keeps its picks for later.
    return EquipFromInventory(find(false));
  }
  const LocalWeaponSlot& weapons = full->WeaponSlot();
  for (const KitRef& kit : kits) {
    // The full kit fails this test, so the slot that weapons refers to isn't changed while it is
    // being copied from.
    if (!kit->IsEmpty() && !kit->WeaponSlot().AreAllWeaponEquipped()) {
      kit->WeaponSlot().Set({weapons[WeaponSlot::SlotType::Main], weapons[WeaponSlot::SlotType::Sidearm]});
    }
  }
}

}  // namespace

void ShopChestsManager::AddItemsFromResult(ChestType type, const Drops& result) {
  if (result == nullptr) {
    return;
  }
  // The tutorial's drops differ in two ways: they aren't marked as new, and the kits are equipped
  // afterwards.
  const bool isTutorial = type == ChestType::TUTORIAL;
  for (const ChestResult::Item& drop : result->Items) {
    // Who fails to show one costs the player no other.
    engine::Guarded([&] { Add(drop, !isTutorial); });
  }
  if (!isTutorial) {
    return;
  }
  try {
    // The list is a copy, so the loop runs over the same kits whatever equipping does to the
    // controller's own. Without a controller it is empty, and FillKits goes straight to keeping
    // picks from the inventory.
    const std::vector<KitRef> kits =
        LocalUser::KitsCtrl() == nullptr ? std::vector<KitRef>() : LocalUser::KitsCtrl()->Kits();
    for (const KitRef& kit : kits) {
      EquipNeededItemsFromChestResult(*result, kit);
    }
    FillKits(kits);
  } catch (const engine::Error& error) {
    // The drops were added before the try, so an error while equipping doesn't take them back.
    // Kits that were handled before it keep their changes.
    ExceptionAnalytic::Instance().AddException("[SCM.AIFR] {0}: UID={1}, {2}", error.TypeName(), LocalUser::UserID(),
                                               error.StackTrace());
  }
}

// Booster and card are set as they are met, while weapons, wear and kill streaks are collected
// first and set together per group. A drop that the inventory doesn't have is passed over, as are
// types that no kit holds, such as currency.
void ShopChestsManager::EquipNeededItemsFromChestResult(const ChestResult& result, const KitRef& kit) {
  using enum KillStreakSlot::Slot;
  if (kit == nullptr || kit->IsEmpty()) {
    return;
  }
  Inventory& inventory = Inventory::Instance();
  Inventory::List<Weapon> weapons;
  Inventory::List<Wear> wears;
  Inventory::List<KillStreak> killstreaks;
  bool hasGrenade = false;
  for (const ChestResult::Item& drop : result.Items) {
    const auto owned = [&drop](const auto& list) { return Inventory::FindItemByID(list, drop.ItemID); };
    if (drop.DType == BOOSTER) {
      if (const auto booster = owned(inventory.Boosters())) {
        kit->BoosterSlot().Set(booster);
      }
    } else if (drop.DType == CARD) {
      if (owned(inventory.Cards()) != nullptr) {
        // The card belongs to the user and not to the kit, so the call for each further kit sets
        // the same one again.
        LocalUser::SetCardId(drop.ItemID);
      }
    } else if (drop.DType == WEAPON) {
      // When a hand gun and a machine gun drop, the kit in DEFAULT_KIT_SLOT_ID collects both and
      // another kit only the hand gun.
      if (const auto weapon = owned(inventory.Weapons()); weapon != nullptr && IsForKit(*weapon, kit->Slot())) {
        weapons.push_back(weapon);
      }
    } else if (drop.DType == WEAR) {
      if (const auto wear = owned(inventory.Wears())) {
        wears.push_back(wear);
      }
    } else if (drop.DType == KILLSTREAK) {
      if (const auto killstreak = owned(inventory.Killstreaks())) {
        killstreaks.push_back(killstreak);
      }
    } else if (drop.DType == GRENADE) {
      // Only the fact is noted. EquipGrenades picks from the whole inventory, so what it equips
      // need not be the grenade that dropped.
      hasGrenade |= owned(inventory.Grenades()) != nullptr;
    }
  }
  // An empty group is never passed on, so a chest without weapons leaves those of the kit alone.
  if (!weapons.empty()) {
    kit->WeaponSlot().Set(weapons);
  }
  if (!wears.empty()) {
    kit->View().Dress(wears);
  }
  LocalKillStreakSlot& places = kit->KillStreakSlot();
  // A single kill streak takes the first place if that is free, else the second, whatever is
  // there. Of three, the first two in drop order fill both places and the third stays in the
  // inventory.
  if (killstreaks.size() == 1) {
    places.Set(killstreaks[0], places.IsSet(First) ? Second : First);
  } else if (killstreaks.size() > 1) {
    places.Set(killstreaks[0], First, killstreaks[1], Second);
  }
  if (hasGrenade) {
    EquipGrenades(*kit);
  }
}
