#pragma once

#include "battle/weapons/calculators/WeaponCalculator.h"

struct RocketFlight;

// No ray decides what a rocket hits: it flies from the muzzle to the point of the map under the crosshair.
class RocketLauncherCalculator : public WeaponCalculator {
 public:
  using WeaponCalculator::WeaponCalculator;

  RocketFlight RocketShot(const engine::Camera& camera);
  // Both refuse with an error line.
  std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                           Battle::IBattlePlayer& player) override;
  std::optional<Shot> BotFire(const PlayerMotionState& motionState, const engine::Camera& camera,
                              Battle::IBattlePlayer& player,
                              const WeaponSpreadModification& spreadModification) override;
};
