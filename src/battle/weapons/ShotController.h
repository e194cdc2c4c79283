#pragma once

#include <memory>
#include <optional>

#include "battle/weapons/WeaponState.h"
#include "data/catalogue/WeaponType.h"
#include "engine/core/Event.h"

class BaseGameMode;
class BaseWeaponController;
class BattleManager;
class BattleNetworkManager;
class BattleWeapon;
class ColdWeapon;
class DropWeaponBehaviour;
class FirstLookBattlePlayer;
class MapWeaponController;
class Shot;

// The local player's trigger finger: turns the buttons of the HUD into shots, reloads, switches and launches. Shots go
// out at once; the cartridge is counted when the server's event comes back. Nothing is sent twice: after a failure the
// next frame decides anew.
class ShotController : public engine::EventTarget {
 public:
  // Seconds.
  static constexpr float WeaponAutoChangePeriod = 1;
  static constexpr float LaunchPeriod = 1;
  // For the views: how much higher a shot may sound, and whether it cuts the last one off.
  static constexpr float SoundPitch = 0.05f;
  static constexpr bool SoundPlayStop = false;

  // All of them outlive it.
  ShotController(BattleManager& battleMngr, BattleNetworkManager& battleNetMngr, FirstLookBattlePlayer& localPlayer,
                 BaseGameMode& gameMode, MapWeaponController& mapWpnCtrl);

  // A request through SetZoom was accepted.
  engine::Event<> OnZoomValueChangedEvent;
  engine::Event<> OnBoltComplete;

  // ---- the player's life
  void Spawn();
  void Kill();
  void Clean();
  void ResetWeapon();
  // Each frame while he is alive.
  void CustomUpdate();
  // The tutorial stops all fire.
  void Block() { _isBlocked = true; }
  void Unblock() { _isBlocked = false; }

  // ---- what keeps the hands
  bool IsBusy() const { return IsChanging() || IsLaunch() || IsBusyByKillstreak() || IsStabbing() || _isBusy; }
  bool AreHandsFree() const { return !IsBusy() && !IsBoosterOrGrenadeBusy(); }
  bool IsBoosterOrGrenadeBusy() const;
  bool IsLaunch() const;
  bool IsChanging() const;

  // ---- requests
  bool IsShooting() const { return _isTriggerHeld || _firesByItself; }
  void SetIsShooting(bool isShooting) { _isTriggerHeld = isShooting; }
  bool HasTarget() const { return _hasTarget; }
  bool Zoom() const { return _zoom; }
  bool ZoomVisual() const { return _zoom; }
  void SetZoom(bool zoom);
  // Slots count from 1 here.
  bool ChangeWeapon(int slotNumber, bool forceChange = false);
  // Forced: to the first one that is loaded or needs no loading.
  void ChangeToFirstUsableWeapon();
  bool TryToStartReloading();
  void LaunchQuickKnife();
  void LaunchBooster();
  void LaunchKillStreak(int index);
  void ProcessPlaceKillStreak();
  bool PickDroppedWeapon(const engine::Ref<DropWeaponBehaviour>& drop);
  bool DropCurrentWeapon();

  // ---- what the server said
  std::shared_ptr<BattleWeapon> OnShot(WeaponType type);
  void OnLaunchKnife();
  void PickWeapon(const BattleWeapon& weapon);
  // Also without a switch of his own, when the server has refused it.
  void OnOtherWeaponInHand(const std::shared_ptr<BattleWeapon>& weapon);

  // ---- how much of their sway and shake the cameras keep while he aims
  float GetCameraEffectMultipler() const;
  float GetShotShakeEffectMultipler() const;

 private:
  using WeaponPtr = std::shared_ptr<BattleWeapon>;

  BaseWeaponController& Weapons() const;
  WeaponPtr CurrentWeapon() const;
  std::shared_ptr<ColdWeapon> Knife() const;
  bool IsBusyByKillstreak() const;
  // From the moment in which the server allows it: a key may wait for free hands.
  bool IsStabbing() const;
  // For the sight and the reload.
  bool CanHandleWeapon() const;

  void UpdateCurrentWeapon(BattleWeapon& weapon);
  void ProcessWeaponShot(BattleWeapon& weapon);
  void StopFire(BattleWeapon& weapon);
  void Fire(BattleWeapon& weapon);
  bool SendAndShow(const std::optional<Shot>& shot, BattleWeapon& weapon);
  void OnWeaponChangeMode(BattleWeapon& weapon, WeaponState previous, WeaponState next);
  void OnStateEntered(BattleWeapon& weapon, WeaponState previous, WeaponState next);
  void OnStateLeft(BattleWeapon& weapon, WeaponState previous, WeaponState next);

  void ProcessKnife();
  void OnKnifeChangeMode(BattleWeapon& weapon, WeaponState previous, WeaponState next);
  void LaunchKnifeShot(ColdWeapon& knife);
  void FireKnife(ColdWeapon& knife);

  bool ProcessZoom(bool zoom);
  void ApplyZoom(bool zoom);
  void ProcessZoomTemporary(bool aim, bool force);
  void ReleaseTrigger() { _isTriggerHeld = _firesByItself = false; }
  void LetGo();

  void Reload(const BattleWeapon& weapon);
  void ReloadOrChangeWhenEmpty(const BattleWeapon& weapon);
  bool ProcessWeaponAutoChange(const BattleWeapon& weapon);
  void ProcessChangeToNextWeapon();
  void SwitchTo(std::uint8_t slotIndex, const BattleWeapon& next);
  void OnWeaponSwitchingHasBeenStarted(const WeaponPtr& weapon, int endTime);
  void OnWeaponSwitchingHasBeenFinished(const WeaponPtr& weapon);
  void OnWeaponHasBeenFullySwitched(const BattleWeapon& weapon);

  BattleManager& _battleMngr;
  BattleNetworkManager& _battleNetMngr;
  FirstLookBattlePlayer& _localPlayer;
  BaseGameMode& _gameMode;
  MapWeaponController& _mapWpnCtrl;

  bool _isTriggerHeld = false;
  bool _firesByItself = false;  // automatic fire has a target
  bool _zoom = false;
  bool _hasTarget = false;
  bool _isBusy = false;
  bool _isBlocked = false;
  bool _wasZoomedBeforeReload = false;
  bool _needsAmmoCheck = false;  // a confirmed shot took the last cartridge
  bool _needsLoadCheck = false;  // he has drawn it, or its reload is over
  // Game time.
  float _lastWeaponAutoChangeTime = -WeaponAutoChangePeriod;
  float _lastLaunch = -LaunchPeriod;
};
