/*
 * Plays particle systems for a set time and then calls back, and moves flames onto the navigation
 * mesh. The end is found by a countdown, not by looking for live particles.
 */
#include "battle/presentation/unit_effects/BaseParticleEffect.h"

#include "engine/core/Time.h"
#include "engine/navigation/Navigation.h"

REGISTER(BaseParticleEffect)
REGISTER(FloorNavMeshFlameEffect)

void BaseParticleEffect::Play(OnComplete onComplete) {
  _onComplete = std::move(onComplete);
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    // The longest system decides: from 0, durations of 1, 3 and 2 give 3.
    _currentDuration = std::max(_currentDuration, system->Duration());
    system->Play();
  }
}

void BaseParticleEffect::OnFrame() {
  if (_currentDuration > 0) {
    _currentDuration -= engine::Time::Frame();
  } else {
    // Runs on every idle frame, harmlessly, since Complete empties the callback first.
    Complete();
  }
}

void BaseParticleEffect::StopParticlesSmoothly() {
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    system->StopEmitting();
  }
}
void BaseParticleEffect::ForceStop() {
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    system->StopAndClear();
  }
  Complete();
}
void BaseParticleEffect::Complete() {
  if (const OnComplete onComplete = std::exchange(_onComplete, nullptr)) {
    onComplete(*this);
  }
}

void FloorNavMeshFlameEffect::RepositionByNavMesh() {
  for (const engine::Ref<engine::ParticleSystem>& flame : _subFlames) {
    const engine::Vec3 probe =
        _isRandomPosition ? Owner().Position() + engine::Random::InUnitSphere() * _range : flame->Owner().Position();
    // A flame with no ground within 2.4 of its probe stays where it is.
    if (const engine::NavigationHit ground = engine::Navigation::Sample(probe, 2.4f)) {
      flame->Owner().SetPosition(ground.Position);
    }
  }
}
