/*
 * Adds what the player receives during play to the inventory's lists, and changes the parts on his
 * weapons. AddItem picks the list by the item's type, and a shared template skips what is owned,
 * sets the flags, registers durations and marks the item as new if asked. Blueprints and chests
 * are counted rather than skipped when they are there already. For weapon parts the inventory
 * listens to the weapon's own places and passes the report on through its events.
 */
#include "profile/Inventory.h"

#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/Chests.h"
#include "economy/ShopManager.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"

// What the player gets while he plays. Loading and the ends of rents are in InventoryLoading.cpp.

bool Inventory::HaveItemWithID(Ref<JexItem> item) {
  if (item == nullptr) {
    return false;
  }
  // The id is looked up only in the list of the item's own type. A type without a case here
  // answers false.
  switch (item->ItemType()) {
    case JexItemType::WEAR:
      return HaveItemWithID(Wears(), item->ItemID());
    case JexItemType::WEAPON:
      return HaveItemWithID(Weapons(), item->ItemID());
    case JexItemType::ENHANCER:
      return HaveItemWithID(Enhancers(), item->ItemID());
    case JexItemType::BOOSTER:
      return HaveItemWithID(Boosters(), item->ItemID());
    case JexItemType::GRENADE:
      return HaveItemWithID(Grenades(), item->ItemID());
    case JexItemType::KILLSTREAK:
      return HaveItemWithID(Killstreaks(), item->ItemID());
    default:
      return false;
  }
}

std::shared_ptr<Grenade> Inventory::GetNotEmptyGrenade(GrenadeSlotNumber slot) {
  const auto found = std::ranges::find_if(Grenades(), [slot](Ref<Grenade> grenade) {
    // Grenades in use are passed over, so the one returned can be equipped without taking it from
    // where it is used. The first match in list order wins.
    return grenade->Slot() == slot && grenade->Count() >= 1 && !grenade->IsUsedByLocalUser();
  });
  return found == Grenades().end() ? nullptr : *found;
}

namespace {
void MarkAsNew(const std::shared_ptr<JexItem>& item) {
  // An item that is disabled or already in use never gets the mark, even when the caller asks for
  // it.
  if (item->IsEnabled() && !item->IsUsedByLocalUser()) {
    NewlyAddedItemsManager::OnNewItemAdded(item);
  }
}
}  // namespace

// T has to be the class that belongs to the item's type. AddItem sees to that by pairing them in
// its switch; the static cast below checks nothing at run time.
template <class T>
void Inventory::AddItemIfDoesNotExist(Ref<JexItem> item, bool markAsNew) {
  // An item owned already is left wholly as it is: no flags, no second duration, no mark.
  if (HaveItemWithID(Items<T>(), item->ItemID())) {
    return;
  }
  const std::shared_ptr<T> owned = std::static_pointer_cast<T>(item);
  Items<T>().push_back(owned);
  owned->SetBuyed(true);
  // Has to come before MarkAsNew, which passes over items that aren't enabled.
  owned->SetEnabled();
  // Compiled only for classes that can have a duration. An item of such a class without one is
  // refused by the manager, so permanent items need no check here.
  if constexpr (std::is_base_of_v<IItemWithDuration, T>) {
    DurationManager::Instance().Add(owned);
  }
  if (markAsNew) {
    MarkAsNew(owned);
  }
}

std::shared_ptr<InventoryChest> Inventory::FindChest(::Chests::ChestType type) {
  return FindBy(Chests(), type, &InventoryChest::Type);
}

void Inventory::AddItem(Ref<JexItem> item, bool markAsNew) {
  // None is treated as type NONE, which has no case and ends in the default, so callers may pass
  // it.
  switch (item == nullptr ? JexItemType::NONE : item->ItemType()) {
    case JexItemType::WEAR:
      return AddItemIfDoesNotExist<Wear>(item, markAsNew);
    case JexItemType::GRENADE:
      return AddItemIfDoesNotExist<Grenade>(item, markAsNew);
    case JexItemType::WEAPON:
      return AddItemIfDoesNotExist<Weapon>(item, markAsNew);
    case JexItemType::ENHANCER:
      return AddItemIfDoesNotExist<Enhancer>(item, markAsNew);
    case JexItemType::BOOSTER:
      return AddItemIfDoesNotExist<Booster>(item, markAsNew);
    case JexItemType::KILLSTREAK:
      return AddItemIfDoesNotExist<KillStreak>(item, markAsNew);
    case JexItemType::WEAPON_PART:
      return AddItemIfDoesNotExist<WeaponPart>(item, markAsNew);
    default:
      return;
  }
}

bool Inventory::AddBlueprint(int bp_id, int count) {
  const auto known = std::ranges::find(Blueprint(), bp_id, &::Blueprint::ID);
  // A blueprint the player has is counted up in place; the shop is asked only for one that isn't
  // in the list.
  const std::shared_ptr<::Blueprint> blueprint =
      known == Blueprint().end() ? ShopManager::Instance().GetBlueprintByID(bp_id) : *known;
  if (blueprint == nullptr) {
    return false;
  }
  if (known == Blueprint().end()) {
    // May move the list's storage, so the iterator from the search must not be used after this.
    Blueprint().push_back(blueprint);
  }
  // Adds to the count instead of replacing it: 2 and a further 3 make 5. It comes before
  // CanBeCrafted is asked, so that the new pieces are taken into account.
  blueprint->SetCurrentCount(blueprint->CurrentCount() + count);
  const std::shared_ptr<JexItem>& item = blueprint->ContainedItem();
  // The mark goes to the item that can now be made, not to the blueprint, and only while the
  // player doesn't own that item.
  if (item != nullptr && !item->IsBuyed() && blueprint->CanBeCrafted()) {
    MarkAsNew(item);
  }
  return true;
}

