#pragma once

#include "engine/core/Component.h"
#include "engine/math/Curve.h"

namespace GameUI::Additional::Tween {

NAMED_ENUM(Direction, Forward, Backward)
NAMED_ENUM(Style, Once, Loop, PingPong)

// Moves a value between 0 and 1 in passes, by a routine of its own.
class CustomTweenBase : public engine::Component {
 public:
  float Value() const { return _value; }
  float TotalOneCycleDuration() const { return _delaySec + _durationSec; }

  // From scratch: after the delay, from the beginning. Else on from the present value.
  void Play(bool fromScratch) { Play(_direction, _style, _durationSec, fromScratch); }
  // Goes on from the present value to this end, and is done there.
  void StopSmoothly(Direction dir) { Play(dir, Style::Once, _durationSec, false); }
  // Back to the beginning, without telling anybody.
  void StopHardly();

 protected:
  virtual void OnValueTweenUpdated() = 0;
  virtual void OnForwardDone() = 0;
  virtual void OnBackwardDone() = 0;
  // Only of the style Once: the others never end.
  virtual void OnLoopDone() = 0;

 private:
  void Play(Direction direction, Style style, float durationSec, bool fromScratch);
  engine::Routine Run(Direction direction, Style style, float durationSec, bool fromScratch);
  void SetValue(float value);
  void ResetValueAccordingToDirection();

  float _value = 0;
  Direction _direction = Direction::Forward;
  Style _style = Style::Once;
  float _delaySec = 0;
  float _durationSec = 1;
  float _minValue = 0;  // a pass ends at these
  float _maxValue = 1;
  engine::Curve _curve = engine::Curve::Straight(0, 0, 1, 1);
  engine::RoutineHandle _running;

  COMPONENT(CustomTweenBase, engine::Component)
  FIELDS(_value, _direction, _style, _delaySec, _durationSec, _minValue, _maxValue, _curve)
};

}  // namespace GameUI::Additional::Tween
