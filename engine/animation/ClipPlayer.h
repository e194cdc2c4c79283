#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Rig.h"
#include "engine/core/Component.h"

namespace engine {

// When a queued clip begins: after those that play, or at once.
enum class ClipStart { AfterOthers = 0, AtOnce = 2 };

// One clip on a clip player.
class ClipState : public EventTarget {
 public:
  explicit ClipState(std::shared_ptr<AnimationClip> clip) : _clip(std::move(clip)) {}

  const std::shared_ptr<AnimationClip>& Clip() const { return _clip; }
  // Seconds. With a speed of 0 the clip is a pose that is set by its time.
  float Time = 0;
  float Speed = 1;
  void JumpToEnd() { Time = _clip->Length(); }

 private:
  friend class ClipPlayer;
  std::shared_ptr<AnimationClip> _clip;
  float _fade = 0;  // seconds from nothing to all
  float _weight = 1;
};

// Plays clips of a library by name on the bones below its object, without states and transitions.
class ClipPlayer : public Component {
 public:
  static constexpr float FADE = 0.3f;

  Ref<ClipLibrary> Library() const { return _library; }
  void SetLibrary(const Ref<ClipLibrary>& library);

  // None when absent.
  std::shared_ptr<AnimationClip> Clip(std::string_view name) const;
  // The lasting state of a clip; none when there is no such clip.
  Ref<ClipState> State(std::string_view name);
  // In place of all others, from where its state stands; after its end that is its start. False without such a clip.
  bool Play(std::string_view name);
  void Stop();
  bool IsPlaying() const { return !_playing.empty(); }
  // A state of its own, which ceases to exist when it has finished. None when there is no such clip.
  Ref<ClipState> CrossFadeQueued(std::string_view name, float fade = FADE, ClipStart mode = ClipStart::AfterOthers);

  void Step(float seconds);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using States = std::vector<std::shared_ptr<ClipState>>;
  void ShowPose();

  Ref<ClipLibrary> _library;
  States _lasting;
  States _playing;  // each fades in over those before it
  States _waiting;
  BoneTable _bones;
  std::unique_ptr<Rig> _rig;

  COMPONENT(ClipPlayer, Component)
  FIELDS(FIELD_AS(_library, "Clips"))
};

}  // namespace engine
