/*
 * Drives the HUD's parts from the battle and carries button presses to the local player. Init
 * wires the parts, OnShown fills them with the present state, and ResetView empties them again. In
 * between, each physics step refreshes the target progress, the timer and the placing button.
 * Presses either set flags that others poll, or go straight to the player's controllers and the
 * bomb mode.
 */
#include "battle/hud/HUDView.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/controls/HUDConsumableButtons.h"
#include "battle/hud/controls/HUDKillStreakActivationPanel.h"
#include "battle/hud/controls/HUDLeftJoystick.h"
#include "battle/hud/controls/HUDPickUpPanel.h"
#include "battle/hud/controls/HUDWeaponPanel.h"
#include "battle/hud/layout/HUDLayoutDataManager.h"
#include "battle/hud/markers/HUDCrossHairs.h"
#include "battle/hud/markers/HUDGrenadePointerController.h"
#include "battle/hud/markers/HUDHitsPointers.h"
#include "battle/hud/messages/HUDToastMessagePanel.h"
#include "battle/hud/modes/BombModeWrapper.h"
#include "battle/hud/panels/HUDHealthBars.h"
#include "battle/hud/panels/HUDKillReward.h"
#include "battle/hud/panels/HUDOverlays.h"
#include "battle/hud/popups/TabScorePopup.h"
#include "battle/hud/scores/BaseHUDScores.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/placement/MapWeaponController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDView)

void HUDView::Init(BattleManager& battleMngr, const Ref<engine::UIRoot>& uiRoot, const Ref<BaseHUDScores>& hudScores) {
  _battleMngr = Ref<BattleManager>(&battleMngr);
  _localPlayer = battleMngr.LocalPlayer();
  _hudLayout.emplace(Owner());
  // Must come before UpdateLayout: the layout read here is the untouched one, and the player's own
  // could otherwise be stored as the default.
  GameHUDLayoutConstruction::HUDLayoutDataManager::Instance().StoreDefaultLayoutIfNeed(
      _hudLayout->FormCurrentLayoutJSON());
  _scores = hudScores;
  _scores->Init(battleMngr, battleMngr.GameScore(), battleMngr.RoomSettings(), battleMngr.GameMode(), _localPlayer);
  _scores->SetOnClickHandler([this] { OnScoreButtonClick(); });
  // Takes effect at once only if the HUD is active; otherwise OnEnabled does it later.
  UpdateLayout();

  _leftjoystick->Init();
  _weaponPanel->Init(battleMngr);
  _crouchBtnView->SetButtonState(Configuration::IsCrouchingAllowed());
  _jumpBtnGO->SetActive(Configuration::IsJumpingAllowed());
  _killStreakActivationPanel->Init(battleMngr.KillstreakMngr(), _localPlayer, battleMngr.GameMode());
  _centerRadialProgressBar->SetProgress(0);
  _grenadePointerCtrl->Init(uiRoot, _localPlayer->Camera());
  _crossHairs->Init(_localPlayer);
  _toastMsgPanelView->Init(battleMngr.GameMode());
  _healView->Init(_localPlayer);
  _explosiveGrenadeView->Init(_localPlayer);
  _tacticalGrenadeView->Init(_localPlayer);
  _pickWpnPanel->Init(_localPlayer->ShotController());
}

void HUDView::OnShown() {
  // Cleared first, then filled from the battle as it is now.
  ClearWhatPasses();
  _scores->UpdateFully();
  _weaponPanel->Fill();
  UpdateFireBtnState();
  _explosiveGrenadeView->Fill();
  _tacticalGrenadeView->Fill();
  _healView->Fill();
  _killStreakActivationPanel->Init(_battleMngr->KillstreakMngr(), _localPlayer, _battleMngr->GameMode());
  _killStreakActivationPanel->FillKillStreaks();
  _killStreakActivationPanel->FillPointsCount();
}

