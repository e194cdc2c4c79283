#pragma once

#include <limits>
#include <vector>

#include "engine/core/Object.h"
#include "engine/math/Box.h"
#include "engine/physics/Collider.h"

namespace engine {

// Where a ray or a sphere met something. Tests as false for a miss, and then everything is empty.
struct Hit {
  Vec3 Point;
  Vec3 Normal;
  float Distance = 0;  // how far the ray, or the middle of the sphere, went
  Ref<engine::Collider> Collider;
  // The object of the nearest rigid body on or above the collider, else the collider's own.
  Ref<engine::Object> Object;

  explicit operator bool() const { return Collider.Key() != 0; }
};

constexpr float UNLIMITED = std::numeric_limits<float>::infinity();
constexpr int ALL_LAYERS = -1;

struct RayQuery {
  Vec3 Origin;
  Vec3 Direction;
  float Length = UNLIMITED;
  int Mask = ALL_LAYERS;
};

// Many rays at once. The results stand in the order of the rays.
class RayBatch {
 public:
  explicit RayBatch(std::vector<RayQuery> rays) : _rays(std::move(rays)) {}
  bool Done() const { return _done; }
  // Returns when all results are there. Destroyed before, the batch was never cast.
  void Complete();
  // Completes the batch if need be.
  const std::vector<Hit>& Hits();

 private:
  std::vector<RayQuery> _rays;
  std::vector<Hit> _hits;
  bool _done = false;
};

// The world of colliders and bodies.
//
// Queries give the nearest hit. They never hit triggers, disabled colliders and inactive objects, nor a collider in
// which they start or which they touch at the start: a map keeps floor and walls as separate colliders. A transform
// that moved a line before counts.
class Physics {
 public:
  static Hit Raycast(const Vec3& origin, const Vec3& direction, float length = UNLIMITED, int mask = DefaultMask());
  static Hit Raycast(const Ray& ray, float length = UNLIMITED, int mask = DefaultMask()) {
    return Raycast(ray.Origin, ray.Direction, length, mask);
  }
  static Hit Linecast(const Vec3& from, const Vec3& to, int mask = DefaultMask());
  static Hit SphereCast(const Vec3& origin, float radius, const Vec3& direction, float length = UNLIMITED,
                        int mask = DefaultMask());
  static RayBatch RaycastBatch(std::vector<RayQuery> rays) { return RayBatch(std::move(rays)); }

  // Bit n = layer n. What a query without a mask sees; all layers until the game says otherwise.
  static int DefaultMask();
  static void SetDefaultMask(int mask);
  // Which layers push, block and trigger each other; all until the game says otherwise. Counts both ways.
  static bool Collides(int layerA, int layerB);
  static void SetCollides(int layer, int mask);

  // Metres per second squared.
  static Vec3 Gravity();
  static void SetGravity(const Vec3& gravity);
};

}  // namespace engine
