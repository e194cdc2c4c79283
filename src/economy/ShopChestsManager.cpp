/*
 * Sends what the player wants done with chests to the web server: opening, unlocking, ending a
 * wait early, buying and taking free ones. Each method packs what follows into a handler for Ask,
 * which calls it with the answer, or with a blank one when the request fails, so that its event
 * goes out in both cases. Drops that were won pass through Take, which informs the game-logic
 * server, adds the items and keeps the chest as unseen. The chests and the money change only after
 * an accepted answer.
 */
#include "economy/ShopChestsManager.h"

#include <algorithm>

#include "data/json/JSONHelper.h"
#include "economy/Purchase.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/text/Encoding.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "platform/analytics/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "ui/progression/RewardPopup.h"

// What the player asks for. What the chests give him is in ShopChestsManagerDrops.cpp.

using namespace GameLogic::JSON;
using Chests::ChestResult;
using engine::Log;
using enum Chests::ChestType;

// ---- asking the server

namespace {

void Report(const char* handler, const std::string& reason, Chests::ChestType type, const AjaxRequest& request) {
  // The session is cut from the address, so that it doesn't end up in the report.
  ExceptionAnalytic::Instance().AddException(
      "[ShopChestsManager.{0}(...)] UserID={1}, ChestType={2}, result={3}, request.Url={4}", handler,
      LocalUser::UserID(), type, reason, WebUrls::WithoutSession(request.Url()));
}

}  // namespace

// The endpoint must already have a query, since the type is appended with an ampersand: RARE adds
// &cT=3. The extra text must begin with its own ampersand.
template <class Answer>
bool ShopChestsManager::Ask(const std::string& endpoint, ChestType type, std::function<void(const Answer&)> onAnswer,
                            const std::string& more) {
  const AjaxRequestPtr request = Ajax::GetRequest(Format("{0}&cT={1}{2}", endpoint, static_cast<int>(type), more));
  request->OnComplete.Add(this, "answer", [onAnswer](const std::string& text, AjaxRequest& answered) {
    const auto answer = JSONHelper::ReadAnswer<Answer>(text);
    // The handler comes before the error popup, so the state and the listeners are up to date when
    // the player sees the message.
    onAnswer(answer);
    if (!answer.result) {
      ShopManager::ShowRequestErrorPopup(text);
    }
    PlayerReload::IfRepeated(answered);
  });
  // Only reports. The handler is left to the answer or to the final failure below.
  request->OnError.Add(this, "error", [type](const std::string& reason, AjaxRequest& failed) {
    Report("ProcessErrorResponse", reason, type, failed);
  });
  request->OnFail.Add(this, "fail", [type, onAnswer](const std::string& reason, AjaxRequest& failed) {
    Report("ProcessAjaxFailedError", reason, type, failed);
    // A blank answer lets the handler clean up. Without it a free chest would stay in _askedFree
    // after a lost connection.
    onAnswer({});
    Purchase::OnNoAnswer(failed);
  });
  // A different request means that the same one was already open. The result is then false, and
  // the handler of this call is not used.
  return Ajax::Request(request) == request;
}

// Only for an accepted answer. The game-logic server gets the signature before the items are added
// here. The list of unseen chests and the caller share one result object, by which NoteSeen finds
// the entry again.
ShopChestsManager::Drops ShopChestsManager::Take(ChestType type, const JSON_ChestResult& answer) {
  ConnectionManager::GMNetworkManager().OpenChest(answer.gmreq);
  const Drops drops = std::make_shared<ChestResult>(answer.items);
  AddItemsFromResult(type, drops);
  _unseen.push_back({type, drops});
  return drops;
}

void ShopChestsManager::NoteSeen(const Drops& drops) {
  // Compares pointers, not contents, so two chests with equal drops stay apart. The caller must
  // pass the very object that Take returned.
  std::erase_if(_unseen, [&drops](const OpenedChest& chest) { return chest.Content == drops; });
}

void ShopChestsManager::Clean() {
  _unseen.clear();
  _askedFree.clear();
}

// ---- chests that the player has

