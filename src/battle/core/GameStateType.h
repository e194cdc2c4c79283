#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// The battle runs in Play only; Pause is its end.
NAMED_ENUM_OF(GameStateType, std::uint8_t, None = 0, Load = 1, Pause = 2, Play = 3)
