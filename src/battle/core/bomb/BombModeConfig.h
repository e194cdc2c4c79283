#pragma once

#include <string>

#include "engine/realtime/Values.h"

// The server's settings of the bomb mode. All but the first two are milliseconds.
struct BombModeConfig {
  BombModeConfig() = default;
  // Throws BadCast when a value is missing or no int.
  explicit BombModeConfig(const engine::Table& table);

  int MinPlayers = 0;
  int CountRounds = 0;
  int WaitPlayers = 0;
  int WeaponSetup = 0;
  int BombPlacement = 0;
  int BombCountdown = 0;
  int BombEndRound = 0;
  int BombChangeTimePeriod = 0;
  int BombDeploymentTimePeriod = 0;
  int BombDefusionTimePeriod = 0;
  int BombExplosionTimePeriod = 0;
  int BombChangeTeam = 0;

  engine::Table ToHashtable() const;
  std::string ToText() const;
};
