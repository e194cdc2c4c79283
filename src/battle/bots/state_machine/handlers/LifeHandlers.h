#pragma once

#include "battle/bots/state_machine/handlers/ModeContexts.h"
#include "battle/bots/state_machine/handlers/StateHandler.h"

// From a bot's death to its next life.
namespace Vexil::Battle::AI::StateHandlers {

// In rounds nothing more is done: the next one brings it back.
class BombModeDeadHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
};

// Sets "Spawn" when it has waited as long as a person does. It has its first life within five seconds of its making.
class DeadHandler : public BombModeDeadHandler {
 public:
  explicit DeadHandler(BattlePlayerAIController& bot);
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;

 private:
  float _deadPeriod;
  float _startTime;
};

// Sets "AllowTrigger" when the bot lives and may set out.
class BaseSpawnHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;

 protected:
  void SendSpawnRequest();
  void StandReady() const;

  std::optional<float> _requestTime;
};

// Asks until the server lets it in, then lingers a little.
class SpawnHandler : public BaseSpawnHandler {
 public:
  explicit SpawnHandler(BattlePlayerAIController& bot);
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;

 private:
  float _spawnPeriod;
};

// Asks at the beginning of the warm-up and of each round, whichever state the bot is in.
class BombModeSpawnHandler : public BaseSpawnHandler, public engine::EventTarget {
 public:
  BombModeSpawnHandler(BattlePlayerAIController& bot, BombGameMode& mode);
  void OnUpdate(RuntimeAIController& mind, float time) override;

 private:
  void OnRoundBegun(int /*seconds*/) { SendSpawnRequest(); }

  const BombGameMode& _mode;
};

// Only watches.
class IdleHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnUpdate(RuntimeAIController& mind, float time) override;
};

}  // namespace Vexil::Battle::AI::StateHandlers
