/*
 * Declares a popup that asks about a purchase and gives the answer as the string passed to
 * Destroy. It spends nothing itself: the buy button only passes ON_BUY_BTN_CLICKED, and the close
 * button passes no result.
 */
#pragma once

#include "data/catalogue/ShopCost.h"
#include "ui/framework/popups/PopupInfo.h"

class JexItem;
namespace engine {
class Label;
class LocalisedLabel;
class LocalisedParams;
}  // namespace engine

namespace GameUI {
class BigPriceView;
}

namespace GameUI::Popups {

// Asks before gold is spent. PopupManager::ShowPurchaseConfirmationPopup opens it.
class PurchaseConfirmationPopup : public PopupInfo {
 public:
  // Any other result means no.
  static constexpr const char* ON_BUY_BTN_CLICKED = "ON_BUY_BTN_CLICKED";

  void Fill(const JexItem& item);
  // The name is a localisation term, unlike the message of FillWithText, which is shown as it
  // comes. A null cost leaves the popup without a price.
  void Fill(const ShopCost* shopCost, const std::string& nameTerm, ItemRarityType rarity, bool isUpgrade);
  void FillWithText(const std::string& msg, const ShopCost* shopCost);

  void OnBuyBtnClicked() { Destroy(ON_BUY_BTN_CLICKED); }
  void OnCloseBtnClicked() override { Destroy(); }

 private:
  engine::Ref<engine::Label> _descLabel;
  engine::Ref<engine::LocalisedLabel> _descLocLabel;
  engine::Ref<engine::LocalisedParams> _purchaseDescLocParams;
  engine::Ref<BigPriceView> _priceView;

  COMPONENT(PurchaseConfirmationPopup, PopupInfo)
  FIELDS(_descLabel, _descLocLabel, _purchaseDescLocParams, _priceView)
  METHODS(OnBuyBtnClicked, OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
