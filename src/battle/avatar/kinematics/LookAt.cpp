/*
 * Feeds look-at settings into an animation job, and turns objects smoothly towards a target.
 * LookAt owns a job while it is enabled and copies its settings into the job's record each frame;
 * processing a pose then writes the look direction there. The two damped components use no job:
 * they pass their rotation and velocity through DampRotation and set the result on their owner.
 */
#include "battle/avatar/kinematics/LookAt.h"

#include "engine/core/Time.h"

REGISTER(LookAt)
REGISTER(LookAtDamped)
REGISTER(RotationDamping)

using engine::Quat;

void LookAtJob::ProcessAnimation(const engine::SampledPose& pose) {
  if (joint.IsValid(pose) && target.IsValid(pose)) {
    lookDirection = target.Position(pose) - joint.Position(pose);
  }
}

void LookAt::OnEnabled() {
  LookAtJob job;
  job.target = engine::SceneHandle(_lookTarget);
  job.joint = engine::JointHandle(Owner());
  _job = std::make_unique<engine::AnimationJob<LookAtJob>>(_animator, job);
  // Fills in the remaining settings at once, so the record doesn't wait for the next frame.
  OnFrame();
}

void LookAt::OnFrame() {
  if (!_job) {
    return;
  }
  LookAtJob& job = _job->Record;
  job.lookRotation = _lookRotation;
  job.MinAngle = _minAngle;
  job.MaxAngle = _maxAngle;
  job.axis = JobsCalculator::EnumToAxis(_axis);
  job.weight = _weight;
  job.axisLock = _axisLock;
}

void LookAtDamped::OnEnabled() {
  _rotation = Owner().Rotation();
  _velocity = engine::Vec3::Zero();
  _deltaTime = 0;
}

void LookAtDamped::OnFrame() {
  if (!_target) {
    return;
  }
  // Turns with the direction and frame time kept from the previous call; both are renewed only
  // after it.
  _rotation = JobsCalculator::DampRotation(_rotation, Quat::LookAlong(_direction), {}, _velocity, _smooth, _deltaTime);
  Owner().SetRotation(_rotation);
  _direction = _target->Position() - Owner().Position();
  _deltaTime = engine::Time::Frame();
}

void RotationDamping::OnFrame() {
  if (_target) {
    const Quat goal = Quat::LookAlong(_target->Position() - Owner().Position());
    Owner().SetRotation(JobsCalculator::DampRotation(Owner().Rotation(), goal, {}, _velocity,
                                                     JobsCalculator::LOOK_SMOOTH_TIME, engine::Time::Frame()));
  }
}
