#pragma once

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
  COMPONENT(ShopWindow, TabsWindowBase)
  FIELDS()
};

}  // namespace GameUI
