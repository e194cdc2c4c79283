#pragma once

#include "battle/bots/state_machine/RuntimeAIController.h"
#include "engine/core/Component.h"

namespace BattlePlayerAI {

// In each frame, in each physics step, after each frame, or only when it is told.
NAMED_ENUM(StateMachineUpdateType, Default = 0, Fixed = 1, Late = 2, Manual = 3)

// Holds the mind of the bot on its object, and runs it.
class AIStateMachineController : public engine::Component {
 public:
  // May be none.
  const std::shared_ptr<RuntimeAIController>& StateMachine() const { return _stateMachine; }
  void SetStateMachine(std::shared_ptr<RuntimeAIController> stateMachine) { _stateMachine = std::move(stateMachine); }
  StateMachineUpdateType UpdateType() const { return _updateType; }
  void SetUpdateType(StateMachineUpdateType type) { _updateType = type; }

  void Evaluate();
  RuntimeLayerPlaybackInfo GetCurrentStateInfo(int layerIndex) const;
  // Logs when it isn't.
  bool IsContaintStateInAnyLayer(const std::string& name) const;

 protected:
  void OnEnabled() override;
  void OnFrame() override { EvaluateAs(StateMachineUpdateType::Default); }
  void OnPhysicsStep() override { EvaluateAs(StateMachineUpdateType::Fixed); }
  void OnAfterFrame() override { EvaluateAs(StateMachineUpdateType::Late); }

 private:
  void EvaluateAs(StateMachineUpdateType type);

  std::shared_ptr<RuntimeAIController> _stateMachine;
  StateMachineUpdateType _updateType = StateMachineUpdateType::Default;

  COMPONENT(AIStateMachineController, engine::Component)
  FIELDS(_updateType)
};

}  // namespace BattlePlayerAI
