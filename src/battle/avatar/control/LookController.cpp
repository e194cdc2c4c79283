/*
 * Turns finger drags, mouse movement and aim assist into one yaw and pitch, and composes the
 * cameras' final pose from it. UpdateFunction adds the frame's turn to _look, hands it to the
 * soldier controller and keeps the pitch for the camera; LateUpdateFunction then lays zoom,
 * walking, recoil and shakes over that pitch. Init binds the component to a battle and leaves it
 * disabled, Spawn and Kill switch it on and off for each life, and Release drops the battle.
 */
#include "battle/avatar/control/LookController.h"

#include <algorithm>
#include <numeric>

#include "battle/avatar/control/HudControls.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleManager.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/hud/input/InputManager.h"
#include "battle/presentation/cameras/CameraWalkController.h"
#include "battle/presentation/cameras/CameraZoomController.h"
#include "battle/presentation/cameras/SoldierCameraExtension.h"
#include "battle/presentation/item_views/BaseGrenadeViewController.h"
#include "battle/presentation/shakes/CameraExternalShakeController.h"
#include "battle/presentation/shakes/MonoRecoilController.h"
#include "battle/presentation/shakes/WeaponShakeController.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/units/BattleUnitsManager.h"
#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "battle/units/grenades/IBaseGrenadesController.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/aim/ShotAssistSetting.h"
#include "battle/weapons/aim/ShotAssistant.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "foundation/Utils.h"

REGISTER(LookController)

using engine::Quat;
using engine::Vec2;
using engine::Vec3;

namespace {

// Degrees for a pixel of a finger and for a unit of the mouse's axes, each times the player's sensitivity.
constexpr float FINGER_TURN = 0.006f;
constexpr float MOUSE_TURN = 0.06f;

// Help that goes the player's way doesn't add to his own turn; help against it does.
float Mix(float own, float help) {
  // Own 2 with help 3 gives 3, own 2 with help -1 gives 1, and own -2 with help -3 gives -3. A
  // hand at rest gets the whole help.
  if (engine::Sign(own) != engine::Sign(help)) {
    return own + help;
  }
  return own < 0 ? std::min(own, help) : std::max(own, help);
}

Vec2 MouseTurn() {
  // With a free cursor the mouse is pointing at something, so its way must not turn the view. The
  // vertical axis is negated because the pitch grows downwards.
  if (!engine::App::CursorLocked()) {
    return {};
  }
  return Vec2(engine::Input::Axis("Mouse X"), -engine::Input::Axis("Mouse Y")) * MOUSE_TURN;
}

}  // namespace

// ---- a battle, and a life in it

void LookController::Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer, SoldierController& soldierCtrl,
                          BattleManager& battleMngr, const ShotAssistSetting& assist) {
  _localPlayer = localPlayer;
  _soldierCtrl = &soldierCtrl;
  _battleMngr = &battleMngr;
  _mainCamera->SetFieldOfView(BaseSoldierController::NORMAL_ZOOM_MODE);
  // The resting place that a hit's shove starts from and returns to. Spawn reads it again.
  _mainCameraOrigin = _mainCamera->Owner().LocalPosition();
  _weaponCamera->Owner().SetActive(true);
  _cameraExtension = Get<::SoldierCameraExtension>();
  if (!_cameraExtension) {
    _cameraExtension = Owner().Add<::SoldierCameraExtension>();
  }
  ResetRotation(Owner().Angles().y, Owner().Angles().x);

  // The test reads _battleMngr each time it is called, not once here, so the configuration must
  // not be used after Release has cleared that pointer.
  const auto isEnemy = [this](const ShotAssistant::Target& unit) {
    return unit && _battleMngr->GameMode()->IsEnemyForLocalPlayer(unit);
  };
  _autoAimConfiguration =
      std::make_shared<ShotAssistant::Configuration>(assist.MinAngle, assist.MaxAngle, assist.LowAngle, assist.MinPower,
                                                     assist.MaxPower, assist.ZoomPower, assist.MinDistance, isEnemy);
  _autoaimEnabled = true;
  // This dereferences _soldierCtrl and _localPlayer, so both have to be set before it.
  InitCameraEffects();
  SetEnabled(false);
  // They end with the player's impact controller, which he has for one battle.
  localPlayer->OnEffectStart().Add(this, &LookController::OnImpactStart);
  localPlayer->OnEffectEnd().Add(this, &LookController::OnImpactEnd);
}