void HUDView::ResetView() {
  _composedPopupCtrl.Dispose();
  ClearWhatPasses();
  _killStreakActivationPanel->ResetView();
  _explosiveGrenadeView->ResetView();
  _tacticalGrenadeView->ResetView();
  _healView->ResetView();
  _grenadePointerCtrl->ResetView();
  _weaponPanel->ResetView();
  // Through the setter, so that the crouch sprite follows; the two flags below have no sprite to
  // update.
  SetIsCrouchBtnPressed(false);
  _isJumpBtnPressed = _isSecondFireBtnPressed = false;
  HidePlantingDifusingBtn();
  HidePlantingDifusingProgressBar();
  SetDropBombBtnVisibility(false);
  _toastMsgPanelView->Hide(true);
  SetJuggernautOverlayVisibility(false);
}

void HUDView::ClearWhatPasses() {
  // Shared by OnShown and ResetView: brief marks that must not carry over from the last life or
  // showing.
  _bloodOverlay->Hide();
  _crossHairs->ForceResetAllCrosshairs();
  _hitsPointers->HideAll();
  _centerRadialProgressBar->SetProgress(0);
  _pickWpnPanel->Deactivate();
  _placeKillStreakBtn->SetButtonGOState(false);
}

void HUDView::UpdateLayout() {
  // Called while hidden, this sets the flag and leaves. OnEnabled sees the flag and calls again;
  // now the flag is cleared and the layout applied.
  _updateLayoutOnEnable = !Owner().ActiveInHierarchy();
  if (_updateLayoutOnEnable) {
    return;
  }
  if (!_hudLayout) {
    engine::Log::Error("ERROR! [HUDView.UpdateLayout] _hudLayout is null!");
    return;
  }
  _hudLayout->DisableDragAbility();
  // A saved layout that can't be restored must not leave the HUD half arranged, so an engine error
  // falls back to the default. Other exceptions pass through.
  try {
    _hudLayout->Restore();
  } catch (const engine::Error& error) {
    engine::Log::Error(
        Format("Exception has been caught when tried to update player`s HUD layout. Exception: Msg={0}, Stacktrace={1}",
               error.Message(), error.StackTrace()));
    _hudLayout->RestoreDefault();
  }
  // After the layout, so that the animations' values are taken anew from the restored buttons.
  _healView->UpdateTweenScaleFromToValues();
  _weaponPanel->UpdateButtonsWithPulseAnimationsValues();
}

void HUDView::UpdateFireBtnState() {
  // Without a weapon the buttons stay as they were.
  if (const std::shared_ptr<BattleWeapon>& weapon = _localPlayer->WeaponController()->CurrentWeapon()) {
    // With autoshot on and a weapon that allows it, this is false || false, so both buttons go.
    // Autoshot off, or a weapon that forbids it, brings them back.
    const bool firesByHand = !OptionsManager::EnableAutoshot() || weapon->IsAutoshotForbidden();
    _fireBtnObj->SetActive(firesByHand);
    _fireBtnObj_2->SetActive(firesByHand);
  }
}

// Compares the very object: the stick itself or one of _zones. A child of either doesn't count as
// free.
bool HUDView::IsFree(const Ref<engine::Object>& touched) const {
  return !touched || &_leftjoystick->Owner() == touched.Get() || std::ranges::count(_zones, touched) > 0;
}

void HUDView::OnEnabled() {
  if (_updateLayoutOnEnable) {
    UpdateLayout();
  }
}

void HUDView::OnPhysicsStep() {
  // Steps can come before Init has set the player.
  if (!_localPlayer) {
    return;
  }
  const std::shared_ptr<BattleWeapon>& weapon = _localPlayer->WeaponController()->CurrentWeapon();
  // No weapon or a dead player gives 0, so the last progress doesn't stay on screen.
  _centerRadialProgressBar->SetProgress(weapon && !_localPlayer->IsDead() ? weapon->GetTargetTime() : 0);
  _scores->UpdateTimer();
  // Also before there is something to place: a press while the hands aren't free yet would be lost.
  _placeKillStreakBtn->SetButtonCompState(_battleMngr->MapWeaponController()->CanPlaceTurret());
}

