/*
 * Passes the enter, update and exit of a layer's states to two sets of handlers: those for every
 * state, and those kept under one state's name. Report serves both, the general listeners first.
 * Names are hashed on the way in, so registering and reporting meet at the same key.
 */
#include "battle/presentation/animator_events/AnimatorEventBehavior.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"

REGISTER(AnimatorEventBehavior)

bool AnimatorEventBehavior::AcceptsListener(const engine::HandlerInfo& listener) const {
  // Compares the whole handler description, whereas ContainsMethod compares only method and class.
  const bool isKnown = std::ranges::count(_anyStateEvents.Handlers(), listener) > 0;
  if (isKnown) {
    engine::Log::Error("already in all listeners collection");
  }
  return !isKnown;
}

bool AnimatorEventBehavior::ContainsMethod(std::string_view stateName, const engine::HandlerInfo& reaction) const {
  const auto found = _stateEvents.find(engine::Animator::Hash(stateName));
  return found != _stateEvents.end() && std::ranges::any_of(found->second.Handlers(), [&](const auto& known) {
           // The target is left out, so a second object of the same class is refused for a method
           // that the state already has.
           return known.Method == reaction.Method && known.Class == reaction.Class;
         });
}
bool AnimatorEventBehavior::IsContainStateEvents(std::string_view stateName) const {
  const auto found = _stateEvents.find(engine::Animator::Hash(stateName));
  // An entry alone proves nothing: ReactionsOf creates one even for a removal, and removing the
  // last reaction leaves it empty.
  return found != _stateEvents.end() && found->second.HasHandlers();
}
AnimatorEventBehavior::Reactions& AnimatorEventBehavior::ReactionsOf(std::string_view stateName) {
  return _stateEvents[engine::Animator::Hash(stateName)];
}
void AnimatorEventBehavior::Clear() {
  _stateEvents.clear();
}

void AnimatorEventBehavior::OnEnter(engine::Animator&, const engine::StateInfo& state, int) {
  Report(state, StateEventType::Start);
}
void AnimatorEventBehavior::OnUpdate(engine::Animator&, const engine::StateInfo& state, int) {
  Report(state, StateEventType::Update);
}
void AnimatorEventBehavior::OnExit(engine::Animator&, const engine::StateInfo& state, int) {
  Report(state, StateEventType::End);
}
void AnimatorEventBehavior::Report(const engine::StateInfo& state, StateEventType type) {
  _anyStateEvents(state.PathHash, type);
  // Looked up by the plain name, while the listeners above get the path. Two states of one name in
  // different groups share their reactions but differ for the listeners.
  if (const auto found = _stateEvents.find(state.NameHash); found != _stateEvents.end()) {
    found->second(type);
  }
}
