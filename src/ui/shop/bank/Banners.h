/*
 * Declares the lobby's banners: a base with the parts they share, and a class for each kind of
 * offer. The base keeps the offer from Fill, so that a later tap can still use it. Derived classes
 * say where the tap leads and add the views that only their kind needs.
 */
#pragma once

#include "economy/BankOffer.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/shop/prices/OfferBadges.h"
#include "ui/shop/prices/PriceViews.h"

namespace GameUI {
class CreditsAmountView;
}

namespace Banners {

using DataRef = std::shared_ptr<IBannerData>;

// "26:03:04" until its offer ends.
class BannerTimerPanel : public GameUI::ChestTimerPanel {
  COMPONENT(BannerTimerPanel, GameUI::ChestTimerPanel)
  FIELDS()
};

// An offer of the bank in the lobby; a tap leads to it.
class BaseBanner : public engine::Component {
 public:
  // An override has to call this one, because the offer is stored and the common widgets are
  // written here.
  virtual void Fill(const DataRef& data);
  virtual void OnClick() = 0;

 protected:
  // Empty until the first Fill; after that it shares ownership of the offer.
  DataRef _data;

 private:
  engine::Ref<engine::LocalisedLabel> _bankPackNameLocLabel;
  // It has one of the two.
  engine::Ref<engine::SpriteWidget> _icoSprite;
  // Used only when there is no sprite.
  engine::Ref<engine::TextureWidget> _icoTexture;
  engine::Ref<GameUI::Additional::TimerPanel> _timerPanel;
  // Optional: without it the banner shows neither discount nor hit mark.
  engine::Ref<GameUI::DiscountOrHitView> _discountPanel;

  COMPONENT(BaseBanner, engine::Component)
  FIELDS(_bankPackNameLocLabel, _icoSprite, _icoTexture, _timerPanel, _discountPanel)
};

class BankSetBanner : public BaseBanner {
 public:
  void Fill(const DataRef& data) override;
  void OnClick() override;

 private:
  engine::Ref<engine::Object> _specialOfferPanel;

  COMPONENT(BankSetBanner, BaseBanner)
  FIELDS(_specialOfferPanel)
};

class BankVCurBanner : public BaseBanner {
 public:
  void Fill(const DataRef& data) override;
  void OnClick() override;

 private:
  engine::Ref<GameUI::CreditsAmountView> _amountView;

  COMPONENT(BankVCurBanner, BaseBanner)
  FIELDS(_amountView)
};

class BankRCurBanner : public BaseBanner {
 public:
  void OnClick() override;

  COMPONENT(BankRCurBanner, BaseBanner)
  FIELDS()
};

class BankPremiumBanner : public BaseBanner {
 public:
  void OnClick() override;

  COMPONENT(BankPremiumBanner, BaseBanner)
  FIELDS()
};

}  // namespace Banners