bool ShopChestsManager::OpenChest(const ChestRef& chest, OpenedHandler onOpened) {
  // The count is unsigned and OnOpened lowers it without a test, so a chest with none left must
  // stop here. No event is sent in that case.
  if (chest->Count() == 0) {
    return false;
  }
  const auto end = [this, chest = chest, onOpened = std::move(onOpened)](const JSON_ChestResult& answer) {
    Drops drops;
    if (answer.result) {
      chest->OnOpened();
      drops = Take(chest->Type(), answer);
    }
    // Also sent after a refusal, with null drops, so listeners must look at the result first.
    OnChestOpenedEvent(chest, drops, answer.result);
    if (onOpened) {
      onOpened(chest, drops, answer.result);
    }
  };
  return Ask<JSON_ChestResult>(WebUrls::CHEST_OPEN_URL(), chest->Type(), end);
}

void ShopChestsManager::UnlockChest(const ChestRef& chest) {
  const auto end = [this, chest = chest](const JSON_ChestUnlockResult& answer) {
    if (answer.result) {
      // The new wait is set first, so that DurationManager receives a chest that already has its
      // duration.
      chest->Unlock(answer.opTime);
      DurationManager::Instance().Add(chest);
    }
    OnChestUnlockedEvent(chest, answer.result);
  };
  Ask<JSON_ChestUnlockResult>(WebUrls::CHEST_UNLOCK_URL(), chest->Type(), end);
}

bool ShopChestsManager::ForceUnlockChest(const ChestRef& chest) {
  // Checks against the price of this moment. What is taken off later is the amount in the answer,
  // which may differ as the wait goes on.
  if (!Purchase::CanPay(ShopCost(0, static_cast<std::uint32_t>(chest->ForceUnlockPrice())))) {
    return false;
  }
  const auto end = [this, chest = chest](const JSON_ChestForceUnlockResult& answer) {
    if (answer.result) {
      LocalUser::SubShopCost(0, answer.c);
      // Taken out of the manager before the duration is cleared, so it doesn't hold on to a chest
      // without one.
      DurationManager::Instance().Remove(chest);
      chest->ForceUnlock();
    }
    OnChestForceUnlockedEvent(chest, answer.c, answer.result);
  };
  return Ask<JSON_ChestForceUnlockResult>(WebUrls::CHEST_FORCE_UNLOCK(), chest->Type(), end);
}

// Below ten minutes the price is a flat 5, and from there it is 0.017 for each second, rounded
// down: 599 seconds cost 5, 600 cost 10 and 3600 cost 61. The limit is applied before the cast,
// because a float beyond the range of the small integer has no defined result.
std::int16_t ShopChestsManager::CalcForceUnlockGemPrice(float secondsLeft) {
  constexpr float SHORT = 600;
  constexpr float MOST = std::numeric_limits<std::int16_t>::max();
  return secondsLeft < SHORT ? std::int16_t{5} : static_cast<std::int16_t>(std::min(secondsLeft * 0.017f, MOST));
}

// ---- chests that are sold

void ShopChestsManager::BuyChest(const std::shared_ptr<ShopChest>& chest) {
  if (chest == nullptr) {
    return Log::Error("[ShopChestsManager.BuyChest(ShopChest)] chest is null!");
  }
  if (!Purchase::CanPay(chest->Cost())) {
    return;
  }
  const auto end = [this, chest = chest](const JSON_ChestBoughtResult& answer) {
    Drops drops;
    if (answer.result) {
      // Unlike with a forced unlock, the amount comes from the chest's own cost and not from the
      // answer.
      const ShopCost& cost = chest->Cost();
      LocalUser::SubShopCost(cost.SelectedVCost(), cost.SelectedRCost(), cost.SelectedPVPCost());
      drops = Take(chest->Type(), answer);
      Vexil::Analytic::Analytic::BuyChest(static_cast<int>(chest->Type()), chest->ID());
    }
    OnChestBoughtEvent(chest, drops, answer.result);
  };
  // The handler is only used once the player has agreed, so a no sends no event.
  Purchase::Confirm(chest->NameTerm(), chest->Cost(), [this, type = chest->Type(), end] {
    Ask<JSON_ChestBoughtResult>(WebUrls::CHEST_BUY(), type, end);
  });
}

// ---- chests for nothing

