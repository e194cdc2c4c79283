#pragma once

#include "engine/core/Component.h"

namespace GameUI {

// Turns a pivot about its vertical axis after an angle that drags move, so that it coasts on when the finger lifts.
class View3DRotator : public engine::Component {
 public:
  // It stays where it is.
  void ResetVelocity();
  // Pixels.
  void AddVelocity(float addYAngle);
  // Degrees.
  void SetTarget(float yTarget) { _yAngle = yTarget; }

 protected:
  void OnEnabled() override { ResetVelocity(); }
  void OnDisabled() override { ResetVelocity(); }
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _target;
  float _lerpSpeed = 3;
  float _velocityFactor = 0.3f;  // degrees for a pixel
  float _maxVelocityValue = 80;  // pixels of one step
  float _yAngle = 0;

  COMPONENT(View3DRotator, engine::Component)
  FIELDS(_target, _lerpSpeed, _velocityFactor, _maxVelocityValue)
};

}  // namespace GameUI
