#pragma once

#include <cstdint>

#include "engine/math/Vectors.h"
#include "engine/reflect/Enum.h"

struct Radius {
  float minRadius = 0;
  float maxRadius = 0;
  FIELDS(minRadius, maxRadius)

  float GetRandomRadius() const;
};

// A box of vectors.
struct Spot {
  engine::Vec3 min;
  engine::Vec3 max;
  FIELDS(min, max)

  engine::Vec3 GetRandomVector() const;
};

// Pitch and yaw in any direction, a roll to changing sides, or anything within a box.
NAMED_ENUM_OF(ShakeSettingType, std::uint8_t, None, Radius, AngleRadius, Spot, Curve)

// How one shot kicks the view, in degrees.
struct CameraShakeParameters {
  ::Radius Radius;
  ::Spot Spot;
  ShakeSettingType ParametersType = ShakeSettingType::None;
  float ShakeReturn = 0;     // seconds of one shake
  bool LimitReturn = false;  // shots during a shake are ignored
  bool Random = false;       // the side of a roll is drawn, instead of changing each time
  bool Additive = false;     // a shake starts from where the last one has come
  int sign = 0;
  FIELDS(Radius, Spot, ParametersType, ShakeReturn, LimitReturn, Random, Additive)

  engine::Vec3 GetRandomVector();
  // Whether a shot comes too soon after the shake at this game time.
  bool Swallows(float lastShakeTime) const;
};
