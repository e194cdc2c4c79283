#include "economy/Chests.h"

#include "foundation/UnixTime.h"

using Chests::ChestType;
using GameLogic::JSON::JSON_ChestItems;
using GameLogic::JSON::JSON_InventoryChest;

ShopChest::ShopChest(const JSON_ChestItems::JSON_Chest& json)
    : BaseChest(static_cast<ChestType>(json.t)),
      _id(json.i),
      _openMins(json.oM),
      _isShop(json.iS == 1),
      _enabled(json.ena == 1),
      _discount(json.d),
      _isHit(json.p),
      _cost(json.sc ? ShopCost(*json.sc) : ShopCost(0)) {
  if (json.psc) {
    _prevCost.emplace(*json.psc);
  }
}

InventoryChest::InventoryChest(const JSON_InventoryChest& json, std::shared_ptr<::ShopChest> shopChest)
    : BaseChest(static_cast<ChestType>(json.cT)), _count(json.cnt), _shopChest(std::move(shopChest)) {
  Unlock(json.opTime);
}

void InventoryChest::Unlock(std::uint32_t whenChestWillBeUnlocked) {
  _whenUnlocked = whenChestWillBeUnlocked;
  if (_whenUnlocked == 0) {
    SetDuration({});
  } else {
    SetDuration(::Duration(static_cast<float>(_whenUnlocked + std::int64_t{1} - UnixTime::CurrentPHPTime())));
  }
}

void InventoryChest::IncreaseCount(const BaseChest& other) {
  if (other.Type() == Type()) {
    ++_count;
  }
}
