#pragma once

#include <string>
#include <vector>

#include "battle/presentation/animator_events/AnimationEventData.h"

namespace engine {
class AudioSource;
}
class BaseWeaponViewController;
class MuzzleEffect;

// A flash of a preview, and its times in seconds.
struct EditorEffectPlaybackInfo {
  engine::Ref<MuzzleEffect> effect;
  float playbackTime = 0;
  float currentPlaybackTime = 0;
};

// Shows the events of a weapon's clips without a battle, for whoever makes them. Its flashes are stepped by hand.
// The game itself doesn't use it.
class WeaponAnimatorEventHandler : public engine::Component {
 public:
  void Init(const engine::Ref<BaseWeaponViewController>& weaponView);
  void UpdateManual(float deltaTime, float timeScale);

  void AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data);
  void SwitcherAnimationEventHandler(const engine::Ref<SwitcherEventData>& data);
  void GlobalEvent(const std::string& text);

 private:
  void ShowFlash(const std::string& path);

  engine::Ref<BaseWeaponViewController> _weaponView;
  engine::Ref<engine::AudioSource> _audioSource;
  std::vector<EditorEffectPlaybackInfo> _effectPlaybackList;

  COMPONENT(WeaponAnimatorEventHandler, engine::Component)
  FIELDS()
  METHODS(AnimationFrameEventHandler, SwitcherAnimationEventHandler, GlobalEvent)
};
