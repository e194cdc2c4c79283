#pragma once

#include "data/config/GameModeType.h"

class Map;
namespace GameUI {
enum class WindowType;
}

// What a player may use at which level.
class AccessLimiter {
 public:
  // Administrators get no exception.
  static bool IsMapAccessible(const Map& map, int playerLevel, bool isAdmin);
  static bool IsGameModeAccessible(GameModeType mode, int playerLevel);
  // Also tells the level that it takes; 0 for modes that are open to all or to nobody.
  static bool IsGameModeAccessible(GameModeType mode, int playerLevel, int& neededLevel);
  // The level that a locked mode shows.
  static int GetGameModeNeededLvl(GameModeType mode);
  static bool IsGameModeUnderDevelopment(GameModeType mode);
  // The level stays as it was for windows that are open to all.
  static bool IsWindowAccessible(GameUI::WindowType type, int playerLevel, int& neededLvl);
};
