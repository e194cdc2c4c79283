/*
 * Adds a rotation to a bone on top of the finished animation, in three steps: note the poses at
 * and below the bone, turn it and its parents, then blend the noted poses back in. The list of
 * objects is made once, at creation, so children added later are not drawn back.
 */
#include "battle/avatar/kinematics/BoneTransformWeight.h"

#include "engine/math/Scalars.h"
#include "foundation/TransformVersion.h"

REGISTER(BoneTransformWeight)

using ObjectRef = engine::Ref<engine::Object>;

void BoneTransformWeight::OnCreated() {
  Cache(Owner());
}

void BoneTransformWeight::Cache(engine::Object& object) {
  // The marks that others aim at simply go with their bones.
  if (!object.Name().starts_with("Target")) {
    // Parents enter the list before their children, and the blending back relies on it: moving a
    // parent carries its children along.
    _cachedChilds.emplace_back(object);
  }
  for (const std::unique_ptr<engine::Object>& child : object.Children()) {
    if (child->ActiveSelf()) {
      Cache(*child);
    }
  }
}

void BoneTransformWeight::Turn(engine::Object& bone, float share) const {
  bone.SetRotation(Lerp(bone.Rotation(), bone.Rotation() * engine::Quat::FromAngles(_additionalRotation), share));
}

void BoneTransformWeight::OnAfterFrame() {
  // Without this return, a weight of 1 would give the first parent a share of 1 - 2 = -1.
  if (_weight >= 0.99f) {
    return;
  }
  // What hung below the bone at first may have gone since: a weapon, a hat, an effect.
  std::vector<std::pair<ObjectRef, TransformVersion>> animated;
  for (const ObjectRef& object : _cachedChilds) {
    if (object && object->IsChildOf(Owner())) {
      animated.emplace_back(object, TransformVersion(object));
    }
  }

  Turn(Owner(), 1 - _weight);
  ObjectRef parent = Owner().Parent();
  // With a weight of 0.25 the bone takes 0.75 of the turn, its parent 0.5 and the next one up
  // 0.25.
  for (int level = 1; level <= _invovledParentsLevel && parent; ++level, parent = parent->Parent()) {
    Turn(*parent, (1 - 2 * _weight) / static_cast<float>(level));
  }

  for (const auto& [object, pose] : animated) {
    object->SetPose(engine::Lerp(object->Position(), pose.position, _compensationPrecision),
                    Lerp(object->Rotation(), pose.rotation, _compensationPrecision));
  }
}
