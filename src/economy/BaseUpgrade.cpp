/*
 * Describes one level of an upgrade, which turns a source item into a reward item, and answers
 * questions about the chain it belongs to. Levels with the same upgrade ID form a chain, kept in
 * the tables of ShopUpgradesManager. GetUpgradesList, which each kind of upgrade overrides,
 * fetches it, and the shared methods search it. They rely on the chain being sorted by rising
 * rank, and find nothing until the manager has stored it.
 */
#include "economy/BaseUpgrade.h"

#include <algorithm>

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "foundation/Lookup.h"
#include "profile/LocalUser.h"

using GameLogic::JSON::JSON_Upgrades;

namespace {

// Nothing records the purchase of a level as such: it counts as bought when the player has its
// reward.
bool IsBought(const BaseUpgrade::Ref& level) {
  return level->RewardShopItem() != nullptr && level->RewardShopItem()->IsBuyed();
}

// Copies the chain into references to the base class, so that the shared methods can work on any
// kind. An unknown ID gives an empty chain.
template <class T>
std::vector<BaseUpgrade::Ref> FindChain(const ShopUpgradesManager::Table<T>& table, int upgradeID) {
  const auto chain = table.find(upgradeID);
  return chain == table.end() ? std::vector<BaseUpgrade::Ref>()
                              : std::vector<BaseUpgrade::Ref>(chain->second.begin(), chain->second.end());
}

}  // namespace

// The time comes in minutes and is kept in seconds: 90 becomes 5400. A missing price leaves _cost
// empty.
BaseUpgrade::BaseUpgrade(const JSON_Upgrades::JSON_BaseUpgrade& json, const std::shared_ptr<JexItem>& source,
                         std::shared_ptr<JexItem> reward)
    : _upgradeID(json.u_id),
      _rank(json.lvl),
      _isEnabled(json.ena),
      _needLvl(json.nlvl),
      _blueprintID(json.bid),
      _blueprintCount(json.bcn),
      _delaySec(json.tm * 60),
      _sourceID(json.sid),
      _rewardID(json.rid),
      _source(source),
      _reward(std::move(reward)) {
  if (json.sc) {
    _cost.emplace(*json.sc);
  }
}

bool BaseUpgrade::IsLocked() const {
  return LocalUser::Level() < _needLvl;
}

BaseUpgrade::Ref BaseUpgrade::FindLevel(int rank) const {
  const std::vector<Ref> levels = GetUpgradesList();
  return FindBy(levels, rank, [](const Ref& level) { return level->Rank(); });
}

// True for any lower level of the same chain, not just the one right below: for rank 4 these are
// 1, 2 and 3. Null gives false.
bool BaseUpgrade::IsPrevLevel(const Ref& upgrade) const {
  return upgrade != nullptr && upgrade->_upgradeID == _upgradeID && upgrade->_rank < _rank;
}

ShopCost BaseUpgrade::ForceFinishUpgradeCost() const {
  if (!IsDelayedUpgrade()) {
    return ShopCost(0);
  }
  // An upgrade that hasn't been started yet is priced for its whole delay.
  const float left = IsInProgress() ? UpgradeDelaySecLeft() : static_cast<float>(_delaySec);
  // From these seconds on, with the gold that they cost and that of each further second.
  static constexpr struct {
    float From;
    double Gold;
    double PerSecond;
  } BANDS[] = {{86400, 150, 0.00086805555555556}, {3600, 12, 0.0016666666666667}, {60, 1, 0.0031073446327684}};
  // The longest band comes first and the first match wins, so the order matters. With 7200 seconds
  // left the second applies: 3600 * 0.00166... + 12 = 18 gold. Two days cost 75 + 150 = 225. The
  // bands meet at their borders: exactly 86400 seconds fall into the second and give 150, the same
  // as the start of the first.
  for (const auto& [from, gold, perSecond] : BANDS) {
    if (left > from) {
      return ShopCost(0, static_cast<std::uint32_t>(engine::RoundToInt((left - from) * perSecond + gold)));
    }
  }
  // A minute or less still costs 1 gold.
  return ShopCost(0, 1);
}

bool BaseUpgrade::IsAnyLevelAlreadyBought() const {
  return std::ranges::any_of(GetUpgradesList(), IsBought);
}

bool BaseUpgrade::IsAnyUpLevelAlreadyBought() const {
  // The level itself is included: for rank 2, owning the reward of 2 or 3 counts, that of 1
  // doesn't.
  return std::ranges::any_of(GetUpgradesList(),
                             [this](const Ref& level) { return level->Rank() >= _rank && IsBought(level); });
}

