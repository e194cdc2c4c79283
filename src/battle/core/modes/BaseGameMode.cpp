/*
 * Keeps the battle's mode, state and start time, and answers who is an enemy of the local player.
 * InitializationData fills all three values; ProcessChangeGameState later replaces the state and
 * start time but leaves the mode. The enemy checks put the local player into the rules that
 * derived modes supply.
 */
#include "battle/core/modes/BaseGameMode.h"

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/BattleServerTimeManager.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

void BaseGameMode::InitializationData(const engine::Table& gameStateData) {
  const Vexil::Network::Nexar::Battle::RecordReader read(this, gameStateData);
  read.Required(TarskParameterKeys::GameMode, _gameModeType);
  read.Required(TarskParameterKeys::GameState, _gameState);
  _gameState = std::min(_gameState, GameStateType::Play);  // who joins in a newer server's overtime plays, too
  _startTime = read.Number<int>(TarskParameterKeys::StartTime);
  engine::Log::Info(Format("GameMode Init mode:{0} state:{1} startTime:{2}", _gameModeType, _gameState, _startTime));
}

void BaseGameMode::ProcessChangeGameState(GameStateType gameState, std::int64_t startTime) {
  _startTime = startTime;
  _gameState = gameState;
}

bool BaseGameMode::IsEnemyForLocalPlayer(const CombatUnitRef& unit) const {
  return IsPlayerEnemyForCombatUnit(_battleMngr->LocalPlayer(), unit);
}

bool BaseGameMode::IsPlayerEnemyForLocalPlayer(const BattlePlayerRef& player) const {
  return ArePlayersEnemies(_battleMngr->LocalPlayer(), player);
}

int BaseGameMode::SecondsUntil(int serverTime) {
  // Since counts milliseconds past the given time and is negative before it. 2,400 ms ahead gives
  // ceil(0.5 + 2.4) = 3, and 500 ms after gives 0.
  return engine::CeilToInt(0.5 - static_cast<double>(BattleServerTimeManager::Since(serverTime)) / 1000);
}
