/*
 * Binds the bomb mode's events to the phase methods of RoundsUISequence and answers its questions
 * from the mode object.
 */
#pragma once

#include "battle/hud/flow/RoundsUISequence.h"

namespace GameLogic::GameMods::Bomb {
class BombGameMode;
}

namespace GameUI::Battle::UISequences {

// The rounds of the bomb mode.
class UISequence_BOMB : public RoundsUISequence {
 public:
  using RoundsUISequence::RoundsUISequence;

 protected:
  void ProcessPlayState() override;
  void ForgetGameMode() override;
  bool IsWarmup() const override;
  bool IsRoundOpen() const override;
  int LeftSecToCurrentStateFinishing() const override;
  const char* ReportTag() const override { return "BUIS"; }

 private:
  void ProcessBombModeCurrentState();
  // The number that comes with the event isn't used; the phase follows from which handler was
  // called.
  void OnPreparation(int) { OnPreparationStarted(); }
  void OnBombPlacement(int) { OnRoundStarted(); }
  void OnEndRound(BattleTeam winnerTeam, bool swapRound) { OnRoundEnded(winnerTeam, swapRound); }
  void OnChangeTeam(int) { ShowSwapTeamPopup(PopupType::BombModeChangingTeamPopup); }

  // Empty before ProcessPlayState and after ForgetGameMode, which is why the questions about the
  // phase test it.
  std::shared_ptr<GameLogic::GameMods::Bomb::BombGameMode> _bombGameMode;
};

}  // namespace GameUI::Battle::UISequences
