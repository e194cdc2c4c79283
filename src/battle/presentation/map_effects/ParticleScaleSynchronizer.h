#pragma once

#include <utility>
#include <vector>

#include "engine/render/Particles.h"

// The measures of a particle system at scale 1.
struct ParticleSystemData {
  float startSpeed = 0;
  float gravity = 0;
  engine::ParticleCurve curve;  // of the start size
  engine::Vec3 box;
  float radius = 0;
};

struct ParticleScalerOptions {
  bool shape = true;
};

class ParticleExtensions {
 public:
  static ParticleSystemData GetDefaultData(const engine::ParticleSystem& system);
  static void ScaleFromDefaultData(engine::ParticleSystem& system, float scale, const ParticleSystemData& data,
                                   const ParticleScalerOptions& options = {});
};

// Scales the particles below its object with the object. It knows the systems that were there when it was authored.
// The game itself doesn't use it.
class ParticleScaleSynchronizer : public engine::Component {
 public:
  void Sync();

 protected:
  void OnAuthoring() override;
  void OnFrame() override;

 private:
  std::vector<std::pair<engine::Ref<engine::ParticleSystem>, ParticleSystemData>> _childParticles;

  COMPONENT(ParticleScaleSynchronizer, engine::Component)
  FIELDS()
};
