/*
 * Fires a bundle of pellets as one shot and steps through a reload that can be broken off between
 * shells. After each shell UpdateReloading opens a short pause in which CanFire is true; then the
 * weapon waits for the next shell, and if none comes the reload is interrupted. CalculateTarget
 * stores its scan, which HasInvalidTarget reads later, so it has to run first.
 */
#include "battle/weapons/calculators/ShotgunCalculator.h"

#include "battle/weapons/kinds/ShotGunWeapon.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/text/Format.h"

using enum WeaponState;
using ReloadingTypes = BaseWeapon::ReloadingTypes;

// _shotgun is the same object as _weapon, kept under its own type for the duration of the reload's
// start.
ShotgunCalculator::ShotgunCalculator(ShotGunWeapon& weapon, const WeaponServices& services)
    : WeaponCalculator(weapon, services), _shotgun(weapon) {}

void ShotgunCalculator::UpdateWeapon() {
  switch (_state) {
    case Shooting:
      return UpdateShooting();
    case ReloadingStarting:
      if (Since(_whenReloadingStartingWillFinish) > 0) {
        _state = Reloading;
      }
      return;
    case Reloading:
      return UpdateReloading();
    case PartiallyReloadedAndCanMadeShot:
      if (Since(_whenPauseBetweenShellsWillFinish) > 0) {
        _state = WaitingForPartialReloadingContinuing;
      }
      return;
    case WaitingForPartialReloadingContinuing:
      // Counted from the end of the pause, so the reload breaks off 100 + 1500 = 1600 msec after
      // the last shell went in. The ammo counts are passed on as they are, so shells already
      // loaded stay.
      if (Since(_whenPauseBetweenShellsWillFinish) > LONGEST_WAIT_FOR_SHELL_MSEC) {
        _weapon.InterruptReloading(_weapon.LoadedAmmo(), _weapon.AmmoReserve());
      }
      return;
    default:
      return WeaponCalculator::UpdateWeapon();
  }
}

void ShotgunCalculator::UpdateShooting() {
  if (!_weapon.IsNeededToBoltAfterShot()) {
    WeaponCalculator::UpdateWeapon();
  } else if (!UpdateBoltAfterShot()) {
    engine::Log::Error(Format("ShotGun BoltDurMSec ({0}) > weapon.ShotDurMSec ({1}) Check Weapon Settings!",
                              _weapon.BoltDurMSec(), _weapon.ShotDurMSec()));
  }
}

void ShotgunCalculator::UpdateReloading() {
  if (_weapon.ReloadingType() == ReloadingTypes::Full) {
    WeaponCalculator::UpdateWeapon();
  } else if (_weapon.ReloadingType() != ReloadingTypes::Partial) {
    // An unknown type is only logged, and the state stays Reloading.
    engine::Log::Error(Format("[ShotgunCalculator.UpdateWeapon] Unknown reloading type {0} for {1}:{2}.",
                              _weapon.ReloadingType(), _weapon.SystemName(), _weapon.WeaponID()));
  } else if (Since(_whenReloadingWillBeFinished) > 0) {
    _whenPauseBetweenShellsWillFinish = Now() + DELAY_BETWEEN_SINGLE_AMMO_LOADING_TO_SHOOT_MSEC;
    // With 3 of 8 loaded and 5 in reserve there is a pause for the next shell. A full magazine or
    // an empty reserve ends the reload.
    const bool takesMore = _weapon.LoadedAmmo() < _weapon.MaxLoadedAmmo() && _weapon.AmmoReserve() > 0;
    _state = takesMore ? PartiallyReloadedAndCanMadeShot : ReadyToShooting;
  }
}

bool ShotgunCalculator::CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) {
  _scanResult = HitScan(_services, player).Scan(camera.ViewportRay(0.5f, 0.5f), _weapon.Type());
  return CalculateHasTarget(_scanResult.hasTarget && _scanResult.distanceToTarget < _weapon.LongRange());
}

// With a long range of 30, a scanned target at 20 is valid and one at 35 invalid; at exactly 30 it
// is neither.
bool ShotgunCalculator::HasInvalidTarget() const {
  return _scanResult.hasTarget && _scanResult.distanceToTarget > _weapon.LongRange();
}

bool ShotgunCalculator::CanFire() {
  return _state == ReadyToShooting || _state == PartiallyReloadedAndCanMadeShot;
}

std::optional<Shot> ShotgunCalculator::Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                            Battle::IBattlePlayer& player) {
  _shotCount = 0;
  std::array<engine::Ray, SHOTGUN_BULLET_COUNT> pellets;
  for (engine::Ray& pellet : pellets) {
    // The ray is worked out anew for each pellet. StraightShotV2 then looks at the eight hits one
    // by one, so one enemy can be struck by several.
    pellet = CalculateShotRay(motionState, camera);
  }
  BeginShooting();
  return HitScan(_services, player).StraightShotV2(pellets, _weapon.Type());
}

// The two states between shells count as reloading, so during the pause the weapon is reloading
// and can fire at once.
bool ShotgunCalculator::IsReloading() const {
  return WeaponCalculator::IsReloading() || _state == PartiallyReloadedAndCanMadeShot ||
         _state == WaitingForPartialReloadingContinuing;
}

void ShotgunCalculator::StartReloading() {
  // Set at each start, because a moment left from an earlier reload would end the
  // ReloadingStarting stage at the next update.
  _whenReloadingStartingWillFinish = Now() + _shotgun.ReloadingStartingDurMSec();
  WeaponCalculator::StartReloading();
}
