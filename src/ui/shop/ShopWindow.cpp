/*
 * Registers the shop window with its tabs and picks a tab by currency: CreditsTab for VCur,
 * GoldTab for RCur, otherwise no change.
 */
#include "ui/shop/ShopWindow.h"

namespace GameUI {

REGISTER(ShopWindow)

namespace Shop {

REGISTER(BaseShopTab)
REGISTER(CreditsTab)
REGISTER(GoldTab)
REGISTER(PacksTab)

}  // namespace Shop

void ShopWindow::ShowTabByCurrencyType(ShopCost::Currency currency, bool /*showFreeVCurPopup*/) {
  if (currency == ShopCost::Currency::VCur) {
    ShowTabByType<Shop::CreditsTab>();
  } else if (currency == ShopCost::Currency::RCur) {
    ShowTabByType<Shop::GoldTab>();
  }
}

}  // namespace GameUI
