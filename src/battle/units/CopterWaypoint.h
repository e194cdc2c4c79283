#pragma once

#include "engine/math/Vectors.h"

// One point of a helicopter's path, as the battle server sends it.
struct CopterWaypoint {
  engine::Vec3 Position;
  engine::Vec3 LeftTangent;
  engine::Vec3 RightTangent;
};
