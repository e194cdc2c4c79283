/*
 * Describes an upright rectangle by its lowest corner and size.
 */
#pragma once

#include "engine/math/Vectors.h"

namespace engine {

struct Rectangle {
  float x = 0;
  float y = 0;
  float width = 0;
  float height = 0;
  FIELDS(x, y, width, height)

  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
  // Right and top borders are outside, so neighbours share no point: from 0 with width 2, 2 is
  // out.
  constexpr bool Contains(const Vec2& p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
};

}  // namespace engine