void Inventory::AddChest(const GameLogic::JSON::JSON_InventoryChest& json) {
  const auto type = static_cast<Chests::ChestType>(json.cT);
  const auto& offers = ShopManager::Instance().Chests();
  const auto offer = std::ranges::find(offers, type, &ShopChest::Type);
  // The shop's entry is needed both to raise a count and to build a new chest, so without one the
  // chest is reported and not added.
  if (offer == offers.end()) {
    ExceptionAnalytic::Instance().AddException(
        "[Inventory.AddChest(JSON_InventoryChest)] There is no chest with id={0} in ShopManager.Instance.Chests "
        "UserID={1}",
        type, LocalUser::UserID());
    return;
  }
  const auto known = std::ranges::find(Chests(), type, &InventoryChest::Type);
  // There is one entry for each type. A further chest raises its count and registers no new
  // duration.
  if (known != Chests().end()) {
    (*known)->IncreaseCount(**offer);
    return;
  }
  Chests().push_back(std::make_shared<InventoryChest>(json, *offer));
  DurationManager::Instance().Add(Chests().back());
}

// The counterpart of AddItemIfDoesNotExist for cards and medals: they come with their own class,
// so no cast is needed, and no duration is registered.
template <class T>
void Inventory::AddDecoration(const std::shared_ptr<T>& item, bool markAsNew) {
  if (HaveItemWithID(Items<T>(), item->ItemID())) {
    return;
  }
  Items<T>().push_back(item);
  item->SetBuyed(true);
  item->SetEnabled();
  if (markAsNew) {
    MarkAsNew(item);
  }
}

void Inventory::AddCard(int cardID, bool markAsNew) {
  if (const std::shared_ptr<Card> card = CardList::Instance().GetCard(cardID)) {
    return AddDecoration(card, markAsNew);
  }
  ExceptionAnalytic::Instance().AddException(
      "[Inventory.AddCard(int)] There is no card with id={0} in CardList.Instance.Cards UserID={1}", cardID,
      LocalUser::UserID());
}

void Inventory::AddMedal(int medalID, bool markAsNew) {
  if (const std::shared_ptr<Medal> medal = MedalsList::Instance().GetMedal(medalID, MedalSlotNumber::None)) {
    return AddDecoration(medal, markAsNew);
  }
  ExceptionAnalytic::Instance().AddException(
      "[Inventory.AddMedal(int)] There is no medal with id={0} in MedalsList.Instance.Medals UserID={1}", medalID,
      LocalUser::UserID());
}

void Inventory::OnBoughtSomeItem(Ref<JexItem> item, bool isBought) {
  // Handles a failed purchase too, which must leave the inventory unchanged.
  if (isBought) {
    AddItem(item, false);
  }
}

void Inventory::OnBlueprintCrafted(Ref<::Blueprint> blueprint) {
  // Added before the event, so that its handlers find the item in the inventory.
  AddItem(blueprint->ContainedItem(), false);
  OnBlueprintItemAdded(blueprint);
}

// ---- parts on a weapon. Each call relays one report of the weapon's places.

void Inventory::SetWeaponPart(Ref<Weapon> weapon, Ref<WeaponPart> part) {
  // A loan may end while a part for the weapon is being bought.
  if (weapon != nullptr && weapon->IsBuyed() && part != nullptr && weapon->IsWeaponPartSuitable(part)) {
    // Subscribed before the change, as a report raised during Set would otherwise be missed. The
    // handler takes itself off again.
    weapon->PartSlot().OnSet.Add(this, &Inventory::OnWeaponPartHasBeenSet);
    weapon->PartSlot().Set(part, true);
  }
}

void Inventory::SetWeaponParts(Ref<Weapon> weapon, const List<WeaponPart>& parts) {
  // With an empty list there is no part to report, and the subscription would stay behind for some
  // later change.
  if (weapon != nullptr && !parts.empty()) {
    weapon->PartSlot().OnSet.Add(this, &Inventory::OnWeaponPartHasBeenSet);
    weapon->PartSlot().Set(parts);
  }
}

void Inventory::UnsetWeaponPart(Ref<Weapon> weapon, Ref<WeaponPart> part) {
  if (weapon != nullptr && part != nullptr) {
    // The same pattern as for setting: subscribe, change, and let the handler end the
    // subscription.
    weapon->PartSlot().OnUnset.Add(this, &Inventory::OnWeaponPartHasBeenUnset);
    weapon->PartSlot().Unset(part);
  }
}

void Inventory::OnWeaponPartHasBeenSet(const Weapon& weapon, Ref<WeaponPart> part, Ref<WeaponPart> previous) {
  // Removed before the event is passed on. A handler that sets another part subscribes anew, and
  // removing afterwards would cut off that report.
  weapon.PartSlot().OnSet.Remove(this, &Inventory::OnWeaponPartHasBeenSet);
  // The order changes here: the weapon reports the new part first, this event gives the previous
  // one first. Both have the same type, so the compiler won't notice a mix-up.
  OnWeaponPartHasBeenSetEvent(weapon, previous, part);
}

void Inventory::OnWeaponPartHasBeenUnset(const Weapon& weapon, Ref<WeaponPart> part) {
  weapon.PartSlot().OnUnset.Remove(this, &Inventory::OnWeaponPartHasBeenUnset);
  OnWeaponPartHasBeenUnsetEvent(weapon, part);
}
