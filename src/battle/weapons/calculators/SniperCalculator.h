#pragma once

#include "battle/weapons/calculators/WeaponCalculator.h"

// The shot goes only after a time of aiming: with automatic fire it runs while the sight is on a target, else from the
// pull of the trigger.
class SniperCalculator : public WeaponCalculator {
 public:
  SniperCalculator(BattleWeapon& weapon, const WeaponServices& services);

  void UpdateWeapon() override;
  void ResetWeapon() override;
  void SetZoom(bool zoom) override;
  bool CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) override;
  float GetTargetTime() const override;
  bool CanFire() override;
  bool CanFireBot() override;
  std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                           Battle::IBattlePlayer& player) override;

 private:
  void UpdateShooting();
  void Aim(float seconds);
  bool PullTrigger();
  void ForgetAiming();

  float _delaySec;
  float _targetTime = 0;  // seconds, up to the delay
  bool _shot = false;     // the trigger was pulled, the shot waits
};
