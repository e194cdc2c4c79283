#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

NAMED_ENUM_OF(BattleUnitType, std::uint8_t, None = 0, Turret = 1, Copter = 2, Rocket = 3, Grenade = 4, RadioCar = 5,
              BombInBombGameMode = 6)

// Why a battle unit is no more.
NAMED_ENUM(DestroyReason, None = 0, Killed = 1, SuppressedByOtherUnit = 3, Timeout = 5, Self = 6, SelfBlown = 7,
           HasNoAmmo = 8)
