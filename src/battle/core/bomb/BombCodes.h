#pragma once

#include <cstdint>

#include "engine/reflect/Enum.h"

// The steps of a round.
NAMED_ENUM_OF(BombModeState, std::uint8_t, Load = 1, WaitForPlayers = 2, KillEverybodyWeaponSetup = 3,
              BombPlacement = 4, BombCountDown = 5, EndRound = 6, ChangeTeam = 7)

// What an update of the mode tells, or a player asks for.
NAMED_ENUM_OF(BombEventType, std::uint8_t, Captured = 1, Droped = 2, Resetted = 3, UpdateMode = 4, DropRequest = 5,
              DeploymentStart = 6, DeploymentInterupt = 7, DeploymentFinish = 8, DefusionStart = 9,
              DefusionInterupt = 10, DefusionFinish = 11, Exploded = 12, BombPlantIn = 13, BombPlantOut = 14)

// Deployment and Defusion last while somebody is at it; Activated is planted.
NAMED_ENUM(BombState, None = 0, Captured = 1, Droped = 2, Deployment = 3, Defusion = 4, Activated = 5, Disactivated = 6,
           Exploded = 7)

// Why the server refuses to begin a plant or a defusal.
NAMED_ENUM_OF(BombErrorCode, std::int16_t, None = 0, SystemError = -1, PlayerIsNull = -2, IncorrectState = -3,
              IncorrectDistance = -4)

NAMED_ENUM_OF(TarskBombKeys, std::uint8_t, None = 0, BombData = 1, BombEventType = 2, BombState = 4, BombPointIndex = 5,
              BombPointPosition = 6, BombPointSize = 7, BombActivationTime = 8, BombTransform = 9, BombBearer = 10,
              BombPoints = 11, Bomb = 12, BombRoundCount = 13, BombTimeout = 14, BombChangeTime = 15,
              BombDefusionTime = 16, BombDeploymentTime = 17, BombExplostionTime = 18, MinPlayers = 19,
              WaitPlayersTime = 21, WeaponSetupTime = 22, BombPlacementTime = 23, BombCountdownTime = 24,
              BombChangeTimePeriod = 25, BombDeploymentTimePeriod = 26, BombDefusionTimePeriod = 27,
              BombExplosionTimePeriod = 28, BombConfiguration = 29, BombEndRound = 30, StateFinishTime = 31,
              BombTeamRoundWins = 32, BombExplosionRadius = 33, BombTeamRoundWinnerTeam = 34, BombChangeTeam = 35,
              ErrorCode = 36)
