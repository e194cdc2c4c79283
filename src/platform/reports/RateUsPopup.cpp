/*
 * Fills in the popup's text and, on consent, opens the store page before closing the popup.
 */
#include "platform/reports/RateUsPopup.h"

#include "platform/reports/RateUsManager.h"

namespace GameUI::Popups {

REGISTER(RateUsPopup)

void RateUsPopup::OnEnabled() {
  _descLocLabel->SetTerm("Gui/txtRateUsTip_GooglePlay");
}

void RateUsPopup::OnRateNowBtnClicked() {
  RateUsManager::Instance().OpenRatePage();
  Destroy();
}

}  // namespace GameUI::Popups
