#pragma once

#include <memory>

#include "battle/bots/state_machine/AIStateMachine.h"
#include "engine/core/Event.h"

namespace BattlePlayerAI {

class RuntimeAIController;

struct StateInfo {
  std::string_view StateName;
  std::string_view LayerName;
};

struct RuntimeTransitionInfo {
  int FromStateID = 0;
  int DestinationStateID = 0;
  int StateMachineID = 0;
};

struct RuntimeLayerPlaybackInfo {
  std::string StateFullPath;
  std::string StateName;
  int StateID = 0;
  std::string StateMachineName;
  int StateMachineID = 0;
};

// Hears what a layer does, and gives its states their meaning.
class IAIStateBehaviour {
 public:
  virtual ~IAIStateBehaviour() = default;

  virtual void OnEnterState(RuntimeAIController& controller, const StateInfo& info) = 0;
  virtual void OnUpdateState(RuntimeAIController& controller, const StateInfo& info, float timeSinceActivated) = 0;
  virtual void OnExitState(RuntimeAIController& controller, const StateInfo& info) = 0;
};

// A place in a graph. Copies of a layer share the graph, and walk it each on its own.
class AIStateMachineLayer {
 public:
  explicit AIStateMachineLayer(const std::string& name)
      : Name(name), _layerStateMachine(std::make_shared<AIStateMachine>(name)) {}

  std::string Name;
  bool IsEnable = true;
  engine::Event<const RuntimeTransitionInfo&> OnTransition;

  AIStateMachine& LayerStateMachine() const { return *_layerStateMachine; }
  bool IsInitialized() const { return _layerStateMachine->IsInitialized(); }
  bool IsExecute() const { return _isExecute; }
  bool IsStateExist(const std::string& name) const { return _layerStateMachine->StateExist(name); }
  RuntimeLayerPlaybackInfo GetLayerRuntimeInfo() const;

  // Drops the handlers. None of these three tells them of the new state.
  void Initialize();
  void Reset() { _currentState = _layerStateMachine->DefaultState; }
  bool ForceState(const std::string& name);
  void Disable() { _isExecute = false; }

  void AddHandler(std::shared_ptr<IAIStateBehaviour> handler) { _handlers.push_back(std::move(handler)); }
  void RemoveHandler(const std::shared_ptr<IAIStateBehaviour>& handler) { std::erase(_handlers, handler); }

  // Follows at most one link, then updates the state that it is in. Its time counts frames of the engine.
  void UpdateLayer(RuntimeAIController& controller);

 private:
  void CheckLinks(const AILinks& links, RuntimeAIController& controller);
  void TransitionByLink(const AILink& link, RuntimeAIController& controller);
  void ChangeState(const AIState* state, RuntimeAIController& controller);
  StateInfo Info() const { return {_currentState->Name(), Name}; }

  std::shared_ptr<AIStateMachine> _layerStateMachine;
  const AIStateMachine* _currentStateMachine = nullptr;
  const AIState* _currentState = nullptr;
  float _layerStateTiming = 0;
  bool _isExecute = false;
  std::vector<std::shared_ptr<IAIStateBehaviour>> _handlers;
};

// Testing a trigger uses it up, also when the link doesn't fire in the end.
namespace StateMachineRuntimeUtils {

bool CheckCondition(const AILinkCondition& condition, RuntimeAIController& controller);
// The first link that fires, or none.
const AILink* CheckoutConditions(const AILinks& links, RuntimeAIController& controller);
// The state itself when no link fires; none when one leads into a machine or out of one.
const AIState* CheckoutConditions(const AIState& state, RuntimeAIController& controller);
// The names from the root down; empty for the root itself.
std::string GetStateMachinePath(const AIStateMachine* machine);

}  // namespace StateMachineRuntimeUtils

}  // namespace BattlePlayerAI
