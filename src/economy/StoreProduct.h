#pragma once

#include <cstdint>
#include <string>

#include "data/catalogue/Icon.h"
#include "economy/BankOffer.h"

namespace GameLogic::JSON {
struct JSON_BankIAP;
}

namespace Bank {

NAMED_ENUM_OF(IAPItemType, std::uint8_t, Blueprint = 1, Premium = 2, RCur = 3, PVPCur = 4, BankPackage = 5,
              Subscription = 6, SCur = 7, BankSeason = 8, Weapon = 9)

// An offer that is paid in the platform's store. What it gives depends on its type.
class StoreProduct {
 public:
  // Data that can't be read is reported, and counts as zeros.
  explicit StoreProduct(const GameLogic::JSON::JSON_BankIAP& json);

  // The store's name of it.
  const std::string& SystemName() const { return _systemName; }
  IAPItemType Type() const { return _type; }
  std::int16_t Order() const { return _order; }
  bool Enabled() const { return _enabled; }
  // Percent.
  int Discount() const { return _discount; }
  PopularityType Popularity() const { return _popularity; }
  // Of the blueprint, set pack, season or weapon that it gives; 0 for currencies.
  int ID() const { return _id; }
  // Of a currency, now and before.
  int Amount() const { return _amount; }
  int PrevAmount() const { return _prevAmount; }

  // Those without an icon of their own have the error icon.
  engine::Ref<engine::Texture> Ico() const { return _ico.GetOrErrorIcon(); }
  void UnloadIcon() { _ico.Unload(); }

 private:
  std::string _systemName;
  IAPItemType _type;
  std::int16_t _order;
  bool _enabled;
  int _discount;
  PopularityType _popularity;
  int _id;
  int _amount;
  int _prevAmount;
  Icon _ico;
};

}  // namespace Bank

// ---- the kinds that have a list of their own in the bank

// Gold.
class BankRCurPack : public Bank::StoreProduct {
 public:
  using StoreProduct::StoreProduct;
  // A term.
  std::string BankPackNameTerm() const { return "Bank/iap_" + SystemName(); }
  int ValueCost() const { return Amount(); }
  int ValueOldCost() const { return PrevAmount(); }
};

class BankPVPCurrencyPack : public Bank::StoreProduct {
 public:
  using StoreProduct::StoreProduct;
  int KeysCount() const { return Amount(); }
  int PrevKeysCount() const { return PrevAmount(); }
};

// Season points.
class BankSCurrencyPack : public Bank::StoreProduct {
 public:
  using StoreProduct::StoreProduct;
  int KeysCount() const { return Amount(); }
  int PrevScurCount() const { return PrevAmount(); }
};

class BankSeasonPack : public Bank::StoreProduct {
 public:
  using StoreProduct::StoreProduct;
  // The legendary season of the season pass.
  int PackId() const { return ID(); }
};

class BankBlueprint : public Bank::StoreProduct {
 public:
  using StoreProduct::StoreProduct;
  const std::string& NameSprite() const { return SystemName(); }
};

class BankWeapon : public Bank::StoreProduct {
 public:
  using StoreProduct::StoreProduct;
  const std::string& NameSprite() const { return SystemName(); }
};
