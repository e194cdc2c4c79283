#pragma once

#include "battle/hud/scores/BaseHUDScores.h"
#include "ui/framework/popups/PopupInfo.h"

namespace GameUI::Popups {

// A popup over a running battle with a copy of the HUD's score panel, which it keeps up to date.
class BattleScoresPopup : public PopupInfo {
 public:
  void OnScoresBtnClicked();

 protected:
  // A tap on a panel that takes touches opens the score table.
  void InitScores(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
                  std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
                  const engine::Ref<FirstLookBattlePlayer>& localPlayer, bool takesTouches);
  void InitScores(BattleManager& battle);
  bool IsInited() const { return _gameScore != nullptr; }
  // Also each time that it comes back from under another popup.
  virtual void Refill();
  BattleTeam LocalPlayerTeam() const;

  void OnEnabled() override;
  void OnPhysicsStep() override;

  std::shared_ptr<GameScore> _gameScore;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;
  std::shared_ptr<BaseGameMode> _gameMode;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;

 private:
  void OnTeamScoreUpdated(BattleTeam team, int score);
  void OnTeamsScoresReset();

  engine::Ref<Battle::HUD::BaseHUDScores> _scoresPanel;

  COMPONENT(BattleScoresPopup, PopupInfo)
  FIELDS()
};

}  // namespace GameUI::Popups
