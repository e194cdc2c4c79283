/*
 * Keeps the measures that particle systems had at authoring and writes them back multiplied by the
 * scale of the object. Sync starts from the stored data and not from the present values, so
 * repeated changes of scale don't pile up.
 */
#include "battle/presentation/map_effects/ParticleScaleSynchronizer.h"

REGISTER(ParticleScaleSynchronizer)

ParticleSystemData ParticleExtensions::GetDefaultData(const engine::ParticleSystem& system) {
  // The order has to match the fields of ParticleSystemData, which are filled by position.
  return {system.StartSpeedMultiplier(), system.GravityMultiplier(), system.StartSize(), system.ShapeScale(),
          system.ShapeRadius()};
}

void ParticleExtensions::ScaleFromDefaultData(engine::ParticleSystem& system, float scale,
                                              const ParticleSystemData& data, const ParticleScalerOptions& options) {
  engine::ParticleCurve size = data.curve;
  size.ConstantMin *= scale;
  size.ConstantMax *= scale;
  size.Multiplier *= scale;
  system.SetStartSize(size);
  system.SetGravityMultiplier(data.gravity * scale);
  system.SetStartSpeedMultiplier(data.startSpeed * scale);
  if (options.shape) {
    system.SetShapeRadius(data.radius * scale);
    system.SetShapeScale(data.box * scale);
  }
}

void ParticleScaleSynchronizer::OnAuthoring() {
  _childParticles.clear();
  for (const engine::Ref<engine::ParticleSystem>& system : GetAllInDescendants<engine::ParticleSystem>()) {
    _childParticles.emplace_back(system, ParticleExtensions::GetDefaultData(*system));
  }
}

void ParticleScaleSynchronizer::OnFrame() {
  if (Owner().Changed()) {
    Owner().ClearChanged();
    Sync();
  }
}

void ParticleScaleSynchronizer::Sync() {
  const engine::Vec3 scale = Owner().LocalScale();
  for (const auto& [system, data] : _childParticles) {
    // One factor serves all axes, their mean: a scale of (1, 2, 3) gives 2, and a start speed of 5
    // becomes 10.
    ParticleExtensions::ScaleFromDefaultData(*system, (scale.x + scale.y + scale.z) / 3, data);
  }
}
