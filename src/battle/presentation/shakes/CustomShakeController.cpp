/*
 * Computes recoil from a charge that grows with each shot and fades in between. Shake works out a
 * new rotation from the charge, and UpdateController advances the settling that ShakeRotation
 * takes off it.
 */
#include "battle/presentation/shakes/CustomShakeController.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

REGISTER(CustomShakeController)

float RecoilFunctions::PingPong(float t, float length, int& dir) {
  // With a length of 2, t = 1 gives -1 and t = 3 gives 1: the result is 1 both times, but dir
  // tells the way out from the way back.
  const float fromTurn = engine::Repeat(t, 2 * length) - length;
  dir = engine::RoundToInt(fromTurn);
  return length - std::abs(fromTurn);
}
float RecoilFunctions::CalcWidthByTime(float t, float curveWidth) {
  return std::sqrt(t) * curveWidth * std::sin(std::pow(t - 0.05f, 5.0f));
}
engine::Vec3 RecoilFunctions::SevenSpreadFunc(float t, float curveHeight, float curveWidth) {
  return {CalcWidthByTime(t, curveWidth), CalcHeightByTime(t, curveHeight), 0};
}
engine::Vec3 RecoilFunctions::SimpleSeven(float tx, float ty, float width, float height) {
  const float climb = CalcHeightDamped(ty, height);
  return {climb >= height ? std::sin(tx) * width : climb * 0.25f, climb, 0};
}

void CustomShakeController::Shake(CameraShakeParameters&, WeaponType) {
  // The settled part is lost before the new shot adds to it: a charge of 2, half settled, and a
  // force of 1 make 2 * 0.5 + 1 = 2.
  _lastRecoilTime = _lastRecoilTime * (1 - _stifleProgress) + _recoilForce;
  _stifleProgress = 0;
  if (_lastRecoilTime <= 0) {
    return;
  }
  const float climb = RecoilFunctions::CalcHeightLinear(_lastRecoilTime, _height);
  if (climb < _height) {
    _xRecoilTime = 0;
  }
  _lastShakeRotation = {-climb, climb < _height ? RecoilFunctions::CalcWidthByTY(_lastRecoilTime, _maxWidth) : Swing(),
                        0};
}

float CustomShakeController::Swing() {
  if (!_isDelay) {
    _xRecoilTime += _recoilForce * 4;
  } else if (_currentIterations++ >= _iterationDelay) {
    _currentIterations = 0;
    _isDelay = false;
  }
  int dir = 0;
  const float side = RecoilFunctions::LeftRight(_xRecoilTime, _maxWidth, dir);
  // A pause begins when dir changes its sign between two shots. While it lasts _xRecoilTime stands
  // still, and so does the side.
  _isDelay = _isDelay || (_lastDir < 0) != (dir < 0);
  _lastDir = dir;
  return side;
}

void CustomShakeController::UpdateController() {
  _stifleProgress = engine::Clamp01(_stifleProgress + engine::Time::Frame() * _stifleForce);
}
