/*
 * Plays one of two curves at a time as a rotation of the view. A call picks a curve and restarts
 * it, UpdateController samples it, and the first update after its end puts the rotation back to
 * zero.
 */
#include "battle/presentation/shakes/CameraExternalShakeController.h"

REGISTER(CameraExternalShakeController)

void CameraExternalShakeController::ExplosionShake(float power) {
  _power = power;
  _currentCurve = &_explosionCurve;
  _currentCurve->Reset();
}

void CameraExternalShakeController::Shake(const engine::Vec3& vector, float duration, bool additional) {
  _shakeCurve.SetDuration(duration);
  _shakeCurve.From = additional ? _shakeRotation : engine::Vec3();
  _shakeCurve.To = vector;
  _currentCurve = &_shakeCurve;
  _currentCurve->Reset();
}

void CameraExternalShakeController::UpdateController() {
  if (_currentCurve == nullptr || _currentCurve->Finished()) {
    Resurrect();
  } else {
    _shakeRotation = _currentCurve->ProcessCurve() * _power;
  }
}

void CameraExternalShakeController::Resurrect() {
  _currentCurve = nullptr;
  _shakeRotation = {};
}
