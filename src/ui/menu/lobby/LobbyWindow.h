/*
 * Declares the lobby window as a component whose public click handlers are named in METHODS and
 * whose object references are named in FIELDS. Two nested views keep the premium-time button and
 * the season-pass button together with the objects they drive. The offers run as a routine: the
 * window holds the packs still to be shown, the handle of that routine and a static flag that
 * belongs to no single window. The premium timer is driven from the physics step, while kit,
 * level, season points and unlocked sections each have a handler of their own.
 */
#pragma once

#include <memory>
#include <vector>

#include "ui/framework/windows/WindowBase.h"

// Forward declarations are enough for the references, shared pointers and parameters below, so
// including this header doesn't pull in the badge, bank, banner and panel headers. Code that uses
// the members of these types must include their headers itself.
class SmallNotificationView;
namespace Bank {
class BankSetPack;
}
namespace Banners {
class BannersManager;
}
namespace engine {
class AlphaTween;
class Button;
}  // namespace engine

namespace GameUI {

class KillstreakUpgradePanel;
class PopupInfo;
class UpgradeRecomendationPanel;
namespace AccessLimition {
class ButtonWithLimitedAccess;
}

// The player's home: the way into a battle and to every other window, and what waits for him there.
class LobbyWindow : public WindowBase {
 public:
  // The offers of the day come once.
  inline static bool LobbyWndShowed = false;
  // From before the first one to after the last, or until he leaves.
  bool IsOffering() const { return _offers.IsRunning(); }

  void OnBattleBtnClicked();
  void OnOpenBattleModesWindow();
  // The administrators' window.
  void OnBattleModesBtnClicked();
  void OnEquipmentBtnClicked();
  // The achievements.
  void OnContactsBtnClicked();
  void OnSettingsBtnClicked();
  void OnRatingBtnClicked();
  void OnClanListBtnClicked();
  void OnFriendsWindowClicked();
  void OnBlackMarketBtnClicked();
  void OnVIPBtnClicked();
  void OnGiftsBtnClicked();
  void OnSubscriptionBtnClicked();
  void OnSeasonsPassesBtnClicked();
  void OnSquadBtnClicked();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  // The countdown is refreshed on every physics step, so UpdateVipTimer should stay cheap.
  void OnPhysicsStep() override { UpdateVipTimer(); }

 private:
  using PackRef = std::shared_ptr<Bank::BankSetPack>;
  using Badge = engine::Ref<SmallNotificationView>;
  using Gate = engine::Ref<AccessLimition::ButtonWithLimitedAccess>;

  // The button of the premium time.
  struct VIPView {
    // The setters can be const because they change the objects referred to, not the references
    // held here.
    void SetMainActiveState(bool active) const;
    void SetVipActiveState(bool active) const;
    // Only time strictly above zero counts as active: 0.5 seconds left gives the active state,
    // while 0 or a negative rest gives the inactive one.
    void UpdateTimer(float leftTimeInSec) const { SetVipActiveState(leftTimeInSec > 0); }

    engine::Ref<engine::Object> _mainGO;
    engine::Ref<engine::Object> _activeStateGO;
    engine::Ref<engine::Object> _inactiveStateGO;
    FIELDS(_mainGO, _activeStateGO, _inactiveStateGO)
  };

  struct SeasonsPassesBtnView {
    void Fill() const;
    void SetPassState(bool isLegendary) const;
    void SetVisibility(bool visible) const;

    engine::Ref<engine::Object> _mainGO;
    engine::Ref<engine::SpriteWidget> _backgroundSprite;
    engine::Ref<engine::Label> _seasonCurrentStepLabel;
    engine::Ref<engine::AlphaTween> _notificationTween;  // runs while rewards wait
    // Starts at 3 and is named in FIELDS along with the references, unlike the window's own
    // running state.
    int _levelToSeaonPass = 3;
    FIELDS(_mainGO, _backgroundSprite, _seasonCurrentStepLabel, _notificationTween, _levelToSeaonPass)
  };

