/*
 * Moves a curve time on by the frame time multiplied by CurveSpeed and samples a vector there.
 * ProcessCurve chooses between looping and stopping at the end, while the derived classes supply
 * the length and the value.
 */
#include "foundation/AnimationCurves.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

using engine::Vec3;

bool BaseAnimationCurve::Finished() const {
  // A curve of length 0 that doesn't loop is finished from the start.
  return !Loop && _animationTime == GetLength();
}
Vec3 BaseAnimationCurve::ProcessCurve() {
  if (GetLength() == 0) {
    return {};
  }
  Loop ? ProcessLoopAnimationTime() : ProcessSingleAnimationTime();
  return GetValue(_animationTime);
}
void BaseAnimationCurve::ProcessLoopAnimationTime() {
  const float length = GetLength();
  const float middle = length * 0.5f;
  const float before = _animationTime;
  _animationTime = before + engine::Time::Frame() * CurveSpeed;
  if (_animationTime > length) {
    // Keeps the overshoot: with length 2, a step from 1.9 to 2.2 goes on at 0.2.
    _animationTime -= length;
    OnLoop();
  }
  if (before < middle && _animationTime > middle) {
    OnHalfLoop();
  }
}
void BaseAnimationCurve::ProcessSingleAnimationTime() {
  // Lands exactly on the length, which is how the end is known.
  _animationTime = std::min(_animationTime + engine::Time::Frame() * CurveSpeed, GetLength());
}

Vec3 Vector3AnimationCurve::GetValue(float time) const {
  return {CurveX.Evaluate(time), CurveY.Evaluate(time), CurveZ.Evaluate(time)};
}
void Vector3AnimationCurve::SetValue(float time, const Vec3& value) {
  // Each axis gets a key at the same time, which keeps CurveX valid as the length of all three.
  CurveX.Add({time, value.x});
  CurveY.Add({time, value.y});
  CurveZ.Add({time, value.z});
}
void Vector3AnimationCurve::SetWrapMode(engine::CurveEnd inMode, engine::CurveEnd outMode) {
  for (engine::Curve* curve : {&CurveX, &CurveY, &CurveZ}) {
    curve->Before = inMode;
    curve->After = outMode;
  }
}

Vec3 TargetAnimationCurve::GetValue(float time) const {
  // With From 0 and To 8 on an axis, a curve value of 0.25 gives 2.
  return engine::Lerp(From, To, Curve.Evaluate(time));
}
