#pragma once

#include <memory>

#include "foundation/AnimationCurves.h"
#include "foundation/TransformVersion.h"

namespace engine {
class Camera;
}
class BattleWeapon;
class FirstLookBattlePlayer;
class LookController;
class SoldierController;

enum class WeaponAnimationType { None, Idle, Walk, Run };

// Makes the local player's view and weapon feel carried by a body: they bob with the steps, the weapon lags behind
// turns, the eye sinks with crouching and dips on landing. It also plays the footsteps. All blends are per frame.
class CameraWalkController : public engine::Component {
 public:
  static constexpr float JumpHeightLimit = 1.5f;

  void Init(SoldierController& soldierCtrl, const engine::Ref<engine::Camera>& weaponCamera,
            const engine::Ref<engine::Camera>& mainCamera, const engine::Ref<LookController>& lookController);
  // Each life begins at full height.
  void Resurrect();
  // After each frame. It places the main camera itself; the look controller applies the three results below.
  void UpdateController();
  void SetAimInput(bool aim);
  void SetWeapon(const std::shared_ptr<BattleWeapon>& weapon);
  // True at the take-off, false at the landing.
  void Land(bool inAir);

  WeaponAnimationType State() const { return _state; }
  void SetState(WeaponAnimationType state);
  // The local pose of the weapon holder.
  const engine::Vec3& CurrentPosition() const { return _current.position; }
  const engine::Quat& CurrentRotation() const { return _current.rotation; }
  const engine::Quat& CameraWalkRotation() const { return _cameraWalkRotation; }

 private:
  // A movement of place and angles that repeats.
  struct Bob {
    Vector3AnimationCurve Position;
    Vector3AnimationCurve Rotation;
    FIELDS(Position, Rotation)

    // Moves on by this frame.
    TransformVersion Next(float scale);
    void Reset();
  };

  void UpdateState();
  void UpdateEyeHeight();
  void UpdateInertia(float multiplier);
  TransformVersion NextWeaponBob(float multiplier);
  void UpdateWeaponHolder();
  void UpdateMainCamera();
  void PlayLeftStep() { PlayStep(true); }
  void PlayRightStep() { PlayStep(false); }
  void PlayStep(bool leftLeg);

  Bob _weaponIdle;
  Bob _weaponWalk;  // also for running
  Bob _cameraWalk;
  Bob _cameraRun;
  float _croachHeight = 1.3f;
  float _croachWalkHeight = 1.4f;
  float _normalHeight = 1.7f;
  float _cameraHeightLerp = 0.3f;
  float _curveLerp = 0.2f;
  float _positionLerp = 0.3f;
  float _rotationLerp = 0.3f;
  float _rotationAmount = 0.5f;
  float _positionAmount = 0.5f;
  float _shiftPositionRotationAmount = -250;  // degrees of roll for each metre of sideways lag
  engine::Vec3 _shiftPositionRotationCompensationAmount{0.027f, -0.002f, 0};
  float _cameraShiftLimit = 0.25f;
  float _cameraRotationLimit = 5;
  engine::Ref<engine::Object> _referenceTransform;  // turns and moves with the view
  engine::Ref<engine::Object> _targetTransform;     // the weapon holder
  engine::Ref<engine::Object> _cameraTransform;

  engine::Ref<SoldierController> _soldierCtrl;
  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  WeaponAnimationType _state = WeaponAnimationType::None;
  engine::Vec3 _cameraHeightPosition;
  engine::Quat _cameraWalkRotation;
  TransformVersion _origin;
  TransformVersion _current;
  TransformVersion _lastReference;
  TransformVersion _inertia;
  float _jumpLastMaxHeight = 0;

  COMPONENT(CameraWalkController, engine::Component)
  FIELDS(_weaponIdle, _weaponWalk, _cameraWalk, _cameraRun, _croachHeight, _croachWalkHeight, _normalHeight,
         _cameraHeightLerp, _curveLerp, _positionLerp, _rotationLerp, _rotationAmount, _positionAmount,
         _shiftPositionRotationAmount, _shiftPositionRotationCompensationAmount, _cameraShiftLimit,
         _cameraRotationLimit, _referenceTransform, _targetTransform, _cameraTransform)
  METHODS(PlayLeftStep)
};
