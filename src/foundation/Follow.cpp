#include "foundation/Follow.h"

REGISTER(Follow)
REGISTER(Follow2D)

void Follow::SetTarget(const engine::Ref<engine::Object>& target, const engine::Vec3& positionOffset) {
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

namespace {
engine::Ref<engine::Object> FindNamed(const engine::Ref<engine::Object>& root, const std::string& name) {
  if (root->Name() == name) {
    return root;
  }
  for (int i = 0; i < root->ChildCount(); ++i) {
    if (const engine::Ref<engine::Object> found = FindNamed(root->Child(i), name)) {
      return found;
    }
  }
  return {};
}
}  // namespace

void Follow2D::OnFrame() {
  if (!_findTarget.empty() && Owner().Parent()) {
    if (const engine::Ref<engine::Object> found = FindNamed(Owner().Parent(), _findTarget)) {
      _target = found;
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
