#pragma once

#include <functional>
#include <list>
#include <string>
#include <vector>

#include "engine/reflect/Enum.h"

// The graph of a bot's mind: machines, states and links. States carry no code, and all bots share one graph.
namespace BattlePlayerAI {

NAMED_ENUM(AIParameterKind, Float = 1, Int = 3, Bool = 4, Trigger = 9)
NAMED_ENUM(AILinkConditionMode, If = 1, IfNot = 2, Greater = 3, Less = 4, Equals = 6, NotEqual = 7)

class AIState;
class AIStateMachine;

// What stands for a name; only compared with others of its kind.
int IdOfName(std::string_view name);

// The name itself while it is free, else with the separator and the smallest number from 0 that makes it so.
std::string UniqueName(const std::string& name, const char* separator,
                       const std::function<bool(const std::string&)>& isTaken);

struct AILinkCondition {
  std::string ParameterName;
  AILinkConditionMode ConditionMode = AILinkConditionMode::If;
  float Threshold = 0;

  static AILinkConditionMode DefaultModeByParameterType(AIParameterKind kind);
  bool operator==(const AILinkCondition&) const = default;
  std::string ToText() const;
};

// Leads to a state, into a machine or out of the present one, when all its conditions hold.
struct AILink {
  const AIState* DestinationState = nullptr;
  const AIStateMachine* DestinationStateMachine = nullptr;
  bool IsExit = false;
  bool IsMuted = false;
  std::vector<AILinkCondition> Conditions;

  // -1 without a target.
  int DestinationID() const;
  void AddCondition(const AILinkCondition& condition) { Conditions.push_back(condition); }
  AILinkCondition& AddCondition(const std::string& parameterName, AIParameterKind kind);
  void RemoveCondition(const AILinkCondition& condition);
  void RemoveConditionAt(int index);
};

// In the order in which they are tested. Adding one leaves the others in their place.
using AILinks = std::list<AILink>;

class BaseAIState {
 public:
  explicit BaseAIState(std::string name) : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  int ID() const { return IdOfName(_name); }
  std::string ToText() const;

 private:
  std::string _name;
};

class AIState : public BaseAIState {
 public:
  using BaseAIState::BaseAIState;

  AILinks Links;

  int LinksCount() const { return static_cast<int>(Links.size()); }
  // None, and logged, out of range.
  const AILink* operator[](int index) const;
  AILink& AddLink(const AIState& destination) { return Links.emplace_back(AILink{.DestinationState = &destination}); }
  void RemoveLink(const AILink& link);
  void RemoveLinks(const AIState& destination);
  std::vector<const AILink*> FindByDestination(const AIState& destination) const;
  bool IsLinkedWith(const AIState& state) const;
};

// Some states, and further machines. It is always entered at its default state.
class AIStateMachine : public BaseAIState {
 public:
  using BaseAIState::BaseAIState;
  AIStateMachine(const AIStateMachine&) = delete;

  // Those of a layer's root can fire in any state.
  AILinks AnyStateLinks;
  // Tested when a state inside follows an exit link.
  AILinks Links;
  const AIState* DefaultState = nullptr;

  // None for a layer's root.
  const AIStateMachine* ParentStateMachine() const { return _parent; }
  const std::list<AIState>& States() const { return _states; }

  bool IsInitialized() const { return _isInitialized; }
  void Initialize() { _isInitialized = true; }
  void Disable() { _isInitialized = false; }

  // A name that is taken gets a number.
  AIState& AddState(const std::string& name);

  // ---- by name at any depth, own states first; by id only the own ones
  bool StateExist(const std::string& name) const { return FindStateRecursive(name) != nullptr; }
  bool StateExist(int id) const { return IndexOfState(id) >= 0; }
  const AIState* FindStateRecursive(const std::string& name) const;
  AIState* FindState(int id);
  // -1 when absent.
  int IndexOfState(int id) const;

  bool StateMachineExist(const std::string& name) const { return StateMachineExist(IdOfName(name)); }
  bool StateMachineExist(int id) const { return IndexOfStateMachine(id) >= 0; }
  int IndexOfStateMachine(int id) const;

  std::string MakeUniqueStateName(const std::string& name) const;
  std::string MakeUniqueStateMachineName(const std::string& name) const;

  // ---- nothing in the game calls these
  const std::list<AIStateMachine>& StateMachines() const { return _stateMachines; }
  AIStateMachine& AddChildStateMachine(const std::string& name);
  // The links that lead to it go with it.
  void RemoveState(int id);
  bool IsStatesLinked(int fromID, int toID) const;
  // Itself, or one of its own.
  const AIStateMachine* FindChildStateMachine(int id) const;
  std::string GetAllowedStateName(const std::string& name) const { return MakeUniqueStateName(name); }

 private:
  void Forget(const AIState& state);

  AIStateMachine* _parent = nullptr;
  std::list<AIState> _states;
  std::list<AIStateMachine> _stateMachines;
  bool _isInitialized = false;
};

}  // namespace BattlePlayerAI
