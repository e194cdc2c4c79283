#pragma once

#include <memory>

#include "engine/core/Object.h"
#include "engine/math/Curve.h"

namespace engine {
class Camera;
}
class BattleWeapon;
class FirstLookBattlePlayer;
class LookController;
class SoldierController;

enum class ZoomType { None, Muzzle, Optic, SniperOptic, SniperOpticNoShot };

// Aiming: narrows both fields of view, brings the weapon's sight before the eye, slows the look, and puts the scope in
// place of a sniper rifle.
class CameraZoomController : public engine::Component {
  using WeaponPtr = std::shared_ptr<BattleWeapon>;

 public:
  static constexpr float WEAPON_CAMERA_FOV = 23.141f;

  void Init(SoldierController& soldierCtrl, const engine::Ref<engine::Camera>& weaponCamera,
            const engine::Ref<engine::Camera>& mainCamera, const engine::Ref<LookController>& lookController);
  // After each frame. The look controller applies the three results below.
  void UpdateController();
  void SetAimInput(bool aim);
  // Both end the zoom at once.
  void Kill() { ClearZoom(); }
  void Resurrect() { ClearZoom(); }

  bool IsZoomingIn() const { return _isZoomOn && IsZoomInProgress(); }
  bool IsZoomInProgress() const;
  float ZoomFactor() const { return _zoomFactor; }

  float WeaponCameraFOVValue() const;
  float MainCameraFOVValue() const;
  const engine::Vec3& WeaponCorrectionPosition() const { return _weaponCorrectionPosition; }

 private:
  void ClearZoom();
  void SetZoom(bool zoom, const WeaponPtr& weapon);
  void SetZoomOverlay(bool zoom, bool showScope);
  void SetZoomFactor(const WeaponPtr& weapon, bool zoom);
  void SetFieldOfView(const BattleWeapon& weapon);
  void SetSightCorrection(const BattleWeapon& weapon);
  void MoveWeapon();

  engine::Ref<engine::Object> _weaponContainer;
  engine::Curve _zoomCurve;     // from 0 to 1
  engine::Curve _zoomOutCurve;  // from 1 to 0
  engine::Vec3 _manualTargetOpticCorrectionRotation;
  engine::Vec3 _mainCameraCorrectionVector{0, -1.75863f, 0.2125f};  // the weapon holder, as seen from the eye
  float _additionalCorrectionLerp = 0.2f;

  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  engine::Ref<engine::Camera> _weaponCamera;
  engine::Ref<LookController> _lookController;
  WeaponPtr _currentZoomWeapon;
  bool _isZoomOn = false;
  bool _isZoomInProgress = false;  // until the zoom is cleared
  float _timeFactor = 0;           // seconds since the last change
  float _currentCurveFactor = 0;   // 1 = fully zoomed
  float _factorAtChange = 0;       // a zoom that is turned back halfway goes on from there
  float _zoomFactor = 1;
  // What the fields of view are divided by at full zoom.
  float _targetFieldOfView = 1;
  float _targetWeaponFieldOfView = 1;
  float _sightDistance = 0;  // from the eye
  engine::Vec3 _weaponCorrectionPosition;

  COMPONENT(CameraZoomController, engine::Component)
  FIELDS(_weaponContainer, _zoomCurve, _zoomOutCurve, _manualTargetOpticCorrectionRotation, _mainCameraCorrectionVector,
         _additionalCorrectionLerp)
};