void LookController::InitCameraEffects() {
  _camZoomCtrl->Init(*_soldierCtrl, _weaponCamera, _mainCamera, this);
  _camShakeCtrl->Init(*_soldierCtrl, *_localPlayer->ShotController());
  _camWalkCtrl->Init(*_soldierCtrl, _weaponCamera, _mainCamera, this);
}

void LookController::Release() {
  SetEnabled(false);
  // Dropped before the battle's pointer, which its enemy test dereferences.
  _autoAimConfiguration = nullptr;
  _soldierCtrl = nullptr;
  _battleMngr = nullptr;
}

void LookController::Spawn(const Vec3& rotation) {
  ResetRotation(rotation.y, rotation.x);
  // Otherwise the last drags of the previous life would still count in the average and turn the
  // fresh view.
  _axisPositions.clear();
  SetEnabled(true);
  Owner().SetActive(true);
  _mainCamera->Owner().SetActive(true);
  _camShakeCtrl->Resurrect();
  _camExternalShakeCtrl->Resurrect();
  _camZoomCtrl->Resurrect();
  _camWalkCtrl->Resurrect();
  _mainCameraOrigin = _mainCamera->Owner().LocalPosition();
}

void LookController::Kill() {
  SetEnabled(false);
  _mainCamera->Owner().SetActive(false);
  _camZoomCtrl->Kill();
}

// The angles come as yaw, then pitch, while an object's vector holds the pitch in x and the yaw in
// y; callers swap them. A pitch of 350 becomes -10 here. Left at 350, it would be clamped to 90 in
// the next update, and he would stare at his feet.
void LookController::ResetRotation(float horizontal, float vertical) {
  // An object tells a look upwards as an angle near 360.
  _look = {horizontal, engine::AngleDifference(0, vertical)};
  _fpsRotation = {_look.y, 0, 0};
}

// ---- turning

void LookController::UpdateFunction(bool isControllBlocked) {
  // A blocked frame leaves the look and the averaged drags as they were.
  if (isControllBlocked) {
    return;
  }
  Vec2 help;
  GetAxisCorrection(help);
  // The horizontal sensitivity serves both axes. The zoom factor scales the player's own turn but
  // not the assist's.
  const float sensitivity = OptionsManager::MouseSensityX() * _zoomFactor;
  const Vec2 drag = ReadTouchDrag();
  // A finger going up has a positive y, so the minus makes it look up, and the half makes pitch
  // slower than yaw. At a sensitivity of 10, a drag of 100 pixels right and 40 up is 6 degrees of
  // yaw and -1.2 of pitch before averaging. The mouse is added afterwards and so isn't averaged.
  const Vec2 turn = Smoothed(Vec2(drag.x, drag.y * -0.5f) * (sensitivity * FINGER_TURN)) + MouseTurn() * sensitivity;
  _look += OptionsManager::EnableAutoaim() ? Vec2(Mix(turn.x, help.x), Mix(turn.y, help.y)) : turn;
  // Yaw may go round for ever and is wrapped; pitch stops at its limits.
  _look = {engine::WrapAngle(_look.x), std::clamp(_look.y, _yMinLimit, _yMaxLimit)};

  // While rotation is blocked, _look still takes the turns, but nobody is told. The first frame
  // without the block hands over the whole sum.
  if (!_cameraExtension->BlockRotation()) {
    _soldierCtrl->SetOrientation(_look);
    _fpsRotation = {_look.y, 0, 0};
  }
}

// Pixels since the last frame. Of the fingers that may turn the view, the first that moves keeps it until it is lifted.
Vec2 LookController::ReadTouchDrag() {
  InputManager& input = *_soldierCtrl->InputManager();
  // It was lifted, or a block has ended it. The next finger may bear its number.
  if (_touchID && !input.Touches().contains(*_touchID)) {
    _touchID.reset();
  }
  Vec2 way;
  for (const engine::Touch& touch : engine::Input::Touches()) {
    const auto finger = input.Touches().find(touch.FingerId);
    // With no finger kept, value_or compares the touch with its own number, so any of them passes.
    // With one kept, the others fail even while it rests, and the drag is then zero.
    if (finger != input.Touches().end() && HudControls::IsForLook(finger->second) && touch.Movement != Vec2() &&
        touch.FingerId == _touchID.value_or(touch.FingerId)) {
      _touchID = touch.FingerId;
      way = touch.Movement;
      break;
    }
  }
  input.UpdateTouches();  // after the last bit of a finger's way, which comes as it is lifted
  return way;
}

