/*
 * Feeds the common score popup and its table panel from the same battle data, and refills both
 * together.
 */
#include "battle/hud/popups/TabScorePopup.h"

namespace GameUI::Popups {

REGISTER(TabScorePopup)

void TabScorePopup::Init(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
                         std::shared_ptr<RoomSettingsResponse> roomSettings, std::shared_ptr<BaseGameMode> gameMode,
                         const engine::Ref<FirstLookBattlePlayer>& localPlayer) {
  InitScores(battleEventsMngr, std::move(gameScore), std::move(roomSettings), std::move(gameMode), localPlayer, false);
  // The parameters were moved from in the call above, so the panel gets the stored members
  // instead.
  _tabScoresPanel->Init(_gameScore, _gameMode, _roomSettings, LocalPlayerTeam());
  Refill();
}

void TabScorePopup::Refill() {
  BattleScoresPopup::Refill();
  _tabScoresPanel->Fill();
}

}  // namespace GameUI::Popups
