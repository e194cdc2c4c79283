/*
 * Refills the spectator popup together with the view of the round's winner.
 */
#include "battle/hud/popups/WaitingForEndOfRoundPopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/LocalisedLabel.h"
#include "engine/ui/Pictures.h"

namespace GameUI::Popups {

REGISTER(WaitingForEndOfRoundPopup)

void WaitingForEndOfRoundPopup::Refill() {
  SpectatorPopup::Refill();
  // The mode is dereferenced, so _gameMode must be set before this.
  _winnerView->Follow(*_gameMode, LocalPlayerTeam(), false);
}

}  // namespace GameUI::Popups
