/*
 * Lets the engine's callbacks drive the mind of a bot: the callback that matches the chosen update
 * type evaluates it, and without a mind nothing happens.
 */
#include "battle/bots/state_machine/AIStateMachineController.h"

#include "engine/core/Log.h"

namespace BattlePlayerAI {

REGISTER(AIStateMachineController)

void AIStateMachineController::OnEnabled() {
  // Only a mind that is already set is initialized here, not one that is set later or run by hand.
  if (_stateMachine && _updateType != StateMachineUpdateType::Manual) {
    _stateMachine->Initialize();
  }
}

void AIStateMachineController::Evaluate() {
  if (_stateMachine) {
    _stateMachine->UpdateStateMachine();
  }
}

void AIStateMachineController::EvaluateAs(StateMachineUpdateType type) {
  // Manual matches none of the callbacks, which leaves only direct calls of Evaluate.
  if (_updateType == type) {
    Evaluate();
  }
}

RuntimeLayerPlaybackInfo AIStateMachineController::GetCurrentStateInfo(int layerIndex) const {
  return _stateMachine ? _stateMachine->GetLayerStateInfo(layerIndex) : RuntimeLayerPlaybackInfo();
}

bool AIStateMachineController::IsContaintStateInAnyLayer(const std::string& name) const {
  const bool exists = _stateMachine && _stateMachine->IsStateExist(name);
  if (!exists) {
    engine::Log::Error("Dont contain state with signature " + name);
  }
  return exists;
}

}  // namespace BattlePlayerAI
