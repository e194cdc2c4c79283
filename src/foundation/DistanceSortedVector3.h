#pragma once

#include <compare>

#include "engine/math/Vectors.h"

// A position that sorts by its distance to a goal. The game itself doesn't use it.
struct DistanceSortedVector3 {
  DistanceSortedVector3(const engine::Vec3& place, const engine::Vec3& goal)
      : position(place), sortDistance(Distance(place, goal)) {}

  engine::Vec3 position;
  float sortDistance;

  std::partial_ordering operator<=>(const DistanceSortedVector3& other) const {
    return sortDistance <=> other.sortDistance;
  }
};
