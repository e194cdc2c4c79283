/*
 * Keeps the weapon buttons, ammo labels and zoom in step with what the local player holds. Init
 * subscribes to the player's weapon events, and their handlers refresh the affected parts, while
 * Fill redoes the whole panel after Init and after a finished switch. _prevMainWpn remembers the
 * last gun, so that its ammo stays on show and the player can return to it from the knife.
 * _isInspection decides whether the inspect or the reload button shows, so it is updated before
 * the reload button is set. In hold mode a routine also samples the weapon's state to bring the
 * zoom back.
 */
#include "battle/hud/controls/HUDWeaponPanel.h"

#include <algorithm>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/hud/controls/HUDButtons.h"
#include "battle/hud/controls/HUDWeaponPanelItems.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "battle/weapons/aim/VisibilityInfo.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Utils.h"

namespace GameUI::Battle::HUD {

using engine::Ref;

REGISTER(HUDWeaponPanel)

namespace {

// As the shot controller counts them.
enum Slot { MAIN = 1, SIDEARM, KNIFE };

// Inclusive, and just under a third: 9 of 30 rounds is 0.3 and warns, 10 of 30 is 0.333 and
// doesn't.
constexpr float LOW_AMMO_SHARE = 0.33f;
constexpr float HOLD_ZOOM_INTERVAL = 0.3f;

// Turns the zero-based index into the button's slot number: index 0 is MAIN.
int SlotOf(const BattleWeapon& wpn) {
  return wpn.SlotIndex() + 1;
}

// No number for a weapon without a magazine.
float LoadedShare(const BattleWeapon& wpn) {
  // Comparisons with NAN are false, so such a weapon counts neither as full nor as low on ammo. It
  // also avoids dividing by zero.
  return wpn.MaxLoadedAmmo() == 0 ? NAN
                                  : static_cast<float>(wpn.LoadedAmmo()) / static_cast<float>(wpn.MaxLoadedAmmo());
}

bool IsInKnifeReach(const Ref<ThirdLookBattlePlayer>& player) {
  return player && !player->IsDead() && player->VisibilityInfo().IsClose;
}

bool ZoomsWhileHeld() {
  return OptionsManager::ZoomMode() == ZoomMode::Hold;
}

}  // namespace

// May be called again: the handlers are added only while _localPlayer is unset, so an event
// doesn't run them twice. Later calls replace the battle manager and refill the panel.
void HUDWeaponPanel::Init(BattleManager& battleMngr) {
  _battleMngr = Ref<BattleManager>(&battleMngr);
  if (!_localPlayer) {
    _localPlayer = battleMngr.LocalPlayer();
    _localPlayer->OnWeaponShot.Add(this, &HUDWeaponPanel::OnAmmoChanged);
    _localPlayer->OnWeaponReloadingStartedEvent.Add(this, &HUDWeaponPanel::OnReloadingStarted);
    _localPlayer->OnWeaponReloadingInterruptedEvent.Add(this, &HUDWeaponPanel::OnAmmoChanged);
    _localPlayer->OnWeaponReloadingFinishedEvent.Add(this, &HUDWeaponPanel::OnReloadingFinished);
    _localPlayer->OnWeaponSwitchingHasBeenStartedEvent.Add(this, &HUDWeaponPanel::OnSwitchingStarted);
    _localPlayer->OnWeaponSwitchingHasBeenFinishedEvent.Add(this, &HUDWeaponPanel::OnSwitchingFinished);
  }
  SetKnifeAttackBtnStates(false, false);
  Fill();
}

void HUDWeaponPanel::Fill() {
  if (!_battleMngr || !_localPlayer) {
    return;
  }
  WeaponPtr shown = CurrentWeapon();
  const bool holdsGun = shown && !shown->IsCloseCombatWeapon();
  UpdateCloseTarget();
  // Must run before SetReloadBtnStates below, which reads the _isInspection it sets.
  ReloadOrInspectModeUpdate(shown);
  if (shown) {
    UpdateAmmoWarningAnimationState(*shown);
    SetZoomBtnGOState(holdsGun);
  }
  if (holdsGun) {
    // With the knife out this keeps its value, as long as the player still owns that gun.
    _prevMainWpn = shown;
  } else if (std::ranges::count(_localPlayer->WeaponController()->Weapons(), _prevMainWpn) == 0) {
    _prevMainWpn = nullptr;  // where weapons are picked up, it went with his last life
  }
  if (shown && _prevMainWpn) {
    // From here on shown is the weapon to display, not the one in hand: with the knife out, the
    // labels and picture are those of the last gun.
    shown = _prevMainWpn;
  }
  if (shown) {
    // RefillAmmoLabels leaves the labels alone for a close combat weapon, so they are switched off
    // first. A player with nothing but a knife then sees no ammo.
    _mainWpnView->SetAmmoValuesState(false);
    RefillAmmoLabels(*shown);
    _mainWpnView->SetWeaponTexture(shown.get());
  }
  UpdateWeaponItemsSelectionStates();
  SetReloadBtnStates(!_isInspection, true);
}

void HUDWeaponPanel::ResetView() {
  if (_reloadBtn) {
    _reloadBtn->SetAnimationState(false);
  }
}

// A null target is fine and switches the knife attack button off, as does holding a rocket
// launcher or a shield.
void HUDWeaponPanel::OnHaveAnyCloseTarget(const Ref<ThirdLookBattlePlayer>& closeTarget) {
  const WeaponPtr wpn = CurrentWeapon();
  const bool canStrike = IsInKnifeReach(closeTarget) && wpn && wpn->Type() != WeaponType::ROCKET_LAUNCHER &&
                         wpn->Type() != WeaponType::HAND_GUN_SHIELD;
  SetKnifeAttackBtnStates(canStrike, canStrike);
}

void HUDWeaponPanel::UpdateButtonsWithPulseAnimationsValues() {
  if (_reloadBtn) {
    _reloadBtn->UpdateTweenScaleFromToValues();
  }
  ReloadOrInspectModeUpdate(CurrentWeapon());
}

const Ref<engine::Widget>& HUDWeaponPanel::MainWidget() const {
  return _mainWpnView->MainWidget();
}

void HUDWeaponPanel::SetKnifeAttackBtnStates(bool btnGOActive, bool btnCompActive) {
  // The quick knife is offered beside a gun; with a knife in hand or no weapon, both states are
  // forced to false.
  const bool holdsGun = CurrentWeapon() && !CurrentWeapon()->IsCloseCombatWeapon();
  _knifeAttackBtn->SetButtonCompState(holdsGun && btnCompActive);
  _knifeAttackBtn->SetButtonGOState(holdsGun && btnGOActive);
}

void HUDWeaponPanel::SetReloadBtnStates(bool btnGOActive, bool btnCompState) {
  if (_reloadBtn) {
    _reloadBtn->SetButtonState(btnCompState);
    _reloadBtn->SetButtonGOState(btnGOActive);
  }
}

void HUDWeaponPanel::SetZoomBtnGOState(bool active) {
  Vexil::Utils::ChangeGameObjectActiveState(_zoomBtnObj, active);
}

HUDWeaponPanel::WeaponPtr HUDWeaponPanel::CurrentWeapon() const {
  return _localPlayer ? _localPlayer->WeaponController()->CurrentWeapon() : nullptr;
}

ShotController& HUDWeaponPanel::Shots() const {
  return *_localPlayer->ShotController();
}

// Returns the first target in reach in the order of the list, which need not be the nearest.
// Targets that aren't such players convert to null and are passed over. The battle manager must be
// set.
Ref<ThirdLookBattlePlayer> HUDWeaponPanel::FindCloseTarget() const {
  for (const ShotAssistant::Target& target :
       ShotAssistant::GetTargets(*_battleMngr, _battleMngr->BattleUnitsManager().get(), *_battleMngr->GameMode())) {
    if (IsInKnifeReach(target.As<ThirdLookBattlePlayer>())) {
      return target.As<ThirdLookBattlePlayer>();
    }
  }
  return nullptr;
}

// ---- buttons

// Where weapons are picked up, he begins with nothing but his knife.
bool HUDWeaponPanel::ChangeWeapon(int slotNumber) {
  // HasSlot counts from zero and ChangeWeapon from one: SIDEARM is 2 here and index 1 there. An
  // empty slot returns false without bothering the shot controller, and callers use that to try
  // another.
  return _localPlayer->WeaponController()->HasSlot(slotNumber - 1) && Shots().ChangeWeapon(slotNumber);
}

bool HUDWeaponPanel::ChangeToPrevWeapon() {
  return ChangeWeapon(_prevMainWpn ? SlotOf(*_prevMainWpn) : MAIN);
}

// Swaps between the main weapon and the sidearm. From the knife it tries the last gun, then the
// sidearm, then the main weapon, stopping at the first change that succeeds.
void HUDWeaponPanel::OnChangeWeaponBtnClicked() {
  if (!CurrentWeapon()) {
    return;
  }
  const int slot = SlotOf(*CurrentWeapon());
  if (slot == MAIN || slot == SIDEARM) {
    ChangeWeapon(slot == MAIN ? SIDEARM : MAIN);
  } else if (slot != KNIFE) {
    engine::Log::Error(Format("[HUDWeaponPanel.OnChangeWeaponBtnClicked()] Unknown weapon slot type={0}", slot));
  } else if (!ChangeToPrevWeapon() && !ChangeWeapon(SIDEARM)) {
    ChangeWeapon(MAIN);
  }
}

// A second press puts the knife away again.
void HUDWeaponPanel::OnChooseKnifeBtnClicked() {
  if (CurrentWeapon() && SlotOf(*CurrentWeapon()) == KNIFE) {
    ChangeToPrevWeapon();
  } else {
    ChangeWeapon(KNIFE);
  }
}

void HUDWeaponPanel::OnKnifeAttackBtnClicked() {
  Shots().LaunchQuickKnife();
}

void HUDWeaponPanel::OnReloadBtnClicked() {
  Shots().TryToStartReloading();
}

void HUDWeaponPanel::OnInspectButtonClicked() {
  if (CurrentWeapon() && CurrentWeapon()->WeaponView()) {
    CurrentWeapon()->WeaponView()->Inspect();
  }
}

void HUDWeaponPanel::OnAimButtonPressed() {
  if (ZoomsWhileHeld()) {
    Shots().SetZoom(true);
    _isAimBtnPressed = true;
  }
}

void HUDWeaponPanel::OnAimButtonReleased() {
  // In hold mode the first operand is false, so releasing ends the zoom. Otherwise the release
  // flips it, and the press did nothing.
  Shots().SetZoom(!ZoomsWhileHeld() && !Shots().Zoom());
  _isAimBtnPressed = false;
}

// ---- the player's weapons

// By a shot, or by a reload that was cut short. The server tells of both when he may hold another weapon already.
void HUDWeaponPanel::OnAmmoChanged(const WeaponPtr& wpn) {
  // The two checks are independent. If a gun's shot is reported once the knife is out, its labels
  // are refreshed but the buttons stay as the knife needs them.
  if (wpn == _prevMainWpn) {
    RefillAmmoLabels(*wpn);
  }
  if (wpn == CurrentWeapon()) {
    ReloadOrInspectModeUpdate(wpn);
    UpdateAmmoWarningAnimationState(*wpn);
    SetReloadBtnStates(!_isInspection, true);
  }
}

// The button stays visible but disabled until the reload finishes or is interrupted.
void HUDWeaponPanel::OnReloadingStarted(const WeaponPtr& wpn) {
  SetReloadBtnStates(!wpn->IsCloseCombatWeapon(), false);
}

void HUDWeaponPanel::OnReloadingFinished(const WeaponPtr& wpn) {
  ReloadOrInspectModeUpdate(wpn);
  UpdateAmmoWarningAnimationState(*wpn);
  SetReloadBtnStates(!wpn->IsCloseCombatWeapon() && !_isInspection, true);
  RefillAmmoLabels(*wpn);
  // If the aim button is still held in hold mode, the zoom returns here without waiting for the
  // next sample.
  TryToSyncZoomValueWithAimBtnPressedFlag();
}

void HUDWeaponPanel::OnSwitchingStarted(const WeaponPtr& wpn, int /*finishTime*/) {
  if (!wpn->IsCloseCombatWeapon()) {
    // A knife doesn't replace the remembered gun, or ChangeToPrevWeapon would have nothing to
    // return to.
    _prevMainWpn = wpn;
  }
  ReloadOrInspectModeUpdate(wpn);
  // Disabled for the length of the switch; Fill enables it again when the switch has finished.
  SetReloadBtnStates(!wpn->IsCloseCombatWeapon() && !_isInspection, false);
  UpdateWeaponItemsSelectionStates();
}

void HUDWeaponPanel::OnSwitchingFinished(const WeaponPtr& /*wpn*/) {
  Fill();
}

void HUDWeaponPanel::RefillAmmoLabels(const BattleWeapon& wpn) {
  if (!wpn.IsCloseCombatWeapon()) {
    // A reserve at or above the limit hides the labels.
    _mainWpnView->SetAmmoValuesState(wpn.AmmoReserve() < MAX_RESERVED_AMMO_TO_HIDE_AMMO_LABELS);
    _mainWpnView->SetAmmoValues(wpn.LoadedAmmo(), wpn.AmmoReserve());
  }
}

// The two buttons share one place.
void HUDWeaponPanel::ReloadOrInspectModeUpdate(const WeaponPtr& wpn) {
  // News about a weapon that isn't in hand must not change the buttons.
  if (_inspectButton && wpn && wpn == CurrentWeapon()) {
    // A full magazine leaves nothing to reload: 30 of 30 offers inspection, 29 of 30 reloading. A
    // knife can be inspected, a killstreak's weapon can't.
    _isInspection = (LoadedShare(*wpn) >= 1 || wpn->IsCloseCombatWeapon()) && !wpn->IsKillStreak();
    _inspectButton->SetActive(_isInspection);
  }
}

void HUDWeaponPanel::UpdateAmmoWarningAnimationState(const BattleWeapon& wpn) {
  if (_reloadBtn && wpn.Type() != WeaponType::GRENADE && !wpn.IsCloseCombatWeapon()) {
    // Without a reserve there is nothing to reload, so the button doesn't pulse even with an empty
    // magazine.
    _reloadBtn->SetAnimationState(LoadedShare(wpn) <= LOW_AMMO_SHARE && wpn.AmmoReserve() > 0);
  }
}

void HUDWeaponPanel::UpdateWeaponItemsSelectionStates() {
  const WeaponPtr wpn = CurrentWeapon();
  _mainWpnView->SetSelection(wpn && !wpn->IsCloseCombatWeapon());
  if (_chooseKnifeBtn) {
    _chooseKnifeBtn->SetSelection(wpn && wpn->IsCloseCombatWeapon());
  }
}

// ---- zooming while the button is held

void HUDWeaponPanel::OnEnabled() {
  OptionsManager::OnOptionChanged().Add(this, &HUDWeaponPanel::OnOptionChanged);
  _isAimBtnPressed = false;
  RestartHoldZoomingUpdater();
}

void HUDWeaponPanel::OnDisabled() {
  OptionsManager::OnOptionChanged().Remove(this, &HUDWeaponPanel::OnOptionChanged);
  _isAimBtnPressed = false;
  SampleHoldZooming();
}

void HUDWeaponPanel::OnOptionChanged(OptionsManager::OptionFieldType field, const engine::Argument& /*oldValue*/) {
  if (field == OptionsManager::OptionFieldType::ZoomMode) {
    // A dead player's zoom is left alone, but the routine below is restarted either way.
    if (_localPlayer && !_localPlayer->IsDead()) {
      TryToSyncZoomValueWithAimBtnPressedFlag();
    }
    RestartHoldZoomingUpdater();
  }
}

void HUDWeaponPanel::RestartHoldZoomingUpdater() {
  // The old routine is stopped first, so that two don't sample side by side.
  StopRoutine(_holdZoomingUpdater);
  _holdZoomingUpdater = StartRoutine(HoldZoomingUpdater());
}

engine::Routine HUDWeaponPanel::HoldZoomingUpdater() {
  // The routine ends by itself once the mode is no longer Hold, which is why a change of the
  // option has to start it anew.
  while (ZoomsWhileHeld()) {
    SampleHoldZooming();
    co_await engine::Seconds(HOLD_ZOOM_INTERVAL);
  }
}

// A switch, a throw or a reload drops the zoom: it comes back when they are over.
void HUDWeaponPanel::SampleHoldZooming() {
  if (!ZoomsWhileHeld() || !_battleMngr || !_localPlayer) {
    return;
  }
  const bool busy = Shots().IsBusy() || Shots().IsBoosterOrGrenadeBusy();
  // Without a weapon the last state stands in, so that its absence doesn't count as a change.
  const WeaponState state = CurrentWeapon() ? CurrentWeapon()->CurrentState() : _wpnCurrMode;
  // Acts on a change alone. When a reload has dropped the zoom, its end changes the state, and if
  // the button is still held the next sample, at most about 0.3 seconds later, zooms in again.
  if (busy != _isBusy || state != _wpnCurrMode) {
    _isBusy = busy;
    _wpnCurrMode = state;
    TryToSyncZoomValueWithAimBtnPressedFlag();
  }
}

void HUDWeaponPanel::TryToSyncZoomValueWithAimBtnPressedFlag() {
  // SetZoom is called only when the zoom differs from the button; outside hold mode the button's
  // flag has no say.
  if (ZoomsWhileHeld() && Shots().Zoom() != _isAimBtnPressed) {
    Shots().SetZoom(_isAimBtnPressed);
  }
}

}  // namespace GameUI::Battle::HUD
