/*
 * Carries a purchase from the question to the player up to the place where the item goes. Confirm
 * runs the next step only after a yes, and Buy sends the request through Ask, passes the signature
 * on to the game-logic server and then calls the caller's function. Equip and Fit change nothing
 * themselves: they note what the place holds now and return a function for later. They must
 * therefore be called when the player asks, not when the answer has come.
 */
#include "economy/Purchase.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/WeaponPartSlot.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"

using GameLogic::JSON::JSON_SendToGMRequest;

namespace {

// After a no the function is dropped without a word to the caller, so nothing should be set before
// Confirm that only this function would undo.
std::function<void(bool)> IfAgreed(Purchase::Then then) {
  return [then = std::move(then)](bool isAgreed) {
    if (isAgreed) {
      then();
    }
  };
}

}  // namespace

void Purchase::Confirm(const JexItem& item, Then then) {
  // Without a popup manager the purchase ends here, and the function isn't called.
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

AjaxRequestPtr Purchase::Buy(const std::string& url, bool (GMNetworkManager::*tellGM)(const std::string&),
                             Then onBought, Then onRefused) {
  return Ask<JSON_SendToGMRequest>(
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
  // The popup is null in a fight as well as without a manager, and then the message is skipped.
  if (const auto popup = popups && !popups->WouldCoverFight() ? popups->ShowErrorPopup() : nullptr) {
    popup->FillWithLocalization("Bank/titleNoAnswer", "Bank/txtNoAnswer", "Gui/btnOk", false);
  }
  // Stands outside the condition, so it also runs for a player who was not shown the message.
  PlayerReload::IfRepeated(failed);
}

// ---- where it goes

namespace {

// The function gives what the place holds.
template <class Look>
Purchase::Then UnlessChosenSince(Look look, Purchase::Then put) {
  using Item = typename decltype(look())::element_type;
  // The place and the inventory are read once here, when the function is made, and the place a
  // second time when it runs. Reading them all at the end would leave nothing to compare.
  return [look, put = std::move(put), held = look(), owned = Inventory::Instance().Items<Item>()] {
    const auto holds = look();
    // Say the place held A at the start. If it still holds A, or holds C that wasn't in the
    // inventory then, the new item goes in. If it holds B, which he had already, or was emptied,
    // his choice stays.
    if (holds == held || (holds != nullptr && std::ranges::count(owned, holds) == 0)) {
      put();
    }
  };
}

}  // namespace

Purchase::Then Purchase::Equip(const std::shared_ptr<JexItem>& item, KillStreakSlot::Slot slot) {
  const std::shared_ptr<UserKit> kit = LocalUser::SelectedKit();
  if (kit == nullptr) {
    // The caller can run the result without a test, even when there was no kit.
    return [] {};
  }
  if (const auto weapon = std::dynamic_pointer_cast<Weapon>(item)) {
    // The place is the weapon's own slot in the kit noted above, so selecting another kit in the
    // meantime doesn't redirect the item.
    return UnlessChosenSince([=] { return kit->WeaponSlot()[weapon->Slot()]; },
                             [=] { kit->WeaponSlot().Set(weapon, true); });
  }
  if (const auto wear = std::dynamic_pointer_cast<Wear>(item)) {
    return UnlessChosenSince([=] { return kit->View()[wear->WearType()]; }, [=] { kit->View().Dress(wear); });
  }
  if (const auto grenade = std::dynamic_pointer_cast<Grenade>(item)) {
    return UnlessChosenSince([=] { return kit->GrenadeSlot()[grenade->Slot()]; },
                             [=] { kit->GrenadeSlot().Set(grenade, true); });
  }
  if (const auto booster = std::dynamic_pointer_cast<Booster>(item)) {
    return UnlessChosenSince([=] { return kit->BoosterSlot()[booster->Slot()]; },
                             [=] { kit->BoosterSlot().Set(booster); });
  }
  // Whatever was none of the kinds above is taken for a killstreak, and the cast gives null for
  // anything else. A new kind of item needs its own branch before this line.
  const auto killstreak = std::dynamic_pointer_cast<KillStreak>(item);
  return UnlessChosenSince([=] { return kit->KillStreakSlot()[slot]; },
                           [=] { kit->KillStreakSlot().Set(killstreak, slot); });
}

Purchase::Then Purchase::Fit(const std::shared_ptr<WeaponPart>& part, const std::shared_ptr<Weapon>& weapon) {
  // Asks anew at each call, because the weapon may be upgraded between the request and the answer.
  // A weapon that was looked up once would be the old one by then.
  const auto present = [weapon] { return std::dynamic_pointer_cast<Weapon>(ShopUpgradesManager::PresentOf(weapon)); };
  return UnlessChosenSince([=] { return present()->PartSlot()[part->PartType()]; },
                           [=] {
                             // Comes before the sending, which is meant to carry this change.
                             Inventory::Instance().SetWeaponPart(present(), part);
                             // He may have left the window that would do it.
                             present()->PartSlot().SendChangesToAjax();
                           });
}
