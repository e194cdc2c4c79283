#pragma once

#include "engine/reflect/Enum.h"

namespace GameUI {

// What a container of the 3D viewer shows.
NAMED_ENUM(ContainedItemType, None = 0, Weapon = 1, Wear = 3, Grenade = 7, Character = 8, Boosters = 9, KillStreak = 10,
           WeaponPart = 11, WeaponUpgrade = 12)

}  // namespace GameUI
