/*
 * Moves an object after a target in every frame: Follow takes over position and rotation, Follow2D
 * only the chosen axes of the position. Without a target both leave the object alone.
 */
#include "foundation/Follow.h"

#include "foundation/Utils.h"

REGISTER(Follow)
REGISTER(Follow2D)

void Follow::SetTarget(const engine::Ref<engine::Object>& target, const engine::Vec3& positionOffset) {
  // Jumps to the target at once, still without the offset, which OnFrame applies. The target is
  // read here, so it must not be null; Disable is the way to let go.
  Owner().SetPose(target->Position(), target->Rotation());
  _positionOffset = positionOffset;
  _target = target;
  _initialOffset = {};
}
void Follow::OnFrame() {
  if (_target) {
    Owner().SetPose(_target->PointToWorld(_initialOffset.position + _positionOffset),
                    _target->Rotation() * _initialOffset.rotation);
  }
}

void Follow2D::OnFrame() {
  if (!_findTarget.empty() && Owner().Parent()) {
    const auto isTarget = [this](const std::string& name) { return name == _findTarget; };
    if (const engine::Ref<engine::Object> found = Vexil::Utils::FindTransformRecursively(Owner().Parent(), isTarget)) {
      _target = found;
      // An empty name ends the search, which would otherwise walk the parent's tree again in every
      // frame.
      _findTarget.clear();
    }
  }
  if (_target) {
    const engine::Vec3 own = Owner().Position();
    const engine::Vec3 goal = _target->Position();
    Owner().SetPosition(engine::Vec3(_followX ? goal.x : own.x, _followY ? goal.y : own.y, _followZ ? goal.z : own.z) +
                        _shift);
  }
}
