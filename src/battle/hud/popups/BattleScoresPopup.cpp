/*
 * Gives a popup its own copy of the HUD's score panel and keeps it current. InitScores stores the
 * battle's objects, creates the copy and subscribes to the score events; after that, team scores
 * arrive by event, the timer is refreshed on each physics step, and everything is refilled when
 * the popup is enabled again. Without a HUD there is no copy, and the popup works on without one.
 */
#include "battle/hud/popups/BattleScoresPopup.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/BattleUIManager.h"

namespace GameUI::Popups {

using Battle::BattleUIManager;

REGISTER(BattleScoresPopup)

void BattleScoresPopup::InitScores(BattleManager& battle) {
  InitScores(battle, battle.GameScore(), battle.RoomSettings(), battle.GameMode(), battle.LocalPlayer(), true);
}

void BattleScoresPopup::InitScores(IBattleEventsManager& battleEventsMngr, std::shared_ptr<GameScore> gameScore,
                                   std::shared_ptr<RoomSettingsResponse> roomSettings,
                                   std::shared_ptr<BaseGameMode> gameMode,
                                   const engine::Ref<FirstLookBattlePlayer>& localPlayer, bool takesTouches) {
  // A second call would make another panel and subscribe twice. The stored score is the mark of a
  // finished call, so gameScore must not be null.
  if (IsInited()) {
    return;
  }
  _gameScore = std::move(gameScore);
  _roomSettings = std::move(roomSettings);
  _gameMode = std::move(gameMode);
  _localPlayer = localPlayer;
  const auto ui = BattleUIManager::Instance();
  _scoresPanel = ui && ui->HUD() ? ui->HUD()->InstantiateHUDScoresPanelCopy(Owner(), !takesTouches) : nullptr;
  if (!_scoresPanel) {
    // The popup counts as initialised from here on, though it has no panel. It also stays
    // unsubscribed, which is why the score handlers can use the panel without a check.
    return;
  }
  _scoresPanel->Init(battleEventsMngr, _gameScore, _roomSettings, _gameMode, _localPlayer);
  if (takesTouches) {
    _scoresPanel->SetOnClickHandler([this] { OnScoresBtnClicked(); });
  }
  _gameScore->OnUpdateTeamScoreEvent.Add(this, &BattleScoresPopup::OnTeamScoreUpdated);
  _gameScore->OnTeamsScoresHasBeenResetedEvent.Add(this, &BattleScoresPopup::OnTeamsScoresReset);
}

void BattleScoresPopup::OnEnabled() {
  // It may come back once more while a battle that was left closes its popups.
  if (IsInited() && _localPlayer && BattleUIManager::Instance()) {
    // The first enabling may come before InitScores, when there is nothing to fill yet.
    Refill();
  }
}

void BattleScoresPopup::Refill() {
  if (_scoresPanel) {
    _scoresPanel->UpdateFully();
  }
}

void BattleScoresPopup::OnPhysicsStep() {
  if (_scoresPanel) {
    _scoresPanel->UpdateTimer();
  }
}

BattleTeam BattleScoresPopup::LocalPlayerTeam() const {
  // Needs the local player, so derived popups may call it only after InitScores was given one.
  return static_cast<BattleTeam>(_localPlayer->Team());
}

void BattleScoresPopup::OnTeamScoreUpdated(BattleTeam team, int score) {
  _scoresPanel->UpdateTeamScore(team, score);
}

void BattleScoresPopup::OnTeamsScoresReset() {
  // The reset event carries no scores, so both teams are set to 0 through the usual handler.
  OnTeamScoreUpdated(BattleTeam::Swat, 0);
  OnTeamScoreUpdated(BattleTeam::Terror, 0);
}

void BattleScoresPopup::OnScoresBtnClicked() {
  if (const auto ui = BattleUIManager::Instance()) {
    ui->ShowTabScorePopup();
  }
}

}  // namespace GameUI::Popups
