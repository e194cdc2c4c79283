/*
 * Rebuilds what the player owns from the server's answer, and takes items away when their rent
 * ends. A load empties the lists, looks up each record's id in the shop, writes counts and rents
 * onto the shop's shared items and lists those still owned; OnLoad comes next, and the kits are
 * repaired last. Weapons whose rent ended while the player was away are collected during the load,
 * so that their places can be refilled once the kits are ready. Rents that end later arrive
 * through the DurationManager's event, which clears the kits, drops the item and then refills the
 * same places.
 */
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Cards.h"
#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/json/JSONHelper.h"
#include "economy/Chests.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "economy/UpgradesNotificationsManager.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/UnixTime.h"
#include "profile/DefaultUserKitReserveInitializer.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "profile/WeaponPartSlot.h"

// What the player owns according to the server, and the ends of rents.

using namespace GameLogic::JSON;

namespace {

// The catalogue's own item. None, and reported, when it lacks it.
template <class T>
std::shared_ptr<T> FindInShop(const Inventory::List<T>& shopItems, int id, const char* message) {
  std::shared_ptr<T> item = ShopManager::Find(shopItems, id);
  if (item == nullptr) {
    // In the messages {0} takes the id and {1} the user; some of them use {0} alone.
    ExceptionAnalytic::Instance().AddException(message, id, LocalUser::UserID());
  }
  return item;
}

// Who owns an item doesn't own those that it replaced.
template <class Table>
void DisablePassedItems(const Table& chains) {
  for (const auto& [id, chain] : chains) {
    ShopUpgradesManager::DisablePassedUpgradeItems(chain);
  }
}

// No battle begins while the kit lacks a weapon. What the rented one replaced comes back, or else the first that he
// has.
void FillPlace(const std::shared_ptr<UserKit>& kit, int place) {
  // The order of the tests matters: TryToEquipPrevWpn changes the kit, so it may run only once the
  // kit is known to be in use and the place to be vacant.
  if (kit->IsEmpty() || kit->WeaponSlot().GetSlotItemModel(place) != nullptr ||
      kit->WeaponSlot().TryToEquipPrevWpn(place)) {
    return;
  }
  const Inventory::List<Weapon>& weapons = Inventory::Instance().Weapons();
  // What he has outgrown may still be among them.
  const auto fits = [place](const std::shared_ptr<Weapon>& weapon) {
    return weapon->Slot() == place && weapon->IsBuyed();
  };
  // The first match in list order wins. With no match the place stays empty.
  if (const auto own = std::ranges::find_if(weapons, fits); own != weapons.end()) {
    kit->WeaponSlot().Set(*own, true);
  }
}

}  // namespace

void Inventory::Init(const JSON_Inventory& json) {
  Clean();
  Subscribe();
  // Checked after Clean and Subscribe, so a refusal leaves empty lists, Initialized() false and no
  // OnLoad, while the events are already followed.
  if (!json.result) {
    throw engine::InvalidOperation("[Inventory] OnLoading response is null or result is false");
  }
  // Has to come before Fill, which compares the server's end times with the corrected clock. A
  // zero leaves the clock as it was.
  if (json.st != 0) {
    UnixTime::SetTimeDifferenceWithPHP(json.st);
  }
  List<Weapon> expired;
  // A good answer without data still counts as a load: the lists stay empty and OnLoad is raised.
  if (json.data) {
    expired = Fill(*json.data);
  }
  // Set before the event, so that handlers which ask Initialized() get true.
  _initialized = true;
  OnLoad();
  if (LocalUser::KitsCtrl() != nullptr) {
    // The kits have found their weapons by now.
    ShopManager::Instance().UpgradesManager().ReplacePassedItemsInKits();
    // Every kit is tried for each ended weapon. FillPlace passes over empty kits and places that
    // are taken, so two ended weapons of the same slot do no harm.
    for (Ref<Weapon> weapon : expired) {
      for (const std::shared_ptr<UserKit>& kit : LocalUser::KitsCtrl()->Kits()) {
        FillPlace(kit, weapon->Slot());
      }
    }
    DefaultUserKitReserveInitializer::Apply(*LocalUser::KitsCtrl());
    LocalGrenadeSlot::EquipNotEmptyGrenades();  // what a battle has told of them may have got lost
  }
}

void Inventory::Clean() {
  _initialized = false;
  // The next load makes new ones, whose time has to count.
  for (Ref<InventoryChest> chest : Chests()) {
    // Must happen while the list still names the chests; the assignment below forgets them.
    DurationManager::Instance().Remove(chest);
  }
  _items = {};
}

