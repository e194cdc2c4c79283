/*
 * Follows the server through the rounds of the bomb mode. The first table from the server places
 * the bomb sites, fills the settings and puts the mode into its current state; later state updates
 * take the same way through ProcessBombModeStateUpdating, which stores the state and its end,
 * tells the listeners and does that state's own work. The settings must be there before a state is
 * processed, because half-time is worked out from them. Round wins wait in _unwrittenRoundWins
 * until the battle has a score, and a change of sides waits in _doPlayersChangeSides until the
 * next bomb placement.
 */
#include "battle/core/bomb/BombGameMode.h"

#include "battle/avatar/animation/ThirdLookPlayerAnimator.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/bomb/BombProcessors.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/core/movement/NetworkTransform.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"

namespace GameLogic::GameMods::Bomb {

using engine::Log;
using Keys = TarskBombKeys;

BombGameMode::BombGameMode(const engine::Ref<BattleManager>& battleMngr,
                           const engine::Ref<BattleNetworkManager>& battleNetMngr,
                           const engine::Ref<engine::Object>& parent)
    : ZonesGameMode(battleMngr, battleNetMngr, parent) {
  // Loads the model early, so that _bomb knows it from the start. The result can be ignored: each
  // later call of HasView tries again while there is none.
  HasView();
  if (const auto effect = engine::Assets::Load<engine::Object>("WeaponEffects/BombFlair")) {
    _bombDeployEffect = engine::Clone(effect, parent);
    HideDeployEffect();
  }
}

// The effect is cloned under the parent object, but the model is loaded without one, so it is
// destroyed here explicitly.
void BombGameMode::Clean() {
  if (_bombView) {
    engine::DestroyNow(_bombView->Owner());
  }
}

// For keys that must be there. Optional ones, such as the error code or the bearer of a dropped
// bomb, are looked up with Read or Has instead, so that their absence isn't logged as an error.
const engine::Value* BombGameMode::Need(const engine::Table& table, Keys key, std::string_view handler) {
  const engine::Value* value = table.Look(key);
  if (value == nullptr) {
    Log::Error(Format("[BombGameMode.{0}] Has no TarskBombKeys.{1} key!", handler, key));
  }
  return value;
}

// ---- the first state

void BombGameMode::InitializationData(const engine::Table& gameStateData) {
  ZonesGameMode::InitializationData(gameStateData);
  const engine::Table* modeData = gameStateData.Find<engine::Table>(TarskParameterKeys::GameModeData);
  if (modeData == nullptr) {
    Log::Error("[BombGameMode.InitializationData] Has no TarskBombKeys.GameModeData key!");
    return;
  }
  // The end of a round needs the settings.
  if (SpawnBombPoints(*modeData)) {
    ReadConfig(*modeData);
  }
  // Later the end of each round tells them.
  modeData->Read(Keys::BombRoundCount, _finishedRoundsCount);
  // Only kept for now: WriteRoundWins hands them over once there is a score, called by
  // OnScoreCreated or at the end of a round.
  modeData->Read(Keys::BombTeamRoundWins, _unwrittenRoundWins);
  ProcessBombModeStateUpdating(*modeData);
  // Who comes at half-time is on his new side already, and so are the points.
  _doPlayersChangeSides = false;
}

// Fails only when the list itself is missing or of another type. A single bad point is skipped by
// SpawnBombPoint, and the others still count.
bool BombGameMode::SpawnBombPoints(const engine::Table& modeData) {
  const engine::Value* points = Need(modeData, Keys::BombPoints, "InitializationData");
  if (points == nullptr) {
    return false;
  }
  if (!points->Is<std::vector<engine::Table>>()) {
    Log::Error("[BombGameMode.InitializationData] Hashtable[] bombPointsData is null!");
    return false;
  }
  for (const engine::Table& point : points->Get<std::vector<engine::Table>>()) {
    SpawnBombPoint(point);
  }
  // Large letters on the map, which only this mode needs.
  if (const auto signs = engine::Object::FindWithTag("BombSigns")) {
    signs->Child(0)->SetActive(true);
  }
  return true;
}

void BombGameMode::SpawnBombPoint(const engine::Table& point) {
  if (Need(point, Keys::BombPointIndex, "SpawnBombPoint") == nullptr) {
    return;
  }
  if (const engine::Value* position = Need(point, Keys::BombPointPosition, "SpawnBombPoint")) {
    const engine::Value* size = Need(point, Keys::BombPointSize, "SpawnBombPoint");
    // A missing size is logged but doesn't cost the site: it gets size 1. Without a position there
    // is no site at all.
    SpawnControlPoint(NetworkTransform::HashtableToVector3(position->Get<engine::Table>()),
                      size != nullptr ? size->Get<float>() : 1);
  }
}

void BombGameMode::ReadConfig(const engine::Table& modeData) {
  if (const engine::Value* table = Need(modeData, Keys::BombConfiguration, "InitializationData")) {
    // The constructor throws on a bad table. The assignment comes after it, so _config then keeps
    // its former values instead of half of the new ones.
    engine::Guarded([&] { _config = ::BombModeConfig(table->Get<engine::Table>()); });
    Log::Info(_config.ToText());
  }
}

// ---- rounds

void BombGameMode::ProcessBombModeStateUpdating(const engine::Table& modeData) {
  constexpr std::string_view HANDLER = "ProcessBombModeStateUpdating";
  const engine::Value* state = Need(modeData, Keys::BombState, HANDLER);
  const engine::Value* timeout = Need(modeData, Keys::BombTimeout, HANDLER);
  // Without a state in the table the mode falls back to waiting for players, and without a timeout
  // the finish time is 0.
  _currentBombModeState =
      state != nullptr ? static_cast<BombModeState>(state->Get<std::uint8_t>()) : BombModeState::WaitForPlayers;
  _stateFinishNetworkTimeMsec = timeout != nullptr ? timeout->Low<int>() : 0;
  Log::Info(Format("[BombGameMode.{0}] CurrentBombModeState={1}, _stateFinishNetworkTimeMsec={2}", HANDLER,
                   _currentBombModeState, _stateFinishNetworkTimeMsec));
  // Both fields are set by now, so listeners can already ask for the new state and the seconds
  // left.
  OnCurrentBombModeHasBeenChanged(_currentBombModeState);

  // Counted from the finish time, so a player who joins in the middle of a state gets what remains
  // of it, not its full length.
  const int secondsLeft = LeftSecToCurrentStateFinishing();
  switch (_currentBombModeState) {
    case BombModeState::Load:
      return OnLoadStateActivated(secondsLeft);
    case BombModeState::WaitForPlayers:
      return OnWaitForPlayersStateActivated(secondsLeft);
    case BombModeState::KillEverybodyWeaponSetup:
      OnKillEverybodyWeaponSetupStateActivated(secondsLeft);
      return ClearLastRound();
    case BombModeState::BombPlacement:
      _lastRoundWinnerTeam = BattleTeam::None;
      // The points follow the players to their new side.
      if (std::exchange(_doPlayersChangeSides, false)) {
        // The exchange clears the flag, so the points are swapped once per half-time and not in
        // every later round.
        _battleMngr->GameScore()->SwapTeamPoints();
      }
      return OnBombPlacementStateActivated(secondsLeft);
    case BombModeState::BombCountDown:
      return OnBombCountDownStateActivated(secondsLeft);
    case BombModeState::EndRound:
      return ProcessEndRoundState(modeData);
    case BombModeState::ChangeTeam:
      // Set before the event, so that its listeners already see DoPlayersChangeSides() as true.
      _doPlayersChangeSides = true;
      return OnChangeTeamStateActivated(secondsLeft);
  }
  Log::Error(Format("[BombGameMode.{0}] Unknown BombModeState={1}", HANDLER, _currentBombModeState));
}

// Takes away what the last round left on the map: the local player's bomb view, if he has a
// processor, and the shared model. A defused bomb lies there until then, unless it is picked up
// earlier.
void BombGameMode::ClearLastRound() {
  if (const std::shared_ptr<BaseBombProcessor>& processor = _battleMngr->LocalPlayer()->BombModeProcessor()) {
    processor->ForceHideView();
  }
  HideView();
  StopRemotePlayers();
}

void BombGameMode::StopRemotePlayers() const {
  for (const auto& [actorID, player] : _battleMngr->ThirdLookPlayers()) {
    if (player->ThirdLookMainAnimator()) {
      player->ThirdLookMainAnimator()->ResetCharacterSpeed();
    }
  }
}

void BombGameMode::ProcessEndRoundState(const engine::Table& modeData) {
  constexpr std::string_view HANDLER = "ProcessEndRoundState";
  const engine::Value* rounds = Need(modeData, Keys::BombRoundCount, HANDLER);
  _finishedRoundsCount = rounds != nullptr ? rounds->Get<int>() : 0;
  if (const engine::Value* wins = Need(modeData, Keys::BombTeamRoundWins, HANDLER)) {
    _unwrittenRoundWins = wins->Get<std::vector<int>>();
    WriteRoundWins();
  }
  const engine::Value* winner = Need(modeData, Keys::BombTeamRoundWinnerTeam, HANDLER);
  _lastRoundWinnerTeam = winner != nullptr ? static_cast<BattleTeam>(winner->Get<int>()) : BattleTeam::None;

  // Half-time comes after half of the rounds, rounded up: with 10 rounds (10 - 1) / 2 + 1 = 5,
  // with 7 rounds 4. The check for a positive count matters while the settings are still zeros: (0
  // - 1) / 2 + 1 is 1, and the first round would pass for half-time.
  const bool isHalfTime = _config.CountRounds > 0 && _finishedRoundsCount == (_config.CountRounds - 1) / 2 + 1;
  // Comes before the reset below, so listeners still find the bomb as the round left it.
  OnEndRoundStateActivated(_lastRoundWinnerTeam, isHalfTime);
  // A plant that is still running at half-time is broken off here. The check needs the bearer and
  // the state, which is why Reset comes last.
  if (isHalfTime && _bomb.Bearer() && _bomb.State() == BombState::Deployment) {
    StopRemotePlayers();
    _bomb.Bearer()->AbortPlant();
  }
  _bomb.Reset();
}

void BombGameMode::OnScoreCreated() {
  WriteRoundWins();
}

void BombGameMode::WriteRoundWins() {
  if (const std::shared_ptr<GameScore>& score = _battleMngr->GameScore()) {
    // Taken out only when there is a score, so early wins aren't lost, and the same wins aren't
    // written twice.
    const std::vector<int> wins = std::exchange(_unwrittenRoundWins, {});
    // Wins and teams are matched by position: {3, 2} gives 3 to the first team of the score and 2
    // to the second. The shorter list sets the limit.
    for (std::size_t i = 0; i < std::min(wins.size(), score->Teams().size()); ++i) {
      score->SetTeamPoints(score->Teams()[i]->Team(), wins[i]);
    }
  }
}

}  // namespace GameLogic::GameMods::Bomb