namespace {

// A free chest has an entry in the inventory just to carry the wait for the next one. An existing
// entry is used again, with its count unchanged, and a new one is added only when the type has
// none.
void WaitForNext(Chests::ChestType type, std::uint32_t when) {
  if (const ShopChestsManager::ChestRef chest = Inventory::Instance().FindChest(type)) {
    chest->Unlock(when);
    DurationManager::Instance().Add(chest);
    return;
  }
  JSON_InventoryChest chest;
  chest.cT = static_cast<std::uint32_t>(type);
  chest.cnt = 1;
  chest.opTime = when;
  Inventory::Instance().AddChest(chest);
}

// Tells of the most valuable currency among the drops.
void ShowRewardPopup(const ChestResult& drops) {
  using enum ChestResult::DropType;
  using enum ShopCost::Currency;
  // The order of this list decides, and the first currency found ends the loop: drops of 100 VCUR
  // and 5 RCUR show only the 5 RCUR. Without any of the three no popup appears.
  for (const auto& [kind, currency] : {std::pair(RCUR, RCur), std::pair(VCUR, VCur), std::pair(PCUR, PVPCur)}) {
    const auto drop = std::ranges::find(drops.Items, kind, &ChestResult::Item::DType);
    if (drop == drops.Items.end()) {
      continue;
    }
    return GameUI::Popups::RewardPopup::ShowInMenu(drop->Value, currency);
  }
}

// Encoded, so that an ampersand in the name can't begin another parameter. The leading one is what
// Ask expects.
std::string After(const std::string& adsType) {
  return "&ads=" + engine::PercentEncode(adsType);
}

}  // namespace

bool ShopChestsManager::OpenFree(const std::string& endpoint, ChestType type, const std::string& more,
                                 const ChestOpeningResult& event, bool isRewardShown) {
  // Stops both a second request before the first is answered and a request during the wait. Chests
  // are found by type, so offers of the same type block each other.
  if (const ChestRef chest = Inventory::Instance().FindChest(type);
      IsFreeOneAsked(type) || (chest != nullptr && chest->IsUnlockingInProgress())) {
    return false;
  }
  // The event is held by reference and used when the answer comes, so it must outlive the request;
  // a local one would not do.
  const auto end = [this, type, &event, isRewardShown](const JSON_ChestVideoOpeningResult& answer) {
    // Done for any result, so that a refusal or a failure leaves the type free to be asked again.
    // After a success the new wait takes over as the barrier.
    _askedFree.erase(type);
    Drops drops;
    if (answer.result) {
      drops = Take(type, answer);
      WaitForNext(type, answer.opTime);
      if (isRewardShown) {
        ShowRewardPopup(*drops);
        // The popup has told of the drops, so they leave the unseen list that Take has just put
        // them in. Without the popup they stay there.
        NoteSeen(drops);
      }
    }
    event(type, drops, answer.result);
  };
  // Marked before asking, so that the handler always finds the mark that it removes.
  _askedFree.insert(type);
  return Ask<JSON_ChestVideoOpeningResult>(endpoint, type, end, more);
}

bool ShopChestsManager::OpenFreeGoldChest(const std::string& adsType) {
  return OpenFree(WebUrls::CHEST_VIDEO_OPEN_URL(), FREE_GOLD, After(adsType), OnFreeGoldChestOpenedEvent, true);
}
bool ShopChestsManager::OpenFreePvpCurChest(const std::string& adsType) {
  return OpenFree(WebUrls::ADS_FREE_PVPCUR(), CHEST_TYPE_ADS_T10, After(adsType), OnFreePvpCurChestOpenedEvent, true);
}
// No popup is shown here, so the drops stay unseen until someone passes them to NoteSeen.
bool ShopChestsManager::OpenVideoChest(ChestType type, const std::string& adsType) {
  return OpenFree(WebUrls::CHEST_VIDEO_OPEN_URL(), type, After(adsType), OnVideoChestOpenedEvent, false);
}
// Shares the wait of the free gold.
bool ShopChestsManager::OpenIapPromo(const std::string& adsType) {
  return OpenFree(WebUrls::IAP_PROMO_OPEN_URL(), FREE_GOLD, After(adsType), OnIapPromoOpenedEvent, true);
}

bool ShopChestsManager::OpenSubscriptionChest(ChestType type) {
  if (!IsSubscriptionChest(type)) {
    Log::Error(
        Format("ERROR! [ShopChestsManager.OpenSubscriptionChest] '{0}' is not a subscription chest format!", type));
    return false;
  }
  return OpenFree(WebUrls::OPEN_SUBSCRIPTION_CHEST(), type, {}, OnSubscriptionChestOpenedEvent, false);
}

// Relies on the subscription types having neighbouring values, 15 to 18. A new one outside that
// range would be turned away by OpenSubscriptionChest.
bool ShopChestsManager::IsSubscriptionChest(ChestType type) {
  return type >= SUBSCRIBE_CREDIT && type <= SUBSCRIBE_LUCKY;
}
