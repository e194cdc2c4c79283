/*
 * Draws the two teams' points and settles whose side is whose. FillBoth gives each panel its
 * emblem, colour and points from one team value, so the two can't show the same side.
 */
#include "battle/hud/scores/TeamViewPanel.h"

#include "battle/core/score/GameScore.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pictures.h"
#include "foundation/Utils.h"
#include "profile/LocalUser.h"

namespace GameUI {

REGISTER(TeamViewPanel)

void TeamViewPanel::Fill(bool isItCT, bool isLocalPlayerTeam, int score) {
  _ctSprite->SetEnabled(isItCT);
  _tSprite->SetEnabled(!isItCT);
  _scoreLabel->SetColour(isLocalPlayerTeam ? _localPlayerTeamLabelColor : _enemyLabelColor);
  _scoreLabel->SetText(Vexil::Utils::GetMoneyFormattedStr(score));
}

void TeamViewPanel::FillBoth(TeamViewPanel& myView, TeamViewPanel& enemyView, BattleTeam myTeam,
                             const GameScore& score) {
  // For Terror, the own panel gets the T emblem and the enemy panel the CT one, with the points of
  // Swat.
  myView.Fill(myTeam == BattleTeam::Swat, true, score.GetTeamPoints(myTeam));
  enemyView.Fill(myTeam != BattleTeam::Swat, false, score.GetTeamPoints(EnemyOf(myTeam)));
}

BattleTeam EnemyOf(BattleTeam team) {
  return ScoreTeam::GetOpositeTeamColor(static_cast<int>(team));
}

BattleTeam LocalUserTeam(const GameScore& score) {
  const GameScore::Entry entry = score.GetPlayer(LocalUser::UserID());
  // A user without an entry, such as one who isn't in the score, sees the table from the side of
  // Swat.
  return entry ? entry->Team() : BattleTeam::Swat;
}

}  // namespace GameUI