void Inventory::Subscribe() {
  const auto follow = [this](auto& event, auto handler) {
    // Init runs at each load. Removing first keeps a single subscription per event; a second one
    // would add every purchase twice.
    event.Remove(this, handler);
    event.Add(this, handler);
  };
  ShopManager& shop = ShopManager::Instance();
  follow(shop.OnBuyWearRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBuyGrenadeRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBuyWeaponRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBuyBoosterRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBuyKillStreakRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBuyWeaponPartRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBuyEnhancerRequestDone, &Inventory::OnBoughtSomeItem);
  follow(shop.OnBlueprintCraftRequestDone, &Inventory::OnBlueprintCrafted);
  follow(DurationManager::Instance().OnEnd, &Inventory::OnDurationEnd);
}

// ---- loading

Inventory::List<Weapon> Inventory::Fill(const JSON_InventoryData& json) {
  ShopManager& shop = ShopManager::Instance();
  const ShopUpgradesManager& upgrades = shop.UpgradesManager();
  for (const JSON_InventoryBlueprint& record : json.bp) {
    if (const std::shared_ptr<::Blueprint> blueprint = shop.GetBlueprintByID(record.id)) {
      blueprint->SetCurrentCount(record.cnt);
      Blueprint().push_back(blueprint);
    } else {
      ExceptionAnalytic::Instance().AddException(
          "[Inventory] There is no blueprint with id={0} in ShopManager.Instance.Blueprint UserID:{1}", record.id,
          LocalUser::UserID());
    }
  }
  for (const JSON_InventoryEnhancer& record : json.en) {
    const auto enhancer = FindInShop(shop.Enhancers(), record.id,
                                     "[Inventory] There is no ENHANCER with id={0} in ShopManager UserID:{1}");
    if (enhancer != nullptr) {
      // The rent is written first because IsRentActive is asked right after. An enhancer whose
      // rent has ended is simply left out; unlike a weapon it isn't returned, as no kit place has
      // to be refilled for it.
      enhancer->SetDuration(JSONHelper::ParseDuration(record));
      if (enhancer->IsRentActive()) {
        AddItem(enhancer, false);
      }
    }
  }
  for (const JSON_InventoryChest& record : json.ch) {
    AddChest(record);
  }
  for (const JSON_InventoryWear& record : json.wr) {
    AddItem(FindInShop(shop.Wears(), record.id,
                       "[Inventory] There is no wear with id={0} in ShopManager.Instance.Wears UserID:{1}"),
            false);
  }
  // Runs once the wears are listed, since what is owned decides which steps of a chain are passed.
  // Weapons and killstreaks follow the same order below.
  DisablePassedItems(upgrades.WearUpgrades());
  // Weapons read their parts here, before json.wep has been put into WeaponParts(), so that
  // parsing can't rely on this list.
  List<Weapon> expired = FillWeaponsList(json);
  DisablePassedItems(upgrades.WeaponUpgrades());
  for (const JSON_InventoryWeaponPart& record : json.wep) {
    AddItem(
        FindInShop(shop.WeaponParts(), record.id,
                   "[Inventory] There is no weapon part with id={0} in ShopManager.Instance.WeaponParts UserID:{1}"),
        false);
  }
  for (const JSON_InventoryGrenade& record : json.gr) {
    if (const auto grenade =
            FindInShop(shop.Grenades(), record.id,
                       "[Inventory.FillGrenadeList(...)] Exception! Cant find grenade with id={0} in shop!")) {
      grenade->ChangeCount(record.cnt, false);
      AddItem(grenade, false);
    }
  }
  for (const JSON_InventoryBooster& record : json.bo) {
    if (const auto booster =
            FindInShop(shop.Boosters(), record.id,
                       "[Inventory.FillBoostersList(...)] Exception! Cant find booster with id={0} in shop!")) {
      booster->ChangeCount(record.cnt, false);
      AddItem(booster, false);
    }
  }
  FillKillstreaksList(json);
  DisablePassedItems(upgrades.KillStreakUpgrades());
  for (const JSON_InventoryVisitCards& record : json.cd) {
    AddCard(record.id, false);
  }
  for (const JSON_InventoryMedals& record : json.md) {
    AddMedal(record.id, false);
  }
  return expired;
}

Inventory::List<Weapon> Inventory::FillWeaponsList(const JSON_InventoryData& json) {
  List<Weapon> expired;
  for (const JSON_InventoryWeapon& record : json.we) {
    const auto weapon = FindInShop(ShopManager::Instance().Weapons(), record.id,
                                   "[Inventory] There is no weapon with id={0} in ShopManager.Instance.Weapons "
                                   "UserID:{1}");
    if (weapon == nullptr) {
      continue;
    }
    // Both conditions are needed: u_id 0 with eD 0 is a weapon owned for good, and so is u_id 7
    // with eD 500.
    const bool isRented = record.u_id == 0 && record.eD > 0;
    if (isRented) {
      weapon->SetDuration(JSONHelper::ParseDuration(record));
    } else {
      // The shop's object outlives a load and may still carry an earlier rent, whose end would
      // take the weapon away.
      EndRent(weapon);
    }
    if (isRented && !weapon->IsRentActive()) {
      // An ended weapon is reset on the shop's object and returned instead of listed, so FillPlace
      // can't choose it.
      weapon->SetBuyed(false);
      weapon->PartSlot().Clear();  // its parts are free for others
      NewlyAddedItemsManager::OnNewItemInspected(weapon);
      expired.push_back(weapon);
    } else {
      AddItem(weapon, false);
      weapon->PartSlot().Parse(record);
    }
  }
  return expired;
}

