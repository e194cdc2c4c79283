#include "economy/ShopChestsManager.h"

#include <algorithm>

#include "boot/Ajax.h"
#include "boot/WebUrls.h"
#include "data/json/JSONHelper.h"
#include "economy/Purchase.h"
#include "engine/core/Log.h"
#include "engine/text/Encoding.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "platform/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/progression/RewardPopup.h"

// What the player asks for. What the chests give him is in ShopChestsManagerDrops.cpp.

using namespace GameLogic::JSON;
using Chests::ChestResult;
using engine::Log;
using enum Chests::ChestType;

// ---- asking the server

namespace {

void Report(const char* handler, const std::string& reason, Chests::ChestType type, const AjaxRequest& request) {
  ExceptionAnalytic::Instance().AddException(
      "[ShopChestsManager.{0}(...)] UserID={1}, ChestType={2}, result={3}, request.Url={4}", handler,
      LocalUser::UserID(), type, reason, WebUrls::WithoutSession(request.Url()));
}

std::string WithType(const std::string& url, Chests::ChestType type) {
  return Format("{0}&cT={1}", url, static_cast<int>(type));
}

}  // namespace

template <class Answer>
bool ShopChestsManager::Ask(const std::string& url, ChestType type, std::function<void(const Answer&)> onAnswer) {
  const AjaxRequestPtr request = Ajax::GetRequest(url);
  request->OnComplete.Add(this, "answer", [onAnswer](const std::string& text, AjaxRequest& answered) {
    const auto answer = JSONHelper::ReadAnswer<Answer>(text);
    onAnswer(answer);
    if (!answer.result) {
      PlayerReload::AfterRefusal(answered);
    }
  });
  request->OnError.Add(this, "error", [type](const std::string& reason, AjaxRequest& failed) {
    Report("ProcessErrorResponse", reason, type, failed);
  });
  request->OnFail.Add(this, "fail", [type, onAnswer](const std::string& reason, AjaxRequest& failed) {
    Report("ProcessAjaxFailedError", reason, type, failed);
    onAnswer({});
    PlayerReload::AfterRefusal(failed);
  });
  return Ajax::Request(request) == request;
}

ShopChestsManager::Drops ShopChestsManager::Take(ChestType type, const JSON_ChestResult& answer) {
  ConnectionManager::GMNetworkManager().OpenChest(answer.gmreq);
  const Drops drops = std::make_shared<ChestResult>(answer.items);
  AddItemsFromResult(type, drops);
  return drops;
}

// ---- chests that the player has

bool ShopChestsManager::OpenChest(const ChestRef& chest, OpenedHandler onOpened) {
  return chest->Count() > 0 &&
         Ask<JSON_ChestResult>(WithType(WebUrls::CHEST_OPEN_URL(), chest->Type()), chest->Type(),
                               [this, chest, onOpened = std::move(onOpened)](const JSON_ChestResult& answer) {
                                 Drops drops;
                                 if (answer.result) {
                                   chest->OnOpened();
                                   drops = Take(chest->Type(), answer);
                                 }
                                 OnChestOpenedEvent(chest, drops, answer.result);
                                 if (onOpened) {
                                   onOpened(chest, drops, answer.result);
                                 }
                               });
}

void ShopChestsManager::UnlockChest(const ChestRef& chest) {
  Ask<JSON_ChestUnlockResult>(WithType(WebUrls::CHEST_UNLOCK_URL(), chest->Type()), chest->Type(),
                              [this, chest](const JSON_ChestUnlockResult& answer) {
                                if (answer.result) {
                                  chest->Unlock(answer.opTime);
                                  DurationManager::Instance().Add(chest);
                                }
                                OnChestUnlockedEvent(chest, answer.result);
                              });
}

bool ShopChestsManager::ForceUnlockChest(const ChestRef& chest) {
  return Purchase::CanPay(ShopCost(0, static_cast<std::uint32_t>(chest->ForceUnlockPrice()))) &&
         Ask<JSON_ChestForceUnlockResult>(WithType(WebUrls::CHEST_FORCE_UNLOCK(), chest->Type()), chest->Type(),
                                          [this, chest](const JSON_ChestForceUnlockResult& answer) {
                                            if (answer.result) {
                                              LocalUser::SubShopCost(0, answer.c);
                                              DurationManager::Instance().Remove(chest);
                                              chest->ForceUnlock();
                                            }
                                            OnChestForceUnlockedEvent(chest, answer.c, answer.result);
                                          });
}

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
  Purchase::Confirm(chest->NameTerm(), chest->Cost(), [this, chest] {
    Ask<JSON_ChestBoughtResult>(WithType(WebUrls::CHEST_BUY(), chest->Type()), chest->Type(),
                                [this, chest](const JSON_ChestBoughtResult& answer) {
                                  Drops drops;
                                  if (answer.result) {
                                    const ShopCost& cost = chest->Cost();
                                    LocalUser::SubShopCost(cost.SelectedVCost(), cost.SelectedRCost(),
                                                           cost.SelectedPVPCost());
                                    drops = Take(chest->Type(), answer);
                                    Vexil::Analytic::Analytic::BuyChest(static_cast<int>(chest->Type()), chest->ID());
                                  }
                                  OnChestBoughtEvent(chest, drops, answer.result);
                                });
  });
}