// Frames without a drag are stored too, so the turn runs out gently. With an amount of 4 and a
// queue full of zeros, one turn of 8 comes out as 2 in each of four frames, and nothing is lost.
Vec2 LookController::Smoothed(const Vec2& turn) {
  _axisPositions.push_back(turn);
  // At least one entry stays even if the amount is set to 0 or less, which keeps the division
  // below from having an empty queue.
  while (std::ssize(_axisPositions) > std::max(_axisSmoothAmount, 1)) {
    _axisPositions.pop_front();
  }
  return std::accumulate(_axisPositions.begin(), _axisPositions.end(), Vec2()) /
         static_cast<float>(_axisPositions.size());
}

void LookController::GetAxisCorrection(Vec2& axisAdd) {
  const std::shared_ptr<BattleWeapon>& weapon = _localPlayer->WeaponController()->CurrentWeapon();
  // Leaving early keeps the caller's zero, which means no help.
  if (!_autoaimEnabled || !weapon || !IsAimingNeeded()) {
    return;
  }
  // The zoom counts for the assist with sniper rifles alone; other weapons are treated as unzoomed
  // even when they aren't.
  _autoAimConfiguration->SetZoom(weapon->Type() == WeaponType::SNIPER_RIFLE && _localPlayer->ShotController()->Zoom());
  const ShotAssistant::Targets& targets =
      ShotAssistant::GetTargets(*_battleMngr, _battleMngr->BattleUnitsManager().get(), *_battleMngr->GameMode());
  ShotAssistant::FindAutoCorrectionPartViewportProject(axisAdd, _autoAimConfiguration.get(), targets, *_mainCamera,
                                                       weapon->Type(), *_battleMngr->PlayerVisibilityManager());
}

// The assist pauses while a grenade is in action or the last killstreak is launching or
// activating. Having launched no killstreak yet doesn't stop it.
bool LookController::IsAimingNeeded() const {
  using Battle::Killstreaks::KillstreakState;
  if (const auto& grenades = _localPlayer->GrenadesCtrl(); grenades && grenades->IsAnyGrenadeInAction()) {
    return false;
  }
  const auto& killstreak = _localPlayer->BattleKillstreakCtrl()->LastLaunchedKillstreak();
  return !killstreak || (killstreak->CurrentState() != KillstreakState::Launching &&
                         killstreak->CurrentState() != KillstreakState::Activating);
}

void LookController::OnImpactStart(Battle::BaseCombatUnit&, ImpactType type, std::uint8_t) {
  // Blindness takes the assist away until OnImpactEnd reports its end; other impacts leave it
  // alone.
  if (type == ImpactType::Blindness) {
    _autoaimEnabled = false;
  }
}

void LookController::OnImpactEnd(Battle::BaseCombatUnit&, ImpactType type) {
  if (type == ImpactType::Blindness) {
    _autoaimEnabled = true;
  }
}

// ---- what is laid over the look

void LookController::LateUpdateFunction() {
  // The effects are advanced first, so that everything below reads this frame's values.
  _camZoomCtrl->UpdateController();
  _camWalkCtrl->UpdateController();
  _camShakeCtrl->UpdateController();
  _camExternalShakeCtrl->UpdateController();
  _weaponShakeCtrl->UpdateController();

  // The pose is built anew from the pitch each frame, so shakes can't pile up in the look. The
  // order matters: the pitch comes first, and the shakes and the walk turn within it. The yaw
  // isn't here, as it went to the soldier controller.
  _mainCamera->Owner().SetLocalRotation(
      Quat::FromAngles(_fpsRotation) * Quat::FromAngles(_camShakeCtrl->ShakeRotation()) *
      Quat::FromAngles(_camExternalShakeCtrl->ShakeRotation()) * _camWalkCtrl->CameraWalkRotation());
  _weaponCamera->SetFieldOfView(_camZoomCtrl->WeaponCameraFOVValue());
  _mainCamera->SetFieldOfView(_camZoomCtrl->MainCameraFOVValue());
  // The three offsets are summed and replace the container's place, so whatever else moves it is
  // overwritten here.
  _weaponContainer->SetLocalPosition(_weaponShakeCtrl->ShakePosition() + _camWalkCtrl->CurrentPosition() +
                                     _camZoomCtrl->WeaponCorrectionPosition());
  _weaponContainer->SetLocalRotation(_camWalkCtrl->CurrentRotation());
}

