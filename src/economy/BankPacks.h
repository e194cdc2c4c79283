#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "data/catalogue/Icon.h"
#include "data/catalogue/ShopCost.h"
#include "economy/BankOffer.h"
#include "economy/StoreProduct.h"

namespace GameLogic::JSON {
struct JSON_BankPremium;
struct JSON_BankVCurPackageBase;
}  // namespace GameLogic::JSON

namespace Bank {

// Credits for another currency of the game.
class BankVCurPack : public Banners::IBannerData {
 public:
  explicit BankVCurPack(const GameLogic::JSON::JSON_BankVCurPackageBase& json);

  int ItemID() const override { return _itemID; }
  // The last level of the player that it is open for.
  int NeedLevel() const { return _needLevel; }
  bool IsLocked() const;
  // What it costs and what it gives, now and before.
  const ::ShopCost& ShopCost() const { return _cost; }
  const ::ShopCost& RewardCost() const { return _reward; }
  const ::ShopCost& PrevShopCost() const { return _prevCost; }
  const ::ShopCost& PrevRewardShopCost() const { return _prevReward; }
  engine::Ref<engine::Texture> Ico() const { return _ico.GetOrErrorIcon(); }
  void UnloadIcon() { _ico.Unload(); }

  Banners::BannerType BannerType() const override { return Banners::BannerType::BankVCur; }
  engine::Ref<engine::Texture> BannerIco() const override { return Ico(); }
  std::string BankPackNameTerm() const override { return "Bank/ShopMoneyPackName_" + std::to_string(_itemID); }
  int BankPackDiscount() const override { return _discount; }
  PopularityType BankPackPopularity() const override { return _popularity; }

 private:
  int _itemID;
  int _needLevel;
  ::ShopCost _cost;
  ::ShopCost _reward;
  ::ShopCost _prevCost;
  ::ShopCost _prevReward;
  int _discount;
  PopularityType _popularity;
  Icon _ico;
};

// Premium time, for a currency of the game or in the platform's store.
class BankPremium : public Banners::IBannerData {
 public:
  explicit BankPremium(const GameLogic::JSON::JSON_BankPremium& json);
  explicit BankPremium(const StoreProduct& product);

  int ItemID() const override { return _itemID; }
  int Order() const { return _order; }
  bool Enabled() const { return _enabled; }
  // The durations on offer; who buys selects one.
  const ShopCost& Cost() const { return _cost; }
  ShopCost& Cost() { return _cost; }
  const ShopCost& PrevCost() const { return _prevCost; }
  // None for a currency of the game.
  const std::optional<StoreProduct>& IAP() const { return _iap; }
  // A term.
  std::string ShortNameTerm() const { return "Bank/PremiumShortName_" + std::to_string(_itemID); }
  engine::Ref<engine::Texture> Ico() const { return _ico.GetOrErrorIcon(); }
  void UnloadIcon() { _ico.Unload(); }

  Banners::BannerType BannerType() const override { return Banners::BannerType::BankPremium; }
  engine::Ref<engine::Texture> BannerIco() const override { return Ico(); }
  std::string BankPackNameTerm() const override { return "Bank/PremiumName_" + std::to_string(_itemID); }
  int BankPackDiscount() const override { return _discount; }
  PopularityType BankPackPopularity() const override { return _popularity; }

 private:
  int _itemID;
  int _order;
  bool _enabled;
  ShopCost _cost;
  ShopCost _prevCost;
  std::optional<StoreProduct> _iap;
  int _discount;
  PopularityType _popularity;
  Icon _ico;
};

}  // namespace Bank
