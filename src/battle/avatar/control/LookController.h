#pragma once

#include <deque>
#include <memory>

#include "battle/presentation/shakes/FirstLookShotShakeParameter.h"
#include "data/catalogue/ItemTypes.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"

namespace Battle {
class BaseCombatUnit;
class BaseThirdLookCombatUnit;
}  // namespace Battle
template <class T>
class AutoAimConfiguration;
class BaseGrenadeViewController;
class BaseWeaponViewController;
class BattleManager;
class BattleWeapon;
class CameraExternalShakeController;
class CameraWalkController;
class CameraZoomController;
class FirstLookBattlePlayer;
class MonoRecoilController;
class SoldierCameraExtension;
class SoldierController;
class WeaponShakeController;
struct ShotAssistSetting;

// The view of the local player: a finger away from the stick, or a caught mouse, turns it, the aim assist helps, and
// zoom, steps, recoil and shakes are laid over it.
class LookController : public engine::Component {
 public:
  // The battle gives the players, the units, who sees whom and who fights whom.
  void Init(const engine::Ref<FirstLookBattlePlayer>& localPlayer, SoldierController& soldierCtrl,
            BattleManager& battleMngr, const ShotAssistSetting& shotAssistSettings);
  // Forgets the battle.
  void Release();
  // All angles are degrees; the pitch is positive downwards.
  void Spawn(const engine::Vec3& rotation);
  void Kill();
  void ResetRotation(float horizontal, float vertical);

  // Once a frame each: before the player moves, and after it.
  void UpdateFunction(bool isControllBlocked);
  void LateUpdateFunction();

  void SetAimInput(bool aim);
  void SetWeapon(const std::shared_ptr<BattleWeapon>& weapon);
  void Land(bool inAir);
  void Shot(const engine::Ref<BaseWeaponViewController>& viewCtrl, WeaponType wt);
  void LaunchGrenade(const engine::Ref<BaseGrenadeViewController>& viewCtrl);
  void ExplosionShake(float power);
  void HitShake(const engine::Vec3& shotOrigin, WeaponType type, float force);
  bool IsZoomingIn() const;

  // How much slower a zoomed view turns.
  float ZoomFactor() const { return _zoomFactor; }
  void SetZoomFactor(float factor) { _zoomFactor = factor; }
  // The camera's own part of the look: the pitch in x.
  const engine::Vec3& FPSRotation() const { return _fpsRotation; }
  void SetFPSRotation(const engine::Vec3& rotation) { _fpsRotation = rotation; }
  const engine::Ref<engine::Camera>& MainCamera() const { return _mainCamera; }
  const engine::Ref<engine::Camera>& WeaponCamera() const { return _weaponCamera; }
  const engine::Ref<engine::AudioSource>& AudioSource() const { return _audioSource; }
  const engine::Ref<::SoldierCameraExtension>& SoldierCameraExtension() const { return _cameraExtension; }

  // What he sees, at a third of this size in pixels. The caller destroys it.
  engine::Ref<engine::Texture> CaptureView(const engine::Vec2& screenViewSize) const;
  // The point that the weapon camera shows where the main camera shows this one.
  engine::Vec3 ConvertFromMainCameraToWeapon(const engine::Vec3& position) const;
  // From the space of the weapon camera into that of the main one.
  engine::Vec3 ConvertFromWeaponCameraToMain(const engine::Vec3& position) const;

 protected:
  // Yaw and pitch by which the aim assist would turn the view in this frame.
  virtual void GetAxisCorrection(engine::Vec2& axisAdd);

 private:
  void InitCameraEffects();
  engine::Vec2 ReadTouchDrag();
  engine::Vec2 Smoothed(const engine::Vec2& turn);
  bool IsAimingNeeded() const;
  void OnImpactStart(Battle::BaseCombatUnit& unit, ImpactType type, std::uint8_t value);
  void OnImpactEnd(Battle::BaseCombatUnit& unit, ImpactType type);
  engine::Routine Shove(engine::Vec3 offset);

  float _yMinLimit = -90;
  float _yMaxLimit = 90;
  // Over so many frames a finger's movement is averaged.
  int _axisSmoothAmount = 4;
  float _hitForceSpeed = 45;
  // Only weapons with a sight shake in the zoom.
  bool _curveShakeTestOff = false;
  FirstLookShotShakeParameter _shotShakeParameter;
  engine::Ref<engine::Camera> _mainCamera;
  engine::Ref<engine::Camera> _weaponCamera;
  engine::Ref<engine::Object> _weaponContainer;
  engine::Ref<engine::AudioSource> _audioSource;
  engine::Ref<CameraZoomController> _camZoomCtrl;
  engine::Ref<CameraWalkController> _camWalkCtrl;
  engine::Ref<MonoRecoilController> _camShakeCtrl;
  engine::Ref<CameraExternalShakeController> _camExternalShakeCtrl;
  engine::Ref<WeaponShakeController> _weaponShakeCtrl;

  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  SoldierController* _soldierCtrl = nullptr;
  BattleManager* _battleMngr = nullptr;
  engine::Ref<::SoldierCameraExtension> _cameraExtension;
  std::shared_ptr<AutoAimConfiguration<Battle::BaseThirdLookCombatUnit>> _autoAimConfiguration;
  bool _autoaimEnabled = true;

  engine::Vec2 _look;  // yaw and pitch
  engine::Vec3 _fpsRotation;
  float _zoomFactor = 1;
  std::optional<int> _touchID;
  std::deque<engine::Vec2> _axisPositions;
  engine::Vec3 _mainCameraOrigin;
  engine::RoutineHandle _hitRoutine;

  COMPONENT(LookController, engine::Component)
  FIELDS(FIELD_AS(_yMinLimit, "yMinLimit"), FIELD_AS(_yMaxLimit, "yMaxLimit"), _axisSmoothAmount,
         FIELD_AS(_hitForceSpeed, "hitForceSpeed"), FIELD_AS(_curveShakeTestOff, "CurveShakeTestOff"),
         FIELD_AS(_shotShakeParameter, "shotShakeParameter"), _mainCamera, _weaponCamera, _weaponContainer,
         _audioSource, _camZoomCtrl, _camWalkCtrl, _camShakeCtrl, _camExternalShakeCtrl, _weaponShakeCtrl)
};
