/*
 * Sets an effect's particle systems on the ground before they play, and runs the sounds of burning
 * ground. Play casts one ray per system and only then hands over to the base class, so a random
 * spread must be made with RandomRepositionInRadius before Play, or it will not be fitted to the
 * ground. The sounds use three sources: a loop while it burns, one for smothering and one for
 * burning out.
 */
#include "battle/presentation/unit_effects/FireGrenadeExplosionEffectView.h"

#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "foundation/GameLayers.h"
#include "foundation/SoundManager.h"

REGISTER(SurfaceEffectSampler)
REGISTER(FireGrenadeExplosionEffectView)

namespace {
void PlaySound(const engine::Ref<engine::AudioSource>& source, BattleSoundEventType event,
               AudioPlayMode mode = AudioPlayMode::Play) {
  SoundManager::Instance().PlayEventFromConfig(source, event, mode, 0.65f);
}
}  // namespace

void SurfaceEffectSampler::Play(OnComplete onComplete) {
  PutOnGround();
  BaseBattleUnitParticleEffect::Play(std::move(onComplete));
}

void SurfaceEffectSampler::PutOnGround() {
  // Bodies that stand in the fire are no ground.
  constexpr int GROUND = 1 << GameLayers::DEFAULT;
  std::vector<engine::RayQuery> rays;
  // Rays are gathered in the order of _systems, because the loop below matches hit i to system i.
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    const engine::Vec3 place = system->Owner().Position();
    // The ray starts _radius above the effect's own height and ends _radius below it: at height 10
    // with radius 3 it runs from 13 down to 7.
    rays.push_back({{place.x, Owner().Position().y + _radius, place.z}, -engine::Vec3::Up(), 2 * _radius, GROUND});
  }
  engine::RayBatch batch = engine::Physics::RaycastBatch(std::move(rays));
  for (std::size_t i = 0; i < _systems.size(); ++i) {
    const engine::Hit& ground = batch.Hits()[i];
    // Set both ways, since a system hidden at an earlier place must show again when the effect is
    // reused.
    _systems[i]->Owner().SetActive(static_cast<bool>(ground));
    if (ground) {
      _systems[i]->Owner().SetPosition(ground.Point + engine::Vec3::Up() * _heightOffset);
    }
  }
}

void SurfaceEffectSampler::RandomRepositionInRadius() {
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    const engine::Vec2 place = engine::Random::InUnitDisc() * _radius;
    // The height is left at the effect's own level; PutOnGround corrects it later.
    system->Owner().SetLocalPosition({place.x, 0, place.y});
  }
}

void FireGrenadeExplosionEffectView::PlayActionAudio() {
  PlaySound(_actionAudioSource, BattleSoundEventType::FireGrenadeAction, AudioPlayMode::PlayLoop);
}

void FireGrenadeExplosionEffectView::PlaySuppressingAudio() {
  _actionAudioSource->Stop();
  _finishingAudioSource->Stop();
  PlaySound(_suppressingAudioSource, BattleSoundEventType::FireGrenadeSuppressedBySmoke);
}

void FireGrenadeExplosionEffectView::PlayFinishingAudio() {
  if (Owner().ActiveInHierarchy()) {
    // A second call restarts the wait instead of leaving two routines running.
    StopRoutine(_finishing);
    _finishing = StartRoutine(Finish());
  }
}
engine::Routine FireGrenadeExplosionEffectView::Finish() {
  PlaySound(_finishingAudioSource, BattleSoundEventType::FireGrenadeFinishing);
  // The loop burns on for a quarter of a second under the finishing sound, so that no gap is
  // heard.
  co_await engine::Seconds(0.25f);
  _actionAudioSource->Stop();
}

bool FireGrenadeExplosionEffectView::WaitsForSound() const {
  // The loop is not asked, since it plays until something stops it.
  return _suppressingAudioSource->IsPlaying() || _finishingAudioSource->IsPlaying();
}
