/*
 * Carries out the steps of the training battle. OnStartHandler prepares the HUD, weapons and
 * targets, ConditionalUpdate returns true as long as the step must go on, and OnCompleteHandler
 * tidies up. The steps share the player's state through _battle and depend on their order: the
 * looking step blocks shooting and switches the weapon camera off, and later steps undo that, so
 * one that is moved or left out can leave the player unable to go on.
 */
#include "tutorial/battle/BattleTutorialSteps.h"

#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/units/BattleUnitBase.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/weapons/BattleGrenade.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/render/Camera.h"
#include "foundation/Listening.h"

namespace Tutorial::Battle {

namespace {

constexpr int MAIN_SLOT = 0;
constexpr bool LEFT = true;
constexpr bool RIGHT = false;

// Drops the height, so that looking up or down doesn't count as turning.
engine::Vec3 Flat(const engine::Vec3& direction) {
  return {direction.x, 0, direction.z};
}

}  // namespace

const std::shared_ptr<BattleWeapon>& BaseGameTutorialStep::WeaponInHand() const {
  return Player().WeaponController()->CurrentWeapon();
}

void BaseGameTutorialStep::EmptyWeaponInHand() const {
  if (WeaponInHand()) {
    WeaponInHand()->ResetAmmo();
  }
}

bool BaseGameTutorialStep::KillIfShotDown(const TutorialEnemyTarget& enemy) const {
  // An enemy whose health isn't known counts as alive, as value_or(1) gives 1 and the step goes
  // on. At 0 or less he is killed, and the true result ends the step through ConditionalUpdate.
  if (enemy.Health().value_or(1) > 0) {
    return false;
  }
  _battle.KillByLocalPlayer(enemy, KillerType::Weapon, static_cast<int>(WeaponInHand()->Type()),
                            WeaponInHand()->WeaponID());
  return true;
}

// ---- looking

void OverlookTutorialStep::OnStartHandler() {
  Player().SoldierController()->SetMoveControllerEnabled(false);
  Player().SoldierController()->SetWeaponCameraEnabled(false);
  // Lifted only when ShotWithMainWeaponTutorialStep starts. The weapon camera comes back at the
  // end of SwitchToMainWeaponTutorialStep, while movement returns at the end of this step.
  Player().ShotController()->Block();
  ShowMessage();
  _tutorUI->SetCrosshairVisibility(false);
  _tutorUI->SetHandPanelActiveState(RIGHT, true);
}

bool OverlookTutorialStep::ConditionalUpdate() {
  // With a limit of 20 degrees, a turn of 15 keeps the step going and one of 20 or more ends it.
  return engine::AngleBetween(Flat(Player().Camera()->Owner().Forward()), Flat(_startLookDirection)) < _minAngle;
}

void OverlookTutorialStep::OnCompleteHandler() {
  Player().SoldierController()->SetMoveControllerEnabled(true);
  _tutorUI->SetHandPanelActiveState(RIGHT, false);
  _tutorUI->HideMessage();
}

// ---- walking

void PlayerMoveTutorialStep::OnStartHandler() {
  _tutorUI->InitMoveTargetPoint(_target->PointerTarget);
  _tutorUI->SetHUDTotalVisibility(true);
  _tutorUI->SetGrenadeBtnActiveState(false);
  _target->GroundTex->SetActive(true);
  _tutorUI->SetJoystickActiveState(true);
  ShowMessage();
  _tutorUI->SetHandPanelActiveState(LEFT, true);
}

bool PlayerMoveTutorialStep::ConditionalUpdate() {
  // Compares squares, so the limit must be squared too: 0.6 off in x and 0.7 in z give 0.36 + 0.49
  // = 0.85, which is within 1 and ends the step. A difference in height counts as well.
  return (_target->Owner().Position() - Player().Owner().Position()).SquaredLength() > _sqrDistance;
}

void PlayerMoveTutorialStep::OnCompleteHandler() {
  _tutorUI->DisableMoveTargetPointer();
  _tutorUI->HideMessage();
  _target->GroundTex->SetActive(false);
  _tutorUI->SetHandPanelActiveState(LEFT, false);
}

// ---- the rifle

void SwitchToMainWeaponTutorialStep::OnStartHandler() {
  // ChangeWeapon gets the slot index plus one, whereas SlotIndex is compared with the plain index:
  // slot 0 is asked for as 1.
  Player().ShotController()->ChangeWeapon(MAIN_SLOT + 1);
}

bool SwitchToMainWeaponTutorialStep::ConditionalUpdate() {
  // The || stops early, so the counter falls only on checks that find the main weapon in hand.
  // From 3 it goes to 2, 1 and 0, and the third such check ends the step.
  return !WeaponInHand() || WeaponInHand()->SlotIndex() != MAIN_SLOT || --_framesToWaitBeforeFinished > 0;
}

void SwitchToMainWeaponTutorialStep::OnCompleteHandler() {
  Player().SoldierController()->SetWeaponCameraEnabled(true);
}

void ShotWithMainWeaponTutorialStep::OnStartHandler() {
  ShowMessage();
  _enemyPointer = _tutorUI->CreateEnemyPointer(_enemy->Owner());
  _battle.SpawnFirstEnemy();
  _tutorUI->SetCrosshairVisibility(true);
  Player().WeaponController()->RemoveSlot(BaseWeaponController::KNIFE_SLOT);
  Player().ShotController()->Unblock();
}

void ShotWithMainWeaponTutorialStep::OnCompleteHandler() {
  _tutorUI->HideMessage();
  TutorialInGameUI::DestroyEnemyPointer(_enemyPointer);
}

// ---- the hand gun

void ChangeWeaponTutorialStep::OnStartHandler() {
  _tutorUI->SetWeaponBtnActiveState(true);
  _tutorUI->HighlightChangeWpnButton();
  ShowMessage();
  // Added before the direct call, because the handler removes itself once it sees the hand gun.
  // The other way round, the listener would be added after its removal and could spawn the enemy a
  // second time.
  Player().OnWeaponSwitchingHasBeenFinishedEvent.Add(this, &ChangeWeaponTutorialStep::OnWeaponSwitched);
  // An emptied rifle may have given way to it already.
  OnWeaponSwitched(WeaponInHand());
}

void ChangeWeaponTutorialStep::OnWeaponSwitched(const std::shared_ptr<BattleWeapon>& weapon) {
  if (!weapon || weapon->Type() != WeaponType::HAND_GUN) {
    return;
  }
  _tutorUI->DisableHUDButtonPointer();
  Player().WeaponController()->RemoveSlot(MAIN_SLOT);
  Player().OnWeaponSwitchingHasBeenFinishedEvent.Remove(this, &ChangeWeaponTutorialStep::OnWeaponSwitched);
  _tutorUI->ShowMessage(Term("additional_title"), Term("additional_desc"));
  _enemyPointer = _tutorUI->CreateEnemyPointer(_enemy->Owner());
  _battle.SpawnSecondEnemy();
}

void ChangeWeaponTutorialStep::OnCompleteHandler() {
  _tutorUI->DisableHUDButtonPointer();
  _tutorUI->HideMessage();
  TutorialInGameUI::DestroyEnemyPointer(_enemyPointer);
  _tutorUI->SetWeaponBtnActiveState(false);
  EmptyWeaponInHand();
}

// ---- the grenade

void GrenadeTutorialStep::OnStartHandler() {
  EmptyWeaponInHand();
  // Bound by reference, so the new pointers are kept in _targets for the later handlers.
  for (auto& [enemy, pointer] : _targets) {
    enemy->Owner().SetActive(true);
    pointer = _tutorUI->CreateEnemyPointer(enemy->Owner());
  }
  ShowMessage();
  _tutorUI->SetGrenadeBtnActiveState(true);
  _tutorUI->HighlightGrenadeButton();
  _battle.SpawnFirstEnemy();
  _battle.SpawnSecondEnemy();
  SetListening(true, _battle.OnBattleUnitHasBeenDestroyed, this, &GrenadeTutorialStep::OnBattleUnitDestroyed);
}

void GrenadeTutorialStep::OnBattleUnitDestroyed(const std::shared_ptr<BattleUnitBase>& unit) {
  if (unit->Type() != BattleUnitType::Grenade) {
    return;
  }
  // Removed before the kills, so that another grenade going off doesn't kill the targets again.
  _battle.OnBattleUnitHasBeenDestroyed.Remove(this, &GrenadeTutorialStep::OnBattleUnitDestroyed);
  const int grenadeID = (*Player().GrenadesCtrl())[GrenadeSlotNumber::Explosive]->GrenadeID();
  for (const auto& [enemy, pointer] : _targets) {
    TutorialInGameUI::DestroyEnemyPointer(pointer);
    _battle.KillByLocalPlayer(*enemy, KillerType::BattleUnit, static_cast<int>(BattleUnitType::Grenade), grenadeID);
  }
  // Makes ConditionalUpdate return false, which ends the step.
  _isActive = false;
}

void GrenadeTutorialStep::OnCompleteHandler() {
  for (const auto& [enemy, pointer] : _targets) {
    enemy->DisableHitAndAimPart();
    TutorialInGameUI::DestroyEnemyPointer(pointer);
  }
  _tutorUI->HideMessage();
  _tutorUI->SetGrenadeBtnActiveState(false);
  _tutorUI->DisableHUDButtonPointer();
}

}  // namespace Tutorial::Battle
