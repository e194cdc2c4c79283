/*
 * Runs the zoom of an aimed weapon: how far the fields of view narrow, how fast the view turns,
 * when the scope shows and where the weapon sits. SetAimInput and ClearZoom both go through
 * SetZoom, which restarts the clock and picks the targets for the weapon. UpdateController then
 * drives one factor, 0 for no zoom and 1 for full zoom, along a curve. The fields of view and the
 * weapon's placement are all blended by that factor, so they stay in step.
 */
#include "battle/presentation/cameras/CameraZoomController.h"

#include "battle/avatar/control/LookController.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/hud/HUDManager.h"
#include "battle/hud/markers/HUDCrossHairs.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/WeaponTypeHelper.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

REGISTER(CameraZoomController)

using engine::Quat;
using engine::Vec3;

namespace {

// Whole ways in a second.
constexpr float ZOOM_VIEW_SPEED = 7;
// Zooming in at 7 takes about 0.14 seconds, and zooming out at 5 takes 0.2.
constexpr float ZOOM_OUT_VIEW_SPEED = 5;

// How much slower the view turns.
constexpr float MACHINE_ZOOM_FACTOR = 0.35f;
constexpr float ROCKET_ZOOM_FACTOR = 0.4f;
constexpr float MUZZLE_ZOOM_FACTOR = 0.7f;

bool HasSights(WeaponType type) {
  return WeaponTypeHelper::IsGun(type) || type == WeaponType::ROCKET_LAUNCHER;
}
bool HasOptic(const BattleWeapon& weapon) {
  // A weapon without a view counts as having an optic.
  return !weapon.WeaponView() || weapon.WeaponView()->HasAttachedAim();
}

float OpticZoomFactor(WeaponType type) {
  // The sniper rifle is asked for first, so its configured factor holds whatever IsGun says of it.
  return type == WeaponType::SNIPER_RIFLE      ? Configuration::ZoomSniper()
         : type == WeaponType::ROCKET_LAUNCHER ? ROCKET_ZOOM_FACTOR
         : WeaponTypeHelper::IsGun(type)       ? MACHINE_ZOOM_FACTOR
                                               : 1;
}

ZoomType GetZoomType(const std::shared_ptr<BattleWeapon>& weapon) {
  const bool hasScope =
      weapon && weapon->Type() == WeaponType::SNIPER_RIFLE && weapon->WeaponParts().ContainsWeaponOptics();
  return hasScope ? ZoomType::SniperOptic : ZoomType::None;
}

}  // namespace

void CameraZoomController::Init(SoldierController& soldierCtrl, const engine::Ref<engine::Camera>& weaponCamera,
                                const engine::Ref<engine::Camera>&, const engine::Ref<LookController>& lookController) {
  _localPlayer = soldierCtrl.LocalPlayer();
  _weaponCamera = weaponCamera;
  _lookController = lookController;
}

bool CameraZoomController::IsZoomInProgress() const {
  // This goes by the clock alone, for the first seventh of a second after a change in either
  // direction. The flag of similar name instead decides whether UpdateController works at all.
  return _timeFactor * ZOOM_VIEW_SPEED < 1;
}
float CameraZoomController::WeaponCameraFOVValue() const {
  // The target is a divisor: 3 narrows the field to a third, while 0.75 widens it by a third.
  return engine::Lerp(WEAPON_CAMERA_FOV, WEAPON_CAMERA_FOV / _targetWeaponFieldOfView, _currentCurveFactor);
}
float CameraZoomController::MainCameraFOVValue() const {
  return engine::Lerp(OptionsManager::Fov(), OptionsManager::Fov() / _targetFieldOfView, _currentCurveFactor);
}

// ---- a change of the zoom

void CameraZoomController::SetAimInput(bool aim) {
  // Repeated input must stop here, or each call would set the clock back to 0 and the zoom would
  // never finish.
  if (aim == _isZoomOn) {
    return;
  }
  const WeaponPtr weapon = _localPlayer->WeaponController()->CurrentWeapon();
  if (aim) {
    // Renewed only when aiming begins, so on release MoveWeapon still lowers the weapon that was
    // raised, even if the current one has changed.
    _currentZoomWeapon = weapon;
  }
  SetZoom(aim && !_localPlayer->IsDead(), weapon);
}

void CameraZoomController::ClearZoom() {
  SetZoom(false, nullptr);
}

void CameraZoomController::SetZoom(bool zoom, const WeaponPtr& weapon) {
  const bool wasZoomOn = std::exchange(_isZoomOn, zoom && weapon);
  // A zoom out is played only if there was a zoom and there is still a weapon. ClearZoom passes
  // none, so it ends the zoom at once in the last branch.
  _isZoomInProgress = weapon && (_isZoomOn || wasZoomOn);
  _timeFactor = 0;
  // The new movement starts from the present factor, so letting go halfway doesn't make the view
  // jump.
  _factorAtChange = _currentCurveFactor;
  // Each change begins without the scope; UpdateController shows it when the way in is complete.
  SetZoomOverlay(_isZoomOn, false);
  SetZoomFactor(weapon, _isZoomOn);
  if (_isZoomOn) {
    SetFieldOfView(*weapon);
    SetSightCorrection(*weapon);
  } else if (!_isZoomInProgress) {
    _currentCurveFactor = 0;
    // Runs before the weapon is forgotten, because it finds the view through it. With the factor
    // at 0 it takes the sight correction off.
    MoveWeapon();
    _currentZoomWeapon = nullptr;
  }
}

