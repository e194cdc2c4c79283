#pragma once

#include <functional>
#include <string>

#include "engine/animation/Animator.h"

// Waits until the layer is in the state or on its way there, then sets the speed parameter so that the state's clip
// lasts so many seconds.
engine::Routine FitState(engine::Ref<engine::Animator> animator, std::string stateName, int layer,
                         std::string parameter, float duration);
// The speed at which a clip lasts so many seconds; one without any time passes in a frame.
float ClipSpeed(float length, float duration);

// Runs a copy, so that a callback may put another one in its own place. Nothing for an empty one.
inline void RunCallback(std::function<void()> callback) {
  if (callback) {
    callback();
  }
}
