#pragma once

#include <limits>

#include "battle/presentation/shakes/MonoRecoilController.h"
#include "battle/presentation/shakes/WeaponsCameraShakeDataAsset.h"
#include "foundation/AnimationCurves.h"

// Recoil along a curve: the view kicks and comes back.
class CameraShakeController : public MonoRecoilController {
 public:
  engine::Vec3 ShakeRotation() const override { return _shakeRotation; }
  // Those of the last shot.
  const CameraShakeParameters& CurrentCameraShakeParameters() const { return _currentShotShakeParameters; }

  void Init(SoldierController& soldier, ShotController& shotCtrl) override;
  // Parameters without a type stand for those of the weapon's type.
  void Shake(CameraShakeParameters& sp, WeaponType wt) override;
  void Shake(const engine::Vec3& vector, bool additional = false);
  void UpdateController() override;
  void Resurrect() override;

 private:
  TargetAnimationCurve _shakeCurve;
  engine::Ref<ShotController> _shotCtrl;
  WeaponsData::DefaultShakes _defaults;
  CameraShakeParameters _currentShotShakeParameters;
  bool _curveShake = false;
  engine::Vec3 _shakeRotation;
  float _lastShakeTime = std::numeric_limits<float>::lowest();

  COMPONENT(CameraShakeController, MonoRecoilController)
  FIELDS(FIELD_AS(_shakeCurve, "ShakeCurve"))
};
