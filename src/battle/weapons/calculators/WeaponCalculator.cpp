/*
 * Drives a weapon through switching, shooting, bolt work and reloading by deadlines on the battle
 * clock, looks for targets and fires shots. The methods that begin an action set the state and its
 * deadline; UpdateWeapon must then run regularly to notice that the deadline has passed. The shot
 * count feeds the spread: firing raises it, while a pause, a switch or reloading data sets it back
 * to zero. Firing doesn't check the state itself, so the caller has to ask CanFire or CanFireBot
 * first.
 */
#include "battle/weapons/calculators/WeaponCalculator.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/calculators/HitScan.h"
#include "battle/weapons/calculators/WeaponSpreadCalculator.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"

using enum WeaponState;

WeaponCalculator::Moment WeaponCalculator::Now() {
  return BattleServerTimeManager::ServerTimestamp();
}

std::int64_t WeaponCalculator::Since(Moment moment) {
  return BattleServerTimeManager::Since(moment);
}

// ---- state

void WeaponCalculator::UpdateWeapon() {
  switch (_state) {
    case SwitchingToThis:
      return BecomeReadyAfter(_whenSwitchingToThisWillBeDone);
    case Shooting:
      return BecomeReadyAfter(_whenShotWillBeDone);
    case Bolt:
      return BecomeReadyAfter(_whenBoltWillBeFinished);
    case ReloadingStarting:
      _state = Reloading;
      return;
    case Reloading:
      if (_isBoltNeededAfterReloading && Since(_whenReloadingWillBeFinished) > 0) {
        // Cleared first, so that the bolt is worked once for this reload; the Bolt state then ends
        // by its own deadline.
        _isBoltNeededAfterReloading = false;
        return BeginBolt();
      }
      return BecomeReadyAfter(_whenReloadingWillBeFinished);
    default:
      return;
  }
}

void WeaponCalculator::BecomeReadyAfter(Moment deadline) {
  if (Since(deadline) > 0) {
    _state = ReadyToShooting;
  }
}

void WeaponCalculator::SwitchToThis(int timeWhenSwitchingWillBeFinished) {
  // The reset comes first because it sets ReadyToShooting, which would undo the switching state.
  ResetWeapon();
  _state = SwitchingToThis;
  _whenSwitchingToThisWillBeDone = timeWhenSwitchingWillBeFinished;
  _shotCount = 0;
}

void WeaponCalculator::ResetWeapon() {
  _zoom = false;
  _state = ReadyToShooting;
}

// While the trigger stays pulled, a shot counts from when it was due, not from the frame that it had to wait for: else
// all would come late, and the more so the fewer frames there are. A longer pause isn't made up for. Who aims before
// each shot never has one due.
WeaponCalculator::Moment WeaponCalculator::BeginShooting() {
  Moment begin = Now();
  if (_shotCount > 0 && _state == ReadyToShooting) {
    const std::int64_t frame = engine::ToInt(engine::Time::UnscaledFrame() * 1000);
    // The + 1 names the first millisecond at which BecomeReadyAfter lets go. With a deadline of
    // 1000, a frame of 16 and the clock at 1010, 9 is taken off and the shot counts from 1001; at
    // 1200 no more than 16 is taken off, which gives 1184.
    begin -= std::clamp<std::int64_t>(Since(_whenShotWillBeDone + 1), 0, frame);
  }
  _state = Shooting;
  _whenShotWillBeDone = begin + _weapon.ShotDurMSec();
  return begin;
}

void WeaponCalculator::BeginBolt() {
  _state = Bolt;
  _whenBoltWillBeFinished = Now() + _weapon.BoltDurMSec();
}

bool WeaponCalculator::UpdateBoltAfterShot() {
  if (_weapon.BoltDurMSec() > _weapon.ShotDurMSec()) {
    BecomeReadyAfter(_whenShotWillBeDone);
    return false;
  }
  // With a shot of 1000 ms begun at 0 and a bolt of 400, the bolt starts at 600 or in the first
  // update after it, so the two together don't end before the shot's interval.
  if (Since(_whenShotWillBeDone - _weapon.BoltDurMSec()) >= 0) {
    BeginBolt();
  }
  return true;
}

bool WeaponCalculator::IsCrossbow() const {
  return _weapon.SystemName().starts_with("SR_Crossbow");
}

// ---- firing

bool WeaponCalculator::CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) {
  return CalculateHasTarget(HitScan(_services, player).Scan(camera.ViewportRay(0.5f, 0.5f), _weapon.Type()).hasTarget);
}

bool WeaponCalculator::CalculateHasTarget(bool hasTargetReal) {
  if (hasTargetReal) {
    _lastTargetTime = Now();
  }
  // A target last seen at 1000 counts up to 1149 and is gone at 1150; before the first sighting
  // there is none.
  _hasTarget = _lastTargetTime && Since(*_lastTargetTime) < HAS_TARGET_DELAY;
  return _hasTarget;
}

