#pragma once

#include <vector>

#include "engine/core/Component.h"

namespace engine {
class ParticleSystem;
class RigidBody;
}  // namespace engine

namespace WeaponsEffectsPool {

// An effect that goes back to the battle's pool by itself, under the name of its object.
class BasePoolObject : public engine::Component {
 public:
  virtual void Restore();
  virtual void ResetState();
  void ResetAndReturnToPool();
  // Hides at once, and can be taken again after so many seconds.
  void ResetAndReturnToPool(float delay);
  void ReturnToPool();

  COMPONENT(BasePoolObject, engine::Component)
  FIELDS()
  METHODS(ReturnToPool)
};

// For a template without a component of this family: it stays with whoever took it.
class MockPoolObject : public BasePoolObject {
  COMPONENT(MockPoolObject, BasePoolObject)
  FIELDS()
};

// A shell that really flies. The game itself doesn't use it.
class BulletEffectObject : public BasePoolObject {
 public:
  void Restore() override;
  void ResetState() override;
  void Throw(const engine::Vec3& velocity, const engine::Vec3& angularVelocity);

 private:
  engine::Ref<engine::RigidBody> _bulletRigidbody;

  COMPONENT(BulletEffectObject, BasePoolObject)
  FIELDS(FIELD_AS(_bulletRigidbody, "bulletRigidbody"))
};

// Returns when its last particle is gone.
class PooledParticlesEffect : public BasePoolObject {
 public:
  void Restore() override;
  void ResetState() override;
  virtual void PlayParticles();
  virtual void ClearParticles();

 protected:
  void OnFrame() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> _particleSystems;

  COMPONENT(PooledParticlesEffect, BasePoolObject)
  FIELDS(_particleSystems)
};

// A rocket whose trail fades where it is when the rocket has hit. The game itself doesn't use it.
class PooledRocketEffect : public BasePoolObject {
 public:
  void OnHit();

 private:
  void ReturnEffectToParent();

  float _destroyDelayAfterHit = 0.3f;
  engine::Ref<engine::ParticleSystem> _trailParticleEffect;

  COMPONENT(PooledRocketEffect, BasePoolObject)
  FIELDS(_destroyDelayAfterHit, _trailParticleEffect)
  METHODS(ReturnEffectToParent)
};

// Returns after a time, but never in the frame in which it appeared.
class ReturnToPoolAfterSeconds : public BasePoolObject {
 public:
  float ReturnToPoolDelay() const { return _returnToPoolDelay; }
  void ResetState() override;
  void ForcedUpdate() { OnFrame(); }

 protected:
  void OnFrame() override;

 private:
  float _returnToPoolDelay = 2;
  float _enableTime = 0;
  bool _wasShown = false;

  COMPONENT(ReturnToPoolAfterSeconds, BasePoolObject)
  FIELDS(FIELD_AS(_returnToPoolDelay, "returnToPoolDelay"))
};

}  // namespace WeaponsEffectsPool
