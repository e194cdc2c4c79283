#pragma once

#include "engine/reflect/Enum.h"

// The look of a side; it has the number of its team.
NAMED_ENUM(SkinType, Swat = 1, Terror = 2, none = 255)
