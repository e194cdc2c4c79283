/*
 * Holds back a shot by an aiming time on top of the base state machine. Each update can move that
 * time between zero and the delay; a full time sets TargetReady, the state in which a weapon with
 * a delay may fire. Firing, resetting and switching to the weapon clear the aiming, so the next
 * shot waits anew.
 */
#include "battle/weapons/calculators/SniperCalculator.h"

#include <algorithm>

#include "battle/weapons/BattleWeapon.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

using enum WeaponState;

// Milliseconds become seconds, 1500 to 1.5; a negative time becomes 0, which means no delay and
// keeps the range in Aim valid.
SniperCalculator::SniperCalculator(BattleWeapon& weapon, const WeaponServices& services)
    : WeaponCalculator(weapon, services), _delaySec(std::max(weapon.LaunchTime() * 0.001f, 0.0f)) {}

void SniperCalculator::UpdateWeapon() {
  const float frame = engine::Time::UnscaledFrame();
  switch (_state) {
    case ReadyToShooting:
      if (OptionsManager::EnableAutoshot()) {
        Aim(_hasTarget && _zoom ? frame : -frame * Configuration::SniperDelayNegative());
      }
      return;
    case ReadyShotDelay:
      return Aim(frame);
    case TargetReady:
      // The time is 0 here after SetZoom cleared it, so a change of zoom makes automatic fire aim
      // anew.
      if (OptionsManager::EnableAutoshot() && _targetTime == 0) {
        _state = ReadyToShooting;
      }
      return;
    case Shooting:
      return UpdateShooting();
    default:
      return WeaponCalculator::UpdateWeapon();
  }
}

void SniperCalculator::UpdateShooting() {
  if (!_weapon.IsNeededToBoltAfterShot() || IsCrossbow()) {
    WeaponCalculator::UpdateWeapon();
  } else if (!UpdateBoltAfterShot()) {
    engine::Log::Error("SniperRifle BoltTime > weapon.ShotTime Check Weapon Settings! Or Turn Automatic Rifle on!");
  }
}

void SniperCalculator::Aim(float seconds) {
  _targetTime = std::clamp(_targetTime + seconds, 0.0f, _delaySec);
  _weapon.OnTargetDelayUpdate(GetTargetTime());
  // The clamp returns the delay itself, so the exact comparison holds: with a delay of 1.5, 1.49 +
  // 0.02 gives 1.5.
  if (_delaySec > 0 && _targetTime == _delaySec) {
    _state = TargetReady;
  }
}

float SniperCalculator::GetTargetTime() const {
  return engine::Div(_targetTime, _delaySec);
}

void SniperCalculator::ResetWeapon() {
  ForgetAiming();
  WeaponCalculator::ResetWeapon();
}

void SniperCalculator::SetZoom(bool zoom) {
  _targetTime = 0;
  WeaponCalculator::SetZoom(zoom);
}

void SniperCalculator::ForgetAiming() {
  _shot = false;
  _targetTime = 0;
}

bool SniperCalculator::CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) {
  return WeaponCalculator::CalculateTarget(camera, player) || _shot;
}

bool SniperCalculator::CanFire() {
  // Automatic fire with a delay just reads the state; the other case goes through PullTrigger,
  // which may change it.
  return _delaySec > 0 && OptionsManager::EnableAutoshot() ? _state == TargetReady : PullTrigger();
}

bool SniperCalculator::CanFireBot() {
  return PullTrigger();
}

bool SniperCalculator::PullTrigger() {
  if (_delaySec == 0) {
    return WeaponCalculator::CanFire();
  }
  // The first pull starts the wait and still returns false; later calls return true once Aim has
  // filled the time.
  if (_state == ReadyToShooting) {
    _state = ReadyShotDelay;
    _shot = true;
  }
  return _state == TargetReady;
}

std::optional<Shot> SniperCalculator::Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                           Battle::IBattlePlayer& player) {
  ForgetAiming();
  return WeaponCalculator::Fire(motionState, camera, player);
}
