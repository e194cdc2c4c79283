#pragma once

#include "engine/reflect/Enum.h"

// What killed a player.
NAMED_ENUM(KillerType, None = 0, Weapon = 1, Grenade_OLD = 2, BattleUnit = 3, Impact = 4, GameMode = 5, FallingDown = 6,
           Cheating = 7)
