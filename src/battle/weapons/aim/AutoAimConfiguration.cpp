/*
 * Works out the angle and speed limits of the aim assist from the distance and angle of a target.
 * The results stay in _clampedAngle and _clampedSpeed until the next correction.
 */
#include "battle/weapons/aim/AutoAimConfiguration.h"

#include "engine/math/Scalars.h"

using engine::InverseLerp;
using engine::Lerp;

AutoAimLimits::AutoAimLimits(float minAngle, float maxAngle, float lowAngle, float minSpeed, float maxSpeed,
                             float maxSpeedInZoom, float minCorrectionDistance)
    : _minAngle(minAngle),
      _maxAngle(maxAngle),
      _lowAngle(lowAngle),
      _minSpeed(minSpeed),
      _maxSpeed(maxSpeed),
      _maxSpeedInZoom(maxSpeedInZoom),
      _minCorrectionDistance(minCorrectionDistance),
      _clampedAngle(minAngle),
      _clampedSpeed(minSpeed) {}

float AutoAimLimits::CorrectSpeedByAngle(float angle) {
  // With a low angle of 2 and a clamped angle of 10, a target at 4 degrees gets three quarters of
  // the way from the lowest speed to the highest.
  _clampedSpeed =
      angle < _lowAngle ? MaxSpeed() : Lerp(_minSpeed, MaxSpeed(), 1 - InverseLerp(_lowAngle, _clampedAngle, angle));
  return _clampedSpeed;
}

void AutoAimLimits::CorrectSpeedByDistance(float distance) {
  // Farther away, the last speed stays.
  if (distance <= _minCorrectionDistance) {
    _clampedSpeed = Lerp(_minSpeed, MaxSpeed(), Nearness(distance));
  }
}

void AutoAimLimits::CorrectAngleByDistance(float distance) {
  _clampedAngle = Lerp(_minAngle, _maxAngle, Nearness(distance));
}

void AutoAimLimits::OverralCorrection(float distance, float angle) {
  // The angle goes first, because the speed is scaled against _clampedAngle.
  CorrectAngleByDistance(distance);
  CorrectSpeedByAngle(angle);
}

float AutoAimLimits::Nearness(float distance) const {
  return 1 - InverseLerp(0, _minCorrectionDistance, distance);
}
