#include "economy/Purchase.h"

#include "data/catalogue/JexItem.h"
#include "economy/ShopManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

using GameLogic::JSON::JSON_SendToGMRequest;

namespace {

std::function<void(bool)> IfAgreed(Purchase::Then then) {
  return [then = std::move(then)](bool isAgreed) {
    if (isAgreed) {
      then();
    }
  };
}

}  // namespace

void Purchase::Confirm(const JexItem& item, Then then) {
  if (const auto popups = GameUI::PopupManager::Instance()) {
    popups->ShowPurchaseConfirmationPopup(item, IfAgreed(std::move(then)));
  }
}

void Purchase::Confirm(const BaseUpgrade& level, Then then) {
  if (const auto popups = GameUI::PopupManager::Instance()) {
    popups->ShowUpgradePurchaseConfirmationPopup(level, IfAgreed(std::move(then)));
  }
}

void Purchase::Confirm(const std::string& nameTerm, const std::optional<ShopCost>& cost, Then then) {
  if (const auto popups = GameUI::PopupManager::Instance()) {
    popups->ShowPurchaseConfirmationPopup(nameTerm, cost, IfAgreed(std::move(then)));
  }
}

void Purchase::Buy(const std::string& url, bool (GMNetworkManager::*tellGM)(const std::string&), Then onBought,
                   Then onRefused) {
  Ask<JSON_SendToGMRequest>(
      url,
      [tellGM, onBought = std::move(onBought)](const JSON_SendToGMRequest& answer) {
        (ConnectionManager::GMNetworkManager().*tellGM)(answer.gmreq);
        onBought();
      },
      [onRefused = std::move(onRefused)](const std::string& text) {
        ShopManager::ShowRequestErrorPopup(text);
        onRefused();
      });
}

void Purchase::OnNoAnswer(const AjaxRequest& failed) {
  const auto popups = GameUI::PopupManager::Instance();
  if (const auto popup = popups && !popups->WouldCoverFight() ? popups->ShowErrorPopup() : nullptr) {
    popup->FillWithLocalization("Bank/titleNoAnswer", "Bank/txtNoAnswer", "Gui/btnOk", false);
  }
  PlayerReload::IfRepeated(failed);
}
