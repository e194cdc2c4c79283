#pragma once

#include <map>

#include "battle/bots/state_machine/handlers/ModeContexts.h"
#include "battle/bots/state_machine/handlers/StateHandler.h"

namespace BattlePlayerAI {

// Binds the states of one layer to their handlers by name, and keeps the parameters current that tell how the bot is.
// A state without a handler does nothing.
class BaseLayerHandler : public IAIStateBehaviour {
 public:
  void OnEnterState(RuntimeAIController& mind, const StateInfo& info) override;
  void OnUpdateState(RuntimeAIController& mind, const StateInfo& info, float timeSinceActivated) override;
  void OnExitState(RuntimeAIController& mind, const StateInfo& info) override;

 protected:
  explicit BaseLayerHandler(BattlePlayerAIController& bot) : _bot(bot) {}

  // Before each update, while the bot lives.
  virtual void UpdateFlags(RuntimeAIController& mind) = 0;

  template <class Handler, class... Arguments>
  void Add(const std::string& state, Arguments&... arguments) {
    _stateHandlers[state] = std::make_unique<Handler>(_bot, arguments...);
  }

  BattlePlayerAIController& _bot;

 private:
  using IStateHandler = Vexil::Battle::AI::StateHandlers::IStateHandler;

  IStateHandler* HandlerOf(const StateInfo& info) const;

  std::map<std::string, std::unique_ptr<IStateHandler>, std::less<>> _stateHandlers;
};

// Boosters, killstreaks and grenades.
class AIAdditionalLayerHandler : public BaseLayerHandler {
 public:
  explicit AIAdditionalLayerHandler(BattlePlayerAIController& bot);

 protected:
  void UpdateFlags(RuntimeAIController& mind) override;
};

// Walking and fighting, as far as all modes share them.
class BaseMainLayerHandler : public BaseLayerHandler {
 protected:
  explicit BaseMainLayerHandler(BattlePlayerAIController& bot);
  void UpdateFlags(RuntimeAIController& mind) override;
};

// The modes in which only kills count.
class AIMainLayerHandler : public BaseMainLayerHandler {
 public:
  explicit AIMainLayerHandler(BattlePlayerAIController& bot);
};

class AIControlPointMainLayerHandler : public BaseMainLayerHandler {
 public:
  explicit AIControlPointMainLayerHandler(BattlePlayerAIController& bot);

 protected:
  void UpdateFlags(RuntimeAIController& mind) override;

 private:
  const ZonesGameMode& _mode;
  Vexil::Battle::AI::StateHandlers::ControlPointAIContext _context;
};

class AIBombModeMainLayerHandler : public BaseMainLayerHandler {
 public:
  explicit AIBombModeMainLayerHandler(BattlePlayerAIController& bot);

 protected:
  void UpdateFlags(RuntimeAIController& mind) override;

 private:
  GameLogic::GameMods::Bomb::BombGameMode& _mode;
  Vexil::Battle::AI::StateHandlers::BombModeOffenceAIContext _offence;
};

}  // namespace BattlePlayerAI
