/*
 * Works out joint rotations for arms that reach, joints that look at something and chains that
 * dangle. Most solvers read a pose and write the joints straight back to it, while IKSolve only
 * computes from recorded transforms. A chain takes two passes over the same records: the first
 * moves the points and keeps their velocities, the second turns the joints to fit those points, so
 * it has to come after.
 */
#include "battle/avatar/kinematics/JobsCalculator.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/text/Format.h"

using engine::Quat;
using engine::Vec3;

namespace {

// By how much the middle joint must turn so that the end is as far from the top as the target is.
Quat Bend(const Vec3& top, const Vec3& middle, const Vec3& end, const Vec3& target) {
  const Vec3 upper = middle - top;
  const Vec3 lower = end - middle;
  // For two bones of 1, an end at 1.414 means 90 degrees between them now, and a target at 1 wants
  // 60. The difference of 30 turns the lower bone further the way it is already bent.
  const float now = JobsCalculator::TriangleAngle(Distance(top, end), upper, lower);
  const float wanted = JobsCalculator::TriangleAngle(Distance(top, target), upper, lower);
  return Quat::AboutAxis(Cross(upper, lower).Normalised(), (now - wanted) * engine::DEGREES);
}

Quat LimitedTurn(const Vec3& from, const Vec3& to, float minAngle, float maxAngle) {
  // With limits of 0 and 30, a direction 50 degrees away is approached by 30. Should the limits
  // cross, the lower one wins.
  const float angle = std::max(minAngle, std::min(AngleBetween(from, to), maxAngle));
  return Quat::AboutAxis(Cross(from, to).Normalised(), angle);
}

}  // namespace

// ---- records

std::string JobsCalculator::PositionJobInfo::ToText() const {
  return Format("position={0},localPosition={1}", position, localPosition);
}
std::string JobsCalculator::RotationJobInfo::ToText() const {
  return Format("rotation={0},localRotation={1}", rotation, localRotation);
}
std::string JobsCalculator::TransformJobInfo::ToText() const {
  return Format("transform: {0}, {1}", positionInfo, rotationInfo);
}
std::string JobsCalculator::IKResult::ToText() const {
  return Format("UppRot:{0},ForRot:{1},HandRot:{2}", upperArmRotation.Angles(), foreArmRotation.Angles(),
                handRotation.Angles());
}

JobsCalculator::TransformJobInfo JobsCalculator::TransformJobInfo::FromTransform(const engine::Object& object) {
  return {{object.Position(), object.LocalPosition()}, {object.Rotation(), object.LocalRotation()}};
}
std::vector<JobsCalculator::TransformJobInfo> JobsCalculator::TransformJobInfo::DoArray(
    const std::vector<engine::Ref<engine::Object>>& objects) {
  std::vector<TransformJobInfo> infos;
  for (const engine::Ref<engine::Object>& object : objects) {
    infos.push_back(FromTransform(*object));
  }
  return infos;
}
JobsCalculator::DumpingTransformJobInfo JobsCalculator::DumpingTransformJobInfo::FromTransform(
    const engine::Object& object) {
  // A link starts at rest, with no velocity; from then on the record itself carries its motion
  // from frame to frame.
  return {object.Position(), object.LocalPosition(), Vec3::Zero(), object.Rotation(), object.LocalRotation()};
}

Vec3 JobsCalculator::EnumToAxis(Axis axis) {
  switch (axis) {
    case Axis::Back:
      return -Vec3::Forward();
    case Axis::Up:
      return Vec3::Up();
    case Axis::Down:
      return -Vec3::Up();
    case Axis::Left:
      return -Vec3::Right();
    case Axis::Right:
      return Vec3::Right();
    // Forward ends up here, and so does a value outside the enum.
    default:
      return Vec3::Forward();
  }
}

// ---- two bones

float JobsCalculator::TriangleAngle(float aLen, const Vec3& firstSide, const Vec3& secondSide) {
  // Law of cosines for the angle opposite aLen, in radians; only the lengths of the two sides
  // count. Sides of 3 and 4 with aLen 5 give a cosine of 0, a right angle. With aLen 10 it would
  // be -3.125, which the clamp turns into -1: a target out of reach gives a straight arm.
  const float p = firstSide.Length();
  const float q = secondSide.Length();
  return std::acos(std::clamp(engine::Div(p * p + q * q - aLen * aLen, p * q) * 0.5f, -1.0f, 1.0f));
}

