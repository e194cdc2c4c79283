/*
 * Eases the target's vertical angle towards a goal that drags shift, a part of the remaining way
 * each frame.
 */
#include "ui/shop/viewer3d/View3DRotator.h"

#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

namespace GameUI {

REGISTER(View3DRotator)

void View3DRotator::ResetVelocity() {
  if (_target) {
    _yAngle = _target->LocalAngles().y;
  }
}

void View3DRotator::AddVelocity(float addYAngle) {
  // With the default values a step of 100 pixels is cut to 80 and adds 24 degrees.
  _yAngle += std::clamp(addYAngle, -_maxVelocityValue, _maxVelocityValue) * _velocityFactor;
}

void View3DRotator::OnFrame() {
  engine::Vec3 angles = _target->LocalAngles();
  angles.y = engine::LerpAngle(angles.y, _yAngle, _lerpSpeed * engine::Time::Frame());
  _target->SetLocalAngles(angles);
}

}  // namespace GameUI
