#pragma once

#include <memory>
#include <optional>

#include "data/catalogue/JexItem.h"
#include "data/json/Upgrades.h"

// One step of a chain of items: it turns the source item into the reward item. Level 0 has no source, and leads to the
// first item of the chain.
class BaseUpgrade : public IItemWithDuration {
 public:
  BaseUpgrade(const GameLogic::JSON::JSON_Upgrades::JSON_BaseUpgrade& json, const std::shared_ptr<JexItem>& source,
              std::shared_ptr<JexItem> reward);

  // The chain, and the level in it.
  int UpgradeID() const { return _upgradeID; }
  int Rank() const { return _rank; }
  bool IsEnabled() const { return _isEnabled; }
  int NeedLvl() const { return _needLvl; }
  // For the player's level.
  bool IsLocked() const;
  const std::optional<ShopCost>& Cost() const { return _cost; }
  // The blueprint that the step takes, and how many of it.
  int BlueprintID() const { return _blueprintID; }
  int BlueprintCountToUpgrade() const { return _blueprintCount; }

  // Either may be none.
  std::shared_ptr<JexItem> SourceShopItem() const { return _source.lock(); }
  const std::shared_ptr<JexItem>& RewardShopItem() const { return _reward; }

  // ---- along the chain; a level counts as bought when the player has its reward item
  virtual bool IsAnyLevelAlreadyBought() const = 0;
  // This level or a later one.
  virtual bool IsAnyUpLevelAlreadyBought() const = 0;
  // None when there is none.
  virtual const BaseUpgrade* GetLastBuyedLevel() const = 0;
  virtual const BaseUpgrade* GetLastLevel() const = 0;
  int NeededBlueprintsToNextNotBuyedUpgrade() const;

  int HashForDurationManager() const override { return _rank + _upgradeID * 255; }

 private:
  int _upgradeID;
  int _rank;
  bool _isEnabled;
  int _needLvl;
  std::optional<ShopCost> _cost;
  int _blueprintID;
  int _blueprintCount;
  std::weak_ptr<JexItem> _source;
  std::shared_ptr<JexItem> _reward;
};
