#pragma once

#include <optional>
#include <string>

#include "engine/math/Vectors.h"
#include "engine/realtime/Values.h"

// One point of a helicopter's path, as the battle server sends it.
struct CopterWaypoint {
  engine::Vec3 Position;
  engine::Vec3 LeftTangent;
  engine::Vec3 RightTangent;

  // None when one of the three is missing, or is no vector.
  static std::optional<CopterWaypoint> TryToCreate(const engine::Parameters& data);
  std::string ToText() const;
};
