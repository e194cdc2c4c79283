#include "battle/avatar/players/FirstLookBattlePlayer.h"

#include "battle/units/boosters/BoosterController.h"

REGISTER(FirstLookBattlePlayer)

void FirstLookBattlePlayer::CustomUpdate() {
  if (_impactController) {
    _impactController->UpdateController();
  }
}
