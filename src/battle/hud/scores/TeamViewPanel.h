#pragma once

#include "battle/hud/BattleTypes.h"
#include "engine/core/Component.h"
#include "engine/math/Colour.h"

namespace GameUI {

// The emblem and the points of one team, in the colour of the own side or of the enemy.
class TeamViewPanel : public engine::Component {
 public:
  void Fill(bool isItCT, bool isLocalPlayerTeam, int score);
  // Both sides, from the score.
  static void FillBoth(TeamViewPanel& myView, TeamViewPanel& enemyView, BattleTeam myTeam, const GameScore& score);

 private:
  engine::Ref<engine::SpriteWidget> _ctSprite;
  engine::Ref<engine::SpriteWidget> _tSprite;
  engine::Ref<engine::Label> _scoreLabel;
  engine::Colour _localPlayerTeamLabelColor = engine::Colour::FromBytes(76, 195, 255);
  engine::Colour _enemyLabelColor = engine::Colour::FromBytes(255, 106, 89);

  COMPONENT(TeamViewPanel, engine::Component)
  FIELDS(_ctSprite, _tSprite, _scoreLabel, _localPlayerTeamLabelColor, _enemyLabelColor)
};

// Terror for Swat, and Swat for anything else.
BattleTeam EnemyOf(BattleTeam team);
// By the local user's line; Swat without one.
BattleTeam LocalUserTeam(const GameScore& score);

}  // namespace GameUI
