#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// In the bomb mode Terror plants and Swat defuses.
NAMED_ENUM_OF(BattleTeam, std::uint8_t, Swat = 1, Terror = 2, None = 255)
