#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/catalogue/JexItem.h"
#include "data/json/Upgrades.h"

class KillStreak;
class Weapon;
class Wear;

// One step of a chain of items: it turns the source item into the reward item. Level 0 has no source, and leads to the
// first item of the chain. Its duration is the wait of a step that takes time.
class BaseUpgrade : public IItemWithDuration {
 public:
  using Ref = std::shared_ptr<BaseUpgrade>;
  enum class UpgradeCurrency { None, OnlyMoney, BlueprintsAndMoney };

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
  UpgradeCurrency Currency() const {
    return _blueprintID != 0 || _blueprintCount != 0 ? UpgradeCurrency::BlueprintsAndMoney : UpgradeCurrency::OnlyMoney;
  }
  // It became available with the player's level, and wasn't looked at yet.
  bool IsNewlyAvailable() const { return _isNewlyAvailable; }
  void SetNewlyAvailable(bool value) { _isNewlyAvailable = value; }

  // By id also when the shop doesn't have the item.
  int SourceShopItemID() const { return _sourceID; }
  int RewardShopItemID() const { return _rewardID; }
  // Either may be none.
  std::shared_ptr<JexItem> SourceShopItem() const { return _source.lock(); }
  const std::shared_ptr<JexItem>& RewardShopItem() const { return _reward; }

  // ---- the wait
  int DelaySecNeededToUpgrade() const { return _delaySec; }
  bool IsDelayedUpgrade() const { return _delaySec > 0; }
  void UpdateUpgradeDelayDuration(std::optional<::Duration> duration) { SetDuration(duration); }
  // 0 while none runs.
  float UpgradeDelaySecLeft() const { return Duration() ? Duration()->TotalSecLeft() : 0; }
  bool IsInProgress() const { return IsRunning(); }
  bool IsDelayPassed() const { return Duration() && Duration()->IsFinished(); }
  // In gold, for the time that is left.
  ShopCost ForceFinishUpgradeCost() const;
  int HashForDurationManager() const override { return _rank + _upgradeID * 255; }

  // ---- along the chain; a level counts as bought when the player has its reward item
  // All levels by rank; empty for a chain that the shop doesn't have.
  virtual std::vector<Ref> GetUpgradesList() const { return {}; }
  // None when there is none.
  Ref PrevLevel() const { return FindLevel(_rank - 1); }
  Ref NextLevel() const { return FindLevel(_rank + 1); }
  // Whether the other one is a lower level of the same chain.
  bool IsPrevLevel(const Ref& upgrade) const;
  virtual bool IsAnyLevelAlreadyBought() const;
  // This level or a later one.
  virtual bool IsAnyUpLevelAlreadyBought() const;
  // None when there is none.
  virtual const BaseUpgrade* GetLastBuyedLevel() const;
  // The same without what is only lent to him, which takes the place of nothing that he owns.
  const BaseUpgrade* GetLastOwnedLevel() const;
  virtual const BaseUpgrade* GetLastLevel() const;
  // The last rank, or how many levels are enabled.
  int GetLastRankIndex(bool onlyEnabled) const;
  int NeededBlueprintsToNextNotBuyedUpgrade() const;

  std::string ToText() const;

 protected:
  // In place of those that the record lacks.
  void SetItemIDs(int source, int reward) {
    _sourceID = _sourceID == 0 ? source : _sourceID;
    _rewardID = _rewardID == 0 ? reward : _rewardID;
  }

 private:
  Ref FindLevel(int rank) const;

  int _upgradeID;
  int _rank;
  bool _isEnabled;
  int _needLvl;
  std::optional<ShopCost> _cost;
  int _blueprintID;
  int _blueprintCount;
  int _delaySec;
  int _sourceID;
  int _rewardID;
  std::weak_ptr<JexItem> _source;
  std::shared_ptr<JexItem> _reward;
  bool _isNewlyAvailable = false;
};

class WeaponUpgrade : public BaseUpgrade {
 public:
  WeaponUpgrade(const GameLogic::JSON::JSON_Upgrades::JSON_WeaponUpgrade& json, const std::shared_ptr<Weapon>& source,
                const std::shared_ptr<Weapon>& reward);
  std::vector<Ref> GetUpgradesList() const override;
};

class WearUpgrade : public BaseUpgrade {
 public:
  WearUpgrade(const GameLogic::JSON::JSON_Upgrades::JSON_WearUpgrade& json, const std::shared_ptr<Wear>& source,
              const std::shared_ptr<Wear>& reward);
  std::vector<Ref> GetUpgradesList() const override;
};

class KillStreakUpgrade : public BaseUpgrade {
 public:
  KillStreakUpgrade(const GameLogic::JSON::JSON_Upgrades::JSON_KillStreakUpgrade& json,
                    const std::shared_ptr<KillStreak>& source, const std::shared_ptr<KillStreak>& reward);
  std::vector<Ref> GetUpgradesList() const override;
};
