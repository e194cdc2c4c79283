/*
 * Moves cartridges along a line of keys, which a damped chain of joints can supply. While Damping
 * is enabled, its animation job computes the joints, and their positions are copied into the keys
 * after each frame. The belt knows only the Keys interface, so another provider can take the
 * chain's place.
 */
#include "battle/presentation/weapon_parts/MachineGunBelt.h"

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

REGISTER(BaseTrajectoryProvider)
REGISTER(Damping)
REGISTER(MachineGunBelt)

void DampingJob::ProcessAnimation(engine::SampledPose& stream) {
  // A shorter chain is left as the animation posed it.
  if (jointHandles.size() >= 3) {
    JobsCalculator::ComputeDampedPositions(stream, rootHandle, transformsInfo, smooth, useGravity);
    JobsCalculator::ComputeJointLocalRotations(stream, rootHandle, jointHandles, transformsInfo);
  }
}

void Damping::OnEnabled() {
  if (_joints.empty()) {
    return;
  }
  DampingJob job{engine::SceneHandle(Owner()), {}, {}, _useGravity, _jointSmooth};
  for (const engine::Ref<engine::Object>& joint : _joints) {
    job.jointHandles.emplace_back(joint);
    job.transformsInfo.push_back(JobsCalculator::DumpingTransformJobInfo::FromTransform(*joint));
  }
  // One key for each joint, in the same order as transformsInfo. Disabling drops the job but not
  // the keys, so a belt goes on along the last line.
  _keys.assign(_joints.size(), {});
  _job = std::make_unique<engine::AnimationJob<DampingJob>>(_animator, std::move(job));
}

void Damping::OnAfterFrame() {
  for (std::size_t i = 0; _job && i < _keys.size(); ++i) {
    _keys[i].position = _job->Record.transformsInfo[i].position;
  }
}

void MachineGunBelt::OnAfterFrame() {
  _progress = engine::Repeat(_progress + engine::Time::Frame() * _speed, 1);
  if (!_trajectoryProvider || _trajectoryProvider->Keys().empty()) {
    return;
  }
  for (std::size_t i = 0; i < _bullets.size(); ++i) {
    // With a size of 0.1 and a progress of 0.25, cartridge 2 is at 1 - 0.45 = 0.55. As progress
    // grows the place falls towards 0, then jumps back to 1.
    const float place = 1 - engine::Repeat(_bulletSize * static_cast<float>(i) + _progress, 1);
    _bullets[i]->SetPosition(TrajectoryInfo::SampleKeys(place, _trajectoryProvider->Keys()));
  }
}
