/*
 * Opens the bank on a given tab and keeps the row of tab buttons in step with what each tab has to
 * sell. Each time the window is enabled, and whenever others call UpdateTabButtonsView, the tabs
 * are asked again and the underline is stretched to the buttons that remain.
 */
#include "ui/shop/bank/ShopWindow.h"

#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/TabTextButtonController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/bank/FreeCurPopup.h"

namespace GameUI {

REGISTER(ShopWindow)

void ShopWindow::Open(const engine::ClassInfo& tab) {
  WindowsManager::Instance()->Show(WindowType::Shop, [&tab](const engine::Ref<WindowBase>& window) {
    window.Cast<ShopWindow>()->ShowTabByType(tab);
  });
}

void ShopWindow::OnEnabled() {
  TabsWindowBase::OnEnabled();
  UpdateTabButtonsView();
}

// The underline runs from 5 units left of the first visible button to 5 right of the last, so it
// is 10 wider than the row. With no button visible it keeps its former anchors, since front() and
// back() of an empty vector are undefined.
void ShopWindow::UpdateTabButtonsView() {
  constexpr int OVERHANG = 5;
  std::vector<engine::Ref<engine::Object>> shown;
  for (const auto& [tab, button] : _tabToBtnBindDataArray) {
    button->Owner().SetActive(tab->HaveAnyItemsToSell());
    if (button->Owner().ActiveSelf()) {
      shown.emplace_back(button->Owner());
    }
  }
  _tabTextButtonCtrl->UpdateView();
  if (!shown.empty()) {
    _tabsUnderlineSprite->SetAnchor(engine::AnchorSide::Left, shown.front(), -OVERHANG);
    _tabsUnderlineSprite->SetAnchor(engine::AnchorSide::Right, shown.back(), OVERHANG);
    _tabsUnderlineSprite->ResetAndUpdateAnchors();
  }
}

void ShopWindow::ShowTabByCurrencyType(ShopCost::Currency currency, bool showFreeVCurPopup) {
  if (currency == ShopCost::Currency::RCur) {
    ShowTabByType<Shop::GoldTab>();
  } else if (currency == ShopCost::Currency::VCur) {
    ShowTabByType<Shop::CreditsTab>();
    if (showFreeVCurPopup) {
      ShowFreeVCurPopup();
    }
  }
}

void ShopWindow::ShowFreeVCurPopup() {
  if (Popups::FreeCurPopup::IsOnOffer()) {
    PopupManager::Instance()->ShowPopup<Popups::FreeCurPopup>(PopupType::FreeCurPopup)->TellThatCreditsAreShort();
  }
}

}  // namespace GameUI
