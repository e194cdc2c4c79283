/*
 * Runs one layer of a mind: it remembers the current state and machine, and follows the first link
 * whose conditions hold. An update tests the links, then adds the frame's time, then tells the
 * handlers, so a change of state is already visible to them in the same frame. The conditions read
 * their parameters by name from the controller passed along. Without a current state and machine
 * an update does nothing.
 */
#include "battle/bots/state_machine/AIStateMachineLayer.h"

#include "battle/bots/state_machine/RuntimeAIController.h"
#include "engine/core/Time.h"

namespace BattlePlayerAI {

using StateMachineRuntimeUtils::CheckoutConditions;

void AIStateMachineLayer::Initialize() {
  _currentStateMachine = _layerStateMachine.get();
  Reset();
  _isExecute = true;
  // Handlers attached earlier are dropped here, so they have to be attached after this call.
  _handlers.clear();
  _layerStateMachine->Initialize();
}

bool AIStateMachineLayer::ForceState(const std::string& name) {
  const AIState* state = _layerStateMachine->FindStateRecursive(name);
  if (state != nullptr) {
    // Only the state is switched: no handler hears of it, the time runs on, and the current
    // machine stays the same even if the state was found in a nested one.
    _currentState = state;
  }
  return state != nullptr;
}

RuntimeLayerPlaybackInfo AIStateMachineLayer::GetLayerRuntimeInfo() const {
  if (_currentState == nullptr || _currentStateMachine == nullptr) {
    return {};
  }
  return {StateMachineRuntimeUtils::GetStateMachinePath(_currentStateMachine), _currentState->Name(),
          _currentState->ID(), _currentStateMachine->Name(), _currentStateMachine->ID()};
}

void AIStateMachineLayer::UpdateLayer(RuntimeAIController& controller) {
  if (_currentState == nullptr || _currentStateMachine == nullptr) {
    return;
  }
  CheckLinks(_currentState->Links, controller);
  _layerStateTiming += engine::Time::Frame();
  // Goes by index and reads the size anew each time, so that a handler may add another during its
  // call.
  for (std::size_t i = 0; i < _handlers.size(); ++i) {
    _handlers[i]->OnUpdateState(controller, Info(), _layerStateTiming);
  }
}

void AIStateMachineLayer::CheckLinks(const AILinks& links, RuntimeAIController& controller) {
  // These go before the state's own links. While its conditions hold, such a link fires at each
  // update, even into the current state, which is then left and entered again.
  if (const AILink* fromAnywhere = CheckoutConditions(_layerStateMachine->AnyStateLinks, controller)) {
    _currentStateMachine = _layerStateMachine.get();
    TransitionByLink(*fromAnywhere, controller);
  } else if (const AILink* link = CheckoutConditions(links, controller)) {
    TransitionByLink(*link, controller);
  }
}

void AIStateMachineLayer::TransitionByLink(const AILink& link, RuntimeAIController& controller) {
  // Keeps hold of the machine being left, whose links are still needed after the current one has
  // been replaced.
  const AIStateMachine& machine = *_currentStateMachine;
  if (link.DestinationState != nullptr) {
    ChangeState(link.DestinationState, controller);
  } else if (link.DestinationStateMachine != nullptr) {
    _currentStateMachine = link.DestinationStateMachine;
    ChangeState(_currentStateMachine->DefaultState, controller);
  } else if (link.IsExit && machine.ParentStateMachine() != nullptr && !machine.Links.empty()) {
    // The parent has to be current before the links are tested, since they lead on from its level.
    // CheckLinks also tries the any-state links again first.
    _currentStateMachine = machine.ParentStateMachine();
    CheckLinks(machine.Links, controller);
  } else if (link.IsExit) {
    // Without a parent, or without links to go on by, an exit starts the machine again at its
    // default state.
    ChangeState(machine.DefaultState, controller);
  }
}

void AIStateMachineLayer::ChangeState(const AIState* state, RuntimeAIController& controller) {
  // A machine without a default state leads here; the present state then stays and no handler is
  // called.
  if (state == nullptr) {
    return;
  }
  OnTransition({_currentState->ID(), state->ID(), _currentStateMachine->ID()});
  _layerStateTiming = 0;
  for (std::size_t i = 0; i < _handlers.size(); ++i) {
    _handlers[i]->OnExitState(controller, Info());
  }
  // Replaced between the two rounds, so that the old state is still current while handlers are
  // told of the exit, and the new one when they are told of the entry.
  _currentState = state;
  for (std::size_t i = 0; i < _handlers.size(); ++i) {
    _handlers[i]->OnEnterState(controller, Info());
  }
}

namespace StateMachineRuntimeUtils {

bool CheckCondition(const AILinkCondition& condition, RuntimeAIController& controller) {
  const std::string& name = condition.ParameterName;
  switch (condition.ConditionMode) {
    case AILinkConditionMode::If:
      return controller.GetBool(name);
    case AILinkConditionMode::IfNot:
      return !controller.GetBool(name);
    case AILinkConditionMode::Greater:
      // Both comparisons are strict: a distance of exactly 20 meets neither "Distance>20" nor
      // "Distance<20".
      return controller.GetFloat(name) > condition.Threshold;
    case AILinkConditionMode::Less:
      return controller.GetFloat(name) < condition.Threshold;
    case AILinkConditionMode::Equals:
      // Thresholds are floats, so the whole number is converted; this is exact up to 16777216
      // either way from zero.
      return static_cast<float>(controller.GetInt(name)) == condition.Threshold;
    case AILinkConditionMode::NotEqual:
      return static_cast<float>(controller.GetInt(name)) != condition.Threshold;
  }
  return false;
}

const AILink* CheckoutConditions(const AILinks& links, RuntimeAIController& controller) {
  const auto holds = [&controller](const AILinkCondition& condition) { return CheckCondition(condition, controller); };
  for (const AILink& link : links) {
    // A link without conditions holds unless it is muted, and hides those after it. The test stops
    // at the first condition that fails, so the parameters of later ones aren't read.
    if (!link.IsMuted && std::ranges::all_of(link.Conditions, holds)) {
      return &link;
    }
  }
  return nullptr;
}

const AIState* CheckoutConditions(const AIState& state, RuntimeAIController& controller) {
  const AILink* link = CheckoutConditions(state.Links, controller);
  // The state itself means that no link holds. Null means that the link found leads to a machine
  // or an exit instead of a state.
  return link != nullptr ? link->DestinationState : &state;
}

std::string GetStateMachinePath(const AIStateMachine* machine) {
  std::string path;
  // A layer's root gives an empty path. Otherwise names are put in front on the way up, without a
  // separator: "Combat" inside "Main" gives "MainCombat".
  if (machine != nullptr && machine->ParentStateMachine() != nullptr) {
    for (; machine != nullptr; machine = machine->ParentStateMachine()) {
      path.insert(0, machine->Name());
    }
  }
  return path;
}

}  // namespace StateMachineRuntimeUtils

}  // namespace BattlePlayerAI
