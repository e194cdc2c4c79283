#pragma once

#include "battle/presentation/effects/BasePoolObject.h"

namespace engine {
class AudioSource;
class TrailRenderer;
}  // namespace engine

// The streak of a bullet: rests at the muzzle for a few frames, then flies straight to a known point.
class BulletTracer : public WeaponsEffectsPool::ReturnToPoolAfterSeconds {
 public:
  void Play(const engine::Vec3& startPos, const engine::Vec3& target);
  void ResetState() override;

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::ParticleSystem> _pSystem;
  float _movementSpeed = 1;
  int _frameDelayCount = 2;  // one less than the frames of rest
  engine::Vec3 _target;
  bool _isPlaying = false;
  int _curFrameDelayCount = 0;

  COMPONENT(BulletTracer, WeaponsEffectsPool::ReturnToPoolAfterSeconds)
  FIELDS(_pSystem, _movementSpeed, _frameDelayCount)
};

// Something that flies to a target in physics steps, and returns to the pool when it has reached or passed it.
// The game itself doesn't use it: BulletTracer does the job.
class Tracer : public WeaponsEffectsPool::ReturnToPoolAfterSeconds {
 public:
  // Starts the flight. A target within a few steps counts as reached.
  virtual void SetTarget(const engine::Vec3& target);
  // Metres in a step.
  void SetFlatSpeed(float speed) { _flatSpeed = speed; }
  engine::Ref<engine::TrailRenderer> Trail() const;
  const engine::Ref<engine::AudioSource>& TracerAudio() const { return _tracerAudio; }
  void ResetState() override;

 protected:
  void OnPhysicsStep() override;
  virtual engine::Vec3 Step() const;
  virtual void Arrive() { ResetAndReturnToPool(); }

  engine::Vec3 _target;  // zero = none
  engine::Vec3 _speed;

 private:
  engine::Ref<engine::AudioSource> _tracerAudio;
  float _flatSpeed = 1;
  float _lastDist = 0;  // squared

  COMPONENT(Tracer, WeaponsEffectsPool::ReturnToPoolAfterSeconds)
  FIELDS(_tracerAudio)
};

// An arrow, which may stick in what it hits. The game itself doesn't use it.
class ArrowTracer : public Tracer {
 public:
  void SetTarget(const engine::Vec3& target) override;
  void Restore() override;

 protected:
  engine::Vec3 Step() const override { return _speed; }
  void Arrive() override;

 private:
  float _deepToTarget = 2;  // how far short of the target it stops
  bool _returnToPool = false;
  bool _canMove = true;

  COMPONENT(ArrowTracer, Tracer)
  FIELDS(FIELD_AS(_deepToTarget, "deepToTarget"), FIELD_AS(_returnToPool, "returnToPool"))
};
