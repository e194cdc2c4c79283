#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/Duration.h"
#include "data/catalogue/ShopCost.h"
#include "data/json/Chests.h"
#include "data/json/Inventory.h"
#include "engine/reflect/Enum.h"

namespace Chests {

// The names are parts of terms and sprites.
NAMED_ENUM(ChestType, NONE = 0, VIDEO = 1, COMMON = 2, RARE = 3, LEGENDARY = 4, ELITE = 5, RANG = 6, CONTRACT_1 = 7,
           CONTRACT_2 = 8, CONTRACT_3 = 9, TUTORIAL = 10, SUPPLY = 11, SUPPLY_VIDEO = 12, LEVEL = 13, FREE_GOLD = 14,
           SUBSCRIBE_CREDIT = 15, SUBSCRIBE_BLUEPRINT = 16, SUBSCRIBE_SKINS = 17, SUBSCRIBE_LUCKY = 18, COMMON_X3 = 22,
           RARE_X3 = 23, LEGENDARY_X3 = 24, ELITE_X3 = 25, CHEST_TYPE_ADS_T10 = 26, CHEST_TYPE_HOLLIDAY = 30,
           CHEST_TYPE_HOLLIDAY_X3 = 31)
NAMED_ENUM(ChestState, None, Locked, Unlocking, Unlocked)

// A box of random rewards. Chests are sorted by their type.
class BaseChest {
 public:
  ChestType Type() const { return _type; }

  // ---- terms and sprites, of a type and of this chest
  static std::string GetNameTerm(ChestType type);
  static std::string GetDescTerm(ChestType type);
  static std::string GetSpriteName(ChestType type);
  static std::string GetPossibleDropTerm(ChestType type);
  static std::string GetRewardCountTerm(ChestType type);
  std::string NameTerm() const { return GetNameTerm(_type); }
  std::string DescTerm() const { return GetDescTerm(_type); }
  std::string SpriteName() const { return GetSpriteName(_type); }
  std::string PossibleDropTerm() const { return GetPossibleDropTerm(_type); }
  std::string RewardCountTerm() const { return GetRewardCountTerm(_type); }

 protected:
  explicit BaseChest(ChestType type) : _type(type) {}

 private:
  ChestType _type;
};

// What a chest gave.
class ChestResult {
 public:
  NAMED_ENUM_IN_CLASS(DropType, VCUR = 1, RCUR = 2, EXP = 3, PCUR = 4, ENHANCER = 10, WEAPON_PART = 12, BOOSTER = 18,
                      CARD = 19, BLUEPRINT_WEAR = 20, BLUEPRINT_WEAPON = 21, WEAPON = 22, WEAR = 23, GRENADE = 24,
                      WEAPON_TEMPORAL = 25, KILLSTREAK = 26)
  struct Item {
    DropType DType;
    int ItemID;  // 0 for what has none
    int Value;   // an amount, a count or seconds
    bool IsTempItem() const { return DType == DropType::ENHANCER || DType == DropType::WEAPON_TEMPORAL; }
    // Of the same type.
    void AddItemValue(const Item& other);
    std::string ToText() const;
  };
  std::vector<Item> Items;

  explicit ChestResult(const std::vector<GameLogic::JSON::JSON_ChestResult::JSON_Item>& items);

  // ---- for windows; these keep the order
  void CutItemsArray(int maxItemsCount);
  void ApplyIDsFilter(const std::vector<int>& validIDs);
  void ApplyDropTypesFilter(const std::vector<DropType>& validDropTypes);
  // Adds the values of what occurs several times.
  void GroupIdenticalItems();
  std::string ToText() const;
};

}  // namespace Chests

// A chest as the catalogue offers it.
class ShopChest : public Chests::BaseChest {
 public:
  explicit ShopChest(const GameLogic::JSON::JSON_ChestItems::JSON_Chest& json);

  int ID() const { return _id; }
  int OpenMins() const { return _openMins; }
  // It is sold in the shop.
  bool IsShop() const { return _isShop; }
  bool Enabled() const { return _enabled; }
  int Discount() const { return _discount; }
  bool IsHit() const { return _isHit; }
  const ShopCost& Cost() const { return _cost; }
  ShopCost& Cost() { return _cost; }
  const std::optional<ShopCost>& PrevShopCost() const { return _prevCost; }
  std::string ToText() const;

 private:
  int _id;
  int _openMins;
  bool _isShop;
  bool _enabled;
  int _discount;
  bool _isHit;
  ShopCost _cost;
  std::optional<ShopCost> _prevCost;
};

// The chests of one type that the player has. Its duration is the time until they can be opened, or until the next free
// one.
class InventoryChest : public Chests::BaseChest, public IItemWithDuration {
 public:
  InventoryChest(const GameLogic::JSON::JSON_InventoryChest& json, std::shared_ptr<::ShopChest> shopChest);

  std::uint32_t Count() const { return _count; }
  const std::shared_ptr<::ShopChest>& ShopChest() const { return _shopChest; }
  // A second of the web server's clock; 0 without a wait.
  std::uint32_t WhenChestWillBeUnlocked() const { return _whenUnlocked; }
  bool IsUnlockingInProgress() const { return IsRunning(); }
  // 0 without a wait.
  float UnlockingTotalSecLeft() const { return Duration() ? Duration()->TotalSecLeft() : 0; }
  Chests::ChestState State() const;
  // In gold, for the time that is left.
  std::int16_t ForceUnlockPrice() const;

  // Begins the wait, or ends it with 0. DurationManager must be told by the caller.
  void Unlock(std::uint32_t whenChestWillBeUnlocked);
  void ForceUnlock() { SetDuration({}); }
  void OnOpened() { --_count; }
  // By one, for a chest of the same type.
  void IncreaseCount(const Chests::BaseChest& other);

  int HashForDurationManager() const override { return static_cast<int>(Type()); }
  std::string ToText() const;

 private:
  std::uint32_t _count;
  std::uint32_t _whenUnlocked = 0;
  std::shared_ptr<::ShopChest> _shopChest;
};
