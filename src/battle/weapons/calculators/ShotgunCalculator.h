#pragma once

#include "battle/weapons/calculators/HitScan.h"
#include "battle/weapons/calculators/WeaponCalculator.h"

class ShotGunWeapon;

// Eight pellets, a short reach, and reloading shell by shell with a moment to fire between two.
class ShotgunCalculator : public WeaponCalculator {
 public:
  static constexpr int SHOTGUN_BULLET_COUNT = 8;
  static constexpr int DELAY_BETWEEN_SINGLE_AMMO_LOADING_TO_SHOOT_MSEC = 100;
  // Then the server has refused the next shell, and the reload is over.
  static constexpr int LONGEST_WAIT_FOR_SHELL_MSEC = 1500;

  ShotgunCalculator(ShotGunWeapon& weapon, const WeaponServices& services);

  void UpdateWeapon() override;
  bool CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) override;
  bool HasInvalidTarget() const override;
  bool CanFire() override;
  std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                           Battle::IBattlePlayer& player) override;
  bool IsReloading() const override;
  void StartReloading() override;

 private:
  void UpdateShooting();
  void UpdateReloading();

  ShotGunWeapon& _shotgun;
  ScanResult _scanResult;
  Moment _whenReloadingStartingWillFinish = 0;
  Moment _whenPauseBetweenShellsWillFinish = 0;
};
