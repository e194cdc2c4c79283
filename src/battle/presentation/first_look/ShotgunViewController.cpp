/*
 * Adds a reload that repeats one clip for each shell to the common weapon view. StartReload counts
 * the shells and raises ReloadIdle, Reload triggers an iteration, and the starts of the reload
 * state count down until the loop is closed. A shot closes it early.
 */
#include "battle/presentation/first_look/ShotgunViewController.h"

#include "battle/presentation/animator_events/AnimatorEventBehavior.h"
#include "battle/weapons/BattleWeapon.h"
#include "engine/animation/Animator.h"
#include "engine/core/Log.h"

REGISTER(ShotgunViewController)

void ShotgunViewController::InitView(const BattleWeapon& weapon) {
  WeaponViewController::InitView(weapon);
  _reloadsByShells = weapon.ReloadingType() == BaseWeapon::ReloadingTypes::Partial;
  // The bolt has a clip of its own, so its time is taken off the shot: 1000 ms with a bolt of 400
  // leave 600, and a clip of 0.9 s plays at 1.5.
  _playback.ShotAnimationSpeed = SpeedFor(GetAnimationLenght("HipShot"), weapon.ShotDurMSec() - weapon.BoltDurMSec());
  // The base class sends this field as ReloadSpeed, which has to fit one Reload clip here.
  _playback.WholeReloadAnimationSpeed = _playback.SingleReloadAnimationSpeed;
  OnInitAnimatorParams();
}

void ShotgunViewController::OnInitEventBehaviour() {
  const auto behaviours = _animator->Behaviours<AnimatorEventBehavior>();
  if (behaviours.empty()) {
    WeaponViewController::OnInitEventBehaviour();
    return;
  }
  _animatorEventBehavior = behaviours.front();
  _animatorEventBehavior->AddStateEvent("Away", this, &ShotgunViewController::OnWeaponAwayEvents);
  _animatorEventBehavior->AddStateEvent("AimUp", this, &ShotgunViewController::OnAimUpStateEvent);
  _animatorEventBehavior->AddStateEvent("AimDown", this, &ShotgunViewController::OnAimDownStateEvent);
}

void ShotgunViewController::Shot() {
  InterruptReloading();
  WeaponViewController::Shot();
}

void ShotgunViewController::StartReload(const AmmoData& ammo) {
  if (!_reloadsByShells) {
    return;
  }
  CountFrom(ammo);
  if (!IsAnimating()) {
    return;
  }
  if (_animator->GetBool("ReloadIdle")) {
    engine::Log::Error("ReloadIdle has been already enabled!");
    return;
  }
  // The base version sets the Reload trigger that begins the sequence; the override here only asks
  // for an iteration.
  WeaponViewController::Reload(ammo);
  _animator->ResetTrigger("ReloadIteration");
  _animator->SetBool("ReloadIdle", true);
}

void ShotgunViewController::Reload(const AmmoData&) {
  _animator->SetTrigger("ReloadIteration");
}

void ShotgunViewController::Reload_OLD(const AmmoData& ammo) {
  WeaponViewController::Reload_OLD(ammo);
  CountFrom(ammo);
  _animator->SetBool("ReloadIdle", true);
  _animator->SetTrigger("ReloadIteration");
}

void ShotgunViewController::InterruptReloading() {
  if (_reloadsByShells) {
    EndReloadLoop();
  }
}

void ShotgunViewController::OnReloadStateEvents(StateEventType type) {
  // Counted as an iteration starts: with 2 shells the second start reaches 0, and the clip then
  // under way is the last.
  if (type == StateEventType::Start && --_shellsToLoad <= 0) {
    EndReloadLoop();
  }
}

void ShotgunViewController::CountFrom(const AmmoData& ammo) {
  // The room left or the reserve, whichever is less: 4 of 7 loaded with 2 in reserve give min(3,
  // 2) = 2.
  _shellsToLoad = std::min(ammo.maxLoadedAmmo - ammo.loadedAmmo, ammo.ammoReserve);
}
void ShotgunViewController::EndReloadLoop() {
  _animator->ResetTrigger("ReloadIteration");
  _animator->SetBool("ReloadIdle", false);
}
