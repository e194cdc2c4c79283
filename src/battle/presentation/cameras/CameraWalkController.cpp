/*
 * Computes the sway of the camera and the weapon holder from how the local player moves.
 * UpdateController first settles the movement state, which picks the curves, then the eye height,
 * then the holder's pose and last the main camera, which needs that eye height. Each result is
 * blended from its last value by a fixed share per frame. The camera's position curves also
 * trigger the footsteps through callbacks set in Init, which must run before the first update.
 */
#include "battle/presentation/cameras/CameraWalkController.h"

#include <algorithm>

#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/presentation/first_look/WeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "data/config/Configuration.h"
#include "engine/math/Scalars.h"
#include "foundation/SoundManager.h"

REGISTER(CameraWalkController)

using engine::Quat;
using engine::Vec3;

TransformVersion CameraWalkController::Bob::Next(float scale) {
  return {Position.ProcessCurve() * scale, Quat::FromAngles(Rotation.ProcessCurve() * scale)};
}
void CameraWalkController::Bob::Reset() {
  Position.Reset();
  Rotation.Reset();
}

void CameraWalkController::Init(SoldierController& soldierCtrl, const engine::Ref<engine::Camera>&,
                                const engine::Ref<engine::Camera>&, const engine::Ref<LookController>&) {
  // A pooled player comes here in each battle, with the holder wherever the last one left it.
  if (_state == WeaponAnimationType::None) {
    _origin = {_targetTransform->LocalPosition(), _targetTransform->LocalRotation()};
  }
  _soldierCtrl = soldierCtrl;
  _localPlayer = soldierCtrl.LocalPlayer();
  _cameraHeightPosition = Vec3::Up() * _normalHeight;
  _current = _origin;
  // The lag and its reference start afresh, or the way from the last battle's place would count as
  // one huge movement.
  _inertia = {};
  _lastReference = TransformVersion(_referenceTransform);
  // Walk and run curves begin on opposite feet, so the callbacks are swapped between them.
  _cameraWalk.Position.OnLoop.Set(this, &Self::PlayRightStep);
  _cameraWalk.Position.OnHalfLoop.Set(this, &Self::PlayLeftStep);
  _cameraRun.Position.OnLoop.Set(this, &Self::PlayLeftStep);
  _cameraRun.Position.OnHalfLoop.Set(this, &Self::PlayRightStep);
}

void CameraWalkController::Resurrect() {
  // Set at once instead of blended, so a player who died crouching doesn't rise into the new life.
  _cameraHeightPosition = Vec3::Up() * _normalHeight;
  _cameraTransform->SetLocalPosition(_cameraHeightPosition);
}

void CameraWalkController::UpdateController() {
  UpdateState();
  UpdateEyeHeight();
  UpdateWeaponHolder();
  UpdateMainCamera();
}

void CameraWalkController::SetAimInput(bool aim) {
  if (aim) {
    // Sideways and forward lag is dropped as aiming starts, and the next frame measures from here.
    // The rotation lag is left to fade by itself.
    _lastReference = TransformVersion(_referenceTransform);
    _inertia.position = {};
  }
}

void CameraWalkController::SetWeapon(const std::shared_ptr<BattleWeapon>& weapon) {
  if (!weapon || !weapon->WeaponView()) {
    return;
  }
  // One bob for each round of the weapon's own run.
  if (const float length = weapon->WeaponView().Cast<WeaponViewController>()->GetAnimationLenght("Move"); length != 0) {
    _cameraRun.Position.SetDuration(1 / length);
    _cameraRun.Rotation.SetDuration(1 / length);
  }
}

void CameraWalkController::Land(bool inAir) {
  const float height = Owner().Position().y;
  if (inAir) {
    // This is only the starting value: UpdateState raises it while the player is in the air, so
    // the landing measures from the highest point.
    _jumpLastMaxHeight = height;
    return;
  }
  // From a peak of 3 down to 2.2 the eye dips by 0.8; a drop of 4 is cut to 1.5, and landing above
  // the peak gives 0. UpdateEyeHeight then brings the eye back up.
  _cameraHeightPosition.y -= std::clamp(_jumpLastMaxHeight - height, 0.0f, JumpHeightLimit);
  PlayRightStep();
  // The second foot follows a moment later. The method is called by its name, which has to match
  // the METHODS list.
  CallLater("PlayLeftStep", 0.1f);
}

void CameraWalkController::PlayStep(bool leftLeg) {
  if (_soldierCtrl) {
    SoundManager::Instance().PlayEventFromConfig(
        _localPlayer->Audio(), SoundManager::GetWalkSoundTypeByTag(_soldierCtrl->ColliderTag(), leftLeg));
  }
}

void CameraWalkController::UpdateState() {
  using enum WeaponAnimationType;
  const PlayerMotionState& motion = _localPlayer->MotionState();
  // In the air the state is Idle even with movement keys held, so the camera curves stop and no
  // footsteps sound.
  SetState(!motion.Move || motion.InAirLocal ? Idle : _soldierCtrl->IsRunning() ? Run : Walk);
  if (motion.InAirLocal) {
    _jumpLastMaxHeight = std::max(_jumpLastMaxHeight, Owner().Position().y);
  }
}

