/*
 * Draws both teams' points beside the clock. DrawScores settles which team is whose and keeps it,
 * so that UpdateTeamScore can later send a single team's points to the right view.
 */
#include "battle/hud/scores/HUDScores.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/core/score/GameScore.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "matchmaking/RoomSettingsResponse.h"

namespace GameUI::Battle::HUD {

REGISTER(HUDScores)
REGISTER(HUDControlPointScores)

void HUDScores::DrawScores() {
  _myTeam = static_cast<BattleTeam>(_localPlayer->Team());
  _enemyTeam = _gameMode->IsAllAgainstAllMode() ? _myTeam : EnemyOf(_myTeam);
  DrawPoints(true, _gameScore->GetTeamPoints(_myTeam));
  DrawPoints(false, _gameScore->GetTeamPoints(_enemyTeam));
}

void HUDScores::UpdateTeamScore(BattleTeam team, int score) {
  if (team == _myTeam || team == _enemyTeam) {
    DrawPoints(team == _myTeam, score);
  }
}

void HUDScores::DrawPoints(bool isMyTeam, int points) {
  (isMyTeam ? _myTeamView : _enemyTeamView)->Fill(IsDefender(isMyTeam ? _myTeam : _enemyTeam), isMyTeam, points);
}

// A second that has begun counts.
int HUDScores::SecondsLeft() const {
  // Rounds up: 1 ms and 1000 ms both give 1, while 1001 ms give 2.
  return static_cast<int>((ClockMilliseconds(_timeOverDelay + 1) + 999) / 1000);
}

void HUDControlPointScores::DrawPoints(bool isMyTeam, int points) {
  HUDScores::DrawPoints(isMyTeam, points);
  // At least 1, so a room without a limit does not divide by zero. With a limit of 40, 30 points
  // fill 0.75 of the bar.
  const int goal = std::max<int>(_roomSettings->FragLimit(), 1);
  (isMyTeam ? _blueTeamProgressBar : _redTeamProgressBar)
      ->SetValue(static_cast<float>(points) / static_cast<float>(goal));
}

}  // namespace GameUI::Battle::HUD
