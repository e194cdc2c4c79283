#pragma once

#include <optional>

#include "engine/math/Vectors.h"
#include "engine/realtime/Values.h"

// A pose as spawns, zones and the bomb carry it.
struct NetworkTransform {
  engine::Vec3 Position;
  engine::Vec3 Rotation;  // degrees
  std::int64_t TimeStamp = 0;

  // None when the position is missing, or a value is of another type or not finite.
  static std::optional<NetworkTransform> FromHashtable(const engine::Table& data);
  // Throws BadCast.
  static engine::Vec3 HashtableToVector3(const engine::Table& data);
  // The speed travels in the place of the rotation.
  static NetworkTransform FromPoint(const engine::Vec3& position, const engine::Vec3& speed) {
    return {position, speed};
  }
  // The rotation about z only with sendHeight.
  engine::Table ToHashtable(bool sendHeight) const;
};
