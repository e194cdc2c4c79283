#pragma once

#include <string>

#include "engine/animation/StateBehaviour.h"

enum class StateEventType { Start, Update, End };

// Sits on a state of an animator's graph and tells views how it runs. Silent while its layer doesn't weigh fully.
class BaseStateHandler : public engine::StateBehaviour {
 public:
  engine::Event<StateEventType> OnState;

  // What views bind to; it need not be the name of the state.
  const std::string& StateName() const { return _stateName; }

  // The same method of the same object is bound once.
  template <class T, class Method>
  void Subscribe(T* target, Method reaction) {
    OnState.Remove(target, reaction);
    OnState.Add(target, reaction);
  }
  template <class T, class Method>
  void Unsubscribe(T* target, Method reaction) {
    OnState.Remove(target, reaction);
  }

  void OnEnter(engine::Animator& animator, const engine::StateInfo& state, int layer) override;
  void OnUpdate(engine::Animator& animator, const engine::StateInfo& state, int layer) override;
  void OnExit(engine::Animator& animator, const engine::StateInfo& state, int layer) override;
  std::string ToText() const override;

 private:
  void Report(const engine::Animator& animator, int layer, StateEventType type);

  std::string _stateName;

  COMPONENT(BaseStateHandler, engine::StateBehaviour)
  FIELDS(FIELD_AS(_stateName, "StateName"))
};
