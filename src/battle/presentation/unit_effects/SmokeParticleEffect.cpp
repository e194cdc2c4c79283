/*
 * Runs the sound of a toxic cloud and the colliders of a smoke cloud. Stopping the sound lets the
 * loop play to the end of its clip while the volume falls, and WaitsForSound stays true until
 * then. The colliders go on with their component, take their size from the particle system's clock
 * in each frame, and go off when emission ends.
 */
#include "battle/presentation/unit_effects/SmokeParticleEffect.h"

#include "engine/audio/AudioSource.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/ui/Tween.h"
#include "foundation/SoundManager.h"

REGISTER(SmokeParticleEffect)
REGISTER(ToxicSmokeParticleEffect)
REGISTER(SmokeColliderController)

void ToxicSmokeParticleEffect::PlayActionAudioSource() {
  SoundManager::Instance().PlayEventFromConfig(_startingAudioSrc, BattleSoundEventType::ToxicSmokeStarting);
  SoundManager::Instance().PlayEventFromConfig(_actionAudioSrc, BattleSoundEventType::ToxicSmokeAction,
                                               AudioPlayMode::PlayLoop);
}
void ToxicSmokeParticleEffect::StopActionAudioSource() {
  if (_actionAudioSrc->IsPlaying()) {
    // Without looping the source stops at the end of the clip, which also ends the loop in the
    // fade.
    _actionAudioSrc->SetLoop(false);
    StartRoutine(FadeActionAudioSource());
  }
}
// The clip is made to go round: its end would break off.
engine::Routine ToxicSmokeParticleEffect::FadeActionAudioSource() {
  const float volume = _actionAudioSrc->Volume();
  const float rest = _actionAudioSrc->Clip()->Length() - _actionAudioSrc->Position();
  while (_actionAudioSrc->IsPlaying()) {
    const float left = _actionAudioSrc->Clip()->Length() - _actionAudioSrc->Position();
    // A clip of 4 seconds stopped at second 1 has a rest of 3; at 2.5 there is 1.5 left, so it
    // plays at half the volume.
    _actionAudioSrc->SetVolume(volume * engine::Div(left, rest, 0));
    co_await engine::NextFrame();
  }
}
bool ToxicSmokeParticleEffect::WaitsForSound() const {
  return _actionAudioSrc->IsPlaying();
}

void SmokeColliderController::OnFrame() {
  if (_particleSystem->IsEmitting()) {
    // With a duration of 9 seconds, grown is 0.5 at 1.5 seconds and stays 1 from second 3 on.
    const float grown = engine::Clamp01(engine::Div(_particleSystem->Time(), _particleSystem->Duration() / 3, 1));
    for (const engine::Ref<engine::ScaleTween>& tween : _colliderTweens) {
      tween->Sample(grown);
    }
  } else if (_state) {
    // Runs once, as it clears _state. Only OnEnabled turns the colliders on again, so the system
    // must be emitting by the next OnFrame.
    SwitchColliders(false);
  }
}

void SmokeColliderController::SwitchColliders(bool state) {
  _state = state;
  for (const engine::Ref<engine::Collider>& collider : _colliders) {
    collider->SetEnabled(state);
  }
}
