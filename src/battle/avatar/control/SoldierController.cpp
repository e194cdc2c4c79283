/*
 * Runs the local player's frame through two components of his object, one for looking and one for
 * moving, and keeps his motion state in step with them. Unless the controls are blocked, the
 * stance is read first; then come the look, the movement, the report of the sender and the late
 * step of the look. The motion state links these steps: stance and stun are written before the
 * movement reads it, and whether he moves or is in the air is written after.
 */
#include "battle/avatar/control/SoldierController.h"

#include <algorithm>

#include "battle/avatar/control/HudControls.h"
#include "battle/avatar/control/LookController.h"
#include "battle/avatar/control/MoveController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleNetworkManager.h"
#include "battle/core/movement/RemoteControlSender.h"
#include "battle/hud/input/InputManager.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/config/Configuration.h"
#include "engine/input/Input.h"

using engine::Vec3;

// Both controllers are handed this object by reference, so they are set up in the body, once the
// members are built. They must already be on the player; only the input manager is added when it
// is lacking.
SoldierController::SoldierController(const engine::Ref<FirstLookBattlePlayer>& localPlayer,
                                     ::SoldierControlSettings settings, const ShotAssistSetting& shotAssistSettings,
                                     BattleManager& battleMngr, BattleNetworkManager& battleNetMngr)
    : _localPlayer(localPlayer),
      _settings(std::move(settings)),
      _inputManager(localPlayer->Get<::InputManager>()),
      _lookController(localPlayer->Get<LookController>()),
      _moveController(localPlayer->Get<MoveController>()),
      _remoteControlSender(std::make_unique<RemoteControlSender>(battleNetMngr, this)) {
  if (!_inputManager) {
    _inputManager = localPlayer->Owner().Add<::InputManager>();
  }
  _lookController->Init(localPlayer, *this, battleMngr, shotAssistSettings);
  _moveController->Init(*this);
}

// Defined here because the header only declares RemoteControlSender, and the unique_ptr needs the
// whole type to delete it.
SoldierController::~SoldierController() = default;

void SoldierController::Release() {
  _lookController->Release();
  _moveController->Release();
}

void SoldierController::Spawn(const Vec3& position, const Vec3& rotation) {
  _inputManager->ClearTouches();
  _lookController->Spawn(rotation);
  _moveController->Spawn(position);
}

void SoldierController::Kill() {
  _lookController->Kill();
  _moveController->Kill();
}

// ---- one frame

void SoldierController::UpdateController() {
  const bool isControlBlocked = HudControls::IsControlBlocked();
  // While the controls are blocked the stance isn't read, so crouch and walk keep their last
  // values.
  if (isControlBlocked) {
    _inputManager->ClearTouches();
  } else {
    ReadStance();
  }
  if (Configuration::StunningTime() > 0) {
    _localPlayer->SetPlayerMotionState(MotionStateType::STUNNED, _localPlayer->IsStunned());
  }
  _lookController->UpdateFunction(isControlBlocked);
  UpdatePlayerMovement(isControlBlocked || HudControls::IsMovementBlocked());
  // Has to follow the movement, so that Position() already gives this frame's place.
  _remoteControlSender->SendTransform();
  _lookController->LateUpdateFunction();
}

void SoldierController::ReadStance() {
  _localPlayer->SetPlayerMotionState(MotionStateType::CROUCH, HudControls::IsCrouchPressed());
  if (_localPlayer->WeaponController()->CurrentWeapon()) {
    // Move is still that of the last frame, since MOVE is written after the movement, while Crouch
    // was set just above. Standing still therefore counts as WALK, and so does moving upright
    // without Shift as soon as Aim is set.
    const PlayerMotionState motion = _localPlayer->MotionState();
    const bool movesFreely = motion.Move && !motion.Crouch && !engine::Input::KeyHeld(engine::Key::LeftShift);
    _localPlayer->SetPlayerMotionState(MotionStateType::WALK, !movesFreely || motion.Aim);
  }
}

