#pragma once

#include "battle/weapons/flight/TrajectoryInfo.h"

namespace TrajectoryCalculator {

// A throw with fall and bounces, one key for each iteration. Speeds are metres in one of them; below the sleep speed
// the thing comes to rest. One that sticks ends at the first thing that is no body.
TrajectoryInfo BuildTrajectory(const engine::Vec3& startDirection, const engine::Vec3& fromPosition, int iterations,
                               float velocity, float sleepSpeed, bool stick);

}  // namespace TrajectoryCalculator
