#pragma once

#include "battle/hud/scores/TabScorePopupScrollItem.h"
#include "battle/hud/scores/TeamViewPanel.h"
#include "network/realtime/battle/BattleTeam.h"

namespace GameUI {

// The table of all players, in a battle and among its results. It never sorts: the score does. While it is shown it
// follows every change by itself.
class TabScorePanelView : public engine::Component {
 public:
  // Draws nothing yet.
  void Init(std::shared_ptr<GameScore> gameScore, std::shared_ptr<BaseGameMode> gameMode,
            std::shared_ptr<RoomSettingsResponse> roomSettings, BattleTeam localPlayerTeam);
  // The base draws the line with mode and map.
  virtual void Fill();
  // The headline of the results.
  virtual void FillBattleResultView() = 0;
  virtual void OnAddToFriendBtnClicked(TabScorePopupScrollItem& item);

 protected:
  void OnCreated() override;
  void OnEnabled() override;

  using Rows = std::vector<engine::Ref<TabScorePopupScrollItem>>;

  // The rows that are there are used again.
  Rows FillPlayersList(engine::Grid& grid, BattleTeam team);

  engine::Ref<engine::Label> _resultLabel;
  engine::Ref<engine::SpriteWidget> _resultLabelBackgroundSprite;

  std::shared_ptr<GameScore> _gameScore;
  std::shared_ptr<BaseGameMode> _gameMode;
  BattleTeam _localPlayerTeam = BattleTeam::None;

 private:
  engine::Routine ShowOwnRow();
  void FollowScore(bool follow);

  engine::Ref<engine::Label> _gameMode_MapName_Label;
  bool _isScrolledByHand = false;
  std::shared_ptr<RoomSettingsResponse> _roomSettings;

  COMPONENT(TabScorePanelView, engine::Component)
  FIELDS(_gameMode_MapName_Label, _resultLabel, _resultLabelBackgroundSprite)
};

// One list.
class DMTabScorePanelView : public TabScorePanelView {
 public:
  void Fill() override;
  void FillBattleResultView() override;

 protected:
  Rows _items;

 private:
  engine::Ref<engine::Grid> _grid;

  COMPONENT(DMTabScorePanelView, TabScorePanelView)
  FIELDS(_grid)
};

// One list, with the weapons of the ladder.
class GGTabScorePanelView : public DMTabScorePanelView {
 public:
  void Fill() override;

  COMPONENT(GGTabScorePanelView, DMTabScorePanelView)
  FIELDS()
};

// The own team on the blue side, the enemy on the red one.
class TMTabScorePanelView : public TabScorePanelView {
 public:
  void Fill() override;
  void FillBattleResultView() override;

 private:
  engine::Ref<engine::LocalisedLabel> _blueTeamNameLoc;
  engine::Ref<engine::LocalisedLabel> _redTeamNameLoc;
  engine::Ref<engine::Grid> _blueTeamListGrid;
  engine::Ref<engine::Grid> _redTeamListGrid;
  engine::Ref<TeamViewPanel> _myView;
  engine::Ref<TeamViewPanel> _enemyView;

  COMPONENT(TMTabScorePanelView, TabScorePanelView)
  FIELDS(_blueTeamNameLoc, _redTeamNameLoc, _blueTeamListGrid, _redTeamListGrid, _myView, _enemyView)
};

}  // namespace GameUI
