/*
 * Moves the weapon's offset along a curve towards the target position; a new shot restarts it from
 * zero, even in the middle of a kick.
 */
#include "battle/presentation/shakes/WeaponShakeController.h"

REGISTER(WeaponShakeController)

void WeaponShakeController::Shake() {
  _shakeCurve.From = {};
  _shakeCurve.To = _targetPosition;
  _shakeCurve.Reset();
  _curveShake = true;
}

void WeaponShakeController::UpdateController() {
  _curveShake = _curveShake && !_shakeCurve.Finished();
  if (_curveShake) {
    _shakePosition = _shakeCurve.ProcessCurve();
  }
}

void WeaponShakeController::Resurrect() {
  _curveShake = false;
  _shakePosition = {};
}
