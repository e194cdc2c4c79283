#pragma once

#include "battle/hud/scores/BaseHUDScores.h"
#include "battle/hud/scores/TeamViewPanel.h"
#include "network/realtime/battle/BattleTeam.h"

namespace GameUI::Battle::HUD {

// The points of both teams beside the clock.
class HUDScores : public BaseHUDScores {
 public:
  // Nothing before the scores were drawn once.
  void UpdateTeamScore(BattleTeam team, int score) override;

 protected:
  void DrawScores() override;
  int SecondsLeft() const override;
  virtual void DrawPoints(bool isMyTeam, int points);
  // Which of the two emblems a team has.
  virtual bool IsDefender(BattleTeam team) const { return team == BattleTeam::Swat; }

  BattleTeam _myTeam = BattleTeam::None;
  BattleTeam _enemyTeam = BattleTeam::None;

 private:
  engine::Ref<TeamViewPanel> _myTeamView;
  engine::Ref<TeamViewPanel> _enemyTeamView;

  COMPONENT(HUDScores, BaseHUDScores)
  FIELDS(_myTeamView, _enemyTeamView)
};

// With a bar for each team's way to the goal.
class HUDControlPointScores : public HUDScores {
 protected:
  void DrawPoints(bool isMyTeam, int points) override;

 private:
  engine::Ref<engine::Slider> _blueTeamProgressBar;
  engine::Ref<engine::Slider> _redTeamProgressBar;

  COMPONENT(HUDControlPointScores, HUDScores)
  FIELDS(_blueTeamProgressBar, _redTeamProgressBar)
};

}  // namespace GameUI::Battle::HUD
