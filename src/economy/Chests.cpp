/*
 * Holds the logic of chests: the terms and sprites of a type, the list of drops that a chest gave,
 * and the two records of a chest, as it is offered and as the player has it. An owned chest keeps
 * its wait as a duration, and its state and the price of ending the wait are worked out from that
 * at each call instead of being stored. The drop list is filtered, cut and merged in place, so the
 * order of these steps changes the result.
 */
#include "economy/Chests.h"

#include <algorithm>

#include "economy/ShopChestsManager.h"
#include "engine/text/Format.h"
#include "foundation/UnixTime.h"

using Chests::ChestType;
using GameLogic::JSON::JSON_ChestItems;
using GameLogic::JSON::JSON_InventoryChest;

namespace Chests {

// The name of the enumerator becomes part of the term, as in Chests/chest_RARE, so renaming a
// value of ChestType also changes the term that is looked up.
std::string BaseChest::GetNameTerm(ChestType type) {
  return Format("Chests/chest_{0}", type);
}
std::string BaseChest::GetDescTerm(ChestType type) {
  return Format("Chests/desc_{0}", type);
}
std::string BaseChest::GetPossibleDropTerm(ChestType type) {
  return Format("ChestsDrop/{0}", type);
}
std::string BaseChest::GetRewardCountTerm(ChestType type) {
  return Format("Chests/reward_count_{0}", type);
}

// Several types share one picture: RARE_X3 becomes RARE and gives img_RARE. A type without a case
// uses its own name, so a new one needs either a sprite of that name or a case here.
std::string BaseChest::GetSpriteName(ChestType type) {
  using enum ChestType;
  switch (type) {
    case CONTRACT_1:
    case TUTORIAL:
      type = COMMON;
      break;
    case CONTRACT_2:
    case LEVEL:
    case RARE_X3:
      type = RARE;
      break;
    case CONTRACT_3:
    case ELITE_X3:
      type = ELITE;
      break;
    case LEGENDARY_X3:
      type = LEGENDARY;
      break;
    default:
      break;
  }
  return Format("img_{0}", type);
}

// ---- what a chest gave

void ChestResult::Item::AddItemValue(const Item& other) {
  // Only the type is compared. That the ids match too is up to the caller, as in
  // GroupIdenticalItems.
  if (other.DType == DType) {
    Value += other.Value;
  }
}

std::string ChestResult::Item::ToText() const {
  return Format("[Item] DType={0}, ItemID={1}, Value={2}", DType, ItemID, Value);
}

ChestResult::ChestResult(const std::vector<GameLogic::JSON::JSON_ChestResult::JSON_Item>& items) {
  for (const auto& item : items) {
    Items.push_back({static_cast<DropType>(item.t), item.i, item.v});
  }
}

void ChestResult::CutItemsArray(int maxItemsCount) {
  // Negative counts become 0 before the cast; -1 would otherwise turn into a huge unsigned number
  // and nothing would be cut.
  const auto count = static_cast<std::size_t>(std::max(maxItemsCount, 0));
  if (Items.size() > count) {
    Items.erase(Items.begin() + static_cast<std::ptrdiff_t>(count), Items.end());
  }
}

// An empty list of ids removes everything, and drops without an id stay only when 0 is in the
// list.
void ChestResult::ApplyIDsFilter(const std::vector<int>& validIDs) {
  std::erase_if(Items, [&](const Item& item) { return std::ranges::find(validIDs, item.ItemID) == validIDs.end(); });
}

void ChestResult::ApplyDropTypesFilter(const std::vector<DropType>& validDropTypes) {
  std::erase_if(
      Items, [&](const Item& item) { return std::ranges::find(validDropTypes, item.DType) == validDropTypes.end(); });
}

// A group stands where its first item stood. Grenade 5 with 10, credits with 100 and grenade 5
// with 20 become grenade 5 with 30 and credits with 100. Cutting that list to two before grouping
// would lose the last 20.
void ChestResult::GroupIdenticalItems() {
  std::vector<Item> groups;
  for (const Item& item : Items) {
    const auto same = std::ranges::find_if(
        groups, [&](const Item& group) { return group.DType == item.DType && group.ItemID == item.ItemID; });
    if (same == groups.end()) {
      groups.push_back(item);
    } else {
      same->AddItemValue(item);
    }
  }
  Items = std::move(groups);
}

std::string ChestResult::ToText() const {
  std::string text = "\n";
  for (const Item& item : Items) {
    text += item.ToText() + "\n";
  }
  return text;
}

}  // namespace Chests

// ---- a chest on offer

ShopChest::ShopChest(const JSON_ChestItems::JSON_Chest& json)
    : BaseChest(static_cast<ChestType>(json.t)),
      _id(json.i),
      _openMins(json.oM),
      _isShop(json.iS == 1),
      _enabled(json.ena == 1),
      _discount(json.d),
      _isHit(json.p),
      _cost(json.sc ? ShopCost(*json.sc) : ShopCost(0)) {
  // Stays empty without an old price in the record, whereas a missing current price becomes a cost
  // of 0.
  if (json.psc) {
    _prevCost.emplace(*json.psc);
  }
}

std::string ShopChest::ToText() const {
  return Format(
      "[ShopChest] Type={0}, OpenMins={1}, IsShop={2}, Enabled={3}, Discount={4}, IsHit={5}, Cost={6}, "
      "PrevShopCost={7}",
      Type(), _openMins, _isShop, _enabled, _discount, _isHit, _cost, _prevCost);
}

// ---- chests that the player has

InventoryChest::InventoryChest(const JSON_InventoryChest& json, std::shared_ptr<::ShopChest> shopChest)
    : BaseChest(static_cast<ChestType>(json.cT)), _count(json.cnt), _shopChest(std::move(shopChest)) {
  Unlock(json.opTime);
}

void InventoryChest::Unlock(std::uint32_t whenChestWillBeUnlocked) {
  _whenUnlocked = whenChestWillBeUnlocked;
  if (_whenUnlocked == 0) {
    SetDuration({});
  } else {
    // The wait ends one second after the given moment: for 1000 at a clock of 940 it is 61
    // seconds. The sum is made in 64 bits, since a moment that has passed must give a negative
    // number and not wrap to a huge one.
    SetDuration(::Duration(static_cast<float>(_whenUnlocked + std::int64_t{1} - UnixTime::CurrentPHPTime())));
  }
}

void InventoryChest::IncreaseCount(const BaseChest& other) {
  if (other.Type() == Type()) {
    ++_count;
  }
}

// Follows from the duration alone: none means locked, a running one unlocking, and one that has
// run out unlocked.
Chests::ChestState InventoryChest::State() const {
  if (!Duration()) {
    return Chests::ChestState::Locked;
  }
  return IsUnlockingInProgress() ? Chests::ChestState::Unlocking : Chests::ChestState::Unlocked;
}

// The calculation never goes below 5, so 0 means that there is no duration at all.
std::int16_t InventoryChest::ForceUnlockPrice() const {
  return Duration() ? ShopChestsManager::CalcForceUnlockGemPrice(UnlockingTotalSecLeft()) : std::int16_t{0};
}

std::string InventoryChest::ToText() const {
  return Format(
      "[InventoryChest] Type={0}, Count={1}, OpeningUNIXTime={2}, ForceUnlockPrice={3}, State={4}\nUnlockDuration={5}",
      Type(), _count, _whenUnlocked, ForceUnlockPrice(), State(), Duration());
}
