/*
 * Fits a clip to a wanted duration by setting a speed parameter once its state is reached.
 */
#include "battle/presentation/animator_events/StatePlayback.h"

#include <algorithm>

#include "foundation/AnimationExtension.h"

float ClipSpeed(float length, float duration) {
  // A clip of 2 seconds that should last 0.5 runs at speed 4. The floor prevents division by zero:
  // a duration of 0 gives 200.
  return length / std::max(duration, 0.01f);
}

engine::Routine FitState(engine::Ref<engine::Animator> animator, std::string stateName, int layer,
                         std::string parameter, float duration) {
  WaitForAnimatorState entered(stateName, animator, layer);
  co_await entered;
  // During a transition the wanted state is still the next one, and the current clip would give
  // the wrong length.
  const float length = animator->Next(layer).Is(stateName)
                           ? AnimationExtension::GetNextSingleClipLenght(animator, layer)
                           : AnimationExtension::GetCurrentSingleClipLenght(animator, layer);
  animator->SetFloat(parameter, ClipSpeed(length, duration));
}
