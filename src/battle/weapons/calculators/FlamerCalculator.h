#pragma once

#include "battle/weapons/calculators/WeaponCalculator.h"

// Widens each shot into a cone that takes in the enemies near its ray.
class FlamerCalculator : public WeaponCalculator {
 public:
  using WeaponCalculator::WeaponCalculator;

  std::optional<Shot> Fire(const PlayerMotionState& motionState, const engine::Camera& camera,
                           Battle::IBattlePlayer& player) override;
  // Cover protects only when it stands well before the target.
  static bool CanHitTarget(const engine::Ray& ray, float distance, bool isBot);

 private:
  void SegmentShot(Battle::IBattlePlayer& shooter, Shot& shot) const;
};
