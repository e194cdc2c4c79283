/*
 * Simulates a throw in fixed steps, where a step is both the velocity and the way of one
 * iteration. Each iteration casts a ray along the step, then either moves on and falls, or stops
 * at the hit and bounces. Keys record the position after each iteration, rebounds only the hits.
 */
#include "battle/weapons/flight/TrajectoryCalculator.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"

using engine::Vec3;

namespace TrajectoryCalculator {

namespace {

// Nothing comes to rest on a wall.
Vec3 Bounce(const Vec3& velocity, const Vec3& normal, float sleepSpeed) {
  float speed = Configuration::DroppedWpnBounce() * velocity.Length();
  if (normal.y <= 0.01f) {
    // Walls and ceilings give back at least twice the sleep speed, so gravity can take the thing
    // on to a floor. With a sleep speed of 0.1, a rebound of 0.05 becomes 0.2 here, but zero on a
    // floor.
    speed = std::max(speed, 2 * sleepSpeed);
  }
  return speed < sleepSpeed ? Vec3() : engine::Reflect(velocity, normal).Normalised() * speed;
}

bool IsBody(const engine::Object& object) {
  return object.Name().starts_with("Bip") || object.Name().starts_with("Smerti");
}

}  // namespace

engine::Hit FindObstacle(const Vec3& from, const Vec3& step, int layerMask) {
  constexpr float MARGIN = 0.01f;
  const Vec3 margin = step.Normalised() * MARGIN;
  // The start moves back by one margin, so the length needs two: a step of 0.5 is cast over 0.52.
  return engine::Physics::Raycast(from - margin, step, step.Length() + 2 * MARGIN, layerMask);
}

TrajectoryInfo BuildTrajectory(const Vec3& startDirection, const Vec3& fromPosition, int iterations, float velocity,
                               float sleepSpeed, bool stick) {
  if (velocity <= 0) {
    engine::Log::Error(
        "Trajectory Calculator Error! Velocity is equal or less zero! it make no sense! Velocity set to one");
    velocity = 1;
  }
  TrajectoryInfo trajectory;
  Vec3 step = startDirection.Normalised() * velocity;
  Vec3 position = fromPosition;
  trajectory.AddKey({position, step.Normalised()});
  bool isStuck = false;
  // The start is already the first key, so a throw of 10 iterations gives 10 keys unless it sticks
  // earlier.
  for (int i = 1; i < iterations && !isStuck; ++i) {
    // A thing at rest skips the ray and gravity, and repeats its last position as keys until the
    // iterations are used up.
    if (step != Vec3()) {
      if (const engine::Hit hit = FindObstacle(position, step, OBSTACLE_MASK)) {
        trajectory.AddRebound({hit.Point, hit.Normal});
        // The rest of the step beyond the hit is dropped; the rebound begins with the next
        // iteration.
        position = hit.Point;
        step = Bounce(step, hit.Normal, sleepSpeed);
        isStuck = stick && !IsBody(*hit.Object);
      } else {
        position += step;
        // Gravity acts after the move, so it first shows in the next step.
        step.y -= Configuration::DroppedWpnGravity();
      }
    }
    trajectory.AddKey({position, step.Normalised()});
  }
  return trajectory;
}

}  // namespace TrajectoryCalculator
