#include "data/config/GameModeType.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

bool GameModeTypeUtils::IsAllAgainstAllMode(GameModeType mode) {
  return mode == GameModeType::DEATHMATCH || mode == GameModeType::DEATHMATCH_KNIVES || mode == GameModeType::GUN_GAME;
}

bool GameModeTypeUtils::IsTeamMode(GameModeType mode) {
  return mode == GameModeType::TEAM_DEATHMATCH || mode == GameModeType::CAPTURE_THE_FLAG ||
         mode == GameModeType::CONTROL_POINTS || mode == GameModeType::BOMB || mode == GameModeType::PICK_WEAPON;
}

int GameModeTypeUtils::ConvertToMask(GameModeType mode) {
  const int number = static_cast<int>(mode);
  if ((number & (number - 1)) == 0 || mode == GameModeType::TUTORIAL) {
    return number;
  }
  if (mode >= GameModeType::DEATHMATCH_NEW && mode <= GameModeType::PICK_WEAPON_NEW) {
    return 1 << (number - static_cast<int>(GameModeType::DEATHMATCH_NEW));
  }
  engine::Log::Error(
      Format("[GameModeTypeUtils.ConvertToMapGameMode] Unknown GameModeType={0}! TEAM_DEATHMATCH will be used as "
             "default!",
             mode));
  return static_cast<int>(GameModeType::TEAM_DEATHMATCH);
}

std::string GameModeTypeUtils::GameModeLocaliaztionTerm(GameModeType mode) {
  return Format("Modes/title_{0}", mode);
}
