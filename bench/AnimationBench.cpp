/*
 * Times one frame of animation for sixteen animators cloned from the same loaded character. The
 * setup finds a bone by name in each clone and binds it, with one shared target, to a job that
 * turns the bone. The timed loop then plays a state and steps each animator in turn, so loading,
 * cloning and the bone search stay out of the measured time.
 */
#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

#include "engine/animation/AnimationJob.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"

namespace {

using namespace engine;

// Turns the head towards a place, as the game's look-at job does.
struct HeadJob {
  JointHandle Head;
  SceneHandle Target;
  void ProcessAnimation(const SampledPose& stream) {
    const Quat now = Head.Rotation(stream);
    const Quat goal = Quat::LookAlong(Target.Position(stream) - Head.Position(stream));
    // A weight of 0.5 goes half of the way from the sampled rotation to the goal, so the clip's
    // own turn still shows.
    Head.SetRotation(stream, Lerp(now, goal, 0.5f));
  }
};

// Searches depth first, the object itself before its children, and takes the first match. An empty
// Ref means that nothing below has the name.
Ref<Object> FindBone(const Ref<Object>& object, std::string_view name) {
  if (object->Name() == name) {
    return object;
  }
  for (int i = 0; i < object->ChildCount(); ++i) {
    if (const Ref<Object> found = FindBone(object->Child(i), name)) {
      return found;
    }
  }
  return {};
}

// One frame of a full battle: 16 soldiers that run, aim and bend, each with a job on its head.
void SixteenSoldiers(benchmark::State& state) {
  const Ref<Object> target = Object::Create("target");
  const Ref<Object> source = Assets::Load<Object>("Characters/Soldier");
  if (!source) {
    state.SkipWithError("Run it from the folder that holds content/");
    return;
  }
  std::vector<Ref<Animator>> animators;
  std::vector<std::unique_ptr<AnimationJob<HeadJob>>> jobs;
  for (int i = 0; i < 16; ++i) {
    const Ref<Animator> animator = Clone(source)->Get<Animator>();
    animator->Play("MG_Any.Idle", 1);
    animator->SetFloat("DeltaZ", 0.5f);
    animator->SetFloat("DeltaX", 0.3f);
    animator->SetFloat("WalkRun", 0.5f);
    animators.push_back(animator);
    jobs.push_back(std::make_unique<AnimationJob<HeadJob>>(
        animator, HeadJob{JointHandle(FindBone(Ref<Object>(animator->Owner()), "CATRigHead")), SceneHandle(target)}));
  }
  // Hashed once ahead of the loop, so the timed part passes a number and not the name.
  const int bend = Animator::Hash("MG_Any.Bend");
  for (auto _ : state) {
    for (const Ref<Animator>& animator : animators) {
      animator->Play(bend, 3, 0.6f);
      animator->Step(0.016f);
    }
  }
  state.counters["soldiers"] = 16;
}
BENCHMARK(SixteenSoldiers)->Unit(benchmark::kMicrosecond);

}  // namespace
