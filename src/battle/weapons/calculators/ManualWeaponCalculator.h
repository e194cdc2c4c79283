#pragma once

#include "battle/weapons/calculators/WeaponCalculator.h"

// The swing of a knife: wind-up, a strike at all enemies in reach in front, recovery.
class ManualWeaponCalculator : public WeaponCalculator {
 public:
  // At knife speed 1.
  static constexpr int KNIFE_HIT_DELAY = 200;

  ManualWeaponCalculator(BattleWeapon& weapon, const WeaponServices& services);

  int KnifeActionTime() const { return _knifeActionTime; }
  void Launch();
  void ResetWeapon() override;
  void UpdateWeapon() override;
  bool CalculateTarget(const engine::Camera& camera, Battle::IBattlePlayer& player) override;
  // Never true: it asks for a swing, which the next update begins.
  bool CanFire() override;
  // The strike.
  std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                           Battle::IBattlePlayer& player) override;
  std::optional<Shot> LaunchShot(const PlayerMotionState& motionState, const engine::Camera& camera);

 private:
  std::optional<Shot> SegmentShotV2(Battle::IBattlePlayer& attacker) const;
  bool ManualIsClose(Battle::IBattlePlayer& attacker, Battle::IBattlePlayer& enemy) const;

  int _knifeActionTime;
  Moment _lastLaunchTime = 0;
  bool _shot = false;
};
