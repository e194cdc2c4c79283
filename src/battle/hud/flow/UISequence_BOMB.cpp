/*
 * Feeds the phases of the bomb mode into the round handling of the base class. Entering play finds
 * the mode object, listens to its events and then acts once on the phase already running, as the
 * events tell only of later changes. Without a mode object the questions about the phase answer no
 * or 0.
 */
#include "battle/hud/flow/UISequence_BOMB.h"

#include "battle/core/BattleManager.h"
#include "battle/core/bomb/BombGameMode.h"

using namespace GameLogic::GameMods::Bomb;

namespace GameUI::Battle::UISequences {

void UISequence_BOMB::ProcessPlayState() {
  // Drops the handlers of an earlier call first, so that a second one doesn't leave them
  // registered twice.
  ForgetGameMode();
  _bombGameMode = std::dynamic_pointer_cast<BombGameMode>(_battleMngr.GameMode());
  if (!_bombGameMode) {
    throw engine::BadCast("The battle isn't one of the bomb mode");
  }
  _bombGameMode->OnWaitForPlayersStateActivated.Add(this, &UISequence_BOMB::OnPreparation);
  _bombGameMode->OnKillEverybodyWeaponSetupStateActivated.Add(this, &UISequence_BOMB::OnPreparation);
  _bombGameMode->OnBombPlacementStateActivated.Add(this, &UISequence_BOMB::OnBombPlacement);
  _bombGameMode->OnEndRoundStateActivated.Add(this, &UISequence_BOMB::OnEndRound);
  _bombGameMode->OnChangeTeamStateActivated.Add(this, &UISequence_BOMB::OnChangeTeam);
  // Needs the mode pointer set above: the state is read through it without a check.
  ProcessBombModeCurrentState();
}

void UISequence_BOMB::ForgetGameMode() {
  // The exchange empties the member and keeps the mode alive in a local until its handlers are
  // removed. A second call finds null and does nothing. Each Add in ProcessPlayState needs its
  // Remove here.
  if (const std::shared_ptr<BombGameMode> mode = std::exchange(_bombGameMode, nullptr)) {
    mode->OnWaitForPlayersStateActivated.Remove(this, &UISequence_BOMB::OnPreparation);
    mode->OnKillEverybodyWeaponSetupStateActivated.Remove(this, &UISequence_BOMB::OnPreparation);
    mode->OnBombPlacementStateActivated.Remove(this, &UISequence_BOMB::OnBombPlacement);
    mode->OnEndRoundStateActivated.Remove(this, &UISequence_BOMB::OnEndRound);
    mode->OnChangeTeamStateActivated.Remove(this, &UISequence_BOMB::OnChangeTeam);
  }
}

// For who joins in the middle of it.
void UISequence_BOMB::ProcessBombModeCurrentState() {
  switch (_bombGameMode->CurrentBombModeState()) {
    case BombModeState::Load:
      return;
    case BombModeState::WaitForPlayers:
    case BombModeState::KillEverybodyWeaponSetup:
      return OnPreparationStarted();
    // Even while spawning is open, who joins in this phase only watches, for WatchRound sends no
    // spawn request.
    case BombModeState::BombPlacement:
    case BombModeState::BombCountDown:
    case BombModeState::EndRound:
    case BombModeState::ChangeTeam:  // he has joined his new side, and doesn't change
      return WatchRound();
  }
}

bool UISequence_BOMB::IsWarmup() const {
  return _bombGameMode && _bombGameMode->CurrentBombModeState() == BombModeState::WaitForPlayers;
}

bool UISequence_BOMB::IsRoundOpen() const {
  // BombCountDown doesn't count as open, so from that state on spawn requests are refused.
  return _bombGameMode && _bombGameMode->CurrentBombModeState() == BombModeState::BombPlacement;
}

int UISequence_BOMB::LeftSecToCurrentStateFinishing() const {
  return _bombGameMode ? _bombGameMode->LeftSecToCurrentStateFinishing() : 0;
}

}  // namespace GameUI::Battle::UISequences
