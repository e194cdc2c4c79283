/*
 * Builds the game's ready-made questions and notices on top of ShowPopup() and fills them.
 * Yes-or-no answers take one path: a listener waits until the popup closes and compares its result
 * with the one that means consent, so the back key or a scene change count as a no. When there is
 * nothing to ask, a handler may be called at once, before the method returns. Errors open in the
 * critical layer, the other dialogs in the low one.
 */
#include "boot/CustomSceneManager.h"
#include "boot/SwitchAccountPopups.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/JexItem.h"
#include "economy/BaseUpgrade.h"
#include "economy/ShopCostHelper.h"
#include "economy/ShopManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/text/Texts.h"
#include "engine/ui/UI.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "social/clans/Clan.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/windows/GameWindowsManager.h"
#include "ui/shop/PurchaseConfirmationPopup.h"
#include "ui/shop/bank/FreeCurPopup.h"
#include "ui/shop/bank/ShopWindow.h"

namespace GameUI {

namespace {

using Answer = std::function<void(bool)>;

void Call(const Answer& answer, bool isAgreed) {
  // Calling an empty std::function throws, and handlers may be empty.
  if (answer) {
    answer(isAgreed);
  }
}

// Without the popup nobody could agree: that is a no.
void AnswerWhenClosed(const engine::Ref<PopupInfo>& popup, const char* agreement, Answer answer) {
  if (!popup) {
    Call(answer, false);
  } else if (answer) {
    // Only the pointer to the agreement is kept, so its text has to outlive the popup: pass a
    // constant. The comparison is by text, not by address.
    popup->AddDestroyEventListener([agreement, answer = std::move(answer)](const std::string& result, const std::any&) {
      answer(result == agreement);
    });
  }
}

}  // namespace

engine::Ref<Popups::GameErrorPopup> PopupManager::ShowErrorPopup() {
  GameWindowsManager::MakeRoomForPopup();
  // Duplicates are allowed, so a second error gets a popup of its own on top of the first, and
  // each has to be closed.
  return ShowPopup(PopupType::GameErrorPopup, PopupPriority::Critical, true).As<Popups::GameErrorPopup>();
}

bool PopupManager::WouldCoverFight() const {
  const engine::Ref<BattleServerConnectionController> battle = BattleServerConnectionController::Instance();
  // Goes by the queues and not by what is on the screen, so a popup that is open but hidden counts
  // too.
  return battle && battle->IsUserNowInBattle() && !IsAnyPopupOpen();
}

void PopupManager::ShowRefusal(ErrorInfo::CODE code) {
  // Has to be asked before ShowErrorPopup(), whose own popup would turn the answer to false.
  if (WouldCoverFight()) {
    return;
  }
  const std::string term = "ErrorsInfoDescr/" + ErrorInfoHelper::GetLocalizationTerm(code);
  if (const engine::Ref<Popups::GameErrorPopup> popup = ShowErrorPopup()) {
    // A code without a text of its own gets the general refusal text.
    popup->FillWithLocalization("Errors/defaultTitle",
                                engine::Localisation::HasTerm(term) ? term : "ErrorsInfoDescr/REFUSED", "Gui/btnOk",
                                false);
  }
}

// ---- money

engine::Ref<Popups::PromptPopup> PopupManager::ShowNoMoneyPopup(ShopCost::Currency currency, bool,
                                                                Answer onClickedHandler) {
  const engine::Ref<Popups::PromptPopup> popup = ShowPopup<Popups::PromptPopup>(PopupType::PromptPopup);
  if (popup) {
    switch (currency) {
      case ShopCost::Currency::VCur:
      case ShopCost::Currency::RCur:
      case ShopCost::Currency::PVPCur:
        // The term ends with the currency's name, as in "Popups/txtNotEnoughVCur". A further
        // currency needs a case here and a term of that form.
        popup->FillWithLocalization("Popups/titleAttention", "Popups/txtNotEnough" + NameOf(currency));
        break;
      default:
        popup->FillWithText("Currency = " + NameOf(currency), "Error! Unknown currency!");
    }
    popup->FillButtonsWithLocalization("Popups/btnBuy", "Popups/btnClose");
  }
  AnswerWhenClosed(popup, Popups::PromptPopup::YES_BTN_CLICKED, std::move(onClickedHandler));
  return popup;
}

namespace {

// No window sells keys. There may be some for an advert.
engine::Ref<Popups::PromptPopup> ShowNoKeysPopup(PopupManager& popups) {
  // Has to be the overload with a handler: the one without leads back here for this currency, and
  // would never end.
  const auto popup = popups.ShowNoMoneyPopup(ShopCost::Currency::PVPCur, false, [](bool isAgreed) {
    if (const engine::Ref<PopupManager> popups = PopupManager::Instance(); isAgreed && popups) {
      // This runs while the prompt is being closed. The prompt has left its queue by then, so the
      // new popup becomes the top one and stays enabled.
      popups->ShowPopup(PopupType::FreeCurPopup);
    }
  });
  // The yes button makes sense only in the menu and while there is an offer; then it gets its own
  // words. In all other cases it is hidden.
  if (popup && CustomSceneManager::IsCurrentSceneIsMenu() && Popups::FreeCurPopup::IsOnOffer()) {
    popup->FillButtonsWithLocalization("Bank/titleFreeKeys", "Popups/btnClose");
  } else if (popup) {
    popup->HideYesBtn();
  }
  return popup;
}

}  // namespace

engine::Ref<Popups::PromptPopup> PopupManager::ShowNoMoneyPopup(ShopCost::Currency currency, bool isClan) {
  if (currency == ShopCost::Currency::PVPCur) {
    return ShowNoKeysPopup(*this);
  }
  // The currency is captured by value, as the answer comes after this method has returned.
  const auto popup = ShowNoMoneyPopup(currency, isClan, [currency](bool isAgreed) {
    const engine::Ref<WindowsManager> windows = WindowsManager::Instance();
    if (!isAgreed || !windows) {
      return;
    }
    windows->Show(WindowType::Shop, [currency](const engine::Ref<WindowBase>& window) {
      const engine::Ref<ShopWindow> shop = window.Cast<ShopWindow>();
      if (!shop) {
        return;
      }
      // PVPCur never gets here, as it was sent to ShowNoKeysPopup() above. VCur opens the credits
      // tab, and whatever else is left opens the gold tab.
      if (currency == ShopCost::Currency::VCur) {
        shop->ShowTabByType<Shop::CreditsTab>();
      } else {
        shop->ShowTabByType<Shop::GoldTab>();
      }
    });
  });
  // Only the menu has a shop.
  if (popup && !CustomSceneManager::IsCurrentSceneIsMenu()) {
    popup->HideYesBtn();
  }
  return popup;
}

void PopupManager::ShowPurchaseConfirmationPopup(const std::string& itemNameTerm, const std::optional<ShopCost>& cost,
                                                 ItemRarityType rarity, bool isUpgrade, Answer onCheckDone) {
  if (!cost) {
    if (const engine::Ref<Popups::GameErrorPopup> error = ShowErrorPopup()) {
      error->FilltWithText("Error!", NameOf(ErrorInfo::CODE::MISSING_MONEY), false);
    }
  } else if (ShopCostHelper::SelectedCurrency(*cost) != ShopCost::Currency::RCur) {
    // The caller hears this before the method returns. It stands for consent alone; nothing is
    // paid here.
    Call(onCheckDone, true);
  } else if (GetCurrentPopup(PopupPriority::Low).As<Popups::PurchaseConfirmationPopup>()) {
    // One question at a time: a second finger must not buy a second thing.
    Call(onCheckDone, false);
  } else {
    const auto popup = ShowPopup<Popups::PurchaseConfirmationPopup>(PopupType::PurchaseConfirmationPopup);
    if (popup) {
      // The pointer leads into the caller's optional, which may be a temporary, as it is for
      // upgrades. It is good only during this call.
      popup->Fill(&*cost, itemNameTerm, rarity, isUpgrade);
    }
    AnswerWhenClosed(popup, Popups::PurchaseConfirmationPopup::ON_BUY_BTN_CLICKED, std::move(onCheckDone));
  }
}

void PopupManager::ShowPurchaseConfirmationPopup(const std::string& itemNameTerm, const std::optional<ShopCost>& cost,
                                                 Answer onCheckDone) {
  ShowPurchaseConfirmationPopup(itemNameTerm, cost, ItemRarityType::Common, false, std::move(onCheckDone));
}

void PopupManager::ShowPurchaseConfirmationPopup(const JexItem& item, Answer onCheckDone) {
  ShowPurchaseConfirmationPopup(item.Name(), item.ShopCost(), item.RarityType(), false, std::move(onCheckDone));
}

void PopupManager::ShowUpgradePurchaseConfirmationPopup(const BaseUpgrade& upgrade, Answer onCheckDone) {
  if (upgrade.BlueprintCountToUpgrade() != 0) {
    const std::shared_ptr<Blueprint> blueprint = ShopManager::Instance().GetBlueprintByID(upgrade.BlueprintID());
    // With 7 blueprints in hand and 10 needed, 7 < 10 answers false and no popup opens. With 10,
    // or when no such blueprint is found, the price comes next.
    if (blueprint != nullptr && blueprint->CurrentCount() < upgrade.BlueprintCountToUpgrade()) {
      Call(onCheckDone, false);
      return;
    }
  }
  // The price handed on from here is never empty, so the error for a missing price can't come up
  // for upgrades.
  if (const std::shared_ptr<JexItem>& reward = upgrade.RewardShopItem()) {
    // A level without a price is paid with blueprints alone.
    ShowPurchaseConfirmationPopup(reward->Name(), upgrade.Cost().value_or(ShopCost(0)), reward->RarityType(), true,
                                  std::move(onCheckDone));
  } else {  // there is nothing to buy
    Call(onCheckDone, false);
  }
}

// ---- accounts and clans

void PopupManager::ShowConnectSwitchAccountPopup(const std::string& userName, int level,
                                                 std::function<void(const std::any&)> callback, std::any param) {
  if (const auto popup = ShowPopup<Popups::ConnectSwitchAccountPopup>(PopupType::ConnectSwitchAccountPopup)) {
    popup->Fill(userName, level, std::move(callback), std::move(param));
  } else if (callback) {
    // An empty value stands for the refusal, so the caller gets an answer even without a popup.
    callback({});
  }
}

void PopupManager::ShowDisconnectAccountPopup(std::function<void()> callback) {
  // Without the popup the callback isn't called: it has no argument that could tell a refusal from
  // consent.
  if (const auto popup = ShowPopup<Popups::DisconnectSwitchAccountPopup>(PopupType::DisconnectAccountPopup)) {
    popup->SetupPopup(std::move(callback));
  }
}

void PopupManager::ShowExcludedFromClanWarningPopup(const ClansLogic::Clan* clan) {
  const engine::Ref<BattleServerConnectionController> battle = BattleServerConnectionController::Instance();
  // Stricter than WouldCoverFight(): a popup that is already open, as between two lives, doesn't
  // let this one through.
  if (battle && battle->IsUserNowInBattle()) {
    return;
  }
  if (const engine::Ref<Popups::GameErrorPopup> popup = ShowErrorPopup()) {
    // Escaped, so that markup characters in a clan's name are shown as text and don't format the
    // label.
    const std::string name = clan == nullptr ? "CLAN_IS_NULL_ERROR" : engine::UI::EscapeMarkup(clan->Name());
    popup->FilltWithText(
        engine::Localisation::Translate("Clans/txtYouHaveBeenRemovedFromClanPopupTitle"),
        engine::ReplaceAll(engine::Localisation::Translate("Clans/txtYouHaveBeenRemovedFromClanPopupText"),
                           "{[CLAN_NAME]}", name),
        false);
  }
}

}  // namespace GameUI
