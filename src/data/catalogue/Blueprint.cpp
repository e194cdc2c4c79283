/*
 * Counts the pieces of a blueprint that the player holds and spends them on an item or on a step
 * of its upgrade chain. Create ties the blueprint and the shop's item to each other, so the shop
 * needs its items before that. Whether something is already owned is asked of the item and its
 * upgrade, not stored here.
 */
#include "data/catalogue/Blueprint.h"

#include "data/json/Catalogue.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopManager.h"
#include "engine/text/Format.h"

namespace {
ShopCost CostOf(const std::optional<GameLogic::JSON::JSON_ShopCost>& json) {
  return json ? ShopCost(*json) : ShopCost(0);
}
}  // namespace

Blueprint::Blueprint(const GameLogic::JSON::JSON_Blueprint& json)
    : _id(json.i),
      _order(json.ord),
      _buyCost(CostOf(json.sc)),
      _craftCost(CostOf(json.csc)),
      _sellCost(CostOf(json.ssc)),
      _sellExp(json.se),
      _containedItemID(json.iid),
      _containedItemType(static_cast<JexItemType>(json.it)),
      _neededToCraftCount(json.cnt) {}

std::shared_ptr<Blueprint> Blueprint::Create(const GameLogic::JSON::JSON_Blueprint& json) {
  // The constructor is private and make_shared can't call it; this local type may, and passes it
  // on.
  struct Made : Blueprint {
    explicit Made(const GameLogic::JSON::JSON_Blueprint& record) : Blueprint(record) {}
  };
  const std::shared_ptr<Blueprint> blueprint = std::make_shared<Made>(json);
  blueprint->_containedItem = ShopManager::Instance().GetBlueprintItem(*blueprint);
  if (blueprint->_containedItem != nullptr) {
    // Hands over a shared_ptr to the blueprint, which a constructor couldn't do yet.
    blueprint->_containedItem->SetBlueprintRel(blueprint);
  }
  return blueprint;
}

// Stores the count unchecked and raises the event even if it is the same.
void Blueprint::SetCurrentCount(int count) {
  _currentCount = count;
  OnCurrentCountUpdatedEvent();
}

void Blueprint::Craft() {
  if (CanBeCrafted()) {
    // With 12 held and 10 needed, 2 remain.
    SetCurrentCount(_currentCount - _neededToCraftCount);
  }
}

bool Blueprint::CraftUpgrade(const BaseUpgrade& upgrade) {
  // Both conditions are checked before anything is taken, so false leaves the count as it was.
  if (upgrade.BlueprintID() != _id || _currentCount < upgrade.BlueprintCountToUpgrade()) {
    return false;
  }
  SetCurrentCount(_currentCount - upgrade.BlueprintCountToUpgrade());
  return true;
}

namespace {
// None for an item without further steps.
const BaseUpgrade* UpgradeOf(const std::shared_ptr<JexItem>& item) {
  // The cast gives null for a missing item as well as for one that can't be upgraded.
  const auto* upgradable = dynamic_cast<const IUpgradableJexItem*>(item.get());
  return upgradable == nullptr ? nullptr : upgradable->Upgrade().get();
}
}  // namespace

bool Blueprint::IsCrafted() const {
  if (_containedItem == nullptr) {
    return false;
  }
  const BaseUpgrade* upgrade = UpgradeOf(_containedItem);
  return _containedItem->IsBuyed() || (upgrade != nullptr && upgrade->IsAnyUpLevelAlreadyBought());
}

// Once a level is bought the chain gives the number; an owned item without one needs 0. Otherwise
// it is the full price, not the missing part: with 4 of 10 held it is still 10.
int Blueprint::BlueprintsNeededCountToNextNotBuyedUpgrade() const {
  const BaseUpgrade* upgrade = UpgradeOf(_containedItem);
  if (upgrade != nullptr && upgrade->IsAnyLevelAlreadyBought()) {
    return upgrade->NeededBlueprintsToNextNotBuyedUpgrade();
  }
  return _containedItem != nullptr && _containedItem->IsBuyed() ? 0 : _neededToCraftCount;
}

std::string Blueprint::ToText() const {
  return Format("ID={0}, NeededCount={1}, CurrentCount={2}, ContainedItemID={3}, ContainedItemType={4}, Order={5}", _id,
                _neededToCraftCount, _currentCount, _containedItemID, _containedItemType, _order);
}