void Inventory::FillKillstreaksList(const JSON_InventoryData& json) {
  ShopManager& shop = ShopManager::Instance();
  for (const JSON_InventoryKillStreak& record : json.ks) {
    const auto killstreak =
        FindInShop(shop.KillStreaks(), record.id,
                   "[Inventory.FillKillstreaksList(...)] Exception! Cant find killstreak with id={0} in shop!");
    if (killstreak == nullptr) {
      continue;
    }
    AddItem(killstreak, false);
    // No upgrade is under way. The killstreak itself has been added already, and stays owned
    // whatever happens to its upgrade below.
    if (record.u_id == 0 || record.u_eD <= 0) {
      continue;
    }
    // A better one is on its way.
    const std::shared_ptr<BaseUpgrade>& upgrade = killstreak->Upgrade();
    if (upgrade == nullptr) {
      engine::Log::Error(
          Format("[Inventory.FillKillstreaksList] KillStreak upgrade is null! KillstreakID={0}, UpgID={1}",
                 killstreak->ItemID(), killstreak->UpgradeID()));
      continue;
    }
    // Time left, with one added: an end of 1000 at time 940 gives 61. An end of 1000 at time 1005
    // gives -4, and IsInProgress then decides whether it is still worth caching.
    upgrade->UpdateUpgradeDelayDuration(Duration(static_cast<float>(record.u_eD + 1 - UnixTime::CurrentPHPTime())));
    if (upgrade->IsInProgress()) {
      shop.UpgradesManager().CacheActiveDelayedUpgrade(upgrade);
    }
  }
}

// ---- rents

bool Inventory::EndRent(Ref<JexItem> item) {
  // The cast gives null both for no item and for one that can't be rented, so either returns
  // false.
  const auto rented = std::dynamic_pointer_cast<JexRentableItem>(item);
  if (rented == nullptr || !rented->Duration()) {
    return false;
  }
  // Taken off the timer before the rent is cleared, so that its end is no longer awaited.
  DurationManager::Instance().Remove(rented);
  rented->SetDuration(std::nullopt);
  return true;
}

void Inventory::OnDurationEnd(const std::shared_ptr<IItemWithDuration>& item) {
  // Weapons and enhancers are handled; anything else that the timer reports passes without effect.
  if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item)) {
    // The kits want to know what they lack while the weapon is still there.
    std::vector<std::shared_ptr<UserKit>> kits;
    // Collected before anything is unset, because afterwards IsSet would no longer tell which kits
    // had held the weapon.
    if (LocalUser::KitsCtrl() != nullptr) {
      std::ranges::copy_if(LocalUser::KitsCtrl()->Kits(), std::back_inserter(kits),
                           [&](const auto& kit) { return !kit->IsEmpty() && kit->WeaponSlot().IsSet(*weapon); });
    }
    for (const std::shared_ptr<UserKit>& kit : kits) {
      kit->WeaponSlot().Unset(weapon, true);
    }
    weapon->PartSlot().Clear();  // its parts are free for others
    ProcessExpiredItem(ShopManager::Instance().Weapons(), weapon->ItemID());
    // Must follow ProcessExpiredItem: by now the ended weapon has left Weapons() and can't be
    // picked as its own replacement.
    for (const std::shared_ptr<UserKit>& kit : kits) {
      FillPlace(kit, weapon->Slot());
    }
  } else if (const auto enhancer = std::dynamic_pointer_cast<Enhancer>(item)) {
    ProcessExpiredItem(ShopManager::Instance().Enhancers(), enhancer->ItemID());
  }
}

template <class T>
void Inventory::ProcessExpiredItem(const List<T>& shopItems, int itemID) {
  const std::shared_ptr<T> item = ShopManager::Find(shopItems, itemID);
  if (item != nullptr) {
    item->RentIsOver();
    // The shop shows an upgraded one only to who has it.
    item->SetEnabled(item->IsEnabled() && item->State() != ItemStateType::Upgrade);
    // He may never see it again.
    NewlyAddedItemsManager::OnNewItemInspected(item);
    UpgradesNotificationsManager::RemoveInspectedWpnUpgrade(item);
  }
  // Outside the null check, so an item that the shop no longer has is still removed. Matching by
  // id drops duplicates too.
  std::erase_if(Items<T>(), [itemID](Ref<T> owned) { return owned->ItemID() == itemID; });
  // Raised last, when the lists no longer hold the item; the local pointer keeps it alive for the
  // handlers.
  OnItemTimerEnd(item);
}
