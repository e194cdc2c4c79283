/*
 * Presents one bank pack with its name, picture, price and timer, and closes itself once the
 * pack's time is over. Fill supplies the pack, while a routine started on enabling checks it frame
 * by frame.
 */
#include "ui/menu/lobby/SpecialOfferPopup.h"

#include "economy/BankSetPack.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/widgets/TimerPanel.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/bank/ShopTabs.h"
#include "ui/shop/bank/ShopWindow.h"

namespace GameUI::Popups {

REGISTER(SpecialOfferPopup)

void SpecialOfferPopup::Fill(const std::shared_ptr<Bank::BankSetPack>& pack) {
  _pack = pack;
  _nameLocLabel->SetTerm(pack->BankPackNameTerm());
  _texture->SetTexture(pack->IcoBig());
  _priceView->FillWithInGameCurrency(pack->ShopCost() ? &*pack->ShopCost() : nullptr, false, false);
  _timerPanel->Init(pack);
  _timerPanel->UpdateTimer();
}

engine::Routine SpecialOfferPopup::CloseWhenOver() {
  do {
    // No pack counts as still waiting, so the popup may be enabled before Fill is called.
    co_await engine::NextFrame();
  } while (!_pack || _pack->IsAvailableByDuration());
  Destroy();
}

void SpecialOfferPopup::OnShowBtnClicked() {
  Destroy();
  const engine::Ref<ShopWindow> shop = WindowsManager::Instance()->Show(WindowType::Shop).Cast<ShopWindow>();
  // The pack is handed over before the tab is shown, because showing is when the tab opens it.
  shop->GetTab<Shop::PacksTab>()->SetOpenBankSetPackOnShow(_pack);
  shop->ShowTabByType<Shop::PacksTab>();
}

}  // namespace GameUI::Popups
