/*
 * Declares the lobby panel for free chests and advert offers. Each offer has a fill method that
 * redraws it, a click handler, a static callback for the end of its advert and a handler for the
 * chests manager's answer; the black market mark has only its fill. The flags at the end carry
 * state between frames and between a request and its answer.
 */
#pragma once

#include <string>

#include "economy/ShopChestsManager.h"
#include "engine/core/Component.h"
#include "platform/ads/ADSManager.h"

namespace engine {
class Widget;
}

namespace GameUI {

class ChestTimerPanel;

// What the lobby offers for nothing, or for watching an advert.
class LobbyWindowChestsPanel : public engine::Component {
 public:
  void Fill();

  void OnOpenSupplyChestBtnClicked();
  void OnOpenFreeGoldChestBtnClicked();
  void OnOpenIapPromoBtnClicked();
  void OnFreeGoldTimerFinished();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAfterFrame() override;

 private:
  using ChestType = Chests::ChestType;
  using Drops = ShopChestsManager::Drops;
  using ShowResult = Vexil::ADS::ShowResult;
  static constexpr float cCheckAds = 2;  // seconds

  void Listen(bool on);
  void ShowAdvert(Vexil::ADS::ADSType type, ADSManager::OnShow onShown, const char* logLine);

  void FillSupply();
  void OnSupplyTimerFinished();
  // The advert callbacks are static so that they work without a living panel.
  static void OnSupplyAdsHasBeenShown(ShowResult showResult, const std::string& srcType);
  void ChestsManager_OnVideoChestOpenedEvent(ChestType ct, const Drops& chestResult, bool success);

  void FillFreeGold();
  // Takes both facts as arguments, so the timer's end can state the first without consulting the
  // chest.
  void SetFreeGoldState(bool isUnlockingInProgress, bool haveAds);
  static void OnFreeGoldAdsHasBeenShown(ShowResult showResult, const std::string& srcType);
  void ChestsManager_OnFreeGoldChestOpenedEvent(ChestType ct, const Drops& chestResult, bool success);

  void FillFreeChest();

  void FillIapPromo();
  void SetIapPromoState(bool haveAds);
  static void OnIapPromoAdsHasBeenShown(ShowResult showResult, const std::string& srcType);
  void ChestsManager_OnIapPromoEvent(ChestType ct, const Drops& chestResult, bool success);

  // FillSupply leaves exactly one of these two markers and the timer panel visible.
  engine::Ref<engine::Object> _takeMarkerGO;
  engine::Ref<engine::Object> _takeWithAdsMarkerGO;
  engine::Ref<ChestTimerPanel> _supplyTimerPanel;
  engine::Ref<engine::Widget> _mainFreeGoldPanelWidget;
  engine::Ref<engine::Object> _iapPromoGO;
  engine::Ref<engine::Object> _blackMarketFree;

  // Stays NONE until the first FillSupply, which OnEnabled triggers through Fill.
  ChestType _currentChestType = ChestType::NONE;  // that the supply button opens
  // True from an accepted supply request until its answer or until the panel is disabled.
  bool _isWaiting = false;
  // Either ends the search for an advert for good.
  bool _endAds = false;
  // Set by the polling itself, whereas _endAds comes from FillFreeChest.
  bool _haveAds = false;
  float _delta = 0;

  COMPONENT(LobbyWindowChestsPanel, engine::Component)
  FIELDS(_takeMarkerGO, _takeWithAdsMarkerGO, _supplyTimerPanel, _mainFreeGoldPanelWidget, _iapPromoGO,
         _blackMarketFree)
  METHODS(OnOpenSupplyChestBtnClicked, OnOpenFreeGoldChestBtnClicked, OnOpenIapPromoBtnClicked, OnFreeGoldTimerFinished)
};

}  // namespace GameUI
