#pragma once

#include "engine/core/OrderedMap.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "foundation/TransformVersion.h"
#include "network/realtime/battle/ShotTarget.h"

NAMED_ENUM(HumanBone, Hips, LeftUpperLeg, RightUpperLeg, LeftLowerLeg, RightLowerLeg, LeftFoot, RightFoot, Spine, Chest,
           Neck, Head, LeftShoulder, RightShoulder, LeftUpperArm, RightUpperArm, LeftLowerArm, RightLowerArm, LeftHand,
           RightHand, UpperChest = 54, None)

// One bone of a rag-doll.
struct PlayerBone {
  PlayerBone() = default;
  explicit PlayerBone(const engine::Ref<engine::Object>& bone);
  explicit PlayerBone(const engine::Ref<engine::RigidBody>& body) : PlayerBone(engine::Ref(body->Owner())) {}

  engine::Ref<engine::Object> boneTransform;
  engine::Ref<engine::RigidBody> attachedRigidbody;
  engine::Ref<engine::Collider> collider;  // the first that is no trigger; may be none
  TransformVersion rest;                   // below its parent
  FIELDS(boneTransform, attachedRigidbody, collider, rest)
};

using PlayerBonesSerializedDictionary = engine::OrderedMap<HumanBone, PlayerBone>;

// The bones of a character that have a rigid body. A template need not list them: they are found by their names.
class PlayerSceleton : public engine::Component {
 public:
  // Exact names; all others are no bone, and no bone is called "none".
  static HumanBone NameToType(std::string_view name);
  static std::string_view TypeToName(HumanBone type);
  static HumanBone HitZoneToBoneType(PlayerHitZone hitZone);

  bool ContainBone(HumanBone type) const { return (*this)[type] != nullptr; }
  // Null when it has no such bone.
  const PlayerBone* operator[](HumanBone type) const;
  const PlayerBonesSerializedDictionary& Bones() const { return _bonesData; }
  // Adds those that aren't known yet.
  void InitPhysicsOnly();
  // Puts the bones back where they were found: a rag-doll leaves them shifted, which the animator doesn't undo.
  void RestorePose() const;

 protected:
  void OnFieldsSet() override { InitPhysicsOnly(); }

 private:
  PlayerBonesSerializedDictionary _bonesData;

  COMPONENT(PlayerSceleton, engine::Component)
  FIELDS(FIELD_AS(_bonesData, "bonesData"))
};
