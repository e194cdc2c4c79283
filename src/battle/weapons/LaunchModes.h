#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// What a weapon does when it "shoots": LAUNCH is a thrown knife.
NAMED_ENUM_OF(LaunchModes, std::uint8_t, SHOT = 0, LAUNCH = 1, BLOW = 2, SPIN = 5)
