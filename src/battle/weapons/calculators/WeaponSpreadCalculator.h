#pragma once

#include "battle/weapons/WeaponSpread.h"
#include "engine/math/Box.h"

class PlayerMotionState;
namespace engine {
class Camera;
}

enum class SpreadDistribution { Simple = 0, Angular = 1 };

// How far the next shot of a burst strays, and along which ray.
namespace WeaponSpreadCalculator {

// Degrees.
float CalculateSpread(int shotCount, const WeaponSpreadPreset& preset, const PlayerMotionState& motionState,
                      const WeaponSpreadModification& modification = {});

// Radians.
float CalculateSpreadAngleByPreset(int shotCount, const WeaponSpread& spread, const PlayerMotionState& motionState);
float CalculateSpreadAngleByPresetForBot(int shotCount, const WeaponSpread& spread,
                                         const PlayerMotionState& motionState,
                                         const WeaponSpreadModification& modification);
// Of a battle unit's gun, which always stands still.
float CalculateSpreadAngleByPreset(int shotCount, const WeaponSpread& spread);

// A random ray less than the angle away from the middle of the view.
engine::Ray CalculateRay(float angle, const engine::Camera& camera,
                         SpreadDistribution distribution = SpreadDistribution::Angular);

}  // namespace WeaponSpreadCalculator
