/*
 * Holds an object at a remembered offset from its bind by blending its pose towards that place
 * after each frame's animation. The offset is stored in the bind's own space, so it turns along
 * with the bind. A group passes bind, offset and weight on to its constraints, which do the work
 * themselves.
 */
#include "battle/avatar/kinematics/ConstraintBind.h"

#include <algorithm>

#include "engine/math/Scalars.h"

REGISTER(ConstraintBind)
REGISTER(ConstrainGroup)

using ObjectRef = engine::Ref<engine::Object>;

ConstraintTargetInfo::ConstraintTargetInfo(const ObjectRef& target)
    : TargetPath(target->ScenePath()), TargetRootName(target->Root()->Name()) {
  // Cuts the root's name and the separator after it: with the root "Body", "Body/Arm/Hand" becomes
  // "Arm/Hand". A topmost object has nothing below it to name and keeps its path.
  if (target->Parent()) {
    TargetPath.erase(0, TargetRootName.size() + 1);
  }
}

void ConstraintBind::SetBind(const ObjectRef& bind) {
  // Setting the same bind again keeps the old offset. So does setting none, as there is nothing to
  // measure from.
  if (std::exchange(_bind, bind) != bind) {
    CalculateInitialOffset();
  }
}

void ConstraintBind::SetInitialOffset(const engine::Vec3& position, const engine::Quat& rotation) {
  if (_bind) {
    _initialOffset = {_bind->VectorToLocal(position - _bind->Position()), _bind->Rotation().Inverse() * rotation};
  }
}

void ConstraintBind::OnAfterFrame() {
  if (_weight > 0 && _bind) {
    Owner().SetPose(engine::Lerp(Owner().Position(), _bind->PointToWorld(_initialOffset.position), _weight),
                    Lerp(Owner().Rotation(), _bind->Rotation() * _initialOffset.rotation, _weight));
  }
}

ObjectRef ConstrainGroup::Bind() const {
  return _group.empty() ? nullptr : _group.front()->Bind();
}

void ConstrainGroup::SetBind(const ObjectRef& bind) {
  for (const engine::Ref<ConstraintBind>& constraint : _group) {
    constraint->SetBind(bind);
  }
}

void ConstrainGroup::SetInitialOffset(const engine::Vec3& position, const engine::Quat& rotation) {
  for (const engine::Ref<ConstraintBind>& constraint : _group) {
    constraint->SetInitialOffset(position, rotation);
  }
}

void ConstrainGroup::AddConstraint(const ObjectRef& constrained, const ObjectRef& constraintTo) {
  engine::Ref<ConstraintBind> constraint = constrained->Get<ConstraintBind>();
  if (!constraint) {
    constraint = constrained->Add<ConstraintBind>();
  }
  // Adding an object twice only changes its bind and weight; it stays in the group once.
  if (std::find(_group.begin(), _group.end(), constraint) == _group.end()) {
    _group.push_back(constraint);
  }
  constraint->SetBind(constraintTo);
  constraint->SetWeight(_weight);
}

void ConstrainGroup::RemoveConstraint(const ObjectRef& constrained) {
  std::erase_if(_group, [&](const engine::Ref<ConstraintBind>& constraint) {
    return !constraint || constrained == &constraint->Owner();
  });
}

void ConstrainGroup::OnFrame() {
  // Writes only on a change, so a weight set directly on one constraint lasts until the group's
  // own changes. Going from 0.5 to 0 and back to 0.5 writes nothing new.
  if (_weight > 0 && _weight != _lastWeight) {
    _lastWeight = _weight;
    for (const engine::Ref<ConstraintBind>& constraint : _group) {
      constraint->SetWeight(_weight);
    }
  }
}
