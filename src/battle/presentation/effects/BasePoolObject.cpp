/*
 * Shows, hides and returns pooled effects. Restore switches the object on and ResetState switches
 * it off; the derived classes add physics, particles or a timer to these, and some decide in
 * OnFrame when to go back. The way back leads through BattleEffectManager, which owns the pool.
 */
#include "battle/presentation/effects/BasePoolObject.h"

#include <algorithm>

#include "battle/presentation/effects/BattleEffectManager.h"
#include "engine/core/Time.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Particles.h"
#include "engine/text/Texts.h"

namespace WeaponsEffectsPool {

REGISTER(BasePoolObject)
REGISTER(MockPoolObject)
REGISTER(BulletEffectObject)
REGISTER(PooledParticlesEffect)
REGISTER(PooledRocketEffect)
REGISTER(ReturnToPoolAfterSeconds)

void BasePoolObject::Restore() {
  Owner().SetActive(true);
}
void BasePoolObject::ResetState() {
  Owner().SetActive(false);
}
void BasePoolObject::ResetAndReturnToPool() {
  ResetState();
  ReturnToPool();
}
void BasePoolObject::ResetAndReturnToPool(float delay) {
  ResetState();
  // Called by name, so ReturnToPool has to stay in METHODS. Until then the object is hidden but
  // not yet in the pool.
  CallLater("ReturnToPool", delay);
}
void BasePoolObject::ReturnToPool() {
  // The pool's key is the template's name: "Explo(Clone)" goes back under "Explo". Renaming a live
  // effect would change its key.
  BattleEffectManager::Instance().WeaponEffectsPool().ReturnToPool(engine::ReplaceAll(Name(), "(Clone)", ""), this);
}

void BulletEffectObject::Restore() {
  BasePoolObject::Restore();
  _bulletRigidbody->SetIsKinematic(false);
}
void BulletEffectObject::ResetState() {
  BasePoolObject::ResetState();
  _bulletRigidbody->SetIsKinematic(true);
}
void BulletEffectObject::Throw(const engine::Vec3& velocity, const engine::Vec3& angularVelocity) {
  // A kinematic body ignores impulses, so Restore must come before this.
  _bulletRigidbody->AddImpulse(velocity);
  _bulletRigidbody->AddAngularImpulse(angularVelocity);
}

void PooledParticlesEffect::Restore() {
  BasePoolObject::Restore();
  PlayParticles();
}
void PooledParticlesEffect::ResetState() {
  BasePoolObject::ResetState();
  ClearParticles();
}
void PooledParticlesEffect::PlayParticles() {
  for (const engine::Ref<engine::ParticleSystem>& system : _particleSystems) {
    if (system) {
      system->Play();
    }
  }
}
void PooledParticlesEffect::ClearParticles() {
  for (const engine::Ref<engine::ParticleSystem>& system : _particleSystems) {
    if (system) {
      system->StopAndClear();
    }
  }
}
void PooledParticlesEffect::OnFrame() {
  // Also true for an empty list, or one of nulls: such an effect returns in its first frame.
  if (std::ranges::none_of(_particleSystems, [](const auto& system) { return system && system->IsAlive(); })) {
    ResetAndReturnToPool();
  }
}

void PooledRocketEffect::OnHit() {
  // Detached before the reset below hides the rocket, or the trail would vanish with it.
  _trailParticleEffect->Owner().SetParent(nullptr);
  // What is left of the trail's run: 0.5 seconds for a duration of 2 at time 1.5.
  CallLater("ReturnEffectToParent", _trailParticleEffect->Duration() - _trailParticleEffect->Time());
  ResetAndReturnToPool(_destroyDelayAfterHit);
}
void PooledRocketEffect::ReturnEffectToParent() {
  if (_trailParticleEffect) {
    _trailParticleEffect->Owner().SetParent(Owner());
  }
}

void ReturnToPoolAfterSeconds::ResetState() {
  BasePoolObject::ResetState();
  _enableTime = 0;
  _wasShown = false;
}
void ReturnToPoolAfterSeconds::OnFrame() {
  _enableTime += engine::Time::Frame();
  // The first frame only sets the flag, however long it was: with a delay of 2, a first frame of 3
  // seconds still shows the effect until the next one.
  if (std::exchange(_wasShown, true) && _enableTime >= _returnToPoolDelay) {
    ResetAndReturnToPool();
  }
}

}  // namespace WeaponsEffectsPool
