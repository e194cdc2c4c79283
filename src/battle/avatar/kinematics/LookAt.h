#pragma once

#include <memory>

#include "battle/avatar/kinematics/JobsCalculator.h"
#include "engine/animation/Animator.h"

// What a joint would look at, and how. It leaves the pose as it is animated: models are tuned to that.
struct LookAtJob {
  engine::SceneHandle target;
  engine::JointHandle joint;
  engine::Vec3 lookRotation;
  float MinAngle = 0;
  float MaxAngle = 0;
  engine::Vec3 axis;
  float weight = 1;
  AxisLock axisLock;

  // From the joint to the target, as of the last step.
  engine::Vec3 lookDirection;

  void ProcessAnimation(const engine::SampledPose& pose);
};

// Runs a look-at job for its own object, a joint of an animated model, while it is enabled.
// The game itself doesn't use it.
class LookAt : public engine::Component {
 public:
  // Null while it is disabled.
  const LookAtJob* Job() const { return _job ? &_job->Record : nullptr; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override { _job.reset(); }
  void OnFrame() override;

 private:
  engine::Ref<engine::Animator> _animator;
  engine::Ref<engine::Object> _lookTarget;
  JobsCalculator::Axis _axis = JobsCalculator::Axis::Forward;
  engine::Vec3 _lookRotation;
  float _minAngle = 0;
  float _maxAngle = 0;
  float _weight = 1;
  AxisLock _axisLock;

  std::unique_ptr<engine::AnimationJob<LookAtJob>> _job;

  COMPONENT(LookAt, engine::Component)
  FIELDS(FIELD_AS(_animator, "animator"), FIELD_AS(_lookTarget, "lookTarget"), FIELD_AS(_axis, "axis"),
         FIELD_AS(_lookRotation, "lookRotation"), FIELD_AS(_minAngle, "MinAngle"), FIELD_AS(_maxAngle, "MaxAngle"),
         FIELD_AS(_weight, "weight"), FIELD_AS(_axisLock, "axisLock"))
};

// Turns its object smoothly towards where the target stood a frame ago. The game itself doesn't use it.
class LookAtDamped : public engine::Component {
 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _target;
  float _smooth = 0;  // seconds

  engine::Quat _rotation;
  engine::Vec3 _velocity;
  engine::Vec3 _direction;
  float _deltaTime = 0;

  COMPONENT(LookAtDamped, engine::Component)
  FIELDS(_target, _smooth)
};

// Turns its object smoothly towards a target, if it has one. The game itself doesn't use it.
class RotationDamping : public engine::Component {
 public:
  void SetTarget(const engine::Ref<engine::Object>& target) { _target = target; }

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _target;

  engine::Vec3 _velocity;

  COMPONENT(RotationDamping, engine::Component)
  FIELDS(FIELD_AS(_target, "target"))
};
