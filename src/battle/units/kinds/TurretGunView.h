#pragma once

#include <vector>

#include "battle/presentation/animator_events/AnimationEventData.h"
#include "engine/core/Component.h"

namespace engine {
class AudioSource;
class Tween;
}  // namespace engine

// The gun of a turret or a helicopter: its barrels spin while shots follow each other.
class TurretGunView : public engine::Component {
 public:
  // The muzzle.
  engine::Vec3 ShotOriginPos() const { return _shotTarget->Position(); }
  bool IsSpin() const { return _isSpin; }

  // Flash, sound and spin of one shot.
  void SingleShotEffect();
  // Off: the barrels run down.
  void ShotEffect(bool spin);
  // Once in each physics step.
  void CustomUpdate();

 protected:
  void OnDisabled() override;

 private:
  // False when the shot can't be heard.
  bool Play(const AnimationEffectData& effect);
  engine::Routine SmoothStop();

  engine::Ref<engine::Object> _shotTarget;
  engine::Ref<engine::AudioSource> _audioSource;
  engine::Ref<engine::Tween> _gunTween;  // one turn of the barrels
  float _shotSpeed = 4;                  // turns in a second
  float _stoppageSpeed = 1.5f;           // by how many seconds a turn gets longer in each second
  float _turretShotSpinTimeout = 0.3f;
  std::vector<AnimationEffectData> _shotEffects;

  engine::RoutineHandle _smoothStopRoutine;
  float _currentSpinTime = 0;
  bool _isSpin = false;

  COMPONENT(TurretGunView, engine::Component)
  FIELDS(_shotTarget, _audioSource, _gunTween, _shotSpeed, _stoppageSpeed, _turretShotSpinTimeout, _shotEffects)
};
