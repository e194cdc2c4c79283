#pragma once

#include "battle/presentation/animator_events/AnimationEventData.h"

namespace engine {
class AudioSource;
}
namespace Battle {
class IBattlePlayer;
}
class BaseWeaponController;

// Plays the shells, flashes and sounds that the clips of a remote player ask for, at the weapon in his hands.
class WeaponEffectController : public engine::Component {
 public:
  void Init(const engine::Ref<BaseWeaponController>& weaponController,
            const engine::Ref<engine::AudioSource>& audioSource, const engine::Ref<Battle::IBattlePlayer>& owner);
  void AnimationFrameEventHandler(const engine::Ref<AnimationEventData>& data);

 private:
  void HandleShotEffectData(const AnimationEventData& data);
  void HandleEffect(const AnimationEffectData& effect, const engine::Ref<engine::AudioSource>& audioSource);
  void ShowMuzzleEffect(const std::string& name);
  engine::Ref<engine::Object> GetWeaponTarget() const;

  engine::Ref<BaseWeaponController> _weaponController;
  engine::Ref<engine::AudioSource> _audioSource;
  engine::Ref<engine::AudioSource> _shotAudioSource;  // it reaches as far as shots do
  engine::Ref<Battle::IBattlePlayer> _player;

  COMPONENT(WeaponEffectController, engine::Component)
  FIELDS(_shotAudioSource)
  METHODS(AnimationFrameEventHandler)
};
