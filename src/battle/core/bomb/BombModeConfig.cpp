/*
 * Moves the settings between the server's table and the struct. One list pairs each key with its
 * field, and both directions run through it, so a setting added there is read and written alike;
 * only the text for the log has its own list.
 */
#include "battle/core/bomb/BombModeConfig.h"

#include "battle/core/bomb/BombCodes.h"
#include "engine/text/Format.h"

namespace {

// Key and field names differ in places: the key BombChangeTime fills BombChangeTimePeriod, while
// the key that is itself called BombChangeTimePeriod isn't used here.
constexpr std::pair<TarskBombKeys, int BombModeConfig::*> SETTINGS[] = {
    {TarskBombKeys::MinPlayers, &BombModeConfig::MinPlayers},
    {TarskBombKeys::BombRoundCount, &BombModeConfig::CountRounds},
    {TarskBombKeys::WaitPlayersTime, &BombModeConfig::WaitPlayers},
    {TarskBombKeys::WeaponSetupTime, &BombModeConfig::WeaponSetup},
    {TarskBombKeys::BombPlacementTime, &BombModeConfig::BombPlacement},
    {TarskBombKeys::BombCountdownTime, &BombModeConfig::BombCountdown},
    {TarskBombKeys::BombEndRound, &BombModeConfig::BombEndRound},
    {TarskBombKeys::BombChangeTeam, &BombModeConfig::BombChangeTeam},
    {TarskBombKeys::BombChangeTime, &BombModeConfig::BombChangeTimePeriod},
    {TarskBombKeys::BombDefusionTime, &BombModeConfig::BombDefusionTimePeriod},
    {TarskBombKeys::BombDeploymentTime, &BombModeConfig::BombDeploymentTimePeriod},
    {TarskBombKeys::BombExplostionTime, &BombModeConfig::BombExplosionTimePeriod}};

}  // namespace

BombModeConfig::BombModeConfig(const engine::Table& table) {
  for (const auto& [key, field] : SETTINGS) {
    // The one optional setting: without it the field keeps its 0. Any other missing key throws,
    // and no object comes about.
    if (key != TarskBombKeys::BombChangeTeam || table.Has(key)) {
      this->*field = table.Get<int>(key);
    }
  }
}

engine::Table BombModeConfig::ToHashtable() const {
  engine::Table table;
  for (const auto& [key, field] : SETTINGS) {
    table[key] = this->*field;
  }
  return table;
}

std::string BombModeConfig::ToText() const {
  // The numbers refer to the arguments by position, so a new field needs its number and its
  // argument in the same place.
  return Format(
      "[BombModeConfig] MinPlayers={0}, CountRounds={1}, WaitPlayers={2}, WeaponSetup={3}, BombPlacement={4}, "
      "BombCountdown={5},BombEndRound={6}, BombChangeTimePeriod={7}, BombDeploymentTimePeriod={8}, "
      "BombDefusionTimePeriod={9}, BombExplosionTimePeriod={10}, BombChangeTeam={11}",
      MinPlayers, CountRounds, WaitPlayers, WeaponSetup, BombPlacement, BombCountdown, BombEndRound,
      BombChangeTimePeriod, BombDeploymentTimePeriod, BombDefusionTimePeriod, BombExplosionTimePeriod, BombChangeTeam);
}