void HUDView::SetKillReward(GameLogic::Reward::RewardType type) {
  _killReward->Add(type);
}

void HUDView::ShowPlantingDifusingBtn(bool planting) {
  _plantingDifusingBtn->Show(planting);
}

// First the flag: the release that comes with the hiding must not interrupt what is done already.
void HUDView::HidePlantingDifusingBtn() {
  _isPlantingDifusingBtnPressed = false;
  _plantingDifusingBtn->Hide();
}

void HUDView::ShowPlantingDifusingProgressBar(bool planting, float progress) {
  _plantingDifusingProgressBar->Show(planting, progress);
}

void HUDView::SetPlantingDifusingProgress(float progress) {
  _plantingDifusingProgressBar->UpdateProgress(progress);
}

void HUDView::HidePlantingDifusingProgressBar() {
  _plantingDifusingProgressBar->Hide();
}

void HUDView::SetIsCrouchBtnPressed(bool pressed) {
  // The flag is changed nowhere else, so flag and sprite agree.
  _isCrouchBtnPressed = pressed;
  _crouchBtnView->UpdateBtnStateSprite(pressed);
}

// ---- buttons

void HUDView::SetShooting(bool shooting) {
  // A press before Init has no player to shoot with and is dropped.
  if (_localPlayer) {
    _localPlayer->ShotController()->SetIsShooting(shooting);
  }
}

void HUDView::OnThrowExplosiveGrenadeBtnClicked() {
  // Like the next three handlers, this relies on Init having set the player.
  _localPlayer->GrenadesCtrl()->LaunchGrenade(GrenadeSlotNumber::Explosive);
}

void HUDView::OnThrowTacticalGrenadeBtnClicked() {
  _localPlayer->GrenadesCtrl()->LaunchGrenade(GrenadeSlotNumber::Tactical);
}

void HUDView::OnHealBtnClicked() {
  _localPlayer->ShotController()->LaunchBooster();
}

void HUDView::OnPlaceKillStreakBtnClicked() {
  _localPlayer->ShotController()->ProcessPlaceKillStreak();
}

void HUDView::OnPlantDifuseBombBtnPressed() {
  BombModeWrapper::StartBombAction(*_battleMngr->GameMode(), *_localPlayer);
  // Marks an action that a release may still interrupt.
  _isPlantingDifusingBtnPressed = true;
}

void HUDView::OnPlantDifuseBombBtnReleased() {
  // Press then release finds true and interrupts. If the button is hidden in between, the flag is
  // already false and the release does nothing; nor does a second release.
  if (std::exchange(_isPlantingDifusingBtnPressed, false) && _battleMngr && _localPlayer) {
    BombModeWrapper::InterruptBombAction(*_battleMngr->GameMode(), *_localPlayer);
  }
}

void HUDView::OnDropBompBtnClicked() {
  BombModeWrapper::DropBomb(*_battleMngr->GameMode(), *_localPlayer);
}

void HUDView::OnScoreButtonClick() {
  // The HUD goes away only if a table really opened.
  if (const Ref<PopupInfo> table = BattleUIManager::Instance()->ShowTabScorePopup()) {
    Owner().SetActive(false);
    table->AddDestroyEventListener(this, &HUDView::OnScoreTableClosed);
    _composedPopupCtrl.Compose(table, nullptr);
  }
}

void HUDView::OnScoreTableClosed(const std::string& result, const std::any& /*data*/) {
  // Any other result leaves the HUD's active state as it is.
  if (result == Popups::TabScorePopup::CLOSED_BY_USER) {
    Owner().SetActive(true);
  }
}

}  // namespace GameUI::Battle::HUD
