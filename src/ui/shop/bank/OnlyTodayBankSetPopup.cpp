/*
 * Shows one set pack with its price and remaining time, and sends its purchase. The countdown
 * starts on each enabling, with or without a pack, and destroys the popup when the pack's time is
 * over. A purchase goes to ShopManager after a check of the player's money, and the answer comes
 * back as an event that closes the popup.
 */
#include "ui/shop/bank/OnlyTodayBankSetPopup.h"

#include "economy/BankSetPack.h"
#include "economy/ShopCostHelper.h"
#include "economy/ShopManager.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "foundation/TimeUtils.h"
#include "ui/shop/BigPriceView.h"
#include "ui/shop/prices/OfferBadges.h"

namespace GameUI::Popups {

REGISTER(OnlyTodayBankSetPopup)

void OnlyTodayBankSetPopup::OnCreated() {
  ShopManager::Instance().OnBuyPackRequestDone.Add(this, &OnlyTodayBankSetPopup::OnBuyPackRequestDone);
}

void OnlyTodayBankSetPopup::Fill(const PackRef& pack) {
  _pack = pack;
  _setPackTitle->SetTerm(pack->BankPackNameTerm());
  _icoTexture->SetTexture(pack->Ico());
  const std::optional<ShopCost>& cost = pack->ShopCost();
  // The discount follows the price: where no price can be shown, it is filled as 0.
  const bool hasPrice = !pack->IsLocked() && !pack->IAP() && cost;
  _buyBtnPriceView->FillWithInGameCurrency(hasPrice ? &*cost : nullptr, false, true);
  _discount->Fill(hasPrice ? pack->Discount() : 0, false, false, false, false);
  _timerPanelGo->SetActive(pack->IsTemp());
  UpdateTimer();
}

// The label is set before the first pause, so it is right at once. Having no pack keeps the loop
// running, else the popup would destroy itself before Fill came.
engine::Routine OnlyTodayBankSetPopup::CountDown() {
  do {
    UpdateTimer();
    co_await engine::Seconds(0.25f);
  } while (!_pack || _pack->IsAvailableByDuration());
  Destroy();
}

void OnlyTodayBankSetPopup::UpdateTimer() {
  _timerLabel->SetText(TimeUtils::CountdownText(_pack ? _pack->AvailabilitySecLeft() : 0));
}

void OnlyTodayBankSetPopup::OnBuyByCurBtnClicked() {
  // Needs the pack from Fill.
  if (ShopCostHelper::CanBuyCheck(_pack->ShopCost(),
                                  ShopCostHelper::NotEnoughMoneyBehaviourType::ShowAppropriateShopTab)) {
    ShopManager::Instance().BuyPack(_pack);
  } else {
    Destroy(INTERRUPTION_CLOSING_RESULT);
  }
}

void OnlyTodayBankSetPopup::OnBuyPackRequestDone(const PackRef&, bool result) {
  Destroy(result ? INTERRUPTION_CLOSING_RESULT : DEFAULT_CLOSING_RESULT);
}

}  // namespace GameUI::Popups
