/*
 * Runs the two half-time popups. The result popup fades in, and the end of that fade starts a
 * delayed fade out, both timed by the popup's lifetime. The team change popup needs Init before it
 * plays its fade and refreshes its scores and countdown four times a second.
 */
#include "battle/hud/popups/HalfTimePopups.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/hud/HUDHelpers.h"
#include "battle/hud/modes/HUDRoundMessages.h"
#include "engine/text/Format.h"
#include "engine/ui/LocalisedLabel.h"

namespace GameUI::Popups {

REGISTER(BombModeHalfResultPopup)
REGISTER(TeamChangePopup)

void BombModeHalfResultPopup::Fill(BattleTeam localPlayerTeam, BattleTeam winnerTeam, const GameScore& gameScore,
                                   float lifeTimeSec) {
  SetLifeTime(lifeTimeSec);
  _winnerTeamMsgPanel->Show(winnerTeam, localPlayerTeam, false);
  TeamViewPanel::FillBoth(*_myView, *_enemyView, localPlayerTeam, gameScore);
  // With a lifetime of 5 seconds the fade in takes 1. About 4 are then left, so the fade out waits
  // 2 and takes 1.5, ending half a second before the popup does.
  _alphaTween->SetDuration(lifeTimeSec * 0.2f);
  _alphaTween->SetDelay(0);
  Battle::HUD::Replay(_alphaTween);
}

void BombModeHalfResultPopup::OnFadeFinished() {
  // The check keeps the end of the fade out from starting another one.
  if (_alphaTween->IsForward()) {
    _alphaTween->SetDuration(SecondsLeft() * 0.3f + 0.3f);
    _alphaTween->SetDelay(SecondsLeft() * 0.5f);
    _alphaTween->PlayReverse();
  }
}

void TeamChangePopup::Init(BattleManager& battle) {
  _scoresPanel->Init(battle, battle.GameScore(), battle.RoomSettings(), battle.GameMode(), battle.LocalPlayer());
  _tabScorePanel->Init(battle.GameScore(), battle.GameMode(), battle.RoomSettings(),
                       static_cast<BattleTeam>(battle.LocalPlayer()->Team()));
  _isInited = true;
  // If the popup was enabled before Init, OnEnabled did nothing, so its work is made up for here.
  if (ActiveAndEnabled()) {
    OnEnabled();
  }
}

void TeamChangePopup::OnEnabled() {
  if (_isInited) {
    _alphaTween->PlayForward();
    StartRoutine(CountDown());
  }
}

void TeamChangePopup::OnDisabled() {
  Battle::HUD::Freeze(_alphaTween, 0);
}

engine::Routine TeamChangePopup::CountDown() {
  while (true) {
    _scoresPanel->UpdateFully();
    const int seconds = std::max(_scoresPanel->SecondsLeft(), 0);
    // 65 seconds read as 1:05.
    _toTeamSwapTimerLoc->Set("TIME", Format("{0}:{1:00}", seconds / 60, seconds % 60));
    co_await engine::Seconds(0.25f);
  }
}

}  // namespace GameUI::Popups
