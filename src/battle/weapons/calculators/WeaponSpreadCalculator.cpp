/*
 * Turns the length of a burst and the shooter's motion into an angle, and that angle into a random
 * ray around the middle of the view. Crouching and aiming choose the preset; its spread in degrees
 * depends on the shot count up to a maximum and becomes radians for CalculateRay. Nothing is kept
 * between calls but the random generator.
 */
#include "battle/weapons/calculators/WeaponSpreadCalculator.h"

#include <algorithm>

#include "battle/avatar/players/PlayerMotionState.h"
#include "data/config/Configuration.h"
#include "engine/core/Random.h"
#include "engine/math/Scalars.h"
#include "engine/render/Camera.h"

namespace WeaponSpreadCalculator {

namespace {

// All weapons share one stream.
float NextRandom() {
  static engine::Random::Generator generator(engine::Random::Range(0, INT32_MAX));
  return static_cast<float>(generator.Double());
}

// A point of the viewport that says in which direction a shot strays.
engine::Vec2 RandomBearing(SpreadDistribution distribution) {
  if (distribution == SpreadDistribution::Simple) {
    const float x = 1 - NextRandom();
    return {x, 1 - NextRandom()};
  }
  // The point lies on a circle of radius 1 about the middle (0.5, 0.5), outside the view: a
  // bearing of 0 gives (1.5, 0.5). It serves as a direction only, since CalculateRay sets how far
  // the shot strays.
  const float bearing = NextRandom() * 2 * engine::PI - engine::PI;
  return {0.5f + std::cos(bearing), 0.5f - std::sin(bearing)};
}

}  // namespace

float CalculateSpread(int shotCount, const WeaponSpreadPreset& preset, const PlayerMotionState& motionState,
                      const WeaponSpreadModification& modification) {
  const float increase = preset.Increase * modification.spreadIncreseMultiplier;
  float min =
      (motionState.InAirLocal || motionState.Move ? preset.MinMoving : preset.Min) * modification.minAngleMultiplier;
  float max = preset.Max * modification.maxAngleMultiplier;
  if ((motionState.InAir || motionState.InAirLocal) && Configuration::JumpSpread() > 0) {
    // Both limits become one value, so a jump's spread can't grow with the burst, and the
    // multipliers of the limits don't touch it.
    min = max = Configuration::JumpSpread();
  }
  // With a minimum of 1, an increase of 0.5 and a maximum of 3, a count of 0 gives 1, 3 gives 2.5,
  // and 4 or more gives 3.
  return std::min(max, increase * static_cast<float>(shotCount) + min);
}

float CalculateSpreadAngleByPreset(int shotCount, const WeaponSpread& spread, const PlayerMotionState& motionState) {
  return CalculateSpreadAngleByPresetForBot(shotCount, spread, motionState, WeaponSpreadModification::NoModify());
}

float CalculateSpreadAngleByPresetForBot(int shotCount, const WeaponSpread& spread,
                                         const PlayerMotionState& motionState,
                                         const WeaponSpreadModification& modification) {
  const WeaponSpreadPreset preset = spread.GetSpreadPreset(motionState.Crouch, motionState.Aim);
  return CalculateSpread(shotCount, preset, motionState, modification) * engine::RADIANS;
}

float CalculateSpreadAngleByPreset(int shotCount, const WeaponSpread& spread) {
  return CalculateSpreadAngleByPreset(shotCount, spread, PlayerMotionState());
}

engine::Ray CalculateRay(float angle, const engine::Camera& camera, SpreadDistribution distribution) {
  const engine::Ray centre = camera.ViewportRay(0.5f, 0.5f);
  if (angle == 0) {
    return centre;
  }
  const engine::Vec3 aside = camera.ViewportRay(RandomBearing(distribution)).Direction;
  // The random factor scales the angle and not the area, so shots lie denser near the middle than
  // an even cover of the cone would.
  return {centre.Origin, engine::TurnTowards(centre.Direction, aside, NextRandom() * angle, 0)};
}

}  // namespace WeaponSpreadCalculator
