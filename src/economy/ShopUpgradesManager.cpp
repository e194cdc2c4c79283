/*
 * Builds the upgrade chains of weapons, wears and killstreaks from JSON records and answers what
 * place an item has in its chain. The three loaders share one template, which links each level to
 * its source and reward item, keeps the levels sorted by rank and puts a level without a source in
 * front. The rank lookups read the tables filled this way, so loading must come before them, and
 * Clean before loading again. The ownership checks are static and follow the item's own link to
 * its next level instead.
 */
#include "economy/ShopUpgradesManager.h"

#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/WeaponPartSlot.h"

using engine::Log;
using GameLogic::JSON::JSON_Upgrades;

namespace {

// The names differ between the kinds, the rest is the same.
struct SourceAndReward {
  int Source;
  int Reward;
};
// For a killstreak record this plain overload is preferred to the template below, so the template
// is never asked for field names that such a record lacks.
SourceAndReward ItemsOf(const JSON_Upgrades::JSON_KillStreakUpgrade& json) {
  return {json.sid, json.rid};
}
template <class Record>
SourceAndReward ItemsOf(const Record& json) {
  return {json.w_id, json.rw_id};
}

// Works in two passes: first the records become levels, then each chain gets its stub. Records of
// ranks 2 and 1 make the chain [2], then [1, 2], and at last [0, 1, 2]. The table must be empty at
// the start, because the second pass takes the first item from the source of the front level, and
// a stub has none.
template <class Level, class Record, class Item>
void LoadChains(ShopUpgradesManager::Table<Level>& table, const std::vector<Record>& records,
                const std::vector<std::shared_ptr<Item>>& shopItems, const char* missingSource) {
  const auto byRank = [](const std::shared_ptr<Level>& level) { return level->Rank(); };
  for (const Record& record : records) {
    // This creates the chain even if none of its records is accepted, hence the check for empty
    // chains below.
    std::vector<std::shared_ptr<Level>>& chain = table[record.u_id];
    // Of two records with the same rank in a chain the first one wins.
    if (std::ranges::find(chain, record.lvl, byRank) != chain.end()) {
      continue;
    }
    const auto [sourceID, rewardID] = ItemsOf(record);
    const std::shared_ptr<Item> source = ShopManager::Find(shopItems, sourceID);
    if (source == nullptr) {
      ExceptionAnalytic::Instance().AddException(missingSource, sourceID);
      continue;
    }
    // Only a missing source drops a level. One with an unknown reward is still added, and CanBuy
    // refuses to sell it.
    const auto level = std::make_shared<Level>(record, source, ShopManager::Find(shopItems, rewardID));
    chain.insert(std::ranges::upper_bound(chain, level->Rank(), {}, byRank), level);
    // IsOutgrown and GetUpgradeRank start from this link to the level that leads on from the item.
    source->SetUpgrade(level);
    source->SetUpgradeID(level->UpgradeID());
  }
  for (auto& [upgradeID, chain] : table) {
    if (chain.empty()) {
      continue;
    }
    // The first item of a chain, too, is the reward of a level.
    const std::shared_ptr<Item> first = std::dynamic_pointer_cast<Item>(chain.front()->SourceShopItem());
    chain.insert(chain.begin(),
                 std::make_shared<Level>(Record::CreateStub(upgradeID, first->ItemID()), nullptr, first));
    std::ranges::stable_sort(chain, {}, byRank);
    // The last item is the source of no level, so the first pass gave it no chain ID.
    // GetUpgradeRank needs one to find the chain for it.
    if (const auto last = std::dynamic_pointer_cast<Item>(chain.back()->RewardShopItem())) {
      last->SetUpgradeID(upgradeID);
    }
  }
}

}  // namespace

void ShopUpgradesManager::Clean() {
  _weaponUpgrades.clear();
  _wearUpgrades.clear();
  _killStreakUpgrades.clear();
}

void ShopUpgradesManager::LoadWeaponsUpgrades(const std::vector<JSON_Upgrades::JSON_WeaponUpgrade>& upgrades,
                                              const List<Weapon>& shopWeapons) {
  LoadChains(_weaponUpgrades, upgrades, shopWeapons,
             "[ShopUpgradesManager.LoadWeaponsUpgrades(...)] Cant find weapon in shop! WeaponID={0}");
}

void ShopUpgradesManager::LoadWearsUpgrades(const std::vector<JSON_Upgrades::JSON_WearUpgrade>& upgrades,
                                            const List<Wear>& shopWears) {
  LoadChains(_wearUpgrades, upgrades, shopWears,
             "[ShopUpgradesManager.LoadWearsUpgrades(...)] Cant find wear in shop! WearID={0}");
}

void ShopUpgradesManager::LoadKillStreakUpgrades(const std::vector<JSON_Upgrades::JSON_KillStreakUpgrade>& upgrades,
                                                 const List<KillStreak>& shopKillstreaks) {
  LoadChains(_killStreakUpgrades, upgrades, shopKillstreaks,
             "[ShopUpgradesManager.LoadKillStreakUpgrades(...)] Cant find killstreak in shop! KillstreakID={0}");
}

