#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Vectors.h"
#include "engine/reflect/Enum.h"

namespace engine {

NAMED_ENUM(PathStatus, Complete, Partial, Invalid)

// A way along the navigation mesh. Reused from call to call, since cars ask for one in every physics step.
class NavigationPath {
 public:
  PathStatus Status() const { return _status; }
  // From the start to the goal, or to the point nearest to it that can be reached.
  const std::vector<Vec3>& Corners() const { return _corners; }
  float Length() const;
  void Clear();

 private:
  friend class Navigation;
  friend class Agent;
  friend class Crowd;

  PathStatus _status = PathStatus::Invalid;
  std::vector<Vec3> _corners;
  std::vector<std::uint32_t> _polygons;
};

struct NavigationHit {
  bool Hit = false;  // found a point, or hit an edge
  Vec3 Position;
  float Distance = 0;
  explicit operator bool() const { return Hit; }
};

// The walkable ground of the loaded scenes.
class Navigation {
 public:
  // The nearest point of the mesh.
  static NavigationHit Sample(const Vec3& position, float radius);
  // Along the ground, up to the first edge of the mesh. Without an edge: the goal.
  static NavigationHit Raycast(const Vec3& from, const Vec3& to);
  // True when there is a path, be it only a partial one. Off the mesh: an invalid one.
  static bool FindPath(const Vec3& from, const Vec3& to, NavigationPath& path);
};

}  // namespace engine
