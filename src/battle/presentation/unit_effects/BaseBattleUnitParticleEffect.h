#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"

namespace engine {
class ParticleSystem;
}
class BaseGameMode;

// What a battle unit leaves in the world: an explosion, a cloud, flames. A new round of the bomb mode clears it.
class BaseBattleUnitParticleEffect : public engine::Component {
 public:
  using OnComplete = std::function<void(BaseBattleUnitParticleEffect&)>;

  void Init(const std::shared_ptr<BaseGameMode>& gameMode);
  // onComplete runs once: when the last particle is gone, or at a forced stop.
  virtual void Play(OnComplete onComplete);
  // The particles in the air live on.
  virtual void StopParticlesSmoothly();
  virtual void StopParticlesForcely();
  bool IsAnyParticleAlive() const;
  bool IsPlaying() const { return _playing != nullptr; }
  // Expires with what plays now: from then on the effect plays for others.
  std::weak_ptr<BaseBattleUnitParticleEffect> Playing() const { return _playing; }
  void FindAllParticlesSystems();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  // It doesn't complete while a sound of its own has to be heard to its end.
  virtual bool WaitsForSound() const { return false; }

  std::vector<engine::Ref<engine::ParticleSystem>> _systems;

 private:
  void OnNewRound(int seconds);
  void ClearParticles();
  void Complete();

  OnComplete _onCompleteCallback;
  std::shared_ptr<BaseBattleUnitParticleEffect> _playing;  // itself, while it plays
  std::weak_ptr<BaseGameMode> _gameMode;

  COMPONENT(BaseBattleUnitParticleEffect, engine::Component)
  FIELDS(_systems)
};
