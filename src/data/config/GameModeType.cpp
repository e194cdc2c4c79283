/*
 * Answers questions about a mode from its row in the traits table. A mode without a row counts as
 * neither kind, but still gets a mask.
 */
#include "data/config/GameModeType.h"

#include "data/config/GameModeTraits.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

using Traits = GameModeTraits;

bool GameModeTypeUtils::IsAllAgainstAllMode(GameModeType mode) {
  const Traits* traits = Traits::Of(mode);
  return traits != nullptr && traits->Enemies == Traits::Enemy::Everybody;
}

bool GameModeTypeUtils::IsTeamMode(GameModeType mode) {
  const Traits* traits = Traits::Of(mode);
  return traits != nullptr && traits->Enemies == Traits::Enemy::OtherTeam;
}

int GameModeTypeUtils::ConvertToMask(GameModeType mode) {
  if (const Traits* traits = Traits::Of(mode)) {
    return traits->Bit;
  }
  // The second numbering has no gaps and keeps the order of the bits, so the distance from its
  // first mode is the bit's place: BOMB_NEW gives 136 - 131 = 5, and 1 << 5 is 32, the bit of
  // BOMB.
  if (mode >= GameModeType::DEATHMATCH_NEW && mode <= GameModeType::PICK_WEAPON_NEW) {
    return 1 << (static_cast<int>(mode) - static_cast<int>(GameModeType::DEATHMATCH_NEW));
  }
  engine::Log::Error(
      Format("[GameModeTypeUtils.ConvertToMapGameMode] Unknown GameModeType={0}! TEAM_DEATHMATCH will be used as "
             "default!",
             mode));
  // The number can stand in for the mask because both are 2 for this mode.
  return static_cast<int>(GameModeType::TEAM_DEATHMATCH);
}

std::string GameModeTypeUtils::GameModeLocaliaztionTerm(GameModeType mode) {
  return Format("Modes/title_{0}", mode);
}
