#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// From PartiallyReloadedAndCanMadeShot on, each state belongs to one kind of weapon; Bolt may follow any reload.
NAMED_ENUM_OF(WeaponState, std::uint8_t, None = 0, SwitchingToThis = 1, ReadyToShooting = 2, Shooting = 3,
              ReloadingStarting = 4, Reloading = 5, PartiallyReloadedAndCanMadeShot = 6,
              WaitingForPartialReloadingContinuing = 7, TargetReady = 8, Bolt = 9, ReadyShotDelay = 10,
              LaunchingKnife = 11, KnifeIsInAction = 12, KnifeIsShooting = 13)
