/*
 * Builds the currency packs and the premium offers from the server's records, or, for premium,
 * from a store product. Prices missing in a record become zero costs, so the getters can return a
 * plain reference.
 */
#include "economy/BankPacks.h"

#include "data/json/Bank.h"
#include "profile/LocalUser.h"

namespace Bank {

namespace {
::ShopCost CostOf(const std::optional<GameLogic::JSON::JSON_ShopCost>& json) {
  return json ? ::ShopCost(*json) : ::ShopCost(0);
}
}  // namespace

BankVCurPack::BankVCurPack(const GameLogic::JSON::JSON_BankVCurPackageBase& json)
    : _itemID(json.i),
      _needLevel(json.l),
      _cost(CostOf(json.sc)),
      _reward(CostOf(json.rsc)),
      _prevCost(CostOf(json.psc)),
      _prevReward(CostOf(json.prsc)),
      _discount(json.d),
      _popularity(static_cast<PopularityType>(json.p)),
      _ico("GUI/Icons/Bank/VCur/vcur_" + std::to_string(json.i)) {}

// The level is an upper bound: with 10 the pack is open at level 10 and locked from 11 on.
bool BankVCurPack::IsLocked() const {
  return _needLevel < LocalUser::Level();
}

BankPremium::BankPremium(const GameLogic::JSON::JSON_BankPremium& json)
    : _itemID(json.i),
      _order(json.o),
      _enabled(json.e),
      _cost(CostOf(json.sc)),
      _prevCost(CostOf(json.psc)),
      _discount(json.d),
      _popularity(static_cast<PopularityType>(json.p)),
      _ico("GUI/Icons/Bank/Premium/" + std::to_string(json.i)) {}

// Sold through the store, so both game costs are zero and the product is kept in _iap, which is
// how others tell the two kinds apart.
BankPremium::BankPremium(const StoreProduct& product)
    : _itemID(product.ID()),
      _order(product.Order()),
      _enabled(product.Enabled()),
      _cost(0),
      _prevCost(0),
      _iap(product),
      _discount(product.Discount()),
      _popularity(product.Popularity()),
      _ico("GUI/Icons/Bank/Premium/" + std::to_string(product.ID())) {}

}  // namespace Bank
