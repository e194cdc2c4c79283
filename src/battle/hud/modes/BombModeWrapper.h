#pragma once

#include "battle/hud/BattleTypes.h"

namespace GameUI::Battle::HUD {

// Turns the bomb's buttons into requests to the server.
class BombModeWrapper {
 public:
  static void DropBomb(BaseGameMode& gm, FirstLookBattlePlayer& p);
  // Planting for Terror, defusing for all others.
  static void StartBombAction(BaseGameMode& gm, FirstLookBattlePlayer& p);
  static void InterruptBombAction(BaseGameMode& gm, FirstLookBattlePlayer& p);
};

}  // namespace GameUI::Battle::HUD