// ---- chests for nothing

namespace {

ShopChestsManager::ChestRef FindOwned(Chests::ChestType type) {
  const auto& chests = Inventory::Instance().Chests();
  const auto found = std::ranges::find(chests, type, &InventoryChest::Type);
  return found == chests.end() ? nullptr : *found;
}

void WaitForNext(Chests::ChestType type, std::uint32_t when) {
  if (const ShopChestsManager::ChestRef chest = FindOwned(type)) {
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
  for (const auto& [kind, currency] : {std::pair(RCUR, RCur), std::pair(VCUR, VCur), std::pair(PCUR, PVPCur)}) {
    const auto drop = std::ranges::find(drops.Items, kind, &ChestResult::Item::DType);
    if (drop == drops.Items.end()) {
      continue;
    }
    const auto popups = GameUI::PopupManager::Instance();
    if (const auto popup =
            popups ? popups->ShowPopup<GameUI::Popups::RewardPopup>(GameUI::PopupType::RewardPopup) : nullptr) {
      popup->Fill(drop->Value, currency);
    }
    return;
  }
}

std::string WithAdvert(const std::string& url, const std::string& adsType) {
  return Format("{0}&ads={1}", url, engine::PercentEncode(adsType));
}

}  // namespace

bool ShopChestsManager::OpenFree(const std::string& url, ChestType type, const ChestOpeningResult& event,
                                 bool isRewardShown) {
  const ChestRef chest = FindOwned(type);
  return (chest == nullptr || !chest->IsUnlockingInProgress()) &&
         Ask<JSON_ChestVideoOpeningResult>(
             url, type, [this, type, &event, isRewardShown](const JSON_ChestVideoOpeningResult& answer) {
               Drops drops;
               if (answer.result) {
                 drops = Take(type, answer);
                 WaitForNext(type, answer.opTime);
                 if (isRewardShown) {
                   ShowRewardPopup(*drops);
                 }
               }
               event(type, drops, answer.result);
             });
}

bool ShopChestsManager::OpenFreeGoldChest(const std::string& adsType) {
  return OpenFree(WithAdvert(WithType(WebUrls::CHEST_VIDEO_OPEN_URL(), FREE_GOLD), adsType), FREE_GOLD,
                  OnFreeGoldChestOpenedEvent, true);
}
bool ShopChestsManager::OpenFreePvpCurChest(const std::string& adsType) {
  return OpenFree(WithAdvert(WithType(WebUrls::ADS_FREE_PVPCUR(), CHEST_TYPE_ADS_T10), adsType), CHEST_TYPE_ADS_T10,
                  OnFreePvpCurChestOpenedEvent, true);
}
bool ShopChestsManager::OpenVideoChest(ChestType type, const std::string& adsType) {
  return OpenFree(WithAdvert(WithType(WebUrls::CHEST_VIDEO_OPEN_URL(), type), adsType), type, OnVideoChestOpenedEvent,
                  false);
}
// Shares the wait of the free gold.
bool ShopChestsManager::OpenIapPromo(const std::string& adsType) {
  return OpenFree(WithAdvert(WithType(WebUrls::IAP_PROMO_OPEN_URL(), FREE_GOLD), adsType), FREE_GOLD,
                  OnIapPromoOpenedEvent, true);
}

bool ShopChestsManager::OpenSubscriptionChest(ChestType type) {
  if (!IsSubscriptionChest(type)) {
    Log::Error(
        Format("ERROR! [ShopChestsManager.OpenSubscriptionChest] '{0}' is not a subscription chest format!", type));
    return false;
  }
  return OpenFree(WithType(WebUrls::OPEN_SUBSCRIPTION_CHEST(), type), type, OnSubscriptionChestOpenedEvent, false);
}

bool ShopChestsManager::IsSubscriptionChest(ChestType type) {
  return type >= SUBSCRIBE_CREDIT && type <= SUBSCRIBE_LUCKY;
}
