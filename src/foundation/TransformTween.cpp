/*
 * Launch places the object and sets the base speed; each physics step then adds to the covered
 * distance and blends start and end by it.
 */
#include "foundation/TransformTween.h"

#include "engine/core/Time.h"

REGISTER(TransformTween)

void TransformTween::Launch(const engine::Vec3& start, const engine::Vec3& end, float delay, bool tweenOut) {
  _tweenOut = tweenOut;
  _start = start;
  _end = end;
  _distance = Distance(start, end);
  _position = 0;
  _speed = _distance / delay;
  _active = _distance > 0;
  _finished = !_active;
  Owner().SetLocalPosition(_active ? start : end);
}
void TransformTween::OnPhysicsStep() {
  if (!_active) {
    return;
  }
  // Easing falls from 1.5 at the start to 0.75 halfway; without the floor of 0.05 the steps would
  // shrink towards nothing before the end.
  const float factor = _tweenOut ? 1 : (_distance - _position) * 1.5f / _distance;
  _position += std::max(factor, 0.05f) * _speed * engine::Time::PhysicsStep();
  Owner().SetLocalPosition((_end * _position + _start * (_distance - _position)) / _distance);
  if (_position >= _distance) {
    // The last step may overshoot, so the exact end is set.
    Owner().SetLocalPosition(_end);
    _finished = true;
    _active = false;
  }
}
