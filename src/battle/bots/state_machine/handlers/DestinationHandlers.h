#pragma once

#include "battle/bots/state_machine/handlers/ModeContexts.h"
#include "battle/bots/state_machine/handlers/StateHandler.h"

// Where a bot goes when it isn't fighting.
namespace Vexil::Battle::AI::StateHandlers {

// Says by "HasDestination" and "Roam" whether it goes on, or has got as far as its team's points lead.
class MovingDecisionHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
};

// Runs to one point. "HasDestination" holds until it is there; without a point it never does.
class BaseDestinationHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 protected:
  virtual Destination BuildDestinationPoint() = 0;
  virtual void OnArrival(const BattlePlayerAI::BattlePlayerAIPoint& point);

 private:
  Destination _currentDestination;
};

// To where its killer stood, else to a point of the map; in a team ever farther from its base.
class RandomDestinationHandler : public BaseDestinationHandler {
 public:
  using BaseDestinationHandler::BaseDestinationHandler;
  void OnExit(RuntimeAIController& mind) override;

 protected:
  Destination BuildDestinationPoint() override;
};

class CampingDestinationHandler : public BaseDestinationHandler {
 public:
  using BaseDestinationHandler::BaseDestinationHandler;

 protected:
  Destination BuildDestinationPoint() override;
  void OnArrival(const BattlePlayerAI::BattlePlayerAIPoint& point) override;
};

// Into the control point that it has picked.
class MoveToPointHandler : public BaseDestinationHandler {
 public:
  MoveToPointHandler(BattlePlayerAIController& bot, const ControlPointAIContext& context)
      : BaseDestinationHandler(bot), _context(context) {}
  void OnEnter(RuntimeAIController& mind) override;

 protected:
  Destination BuildDestinationPoint() override { return _context.CurrentControlPointTarget; }

 private:
  const ControlPointAIContext& _context;
};

// ---- the bomb

// Into the site that it has picked.
class RushPointHandler : public BaseDestinationHandler {
 public:
  RushPointHandler(BattlePlayerAIController& bot, BombModeOffenceAIContext& context)
      : BaseDestinationHandler(bot), _context(context) {}

 protected:
  Destination BuildDestinationPoint() override { return _context.CurrentDestination; }

  BombModeOffenceAIContext& _context;
};

// The same for the last time: the next attack picks anew.
class PlantCampDestinationHandler : public RushPointHandler {
 public:
  using RushPointHandler::RushPointHandler;

 protected:
  Destination BuildDestinationPoint() override { return std::exchange(_context, {}).CurrentDestination; }
};

// To the nearest site.
class PlantDeffenceDestinationHandler : public BaseDestinationHandler {
 public:
  PlantDeffenceDestinationHandler(BattlePlayerAIController& bot, const BombGameMode& mode)
      : BaseDestinationHandler(bot), _mode(mode) {}

 protected:
  Destination BuildDestinationPoint() override;

 private:
  const BombGameMode& _mode;
};

// Onto the planted bomb.
class DeffuseDestinationHandler : public BaseDestinationHandler {
 public:
  DeffuseDestinationHandler(BattlePlayerAIController& bot, const BombGameMode& mode)
      : BaseDestinationHandler(bot), _mode(mode) {}

 protected:
  Destination BuildDestinationPoint() override;

 private:
  const BombGameMode& _mode;
};

// After the bomb, wherever it is. "HasDestination" holds until it is close.
class MoveToBombHandler : public StateHandler {
 public:
  MoveToBombHandler(BattlePlayerAIController& bot, const BombGameMode& mode) : StateHandler(bot), _mode(mode) {}
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 private:
  const BombGameMode& _mode;
};

// Beside who carries the bomb. "HasDestination" holds until he has stood about for too long.
class SupportRushHandler : public StateHandler {
 public:
  SupportRushHandler(BattlePlayerAIController& bot, const BombGameMode& mode) : StateHandler(bot), _mode(mode) {}
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 private:
  const BombGameMode& _mode;
  engine::Vec3 _bearerPlace;
  float _bearerStandsSince = 0;
};

}  // namespace Vexil::Battle::AI::StateHandlers
