#pragma once

#include "data/catalogue/ShopCost.h"
#include "economy/BankOffer.h"
#include "engine/core/Component.h"
#include "engine/core/OrderedMap.h"

namespace Bank {
class BankSetPack;
class BankVCurPack;
}  // namespace Bank
namespace engine {
class Label;
class LocalisedParams;
}  // namespace engine

// What cells, popups and banners show alike of an offer.
namespace GameUI {

class BigPriceView;
namespace Additional {
class TimerPanel;
}

// The panel is shown while the item's time runs, and hides itself at its end. The item may be none.
void ShowWhileRunning(Additional::TimerPanel& panel, const std::shared_ptr<IItemWithDuration>& item,
                      std::function<void()> onEnd = nullptr);

// Shows the mark of an offer's popularity. A template may leave out any mark.
class PopularityTypePanel : public engine::Component {
 public:
  // Those of seasons and sales leave it as it is.
  void Fill(PopularityType pt);
  // Also with those.
  void ShowOnly(PopularityType pt);

 private:
  engine::OrderedMap<PopularityType, engine::Ref<engine::Object>> _marks;

  COMPONENT(PopularityTypePanel, engine::Component)
  FIELDS(_marks)
};

// The credits of a pack: one amount, or in a sale the amount and what it was before. Each form has a parent of its own.
class CreditsAmountView : public engine::Component {
 public:
  void Fill(const Bank::BankVCurPack& pack, const std::string& sign);

 private:
  engine::Ref<engine::Label> _addRewardLabel;
  engine::Ref<engine::Label> _addSaleRewardLabel;
  engine::Ref<engine::Label> _prevAddSaleRewardLabel;

  COMPONENT(CreditsAmountView, engine::Component)
  FIELDS(_addRewardLabel, _addSaleRewardLabel, _prevAddSaleRewardLabel)
};

// The button that buys a set pack for credits, or the one for gold; or the level that it wants.
class BankSetPriceView : public engine::Component {
 public:
  void Fill(const Bank::BankSetPack& pack);
  // Both may be null. A price in another currency changes nothing.
  void FillAsInGameCurrencyPurchase(const ShopCost* cost, const ShopCost* prevCost);

 private:
  engine::Ref<BigPriceView> _buyBtnPriceView;
  engine::Ref<BigPriceView> _prevPriceView;
  engine::Ref<BigPriceView> _buyByGemsPriceView;
  engine::Ref<BigPriceView> _buyByGemsPrevPriceView;
  engine::Ref<engine::Object> _inactiveStateObj;
  engine::Ref<engine::LocalisedParams> _needLvlParams;

  COMPONENT(BankSetPriceView, engine::Component)
  FIELDS(_buyBtnPriceView, _prevPriceView, _buyByGemsPriceView, _buyByGemsPrevPriceView, _inactiveStateObj,
         _needLvlParams)
};

}  // namespace GameUI
