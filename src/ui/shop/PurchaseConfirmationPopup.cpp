/*
 * Fills the confirmation popup in one of two ways: with a localised sentence that has the item's
 * name put in, or with a ready message. Both end at the price view, and each sets whether the
 * localised label is enabled, so a popup can be filled either way after the other.
 */
#include "ui/shop/PurchaseConfirmationPopup.h"

#include "data/catalogue/JexItem.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/shop/BigPriceView.h"

namespace GameUI::Popups {

REGISTER(PurchaseConfirmationPopup)

void PurchaseConfirmationPopup::Fill(const JexItem& item) {
  Fill(item.ShopCost() ? &*item.ShopCost() : nullptr, item.Name(), item.RarityType(), false);
}

void PurchaseConfirmationPopup::Fill(const ShopCost* shopCost, const std::string& nameTerm, ItemRarityType rarity,
                                     bool isUpgrade) {
  _descLocLabel->SetEnabled(true);
  _descLocLabel->SetTerm(isUpgrade ? "Popups/txtConfirmationPurchasingUpgradeDesc"
                                   : "Popups/txtConfirmationPurchasingDesc");
  // The name is translated first and wrapped in a colour tag, so that only the name takes the
  // rarity's colour; [-] ends it.
  _purchaseDescLocParams->Set("NAME", Format("[{0}]{1}[-]", UIUtils::GetColorByRarityType(rarity).HexRgba(),
                                             engine::Localisation::Translate(nameTerm)));
  _priceView->FillWithInGameCurrency(shopCost, false, true);
}

void PurchaseConfirmationPopup::FillWithText(const std::string& msg, const ShopCost* shopCost) {
  _descLocLabel->SetEnabled(false);
  _descLabel->SetText(msg);
  _priceView->FillWithInGameCurrency(shopCost, false, true);
}

}  // namespace GameUI::Popups
