#pragma once

#include "battle/avatar/kinematics/PoseRecords.h"
#include "engine/core/Object.h"

// Bends an arm after the animation so that its hand reaches a target. Each joint is aimed with its forward axis and
// then turned by its offset, which makes up for how the bones of the model lie.
class InverseKinematics : public engine::Component {
  using ObjectRef = engine::Ref<engine::Object>;

 public:
  // Nothing happens unless the three joints, the elbow and the target are all there.
  void Recalculate();

  const ObjectRef& Target() const { return _target; }
  void SetTarget(const ObjectRef& target) { _target = target; }
  // What the elbow points at.
  const ObjectRef& Elbow() const { return _elbow; }
  // Degrees.
  const engine::Vec3& ForearmOffsetRotation() const { return _forearmOffset; }
  void SetForearmOffsetRotation(const engine::Vec3& degrees) { _forearmOffset = degrees; }

 protected:
  void OnAfterFrame() override { Recalculate(); }

 private:
  ObjectRef _upperArm;
  ObjectRef _forearm;
  ObjectRef _hand;
  ObjectRef _elbow;
  ObjectRef _target;
  engine::Vec3 _upperArmOffset;
  engine::Vec3 _forearmOffset;
  engine::Vec3 _handOffset;
  bool _handMatchesTargetRotation = true;

  COMPONENT(InverseKinematics, engine::Component)
  FIELDS(FIELD_AS(_upperArm, "upperArm"), FIELD_AS(_forearm, "forearm"), FIELD_AS(_hand, "hand"),
         FIELD_AS(_elbow, "elbow"), FIELD_AS(_target, "target"), FIELD_AS(_upperArmOffset, "uppperArm_OffsetRotation"),
         FIELD_AS(_forearmOffset, "forearm_OffsetRotation"), FIELD_AS(_handOffset, "hand_OffsetRotation"),
         FIELD_AS(_handMatchesTargetRotation, "handMatchesTargetRotation"))
};

// How an arm holds one weapon.
struct InverseKinematicsConfiguration {
  InverseKinematicsConfiguration() = default;
  InverseKinematicsConfiguration(const std::string& name, const InverseKinematics& kinematics);

  OrientationData effectorData;
  PositionData elbowData;
  RotationData forearmRotation;
  FIELDS(effectorData, elbowData, forearmRotation)

  void ApplyData(InverseKinematics& kinematics) const;
};
