/*
 * Shows a shop price, either in the game's money or as a ready text for real money, and dresses
 * the button to match. Both ways of filling end in PrepareButtonView, where an empty sprite name
 * means that the icon or background is hidden. The price label moves with the icon: its place
 * beside the icon is remembered once at creation, and without an icon it goes to the zero
 * position. The label, icon, background and button are each optional.
 */
#include "ui/shop/BigPriceView.h"

#include "economy/ShopCostHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "foundation/Utils.h"

namespace GameUI {

REGISTER(BigPriceView)

void BigPriceView::OnCreated() {
  engine::Component::OnCreated();
  if (_priceLabel) {
    // Has to be read before the first filling, because PrepareButtonView may move the label and
    // its place beside the icon would be lost.
    _priceLabelWithCurrencyIconPos = _priceLabel->Owner().LocalPosition();
  }
}

void BigPriceView::FillWithInGameCurrency(const ShopCost* cost, bool isPrev, bool showLabelsWithZeros) {
  const std::uint32_t price = cost == nullptr ? 0 : GetPrice(*cost);
  // A missing cost hides the view whatever the flag says, while a price of 0 hides it only if
  // showLabelsWithZeros is false.
  if (cost == nullptr || (price == 0 && !showLabelsWithZeros)) {
    Owner().SetActive(false);
    return;
  }
  // An earlier filling may have hidden the view, so it is switched on again.
  Owner().SetActive(true);
  Vexil::Utils::ChangeGameObjectActiveState(_goldRim,
                                            ShopCostHelper::SelectedCurrency(*cost) == ShopCost::Currency::RCur);
  if (_priceLabel) {
    _priceLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(static_cast<int>(price)));
    if (_changeColor) {
      // The currency's numeric value is the index, so the order must follow the enum. Value 3 gets
      // white, and a new currency needs an entry of its own here.
      const engine::Colour colours[] = {_vcurColor, _rcurColor, _pcurColor, engine::Colour::White(), _bcurColor};
      _priceLabel->SetColour(colours[static_cast<std::size_t>(ShopCostHelper::SelectedCurrency(*cost))]);
    }
  }
  PrepareButtonView(*cost, isPrev);
}

void BigPriceView::FillWithRealCurrency(const std::string& realCurrencyPrice) {
  Owner().SetActive(true);
  Vexil::Utils::ChangeGameObjectActiveState(_goldRim, false);
  if (_priceLabel) {
    _priceLabel->SetText(realCurrencyPrice);
  }
  PrepareButtonView("", "BgBlueBtnShopFull");
}

void BigPriceView::SetButtonEnabled(bool enabled) {
  if (_btn) {
    _btn->SetIsEnabled(enabled);
  }
}

std::uint32_t BigPriceView::GetPrice(const ShopCost& cost) const {
  return ShopCostHelper::GetSelectedShopPrice(cost);
}

void BigPriceView::PrepareButtonView(const ShopCost& cost, bool isPrev) {
  // isPrev changes only the icon. The background follows the currently selected cost in both
  // cases.
  PrepareButtonView(
      isPrev ? ShopCostHelper::GetPrevSelectedShopSprite(cost) : ShopCostHelper::GetSelectedShopCostSprite(cost),
      ShopCostHelper::GetBuyBtnSelectedCostSprite(cost));
}

void BigPriceView::PrepareButtonView(const std::string& currencySpriteName, const std::string& backgroundSpriteName) {
  if (_currencySprite) {
    const bool hasIcon = !currencySpriteName.empty();
    // Without the icon, the amount moves to the middle.
    if (Vexil::Utils::ChangeGameObjectActiveState(engine::Ref<engine::Object>(_currencySprite->Owner()), hasIcon) &&
        _priceLabel) {
      _priceLabel->Owner().SetLocalPosition(hasIcon ? _priceLabelWithCurrencyIconPos : engine::Vec3());
    }
    if (hasIcon) {
      _currencySprite->SetSpriteName(currencySpriteName);
    }
  }
  if (_currencyBackgroundSprite) {
    // Disables just the sprite, not its whole object as is done for the icon.
    _currencyBackgroundSprite->SetEnabled(!backgroundSpriteName.empty());
    if (!backgroundSpriteName.empty()) {
      _currencyBackgroundSprite->SetSpriteName(backgroundSpriteName);
    }
  }
}

}  // namespace GameUI
