#pragma once

#include "battle/bots/state_machine/handlers/ModeContexts.h"
#include "battle/bots/state_machine/handlers/StateHandler.h"

// What a bot does for the goals of a mode.
namespace Vexil::Battle::AI::StateHandlers {

// Picks the nearest control point that its team doesn't hold firmly, and sets "HasPoint". Without one the last stays.
class PickPointHandler : public StateHandler {
 public:
  PickPointHandler(BattlePlayerAIController& bot, const ZonesGameMode& mode, ControlPointAIContext& context)
      : StateHandler(bot), _mode(mode), _context(context) {}
  void OnEnter(RuntimeAIController& mind) override;

 private:
  const ZonesGameMode& _mode;
  ControlPointAIContext& _context;
};

// Picks the nearest site for the bomb, unless it has one.
class PickAttackPointHandler : public StateHandler {
 public:
  PickAttackPointHandler(BattlePlayerAIController& bot, const BombGameMode& mode, BombModeOffenceAIContext& context)
      : StateHandler(bot), _mode(mode), _context(context) {}
  void OnEnter(RuntimeAIController& mind) override;

 private:
  const BombGameMode& _mode;
  BombModeOffenceAIContext& _context;
};

// Works on the bomb: stands for a second, then asks to begin; again when the server finds it too far away.
class BombWorkHandler : public StateHandler, public engine::EventTarget {
 public:
  struct Work {
    BombEventType Start;
    BombEventType Interrupt;
    BombState State;  // while it is being done
  };

  BombWorkHandler(BattlePlayerAIController& bot, BombGameMode& mode, const Work& work,
                  BombGameMode::BombModeEventError& onError);
  void OnEnter(RuntimeAIController& mind) override;
  void OnUpdate(RuntimeAIController& mind, float time) override;
  void OnExit(RuntimeAIController& mind) override;

 private:
  void OnError(int actorID, BombErrorCode code);
  void StandStill() const;
  void Send(BombEventType event) const;

  BombGameMode& _mode;
  Work _work;
  bool _sendLocker = false;
};

class PlantHandler : public BombWorkHandler {
 public:
  PlantHandler(BattlePlayerAIController& bot, BombGameMode& mode);
};

class DeffuseHandler : public BombWorkHandler {
 public:
  DeffuseHandler(BattlePlayerAIController& bot, BombGameMode& mode);
};

}  // namespace Vexil::Battle::AI::StateHandlers
