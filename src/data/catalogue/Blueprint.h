#pragma once

#include <memory>
#include <string>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/ShopCost.h"
#include "engine/core/Event.h"

class BaseUpgrade;
class JexItem;
namespace GameLogic::JSON {
struct JSON_Blueprint;
}

// Collected in pieces: enough of them make a weapon or a wear, and pay for its upgrades.
class Blueprint : public std::enable_shared_from_this<Blueprint> {
 public:
  // After each change of the count.
  engine::Event<> OnCurrentCountUpdatedEvent;

  // Finds the item that it makes in the shop, and tells it.
  static std::shared_ptr<Blueprint> Create(const GameLogic::JSON::JSON_Blueprint& json);

  int ID() const { return _id; }
  int Order() const { return _order; }
  const ShopCost& BuyCost() const { return _buyCost; }
  const ShopCost& CraftCost() const { return _craftCost; }
  // What the player gets for one, with the experience.
  const ShopCost& SellCost() const { return _sellCost; }
  int SellExp() const { return _sellExp; }

  int ContainedItemID() const { return _containedItemID; }
  JexItemType ContainedItemType() const { return _containedItemType; }
  // None when the shop doesn't have it.
  const std::shared_ptr<JexItem>& ContainedItem() const { return _containedItem; }

  int CurrentCount() const { return _currentCount; }
  void SetCurrentCount(int count);
  int NeededToCraftCount() const { return _neededToCraftCount; }
  bool CanBeCrafted() const { return _currentCount >= _neededToCraftCount; }
  // Takes the blueprints that the item costs; does nothing when there are too few.
  void Craft();
  // The same for a step of the item's chain. False when it wants another blueprint, or more.
  bool CraftUpgrade(const BaseUpgrade& upgrade);
  // The player has the item or a better one of its chain.
  bool IsCrafted() const;
  int BlueprintsNeededCountToNextNotBuyedUpgrade() const;

  std::string ToText() const;

 private:
  explicit Blueprint(const GameLogic::JSON::JSON_Blueprint& json);

  int _id;
  int _order;
  ShopCost _buyCost;
  ShopCost _craftCost;
  ShopCost _sellCost;
  int _sellExp;
  int _containedItemID;
  JexItemType _containedItemType;
  std::shared_ptr<JexItem> _containedItem;
  int _currentCount = 0;
  int _neededToCraftCount;
};
