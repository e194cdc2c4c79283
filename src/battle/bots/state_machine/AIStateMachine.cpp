/*
 * Builds, searches and edits the graph of states, links and nested machines. An id is hashed from
 * the name whenever it is asked for, so a search by id walks the list and a renamed state has
 * another id. Links hold plain pointers to states and machines, which stay good because lists
 * don't move their elements. Removing a state therefore has to clear the pointers to it in the
 * whole tree before the state itself goes.
 */
#include "battle/bots/state_machine/AIStateMachine.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace BattlePlayerAI {

namespace {

// Serves states and machines alike. The pointer stays good until that element is erased, and is
// const when the list is.
template <class List>
auto* WithID(List& list, int id) {
  const auto found = std::ranges::find(list, id, &BaseAIState::ID);
  return found == list.end() ? nullptr : &*found;
}

template <class List>
int IndexOf(const List& list, int id) {
  const auto found = std::ranges::find(list, id, &BaseAIState::ID);
  return found == list.end() ? -1 : static_cast<int>(std::distance(list.begin(), found));
}

void RemoveLinksTo(AILinks& links, const AIState& destination) {
  links.remove_if([&destination](const AILink& link) { return link.DestinationState == &destination; });
}

}  // namespace

// std::hash may give other values in another build, so an id isn't fit to be saved or sent. Cut to
// an int, it can be negative.
int IdOfName(std::string_view name) {
  return static_cast<int>(std::hash<std::string_view>()(name));
}

std::string UniqueName(const std::string& name, const char* separator,
                       const std::function<bool(const std::string&)>& isTaken) {
  std::string unique = name;
  // The number is put after the original name, not after the last try. With a space as separator,
  // and "Roam" and "Roam 0" taken, the result is "Roam 1".
  for (int number = 0; isTaken(unique); ++number) {
    unique = name + separator + std::to_string(number);
  }
  return unique;
}

// ---- links

AILinkConditionMode AILinkCondition::DefaultModeByParameterType(AIParameterKind kind) {
  switch (kind) {
    case AIParameterKind::Float:
      return AILinkConditionMode::Greater;
    case AIParameterKind::Int:
      return AILinkConditionMode::Equals;
    case AIParameterKind::Bool:
      return AILinkConditionMode::If;
    case AIParameterKind::Trigger:
      return AILinkConditionMode::IfNot;
  }
  // Reached only by a value outside the enumeration.
  return AILinkConditionMode::NotEqual;
}

std::string AILinkCondition::ToText() const {
  return Format("[AILinkCondition] Name:{0} Mode:{1} Threshold:{2}", ParameterName, ConditionMode, Threshold);
}

int AILink::DestinationID() const {
  // An exit link answers with this fixed id, whatever its pointers hold.
  if (IsExit) {
    return IdOfName("Exit");
  }
  if (DestinationState != nullptr) {
    return DestinationState->ID();
  }
  return DestinationStateMachine != nullptr ? DestinationStateMachine->ID() : -1;
}

AILinkCondition& AILink::AddCondition(const std::string& parameterName, AIParameterKind kind) {
  // The threshold starts at 0, so an Int asks for "equals 0" until the caller sets another. The
  // reference is good only until the next condition is added, as the vector may move.
  return Conditions.emplace_back(AILinkCondition{parameterName, AILinkCondition::DefaultModeByParameterType(kind)});
}

void AILink::RemoveCondition(const AILinkCondition& condition) {
  // When nothing matches, the index equals the size, and RemoveConditionAt ignores it. Of several
  // equal conditions only the first goes.
  RemoveConditionAt(static_cast<int>(std::ranges::find(Conditions, condition) - Conditions.begin()));
}

void AILink::RemoveConditionAt(int index) {
  if (index >= 0 && index < std::ssize(Conditions)) {
    Conditions.erase(Conditions.begin() + index);
  }
}

// ---- states

std::string BaseAIState::ToText() const {
  return Format("[BaseAIState] Name:{0} ID:{1}", _name, ID());
}

const AILink* AIState::operator[](int index) const {
  if (index < 0 || index >= LinksCount()) {
    engine::Log::Error("OutOfBounds! please check linksCount before get link by index");
    return nullptr;
  }
  return &*std::next(Links.begin(), index);
}

