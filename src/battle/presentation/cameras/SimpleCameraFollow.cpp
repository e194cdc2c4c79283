/*
 * Each frame gives its object the target's pose, changed by two offsets that come from SetTarget
 * or from the pose at creation.
 */
#include "battle/presentation/cameras/SimpleCameraFollow.h"

REGISTER(SimpleCameraFollow)

void SimpleCameraFollow::SetTarget(const engine::Ref<engine::Object>& target, const engine::Vec3& positionOffset) {
  Owner().SetPose(target->Position(), target->Rotation());
  _target = target;
  _positionOffset = positionOffset;
  _rotationOffset = {};
}

void SimpleCameraFollow::OnCreated() {
  if (_target) {
    _positionOffset = Owner().Position() - _target->Position();
    // Taken relative to the target, so that the product in OnFrame gives back the starting
    // rotation.
    _rotationOffset = _target->Rotation().Inverse() * Owner().Rotation();
    Owner().SetPosition(_target->Position());
  }
}

void SimpleCameraFollow::OnFrame() {
  if (_target) {
    Owner().SetPose(_target->PointToWorld(_positionOffset), _target->Rotation() * _rotationOffset);
  }
}
