#pragma once

#include <map>
#include <string_view>

#include "battle/presentation/animator_events/BaseStateHandler.h"

// Sits on a whole layer and tells of its states by their names, whatever the layer weighs.
// No graph of the game has it: BaseStateHandler does the job.
class AnimatorEventBehavior : public engine::StateBehaviour {
  using Reactions = engine::Event<StateEventType>;
  using Listeners = engine::Event<int, StateEventType>;

 public:
  // A listener hears of every state, with the hash of its path.
  template <class T, class Method>
  void AddAnyStateListener(T* target, Method listener) {
    if (AcceptsListener(Describe<Listeners>(target, listener))) {
      _anyStateEvents.Add(target, listener);
    }
  }
  template <class T, class Method>
  void RemoveAnyStateListener(T* target, Method listener) {
    _anyStateEvents.Remove(target, listener);
  }

  // A state takes each method once, even of another object.
  template <class T, class Method>
  void AddStateEvent(std::string_view stateName, T* target, Method reaction) {
    if (!ContainEvent(stateName, target, reaction)) {
      ReactionsOf(stateName).Add(target, reaction);
    }
  }
  template <class T, class Method>
  bool ContainEvent(std::string_view stateName, T* target, Method reaction) const {
    return ContainsMethod(stateName, Describe<Reactions>(target, reaction));
  }
  template <class T, class Method>
  void RemoveStateEvent(std::string_view stateName, T* target, Method reaction) {
    ReactionsOf(stateName).Remove(target, reaction);
  }
  bool IsContainStateEvents(std::string_view stateName) const;
  // The listeners to every state stay.
  void Clear();

  void OnEnter(engine::Animator& animator, const engine::StateInfo& state, int layer) override;
  void OnUpdate(engine::Animator& animator, const engine::StateInfo& state, int layer) override;
  void OnExit(engine::Animator& animator, const engine::StateInfo& state, int layer) override;

 private:
  template <class Event, class T, class Method>
  static engine::HandlerInfo Describe(T* target, Method method) {
    Event single;
    single.Add(target, method);
    return single.Handlers().front();
  }
  bool AcceptsListener(const engine::HandlerInfo& listener) const;
  bool ContainsMethod(std::string_view stateName, const engine::HandlerInfo& reaction) const;
  Reactions& ReactionsOf(std::string_view stateName);
  void Report(const engine::StateInfo& state, StateEventType type);

  std::map<int, Reactions> _stateEvents;  // by the hash of the state's name
  Listeners _anyStateEvents;

  COMPONENT(AnimatorEventBehavior, engine::StateBehaviour)
  FIELDS()
};
