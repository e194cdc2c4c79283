#pragma once

#include "engine/animation/StateBehaviour.h"

// Tells how far one state has come, and when it is left. The game itself doesn't use it: BaseStateHandler does the job.
class StateAnimationListener : public engine::StateBehaviour {
 public:
  // 1 = the end.
  engine::Event<float> OnStateUpdate;
  engine::Event<> OnStateExit;

  void OnUpdate(engine::Animator& animator, const engine::StateInfo& state, int layer) override;
  void OnExit(engine::Animator& animator, const engine::StateInfo& state, int layer) override;

  COMPONENT(StateAnimationListener, engine::StateBehaviour)
  FIELDS()
};
