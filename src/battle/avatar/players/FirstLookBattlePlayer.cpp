#include "battle/avatar/players/FirstLookBattlePlayer.h"


REGISTER(FirstLookBattlePlayer)

void FirstLookBattlePlayer::CustomUpdate() {
  if (_impactController) {
    _impactController->UpdateController();
  }
}
