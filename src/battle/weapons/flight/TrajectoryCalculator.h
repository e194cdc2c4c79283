#pragma once

#include "battle/weapons/flight/TrajectoryInfo.h"
#include "engine/physics/Physics.h"
#include "foundation/GameLayers.h"

namespace TrajectoryCalculator {

// What stops a thrown thing: neither fighters nor what they hold.
inline constexpr int OBSTACLE_MASK = ~(1 << GameLayers::IGNORE_RAYCAST | 1 << GameLayers::WEAPON_CAMERA |
                                       1 << GameLayers::IGNORE_MY_PHYSICS | 1 << GameLayers::IGNORE_PHYSICS);

// What stops one step of a flight. It looks a little beyond both ends, since a ray passes over what it touches at its
// start: the thing would sink through a floor that the step before has just reached.
engine::Hit FindObstacle(const engine::Vec3& from, const engine::Vec3& step, int layerMask);

// A throw with fall and bounces, one key for each iteration. Speeds are metres in one of them; below the sleep speed
// the thing comes to rest. One that sticks ends at the first thing that is no body.
TrajectoryInfo BuildTrajectory(const engine::Vec3& startDirection, const engine::Vec3& fromPosition, int iterations,
                               float velocity, float sleepSpeed, bool stick);

}  // namespace TrajectoryCalculator
