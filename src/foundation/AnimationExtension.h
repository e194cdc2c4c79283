#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Component.h"

// ---- waits

// Until a queued clip has finished. The game itself doesn't use it.
class WaitForAnimation : public engine::Wait {
 public:
  explicit WaitForAnimation(const engine::Ref<engine::ClipState>& state) : _animationController(state) {}
  bool KeepWaiting() override { return static_cast<bool>(_animationController); }

 private:
  engine::Ref<engine::ClipState> _animationController;
};

// Until an animator enters a state, or already the transition to it.
class WaitForAnimatorState : public engine::Wait {
 public:
  WaitForAnimatorState(std::string stateName, const engine::Ref<engine::Animator>& animator, int layer)
      : _animator(animator), _stateName(std::move(stateName)), _layer(layer) {}
  bool KeepWaiting() override;

 private:
  engine::Ref<engine::Animator> _animator;
  std::string _stateName;
  int _layer;
};

// Until the first layer is in the state. The game itself doesn't use it.
class WaitForCurrentAnimatorState : public engine::Wait {
 public:
  WaitForCurrentAnimatorState(std::string stateName, const engine::Ref<engine::Animator>& animator)
      : _animator(animator), _stateName(std::move(stateName)) {}
  bool KeepWaiting() override;

 private:
  engine::Ref<engine::Animator> _animator;
  std::string _stateName;
};

// Until the first layer is on its way to the state. The game itself doesn't use it.
class WaitForNextAnimatorState : public engine::Wait {
 public:
  WaitForNextAnimatorState(std::string stateName, const engine::Ref<engine::Animator>& animator)
      : _animator(animator), _stateName(std::move(stateName)) {}
  bool KeepWaiting() override;

 private:
  engine::Ref<engine::Animator> _animator;
  std::string _stateName;
};

// What callers want to hear and know of clip players and animators.
class AnimationExtension {
  using PlayerRef = engine::Ref<engine::ClipPlayer>;
  using AnimatorRef = engine::Ref<engine::Animator>;
  using HostRef = engine::Ref<engine::Component>;

 public:
  using Callback = std::function<void()>;

  // Queues a clip and tells when it has finished. The routine runs on the host.
  static void CrossFadeAnimation(const PlayerRef& animation, const HostRef& host, const std::string& name,
                                 Callback onEnd, float fadeLength = engine::ClipPlayer::FADE,
                                 engine::ClipStart mode = engine::ClipStart::AfterOthers);
  static engine::Routine WaitForEnd(std::string name, PlayerRef animation, Callback onEnd,
                                    float fadeLength = engine::ClipPlayer::FADE,
                                    engine::ClipStart mode = engine::ClipStart::AfterOthers);

  // Calls a method whenever the clip passes a time. Throws NullReference when the player has no such clip.
  template <class T>
  static void AddAnimationFrameListener(const PlayerRef& animation, T* target, void (T::*handler)(),
                                        const std::string& clipName, float time);
  template <class T>
  static void RemoveAnimationFrameListener(const PlayerRef& animation, T* target, void (T::*handler)(),
                                           const std::string& clipName, float time);

  // Once the state is entered, sets the speed parameter so that its clip lasts so many seconds.
  static engine::Routine SetParameterAfterAnimationEngageEnumerator(AnimatorRef animator, std::string stateName,
                                                                    int layer, std::string paramName, float duration);
  // Calls the handler once the state is entered.
  static engine::Routine AfterAnimationEngage(AnimatorRef animator, std::string stateName, int layer, Callback handler);

  // Seconds of the first clip; 0.01 when there is none, as for the next state without a transition.
  static float GetCurrentSingleClipLenght(const AnimatorRef& animator, int layer);
  static float GetNextSingleClipLenght(const AnimatorRef& animator, int layer);

  // Passes the passing of a clip's times on to those who wait for them.
  class Broadcaster;

 private:
  static engine::Ref<Broadcaster> PrepareBroadcaster(const PlayerRef& animation, const std::string& clipName,
                                                     float time);
  static engine::Ref<Broadcaster> FindBroadcaster(const PlayerRef& animation, const std::string& clipName);
};

class AnimationExtension::Broadcaster : public engine::Component {
 public:
  // The same method a second time, also of another object, is refused with an error line.
  template <class T>
  void AddEvent(float time, T* target, void (T::*handler)()) {
    engine::Event<> added;
    added.Add(target, handler);
    if (Accepts(time, added)) {
      _timeEvents[time].Add(target, handler);
    }
  }
  template <class T>
  void RemoveEvent(float time, T* target, void (T::*handler)()) {
    const auto found = _timeEvents.find(time);
    if (found != _timeEvents.end()) {
      found->second.Remove(target, handler);
      if (!found->second.HasHandlers()) {
        _timeEvents.erase(found);
      }
    }
  }
  void Broadcast(float time);

 private:
  bool Accepts(float time, const engine::Event<>& added) const;

  std::map<float, engine::Event<>> _timeEvents;

  COMPONENT(Broadcaster, engine::Component)
  FIELDS()
  METHODS(Broadcast)
};

template <class T>
void AnimationExtension::AddAnimationFrameListener(const PlayerRef& animation, T* target, void (T::*handler)(),
                                                   const std::string& clipName, float time) {
  PrepareBroadcaster(animation, clipName, time)->AddEvent(time, target, handler);
}
template <class T>
void AnimationExtension::RemoveAnimationFrameListener(const PlayerRef& animation, T* target, void (T::*handler)(),
                                                      const std::string& clipName, float time) {
  if (const engine::Ref<Broadcaster> broadcaster = FindBroadcaster(animation, clipName)) {
    broadcaster->RemoveEvent(time, target, handler);
  }
}
