#pragma once

#include <optional>

#include "data/catalogue/ShopCost.h"
#include "ui/framework/widgets/TimerPanel.h"

namespace engine {
class Label;
}

namespace GameUI {

// Marks an offer as doubled, else as a hit, else as discounted. A template may leave out any mark.
class DiscountOrHitView : public engine::Component {
 public:
  // Hidden for what the player has, or can't have yet.
  void Fill(int discount, bool isHit, bool canBeEquipped, bool locked, bool isX2);

 private:
  engine::Ref<engine::Object> _hitLabelObj;
  engine::Ref<engine::Label> _discountPrecentLocParam;  // "25%", for a plain discount
  engine::Ref<engine::Label> _discountPrecentLabel;     // "-25%", also beside the other marks
  engine::Ref<engine::Label> _x2Label;

  COMPONENT(DiscountOrHitView, engine::Component)
  FIELDS(_hitLabelObj, _discountPrecentLocParam, _discountPrecentLabel, _x2Label)
};

// What an item on sale cost before; hidden when that is nothing.
class SaleOldPriceView : public engine::Component {
 public:
  void Fill(const std::optional<ShopCost>& prevCost);

 private:
  engine::Ref<engine::Label> _saleOldPriceLabel;
  bool _addBBCrossOut = false;

  COMPONENT(SaleOldPriceView, engine::Component)
  FIELDS(_saleOldPriceLabel, _addBBCrossOut)
};

// How long a set pack is still on offer.
class StockTimerPanel : public Additional::TimerPanel {
 public:
  void UpdateTimer() override;

  COMPONENT(StockTimerPanel, Additional::TimerPanel)
  FIELDS()
};

}  // namespace GameUI
