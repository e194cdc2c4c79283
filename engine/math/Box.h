#pragma once

#include "engine/math/Vectors.h"

namespace engine {

// A box along the axes: its middle, and from there to its sides.
struct Box {
  Vec3 Centre;
  Vec3 Extents;
  FIELDS(Centre, Extents)

  static constexpr Box FromCorners(const Vec3& lowest, const Vec3& highest) {
    return {(lowest + highest) * 0.5f, (highest - lowest) * 0.5f};
  }

  constexpr Vec3 Lowest() const { return Centre - Extents; }
  constexpr Vec3 Highest() const { return Centre + Extents; }
  constexpr Vec3 Size() const { return Extents * 2; }

  // Makes it just large enough to hold this too.
  void Grow(const Vec3& point);
  void Grow(const Box& other);
  // The borders count as inside, a mere touch as an overlap.
  bool Contains(const Vec3& point) const;
  bool Overlaps(const Box& other) const;
  // The point itself when it lies inside.
  Vec3 ClosestPoint(const Vec3& point) const;
};

struct Ray {
  Vec3 Origin;
  Vec3 Direction = Vec3::Forward();  // of length 1

  constexpr Vec3 Point(float distance) const { return Origin + Direction * distance; }
};

}  // namespace engine