void LookController::SetAimInput(bool aim) {
  _camZoomCtrl->SetAimInput(aim);
  _camWalkCtrl->SetAimInput(aim);
}
void LookController::SetWeapon(const std::shared_ptr<BattleWeapon>& weapon) {
  _camWalkCtrl->SetWeapon(weapon);
}
void LookController::Land(bool inAir) {
  _camWalkCtrl->Land(inAir);
}
void LookController::ExplosionShake(float power) {
  _camExternalShakeCtrl->ExplosionShake(power);
}
void LookController::LaunchGrenade(const engine::Ref<BaseGrenadeViewController>& viewCtrl) {
  viewCtrl->LaunchGrenade();
}
bool LookController::IsZoomingIn() const {
  return _camZoomCtrl->IsZoomingIn();
}

void LookController::Shot(const engine::Ref<BaseWeaponViewController>& viewCtrl, WeaponType wt) {
  if (!viewCtrl) {
    engine::Log::Error("[LookController.Shot] viewCtrl is null!");
    return;
  }
  _camShakeCtrl->Shake(viewCtrl->ShakeParameters(), wt);
  // With the flag at its default of false, each zoomed weapon shakes; with it set, those with an
  // attached aim do.
  if (_localPlayer->ShotController()->Zoom() && (viewCtrl->HasAttachedAim() || !_curveShakeTestOff)) {
    _weaponShakeCtrl->Shake();
  }
  viewCtrl->Shot();
}

void LookController::HitShake(const Vec3&, WeaponType type, float force) {
  if (_shotShakeParameter.IsUseForWeaponType(type)) {
    // A new hit ends the shove under way, since two routines would fight over the camera's
    // position.
    StopRoutine(_hitRoutine);
    _hitRoutine = StartRoutine(Shove(_shotShakeParameter.Direction() * force * 0.01f));
  }
}

// Out and back, once.
engine::Routine LookController::Shove(Vec3 offset) {
  // Progress runs from 0 to 2 and PingPong folds it into 0 to 1 to 0. At a speed of 45 that takes
  // about 0.044 seconds; at 60 frames a second the steps are 0, 0.75 and 1.5, which push by 0,
  // 0.75 and 0.5 of the offset.
  for (float progress = 0; progress < 2; progress += engine::Time::Frame() * _hitForceSpeed) {
    _mainCamera->Owner().SetLocalPosition(_mainCameraOrigin + offset * engine::PingPong(progress, 1));
    co_await engine::EndOfFrame();
  }
  // The loop seldom stops exactly at 2, so the camera is put back by hand.
  _mainCamera->Owner().SetLocalPosition(_mainCameraOrigin);
}

// ---- the two cameras

engine::Ref<engine::Texture> LookController::CaptureView(const Vec2& screenViewSize) const {
  // Whole-number division: 1920 by 1080 gives 640 by 360, and a side of 100 gives 33.
  return Vexil::Utils::ScreenshotByCamera(engine::ToInt(screenViewSize.x) / 3, engine::ToInt(screenViewSize.y) / 3,
                                          _mainCamera);
}

Vec3 LookController::ConvertFromMainCameraToWeapon(const Vec3& position) const {
  // The way leads through the viewport because the two cameras get separate fields of view, so one
  // world point can appear at different places in them.
  return _weaponCamera->ViewportToWorld(_mainCamera->WorldToViewport(position));
}

Vec3 LookController::ConvertFromWeaponCameraToMain(const Vec3& position) const {
  // From camera space to the world and back into the other camera's space. No projection is
  // involved, so the fields of view don't matter here.
  return _mainCamera->WorldToCamera().Point(_weaponCamera->CameraToWorld().Point(position));
}
