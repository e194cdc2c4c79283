/*
 * Leads a purchase from the click to the new stock, and keeps the counts of used items that the
 * server reports. A click opens a popup, and its buy button sends the request to the shop and sets
 * the flag that blocks further ones. The request ends through FinishRequestIn: at once when the
 * shop refuses, shortly after the kits are refreshed, or after a time limit. The counts come from
 * battle events, so they stay up to date only between Subscribe and Unsubscribe.
 */
#include "battle/core/InGameConsumableItemsManager.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/units/boosters/BattleBooster.h"
#include "data/catalogue/Supplies.h"
#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/shop/BuyConsumableJexItemPopup.h"

namespace GameUI::Battle {

namespace {

using Self = InGameConsumableItemsManager;

constexpr float SECONDS_AFTER_REFRESH = 0.5f;
// A purchase of which nothing is heard for so long no longer blocks the next.
constexpr float SECONDS_TO_GIVE_UP = 15;

// A null item and one that was never used both give 0.
int CountOf(const std::map<int, int>& counts, const JexItem* item) {
  const auto found = item != nullptr ? counts.find(item->ItemID()) : counts.end();
  return found == counts.end() ? 0 : found->second;
}

}  // namespace

void InGameConsumableItemsManager::Subscribe() {
  // Makes a second call harmless: each handler is taken off before it is added again.
  Unsubscribe();
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->OnRefreshingUserKitsDoneEvent.Add(this, &Self::OnRefreshingUserKitsDone);
  }
  ShopManager::Instance().OnBuyGrenadeRequestDone.Add(this, &Self::OnShopAnswered<Grenade>);
  ShopManager::Instance().OnBuyBoosterRequestDone.Add(this, &Self::OnShopAnswered<Booster>);
  _battleMngr->OnPlayerUsedBooster.Add(this, &Self::OnPlayerUsedBooster);
  _battleMngr->OnThrowGrenadeResponse.Add(this, &Self::OnThrowGrenadeResponse);
}

void InGameConsumableItemsManager::Unsubscribe() {
  if (const auto connection = BattleServerConnectionController::Instance()) {
    connection->OnRefreshingUserKitsDoneEvent.Remove(this, &Self::OnRefreshingUserKitsDone);
  }
  // Asked first, because this may run when there is no shop any more.
  if (ShopManager::HasInstance()) {
    ShopManager::Instance().OnBuyGrenadeRequestDone.Remove(this, &Self::OnShopAnswered<Grenade>);
    ShopManager::Instance().OnBuyBoosterRequestDone.Remove(this, &Self::OnShopAnswered<Booster>);
  }
  _battleMngr->OnPlayerUsedBooster.Remove(this, &Self::OnPlayerUsedBooster);
  _battleMngr->OnThrowGrenadeResponse.Remove(this, &Self::OnThrowGrenadeResponse);
}

void InGameConsumableItemsManager::Clean() {
  Unsubscribe();
  // Frees the way for a new purchase without raising OnRequestDoneEvent here.
  _isRequestActive = false;
}

// ---- buying

void InGameConsumableItemsManager::BuyGrenadeBtnClicked(const std::shared_ptr<Grenade>& grenade) {
  Offer(grenade, &ShopManager::BuyGrenade);
}

void InGameConsumableItemsManager::BuyBoosterBtnClicked(const std::shared_ptr<Booster>& booster) {
  Offer(booster, &ShopManager::BuyBooster);
}

template <class Item, class Buy>
void InGameConsumableItemsManager::Offer(const std::shared_ptr<Item>& item, Buy buy) {
  // Nothing is offered while a purchase runs, nor for a missing or locked item.
  if (_isRequestActive || item == nullptr || item->IsLocked()) {
    return;
  }
  using Popups::BuyConsumableJexItemPopup;
  const auto popup =
      PopupManager::Instance()->ShowPopup<BuyConsumableJexItemPopup>(PopupType::BuyConsumableJexItemPopup);
  if (!popup) {
    return;
  }
  popup->Fill(*item);
  // Runs only when the popup closes, so the lambda holds its own share of the item until then.
  popup->OnPopupClosed.Add(this, "buy", [this, item, buy](const std::string& result, const std::any&) {
    // The flag is checked again, since another purchase may have started while the popup was open.
    // The order matters: the shop is called last, and only if it accepts does the request begin.
    if (result == BuyConsumableJexItemPopup::ON_BUY_BTN_CLICKED && !_isRequestActive &&
        (ShopManager::Instance().*buy)(item, DurationType::DAY)) {
      _isRequestActive = true;
      // The time limit starts with the request, so that a lost answer can't block buying for the
      // rest of the battle.
      FinishRequestIn(SECONDS_TO_GIVE_UP);
      OnRequestStartedEvent();
    }
  });
}

template <class Item>
void InGameConsumableItemsManager::OnShopAnswered(const std::shared_ptr<Item>&, bool isBought) {
  // A success doesn't end the request yet: the battle server must still refresh the kits. Only a
  // refusal ends it here.
  if (_isRequestActive && !isBought) {
    FinishRequestIn(0);
  }
}

void InGameConsumableItemsManager::OnRefreshingUserKitsDone() {
  // Replaces the running time limit. When the kits are refreshed 3 seconds after the purchase, the
  // request ends at 3.5 seconds instead of 15.
  FinishRequestIn(SECONDS_AFTER_REFRESH);
}

void InGameConsumableItemsManager::FinishRequestIn(float seconds) {
  if (!_globalRoutineHost) {
    engine::Log::Error("[InGameConsumableItemsManager] The battle has no routine host");
    return;
  }
  // At most one wait may be running; a leftover one would end a later purchase too early.
  _globalRoutineHost->StopRoutine(_waitRoutine);
  _waitRoutine = _globalRoutineHost->StartRoutine(FinishRequest(seconds));
}

engine::Routine InGameConsumableItemsManager::FinishRequest(float seconds) {
  co_await engine::Seconds(seconds);
  // Cleared before the event, so that a listener already sees IsRequestActive as false and can
  // start the next purchase.
  _isRequestActive = false;
  OnRequestDoneEvent();
}

// ---- counting

int InGameConsumableItemsManager::GetUsedGrenadesCount(const std::shared_ptr<Grenade>& grenade) const {
  return CountOf(_usedGrenadeCount, grenade.get());
}

int InGameConsumableItemsManager::GetBoostersUsedCount(const std::shared_ptr<Booster>& booster) const {
  return CountOf(_boosterUsedCounts, booster.get());
}

void InGameConsumableItemsManager::OnPlayerUsedBooster(const BattlePlayerRef& player,
                                                       const std::shared_ptr<BattleBooster>& booster,
                                                       std::optional<std::int16_t> usedCount) {
  // Remote players' boosters are passed over; they would otherwise overwrite the local player's
  // count.
  if (player->IsLocalPlayer() && usedCount) {
    _boosterUsedCounts[booster->ID()] = *usedCount;
  }
}

void InGameConsumableItemsManager::OnThrowGrenadeResponse(GrenadeSlotNumber, std::int16_t grenadeID,
                                                          std::int16_t usedCount) {
  // The server sends the total, so it is stored and not added; the same message twice changes
  // nothing.
  _usedGrenadeCount[grenadeID] = usedCount;
}

}  // namespace GameUI::Battle
