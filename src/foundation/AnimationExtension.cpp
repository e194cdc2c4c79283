/*
 * Lets callers act when an animation reaches a point: the end of a queued clip, the entry into an
 * animator state, or a time within a clip. Ends and entries are awaited in coroutines. For times,
 * an event is put on the clip that hands its own time to Broadcast, and the Broadcaster component
 * beside the player calls the handlers stored under that time.
 */
#include "foundation/AnimationExtension.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"

using Broadcaster = AnimationExtension::Broadcaster;

REGISTER(Broadcaster)

bool WaitForAnimatorState::KeepWaiting() {
  return !_animator->Next(_layer).Is(_stateName) && !_animator->Current(_layer).Is(_stateName);
}
bool WaitForCurrentAnimatorState::KeepWaiting() {
  return !_animator->Current(0).Is(_stateName);
}
bool WaitForNextAnimatorState::KeepWaiting() {
  return !_animator->Next(0).Is(_stateName);
}

void AnimationExtension::CrossFadeAnimation(const PlayerRef& animation, const HostRef& host, const std::string& name,
                                            Callback onEnd, float fadeLength, engine::ClipStart mode) {
  host->StartRoutine(WaitForEnd(name, animation, std::move(onEnd), fadeLength, mode));
}
// The parameters are taken by value because the coroutine outlives the call that started it;
// references could dangle across the wait.
engine::Routine AnimationExtension::WaitForEnd(std::string name, PlayerRef animation, Callback onEnd, float fadeLength,
                                               engine::ClipStart mode) {
  // The wait lasts while the reference to the queued state holds. If the player gives back an
  // empty one, onEnd is called without delay.
  WaitForAnimation over(animation->CrossFadeQueued(name, fadeLength, mode));
  co_await over;
  // Calling an empty std::function would throw.
  if (onEnd) {
    onEnd();
  }
}

namespace {
std::shared_ptr<engine::AnimationClip> ClipOf(const engine::Ref<engine::ClipPlayer>& animation,
                                              const std::string& clipName) {
  std::shared_ptr<engine::AnimationClip> clip = animation->Clip(clipName);
  if (clip == nullptr) {
    throw engine::NullReference("Animation component does not contain clip with name " + clipName);
  }
  return clip;
}
}  // namespace

engine::Ref<Broadcaster> AnimationExtension::PrepareBroadcaster(const PlayerRef& animation, const std::string& clipName,
                                                                float time) {
  // Looked up first, so that an unknown name throws before a component is added.
  const std::shared_ptr<engine::AnimationClip> clip = ClipOf(animation, clipName);
  engine::Ref<Broadcaster> broadcaster = animation->Get<Broadcaster>();
  if (!broadcaster) {
    broadcaster = animation->Owner().Add<Broadcaster>();
  }
  const auto& events = clip->Events();
  // One event for a time serves all its listeners. A second one at 0.5 would make Broadcast call
  // each handler stored under 0.5 twice.
  if (std::none_of(events.begin(), events.end(), [time](const auto& event) { return event.Time == time; })) {
    // The time is given twice: as the moment to fire and as the argument by which Broadcast finds
    // its handlers.
    clip->AddEvent({time, "Broadcast", time});
  }
  return broadcaster;
}
engine::Ref<Broadcaster> AnimationExtension::FindBroadcaster(const PlayerRef& animation, const std::string& clipName) {
  // Called only for its exception, so that removing with an unknown clip name fails just as adding
  // does.
  ClipOf(animation, clipName);
  return animation->Get<Broadcaster>();
}

bool Broadcaster::Accepts(float time, const engine::Event<>& added) const {
  const auto found = _timeEvents.find(time);
  if (found == _timeEvents.end()) {
    return true;
  }
  // AddEvent passes an event with the one handler it has just added, so front() has something to
  // give.
  const engine::HandlerInfo wanted = added.Handlers().front();
  for (const engine::HandlerInfo& known : found->second.Handlers()) {
    if (known.Method == wanted.Method && known.Class == wanted.Class) {
      engine::Log::Error("Already contained in time line events");
      return false;
    }
  }
  return true;
}
void Broadcaster::Broadcast(float time) {
  // The key must be the very float that was given to AddEvent. A time without handlers is normal:
  // RemoveEvent erases the entry, but the clip keeps its event.
  if (const auto found = _timeEvents.find(time); found != _timeEvents.end()) {
    found->second();
  }
}

engine::Routine AnimationExtension::SetParameterAfterAnimationEngageEnumerator(AnimatorRef animator,
                                                                               std::string stateName, int layer,
                                                                               std::string paramName, float duration) {
  // This wait can end while the transition still runs, when the entered state is the next one;
  // that is why the length is read from Next. A clip of 3 seconds and a duration of 1.5 set the
  // parameter to 2. The duration is a divisor and must not be zero.
  WaitForAnimatorState entered(stateName, animator, layer);
  co_await entered;
  // Every caller waits on the first layer.
  animator->SetFloat(paramName, GetNextSingleClipLenght(animator, 0) / duration);
}
engine::Routine AnimationExtension::AfterAnimationEngage(AnimatorRef animator, std::string stateName, int layer,
                                                         Callback handler) {
  WaitForAnimatorState entered(stateName, animator, layer);
  co_await entered;
  if (handler) {
    handler();
  }
}

namespace {
float FirstLength(const engine::StateInfo& state) {
  // The check for emptiness comes first because front() on an empty list is undefined.
  return state.Clips.empty() ? 0.01f : state.Clips.front()->Length();
}
}  // namespace

float AnimationExtension::GetCurrentSingleClipLenght(const AnimatorRef& animator, int layer) {
  return FirstLength(animator->Current(layer));
}
float AnimationExtension::GetNextSingleClipLenght(const AnimatorRef& animator, int layer) {
  return FirstLength(animator->Next(layer));
}