// Both turns are measured on the recorded pose, so the forearm's result doesn't include the swing
// of the upper arm. The hand keeps its rotation and the effector's is not used, unlike in
// IKSolveAnimation.
JobsCalculator::IKResult JobsCalculator::IKSolve(const IKData& inputData, const TransformJobInfo& effector) {
  const Vec3& shoulder = inputData.upperArm.positionInfo.position;
  const Vec3& hand = inputData.hand.positionInfo.position;
  const Vec3& target = effector.positionInfo.position;
  return {
      Quat::Between(hand - shoulder, target - shoulder) * inputData.upperArm.rotationInfo.rotation,
      Bend(shoulder, inputData.forearm.positionInfo.position, hand, target) * inputData.forearm.rotationInfo.rotation,
      inputData.hand.rotationInfo.rotation};
}

void JobsCalculator::IKSolveAnimation(const Pose& pose, const Joint& top, const Joint& mid, const Joint& low,
                                      const engine::SceneHandle& effector) {
  const Vec3 shoulder = top.Position(pose);
  const Vec3 target = effector.Position(pose);
  // The order matters: bending the middle joint brings the end to the right distance, and the top
  // then swings it onto the target, reading the end's position anew. The end's rotation is written
  // last, because the turns above it would carry it along.
  mid.SetRotation(pose, Bend(shoulder, mid.Position(pose), low.Position(pose), target) * mid.Rotation(pose));
  top.SetRotation(pose, Quat::Between(low.Position(pose) - shoulder, target - shoulder) * top.Rotation(pose));
  low.SetRotation(pose, effector.Rotation(pose));
}

// ---- looking

void JobsCalculator::LookAtSolve(const Pose& pose, const Joint& joint, const engine::SceneHandle& target,
                                 const Vec3& jointAxis, AxisLock axisLock, float weight, float minAngle,
                                 float maxAngle) {
  // Turns the target's position into a direction from the joint; the length doesn't matter, as
  // only the angle and the axis are taken from it.
  LookAtSolve(pose, joint, target.Position(pose) - joint.Position(pose), jointAxis, axisLock, weight, minAngle,
              maxAngle);
}

void JobsCalculator::LookAtSolve(const Pose& pose, const Joint& joint, const Vec3& lookDirection, const Vec3& jointAxis,
                                 AxisLock axisLock, float weight, float minAngle, float maxAngle) {
  const Quat rotation = joint.Rotation(pose);
  RotateJoint(pose, joint, rotation, LimitedTurn(rotation * jointAxis, lookDirection, minAngle, maxAngle), axisLock,
              weight);
}

void JobsCalculator::RotateJoint(const Pose& pose, const Joint& joint, const Quat& jointRotation,
                                 const Quat& lookRotation, AxisLock axisLock, float weight) {
  const Vec3 own = jointRotation.Angles();
  const Vec3 look = lookRotation.Angles();
  const Quat turn =
      Quat::FromAngles(axisLock.xLock ? look.x : own.x, axisLock.yLock ? look.y : own.y, axisLock.zLock ? look.z : 0);
  // The weight blends from the joint's present rotation, so 0 leaves it as it was.
  joint.SetRotation(pose, Lerp(jointRotation, turn * jointRotation, weight));
}

void JobsCalculator::LookAtDampedSolve(const Pose& pose, std::span<const Joint> joints, const Vec3& lookDirection,
                                       const Vec3& jointAxis, AxisLock axisLock, Vec3& velocity, float minAngle,
                                       float maxAngle) {
  // Calling front() on an empty span is undefined.
  if (joints.empty()) {
    return;
  }
  const Quat rotation = joints.front().Rotation(pose);
  RotateJointDamping(pose, joints.front(), rotation,
                     LimitedTurn(rotation * jointAxis, lookDirection, minAngle, maxAngle), axisLock, velocity,
                     LOOK_SMOOTH_TIME);
}

// The velocity is read and written, so the caller has to keep it from frame to frame for each
// joint; a fresh one would start the motion from rest every time.
void JobsCalculator::RotateJointDamping(const Pose& pose, const Joint& joint, const Quat& jointRotation,
                                        const Quat& lookRotation, AxisLock axisLock, Vec3& velocity, float smooth) {
  joint.SetRotation(pose, DampRotation(jointRotation, lookRotation, axisLock, velocity, smooth, pose.FrameTime()));
}

