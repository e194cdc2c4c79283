/*
 * Moves a factor between 0 and 1 as time passes and turns it into a value of the object. OnFrame
 * or OnPhysicsStep, whichever fits the clock, calls Advance; Sample then sends the factor through
 * the curve to Apply, which ends in the SetValue of the concrete tween.
 */
#include "engine/ui/Tween.h"

#include "engine/core/Time.h"
#include "engine/ui/Rect.h"

namespace engine {

REGISTER(Tween)
REGISTER(AlphaTween)
REGISTER(ScaleTween)
REGISTER(PositionTween)
REGISTER(RotationTween)

void Tween::SetFactor(float factor) {
  _factor = std::clamp(factor, 0.0f, 1.0f);
}

void Tween::Play(bool forward) {
  _forward = forward;
  SetEnabled(true);
}

void Tween::ResetToStart() {
  _forward = true;
  ResetToDirectionStart();
}

void Tween::ResetToDirectionStart() {
  _waited = 0;
  Sample(_forward ? 0.0f : 1.0f);
}

void Tween::Sample(float factor, bool finished) {
  _factor = std::clamp(factor, 0.0f, 1.0f);
  Apply(_curve.Evaluate(_factor));
  if (finished) {
    OnFinished();
  }
}

void Tween::Launch(Tween& tween) {
  tween.ResetToStart();
  tween.PlayForward();
}

void Tween::Advance(float seconds) {
  if (_waited < _delay) {
    _waited += seconds;
    if (_waited < _delay) {
      return;
    }
    // Only the time beyond the delay moves it: a delay of 0.5 with 0.48 waited and a step of 0.05
    // leaves 0.03.
    seconds = _waited - _delay;
  }
  // Without a duration one step covers the whole way.
  const float step = _duration > 0 ? seconds / _duration : 1;
  float factor = _factor + (_forward ? step : -step);
  constexpr float ROUNDING = 1e-4f;  // of many small steps
  const bool ends = _forward ? factor > 1 - ROUNDING : factor < ROUNDING;
  if (ends && _style == TweenStyle::Once) {
    // Disabled first, so that a handler of OnFinished can play it again without being stopped
    // afterwards.
    SetEnabled(false);
    Sample(_forward ? 1.0f : 0.0f, true);
    return;
  }
  if (ends && _style == TweenStyle::Loop) {
    // Works both ways: 1.2 goes on at 0.2, and -0.2 at 0.8.
    factor -= std::floor(factor);
  } else if (ends) {
    // What went past the end is walked back: 1.25 becomes 0.75, now in reverse.
    const float over = std::clamp(_forward ? factor - 1 : -factor, 0.0f, 1.0f);
    factor = _forward ? 1 - over : over;
    _forward = !_forward;
  }
  Sample(factor);
}

void Tween::OnFrame() {
  if (_clock == TweenClock::Frame) {
    Advance(Time::Frame());
  }
}

void Tween::OnPhysicsStep() {
  if (_clock == TweenClock::PhysicsStep) {
    Advance(Time::Frame());
  }
}

float AlphaTween::Value() const {
  const Ref<UIRect> rect = Get<UIRect>();
  return rect ? rect->Alpha() : 1;
}

void AlphaTween::SetValue(const float& alpha) {
  if (const Ref<UIRect> rect = Get<UIRect>()) {
    rect->SetAlpha(alpha);
  }
}

Vec3 ScaleTween::Value() const {
  return Owner().LocalScale();
}

void ScaleTween::SetValue(const Vec3& scale) {
  Owner().SetLocalScale(scale);
}

Vec3 PositionTween::Value() const {
  return _inWorld ? Owner().Position() : Owner().LocalPosition();
}

void PositionTween::SetValue(const Vec3& position) {
  _inWorld ? Owner().SetPosition(position) : Owner().SetLocalPosition(position);
}

Vec3 RotationTween::Value() const {
  return Owner().LocalAngles();
}

void RotationTween::SetValue(const Vec3& degrees) {
  Owner().SetLocalAngles(degrees);
}

}  // namespace engine
