#pragma once

#include <memory>
#include <span>
#include <vector>

#include "battle/avatar/kinematics/JobsCalculator.h"
#include "battle/weapons/flight/TrajectoryInfo.h"
#include "engine/core/Component.h"

// A line through the world.
class BaseTrajectoryProvider : public engine::Component {
 public:
  virtual std::span<const TrajectoryKeyInfo> Keys() const = 0;

  COMPONENT(BaseTrajectoryProvider, engine::Component)
  FIELDS()
};

// Lets a chain of three joints or more lag behind its root.
struct DampingJob {
  engine::SceneHandle rootHandle;
  std::vector<engine::JointHandle> jointHandles;
  std::vector<JobsCalculator::DumpingTransformJobInfo> transformsInfo;
  bool useGravity = false;
  float smooth = 0;

  void ProcessAnimation(engine::SampledPose& stream);
};

// A chain that dangles from its object; the places of its joints are the line. The game itself doesn't use it.
class Damping : public BaseTrajectoryProvider {
 public:
  std::span<const TrajectoryKeyInfo> Keys() const override { return _keys; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override { _job.reset(); }
  void OnAfterFrame() override;

 private:
  std::vector<engine::Ref<engine::Object>> _joints;  // the root first
  engine::Ref<engine::Animator> _animator;
  bool _useGravity = false;
  float _jointSmooth = 0;
  std::unique_ptr<engine::AnimationJob<DampingJob>> _job;
  std::vector<TrajectoryKeyInfo> _keys;

  COMPONENT(Damping, BaseTrajectoryProvider)
  FIELDS(FIELD_AS(_joints, "joints"), FIELD_AS(_animator, "animator"), FIELD_AS(_useGravity, "UseGravity"),
         FIELD_AS(_jointSmooth, "JointSmooth"))
};

// Cartridges that march along a line, and start over. The game itself doesn't use it.
class MachineGunBelt : public engine::Component {
 protected:
  void OnAfterFrame() override;

 private:
  engine::Ref<BaseTrajectoryProvider> _trajectoryProvider;
  std::vector<engine::Ref<engine::Object>> _bullets;
  // All three in lengths of the line.
  float _bulletSize = 0;
  float _progress = 0;
  float _speed = 0;

  COMPONENT(MachineGunBelt, engine::Component)
  FIELDS(FIELD_AS(_trajectoryProvider, "trajectoryProvider"), FIELD_AS(_bullets, "bullets"),
         FIELD_AS(_bulletSize, "bulletSize"), FIELD_AS(_progress, "progress"), FIELD_AS(_speed, "speed"))
};
