#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// With the first nothing remote moves; the last also catches up with the newest sample when no newer one comes.
NAMED_ENUM_OF(NetworkInterpolationMode, std::uint8_t, BEZIER_LINEAR_IN = 1, SMOOTH_LINEAR_IN = 2,
              SMOOTH_LINEAR_IN_EX = 3)

// How moves are sent and shown. The room's settings set it.
struct NetworkDev {
  // Milliseconds that must pass between two moves of the local player.
  inline static int TPS = 100;
  // Milliseconds by which remote players are drawn even further in the past.
  inline static int DelayValue = 0;
  inline static NetworkInterpolationMode InterpolationMode = NetworkInterpolationMode::SMOOTH_LINEAR_IN_EX;
  inline static bool Remote_Animation = true;
  inline static bool Remote_Animation_Send = true;
  inline static bool Destroy_Geometry = false;
};
