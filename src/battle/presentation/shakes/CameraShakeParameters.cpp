/*
 * Draws the random kick of a shot by its type of shake, and tells whether a shot falls into a
 * shake still running.
 */
#include "battle/presentation/shakes/CameraShakeParameters.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"

using engine::Vec3;

float Radius::GetRandomRadius() const {
  return engine::Random::Range(minRadius, maxRadius);
}

Vec3 Spot::GetRandomVector() const {
  return {engine::Random::Range(min.x, max.x), engine::Random::Range(min.y, max.y),
          engine::Random::Range(min.z, max.z)};
}

Vec3 CameraShakeParameters::GetRandomVector() {
  switch (ParametersType) {
    case ShakeSettingType::Radius: {
      const float angle = 360 * engine::Random::Value();
      return Vec3(std::cos(angle), std::sin(angle), 0) * Radius.GetRandomRadius();
    }
    case ShakeSettingType::AngleRadius:
      // Without Random the sides alternate: from the initial 0 the sign goes 1, -1, 1.
      sign = (Random ? engine::Random::Range(0, 2) == 0 : sign < 1) ? 1 : -1;
      return {0, 0, Radius.GetRandomRadius() * static_cast<float>(sign)};
    case ShakeSettingType::Spot:
      return Spot.GetRandomVector();
    default:
      return {};
  }
}

bool CameraShakeParameters::Swallows(float lastShakeTime) const {
  // After a shake at 10 with a ShakeReturn of 0.5, shots before 10.5 are swallowed and one at 10.5
  // passes.
  return LimitReturn && lastShakeTime + ShakeReturn > engine::Time::Now();
}
