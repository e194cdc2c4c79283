#pragma once

#include <memory>

#include "battle/hud/BaseHUDObject.h"
#include "battle/weapons/WeaponState.h"
#include "data/OptionsManager.h"

class ShotController;

namespace GameUI::Battle::HUD {

class HUDKnifeBtn;
class HUDKnifePanelItemBase;
class HUDMainWeaponPanelItemView;
class HUDReloadBtn;

// The weapon in the player's hands, and the buttons that change, reload, inspect and aim it.
class HUDWeaponPanel : public BaseHUDObject {
 public:
  // So large a reserve stands for one without end.
  static constexpr int MAX_RESERVED_AMMO_TO_HIDE_AMMO_LABELS = 31767;

  void Init(BattleManager& battleMngr);
  void Fill();
  void ResetView();
  // Offers the knife while this one is close; may be none.
  void OnHaveAnyCloseTarget(const engine::Ref<ThirdLookBattlePlayer>& closeTarget);
  // One may leave the knife's reach while another stays in it.
  void UpdateCloseTarget() { OnHaveAnyCloseTarget(FindCloseTarget()); }
  void UpdateButtonsWithPulseAnimationsValues();
  // Of the button that changes the weapon.
  const engine::Ref<engine::Widget>& MainWidget() const;

  void SetKnifeAttackBtnStates(bool btnGOActive, bool btnCompActive);
  void SetReloadBtnStates(bool btnGOActive, bool btnCompState);
  void SetZoomBtnGOState(bool active);

  // Slots count from 1. False when he has no such weapon, or his hands aren't free.
  bool ChangeWeapon(int slotNumber);
  void OnChangeWeaponBtnClicked();
  void OnChooseKnifeBtnClicked();
  void OnKnifeAttackBtnClicked();
  void OnReloadBtnClicked();
  void OnInspectButtonClicked();
  void OnAimButtonPressed();
  void OnAimButtonReleased();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using WeaponPtr = std::shared_ptr<BattleWeapon>;

  WeaponPtr CurrentWeapon() const;
  ShotController& Shots() const;
  engine::Ref<ThirdLookBattlePlayer> FindCloseTarget() const;
  bool ChangeToPrevWeapon();

  void OnAmmoChanged(const WeaponPtr& wpn);
  void OnReloadingStarted(const WeaponPtr& wpn);
  void OnReloadingFinished(const WeaponPtr& wpn);
  void OnSwitchingStarted(const WeaponPtr& wpn, int finishTime);
  void OnSwitchingFinished(const WeaponPtr& wpn);

  void RefillAmmoLabels(const BattleWeapon& wpn);
  void ReloadOrInspectModeUpdate(const WeaponPtr& wpn);
  void UpdateAmmoWarningAnimationState(const BattleWeapon& wpn);
  void UpdateWeaponItemsSelectionStates();

  // ---- zooming while the button is held
  void OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument& oldValue);
  void RestartHoldZoomingUpdater();
  engine::Routine HoldZoomingUpdater();
  void SampleHoldZooming();
  void TryToSyncZoomValueWithAimBtnPressedFlag();

  engine::Ref<engine::Object> _zoomBtnObj;
  engine::Ref<HUDReloadBtn> _reloadBtn;
  engine::Ref<HUDMainWeaponPanelItemView> _mainWpnView;
  engine::Ref<HUDKnifePanelItemBase> _chooseKnifeBtn;
  engine::Ref<HUDKnifeBtn> _knifeAttackBtn;
  engine::Ref<engine::Object> _inspectButton;

  engine::Ref<BattleManager> _battleMngr;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  WeaponPtr _prevMainWpn;  // the gun in his hands, or that which shows while the knife is out
  bool _isInspection = true;
  bool _isAimBtnPressed = false;
  bool _isBusy = false;
  WeaponState _wpnCurrMode = WeaponState::None;
  engine::RoutineHandle _holdZoomingUpdater;

  COMPONENT(HUDWeaponPanel, BaseHUDObject)
  FIELDS(_zoomBtnObj, _reloadBtn, _mainWpnView, _chooseKnifeBtn, _knifeAttackBtn, _inspectButton)
  METHODS(OnChangeWeaponBtnClicked, OnChooseKnifeBtnClicked, OnKnifeAttackBtnClicked, OnReloadBtnClicked,
          OnInspectButtonClicked, OnAimButtonPressed, OnAimButtonReleased)
};

}  // namespace GameUI::Battle::HUD