// Walks the chain upwards and stops at the last owned level, so the list must be sorted by rank.
// If that level has rank 2, the rewards of levels 0 and 1 are switched off and the reward of level
// 2 is left alone. Nothing happens when no level is owned.
void ShopUpgradesManager::DisablePassedItemsOfChain(const BaseUpgrade& anyLevel) {
  const BaseUpgrade* last = anyLevel.GetLastOwnedLevel();
  if (last == nullptr) {
    return;
  }
  for (const BaseUpgrade::Ref& level : anyLevel.GetUpgradesList()) {
    if (level->Rank() >= last->Rank()) {
      return;
    }
    if (const std::shared_ptr<JexItem>& item = level->RewardShopItem()) {
      item->SetEnabled(false);
      item->SetBuyed(false);
      NewlyAddedItemsManager::OnNewItemInspected(item);  // no window shows it any more
      if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item)) {
        weapon->PartSlot().Clear();  // its parts are free for others
      }
    } else {
      const BaseUpgrade& target = *level;
      Log::Error(Format("[ShopUpgradesManager] No NextShopItem. ItemID={0}, Type={1}", level->SourceShopItemID(),
                        engine::DottedName(typeid(target))));
    }
  }
}

std::shared_ptr<BaseUpgrade> ShopUpgradesManager::GetUpgrade(JexItemType type, int upgradeID, int rank) const {
  switch (type) {
    case JexItemType::WEAPON:
      return GetUpgrade(_weaponUpgrades, upgradeID, rank);
    case JexItemType::WEAR:
      return GetUpgrade(_wearUpgrades, upgradeID, rank);
    case JexItemType::KILLSTREAK:
      return GetUpgrade(_killStreakUpgrades, upgradeID, rank);
    default:
      return nullptr;
  }
}

std::shared_ptr<BaseUpgrade> ShopUpgradesManager::GetLastUpgradeLevel(JexItemType type, int upgradeID) const {
  switch (type) {
    case JexItemType::WEAPON:
      return GetLastUpgradeLevel(_weaponUpgrades, upgradeID);
    case JexItemType::WEAR:
      return GetLastUpgradeLevel(_wearUpgrades, upgradeID);
    case JexItemType::KILLSTREAK:
      return GetLastUpgradeLevel(_killStreakUpgrades, upgradeID);
    default:
      return nullptr;
  }
}

// An item takes the rank of the level that leads on from it, and the last item takes one more than
// the last level. With levels 0, 1 and 2 the three items get 1, 2 and 3. The item must also be a
// JexItem, or the cast below throws.
int ShopUpgradesManager::GetUpgradeRank(const IUpgradableJexItem& item) const {
  constexpr int NONE = -1;
  if (item.Upgrade() != nullptr) {
    return item.Upgrade()->Rank();
  }
  const JexItemType type = dynamic_cast<const JexItem&>(item).ItemType();
  const std::shared_ptr<BaseUpgrade> last = GetLastUpgradeLevel(type, item.UpgradeID());
  return item.UpgradeID() > 0 && last != nullptr ? last->Rank() + 1 : NONE;
}

// Compares the level that leads on from the item with the last owned one. If the item leads to
// level 2 and level 2 is owned, the player has its reward and the item is outgrown; if only level
// 1 is owned, it is not. The last item of a chain leads to no level, so it is never outgrown.
bool ShopUpgradesManager::IsOutgrown(const JexItem& item) {
  const auto* upgradable = dynamic_cast<const IUpgradableJexItem*>(&item);
  const BaseUpgrade* next = upgradable != nullptr ? upgradable->Upgrade().get() : nullptr;
  const BaseUpgrade* last = next != nullptr ? next->GetLastOwnedLevel() : nullptr;
  return last != nullptr && last->Rank() >= next->Rank();
}

std::shared_ptr<JexItem> ShopUpgradesManager::PresentOf(Ref<JexItem> item) {
  return IsOutgrown(*item)
             ? dynamic_cast<const IUpgradableJexItem&>(*item).Upgrade()->GetLastOwnedLevel()->RewardShopItem()
             : item;
}

// A bought item that still has a duration counts as rented, unless it is outgrown.
bool ShopUpgradesManager::IsOwnedForGood(const JexItem& item) {
  const auto* rented = dynamic_cast<const JexRentableItem*>(&item);
  return IsOutgrown(item) || (item.IsBuyed() && !(rented && rented->Duration()));
}

bool ShopUpgradesManager::ApplyUpgradableItemFromSetPack(Ref<JexItem> item, List<Weapon>* weapons) {
  if (item == nullptr) {
    Log::Error("[ShopUpgradesManager.ApplyUpgradableItemFromSetPack(...)] jexItem is null!");
    return false;
  }
  const auto add = [weapons](Ref<JexItem> owned) {
    if (const auto weapon = std::dynamic_pointer_cast<Weapon>(owned); weapon != nullptr && weapons != nullptr) {
      weapons->push_back(weapon);
    }
  };
  // An outgrown item is not prepared for use, as that would bring back what the better one
  // replaced; the list gets the better one.
  if (IsOutgrown(*item)) {
    add(PresentOf(item));
    return false;
  }
  ShopManager::PrepareItemForUsing(item);
  add(item);
  return true;
}
