#pragma once

#include "engine/core/Event.h"
#include "engine/math/Curve.h"
#include "engine/math/Vectors.h"

// A vector that changes with time: shakes, sways and bobs of cameras and weapons. Its owner advances it once a frame
// while it isn't finished.
class BaseAnimationCurve {
 public:
  virtual ~BaseAnimationCurve() = default;

  bool Loop = false;
  // Curve time for each second.
  float CurveSpeed = 1;
  // A looping curve starts over, or passes the middle.
  engine::Event<> OnLoop;
  engine::Event<> OnHalfLoop;
  FIELDS(Loop, CurveSpeed)

  // The curve time of the end.
  virtual float GetLength() const = 0;
  virtual engine::Vec3 GetValue(float time) const = 0;
  bool Finished() const;
  // These two speak of CurveSpeed, not of a duration.
  float GetDuration() const { return CurveSpeed; }
  void SetDuration(float rate) { CurveSpeed = rate; }
  // Advances by this frame and gives the value there; zero without keys.
  engine::Vec3 ProcessCurve();
  void Reset() { _animationTime = 0; }

 private:
  void ProcessLoopAnimationTime();
  void ProcessSingleAnimationTime();

  float _animationTime = 0;
};

// One curve for each axis; the first one gives the length.
class Vector3AnimationCurve : public BaseAnimationCurve {
 public:
  engine::Curve CurveX;
  engine::Curve CurveY;
  engine::Curve CurveZ;
  FIELDS_WITH(BaseAnimationCurve, CurveX, CurveY, CurveZ)

  float GetLength() const override { return CurveX.LastTime(); }
  engine::Vec3 GetValue(float time) const override;
  void SetValue(float time, const engine::Vec3& value);
  void SetWrapMode(engine::CurveEnd inMode, engine::CurveEnd outMode);
};

// From one point to another, never beyond them.
class TargetAnimationCurve : public BaseAnimationCurve {
 public:
  engine::Curve Curve;
  engine::Vec3 From;
  engine::Vec3 To;
  FIELDS_WITH(BaseAnimationCurve, Curve, From, To)

  float GetLength() const override { return Curve.LastTime(); }
  engine::Vec3 GetValue(float time) const override;
};