void CameraZoomController::SetZoomOverlay(bool zoom, bool showScope) {
  // The scope picture stands in for the weapon, so the weapon's camera is off while it shows.
  _weaponCamera->Owner().SetActive(!showScope);
  const auto ui = GameUI::Battle::BattleUIManager::Instance();
  // The interface or its HUD may not exist; the camera is switched all the same.
  if (const auto crosshairs = ui && ui->HUD() ? ui->HUD()->Crosshairs() : nullptr) {
    crosshairs->SetZoomOverlayState(showScope, showScope ? WeaponType::SNIPER_RIFLE : WeaponType::NONE);
    crosshairs->SetContainerState(!zoom);
  }
}

void CameraZoomController::SetZoomFactor(const WeaponPtr& weapon, bool zoom) {
  // The weapon is null only when zoom is false, and that is tested first, so it is never read
  // through null here.
  const bool isAimed = zoom && weapon->WeaponView();
  if (isAimed && !HasOptic(*weapon)) {
    _zoomFactor = HasSights(weapon->Type()) ? MUZZLE_ZOOM_FACTOR : _zoomFactor;
    return;
  }
  _zoomFactor = isAimed ? OpticZoomFactor(weapon->Type()) : 1;
  _lookController->SetZoomFactor(_zoomFactor);
}

void CameraZoomController::SetFieldOfView(const BattleWeapon& weapon) {
  _targetFieldOfView = weapon.GetOpticsValue();
  // The value is a divisor in MainCameraFOVValue, so zero can't be kept; 1 leaves the field as it
  // is.
  if (_targetFieldOfView == 0) {
    engine::Log::Error("Weapon Optics is ZERO! Check DB Settings!");
    _targetFieldOfView = 1;
  }
}

// Other types keep what the last weapon had.
void CameraZoomController::SetSightCorrection(const BattleWeapon& weapon) {
  // For a gun with an optic, a weapon field of 60 would become 20, with the sight 0.4 ahead of the
  // eye. Open sights would widen it to 80 and sit closer.
  if (HasOptic(weapon) && WeaponTypeHelper::IsGun(weapon.Type())) {
    _targetWeaponFieldOfView = 3;
    _sightDistance = 0.4f;
  } else if (!HasOptic(weapon) && HasSights(weapon.Type())) {
    _targetWeaponFieldOfView = 0.75f;
    _sightDistance = weapon.Type() == WeaponType::HAND_GUN ? 0.3f : 0.15f;
  }
}

// ---- each frame

void CameraZoomController::UpdateController() {
  if (!_isZoomInProgress) {
    return;
  }
  // Compared with the state after the step, this catches the one frame in which the way in ends,
  // so the overlay isn't set again in later frames.
  const bool wasZoomingIn = IsZoomingIn();
  _timeFactor += engine::Time::Frame();
  // If the change came at 0.4 and the curve gives 0.5, zooming in yields 0.7 and zooming out 0.2.
  // Clamping the time holds the end value once the way is done.
  _currentCurveFactor =
      _isZoomOn ? engine::Lerp(_factorAtChange, 1, _zoomCurve.Evaluate(engine::Clamp01(_timeFactor * ZOOM_VIEW_SPEED)))
                : _factorAtChange * _zoomOutCurve.Evaluate(engine::Clamp01(_timeFactor * ZOOM_OUT_VIEW_SPEED));
  if (wasZoomingIn && !IsZoomingIn()) {
    SetZoomOverlay(true, GetZoomType(_currentZoomWeapon) == ZoomType::SniperOptic);
  }
  MoveWeapon();
}

// Puts the sight on the line of the eye. It may move with the weapon's animation, so this is done anew in each frame.
void CameraZoomController::MoveWeapon() {
  const engine::Ref<BaseWeaponViewController> view = _currentZoomWeapon ? _currentZoomWeapon->WeaponView() : nullptr;
  const engine::Ref<engine::Object> sight = view ? view->AimTarget() : nullptr;
  // Without a view or a sight both corrections stay neutral, and the blends below lead to no shift
  // and no turn.
  Vec3 position;
  Quat rotation;
  if (sight) {
    // The difference of the two places is the sight's offset within the weapon, whatever shift the
    // weapon already has.
    const Vec3 inHolder = _weaponContainer->DirectionToLocal(sight->Position() - view->Owner().Position());
    // Taking the offset away puts the sight on the axis. A sight at (0, 0.1, 0.2) with a distance
    // of 0.4 and no camera correction gives (0, -0.1, 0.2).
    position = Vec3::Forward() * _sightDistance - inHolder - _mainCameraCorrectionVector;
    rotation = Quat::FromAngles(view->RotationCorrection());
  }
  // After the first second it follows softly, so that the kick of a shot shows.
  const bool hasSettled = _isZoomOn && _timeFactor > 1;
  // Until then, and on the way out, the shift is taken straight from the factor and so keeps to
  // the curve. Afterwards it closes a fixed share of the gap in each frame.
  _weaponCorrectionPosition = hasSettled ? Lerp(_weaponCorrectionPosition, position, _additionalCorrectionLerp)
                                         : Lerp(Vec3(), position, _currentCurveFactor);
  if (view) {
    // Only the view's own correction grows with the zoom; the manual one applies in full at each
    // factor.
    view->Owner().SetLocalRotation(Lerp(Quat(), rotation, _currentCurveFactor) *
                                   Quat::FromAngles(_manualTargetOpticCorrectionRotation));
  }
}
