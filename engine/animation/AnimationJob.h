#pragma once

#include <memory>
#include <utility>

#include "engine/core/Object.h"

namespace engine {

class Animator;

// What a job works on: the pose that an animator has just sampled.
class SampledPose {
 public:
  explicit SampledPose(float frameTime) : _frameTime(frameTime) {}
  float FrameTime() const { return _frameTime; }

 private:
  float _frameTime;
};

// A place in the scene that a job may read.
class SceneHandle {
 public:
  SceneHandle() = default;
  explicit SceneHandle(Ref<Object> object) : _object(std::move(object)) {}
  bool IsValid(const SampledPose&) const { return static_cast<bool>(_object); }
  Vec3 Position(const SampledPose&) const { return _object->Position(); }
  Quat Rotation(const SampledPose&) const { return _object->Rotation(); }

 protected:
  Ref<Object> _object;
};

// A joint of the animated model, which a job may also turn.
class JointHandle : public SceneHandle {
 public:
  using SceneHandle::SceneHandle;
  Vec3 LocalPosition(const SampledPose&) const { return _object->LocalPosition(); }
  Quat LocalRotation(const SampledPose&) const { return _object->LocalRotation(); }
  void SetRotation(const SampledPose&, const Quat& rotation) const { _object->SetRotation(rotation); }
  void SetLocalRotation(const SampledPose&, const Quat& rotation) const { _object->SetLocalRotation(rotation); }
};

// A record with a method ProcessAnimation(stream) that corrects the pose of an animator, once a step, for as long as
// this lives. Made when a component is enabled and freed when it is disabled; between the steps its record is read
// and written:
//
//   _job = std::make_unique<AnimationJob<LookAtJob>>(_animator, LookAtJob{...});
//   _job->Record.weight = weight;
class AnimationJobBase : public EventTarget {
 public:
  explicit AnimationJobBase(const Ref<Animator>& animator);
  AnimationJobBase(const AnimationJobBase&) = delete;
  virtual void Run(SampledPose& stream) = 0;
};

template <class Job>
class AnimationJob : public AnimationJobBase {
 public:
  AnimationJob(const Ref<Animator>& animator, Job record) : AnimationJobBase(animator), Record(std::move(record)) {}
  Job Record;

 private:
  void Run(SampledPose& stream) override { Record.ProcessAnimation(stream); }
};

}  // namespace engine
