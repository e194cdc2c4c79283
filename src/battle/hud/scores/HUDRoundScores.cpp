/*
 * Draws battles in rounds: the marks of living players, and one panel at a time for the clock, the
 * bomb or the count of rounds. Events of the score refresh the marks, and events of the mode lead
 * to ShowPhase, which reads the present phase and picks the panel through SetViewState. The clock
 * itself is stepped from outside through the base class, with seconds that the mode supplies.
 */
#include "battle/hud/scores/HUDRoundScores.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/IBattleEventsManager.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/modes/PickWeaponMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/HUDHelpers.h"
#include "engine/text/Format.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "ui/framework/widgets/GUIHelper.h"

using namespace GameLogic::GameMods::Bomb;

namespace GameUI::Battle::HUD {

REGISTER(HUDBombScoresAlivePlayerItem)
REGISTER(HUDRoundScores)
REGISTER(HUDBombScores)
REGISTER(HUDPickWeaponScores)

void HUDRoundScores::Prepare(IBattleEventsManager& battleEventsMngr) {
  // The events pass different arguments, and none are needed: the marks are counted afresh from
  // the score each time.
  const auto update = [this](const auto&...) { UpdateAlivePlayers(); };
  _gameScore->OnAddPlayerEvent.Add(this, "alive", update);
  _gameScore->OnRemovePlayerEvent.Add(this, "alive", update);
  _gameScore->OnPlayerLeftTheBattleEvent.Add(this, "alive", update);
  _gameScore->OnPlayerDeathStateUpdatedEvent.Add(this, "alive", update);
  battleEventsMngr.OnSpawnPlayer.Add(this, &HUDRoundScores::OnSpawnPlayer);
  UpdateAlivePlayers();
}

// He may have changed sides.
void HUDRoundScores::OnSpawnPlayer(const BattlePlayerRef& player, bool success) {
  if (success && player && player->IsLocalPlayer()) {
    UpdateFully();
  }
}

void HUDRoundScores::DrawScores() {
  HUDScores::DrawScores();
  UpdateAlivePlayers();
}

void HUDRoundScores::UpdateAlivePlayers() {
  const auto myTeam = _localPlayer ? static_cast<BattleTeam>(_localPlayer->Team()) : BattleTeam::None;
  FillAlivePlayers(*_blueTeamAlivePlayers, myTeam);
  // Without a side of his own both grids ask for None, and EnemyOf is not asked for an opponent of
  // None.
  FillAlivePlayers(*_redTeamAlivePlayers, myTeam == BattleTeam::None ? myTeam : EnemyOf(myTeam));
}

void HUDRoundScores::FillAlivePlayers(engine::Grid& grid, BattleTeam team) const {
  // A team that the score lacks counts as 0 alive, so its marks are all dark.
  const auto alive = _gameScore->HasTeam(team)
                         ? std::ranges::count(_gameScore->GetTeam(team).Players(), false, &ScorePlayer::IsDead)
                         : 0;
  // Half the room, rounded up: 9 or 10 players give 5 marks a team, however many have joined. With
  // 3 alive, the indices 0 to 2 are lit.
  GUIHelper::FillComplicatedGUIList<HUDBombScoresAlivePlayerItem>(
      grid.Owner(), (_roomSettings->MaxPlayers() + 1) / 2, true,
      [alive](int index, const engine::Ref<HUDBombScoresAlivePlayerItem>& mark) {
        mark->Fill(index < alive);
        mark->Owner().MoveToLast();
      });
  grid.Reposition();
}

void HUDRoundScores::SetViewState(ViewState state) {
  _timerPanel->SetActive(state == ViewState::Timer);
  _roundsProgressPanel->SetActive(state == ViewState::RoundsProgress);
  // A phase may begin with the very number that the last one showed, say 30. Without this
  // UpdateTimer would see no change and leave the newly shown panel with its old text.
  ForgetClock();
}

void HUDRoundScores::ShowRounds(int current, int total) {
  SetViewState(ViewState::RoundsProgress);
  _roundsProgress->SetText(Format("{0}/{1}", current, total));
}

// ---- the bomb mode

void HUDBombScores::Prepare(IBattleEventsManager& battleEventsMngr) {
  // A cast to a reference throws std::bad_cast for another mode, so this panel needs a
  // BombGameMode.
  auto& mode = dynamic_cast<BombGameMode&>(*_gameMode);
  mode.OnCurrentBombModeHasBeenChanged.Add(this, "phase", [this](BombModeState) { ShowPhase(); });
  // Only then the finished round is counted.
  mode.OnEndRoundStateActivated.Add(this, "phase", [this](BattleTeam, bool) { ShowPhase(); });
  // The events tell only of later changes, so the phase that already runs is shown by hand.
  ShowPhase();
  HUDRoundScores::Prepare(battleEventsMngr);
}

void HUDBombScores::ShowPhase() {
  const auto& mode = dynamic_cast<const BombGameMode&>(*_gameMode);
  switch (mode.CurrentBombModeState()) {
    case BombModeState::BombCountDown:
      return SetViewState(ViewState::Bomb);
    case BombModeState::KillEverybodyWeaponSetup:
    case BombModeState::EndRound:
    case BombModeState::ChangeTeam:
      return ShowRounds(mode.FinishedRoundsCount(), mode.BombModeConfig().CountRounds);
    default:
      return SetViewState(ViewState::Timer);
  }
}

void HUDBombScores::SetViewState(ViewState state) {
  // The base knows nothing of the bomb panel; for Bomb it turns both of its own panels off.
  HUDRoundScores::SetViewState(state);
  _bombPanel->SetActive(state == ViewState::Bomb);
}

// While the kits for the other side are chosen, that one counts.
bool HUDBombScores::IsDefender(BattleTeam team) const {
  const auto& mode = dynamic_cast<const BombGameMode&>(*_gameMode);
  const bool changesSides =
      mode.DoPlayersChangeSides() && mode.CurrentBombModeState() == BombModeState::KillEverybodyWeaponSetup;
  // The inequality flips the answer while sides change: Swat, true in the base, becomes true !=
  // true, which is false, and the other team becomes the defender.
  return HUDRoundScores::IsDefender(team) != changesSides;
}

int HUDBombScores::SecondsLeft() const {
  return dynamic_cast<const BombGameMode&>(*_gameMode).LeftSecToCurrentStateFinishing();
}

void HUDBombScores::DrawClock(int seconds) {
  HUDRoundScores::DrawClock(seconds);
  // SetViewState decides whether this panel is active. As a clock is drawn only for a new second,
  // the tween restarts once for each.
  if (_bombPanel->ActiveSelf()) {
    _bombCountdown->SetText(Format("{0:00}", seconds));
    Replay(_bombTweenAlpha);
  }
}

// ---- the pick-weapon mode

void HUDPickWeaponScores::Prepare(IBattleEventsManager& battleEventsMngr) {
  auto& mode = dynamic_cast<PickWeaponMode&>(*_gameMode);
  // One handler serves all five events, because ShowPhase takes the state from the mode and not
  // from the event.
  const auto show = [this](const auto&...) { ShowPhase(); };
  mode.OnWarmupStartedEvent.Add(this, "phase", show);
  mode.OnEquipmentChoosingStartedEvent.Add(this, "phase", show);
  mode.OnRoundStartedEvent.Add(this, "phase", show);
  mode.OnEndRoundStartedEvent.Add(this, "phase", show);
  mode.OnTeamSwappinStartedEvent.Add(this, "phase", show);
  ShowPhase();
  HUDRoundScores::Prepare(battleEventsMngr);
}

void HUDPickWeaponScores::ShowPhase() {
  const auto& mode = dynamic_cast<const PickWeaponMode&>(*_gameMode);
  using enum PickWeaponMode::ModeState;
  if (mode.CurrentState() == EquipmentChoosing || mode.CurrentState() == EndRound) {
    ShowRounds(mode.CurrentRound(), mode.TotalRounds());
  } else {
    SetViewState(ViewState::Timer);
  }
}

int HUDPickWeaponScores::SecondsLeft() const {
  return dynamic_cast<const PickWeaponMode&>(*_gameMode).LeftSecToCurrentStateFinishing();
}

}  // namespace GameUI::Battle::HUD
