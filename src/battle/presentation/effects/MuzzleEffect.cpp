/*
 * Shows the flash of a shot whenever its object is enabled, either as one mesh out of a list or as
 * a particle system played from the start. The mesh kind draws from the generator of
 * BattleEffectManager when enabled and from the engine's own in Sample, and both draws end in
 * Show. The particle kind can leave its parent after a delay.
 */
#include "battle/presentation/effects/MuzzleEffect.h"

#include "battle/presentation/effects/BattleEffectManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Particles.h"
#include "foundation/Utils.h"

REGISTER(MuzzleEffect)
REGISTER(MuzzleEffectMesh)
REGISTER(MuzzleEffectParticle)

void MuzzleEffectMesh::OnEnabled() {
  engine::Random::Generator& random = BattleEffectManager::Instance().RandomGenerator();
  const int index = random.Range(_muzzleEffectFirst, _muzzleEffectLast);
  Show(index, static_cast<float>(random.Double()));
}
void MuzzleEffectMesh::Sample(float, float) {
  const int index = engine::Random::Range(0, static_cast<int>(_meshes.size()));
  Show(index, engine::Random::Value());
}

void MuzzleEffectMesh::Show(int index, float roll) {
  if (index < 0 || index >= std::ssize(_meshes)) {
    throw engine::OutOfRange(
        Format("you try to get muzzle effect index that largest then count or less zero! Index:{0}, child count:{1}",
               index, Owner().ChildCount()));
  }
  if (const engine::Ref<engine::Object> parent = Owner().Parent(); parent && parent->Layer() != Owner().Layer()) {
    Vexil::Utils::SetLayerRecursively(Owner(), parent->Layer());
  }
  for (const engine::Ref<engine::Object>& mesh : _meshes) {
    mesh->SetActive(mesh == _meshes[index]);
  }
  // A roll of 0.25 turns the mesh by 90 degrees about its z axis.
  _meshes[index]->SetLocalAngles({0, 0, roll * 360});
}

void MuzzleEffectParticle::OnEnabled() {
  if (!_particles) {
    _particles = GetInDescendants<engine::ParticleSystem>();
  }
  // The object may be enabled many times, so the delay and the detaching start afresh with each
  // flash.
  _enableTime = 0;
  _reparented = false;
  _particles->Rewind();
  _particles->Play();
}

void MuzzleEffectParticle::OnFrame() {
  if (!_reparent || _reparented) {
    return;
  }
  _enableTime += engine::Time::Frame();
  if (_enableTime >= _reparentDelay) {
    _reparented = true;
    Owner().SetParent(nullptr);
  }
}

void MuzzleEffectParticle::Sample(float deltaTime, float timeScale) {
  if (!_particles) {
    engine::Log::Error("cant find target for sample!");
    return;
  }
  // A timeScale above 1 brings in the duration: a deltaTime of 0.02, a duration of 0.5 and a
  // timeScale of 1000 give a step of 0.01.
  const float step = timeScale > 1 ? deltaTime * _particles->Duration() * 1000 / timeScale : deltaTime;
  _manualTime += step;
  _particles->Step(step);
  engine::Log::Info(Format("muzzle particles {0} manual update: time {1}", Name(), _manualTime));
}
