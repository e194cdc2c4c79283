/*
 * Answers ray and sphere queries and holds the layer table, default mask and gravity shared by the
 * whole program. Single, line and batch queries all end in one cast against the world, a ray being
 * a sphere of radius 0. A frame hook steps the simulation and then checks triggers, so these see
 * the bodies after their move.
 */
#include "engine/physics/Physics.h"

#include <array>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/World.h"

namespace engine {

namespace {

int defaultMask = ALL_LAYERS;
Vec3 gravity(0, -9.81f, 0);

std::array<std::uint32_t, 32>& Table() {
  static std::array<std::uint32_t, 32> table = [] {
    std::array<std::uint32_t, 32> all;
    all.fill(~0u);
    return all;
  }();
  return table;
}

Hit Cast(const Vec3& origin, float radius, const Vec3& direction, float length, int mask) {
  const float norm = direction.Length();
  Hit hit;
  // Written as negations so that NaN is also a miss. Infinite length passes.
  if (!(norm > 1e-12f) || !(length > 0)) {
    return hit;
  }
  Impact met;
  // Normalised, so length counts in world units: direction (0, 0, 2) with length 5 reaches 5, not
  // 10.
  if (const Collider* collider = World::Shared().Cast(origin, radius, direction / norm, length, mask, met)) {
    hit.Point = met.Point;
    hit.Normal = met.Normal;
    hit.Distance = met.Distance;
    hit.Collider = const_cast<Collider*>(collider);
    const Ref<RigidBody> body = collider->Body();
    hit.Object = body ? body->Owner() : collider->Owner();
  }
  return hit;
}

void Step() {
  Simulation::Shared().Step(Time::Frame());
  World::Shared().CheckTriggers();
}
const FrameHook step(Frame::Stage::Simulate, Step);

}  // namespace

void RayBatch::Complete() {
  if (_done) {
    return;
  }
  // Later calls keep the first results, even if the world has changed since.
  _done = true;
  _hits.reserve(_rays.size());
  for (const RayQuery& ray : _rays) {
    _hits.push_back(Physics::Raycast(ray.Origin, ray.Direction, ray.Length, ray.Mask));
  }
}

const std::vector<Hit>& RayBatch::Hits() {
  Complete();
  return _hits;
}

Hit Physics::Raycast(const Vec3& origin, const Vec3& direction, float length, int mask) {
  return Cast(origin, 0, direction, length, mask);
}

Hit Physics::Linecast(const Vec3& from, const Vec3& to, int mask) {
  return Cast(from, 0, to - from, Distance(from, to), mask);
}

Hit Physics::SphereCast(const Vec3& origin, float radius, const Vec3& direction, float length, int mask) {
  return Cast(origin, radius, direction, length, mask);
}

int Physics::DefaultMask() {
  return defaultMask;
}
void Physics::SetDefaultMask(int mask) {
  defaultMask = mask;
}

bool Physics::Collides(int layerA, int layerB) {
  return (Table()[static_cast<std::size_t>(layerA)] >> layerB & 1) != 0;
}

void Physics::SetCollides(int layer, int mask) {
  const auto bits = static_cast<std::uint32_t>(mask);
  // Throws for a layer outside 0 to 31, before the shift below could go wrong.
  Table().at(static_cast<std::size_t>(layer)) = bits;
  for (std::size_t other = 0; other < Table().size(); ++other) {
    const std::uint32_t own = 1u << layer;
    // Mirrors the row into each other layer's column, keeping the table symmetric. For layer 3 and
    // mask 5, rows 0 and 2 gain bit 3 and the others lose it.
    Table()[other] = (bits >> other & 1) != 0 ? Table()[other] | own : Table()[other] & ~own;
  }
}

Vec3 Physics::Gravity() {
  return gravity;
}
void Physics::SetGravity(const Vec3& value) {
  gravity = value;
}

}  // namespace engine
