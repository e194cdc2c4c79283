#pragma once

#include "battle/bots/controllers/BattlePlayerAIController.h"
#include "battle/bots/controllers/BattlePlayerAIPoint.h"
#include "battle/bots/state_machine/RuntimeAIController.h"

namespace Vexil::Battle::AI::StateHandlers {

using BattlePlayerAI::BattlePlayerAIController;
using BattlePlayerAI::RuntimeAIController;
using Destination = std::optional<BattlePlayerAI::BattlePlayerAIPoint>;

// What one state of a bot's mind does. It changes nothing but the bot, and the parameters that the links test.
class IStateHandler {
 public:
  virtual ~IStateHandler() = default;

  virtual void OnEnter(RuntimeAIController& /*mind*/) {}
  // With the seconds that the state has lasted.
  virtual void OnUpdate(RuntimeAIController& /*mind*/, float /*time*/) {}
  // Not at the bot's death.
  virtual void OnExit(RuntimeAIController& /*mind*/) {}
};

// One of a single bot, with the steps that many share.
class StateHandler : public IStateHandler {
 public:
  explicit StateHandler(BattlePlayerAIController& bot) : _bot(bot) {}

 protected:
  BattlePlayerAI::BattlePlayerAICalculator& Calculator() const { return _bot.BotCalculator(); }
  BattlePlayerAI::BattlePlayerAIShotController& Hands() const { return _bot.BotShotController(); }
  engine::Vec3 Position() const { return _bot.GetPosition(); }
  int Team() const;

  // Whether its agent turns it the way it walks.
  void LookAlongPath(bool look) const { Calculator().NavMeshAgent()->SetUpdateRotation(look); }
  // Towards the place once it is near.
  void LookTowards(const engine::Vec3& place) const;
  bool HasArrived() const;
  // Walks up to this distance from the place, and steps back when it is closer.
  void KeepNear(const engine::Vec3& place, float distance) const;
  void StepBack() const;
  // The legs of a body that nobody moves any more would go on walking.
  void StopLegs() const;

  BattlePlayerAIController& _bot;
};

// Places to the left and to the right of a bot, in turn.
class Sidestep {
 public:
  explicit Sidestep(float longestStep) : _longestStep(longestStep) {}

  const engine::Vec3& Place() const { return _place; }
  void Next(const engine::Object& body);
  void NextAfter(float seconds, const engine::Object& body);

 private:
  float _longestStep;
  bool _isLeftNext = true;
  float _since = 0;
  engine::Vec3 _place;
};

}  // namespace Vexil::Battle::AI::StateHandlers
