/*
 * Takes a bot from death back into play. A dead bot stops, and outside of bomb rounds it waits and
 * sets "Spawn"; the spawn handlers then ask the server for a life and set "AllowTrigger" once the
 * bot is alive. _requestTime, shared through the base, tells whether and when a request went out.
 * In bomb mode the requests come mainly from the events of the mode, not from entering the state.
 */
#include "battle/bots/state_machine/handlers/LifeHandlers.h"

#include "battle/avatar/players/ThirdLookBattlePlayer.h"
#include "battle/bots/BattleManagerAI.h"
#include "battle/bots/BattleNetworkManagerAI.h"
#include "battle/core/BattleServerTimeManager.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace Vexil::Battle::AI::StateHandlers {

using engine::Random;
using engine::Time;

namespace {

// What a person spends looking at his killer and waiting to be let in again.
float SecondsAfterDeath() {
  // The cast comes before the division, so parts of a second are kept.
  return static_cast<float>(BattleServerTimeManager::SpawnDelayMilliseconds() +
                            BattleServerTimeManager::KillerInfoDisplayingDurationMilliseconds) /
         1000;
}

}  // namespace

// ---- dead

void BombModeDeadHandler::OnEnter(RuntimeAIController&) {
  Calculator().ResetDestination();
  StopLegs();
}

// The start is set back by the fixed part of the wait, which leaves just the random part. With 7
// fixed and 2 drawn the period is 9 and the start 7 seconds ago, so "Spawn" is due in 2. After an
// OnEnter the full 9 count.
DeadHandler::DeadHandler(BattlePlayerAIController& bot)
    : BombModeDeadHandler(bot),
      _deadPeriod(Random::Range(0.0f, 5.0f) + SecondsAfterDeath()),
      _startTime(Time::Now() - SecondsAfterDeath()) {}

void DeadHandler::OnEnter(RuntimeAIController& mind) {
  _startTime = Time::Now();
  BombModeDeadHandler::OnEnter(mind);
}

void DeadHandler::OnUpdate(RuntimeAIController& mind, float) {
  if (Time::Now() > _startTime + _deadPeriod) {
    mind.SetTrigger("Spawn");
  }
}

// ---- coming to life

void BaseSpawnHandler::SendSpawnRequest() {
  // The upper bound is left out, as where patrols draw an index, so the kit is 1 or 2.
  const auto kit = static_cast<std::int16_t>(Random::Range(1, 3));
  _bot.BattleNetMngr().SendSpawnRequest(_bot.BotPlayer().Team(), kit, _bot.BotPlayer().ActorID());
  _requestTime = Time::Now();
}

void BaseSpawnHandler::StandReady() const {
  Calculator().UpdateCalculator();
  Hands().Update(true);
  _bot.SendState();
}

SpawnHandler::SpawnHandler(BattlePlayerAIController& bot)
    : BaseSpawnHandler(bot), _spawnPeriod(Random::Range(0.0f, 3.0f)) {}

void SpawnHandler::OnEnter(RuntimeAIController&) {
  // Outside of play no request is sent and the time stays empty, which makes OnUpdate try again at
  // each update.
  _requestTime.reset();
  if (_bot.BattleMngr().GameMode()->IsPlayState()) {
    SendSpawnRequest();
  }
}

void SpawnHandler::OnUpdate(RuntimeAIController& mind, float) {
  constexpr float SECONDS_BETWEEN_REQUESTS = 3;
  if (!_bot.IsDead()) {
    StandReady();
    // Counted from the request, not from coming to life. Asked at 10 with a period of 2, a bot
    // alive at 10.5 sets out after 12, and one alive at 12.5 at once.
    if (!_requestTime || Time::Now() > *_requestTime + _spawnPeriod) {
      mind.SetTrigger("AllowTrigger");
    }
  } else if (!_requestTime || Time::Now() > *_requestTime + SECONDS_BETWEEN_REQUESTS) {
    OnEnter(mind);  // also once the battle begins, if the bot was there before
  }
}

BombModeSpawnHandler::BombModeSpawnHandler(BattlePlayerAIController& bot, BombGameMode& mode)
    : BaseSpawnHandler(bot), _mode(mode) {
  // Bound for the handler and not for the state, so a request can go out while another state is
  // active.
  mode.OnBombPlacementStateActivated.Add(this, &BombModeSpawnHandler::OnRoundBegun);
  mode.OnWaitForPlayersStateActivated.Add(this, &BombModeSpawnHandler::OnRoundBegun);
}

// Nothing here empties _requestTime, so the warm-up branch sends at most once, and not at all
// after an event has sent. Later lives depend on the events. A living bot sets out without
// lingering.
void BombModeSpawnHandler::OnUpdate(RuntimeAIController& mind, float) {
  if (!_bot.IsDead()) {
    StandReady();
    mind.SetTrigger("AllowTrigger");
  } else if (!_requestTime && _mode.CurrentBombModeState() == BombModeState::WaitForPlayers) {
    // It has joined a warm-up that had begun.
    SendSpawnRequest();
  }
}

void IdleHandler::OnUpdate(RuntimeAIController&, float) {
  Calculator().UpdateCalculator();
  Calculator().TargetUpdate();
}

}  // namespace Vexil::Battle::AI::StateHandlers
