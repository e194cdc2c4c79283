#pragma once

#include <span>

#include "engine/animation/AnimationJob.h"

struct AxisLock {
  bool xLock = false;
  bool yLock = false;
  bool zLock = false;
  FIELDS(xLock, yLock, zLock)
};

// The maths of the jobs that correct an animated pose: arms that reach, joints that look, chains that dangle. Angles
// are degrees unless a name says otherwise. The game itself doesn't use it.
class JobsCalculator {
  using Vec3 = engine::Vec3;
  using Quat = engine::Quat;
  using Pose = engine::SampledPose;
  using Joint = engine::JointHandle;

 public:
  NAMED_ENUM_IN_CLASS(Axis, Forward, Back, Up, Down, Left, Right)
  // Seconds that a damped look needs.
  static constexpr float LOOK_SMOOTH_TIME = 0.55f;

  struct PositionJobInfo {
    Vec3 position;
    Vec3 localPosition;
    std::string ToText() const;
  };
  struct RotationJobInfo {
    Quat rotation;
    Quat localRotation;
    std::string ToText() const;
  };
  struct TransformJobInfo {
    PositionJobInfo positionInfo;
    RotationJobInfo rotationInfo;
    static TransformJobInfo FromTransform(const engine::Object& object);
    static std::vector<TransformJobInfo> DoArray(const std::vector<engine::Ref<engine::Object>>& objects);
    std::string ToText() const;
  };
  struct IKData {
    TransformJobInfo upperArm;
    TransformJobInfo forearm;
    TransformJobInfo hand;
  };
  struct IKResult {
    Quat upperArmRotation;
    Quat foreArmRotation;
    Quat handRotation;
    std::string ToText() const;
  };
  // A joint of a dangling chain; its position and velocity last from step to step.
  struct DumpingTransformJobInfo {
    Vec3 position;
    Vec3 localPosition;
    Vec3 velocity;
    Quat rotation;
    Quat localRotation;
    static DumpingTransformJobInfo FromTransform(const engine::Object& object);
  };

  static Vec3 EnumToAxis(Axis axis);

  // ---- two bones
  // Radians between two sides of a triangle whose third side has this length.
  static float TriangleAngle(float aLen, const Vec3& firstSide, const Vec3& secondSide);
  static IKResult IKSolve(const IKData& inputData, const TransformJobInfo& effector);
  static void IKSolveAnimation(const Pose& pose, const Joint& top, const Joint& mid, const Joint& low,
                               const engine::SceneHandle& effector);

  // ---- looking. At once a lock makes an axis follow the look; damped, it keeps the axis as it is.
  static void LookAtSolve(const Pose& pose, const Joint& joint, const engine::SceneHandle& target,
                          const Vec3& jointAxis, AxisLock axisLock, float weight, float minAngle, float maxAngle);
  static void LookAtSolve(const Pose& pose, const Joint& joint, const Vec3& lookDirection, const Vec3& jointAxis,
                          AxisLock axisLock, float weight, float minAngle, float maxAngle);
  static void RotateJoint(const Pose& pose, const Joint& joint, const Quat& jointRotation, const Quat& lookRotation,
                          AxisLock axisLock, float weight);
  // Turns only the first joint.
  static void LookAtDampedSolve(const Pose& pose, std::span<const Joint> joints, const Vec3& lookDirection,
                                const Vec3& jointAxis, AxisLock axisLock, Vec3& velocity, float minAngle,
                                float maxAngle);
  static void RotateJointDamping(const Pose& pose, const Joint& joint, const Quat& jointRotation,
                                 const Quat& lookRotation, AxisLock axisLock, Vec3& velocity, float smooth);
  // Each free angle follows that of the goal like a spring, the short way round.
  static Quat DampRotation(const Quat& current, const Quat& goal, AxisLock axisLock, Vec3& velocity, float smooth,
                           float deltaTime);

  // ---- dangling chains; the first joint hangs on the root
  static void ComputeDampedPositions(const Pose& pose, const engine::SceneHandle& root,
                                     std::span<DumpingTransformJobInfo> infos, float smooth, bool useGravity);
  static DumpingTransformJobInfo ComputeDampedPosition(float deltaTime, DumpingTransformJobInfo current,
                                                       const Vec3& parentPosition, const Quat& parentRotation,
                                                       float smooth, bool useGravity);
  static void ComputeJointLocalRotations(const Pose& pose, const engine::SceneHandle& root,
                                         std::span<const Joint> resultHandles,
                                         std::span<const DumpingTransformJobInfo> infos);
  // Turns the joint towards the next one, and gives its new rotation in the world.
  static Quat ComputeJointLocalRotation(const Pose& pose, const Joint& resultHandle,
                                        const DumpingTransformJobInfo& current, const DumpingTransformJobInfo& next,
                                        const Quat& parentRotation);
};