engine::Ray WeaponCalculator::CalculateShotRay(const PlayerMotionState& motionState, const engine::Camera& camera,
                                               const WeaponSpreadModification& modification) const {
  return WeaponSpreadCalculator::CalculateRay(WeaponSpreadCalculator::CalculateSpreadAngleByPresetForBot(
                                                  _shotCount, _weapon.WeaponSpread(), motionState, modification),
                                              camera);
}

std::optional<Shot> WeaponCalculator::Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                           Battle::IBattlePlayer& player) {
  return FireAlong(CalculateShotRay(motionState, camera), player);
}

std::optional<Shot> WeaponCalculator::BotFire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                              Battle::IBattlePlayer& player,
                                              const WeaponSpreadModification& spreadModification) {
  return FireAlong(CalculateShotRay(motionState, camera, spreadModification), player);
}

std::optional<Shot> WeaponCalculator::FireAlong(const engine::Ray& ray, Battle::IBattlePlayer& player) {
  const Moment begin = BeginShooting();
  // The ray was made with the old count, so the first shot of a burst gets no increase. The count
  // and the state advance even when the scan gives no shot.
  ++_shotCount;
  std::optional<Shot> shot = HitScan(_services, player).StraightShotV2({&ray, 1}, _weapon.Type());
  // The mask keeps the moment within 31 bits and not negative: one put back to -5 becomes
  // 2147483643.
  if (shot) {
    // Servers know the weapon's interval: by the frames' times they could take the shots for a cheat's.
    shot->Moment = static_cast<int>(begin & INT32_MAX);
  }
  return shot;
}

std::vector<engine::Ref<Battle::IBattlePlayer>> WeaponCalculator::LivingEnemiesOf(Battle::IBattlePlayer& player) const {
  std::vector<engine::Ref<Battle::IBattlePlayer>> enemies;
  for (const engine::Ref<Battle::IBattlePlayer>& other : _services.Players.Players()) {
    if (other && other.Get() != &player && !other->IsDead() &&
        _services.Relationships.ArePlayersEnemies(player, other)) {
      enemies.push_back(other);
    }
  }
  return enemies;
}

// ---- reloading

bool WeaponCalculator::IsReloading() const {
  return _state == ReloadingStarting || _state == Reloading;
}

// The end is a guess until the server answers.
void WeaponCalculator::StartReloading() {
  _state = ReloadingStarting;
  _whenReloadingWillBeFinished = Now() + _weapon.ReloadDurMSec();
}

void WeaponCalculator::ProcessReloadingData(int timeWhenReloadingWillBeFinished) {
  _state = Reloading;
  _shotCount = 0;
  _whenReloadingWillBeFinished = timeWhenReloadingWillBeFinished;
  UpdateIsBoltNeededAfterReloading();
  if (_isBoltNeededAfterReloading) {
    // With an end at 5000 and a bolt of 600, reloading ends at 4700 and the bolt at about 5300, so
    // the server's time falls in the middle of the bolt.
    _whenReloadingWillBeFinished -= _weapon.BoltDurMSec() / 2;
  }
}

// Loaded ammunition, a crossbow or one of the named types rules the bolt out. Otherwise a full
// reload asks for it, and another kind of reloading leaves the flag as it was.
void WeaponCalculator::UpdateIsBoltNeededAfterReloading() {
  const WeaponType type = _weapon.Type();
  if (IsCrossbow() || _weapon.LoadedAmmo() != 0 || type == WeaponType::HAND_GUN ||
      type == WeaponType::ROCKET_LAUNCHER || type == WeaponType::HAND_GUN_SHIELD) {
    _isBoltNeededAfterReloading = false;
  } else if (_weapon.ReloadingType() == BaseWeapon::ReloadingTypes::Full) {
    _isBoltNeededAfterReloading = true;
  }
}

// True only if a reload was under way; in other states nothing changes, so a shot or a switch
// isn't cut short.
bool WeaponCalculator::InterruptReloading() {
  if (!IsReloading()) {
    return false;
  }
  _state = ReadyToShooting;
  _shotCount = 0;
  _whenReloadingWillBeFinished = 0;
  _isBoltNeededAfterReloading = false;
  return true;
}

int WeaponCalculator::TimeWhenReloadingWillBeFinished() const {
  return engine::ToInt(static_cast<double>(_whenReloadingWillBeFinished));
}

float WeaponCalculator::GetReloadProgress() const {
  if (_state != Reloading) {
    return _state == ReloadingStarting ? 0 : 1;
  }
  // Since is negative before the deadline: with 2000 ms of reloading and 500 left, 1 - 0.25 gives
  // 0.75. The result isn't clamped and may pass 1 until the next update.
  return 1 + engine::Div(static_cast<float>(Since(_whenReloadingWillBeFinished)),
                         static_cast<float>(_weapon.ReloadDurMSec()));
}
