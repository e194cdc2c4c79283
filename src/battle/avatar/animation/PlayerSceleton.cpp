/*
 * Builds a map from bone types to the rigid bodies of a character by matching object names against
 * a table, and remembers each bone's local pose at that moment. Hit zones go through a second
 * table to the same types, so a shot can be traced to a body to push. The map is filled once the
 * fields are set, and RestorePose later writes the remembered poses back.
 */
#include "battle/avatar/animation/PlayerSceleton.h"

#include <algorithm>

REGISTER(PlayerSceleton)

namespace {

constexpr std::pair<std::string_view, HumanBone> BONES[] = {
    {"CATRigPelvis", HumanBone::Hips},
    {"CATRigLLeg1", HumanBone::LeftUpperLeg},
    {"CATRigRLeg1", HumanBone::RightUpperLeg},
    {"CATRigLLeg2", HumanBone::LeftLowerLeg},
    {"CATRigRLeg2", HumanBone::RightLowerLeg},
    {"CATRigLLegAnkle", HumanBone::LeftFoot},
    {"CATRigRLegAnkle", HumanBone::RightFoot},
    {"CATRigSpine1", HumanBone::Spine},
    {"CATRigSpine2", HumanBone::Chest},
    {"CATRigNeck", HumanBone::Neck},
    {"CATRigHead", HumanBone::Head},
    {"CATRigLArmCollarbone", HumanBone::LeftShoulder},
    {"CATRigRArmCollarbone", HumanBone::RightShoulder},
    {"CATRigLArm1", HumanBone::LeftUpperArm},
    {"CATRigRArm1", HumanBone::RightUpperArm},
    {"CATRigLArm2", HumanBone::LeftLowerArm},
    {"CATRigRArm2", HumanBone::RightLowerArm},
    {"CATRigLArmPalm", HumanBone::LeftHand},
    {"CATRigRArmPalm", HumanBone::RightHand},
    {"CATRigRibcage", HumanBone::UpperChest},
};

constexpr std::pair<PlayerHitZone, HumanBone> HIT_ZONES[] = {
    {PlayerHitZone::BASE, HumanBone::UpperChest},
    {PlayerHitZone::NUTS, HumanBone::Hips},
    {PlayerHitZone::HEAD, HumanBone::Head},
    {PlayerHitZone::LEFT_HAND, HumanBone::LeftUpperArm},
    {PlayerHitZone::RIGHT_HAND, HumanBone::RightUpperArm},
    {PlayerHitZone::LEFT_LEG, HumanBone::LeftUpperLeg},
    {PlayerHitZone::RIGHT_LEG, HumanBone::RightUpperLeg},
};

// Returns the first match in table order; a key that isn't listed gives None, which makes
// InitPhysicsOnly skip the body.
template <class Table, class Key>
HumanBone BoneOf(const Table& table, const Key& wanted) {
  for (const auto& [key, bone] : table) {
    if (key == wanted) {
      return bone;
    }
  }
  return HumanBone::None;
}

}  // namespace

// The rest pose is read here, so a bone must be built before animation or physics moves it, or
// RestorePose would bring back a shifted pose.
PlayerBone::PlayerBone(const engine::Ref<engine::Object>& bone)
    : boneTransform(bone),
      attachedRigidbody(bone->Get<engine::RigidBody>()),
      rest(bone->LocalPosition(), bone->LocalRotation()) {
  for (const engine::Ref<engine::Collider>& candidate : bone->GetAll<engine::Collider>()) {
    if (!candidate->IsTrigger()) {
      collider = candidate;
      break;
    }
  }
}

HumanBone PlayerSceleton::NameToType(std::string_view name) {
  return BoneOf(BONES, name);
}
HumanBone PlayerSceleton::HitZoneToBoneType(PlayerHitZone hitZone) {
  return BoneOf(HIT_ZONES, hitZone);
}
std::string_view PlayerSceleton::TypeToName(HumanBone type) {
  for (const auto& [name, bone] : BONES) {
    if (bone == type) {
      return name;
    }
  }
  return "none";
}

const PlayerBone* PlayerSceleton::operator[](HumanBone type) const {
  const auto found = _bonesData.find(type);
  return found == _bonesData.end() ? nullptr : &found->second;
}

void PlayerSceleton::InitPhysicsOnly() {
  for (const engine::Ref<engine::RigidBody>& body : GetAllInDescendants<engine::RigidBody>(true)) {
    const HumanBone type = NameToType(body->Owner().Name());
    // An entry that is already there wins, be it from the fields or from an earlier body of the
    // same name.
    if (type != HumanBone::None && !ContainBone(type)) {
      _bonesData[type] = PlayerBone(body);
    }
  }
}

void PlayerSceleton::RestorePose() const {
  for (const auto& [type, bone] : _bonesData) {
    // Local values don't depend on where the parent is, so the order of the bones doesn't matter.
    bone.boneTransform->SetLocalPosition(bone.rest.position);
    bone.boneTransform->SetLocalRotation(bone.rest.rotation);
  }
}