void SoldierController::UpdatePlayerMovement(bool isBlocked) {
  const std::shared_ptr<BattleWeapon>& weapon = _localPlayer->WeaponController()->CurrentWeapon();
  const float weaponSpeed = weapon ? weapon->SpeedValue() : 1;
  const PlayerMotionState motion = _localPlayer->MotionState();
  if (Configuration::MoveSimple()) {
    _moveController->UpdateFunctionSimple(isBlocked, motion, weaponSpeed);
  } else {
    _moveController->UpdateFunction(isBlocked, motion, weaponSpeed);
  }

  // IsRunning answers for after the update, the copy in motion for before it. Only the button is
  // let go here; the CROUCH state follows when ReadStance next asks for it.
  if (IsRunning() && motion.Crouch) {
    HudControls::ReleaseCrouch();
  }
  _localPlayer->SetPlayerMotionState(MotionStateType::AIR, _moveController->InAir());
  if (_localPlayer->SetInAirLocal(_moveController->InAirLocal())) {
    Land(_moveController->InAirLocal());
  }
  _localPlayer->SetPlayerMotionState(MotionStateType::MOVE, _moveController->IsMoving());
}

// ---- for others

void SoldierController::ShotForce(const Vec3& sourcePosition, WeaponType type, float force) {
  if (Configuration::ShakeCameraOnShotMe()) {
    _lookController->HitShake(sourcePosition, type, force);
  }
  if (Configuration::MoveShotForce()) {
    _moveController->ShotForce(sourcePosition, force);
  }
}

void SoldierController::SetAimInput(bool aim) {
  _localPlayer->SetPlayerMotionState(MotionStateType::AIM, aim);
  _lookController->SetAimInput(aim);
}
void SoldierController::SetWeapon(const std::shared_ptr<BattleWeapon>& weapon) {
  _lookController->SetWeapon(weapon);
}
void SoldierController::Shot(const engine::Ref<BaseWeaponViewController>& viewCtrl, WeaponType wt) {
  _lookController->Shot(viewCtrl, wt);
}
void SoldierController::LaunchGrenade(const engine::Ref<BaseGrenadeViewController>& viewCtrl) {
  _lookController->LaunchGrenade(viewCtrl);
}
void SoldierController::ExplosionShake(float power) {
  _lookController->ExplosionShake(power);
}
void SoldierController::Land(bool inAir) {
  _lookController->Land(inAir);
}
void SoldierController::SetMoveControllerEnabled(bool enabled) {
  _moveController->SetEnabled(enabled);
}
void SoldierController::SetWeaponCameraEnabled(bool enabled) {
  _lookController->WeaponCamera()->Owner().SetActive(enabled);
}

engine::Ref<engine::Texture> SoldierController::GetCapturedView(const engine::Vec2& screenViewSize) const {
  return _lookController ? _lookController->CaptureView(screenViewSize) : nullptr;
}
engine::Ref<engine::AudioSource> SoldierController::AudioSource() const {
  return _lookController->AudioSource();
}
engine::Ref<engine::Camera> SoldierController::MainCamera() const {
  return _lookController->MainCamera();
}
bool SoldierController::IsRunning() const {
  return _moveController->IsRunning();
}
bool SoldierController::IsZoomingIn() const {
  return _lookController->IsZoomingIn();
}
const std::string& SoldierController::ColliderTag() const {
  return _moveController->ColliderTag();
}

Vec3 SoldierController::Position() const {
  return _moveController->GetPosition();
}
// Moves the player's own object, whereas Position() asks the move controller, so the two needn't
// agree right after a call.
void SoldierController::SetPosition(const Vec3& position) {
  _localPlayer->Owner().SetPosition(position);
}

Vec3 SoldierController::Orientation() const {
  // The pitch goes from degrees to a fraction: -90 gives 0, level gives 0.5, 45 gives 0.75, and 90
  // would give 1 but is held at 0.96.
  return {std::clamp(_lookController->FPSRotation().x / 180 + 0.5f, 0.0f, 0.96f), _localPlayer->Owner().LocalAngles().y,
          0};
}
// Not the reverse of Orientation(): the yaw is expected in x here and returned in y there, so a
// result of that method can't be passed in as it is.
void SoldierController::SetOrientation(const Vec3& look) {
  _localPlayer->Owner().SetLocalAngles({0, look.x, 0});
  _moveController->SetOrientation(look);
}
