/*
 * Plays shakes through a rotation tween: Shake sets it up and starts it, and OnFrame hands its
 * angles to Apply until its duration has passed. The camera controller can also take a push, which
 * writes the same rotation and shrinks from frame to frame.
 */
#include "battle/presentation/shakes/TweenShakes.h"

#include "battle/weapons/BattleWeapon.h"
#include "engine/core/Time.h"

REGISTER(TweenShaker)
REGISTER(FPSCameraShaker)
REGISTER(CameraTweenShakeController)

using engine::Vec3;

void TweenShaker::OnCreated() {
  _tween = GetInDescendants<engine::RotationTween>(true);
}

void TweenShaker::Shake(const Vec3& vector, const CameraShakeParameters& parameters) {
  if (parameters.Swallows(_lastShakeTime)) {
    return;
  }
  _tween->SetDuration(parameters.ShakeReturn);
  // An additive shake starts from the angles reached so far, which have to be read before the
  // reset below.
  _tween->SetFrom(parameters.Additive ? _tween->Value() : Vec3());
  _tween->SetTo(vector);
  _tween->ResetToStart();
  _tween->PlayForward();
  _lastShakeTime = engine::Time::Now();
  _shaking = true;
}

void TweenShaker::OnFrame() {
  if (!_shaking) {
    return;
  }
  if (engine::Time::Now() > _lastShakeTime + _tween->Duration()) {
    StopTween();
  }
  // Also reached in the frame that stops the tween, so its last angles still get through.
  Apply(_tween->Value());
}
void TweenShaker::StopTween() {
  _tween->Stop();
  _shaking = false;
}

void CameraTweenShakeController::Shake(const BattleWeapon& weapon) {
  if (CameraShakeParameters* parameters = _defaults.Find(weapon.Type())) {
    Shake(parameters->GetRandomVector(), *parameters);
  }
}
void CameraTweenShakeController::Shake(const Vec3& vector, bool additional) {
  _shakeRotation = additional ? _shakeRotation + vector : vector;
  _isPushed = true;
}

void CameraTweenShakeController::OnFrame() {
  TweenShaker::OnFrame();
  if (_isPushed) {
    // The step is a share of what is left: in a frame of 0.02 seconds a tenth goes, so a length of
    // 10 becomes 9.
    _shakeRotation = MoveTowards(_shakeRotation, Vec3(), _shakeRotation.Length() * 5 * engine::Time::Frame());
    // A shrinking share alone wouldn't reach zero, so a small rest is cut off.
    _isPushed = _shakeRotation.Length() >= 0.01f;
    _shakeRotation = _isPushed ? _shakeRotation : Vec3();
  }
}

void CameraTweenShakeController::Resurrect() {
  StopTween();
  _shakeRotation = {};
}
