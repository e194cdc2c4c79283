#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/config/GameModeType.h"

// What is true of a game mode wherever it is played. What a battle shows of it stands in battle/hud/modes/ModeHUD.cpp.
struct GameModeTraits {
  enum class Enemy { None, Everybody, OtherTeam };
  enum class Stage {
    Offered,  // in the menu
    Trial,    // in rooms that administrators found
    Planned,  // nowhere yet
    Apart     // the tutorial is no mode to choose
  };
  using Options = std::vector<std::int16_t>;

  inline static const Options PossibleRoundDurations_Default{1, 5, 10, 20};  // minutes
  inline static const Options PossibleRoundDurations_GunGame{10, 1};
  inline static const Options PossibleFragsLimits_Deathmatch{25, 30, 50};
  inline static const Options PossibleFragsLimits_KnifeDeathmatch{15};
  inline static const Options PossibleFragsLimits_CaptureFlag{5, 15, 20, 30};
  inline static const Options PossibleFragsLimits_ControlPoint{2000, 3000, 4000};

  GameModeType Mode{};
  int Bit = 0;  // in the masks of maps; quests, with two digits for theirs, can only name those below 100
  Enemy Enemies = Enemy::None;
  Stage State = Stage::Offered;
  int Level = 0;                  // from which on it is open; 0 = to all
  std::optional<int> ShownLevel;  // on its tile, where that isn't the level
  bool IsOnlyByChoice = false;    // who asks for any mode isn't sent there
  bool HasFront = false;          // its bots advance with their team, instead of going all over the map
  // What the founder of a room chooses from. Limits are kills of one player, or points of a team.
  Options Limits = PossibleFragsLimits_ControlPoint;
  Options RoundDurations = PossibleRoundDurations_Default;

  // None for the second numbering, and for numbers that name no mode.
  static const GameModeTraits* Of(GameModeType mode);
};
