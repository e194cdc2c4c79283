/*
 * Drives a value between 0 and 1 by a routine that counts down the seconds left in a pass and
 * sends them through a curve. Each change goes through SetValue, which clamps it and tells the
 * derived class. Play and StopHardly first stop the running routine, so that two never write the
 * value at once.
 */
#include "ui/framework/widgets/CustomTweenBase.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

namespace GameUI::Additional::Tween {

REGISTER(CustomTweenBase)

void CustomTweenBase::SetValue(float value) {
  _value = engine::Clamp01(value);
  OnValueTweenUpdated();
}

void CustomTweenBase::ResetValueAccordingToDirection() {
  SetValue(_direction == Direction::Backward ? _maxValue : _minValue);
}

void CustomTweenBase::Play(Direction direction, Style style, float durationSec, bool fromScratch) {
  StopRoutine(_running);
  _running = StartRoutine(Run(direction, style, durationSec, fromScratch));
}

void CustomTweenBase::StopHardly() {
  StopRoutine(_running);
  // OnValueTweenUpdated is still called by this, but none of the done calls.
  ResetValueAccordingToDirection();
}

engine::Routine CustomTweenBase::Run(Direction direction, Style style, float durationSec, bool fromScratch) {
  if (fromScratch) {
    // Waited for once, before the first pass; repeated passes follow without it.
    co_await engine::Seconds(_delaySec);
  }
  while (true) {
    // Seconds that are left of the pass. Going on from a value, the tween's own direction tells how far that is.
    float remaining = durationSec;
    if (!fromScratch) {
      remaining *= direction == _direction ? 1 - _value : _value;
    } else if (style != Style::PingPong) {
      ResetValueAccordingToDirection();
    }
    const bool forward = direction == Direction::Forward;
    // The value ends the pass, not the time, so the curve has to reach _maxValue going forward and
    // _minValue going backward.
    while (forward ? _value < _maxValue : _value > _minValue) {
      remaining -= engine::Time::Frame();
      const float left = engine::Div(remaining, durationSec);
      // From scratch, half a second into a pass of 2 leaves 0.75: on a straight curve the value is
      // 0.25 forward and 0.75 backward.
      SetValue(_curve.Evaluate(forward ? 1 - left : left));
      co_await engine::NextFrame();
    }
    forward ? OnForwardDone() : OnBackwardDone();

    if (style == Style::Once) {
      OnLoopDone();
      co_return;
    }
    if (style == Style::PingPong) {
      direction = forward ? Direction::Backward : Direction::Forward;
    } else {
      SetValue(forward ? 0 : 1);
    }
    fromScratch = true;
    // Gives the frame back even when a pass needed no step, else a repeating tween could spin here
    // forever.
    co_await engine::NextFrame();
  }
}

}  // namespace GameUI::Additional::Tween
