/*
 * Shows prices with the icon and button background of their currency, plus the countdown of a
 * chest. The two big views adjust steps of BigPriceView, while SmallPriceView does its own
 * drawing: Fill and FillReal both end in Show, which makes the view visible again after an earlier
 * Fill has hidden it.
 */
#include "ui/shop/prices/PriceViews.h"

#include "data/Duration.h"
#include "economy/BoostersHelper.h"
#include "economy/ShopCostHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(GrenadeBigPriceView)
REGISTER(BlueprintPurchaseBigPriceView)
REGISTER(SmallPriceView)
REGISTER(ChestTimerPanel)

void GrenadeBigPriceView::FillWithInGameCurrency(const ShopCost* cost, bool isPrev, bool showLabelsWithZeros) {
  BigPriceView::FillWithInGameCurrency(cost, isPrev, showLabelsWithZeros);
  // The count is for DAY, the same duration with which GrenadesAndBoostersWindow buys a pack.
  _countToBuyParams->Set("value", std::to_string(BoostersHelper::GetBoosterOfferCount(DurationType::DAY)));
}

// Credits win when both prices are set: 500 credits and 20 gold give 500. The duration from
// InitDurationType must be set beforehand, as both lookups use it.
std::uint32_t BlueprintPurchaseBigPriceView::GetPrice(const ShopCost& cost) const {
  const std::uint32_t credits = ShopCostHelper::GetShopPriceByDurationType(cost, _dt, true);
  return credits != 0 ? credits : ShopCostHelper::GetShopPriceByDurationType(cost, _dt, false);
}

// Follows the same order as GetPrice, so the icon matches the amount. With neither price the
// button keeps its look.
void BlueprintPurchaseBigPriceView::PrepareButtonView(const ShopCost& cost, bool /*isPrev*/) {
  if (ShopCostHelper::GetShopPriceByDurationType(cost, _dt, true) != 0) {
    PrepareButtonView("IconMoney", "BgAzureInfoTable");
  } else if (GetPrice(cost) != 0) {
    PrepareButtonView("IconGold", "BgYellowInfoTable");
  }
}

bool SmallPriceView::Fill(const std::optional<ShopCost>& cost, bool isPrev, bool showLabelsWithZeros) {
  const std::uint32_t price = cost ? ShopCostHelper::GetSelectedShopPrice(*cost) : 0;
  // A price of 0 returns false and hides the view, unless showLabelsWithZeros is set; a missing
  // cost does so in either case.
  if (!cost || (price == 0 && !showLabelsWithZeros)) {
    Owner().SetActive(false);
    return false;
  }
  Show(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(price)),
       isPrev ? ShopCostHelper::GetPrevSelectedShopSprite(*cost) : ShopCostHelper::GetSelectedShopCostSprite(*cost),
       ShopCostHelper::GetBuyBtnSelectedCostSprite(*cost));
  return true;
}

void SmallPriceView::FillReal(const std::string& price) {
  // The store's text already carries its currency, so no icon is named and Show hides it.
  Show(price, "", "BgGreenInfoTableFragments");
}

void SmallPriceView::Show(const std::string& price, const std::string& icon, const std::string& background) {
  Owner().SetActive(true);
  _priceLabel->SetText(price);
  _currencySprite->Owner().SetActive(!icon.empty());
  _currencySprite->SetSpriteName(icon);
  if (_btn) {
    _btn->SetNormalSprite(background);
  }
}

void SmallPriceView::SetButtonEnabled(bool enabled) {
  if (_btn) {
    _btn->SetIsEnabled(enabled);
  }
}

void ChestTimerPanel::UpdateTimer() {
  if (TimedItem() && TimedItem()->Duration()) {
    _timerLabel->SetText(TimeUtils::CountdownText(TimedItem()->Duration()->TotalSecLeft()));
  }
}

}  // namespace GameUI
