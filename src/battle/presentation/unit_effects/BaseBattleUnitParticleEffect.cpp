/*
 * Plays a group of particle systems as one effect and reports its end through a single callback.
 * OnFrame watches for the last particle, while a forced stop, a new round of the bomb mode or the
 * unloading of a scene ends it at once. Both ways meet in Complete.
 */
#include "battle/presentation/unit_effects/BaseBattleUnitParticleEffect.h"

#include <algorithm>

#include "battle/core/bomb/BombGameMode.h"
#include "engine/render/Particles.h"
#include "engine/scenes/Scenes.h"

REGISTER(BaseBattleUnitParticleEffect)

using GameLogic::GameMods::Bomb::BombGameMode;

void BaseBattleUnitParticleEffect::FindAllParticlesSystems() {
  _systems = GetAllInDescendants<engine::ParticleSystem>(true);
}

void BaseBattleUnitParticleEffect::OnCreated() {
  // A list that was filled beforehand is kept; the search runs only for an empty one.
  if (_systems.empty()) {
    FindAllParticlesSystems();
  }
  ClearParticles();
  // Its object survives the scene, but a cloud must not follow the player into the menu.
  engine::Scenes::OnUnloaded().Add(this, "stop", [this](const auto&) { StopParticlesForcely(); });
}

void BaseBattleUnitParticleEffect::Init(const std::shared_ptr<BaseGameMode>& gameMode) {
  // Unsubscribes from the old mode while _gameMode still points to it. If the component is
  // inactive now, OnEnabled subscribes later.
  OnDisabled();
  _gameMode = gameMode;
  if (ActiveAndEnabled()) {
    OnEnabled();
  }
}
void BaseBattleUnitParticleEffect::OnEnabled() {
  // Null for any other mode, and for one that is already gone, so nothing is subscribed then.
  if (const auto mode = std::dynamic_pointer_cast<BombGameMode>(_gameMode.lock())) {
    mode->OnBombPlacementStateActivated.Add(this, &Self::OnNewRound);
    mode->OnKillEverybodyWeaponSetupStateActivated.Add(this, &Self::OnNewRound);
  }
}
void BaseBattleUnitParticleEffect::OnDisabled() {
  if (const auto mode = std::dynamic_pointer_cast<BombGameMode>(_gameMode.lock())) {
    mode->OnBombPlacementStateActivated.Remove(this, &Self::OnNewRound);
    mode->OnKillEverybodyWeaponSetupStateActivated.Remove(this, &Self::OnNewRound);
  }
}
void BaseBattleUnitParticleEffect::OnNewRound(int) {
  StopParticlesForcely();
}

void BaseBattleUnitParticleEffect::Play(OnComplete onComplete) {
  _onCompleteCallback = std::move(onComplete);
  // The deleter does nothing, as this pointer doesn't own the component. It serves as a token:
  // each Play makes a new one, and weak pointers to the former expire.
  _playing.reset(this, [](auto*) {});
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    system->Play();
  }
}

bool BaseBattleUnitParticleEffect::IsAnyParticleAlive() const {
  return std::ranges::any_of(_systems, [](const auto& system) { return system->IsAlive(); });
}
void BaseBattleUnitParticleEffect::OnFrame() {
  // With no systems at all, the effect completes on the next frame unless a sound holds it.
  if (IsPlaying() && !WaitsForSound() && !IsAnyParticleAlive()) {
    Complete();
  }
}

void BaseBattleUnitParticleEffect::StopParticlesSmoothly() {
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    system->StopEmitting();
  }
}
void BaseBattleUnitParticleEffect::StopParticlesForcely() {
  ClearParticles();
  Complete();
}
void BaseBattleUnitParticleEffect::ClearParticles() {
  for (const engine::Ref<engine::ParticleSystem>& system : _systems) {
    system->StopAndClear();
  }
}

void BaseBattleUnitParticleEffect::Complete() {
  // State and callback are cleared before the call, so the callback may start Play again without
  // its new values being wiped.
  _playing = nullptr;
  if (const OnComplete onComplete = std::exchange(_onCompleteCallback, nullptr)) {
    onComplete(*this);
  }
}
