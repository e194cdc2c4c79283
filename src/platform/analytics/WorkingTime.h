#pragma once

#include "engine/reflect/Enum.h"

// How long a player waited for a battle.
NAMED_ENUM(WorkingTime, None = 0, Less15Sec = 15, Less30Sec = 30, Less45Sec = 45, Less60Sec = 60, More60Sec = 61)
