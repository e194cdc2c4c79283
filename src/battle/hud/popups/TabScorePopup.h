#pragma once

#include "battle/hud/popups/BattleScoresPopup.h"
#include "battle/hud/scores/TabScorePanelView.h"

namespace GameUI::Popups {

// The score table over a battle. Each form has a template and a popup type of its own.
class TabScorePopup : public BattleScoresPopup {
 public:
  static constexpr const char* CLOSED_BY_USER = "CLOSED_BY_USER";

  void Init(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
            std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
            const engine::Ref<FirstLookBattlePlayer>& localPlayer);
  void OnCloseBtnClicked() override { Destroy(CLOSED_BY_USER); }

 protected:
  void Refill() override;

 private:
  engine::Ref<TabScorePanelView> _tabScoresPanel;

  COMPONENT(TabScorePopup, BattleScoresPopup)
  FIELDS(_tabScoresPanel)
  METHODS(OnCloseBtnClicked)
};

}  // namespace GameUI::Popups
