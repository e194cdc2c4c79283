#pragma once

#include "battle/bots/state_machine/handlers/StateHandler.h"

// What a bot uses besides its weapon, whatever else it is doing.
namespace Vexil::Battle::AI::StateHandlers {

// Sets the trigger of the first that it can use and likes to: booster, killstreak, grenade. Else it may pick up a gun.
class BehaviourVariatorHandler : public StateHandler {
 public:
  explicit BehaviourVariatorHandler(BattlePlayerAIController& bot);
  void OnUpdate(RuntimeAIController& mind, float time) override;
};

class BoosterHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
};

class KillstreakHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
};

class GrenadeHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
};

}  // namespace Vexil::Battle::AI::StateHandlers
