#pragma once

#include <cstdint>
#include <optional>

#include "battle/weapons/Shot.h"
#include "battle/weapons/WeaponServices.h"
#include "battle/weapons/WeaponSpread.h"
#include "battle/weapons/WeaponState.h"
#include "engine/core/Life.h"
#include "engine/math/Box.h"

class BattleWeapon;
class PlayerMotionState;
namespace Battle {
class IBattlePlayer;
}
namespace engine {
class Camera;
}

// The state machine of one weapon. It runs only where the shots are decided: for the local player and this client's
// bots. Times are milliseconds of the battle clock; a deadline is over only when the clock is beyond it.
class WeaponCalculator {
 public:
  // So long a lost target still counts.
  static constexpr int HAS_TARGET_DELAY = 150;

  WeaponCalculator(BattleWeapon& weapon, const WeaponServices& services) : _weapon(weapon), _services(services) {}
  virtual ~WeaponCalculator() = default;

  WeaponState CurrentState() const { return _state; }
  virtual void UpdateWeapon();
  void SwitchToThis(int timeWhenSwitchingWillBeFinished);
  virtual void ResetWeapon();
  virtual void SetZoom(bool zoom) { _zoom = zoom; }

  virtual bool CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player);
  virtual bool HasInvalidTarget() const { return false; }
  virtual float GetTargetTime() const { return 0; }
  virtual bool CanFire() { return _state == WeaponState::ReadyToShooting; }
  virtual bool CanFireBot() { return CanFire(); }
  virtual std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                   Battle::IBattlePlayer& player);
  virtual std::optional<Shot> BotFire(const PlayerMotionState& motionState, const engine::Camera& camera,
                                      Battle::IBattlePlayer& player,
                                      const WeaponSpreadModification& spreadModification);
  // In every frame without fire: the spread falls back at once.
  void StopFire() { _shotCount = 0; }
  int ShotCount() const { return _shotCount; }

  virtual bool IsReloading() const;
  virtual void StartReloading();
  // Before the weapon takes the new counts: an empty magazine may need the bolt.
  void ProcessReloadingData(int timeWhenReloadingWillBeFinished);
  bool InterruptReloading();
  int TimeWhenReloadingWillBeFinished() const;
  float GetReloadProgress() const;

 protected:
  // Wide enough for the end of the 31-bit clock plus any duration.
  using Moment = std::int64_t;
  static Moment Now();
  static std::int64_t Since(Moment moment);

  engine::Ray CalculateShotRay(const PlayerMotionState& motionState, const engine::Camera& camera,
                               const WeaponSpreadModification& modification = {}) const;
  std::vector<engine::Ref<Battle::IBattlePlayer>> LivingEnemiesOf(Battle::IBattlePlayer& player) const;
  bool CalculateHasTarget(bool hasTargetReal);
  // Gives from when the shot counts.
  Moment BeginShooting();
  void BeginBolt();
  // The Shooting state of a weapon that works its bolt in the last part of each shot. False when the bolt is too long.
  bool UpdateBoltAfterShot();
  bool IsCrossbow() const;

  BattleWeapon& _weapon;
  WeaponServices _services;
  WeaponState _state = WeaponState::ReadyToShooting;
  int _shotCount = 0;
  bool _zoom = false;
  bool _hasTarget = false;
  Moment _whenShotWillBeDone = 0;
  Moment _whenReloadingWillBeFinished = 0;

 private:
  std::optional<Shot> FireAlong(const engine::Ray& ray, Battle::IBattlePlayer& player);
  void BecomeReadyAfter(Moment deadline);
  void UpdateIsBoltNeededAfterReloading();

  std::optional<Moment> _lastTargetTime;
  Moment _whenSwitchingToThisWillBeDone = 0;
  Moment _whenBoltWillBeFinished = 0;
  bool _isBoltNeededAfterReloading = false;
};