  // One flag covers both directions: true to subscribe, false to unsubscribe.
  void Listen(bool on);
  void Fill();
  void OnKitChanged();
  void OnLevelChanged();
  // Season points touch nothing but the season-pass button, so only that view is filled again.
  void OnSeasonPointsChanged() { _seasonPassBtnView.Fill(); }
  void OnRatingsUnlocked();
  void OnClansUnlocked();

  // ---- badges
  void UpdateNotifications();
  void UpdateClansNotifications();
  void UpdateFriendsNotifications();
  void UpdateEquipmentNewItemsNotifications();
  void UpdateUpgradeItemsNotifications();

  // ---- buttons and panels
  void UpdateLimitedAccessButtonsStates();
  void UpdateBattleModesBtnState();
  void UpdateVIPMainActiveState();
  void UpdateVipTimer();
  void PrepareRightPanelView();
  void FillUpgradeRecommandationPanel();
  void FillKillstreakUpgradePanel();
  void ShowMainWeapon();

  // ---- the offers of the day
  void CollectShowOnLobbyBankSet();
  void StartOffers();
  // Being a routine, it can spread the offers over many frames; its progress is visible outside
  // only through IsOffering.
  engine::Routine ProcessOnlyTodayBankSetPopups();
  void OnPopupClosed(PopupInfo& popup);

  Badge _equipmentNotifications;
  Badge _upgradeEquipmentNotifications;
  Badge _questsNotifications;
  Badge _ratingNotifications;
  Badge _clansNotifications;
  Badge _profileNotifications;
  Badge _friendsNotifications;
  Gate _ratingsBtn;
  Gate _clansBtn;
  Gate _blackMarketBtn;
  Gate _friendsBtn;
  Gate _squadBtn;
  // The squad entry is held both as a gate and as a plain engine button, so a change to one
  // reference doesn't carry over to the other.
  engine::Ref<engine::Button> _squadUiBtn;
  engine::Ref<engine::SpriteWidget> _equipmentBtnWpnSprite;
  engine::Ref<engine::Object> _battleModesBtnGO;
  engine::Ref<engine::Object> _saveProgressBtnGO;
  engine::Ref<engine::Object> _salePanelGO;
  engine::Ref<Banners::BannersManager> _bannersManager;
  engine::Ref<UpgradeRecomendationPanel> _upgRecomPanel;
  engine::Ref<KillstreakUpgradePanel> _killstrakUpgradePanel;
  VIPView _vipView;
  SeasonsPassesBtnView _seasonPassBtnView;

  // Shared ownership keeps a queued pack alive until it is taken off the list. Like the handle
  // below, the list is left out of FIELDS, as it is filled at run time.
  std::vector<PackRef> _showOnLobbyPacks;  // still to offer, from the last to the first
  // IsOffering reads this handle directly, so there is no second flag to keep in step with the
  // routine.
  engine::RoutineHandle _offers;

  COMPONENT(LobbyWindow, WindowBase)
  FIELDS(_equipmentNotifications, _upgradeEquipmentNotifications, _questsNotifications, _ratingNotifications,
         _clansNotifications, _profileNotifications, _friendsNotifications, _ratingsBtn, _clansBtn, _blackMarketBtn,
         _friendsBtn, _squadBtn, _squadUiBtn, _equipmentBtnWpnSprite, _battleModesBtnGO, _saveProgressBtnGO,
         _salePanelGO, _bannersManager, _upgRecomPanel, _killstrakUpgradePanel, _vipView, _seasonPassBtnView)
  METHODS(OnBattleBtnClicked, OnOpenBattleModesWindow, OnBattleModesBtnClicked, OnEquipmentBtnClicked,
          OnContactsBtnClicked, OnSettingsBtnClicked, OnRatingBtnClicked, OnClanListBtnClicked, OnFriendsWindowClicked,
          OnBlackMarketBtnClicked, OnVIPBtnClicked, OnGiftsBtnClicked, OnSubscriptionBtnClicked,
          OnSeasonsPassesBtnClicked, OnSquadBtnClicked)
};

}  // namespace GameUI
