/*
 * Decides which free chests and advert offers the lobby shows, from the chests in the inventory,
 * the adverts at hand and the requests still unanswered. A click on an advert offer goes through
 * ShowAdvert; when the advert was watched to the end, a static callback asks the chests manager
 * for the chest, and the manager's event then redraws the offers. The supply chest can also be
 * asked for directly, behind a waiting popup. Events are heard only between OnEnabled and
 * OnDisabled, and OnAfterFrame looks for adverts that load late.
 */
#include "ui/menu/lobby/LobbyWindowChestsPanel.h"

#include <algorithm>

#include "economy/ShopManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Widget.h"
#include "foundation/Listening.h"
#include "platform/analytics/Analytic.h"
#include "profile/DurationManager.h"
#include "profile/Inventory.h"
#include "ui/framework/Redrawing.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/shop/chests/ChestOpeningWindow.h"
#include "ui/shop/prices/PriceViews.h"

namespace GameUI {

REGISTER(LobbyWindowChestsPanel)

using engine::Log;
using Vexil::ADS::ADSType;
using Vexil::Analytic::Analytic;

namespace {

// Five minutes, handed to the waiting popup next to its condition as the upper limit.
constexpr float LONGEST_WAIT_SEC = 300;

ShopChestsManager& ChestsManager() {
  return ShopManager::Instance().ChestsManager();
}

bool IsUnlocking(const std::shared_ptr<InventoryChest>& chest) {
  // A chest missing from the inventory counts as not unlocking, so results of FindChest can be
  // passed in unchecked.
  return chest != nullptr && chest->IsUnlockingInProgress();
}

// Else an advert for it would be watched for nothing.
bool IsDue(Chests::ChestType type) {
  // The two tests cover different times: the request flag holds from asking until the answer, the
  // chest's own countdown after that.
  return !IsUnlocking(Inventory::Instance().FindChest(type)) && !ChestsManager().IsFreeOneAsked(type);
}

}  // namespace

void LobbyWindowChestsPanel::OnEnabled() {
  engine::Component::OnEnabled();
  // Subscribing comes before filling, so the fill picks up whatever changed while the panel was
  // disabled and later changes arrive as events.
  Listen(true);
  Fill();
}

void LobbyWindowChestsPanel::OnDisabled() {
  engine::Component::OnDisabled();
  Listen(false);
  // The waiting popup's condition reads this flag, so clearing it also lets the popup go.
  _isWaiting = false;  // it wouldn't hear the answer
}

void LobbyWindowChestsPanel::Listen(bool on) {
  ShopChestsManager& chests = ChestsManager();
  SetListening(on, chests.OnVideoChestOpenedEvent, this,
               &LobbyWindowChestsPanel::ChestsManager_OnVideoChestOpenedEvent);
  SetListening(on, chests.OnFreeGoldChestOpenedEvent, this,
               &LobbyWindowChestsPanel::ChestsManager_OnFreeGoldChestOpenedEvent);
  SetListening(on, chests.OnIapPromoOpenedEvent, this, &LobbyWindowChestsPanel::ChestsManager_OnIapPromoEvent);
  SetListening(on, Inventory::OnLoad, this, &LobbyWindowChestsPanel::Fill);  // after a lost answer
  // A wait also ends while no clock shows it.
  if (on || DurationManager::HasInstance()) {
    // When switching off, the manager may already be gone at shutdown, hence the test above;
    // switching on goes through Instance() regardless.
    SetRedrawing(on, this, &LobbyWindowChestsPanel::Fill, DurationManager::Instance().OnEnd);
  }
}

// Besides the views this also sets _currentChestType, which the supply click relies on, and
// possibly _endAds, which stops the polling.
void LobbyWindowChestsPanel::Fill() {
  FillFreeGold();
  FillSupply();
  FillFreeChest();
  FillIapPromo();
}

void LobbyWindowChestsPanel::OnAfterFrame() {
  if (_endAds || _haveAds) {
    return;
  }
  _delta += engine::Time::Frame();
  // Frame times add up until two seconds are reached, and the excess is dropped: frames of 0.75 s
  // give 0.75, 1.5, 2.25, so the third one polls and counting restarts from 0, not 0.25.
  if (_delta >= cCheckAds) {
    _delta = 0;
    // Only free gold is polled for, but a hit redraws all the offers.
    if (ADSManager::HaveAds(ADSType::FreeGold)) {
      Fill();
      _haveAds = true;
    }
  }
}

void LobbyWindowChestsPanel::ShowAdvert(ADSType type, ADSManager::OnShow onShown, const char* logLine) {
  // The advert can outlast the panel, so the callback holds a reference it can test instead of a
  // bare this. onShown is static and runs either way, so the chest is still asked for when the
  // panel is gone.
  const auto onEnd = [panel = engine::Ref(this), onShown](ShowResult result, const std::string& srcType) {
    // This must run before the redraw: it sends the request that Fill then sees as pending.
    onShown(result, srcType);
    if (panel) {
      panel->Fill();  // what he asks for isn't offered until the answer
    }
  };
  if (ADSManager::Show(type, onEnd)) {
    Log::Error(logLine);
  } else {
    Fill();  // the offer may have run out
  }
}

// ---- supplies

void LobbyWindowChestsPanel::FillSupply() {
  const std::shared_ptr<InventoryChest> chest = Inventory::Instance().FindChest(ChestType::SUPPLY);
  const bool isLocked = IsUnlocking(chest);
  const bool isForAdvert = isLocked && ADSManager::HaveAds(ADSType::VideoSupplyChest) && IsDue(ChestType::SUPPLY_VIDEO);
  // Must agree with the marker shown, because the click handler branches on it alone.
  _currentChestType = isForAdvert ? ChestType::SUPPLY_VIDEO : ChestType::SUPPLY;
  _takeMarkerGO->SetActive(!isLocked);
  _takeWithAdsMarkerGO->SetActive(isForAdvert);
  _supplyTimerPanel->Owner().SetActive(isLocked && !isForAdvert);
  // The timer is set up for any locked chest, even while the advert marker hides its panel.
  if (isLocked) {
    _supplyTimerPanel->InitCallbacks([this] { OnSupplyTimerFinished(); });
    _supplyTimerPanel->Init(chest);
    _supplyTimerPanel->UpdateTimer();
  }
}

void LobbyWindowChestsPanel::OnSupplyTimerFinished() {
  _supplyTimerPanel->Owner().SetActive(false);
  _takeMarkerGO->SetActive(true);
}

void LobbyWindowChestsPanel::OnOpenSupplyChestBtnClicked() {
  Analytic::ClickMap("L", _currentChestType == ChestType::SUPPLY ? "OC.S" : "OC.V");
  if (_currentChestType == ChestType::SUPPLY_VIDEO) {
    ShowAdvert(ADSType::VideoSupplyChest, &OnSupplyAdsHasBeenShown, "[ADSManager] return true");
  } else if (ChestsManager().OpenVideoChest(_currentChestType, "")) {
    // Set before the popup opens, since the popup's condition reads it.
    _isWaiting = true;
    // The condition fails once the answer arrives, the panel is disabled or the panel no longer
    // exists.
    Popups::WaitingPopup::ShowPopupWhile([panel = engine::Ref(this)] { return panel && panel->_isWaiting; },
                                         LONGEST_WAIT_SEC);
  }
}

void LobbyWindowChestsPanel::OnSupplyAdsHasBeenShown(ShowResult showResult, const std::string& srcType) {
  Log::Error(Format("BlackMarket show ads result:{0} srcType:{1}", showResult, srcType));
  // An advert that was not finished asks for nothing, so the offer stays.
  if (showResult == ShowResult::Finished) {
    ChestsManager().OpenVideoChest(ChestType::SUPPLY_VIDEO, srcType);
  }
}

void LobbyWindowChestsPanel::ChestsManager_OnVideoChestOpenedEvent(ChestType ct, const Drops& chestResult,
                                                                   bool success) {
  // A failed answer ends the wait too; only a success opens the chest window.
  _isWaiting = false;
  if (success) {
    WindowsManager::Instance()
        ->Show(WindowType::ChestOpening)
        .Cast<ChestOpeningWindow>()
        ->Fill(ct, chestResult, false, true);
  }
  FillSupply();
}

// ---- free gold

void LobbyWindowChestsPanel::FillFreeGold() {
  const std::shared_ptr<InventoryChest> chest = Inventory::Instance().FindChest(ChestType::FREE_GOLD);
  // The last second already counts as over: with 2 seconds left the offer is hidden, with 1 left
  // it can appear. A missing chest counts as unlocked.
  SetFreeGoldState(chest != nullptr && chest->UnlockingTotalSecLeft() > 1, ADSManager::HaveAds(ADSType::FreeGold));
}

void LobbyWindowChestsPanel::OnFreeGoldTimerFinished() {
  // Passes false outright instead of asking the chest how much time it has left.
  SetFreeGoldState(false, ADSManager::HaveAds(ADSType::FreeGold));
}

void LobbyWindowChestsPanel::SetFreeGoldState(bool isUnlockingInProgress, bool haveAds) {
  if (isUnlockingInProgress) {
    Log::Error("[SetFreeGoldState] Free gold chest unlocking in progress!");
  }
  if (!haveAds) {
    Log::Info("[SetFreeGoldState] Have no ads for free gold!");
  }
  _mainFreeGoldPanelWidget->Owner().SetActive(haveAds && !isUnlockingInProgress &&
                                              !ChestsManager().IsFreeOneAsked(ChestType::FREE_GOLD));
}

void LobbyWindowChestsPanel::OnOpenFreeGoldChestBtnClicked() {
  Analytic::ClickMap("L", "OC.FG");
  ShowAdvert(ADSType::FreeGold, &OnFreeGoldAdsHasBeenShown, "[ADSManager] free gold return true");
}

void LobbyWindowChestsPanel::OnFreeGoldAdsHasBeenShown(ShowResult showResult, const std::string& srcType) {
  Log::Error(Format("OnFreeGoldAdsHasBeenShown show ads result:{0} srcType:{1}", showResult, srcType));
  if (showResult == ShowResult::Finished) {
    ChestsManager().OpenFreeGoldChest(srcType);
  }
}

void LobbyWindowChestsPanel::ChestsManager_OnFreeGoldChestOpenedEvent(ChestType, const Drops&, bool success) {
  if (success) {
    Log::Error(Format("Lobby OnFreeGoldChestOpenedEvent HaveAds(ADSType.FreeGold)={0}",
                      ADSManager::HaveAds(ADSType::FreeGold)));
  }
  // Both offers hang on the FREE_GOLD chest, so an answer for one redraws the other as well,
  // whether it succeeded or not.
  FillFreeGold();
  FillIapPromo();
}

// ---- the mark on the way to the chests

void LobbyWindowChestsPanel::FillFreeChest() {
  if (!_blackMarketFree) {
    return Log::Error("Black Market Free Go is null");
  }
  const std::shared_ptr<InventoryChest> chest = Inventory::Instance().FindChest(ChestType::VIDEO);
  const bool isReady = chest != nullptr && !IsUnlocking(chest) && ADSManager::HaveAds(ADSType::VideoChest);
  // A chest not yet in the inventory shows the mark even without an advert; a known one needs to
  // be unlocked and have an advert loaded.
  _blackMarketFree->SetActive(chest == nullptr || isReady);
  // Only the second case ends the polling, and the |= keeps a later fill from starting it again.
  _endAds |= isReady;
}

// ---- the advert for a purchase

void LobbyWindowChestsPanel::FillIapPromo() {
  SetIapPromoState(ADSManager::HaveAds(ADSType::IAPPromo));
}

void LobbyWindowChestsPanel::SetIapPromoState(bool haveAds) {
  if (!haveAds) {
    Log::Error("[SetIap_PromoState] Have no ads for IAP_PROMO!");
  }
  // Tests the free gold chest, not one of its own, so a countdown or pending request there hides
  // this offer too.
  _iapPromoGO->SetActive(haveAds && IsDue(ChestType::FREE_GOLD));
}

void LobbyWindowChestsPanel::OnOpenIapPromoBtnClicked() {
  Analytic::ClickMap("ads", "OC.iapP");
  ShowAdvert(ADSType::IAPPromo, &OnIapPromoAdsHasBeenShown, "[ADSManager] IAP_PROMO return true");
}

void LobbyWindowChestsPanel::OnIapPromoAdsHasBeenShown(ShowResult showResult, const std::string& srcType) {
  Log::Error(Format("OnIapPromoAdsHasBeenShown show ads result:{0} srcType:{1}", showResult, srcType));
  if (showResult == ShowResult::Finished) {
    ChestsManager().OpenIapPromo(srcType);
  }
}

void LobbyWindowChestsPanel::ChestsManager_OnIapPromoEvent(ChestType, const Drops&, bool success) {
  if (success) {
    Log::Error(
        Format("Lobby OnIapPromoOpenedEvent HaveAds(ADSType.IAPPromo)={0}", ADSManager::HaveAds(ADSType::IAPPromo)));
  }
  FillFreeGold();
  FillIapPromo();
}

}  // namespace GameUI