void AIState::RemoveLink(const AILink& link) {
  // Compared by address, so the link must be the one in this list; an equal copy removes nothing.
  Links.remove_if([&link](const AILink& own) { return &own == &link; });
}

void AIState::RemoveLinks(const AIState& destination) {
  RemoveLinksTo(Links, destination);
}

std::vector<const AILink*> AIState::FindByDestination(const AIState& destination) const {
  std::vector<const AILink*> found;
  for (const AILink& link : Links) {
    if (link.DestinationState == &destination) {
      found.push_back(&link);
    }
  }
  return found;
}

bool AIState::IsLinkedWith(const AIState& state) const {
  // Compared by id, unlike FindByDestination, so a state of the same name in another machine
  // counts too. Links into a machine or out of one don't.
  return std::ranges::any_of(Links, [&state](const AILink& link) {
    return link.DestinationState != nullptr && link.DestinationState->ID() == state.ID();
  });
}

// ---- machines

AIState& AIStateMachine::AddState(const std::string& name) {
  // Only this machine's own states count as taken, not those of its children. Without a separator
  // a second "Roam" becomes "Roam0".
  return _states.emplace_back(
      UniqueName(name, "", [this](const std::string& tried) { return StateExist(IdOfName(tried)); }));
}

AIStateMachine& AIStateMachine::AddChildStateMachine(const std::string& name) {
  AIStateMachine& child = _stateMachines.emplace_back(MakeUniqueStateMachineName(name));
  // A machine can be neither copied nor moved, which keeps this pointer to the parent good.
  child._parent = this;
  return child;
}

void AIStateMachine::RemoveState(int id) {
  const auto state = std::ranges::find(_states, id, &AIState::ID);
  if (state == _states.end()) {
    return;
  }
  // Links in any machine of the tree may lead to the state, so the clearing starts at the root. It
  // comes before the erasing because Forget compares with the state's address.
  AIStateMachine* root = this;
  while (root->_parent != nullptr) {
    root = root->_parent;
  }
  root->Forget(*state);
  _states.erase(state);
}

void AIStateMachine::Forget(const AIState& state) {
  // The machine then has no default state until another is set.
  if (DefaultState == &state) {
    DefaultState = nullptr;
  }
  RemoveLinksTo(AnyStateLinks, state);
  RemoveLinksTo(Links, state);
  for (AIState& own : _states) {
    own.RemoveLinks(state);
  }
  for (AIStateMachine& child : _stateMachines) {
    child.Forget(state);
  }
}

const AIState* AIStateMachine::FindStateRecursive(const std::string& name) const {
  if (const auto own = std::ranges::find(_states, name, &AIState::Name); own != _states.end()) {
    return &*own;
  }
  // One child is searched to its full depth before the next, so of two states with the same name
  // the earlier child's is found.
  for (const AIStateMachine& child : _stateMachines) {
    if (const AIState* state = child.FindStateRecursive(name)) {
      return state;
    }
  }
  return nullptr;
}

AIState* AIStateMachine::FindState(int id) {
  return WithID(_states, id);
}

bool AIStateMachine::IsStatesLinked(int fromID, int toID) const {
  const AIState* from = WithID(_states, fromID);
  const AIState* to = WithID(_states, toID);
  // An id that isn't one of this machine's own states gives false.
  return from != nullptr && to != nullptr && from->IsLinkedWith(*to);
}

int AIStateMachine::IndexOfState(int id) const {
  return IndexOf(_states, id);
}

int AIStateMachine::IndexOfStateMachine(int id) const {
  return IndexOf(_stateMachines, id);
}

const AIStateMachine* AIStateMachine::FindChildStateMachine(int id) const {
  // Machines inside its children aren't searched.
  return id == ID() ? this : WithID(_stateMachines, id);
}

std::string AIStateMachine::MakeUniqueStateName(const std::string& name) const {
  // Only suggests a name and reserves nothing. With the space a taken "Roam" gives "Roam 0", where
  // AddState would make it "Roam0".
  return UniqueName(name, " ", [this](const std::string& tried) { return StateExist(IdOfName(tried)); });
}

std::string AIStateMachine::MakeUniqueStateMachineName(const std::string& name) const {
  return UniqueName(name, " ", [this](const std::string& tried) { return StateMachineExist(tried); });
}

}  // namespace BattlePlayerAI
