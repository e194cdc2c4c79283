/*
 * Shows the bomb mode's warm-up countdown, its round announcement and the winner of a round. The
 * warm-up and round panels share one object, and showing either first hides both and stops the
 * timer. The countdown is a routine that polls the mode, and it is started again whenever the
 * object is enabled.
 */
#include "battle/hud/modes/HUDRoundMessages.h"

#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/HUDHelpers.h"
#include "engine/ui/Label.h"
#include "engine/ui/LocalisedLabel.h"
#include "network/realtime/battle/BattleTeam.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDWarmupMessage)
REGISTER(HUDWinnerTeamMsgPanel)

namespace {

constexpr int BE_READY_SECONDS = 3;

}  // namespace

void HUDWarmupMessage::Init(const std::shared_ptr<BaseGameMode>& gm) {
  // Another mode gives null, and StartTimer then starts no countdown.
  _gm = std::dynamic_pointer_cast<GameLogic::GameMods::Bomb::BombGameMode>(gm);
}

void HUDWarmupMessage::ShowAsWarmup() {
  Hide();
  _warmingUpPanel._mainGO->SetActive(true);
  StartTimer();
}

void HUDWarmupMessage::ShowAsRoundBeginning(int currentRound, int totalRounds) {
  Hide();
  _roundBeginningPanel._panelGO->SetActive(true);
  _roundBeginningPanel._params->Set("CURRENT", std::to_string(currentRound));
  _roundBeginningPanel._params->Set("TOTAL", std::to_string(totalRounds));
  Replay(_tweenAlpha);
}

void HUDWarmupMessage::Hide() {
  StopRoutine(_timer);
  _warmingUpPanel._mainGO->SetActive(false);
  _roundBeginningPanel._panelGO->SetActive(false);
}

void HUDWarmupMessage::OnEnabled() {
  // Picks up a warm-up that was asked for while the HUD was hidden, when StartTimer had declined
  // to run.
  StartTimer();
}

void HUDWarmupMessage::StartTimer() {
  // Stops the old routine first, so that two never run side by side.
  StopRoutine(_timer);
  if (_gm && Owner().ActiveInHierarchy() && _warmingUpPanel._mainGO->ActiveSelf()) {
    _timer = StartRoutine(RunTimer());
  }
}

engine::Routine HUDWarmupMessage::RunTimer() {
  while (true) {
    // A state that has run over would give a negative number, so it is held at 0. With 4 seconds
    // left the warm-up panel shows, and from 3 down the be-ready one.
    const int seconds = std::max(_gm->LeftSecToCurrentStateFinishing(), 0);
    _warmingUpPanel._warmupPanel->SetActive(seconds > BE_READY_SECONDS);
    _warmingUpPanel._beReadyPanel->SetActive(seconds <= BE_READY_SECONDS);
    _warmingUpPanel._warmingUpTimerLabelParams->Set("TIME", std::to_string(seconds));
    _warmingUpPanel._countingDownLabel->SetText(std::to_string(seconds));
    // The loop has no exit of its own; StopRoutine ends it.
    co_await engine::Seconds(0.1f);
  }
}

void HUDWinnerTeamMsgPanel::Show(BattleTeam winnerTeam, BattleTeam localPlayerTeam, bool hard) {
  if (!_background || !_locLabel) {
    return;
  }
  if (winnerTeam == BattleTeam::None) {
    Hide();
    return;
  }
  Owner().SetActive(true);
  // The colour depends on the viewer, the text on the winner: when Swat wins, both teams read the
  // same line, but only Swat players see it in blue.
  _background->SetColour(winnerTeam == localPlayerTeam ? _blueTeamWinBackColor : _redTeamWinBackColor);
  _locLabel->SetTerm(winnerTeam == BattleTeam::Swat ? "Battlescreens/txtSwatWonRound"
                                                    : "Battlescreens/txtTerrorWonRound");
  // The object is on but something above it is off, so the choice is left for OnEnabled.
  if (!Owner().ActiveInHierarchy()) {
    _playTweenAlphaOnEnable = !hard;
  } else if (hard) {
    Replay(_tweenAlpha);
  } else if (_tweenAlpha) {
    Freeze(_tweenAlpha, 1);
  }
}

void HUDWinnerTeamMsgPanel::OnEnabled() {
  // Reading the flag also clears it, so the fade plays once and not at each later enabling.
  if (std::exchange(_playTweenAlphaOnEnable, false)) {
    Replay(_tweenAlpha);
  }
}

}  // namespace GameUI::Battle::HUD
