#pragma once

#include <limits>

#include "battle/presentation/shakes/WeaponsCameraShakeDataAsset.h"
#include "engine/ui/Tween.h"

class BattleWeapon;

// Base of the shakes that a rotation tween below the object plays.
// The game itself doesn't use it: CameraShakeController does the job.
class TweenShaker : public engine::Component {
 public:
  void Shake(const engine::Vec3& vector, const CameraShakeParameters& parameters);

 protected:
  void OnCreated() override;
  void OnFrame() override;
  // The tween's angles, in each frame of a shake.
  virtual void Apply(const engine::Vec3& angles) = 0;
  void StopTween();

 private:
  engine::Ref<engine::RotationTween> _tween;
  float _lastShakeTime = std::numeric_limits<float>::lowest();
  bool _shaking = false;

  COMPONENT(TweenShaker, engine::Component)
  FIELDS()
};

// Turns its own object. The game itself doesn't use it: CameraShakeController does the job.
class FPSCameraShaker : public TweenShaker {
 protected:
  void Apply(const engine::Vec3& angles) override { Owner().SetLocalAngles(angles); }

  COMPONENT(FPSCameraShaker, TweenShaker)
  FIELDS()
};

// Gives a rotation to lay over the look: by the tween, or by a push that dies away.
// The game itself doesn't use it: CameraShakeController does the job.
class CameraTweenShakeController : public TweenShaker {
 public:
  using TweenShaker::Shake;

  const engine::Vec3& ShakeRotation() const { return _shakeRotation; }
  void Init() { _defaults.Load(); }
  void Shake(const BattleWeapon& weapon);
  void Shake(const engine::Vec3& vector, bool additional = false);
  void Resurrect();

 protected:
  void OnFrame() override;
  void Apply(const engine::Vec3& angles) override { _shakeRotation = angles; }

 private:
  WeaponsData::DefaultShakes _defaults;
  engine::Vec3 _shakeRotation;
  bool _isPushed = false;

  COMPONENT(CameraTweenShakeController, TweenShaker)
  FIELDS()
};
