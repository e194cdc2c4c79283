#pragma once

#include "data/catalogue/ShopCost.h"
#include "ui/framework/windows/TabsWindowBase.h"
#include "ui/shop/bank/ShopTabs.h"

namespace GameUI {

namespace Additional {
class TabTextButtonController;
}

// The bank: set packs, credits, gold and premium time. Tabs without offers have no button.
class ShopWindow : public TabsWindowBase {
 public:
  // Behind the fader, on the tab of this class.
  static void Open(const engine::ClassInfo& tab);

  // Where the currency is sold; the tab stays for one that isn't. Who lacks credits may be offered keys for an advert.
  void ShowTabByCurrencyType(ShopCost::Currency currency, bool showFreeVCurPopup);
  // Only when it could pay.
  void ShowFreeVCurPopup();
  void UpdateTabButtonsView();

 protected:
  void OnEnabled() override;

 private:
  struct TabToBtnBindData {
    engine::Ref<Shop::BaseShopTab> tab;
    engine::Ref<engine::Widget> buttonWidget;
    FIELDS(tab, buttonWidget)
  };

  std::vector<TabToBtnBindData> _tabToBtnBindDataArray;  // from left to right
  engine::Ref<Additional::TabTextButtonController> _tabTextButtonCtrl;
  engine::Ref<engine::SpriteWidget> _tabsUnderlineSprite;

  COMPONENT(ShopWindow, TabsWindowBase)
  FIELDS(_tabToBtnBindDataArray, _tabTextButtonCtrl, _tabsUnderlineSprite)
};

}  // namespace GameUI
