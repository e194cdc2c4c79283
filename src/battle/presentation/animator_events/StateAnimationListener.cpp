/*
 * Forwards the time of a state on each update, and its exit, without regard to the layer's weight.
 */
#include "battle/presentation/animator_events/StateAnimationListener.h"

REGISTER(StateAnimationListener)

void StateAnimationListener::OnUpdate(engine::Animator&, const engine::StateInfo& state, int) {
  OnStateUpdate(state.Time);
}
void StateAnimationListener::OnExit(engine::Animator&, const engine::StateInfo&, int) {
  OnStateExit();
}
