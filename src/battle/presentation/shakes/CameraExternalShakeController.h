#pragma once

#include "engine/core/Component.h"
#include "foundation/AnimationCurves.h"

// Jolts the local player's view at an explosion. A new one takes the place of the last.
class CameraExternalShakeController : public engine::Component {
 public:
  // Degrees.
  const engine::Vec3& ShakeRotation() const { return _shakeRotation; }

  void ExplosionShake(float power);
  // Scaled by the power of the last explosion; the duration is the speed of the curve.
  void Shake(const engine::Vec3& vector, float duration, bool additional);
  // After each frame.
  void UpdateController();
  void Resurrect();

 private:
  Vector3AnimationCurve _explosionCurve;
  TargetAnimationCurve _shakeCurve;
  BaseAnimationCurve* _currentCurve = nullptr;  // one of the two while it shakes
  float _power = 1;
  engine::Vec3 _shakeRotation;

  COMPONENT(CameraExternalShakeController, engine::Component)
  FIELDS(FIELD_AS(_explosionCurve, "ExplosionCurve"), FIELD_AS(_shakeCurve, "ShakeCurve"))
};
