/*
 * Fills the marks around an offer: what is special about it, its former price and the time left.
 * Each view is set anew from the values passed in, or from the timed item.
 */
#include "ui/shop/prices/OfferBadges.h"

#include "data/Duration.h"
#include "economy/ShopCostHelper.h"
#include "engine/ui/LocalisedLabel.h"
#include "foundation/TimeUtils.h"
#include "foundation/Utils.h"

using Vexil::Utils;

namespace GameUI {

REGISTER(DiscountOrHitView)
REGISTER(SaleOldPriceView)
REGISTER(StockTimerPanel)

void DiscountOrHitView::Fill(int discount, bool isHit, bool canBeEquipped, bool locked, bool isX2) {
  const auto mark = [](const engine::Ref<engine::Label>& label, bool isShown, const std::string& text) {
    if (label) {
      label->Owner().SetActive(isShown);
      label->SetText(text);
    }
  };
  // One reason is enough to show the badge, but having the item or its being locked overrules them
  // all.
  Owner().SetActive(!canBeEquipped && !locked && (discount > 0 || isHit || isX2));
  Utils::ChangeGameObjectActiveState(_hitLabelObj, isHit && !isX2);
  mark(_discountPrecentLocParam, discount > 0 && !isHit && !isX2, Format("{0}%", discount));
  // This label depends on the discount alone: 25 with a hit shows the hit mark and "-25%", while a
  // plain 25 shows "25%" and "-25%".
  mark(_discountPrecentLabel, discount > 0, Format("-{0}%", discount));
  mark(_x2Label, isX2, "x2");
}

void SaleOldPriceView::Fill(const std::optional<ShopCost>& prevCost) {
  // No former price counts as 0, which hides the view below.
  const std::uint32_t price = prevCost ? ShopCostHelper::GetSelectedShopPrice(*prevCost) : 0;
  Owner().SetActive(price != 0);
  _saleOldPriceLabel->SetText(
      Format(_addBBCrossOut ? "[s]{0}[-]" : "{0}", Utils::GetMoneyFormattedStr(static_cast<int>(price))));
}

void StockTimerPanel::UpdateTimer() {
  // Without an item or a duration the last text stays.
  if (TimedItem() && TimedItem()->Duration()) {
    TimerParams()->Set("TIME", TimeUtils::GetStockTimeTranslationStr(TimedItem()->Duration()->TotalSecLeft()));
  }
}

}  // namespace GameUI
