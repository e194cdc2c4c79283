/*
 * Keeps lists of the owned weapons, wear and killstreaks for which an upgrade opens at exactly the
 * player's current level. Init subscribes to the level event and notes the starting level; a real
 * change of level then rebuilds the lists from the inventory and the shop's upgrade chains.
 * Queries read these lists, and the Remove methods take single items out until a later rebuild.
 * The state is static, so Clean must come before another Init can subscribe again.
 */
#include "economy/UpgradesNotificationsManager.h"

#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"

namespace {

template <class Item, class Level>
std::vector<std::shared_ptr<Item>> CollectNewAvailableUpgrades(const ShopUpgradesManager::Table<Level>& chains) {
  // The needed level must equal the player's, not just be reached: at level 12 an upgrade that
  // needs 12 counts, but one that needs 11 doesn't, even if it was never bought.
  const auto isNew = [](const std::shared_ptr<Level>& level) {
    return level->NeedLvl() == LocalUser::Level() && level->IsEnabled() && !level->IsAnyUpLevelAlreadyBought() &&
           !level->IsInProgress();
  };
  std::vector<std::shared_ptr<Item>> items;
  for (const std::shared_ptr<Item>& item : Inventory::Instance().Items<Item>()) {
    const auto chain = chains.find(item->UpgradeID());
    if (chain == chains.end()) {
      continue;
    }
    // The first match in the chain is enough, so an item is listed once even if two of its levels
    // open together. The flag is set on the shop's own level object, so this call changes more
    // than its result.
    if (const auto level = std::ranges::find_if(chain->second, isNew); level != chain->second.end()) {
      (*level)->SetNewlyAvailable(true);
      items.push_back(item);
    }
  }
  return items;
}

template <class T>
bool Contains(const std::vector<std::shared_ptr<T>>& list, const std::shared_ptr<JexItem>& item) {
  return std::ranges::find(list, item) != list.end();
}

}  // namespace

void UpgradesNotificationsManager::Init() {
  // Keeps a second call from adding the handler twice.
  if (!_isInited) {
    LocalUser::OnLevelChangedEvent.Add(&OnLevelChanged);
    _level = LocalUser::Level();
    _isInited = true;
  }
}

void UpgradesNotificationsManager::Clean() {
  LocalUser::OnLevelChangedEvent.Remove(&OnLevelChanged);
  _weapons.clear();
  _wears.clear();
  _killstreaks.clear();
  _isInited = false;
}

void UpgradesNotificationsManager::OnLevelChanged() {
  // The event can come without a new level. A rebuild then would bring back items that were
  // already removed as inspected.
  if (LocalUser::Level() == _level) {
    return;
  }
  _level = LocalUser::Level();
  const ShopUpgradesManager& upgrades = ShopManager::Instance().UpgradesManager();
  _wears = CollectNewAvailableUpgrades<Wear>(upgrades.WearUpgrades());
  // Of the armour only the one that is worn.
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  // Without a selected kit this is null, and the filter below then drops all wear of type Others.
  const std::shared_ptr<Wear> worn = kit == nullptr ? nullptr : kit->View()[JexWearType::Others];
  std::erase_if(_wears, [&worn](const std::shared_ptr<Wear>& wear) {
    return wear->WearType() == JexWearType::Others && wear != worn;
  });
  _weapons = CollectNewAvailableUpgrades<Weapon>(upgrades.WeaponUpgrades());
  _killstreaks = CollectNewAvailableUpgrades<KillStreak>(upgrades.KillStreakUpgrades());
}

int UpgradesNotificationsManager::GetCountWeaponUpgrade(WeaponType type) {
  return static_cast<int>(std::ranges::count(_weapons, type, &Weapon::WeaponType));
}

bool UpgradesNotificationsManager::ExistWeaponUpgrade(const std::shared_ptr<JexItem>& item) {
  return Contains(_weapons, item);
}
bool UpgradesNotificationsManager::ExistWearUpgrade(const std::shared_ptr<JexItem>& item) {
  return Contains(_wears, item);
}
bool UpgradesNotificationsManager::ExistKillstreakUpgrade(const std::shared_ptr<JexItem>& item) {
  return Contains(_killstreaks, item);
}

void UpgradesNotificationsManager::RemoveInspectedWpnUpgrade(const std::shared_ptr<JexItem>& item) {
  // Compares pointers; an item that isn't listed changes nothing.
  std::erase(_weapons, item);
}
void UpgradesNotificationsManager::RemoveInspectedWearUpgrade(const std::shared_ptr<JexItem>& item) {
  std::erase(_wears, item);
}
void UpgradesNotificationsManager::RemoveInspectedKillstreakUpgrade(const std::shared_ptr<JexItem>& item) {
  std::erase(_killstreaks, item);
}
