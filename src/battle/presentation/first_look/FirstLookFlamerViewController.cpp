/*
 * Feeds a flame stream by hand while the hip shot state runs: its updates each emit one particle
 * from a pooled stream at the barrel end. The stream is taken at the first update that finds none
 * and is kept for later shots.
 */
#include "battle/presentation/first_look/FirstLookFlamerViewController.h"

#include "battle/presentation/effects/BattleEffectManager.h"
#include "engine/render/Particles.h"
#include "foundation/Utils.h"

REGISTER(FirstLookFlamerViewController)

void FirstLookFlamerViewController::InitEvents(const std::string& stateName, BaseStateHandler& handler) {
  WeaponViewController::InitEvents(stateName, handler);
  if (stateName == "HipShot") {
    handler.Subscribe(this, &FirstLookFlamerViewController::OnWeaponShotEvents);
  }
}

void FirstLookFlamerViewController::OnWeaponShotEvents(StateEventType type) {
  if (type == StateEventType::Update) {
    // A pooled model outlives the effects of its last battle.
    if (!_shotParticles) {
      TakeStream();
    }
    _shotParticles->Emit(1);
  }
}

void FirstLookFlamerViewController::TakeStream() {
  const auto stream = BattleEffectManager::Instance().WeaponEffectsPool().GetAttached("FlameStreamOld_me", BarrelEnd());
  Vexil::Utils::SetLayerRecursively(stream->Owner(), GetWeaponLayer());
  _shotParticles = stream->Get<engine::ParticleSystem>();
  // The system must not emit by itself, so that particles come from the shot's updates and end
  // with them.
  _shotParticles->StopEmitting();
}
