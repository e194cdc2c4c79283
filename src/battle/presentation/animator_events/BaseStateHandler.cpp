/*
 * Turns the three callbacks of a state into one event, gated by the weight of the layer at that
 * moment.
 */
#include "battle/presentation/animator_events/BaseStateHandler.h"

#include "engine/animation/Animator.h"
#include "engine/text/Format.h"

REGISTER(BaseStateHandler)

void BaseStateHandler::OnEnter(engine::Animator& animator, const engine::StateInfo&, int layer) {
  Report(animator, layer, StateEventType::Start);
}
void BaseStateHandler::OnUpdate(engine::Animator& animator, const engine::StateInfo&, int layer) {
  Report(animator, layer, StateEventType::Update);
}
void BaseStateHandler::OnExit(engine::Animator& animator, const engine::StateInfo&, int layer) {
  Report(animator, layer, StateEventType::End);
}
void BaseStateHandler::Report(const engine::Animator& animator, int layer, StateEventType type) {
  // The margin allows for rounding: 0.995 passes, 0.5 doesn't. The weight is tested anew each
  // time, so a state entered at full weight and left during a fade reports Start but no End.
  if (animator.LayerWeight(layer) > 0.99f) {
    OnState(type);
  }
}

std::string BaseStateHandler::ToText() const {
  // One line for each bound handler, and an empty text when there is none.
  std::string text;
  for (const engine::HandlerInfo& reaction : OnState.Handlers()) {
    text += Format("handler: method name {0}, target {1} \n", reaction.Method, reaction.Class);
  }
  return text;
}