const BaseUpgrade* BaseUpgrade::GetLastBuyedLevel() const {
  const std::vector<Ref> levels = GetUpgradesList();
  // Searched from the end, so the highest bought level is found even if lower ones were skipped.
  // Null when none is bought. The pointer doesn't own the level and is good as long as the manager
  // keeps the chain.
  const auto found = std::find_if(levels.rbegin(), levels.rend(), IsBought);
  return found == levels.rend() ? nullptr : found->get();
}

const BaseUpgrade* BaseUpgrade::GetLastLevel() const {
  const std::vector<Ref> levels = GetUpgradesList();
  return levels.empty() ? nullptr : levels.back().get();
}

int BaseUpgrade::GetLastRankIndex(bool onlyEnabled) const {
  const std::vector<Ref> levels = GetUpgradesList();
  if (onlyEnabled) {
    // A count, not a rank. The two agree while ranks start at 1 and the enabled levels come first:
    // with ranks 1 to 5 and the first three enabled this gives 3, and without the flag 5.
    return static_cast<int>(std::ranges::count_if(levels, [](const Ref& level) { return level->IsEnabled(); }));
  }
  return levels.empty() ? 0 : levels.back()->Rank();
}

int BaseUpgrade::NeededBlueprintsToNextNotBuyedUpgrade() const {
  if (const BaseUpgrade* last = GetLastBuyedLevel()) {
    const std::vector<Ref> levels = GetUpgradesList();
    // The first level above the last bought one, which is the next since ranks rise. After the top
    // level, or before a disabled one, no blueprints are needed.
    const auto next = std::ranges::find_if(levels, [last](const Ref& level) { return level->_rank > last->_rank; });
    return next != levels.end() && (*next)->IsEnabled() ? (*next)->BlueprintCountToUpgrade() : 0;
  }
  const std::shared_ptr<JexItem> source = SourceShopItem();
  return source != nullptr && source->IsBuyed() ? 0 : _blueprintCount;
}

std::string BaseUpgrade::ToText() const {
  const std::shared_ptr<JexItem> source = SourceShopItem();
  // The reward stands in when there is no source item; with neither, the text says null.
  const std::shared_ptr<JexItem>& item = source != nullptr ? source : _reward;
  return Format(
      "[BaseUpgrade] UpgradeID={0}, UpgradeLevelValue={1}, SourceShopItemID={2}, NeedLvl={3}, IsEnabled={4}, Item "
      "type={5}. ShopItem={6}",
      _upgradeID, _rank, _sourceID, _needLvl, _isEnabled, item == nullptr ? "null" : NameOf(item->ItemType()),
      item == nullptr ? "null" : item->SystemName());
}

WeaponUpgrade::WeaponUpgrade(const JSON_Upgrades::JSON_WeaponUpgrade& json, const std::shared_ptr<Weapon>& source,
                             const std::shared_ptr<Weapon>& reward)
    : BaseUpgrade(json, source, reward) {
  // Weapons carry their item IDs in fields of their own, so these are set after the base has read
  // sid and rid. Wears do the same; killstreaks keep those of the base.
  SetItemIDs(json.w_id, json.rw_id);
}
std::vector<BaseUpgrade::Ref> WeaponUpgrade::GetUpgradesList() const {
  return FindChain(ShopManager::Instance().UpgradesManager().WeaponUpgrades(), UpgradeID());
}

WearUpgrade::WearUpgrade(const JSON_Upgrades::JSON_WearUpgrade& json, const std::shared_ptr<Wear>& source,
                         const std::shared_ptr<Wear>& reward)
    : BaseUpgrade(json, source, reward) {
  SetItemIDs(json.w_id, json.rw_id);
}
std::vector<BaseUpgrade::Ref> WearUpgrade::GetUpgradesList() const {
  return FindChain(ShopManager::Instance().UpgradesManager().WearUpgrades(), UpgradeID());
}

KillStreakUpgrade::KillStreakUpgrade(const JSON_Upgrades::JSON_KillStreakUpgrade& json,
                                     const std::shared_ptr<KillStreak>& source,
                                     const std::shared_ptr<KillStreak>& reward)
    : BaseUpgrade(json, source, reward) {}
std::vector<BaseUpgrade::Ref> KillStreakUpgrade::GetUpgradesList() const {
  return FindChain(ShopManager::Instance().UpgradesManager().KillStreakUpgrades(), UpgradeID());
}
