/*
 * Keeps the rules of the game modes in one constant table and finds the row of a mode in it.
 * Callers share the rows through a pointer, own nothing, and have to check it for null.
 */
#include "data/config/GameModeTraits.h"

#include <algorithm>

#include "data/config/StaticAndConstItems.h"

const GameModeTraits* GameModeTraits::Of(GameModeType mode) {
  using enum GameModeType;
  using Levels = StaticAndConstItems;
  // Built at the first call and kept until the program ends, so a returned pointer stays valid.
  // Fields that a row leaves out keep the struct's defaults: TEAM_DEATHMATCH names no limits and
  // so offers 2000, 3000 and 4000.
  static const GameModeTraits modes[] = {
      {.Mode = NONE, .ShownLevel = 1},
      {.Mode = DEATHMATCH,
       .Bit = 1,
       .Enemies = Enemy::Everybody,
       .Level = Levels::DM_GAME_MODE_NEED_LVL,
       .Limits = PossibleFragsLimits_Deathmatch},
      {.Mode = TEAM_DEATHMATCH, .Bit = 2, .Enemies = Enemy::OtherTeam, .ShownLevel = 10, .HasFront = true},
      {.Mode = CAPTURE_THE_FLAG,
       .Bit = 4,
       .Enemies = Enemy::OtherTeam,
       .State = Stage::Planned,
       .Limits = PossibleFragsLimits_CaptureFlag},
      {.Mode = CONTROL_POINTS,
       .Bit = 8,
       .Enemies = Enemy::OtherTeam,
       .Level = Levels::CONTROL_POINT_GAME_MODE_NEED_LVL,
       .HasFront = true},
      {.Mode = DEATHMATCH_KNIVES,
       .Bit = 16,
       .Enemies = Enemy::Everybody,
       .Level = Levels::DM_KNIFE_GAME_MODE_NEED_LVL,
       .IsOnlyByChoice = true,
       .Limits = PossibleFragsLimits_KnifeDeathmatch},
      {.Mode = BOMB, .Bit = 32, .Enemies = Enemy::OtherTeam, .Level = Levels::BOMB_GAME_MODE_NEED_LVL},
      {.Mode = GUN_GAME,
       .Bit = 64,
       .Enemies = Enemy::Everybody,
       .Level = Levels::GUNGAME_GAME_MODE_NEED_LVL,
       .IsOnlyByChoice = true,
       .RoundDurations = PossibleRoundDurations_GunGame},
      {.Mode = PICK_WEAPON,
       .Bit = 128,
       .Enemies = Enemy::OtherTeam,
       .State = Stage::Trial,
       .Level = Levels::DEATHMATCH_PICK_WEAPON_MODE_NEED_LVL},
      {.Mode = TUTORIAL, .Bit = 254, .State = Stage::Apart},
  };
  // A mode without a row, such as DEATHMATCH_NEW, yields the end of the array, which must not be
  // read and so becomes null.
  const GameModeTraits* found = std::ranges::find(modes, mode, &GameModeTraits::Mode);
  return found == std::end(modes) ? nullptr : found;
}
