/*
 * Fills the lobby's banners and leads a tap to the right tab of the shop. A derived Fill calls the
 * base first, which keeps the offer and writes the common parts, and then reads its own type of
 * pack from the same data. BankSetBanner prepares the tab itself, so that it can name the pack to
 * open; the others only pass a tab class to ShopWindow::Open.
 */
#include "ui/shop/bank/Banners.h"

#include "economy/BankPacks.h"
#include "economy/BankSetPack.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/bank/OfferViews.h"
#include "ui/shop/bank/ShopWindow.h"

namespace Banners {

REGISTER(BannerTimerPanel)
REGISTER(BaseBanner)
REGISTER(BankSetBanner)
REGISTER(BankVCurBanner)
REGISTER(BankRCurBanner)
REGISTER(BankPremiumBanner)

using namespace GameUI;

void BaseBanner::Fill(const DataRef& data) {
  _data = data;
  _bankPackNameLocLabel->SetTerm(data->BankPackNameTerm());
  if (!_icoSprite) {
    _icoTexture->SetTexture(data->BannerIco());
  } else if (!data->BannerSpriteName().empty()) {
    // The present width serves for both sides, so a sprite 120 wide gives the new picture a box of
    // 120 by 120.
    const float side = _icoSprite->LocalSize().x;
    GUIHelper::SetAndFitSprite(_icoSprite, data->BannerSpriteName(), {side, side});
  }
  if (_discountPanel) {
    _discountPanel->Fill(data->BankPackDiscount(), data->BankPackPopularity() == PopularityType::Hit, false, false,
                         false);
  }
  ShowWhileRunning(*_timerPanel, data);
}

void BankSetBanner::Fill(const DataRef& data) {
  BaseBanner::Fill(data);
  // A cast to a reference throws std::bad_cast for another type, so this banner must be given a
  // BankSetPack.
  const auto& pack = dynamic_cast<const Bank::BankSetPack&>(*data);
  _specialOfferPanel->SetActive(pack.Trigger() && pack.Trigger()->IsTriggered() && pack.IsAvailableByDuration());
}

void BankSetBanner::OnClick() {
  const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
  const engine::Ref<ShopWindow> shop = windows->GetWindowBase(WindowType::Shop).Cast<ShopWindow>();
  // The tab is filled when the window is shown.
  shop->ShowTabByType<Shop::PacksTab>()->SetOpenBankSetPackOnShow(std::dynamic_pointer_cast<Bank::BankSetPack>(_data));
  windows->ShowInstantly(WindowType::Shop);
}

void BankVCurBanner::Fill(const DataRef& data) {
  BaseBanner::Fill(data);
  _amountView->Fill(dynamic_cast<const Bank::BankVCurPack&>(*data), "+");
}

void BankVCurBanner::OnClick() {
  ShopWindow::Open(Shop::CreditsTab::StaticClass());
}

void BankRCurBanner::OnClick() {
  ShopWindow::Open(Shop::GoldTab::StaticClass());
}

void BankPremiumBanner::OnClick() {
  ShopWindow::Open(Shop::PremiumstTab::StaticClass());
}

}  // namespace Banners
