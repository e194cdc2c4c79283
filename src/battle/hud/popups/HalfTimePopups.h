#pragma once

#include "battle/hud/popups/TimedPopup.h"
#include "battle/hud/scores/HUDRoundScores.h"
#include "battle/hud/scores/TabScorePanelView.h"

namespace GameUI::Battle::HUD {
class HUDWinnerTeamMsgPanel;
}

// Half-time in the bomb and the pick-weapon mode.
namespace GameUI::Popups {

// The winner of the last round of the first half, and the rounds that both teams have won. It fades in and out.
class BombModeHalfResultPopup : public TimedPopup {
 public:
  void Fill(BattleTeam localPlayerTeam, BattleTeam winnerTeam, const GameScore& gameScore, float lifeTimeSec);
  void OnFadeFinished();

 private:
  engine::Ref<Battle::HUD::HUDWinnerTeamMsgPanel> _winnerTeamMsgPanel;
  engine::Ref<engine::AlphaTween> _alphaTween;
  engine::Ref<TeamViewPanel> _myView;
  engine::Ref<TeamViewPanel> _enemyView;

  COMPONENT(BombModeHalfResultPopup, TimedPopup)
  FIELDS(_winnerTeamMsgPanel, _alphaTween, _myView, _enemyView)
  METHODS(OnFadeFinished)
};

// The score table while the teams change sides. Each mode's template holds that mode's score panel.
class TeamChangePopup : public PopupInfo {
 public:
  void Init(BattleManager& battle);
  void Fill() { _tabScorePanel->Fill(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Routine CountDown();

  engine::Ref<engine::AlphaTween> _alphaTween;
  engine::Ref<TMTabScorePanelView> _tabScorePanel;
  engine::Ref<engine::LocalisedParams> _toTeamSwapTimerLoc;
  engine::Ref<Battle::HUD::HUDRoundScores> _scoresPanel;
  bool _isInited = false;

  COMPONENT(TeamChangePopup, PopupInfo)
  FIELDS(_alphaTween, _tabScorePanel, _toTeamSwapTimerLoc, _scoresPanel)
};

}  // namespace GameUI::Popups
