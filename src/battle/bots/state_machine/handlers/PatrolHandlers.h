#pragma once

#include "battle/bots/state_machine/handlers/ModeContexts.h"
#include "battle/bots/state_machine/handlers/StateHandler.h"
#include "engine/core/Random.h"

// How a bot keeps busy around a place.
namespace Vexil::Battle::AI::StateHandlers {

// Walks between a few points of an area, with pauses, and looks around while it knows of no enemy.
class BasePatrolStateHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 protected:
  struct Area {
    engine::Vec3 Centre;
    float Radius;
  };

  virtual Area PatrolArea() const = 0;
  // In degrees; any, unless a patrol has something to watch.
  virtual float NextLookYaw() const;

 private:
  struct Turn {
    float FromYaw;
    float ToYaw;
    float Share;
  };

  void GoToNextPoint();
  void LookAround();

  std::vector<engine::Vec3> _patrolPoints;
  float _timeToNextPoint = 0;
  float _timeToLookOut = 0;
  std::optional<Turn> _turn;
};

// Near the enemy's base.
class RoamHandler : public BasePatrolStateHandler {
 public:
  using BasePatrolStateHandler::BasePatrolStateHandler;

 protected:
  Area PatrolArea() const override;
};

// In the control point that it has picked.
class CaptureHandler : public BasePatrolStateHandler {
 public:
  CaptureHandler(BattlePlayerAIController& bot, const ControlPointAIContext& context)
      : BasePatrolStateHandler(bot), _context(context) {}

 protected:
  Area PatrolArea() const override;

 private:
  const ControlPointAIContext& _context;
};

// Around where it stands.
class DeffenceHandler : public BasePatrolStateHandler {
 public:
  using BasePatrolStateHandler::BasePatrolStateHandler;

 protected:
  Area PatrolArea() const override { return {Position(), 6}; }
};

// Around the bomb.
class BombBlowCampingHandle : public BasePatrolStateHandler {
 public:
  BombBlowCampingHandle(BattlePlayerAIController& bot, const BombGameMode& mode)
      : BasePatrolStateHandler(bot), _mode(mode) {}

 protected:
  Area PatrolArea() const override { return {BombPosition(), 4}; }
  engine::Vec3 BombPosition() const;

 private:
  const BombGameMode& _mode;
};

// The same with its eyes on the bomb.
class CampBombHandler : public BombBlowCampingHandle {
 public:
  using BombBlowCampingHandle::BombBlowCampingHandle;

 protected:
  Area PatrolArea() const override { return {BombPosition(), 5}; }
  float NextLookYaw() const override;
};

// Holds a spot with its face to the open, and steps aside from time to time. "Camping" holds until its time is over.
class CampingHandler : public StateHandler {
 public:
  using StateHandler::StateHandler;
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;

 private:
  static constexpr float StrafeDistance = 2;

  void Fidget();
  void Face(const engine::Vec3& place);

  float _campingPeriod = engine::Random::Range(5.0f, 8.0f);
  Sidestep _sidestep{StrafeDistance};
  engine::Vec3 _lookPoint;
  float _lastRotationTime = 0;
};

}  // namespace Vexil::Battle::AI::StateHandlers
