/*
 * Makes joints follow the angles of a source joint. Activate records the starting rotations and
 * must come first; SetSourceProgress poses the source, and UpdateGroup carries its angles over to
 * the children. PalmController updates its fingers on request, besides the groups' own update
 * after a frame.
 */
#include "battle/avatar/kinematics/RotationGroup.h"

#include "engine/math/Scalars.h"

REGISTER(RotationGroup)
REGISTER(PalmController)

using engine::Vec3;

void RotationGroup::Activate() {
  _sourceInitialRotation = Owner().LocalRotation();
  for (RotationChild& child : _groupTransform) {
    child.initialRotation = child.childTranform->LocalRotation();
  }
  _isActive = !_groupTransform.empty();
}

void RotationGroup::SetSourceProgress(float progress) {
  _sourceProgress = progress;
  // A range of 0 to 90 and a progress of 0.5 give 45 degrees.
  const float angle = engine::Lerp(_groupWorkingRange.x, _groupWorkingRange.y, progress);
  const auto angleOf = [&](RotationGroupAxis axis, float own) {
    // Axes x and z add up to 5; 5 & 2 is 0, so y then keeps its own angle.
    return (static_cast<int>(_progressUseAxis) & static_cast<int>(axis)) != 0 ? angle : own;
  };
  const Vec3 own = _source->LocalAngles();
  _source->SetLocalAngles({angleOf(RotationGroupAxis::x, own.x), angleOf(RotationGroupAxis::y, own.y),
                           angleOf(RotationGroupAxis::z, own.z)});
}

void RotationGroup::UpdateGroup() {
  if (!_isActive) {
    return;
  }
  const Vec3 turn = _source->LocalAngles() - _sourceInitialRotation.Angles();
  for (const RotationChild& child : _groupTransform) {
    const Vec3 initial = child.initialRotation.Angles();
    const engine::Quat turned = engine::Quat::FromAngles(
        child.LockX ? initial.x : turn.x, child.LockY ? initial.y : turn.y, child.LockZ ? initial.z : turn.z);
    // Blends from the recorded rotation, not the present one, so repeated updates don't add up.
    child.childTranform->SetLocalRotation(Lerp(child.initialRotation, turned, child.Weight));
  }
}

void PalmController::UpdateAll() {
  for (const engine::Ref<RotationGroup>& finger : {_thumb, _index, _middle, _ring, _little}) {
    if (finger) {
      finger->UpdateGroup();
    }
  }
}
