#pragma once

#include "data/catalogue/ShopCost.h"
#include "ui/framework/windows/TabsWindowBase.h"

namespace GameUI {

namespace Shop {

// The offers of one kind.
class BaseShopTab : public TabView {
  COMPONENT(BaseShopTab, TabView)
  FIELDS()
};

class CreditsTab : public BaseShopTab {
  COMPONENT(CreditsTab, BaseShopTab)
  FIELDS()
};
class GoldTab : public BaseShopTab {
  COMPONENT(GoldTab, BaseShopTab)
  FIELDS()
};
// Sets of items.
class PacksTab : public BaseShopTab {
  COMPONENT(PacksTab, BaseShopTab)
  FIELDS()
};

}  // namespace Shop

// Where the player gets money.
class ShopWindow : public TabsWindowBase {
 public:
  // Where the currency is sold; the tab stays for one that isn't. Credits can be had for an advert, too.
  void ShowTabByCurrencyType(ShopCost::Currency currency, bool showFreeVCurPopup);

 private:
  COMPONENT(ShopWindow, TabsWindowBase)
  FIELDS()
};

}  // namespace GameUI
