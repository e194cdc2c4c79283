#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/catalogue/WeaponType.h"
#include "engine/core/Life.h"

// Within which angle a view is drawn to a target, and how fast. Angles are degrees.
class AutoAimLimits {
 public:
  AutoAimLimits(float minAngle, float maxAngle, float lowAngle, float minSpeed, float maxSpeed, float maxSpeedInZoom,
                float minCorrectionDistance);

  void SetZoom(bool zoom) { _zoom = zoom; }
  float MaxSpeed() const { return _zoom ? _maxSpeedInZoom : _maxSpeed; }
  // A target at this angle is out already.
  float ClampedAngle() const { return _clampedAngle; }
  void SetClampedAngle(float angle) { _clampedAngle = angle; }
  float ClampedSpeed() const { return _clampedSpeed; }
  void SetClampedSpeed(float speed) { _clampedSpeed = speed; }
  // Above 0 it fixes the height of the aim: from the top of the target to its bottom at 1.
  std::optional<float> ManualTopToBottomTargetLerp() const { return _topToBottom; }
  void SetManualTopToBottomTargetLerp(std::optional<float> lerp) { _topToBottom = lerp; }

  // The nearer, the faster and the wider.
  float CorrectSpeedByAngle(float angle);
  void CorrectSpeedByDistance(float distance);
  void CorrectAngleByDistance(float distance);
  void OverralCorrection(float distance, float angle);

 private:
  float Nearness(float distance) const;

  float _minAngle;
  float _maxAngle;
  float _lowAngle;  // below it the speed is the highest
  float _minSpeed;
  float _maxSpeed;
  float _maxSpeedInZoom;
  float _minCorrectionDistance;
  float _clampedAngle;
  float _clampedSpeed;
  bool _zoom = false;
  std::optional<float> _topToBottom;
};

// The limits, and which targets and weapons they are for.
template <class T>
class AutoAimConfiguration : public AutoAimLimits {
 public:
  using Predicate = std::function<bool(const engine::Ref<T>&)>;

  // A target counts only when the predicate says so.
  AutoAimConfiguration(float minAngle, float maxAngle, float lowAngle, float minSpeed, float maxSpeed,
                       float maxSpeedInZoom, float minCorrectionDistance, Predicate exceptionPredicate,
                       std::vector<WeaponType> weaponsWithoutAutoAim = {})
      : AutoAimLimits(minAngle, maxAngle, lowAngle, minSpeed, maxSpeed, maxSpeedInZoom, minCorrectionDistance),
        _exceptionPredicate(std::move(exceptionPredicate)),
        _weaponsWithoutAutoAim(std::move(weaponsWithoutAutoAim)) {}

  bool Accepts(const engine::Ref<T>& target) const {
    return target && (!_exceptionPredicate || _exceptionPredicate(target));
  }
  const std::vector<WeaponType>& WeaponsWithoutAutoAim() const { return _weaponsWithoutAutoAim; }

 private:
  Predicate _exceptionPredicate;
  std::vector<WeaponType> _weaponsWithoutAutoAim;
};
