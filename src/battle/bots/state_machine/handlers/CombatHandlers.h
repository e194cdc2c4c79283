#pragma once

#include "battle/bots/state_machine/handlers/StateHandler.h"

// How a bot fights.
namespace Vexil::Battle::AI::StateHandlers {

// Draws "RandomAttack", 0 or 1.
class AttackVariationHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
};

// A state in which it fires. It keeps its face to the target, wherever it walks.
class CombatHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 protected:
  virtual void Move(const engine::Vec3& target) = 0;
  void ZoomIfSniper() const;
};

// Stands, and seldom crouches.
class AttackHandler : public CombatHandler {
 public:
  using CombatHandler::CombatHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnExit(RuntimeAIController& mind) override;

 protected:
  void Move(const engine::Vec3& target) override;
};

class AttackStrafeHandler : public CombatHandler {
 public:
  using CombatHandler::CombatHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 protected:
  void Move(const engine::Vec3& target) override;

 private:
  static constexpr float StrafeDistance = 3;

  Sidestep _sidestep{StrafeDistance};
  float _strafePeriod = 1;
};

class AttackRetreatHandler : public CombatHandler {
 public:
  using CombatHandler::CombatHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;

 protected:
  void Move(const engine::Vec3& target) override;
};

// With a knife or a shotgun: walks up to the target.
class CloseCombatHandler : public CombatHandler {
 public:
  using CombatHandler::CombatHandler;

 protected:
  void Move(const engine::Vec3& target) override;
};

// Runs after whom it remembers, without firing.
class AttackChaseHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;
};

}  // namespace Vexil::Battle::AI::StateHandlers
