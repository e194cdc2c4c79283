/*
 * Gives an offset for the weapon that Shake starts, UpdateController advances and Resurrect clears
 * at once.
 */
#pragma once

#include "engine/core/Component.h"
#include "foundation/AnimationCurves.h"

// Kicks the weapon at an aimed shot.
class WeaponShakeController : public engine::Component {
 public:
  const engine::Vec3& ShakePosition() const { return _shakePosition; }

  void Shake();
  // After each frame.
  void UpdateController();
  void Resurrect();

 private:
  // Copied into the curve at each Shake, so an end point set on the curve itself is overwritten.
  engine::Vec3 _targetPosition;
  TargetAnimationCurve _shakeCurve;
  bool _curveShake = false;
  engine::Vec3 _shakePosition;

  COMPONENT(WeaponShakeController, engine::Component)
  FIELDS(FIELD_AS(_targetPosition, "TargetPosition"), FIELD_AS(_shakeCurve, "ShakeCurve"))
};
