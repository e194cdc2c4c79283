#pragma once

#include <array>

#include "engine/math/Rotation.h"

namespace engine {

// What a camera does to points: 4 columns of 4 numbers, as the graphics card takes them. Seen points end up in -1..1
// on each axis, near ones at -1.
struct Projection {
  std::array<float, 16> Cells{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  Projection() = default;
  Projection(const Matrix& transform);

  // The vertical angle of view in degrees; width to height.
  static Projection Perspective(float degrees, float aspect, float near, float far);
  static Projection Orthographic(float halfHeight, float aspect, float near, float far);
  static Projection Orthographic(float left, float right, float bottom, float top, float near, float far);

  // First the right one, then the left one.
  Projection operator*(const Projection& o) const;
  Projection Inverse() const;
  // Divided by its distance; a point in the plane of the eye gives zero.
  Vec3 Point(const Vec3& point) const;
};

}  // namespace engine
