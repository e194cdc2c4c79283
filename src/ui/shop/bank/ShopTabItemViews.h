/*
 * Declares the cells that the bank's tabs put into their lists, with a common base for what most
 * offers share. A tab hands over the offer through Fill, and a cell that acts on a click keeps it
 * as a shared pointer, so the offer lives at least as long as the cell needs it. For those cells
 * Fill has to come before the first click. FreeGoldItemView is filled without an offer.
 */
#pragma once

#include "economy/BankPacks.h"
#include "economy/BankSetPack.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/bank/OfferViews.h"
#include "ui/shop/prices/OfferBadges.h"

namespace engine {
class Button;
}

// The cells of the bank's tabs. Each begins the purchase of its own offer.
namespace GameUI::Shop {

// A template may leave out any piece.
class BaseShopTabItemView : public engine::Component {
 protected:
  // Either cost may be null.
  void FillOffer(const std::string& nameTerm, const engine::Ref<engine::Texture>& ico, const ShopCost* buyCost,
                 const ShopCost* prevCost, int discount, PopularityType pt, bool isLocked);

  // Protected, unlike the other pieces, because PacksTabItemView also sets marks that the base's
  // filling passes over.
  engine::Ref<PopularityTypePanel> _popularityPanel;

 private:
  engine::Ref<engine::LocalisedLabel> _nameLocLabel;
  engine::Ref<engine::TextureWidget> _icoTex;
  // Gold and set packs pass null for this one and for the previous price: gold shows none, and set
  // packs have a view of their own.
  engine::Ref<BigPriceView> _buyBtnPriceView;
  engine::Ref<BigPriceView> _prevPriceView;
  engine::Ref<DiscountOrHitView> _discountOrHitView;

  COMPONENT(BaseShopTabItemView, engine::Component)
  FIELDS(_nameLocLabel, _icoTex, _buyBtnPriceView, _prevPriceView, _discountOrHitView, _popularityPanel)
};

// The price goes to the base's views, the credits to _amountView, which is required.
class CreditsTabItemView : public BaseShopTabItemView {
 public:
  void Fill(const std::shared_ptr<Bank::BankVCurPack>& pack);
  void OnBuyBtnClicked();

 private:
  engine::Ref<CreditsAmountView> _amountView;
  std::shared_ptr<Bank::BankVCurPack> _pack;

  COMPONENT(CreditsTabItemView, BaseShopTabItemView)
  FIELDS(_amountView)
  METHODS(OnBuyBtnClicked)
};

// It has no price: only the platform's store could sell it.
class GoldTabItemView : public BaseShopTabItemView {
 public:
  // The pack is only read, not kept, as the cell has no purchase to begin.
  void Fill(const std::shared_ptr<BankRCurPack>& pack);

 private:
  engine::Ref<engine::Label> _rewardLabel;
  engine::Ref<engine::Object> _rewardWithSalePanel;
  engine::Ref<engine::Label> _rewardWithSaleLabel;      // the amount before the sale
  engine::Ref<engine::Label> _prevRewardWithSaleLabel;  // what the sale adds

  COMPONENT(GoldTabItemView, BaseShopTabItemView)
  FIELDS(_rewardLabel, _rewardWithSalePanel, _rewardWithSaleLabel, _prevRewardWithSaleLabel)
};

// Gold for an advert, or the time until there is some again.
class FreeGoldItemView : public BaseShopTabItemView {
 public:
  // Can be called whenever the chest or the adverts may have changed, since it reads everything
  // anew.
  void Fill();
  // Only an advert watched to its end earns the chest.
  void OnBuyBtnClicked();

 private:
  engine::Ref<engine::Button> _buyBtn;
  // Hidden together with the button while the owned chest is unlocking.
  engine::Ref<engine::Object> _freeGoldObject;
  engine::Ref<Additional::TimerPanel> _timerPanel;

  COMPONENT(FreeGoldItemView, BaseShopTabItemView)
  FIELDS(_buyBtn, _freeGoldObject, _timerPanel)
  METHODS(OnBuyBtnClicked)
};

// A click on the cell opens the details, while a click on a price button buys at once.
class PacksTabItemView : public BaseShopTabItemView {
 public:
  void Fill(const std::shared_ptr<Bank::BankSetPack>& pack);
  void OnItemClicked();
  void OnBuyByCoinsBtnClicked();
  // The same purchase serves both currencies, as only the pack is passed on and it carries its
  // cost.
  void OnBuyByGemsBtnClicked() { OnBuyByCoinsBtnClicked(); }

 private:
  // Chooses between the buttons for credits and gold, and shows the wanted level for a locked
  // pack.
  engine::Ref<BankSetPriceView> _priceView;
  engine::Ref<Additional::TimerPanel> _timerPanel;
  std::shared_ptr<Bank::BankSetPack> _pack;

  COMPONENT(PacksTabItemView, BaseShopTabItemView)
  FIELDS(_priceView, _timerPanel)
  METHODS(OnItemClicked, OnBuyByCoinsBtnClicked, OnBuyByGemsBtnClicked)
};

// Everything it shows comes from the base, which is why FIELDS is empty.
class PremiumsTabItemView : public BaseShopTabItemView {
 public:
  void Fill(const std::shared_ptr<Bank::BankPremium>& premium);
  void OnBuyBtnClicked();

 private:
  std::shared_ptr<Bank::BankPremium> _premium;

  COMPONENT(PremiumsTabItemView, BaseShopTabItemView)
  FIELDS()
  METHODS(OnBuyBtnClicked)
};

}  // namespace GameUI::Shop
