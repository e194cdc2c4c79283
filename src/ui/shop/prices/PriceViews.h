#pragma once

#include "ui/framework/widgets/TimerPanel.h"
#include "ui/shop/BigPriceView.h"

namespace GameUI {

// The price of the smallest pack of grenades or boosters, and how many that holds.
class GrenadeBigPriceView : public BigPriceView {
 public:
  using BigPriceView::FillWithInGameCurrency;
  void FillWithInGameCurrency(const ShopCost* cost, bool isPrev, bool showLabelsWithZeros) override;

 private:
  engine::Ref<engine::LocalisedParams> _countToBuyParams;

  COMPONENT(GrenadeBigPriceView, BigPriceView)
  FIELDS(_countToBuyParams)
};

// The price of one pack of blueprints, in credits or else in gold. The game itself doesn't use it.
class BlueprintPurchaseBigPriceView : public BigPriceView {
 public:
  void InitDurationType(DurationType pack) { _dt = pack; }

 protected:
  std::uint32_t GetPrice(const ShopCost& cost) const override;
  using BigPriceView::PrepareButtonView;
  void PrepareButtonView(const ShopCost& cost, bool isPrev) override;

 private:
  DurationType _dt = DurationType::NONE;

  COMPONENT(BlueprintPurchaseBigPriceView, BigPriceView)
  FIELDS(_dt)
};

// The price in a cell.
class SmallPriceView : public engine::Component {
 public:
  // Whether it is shown: not without a price, nor for an amount of 0 unless zeros are wanted.
  bool Fill(const std::optional<ShopCost>& cost, bool isPrev, bool showLabelsWithZeros);
  // A price in real money, as the store writes it.
  void FillReal(const std::string& price);
  void SetButtonEnabled(bool enabled);

 private:
  // No name hides the icon.
  void Show(const std::string& price, const std::string& icon, const std::string& background);

  engine::Ref<engine::Label> _priceLabel;
  engine::Ref<engine::SpriteWidget> _currencySprite;
  engine::Ref<engine::Button> _btn;

  COMPONENT(SmallPriceView, engine::Component)
  FIELDS(_priceLabel, _currencySprite, _btn)
};

// "25:01:01" until a chest or a free offer is due.
class ChestTimerPanel : public Additional::TimerPanel {
 public:
  void UpdateTimer() override;

 private:
  engine::Ref<engine::Label> _timerLabel;

  COMPONENT(ChestTimerPanel, Additional::TimerPanel)
  FIELDS(_timerLabel)
};

}  // namespace GameUI
