#pragma once

#include "battle/presentation/unit_effects/BaseBattleUnitParticleEffect.h"

namespace engine {
class AudioSource;
class Collider;
class ScaleTween;
}  // namespace engine

class SmokeParticleEffect : public BaseBattleUnitParticleEffect {
  COMPONENT(SmokeParticleEffect, BaseBattleUnitParticleEffect)
  FIELDS()
};

// A cloud that hisses while it poisons.
class ToxicSmokeParticleEffect : public SmokeParticleEffect {
 public:
  // Until it is stopped.
  void PlayActionAudioSource();
  // The sound fades out over the rest of its present round.
  void StopActionAudioSource();

 protected:
  bool WaitsForSound() const override;

 private:
  engine::Routine FadeActionAudioSource();

  engine::Ref<engine::AudioSource> _startingAudioSrc;
  engine::Ref<engine::AudioSource> _actionAudioSrc;

  COMPONENT(ToxicSmokeParticleEffect, SmokeParticleEffect)
  FIELDS(_startingAudioSrc, _actionAudioSrc)
};

// The colliders by which a cloud blocks sight: they grow in the first third of its time, and go when it emits no more.
class SmokeColliderController : public engine::Component {
 protected:
  void OnEnabled() override { SwitchColliders(true); }
  void OnFrame() override;

 private:
  void SwitchColliders(bool state);

  engine::Ref<engine::ParticleSystem> _particleSystem;
  std::vector<engine::Ref<engine::ScaleTween>> _colliderTweens;
  std::vector<engine::Ref<engine::Collider>> _colliders;
  bool _state = false;

  COMPONENT(SmokeColliderController, engine::Component)
  FIELDS(_particleSystem, _colliderTweens, _colliders)
};
