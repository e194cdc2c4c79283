#pragma once

#include <memory>

#include "battle/avatar/control/MotorSettings.h"
#include "engine/core/Object.h"

namespace engine {
class AudioSource;
class Camera;
class Texture;
}  // namespace engine
class BaseGrenadeViewController;
class BaseWeaponViewController;
class BattleManager;
class BattleNetworkManager;
class BattleWeapon;
class FirstLookBattlePlayer;
class InputManager;
class LookController;
class MoveController;
class RemoteControlSender;
struct ShotAssistSetting;

// The vertical fields of view of the first look, in degrees.
struct BaseSoldierController {
  static constexpr float NORMAL_ZOOM_MODE = 45;
  static constexpr float WEAPON_ZOOM_MODE = 23.141f;
  static constexpr float ZOMBIE_ZOOM_MODE = 75;
};

// Drives the body of the living local player, and is the one way to his look and his movement.
class SoldierController : public engine::EventTarget {
 public:
  SoldierController(const engine::Ref<FirstLookBattlePlayer>& localPlayer, ::SoldierControlSettings settings,
                    const ShotAssistSetting& shotAssistSettings, BattleManager& battleMngr,
                    BattleNetworkManager& battleNetMngr);
  ~SoldierController() override;
  // Leaves the player's object as it found it, for the next battle.
  void Release();

  // Once a frame: input, look, movement, the report to the server, the cameras.
  void UpdateController();
  // The rotation is in degrees.
  void Spawn(const engine::Vec3& position, const engine::Vec3& rotation);
  void Kill();

  void ShotForce(const engine::Vec3& sourcePosition, WeaponType type, float force);
  void SetAimInput(bool aim);
  void SetWeapon(const std::shared_ptr<BattleWeapon>& weapon);
  void Shot(const engine::Ref<BaseWeaponViewController>& viewCtrl, WeaponType wt);
  void LaunchGrenade(const engine::Ref<BaseGrenadeViewController>& viewCtrl);
  void ExplosionShake(float power);
  void Land(bool inAir);
  void SetMoveControllerEnabled(bool enabled);
  void SetWeaponCameraEnabled(bool enabled);
  // What he sees, at a third of this size in pixels. The caller destroys it.
  engine::Ref<engine::Texture> GetCapturedView(const engine::Vec2& screenViewSize) const;

  const engine::Ref<FirstLookBattlePlayer>& LocalPlayer() const { return _localPlayer; }
  const engine::Ref<::InputManager>& InputManager() const { return _inputManager; }
  ::SoldierControlSettings& SoldierControlSettings() { return _settings; }
  engine::Ref<engine::AudioSource> AudioSource() const;
  engine::Ref<engine::Camera> MainCamera() const;
  bool IsRunning() const;
  bool IsZoomingIn() const;
  // Of what he last touched; empty for a wall.
  const std::string& ColliderTag() const;

  // As the others are told: where the moving body is, which the one that he sees from follows.
  engine::Vec3 Position() const;
  void SetPosition(const engine::Vec3& position);
  // As the others are told: x is the pitch from 0 (up) to 0.96, y the yaw in degrees.
  engine::Vec3 Orientation() const;
  // Here x is the yaw and y the pitch, both in degrees.
  void SetOrientation(const engine::Vec3& look);

 private:
  void ReadStance();
  void UpdatePlayerMovement(bool isBlocked);

  engine::Ref<FirstLookBattlePlayer> _localPlayer;
  ::SoldierControlSettings _settings;
  engine::Ref<::InputManager> _inputManager;
  engine::Ref<LookController> _lookController;
  engine::Ref<MoveController> _moveController;
  std::unique_ptr<RemoteControlSender> _remoteControlSender;
};
