/*
 * Fills the popup that offers a pack of grenades or boosters. Both public overloads pass a kind
 * and the item's default pack to the private Fill, which writes the labels, the picture and the
 * price.
 */
#include "ui/shop/BuyConsumableJexItemPopup.h"

#include "data/catalogue/Supplies.h"
#include "economy/BoostersHelper.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"
#include "ui/framework/windows/UIUtils.h"
#include "ui/shop/BigPriceView.h"

namespace GameUI::Popups {

REGISTER(BuyConsumableJexItemPopup)

void BuyConsumableJexItemPopup::Fill(const Grenade& grenade) {
  Fill(grenade, "Grenade", grenade.DefaultCountToBuy());
}

void BuyConsumableJexItemPopup::Fill(const Booster& booster) {
  Fill(booster, "Booster", booster.DefaultCountToBuy());
}

void BuyConsumableJexItemPopup::Fill(const JexItem& item, const std::string& kind, DurationType pack) {
  // The kind completes a localisation key, "Grenade" giving "Popups/titlePurchase_Grenade", so a
  // new kind needs a term of its own.
  _titleLocLabel->SetTerm("Popups/titlePurchase_" + kind);
  _nameLocLabel->SetTerm(item.Name());
  UIUtils::SetLabelColorByRarityType(_nameLabel, item.RarityType());
  _tex->SetTexture(item.IcoBig());
  _countLabel->SetText(Format("x{0}", BoostersHelper::GetBoosterOfferCount(pack)));
  _priceView->FillWithInGameCurrency(item.ShopCost() ? &*item.ShopCost() : nullptr, false, true);
}

}  // namespace GameUI::Popups
