/*
 * Turns shots into a rotation of the view: Shake aims the curve at a random vector and
 * UpdateController samples it until it ends. Init has to come first, since it loads the defaults
 * for parameters without a type.
 */
#include "battle/presentation/shakes/CameraShakeController.h"

#include "battle/weapons/ShotController.h"
#include "engine/core/Time.h"

REGISTER(CameraShakeController)

using engine::Vec3;

void CameraShakeController::Init(SoldierController&, ShotController& shotCtrl) {
  _shotCtrl = shotCtrl;
  _defaults.Load();
}

void CameraShakeController::Shake(CameraShakeParameters& sp, WeaponType wt) {
  CameraShakeParameters* shake = sp.ParametersType == ShakeSettingType::None ? _defaults.Find(wt) : &sp;
  if (shake == nullptr) {
    return;
  }
  // Stored before the checks below, so it describes the last shot even if that shot is swallowed.
  _currentShotShakeParameters = *shake;
  if (shake->ShakeReturn <= 0 || shake->Swallows(_lastShakeTime)) {
    return;
  }
  // The curve takes a speed: a ShakeReturn of 0.25 seconds gives 4. The check above keeps zero out
  // of the division.
  _shakeCurve.SetDuration(1 / shake->ShakeReturn);
  _shakeCurve.From = shake->Additive ? _shakeRotation : Vec3();
  _shakeCurve.To = shake->GetRandomVector() * (_shotCtrl ? _shotCtrl->GetShotShakeEffectMultipler() : 1);
  _shakeCurve.Reset();
  _curveShake = true;
  _lastShakeTime = engine::Time::Now();
}

void CameraShakeController::Shake(const Vec3& vector, bool additional) {
  _shakeRotation = additional ? _shakeRotation + vector : vector;
}

void CameraShakeController::UpdateController() {
  _curveShake = _curveShake && !_shakeCurve.Finished();
  if (_curveShake) {
    _shakeRotation = _shakeCurve.ProcessCurve();
  }
}

void CameraShakeController::Resurrect() {
  _curveShake = false;
  _shakeRotation = {};
}
