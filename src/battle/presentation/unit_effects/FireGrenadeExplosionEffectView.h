#pragma once

#include "battle/presentation/unit_effects/BaseBattleUnitParticleEffect.h"

namespace engine {
class AudioSource;
}

// An effect whose systems stand on the ground; those with none within its radius stay hidden.
class SurfaceEffectSampler : public BaseBattleUnitParticleEffect {
 public:
  void Play(OnComplete onComplete) override;
  void RandomRepositionInRadius();

 private:
  void PutOnGround();

  float _heightOffset = 0;
  float _radius = 0;

  COMPONENT(SurfaceEffectSampler, BaseBattleUnitParticleEffect)
  FIELDS(_heightOffset, FIELD_AS(_radius, "Radius"))
};

// The burning ground of a fire grenade.
class FireGrenadeExplosionEffectView : public SurfaceEffectSampler {
 public:
  void PlayActionAudio();
  // Smoke has put it out.
  void PlaySuppressingAudio();
  // It has burnt out.
  void PlayFinishingAudio();

 protected:
  bool WaitsForSound() const override;

 private:
  engine::Routine Finish();

  engine::Ref<engine::AudioSource> _suppressingAudioSource;
  engine::Ref<engine::AudioSource> _actionAudioSource;
  engine::Ref<engine::AudioSource> _finishingAudioSource;
  engine::RoutineHandle _finishing;

  COMPONENT(FireGrenadeExplosionEffectView, SurfaceEffectSampler)
  FIELDS(_suppressingAudioSource, _actionAudioSource, _finishingAudioSource)
};
