#pragma once

#include <vector>

#include "engine/core/Component.h"

namespace engine {
class ParticleSystem;
}

// The flash of a shot.
class MuzzleEffect : public engine::Component {
 public:
  // Steps it by hand, for a preview.
  virtual void Sample(float /*deltaTime*/, float /*timeScale*/) {}

  COMPONENT(MuzzleEffect, engine::Component)
  FIELDS()
};

// Each time one of several meshes, rolled by chance.
class MuzzleEffectMesh : public MuzzleEffect {
 public:
  void Sample(float deltaTime, float timeScale) override;

 protected:
  void OnEnabled() override;

 private:
  void Show(int index, float roll);

  std::vector<engine::Ref<engine::Object>> _meshes;
  int _muzzleEffectFirst = 0;
  int _muzzleEffectLast = 0;  // the one after the last that is chosen

  COMPONENT(MuzzleEffectMesh, MuzzleEffect)
  FIELDS(_meshes, _muzzleEffectFirst, _muzzleEffectLast)
};

// Particles, which may stay behind when the weapon moves on. The game itself doesn't use it.
class MuzzleEffectParticle : public MuzzleEffect {
 public:
  void Sample(float deltaTime, float timeScale) override;

 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  bool _reparent = false;
  float _reparentDelay = 0.2f;
  engine::Ref<engine::ParticleSystem> _particles;
  float _enableTime = 0;
  bool _reparented = false;
  float _manualTime = 0;

  COMPONENT(MuzzleEffectParticle, MuzzleEffect)
  FIELDS(FIELD_AS(_reparent, "Reparent"), FIELD_AS(_reparentDelay, "reparentDelay"), FIELD_AS(_particles, "Particles"))
};