void CameraWalkController::SetState(WeaponAnimationType state) {
  // The new state is stored and the old one compared in one go. An unchanged state has to leave
  // here, or the curves would restart in each frame.
  if (std::exchange(_state, state) == state) {
    return;
  }
  if (state == WeaponAnimationType::Idle) {
    _weaponIdle.Reset();
  } else if (state == WeaponAnimationType::Walk) {
    _cameraWalk.Reset();
    _weaponWalk.Reset();
    _weaponWalk.Position.SetDuration(Configuration::CameraWeaponWalkShakeSpeed());
  } else if (state == WeaponAnimationType::Run) {
    _cameraRun.Reset();
    // Running uses the weapon's walk curve without a reset, so going from walk to run changes its
    // pace but doesn't make the weapon jump.
    _weaponWalk.Position.SetDuration(Configuration::CameraWeaponRunShakeSpeed());
  }
}

void CameraWalkController::UpdateEyeHeight() {
  const PlayerMotionState& motion = _localPlayer->MotionState();
  const float wanted = !motion.Crouch ? _normalHeight : motion.Move ? _croachWalkHeight : _croachHeight;
  // Crouching still from 1.7 towards 1.3 with a share of 0.3 gives 1.58, then 1.496, and so on.
  // The same blend undoes the dip of a landing.
  _cameraHeightPosition = Lerp(_cameraHeightPosition, Vec3::Up() * wanted, _cameraHeightLerp);
}

void CameraWalkController::UpdateWeaponHolder() {
  // A walk shake of zero or less stops the holder altogether, its lag and running bob included;
  // the pose stays as it was.
  if (Configuration::CameraWeaponWalkShake() <= 0) {
    return;
  }
  const float multiplier = _localPlayer->ShotController()->GetCameraEffectMultipler();
  UpdateInertia(multiplier);
  // With the default of -250, a sideways lag of 0.02 rolls the weapon by -5 degrees. The
  // compensation then shifts the holder in proportion to that roll.
  const float roll = _shiftPositionRotationAmount * _inertia.position.x;
  const TransformVersion bob = NextWeaponBob(multiplier);
  _current.position =
      Lerp(_current.position,
           _origin.position + bob.position + _inertia.position + _shiftPositionRotationCompensationAmount * roll,
           _curveLerp);
  _current.rotation =
      Lerp(_current.rotation, _origin.rotation * bob.rotation * _inertia.rotation * Quat::FromAngles(0, 0, roll),
           _curveLerp);
}

void CameraWalkController::UpdateInertia(float multiplier) {
  const TransformVersion reference(_referenceTransform);
  // Last place minus present place points backwards, so moving right pushes the weapon left. It is
  // turned into the reference's own axes, as the holder's pose is local.
  const Vec3 lag = _referenceTransform->DirectionToLocal(_lastReference.position - reference.position);
  _inertia.position =
      ClampLength(Lerp(_inertia.position, lag * (multiplier * _positionAmount), _positionLerp), _cameraShiftLimit);

  // Making a rotation of the difference takes care of the wrap: from 359 to 1 degrees the
  // difference is 358, which is the same turn as -2. The limit then holds it to 5 degrees.
  const Quat turn = TurnTowards(Quat(), Quat::FromAngles(_lastReference.eulerRotation() - reference.eulerRotation()),
                                _cameraRotationLimit);
  _inertia.rotation = Lerp(_inertia.rotation, Lerp(Quat(), turn, multiplier * _rotationAmount), _rotationLerp);
  // Replaced last, since both lags above are measured against the frame before.
  _lastReference = reference;
}

TransformVersion CameraWalkController::NextWeaponBob(float multiplier) {
  if (_state == WeaponAnimationType::Run) {
    const float shake = Configuration::CameraWeaponRunShake();
    // Without a running shake the bob is neutral, yet the lag still moves the weapon.
    return shake > 0 ? _weaponWalk.Next(shake * multiplier) : TransformVersion();
  }
  return (_state == WeaponAnimationType::Walk ? _weaponWalk : _weaponIdle)
      .Next(Configuration::CameraWeaponWalkShake() * multiplier);
}

void CameraWalkController::UpdateMainCamera() {
  TransformVersion bob;
  if (Configuration::CameraWalkShake() > 0 && _state != WeaponAnimationType::Idle) {
    // Aiming leaves a quarter of the bob and crouching a half; both together leave an eighth.
    const float calm =
        (_localPlayer->ShotController()->Zoom() ? 0.25f : 1) * (_localPlayer->MotionState().Crouch ? 0.5f : 1);
    bob = (_state == WeaponAnimationType::Run ? _cameraRun : _cameraWalk).Next(Configuration::CameraWalkShake() * calm);
  }
  // When idle the bob is neutral, so the camera settles softly at the eye height.
  _cameraTransform->SetLocalPosition(
      Lerp(_cameraTransform->LocalPosition(), bob.position + _cameraHeightPosition, _curveLerp));
  _cameraWalkRotation = Lerp(_cameraWalkRotation, bob.rotation, _curveLerp);
}