Quat JobsCalculator::DampRotation(const Quat& current, const Quat& goal, AxisLock axisLock, Vec3& velocity,
                                  float smooth, float deltaTime) {
  const Vec3 from = current.Angles();
  const Vec3 to = goal.Angles();
  // Each axis is damped alone, with its own part of the velocity. A locked one keeps its present
  // angle and leaves its velocity untouched.
  const auto damp = [&](float Vec3::* axis, bool locked) {
    return locked ? from.*axis
                  : engine::SmoothDampAngle(from.*axis, to.*axis, velocity.*axis, smooth, engine::NO_LIMIT, deltaTime);
  };
  return Quat::FromAngles(damp(&Vec3::x, axisLock.xLock), damp(&Vec3::y, axisLock.yLock),
                          damp(&Vec3::z, axisLock.zLock));
}

// ---- dangling chains

void JobsCalculator::ComputeDampedPositions(const Pose& pose, const engine::SceneHandle& root,
                                            std::span<DumpingTransformJobInfo> infos, float smooth, bool useGravity) {
  if (infos.empty()) {
    return;
  }
  Quat parentRotation = root.Rotation(pose);
  // The first point is fixed rigidly to the root; only the points after it lag behind.
  infos[0].position = root.Position(pose) + parentRotation * infos[0].localPosition;
  for (std::size_t i = 1; i < infos.size(); ++i) {
    // Adds up the stored local rotations, so each point is drawn to where the unbent chain would
    // have it. The points must be taken from the root outwards, because each one hangs on the
    // position just computed for the one before.
    parentRotation = parentRotation * infos[i - 1].localRotation;
    infos[i] =
        ComputeDampedPosition(pose.FrameTime(), infos[i], infos[i - 1].position, parentRotation, smooth, useGravity);
  }
}

JobsCalculator::DumpingTransformJobInfo JobsCalculator::ComputeDampedPosition(float deltaTime,
                                                                              DumpingTransformJobInfo current,
                                                                              const Vec3& parentPosition,
                                                                              const Quat& parentRotation, float smooth,
                                                                              bool useGravity) {
  if (useGravity) {
    // Gravity goes into the stored velocity, so its pull is carried over into the next frames.
    current.velocity += engine::Physics::Gravity() * 0.01f;
  }
  const Vec3 ifRigid = parentPosition + parentRotation * current.localPosition;
  const Vec3 free =
      engine::SmoothDamp(current.position, ifRigid, current.velocity, smooth, engine::NO_LIMIT, deltaTime);
  // Damping alone would stretch the link, so the point is put back at its own distance from the
  // parent. With the parent at the origin and a link of length 2, a free point at (0, -3, 4) ends
  // up at (0, -1.2, 1.6).
  current.position = parentPosition + (free - parentPosition).Normalised() * current.localPosition.Length();
  return current;
}

void JobsCalculator::ComputeJointLocalRotations(const Pose& pose, const engine::SceneHandle& root,
                                                std::span<const Joint> resultHandles,
                                                std::span<const DumpingTransformJobInfo> infos) {
  Quat parentRotation = root.Rotation(pose);
  // A joint is aimed at the point after its own, so the last point has no joint to turn: four
  // points turn three joints. Written as i + 1 < size because size - 1 would wrap around for an
  // empty span. Joints and points are matched by index.
  for (std::size_t i = 0; i + 1 < infos.size() && i < resultHandles.size(); ++i) {
    // The bent rotation is handed on as the next parent's, so each joint only adds what its
    // parents haven't turned already.
    parentRotation = ComputeJointLocalRotation(pose, resultHandles[i], infos[i], infos[i + 1], parentRotation);
  }
}

Quat JobsCalculator::ComputeJointLocalRotation(const Pose& pose, const Joint& resultHandle,
                                               const DumpingTransformJobInfo& current,
                                               const DumpingTransformJobInfo& next, const Quat& parentRotation) {
  const Quat atRest = parentRotation * current.localRotation;
  // Swings the link from its direction at rest onto the one between the two computed points. The
  // result is in world space and has to be brought back below the parent before it is written.
  const Quat turned =
      Quat::Between((atRest * next.localPosition).Normalised(), (next.position - current.position).Normalised()) *
      atRest;
  resultHandle.SetLocalRotation(pose, parentRotation.Inverse() * turned);
  return turned;
}
