#pragma once

#include <functional>
#include <vector>

#include "engine/render/Particles.h"

// An effect that is over when the longest of its systems has emitted for its duration.
// The game itself doesn't use it: BaseBattleUnitParticleEffect does the job.
class BaseParticleEffect : public engine::Component {
 public:
  using OnComplete = std::function<void(BaseParticleEffect&)>;

  void Play(OnComplete onComplete);
  virtual void StopParticlesSmoothly();
  virtual void ForceStop();

 protected:
  void OnCreated() override { ForceStop(); }
  void OnFrame() override;

 private:
  void Complete();

  std::vector<engine::Ref<engine::ParticleSystem>> _systems;
  OnComplete _onComplete;
  float _currentDuration = 0;

  COMPONENT(BaseParticleEffect, engine::Component)
  FIELDS(FIELD_AS(_systems, "systems"))
};

// Puts flames where one can walk. The game itself doesn't use it: SurfaceEffectSampler does the job.
class FloorNavMeshFlameEffect : public engine::Component {
 public:
  // A flame without such a place near it stays where it is.
  void RepositionByNavMesh();

 private:
  float _range = 10;
  std::vector<engine::Ref<engine::ParticleSystem>> _subFlames;
  bool _isRandomPosition = false;

  COMPONENT(FloorNavMeshFlameEffect, engine::Component)
  FIELDS(FIELD_AS(_range, "range"), FIELD_AS(_subFlames, "subFlames"), FIELD_AS(_isRandomPosition, "IsRandomPosition"))
};
