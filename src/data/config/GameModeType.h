#pragma once

#include <cstdint>
#include <string>

#include "engine/reflect/Enum.h"

// As the servers number them. The ones with "NEW" stand for the same modes in a second numbering. Which bit a mode has
// in the mask of a map stands in GameModeTraits.
NAMED_ENUM_OF(GameModeType, std::uint8_t, NONE = 0, DEATHMATCH = 1, TEAM_DEATHMATCH = 2, CAPTURE_THE_FLAG = 4,
              CONTROL_POINTS = 8, DEATHMATCH_KNIVES = 16, BOMB = 32, GUN_GAME = 64, PICK_WEAPON = 128,
              DEATHMATCH_NEW = 131, TEAM_DEATHMATCH_NEW = 132, CAPTURE_THE_FLAG_NEW = 133, CONTROL_POINTS_NEW = 134,
              DEATHMATCH_KNIVES_NEW = 135, BOMB_NEW = 136, GUN_GAME_NEW = 137, PICK_WEAPON_NEW = 138, TUTORIAL = 254)

class GameModeTypeUtils {
 public:
  // A mode may be neither: the tutorial, none, and all of the second numbering.
  static bool IsAllAgainstAllMode(GameModeType mode);
  static bool IsTeamMode(GameModeType mode);
  // The mode's bit in the mask of a map.
  static int ConvertToMask(GameModeType mode);
  static std::string GameModeLocaliaztionTerm(GameModeType mode);
};
