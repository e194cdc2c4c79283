/*
 * Shows the winner of a bomb round at once if it is known, and otherwise waits for the mode's
 * event.
 */
#include "battle/hud/popups/RoundWinnerView.h"

#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/modes/HUDRoundMessages.h"

namespace GameUI::Popups {

REGISTER(RoundWinnerView)

void RoundWinnerView::Follow(BaseGameMode& gameMode, BattleTeam localPlayerTeam, bool hard) {
  _winnerTeamMsgPanel->Hide();
  auto* mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode*>(&gameMode);
  if (mode == nullptr) {
    return;
  }
  const auto show = [=, this](BattleTeam winner, bool) { _winnerTeamMsgPanel->Show(winner, localPlayerTeam, hard); };
  // Removed by its key first, so that repeated calls leave at most one handler, and none with an
  // outdated team.
  mode->OnEndRoundStateActivated.Remove(this, "winner");
  if (mode->LastRoundWinnerTeam() != BattleTeam::None) {
    show(mode->LastRoundWinnerTeam(), false);
  } else {
    mode->OnEndRoundStateActivated.Add(this, "winner", show);
  }
}

}  // namespace GameUI::Popups
