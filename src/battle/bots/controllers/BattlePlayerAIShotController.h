#pragma once

#include "battle/core/BattleFwd.h"
#include "battle/weapons/WeaponState.h"
#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"

class BattleNetworkManagerAI;
class DropWeaponBehaviour;

namespace BattlePlayerAI {

class BattleManagerAI;
class BattlePlayerAICalculator;

// The hands of a bot: they fire at what its calculator sees, reload, change weapons, heal and launch killstreaks, and
// ask the server for each in the bot's name.
class BattlePlayerAIShotController {
 public:
  using WeaponPtr = std::shared_ptr<BattleWeapon>;

  // Seconds that it is busy after it has launched a booster, a killstreak or its knife.
  static constexpr float LaunchPeriod = 1;

  // The managers live longer.
  BattlePlayerAIShotController(const engine::Ref<ThirdLookBattlePlayer>& player,
                               const engine::Ref<BattlePlayerAICalculator>& botCalculator, BattleManagerAI& battleMngr,
                               BattleNetworkManagerAI& battleNetMngr);
  void Spawn();

  // A light one only brings a change of weapons to its end.
  void Update(bool lightUpdate);
  void ProcessWeapon();

  // It neither fires, reloads, changes nor launches.
  bool IsBusy() const { return Obstacle() != nullptr; }
  bool IsBoosterOrGrenadeBusy() const { return IsGrenadeInAction() || ProcessBooster(); }
  std::string BusyBy() const { return Obstacle() != nullptr ? Obstacle() : "NOT BUSY"; }

  // ---- the weapon; none while the bot is dead
  WeaponPtr CurrentWeapon() const;
  bool Holds(WeaponType type) const;
  bool IsReloading() const;
  bool IsChanging() const;
  // It has aimed at a target for longer than its delay.
  bool HasTarget() const { return _hasTarget; }
  bool IsShooting() const { return _shot; }
  bool Zoom() const { return _zoom; }
  void SetZoom(bool zoom);

  // The slot counts from 1. With force also while it is busy, and to an empty weapon.
  bool ChangeWeapon(int slot, bool forceChange);
  // Asks the server at once.
  void Reload();
  // The server has confirmed a shot. Gives the weapon of that type, if it has one.
  WeaponPtr OnShot(WeaponType weaponType);

  // What lies within its reach; none for a while after it has picked something up.
  engine::Ref<DropWeaponBehaviour> ScanForNearbyDroppedWeapon() const;
  bool PickDroppedWeapon(const engine::Ref<DropWeaponBehaviour>& drop);

  // ---- boosters and killstreaks
  bool CanLaunchBooster() const;
  void LaunchBooster();
  // Whether one is in action.
  bool ProcessBooster() const;

  bool CanLaunchAnyKillstreak() const;
  bool CanLaunchKilstreak(std::uint8_t ksSlot) const;
  void LaunchKillstreak(std::uint8_t ksSlot);
  void LaunchKillstreak(KillStreakType ksType);
  void ProcessKillstreaks();

 private:
  // Why it is busy; none when it isn't.
  const char* Obstacle() const;
  bool IsGrenadeInAction() const;
  void NoteLaunch();

  void UpdateTarget(const BattleWeapon& weapon);
  void OnWeaponChangeMode(BattleWeapon& weapon, WeaponState previous, WeaponState next);
  void Fire();
  bool FireShot(BattleWeapon& weapon);
  void StopFire();
  void LaunchKnifeShot(BattleWeapon& weapon);
  void FireKnife();
  void ProcessZoomTemporary(bool aim);

  void CheckWeaponAmmo(BattleWeapon& weapon);
  void TryToStartReloading(BattleWeapon& weapon);
  void ProcessChangeToNextWeapon();

  engine::Ref<ThirdLookBattlePlayer> _player;
  engine::Ref<BattlePlayerAICalculator> _botCalculator;
  BattleManagerAI& _battleMngr;
  BattleNetworkManagerAI& _battleNetMngr;

  // Seconds of the engine. The delay is that of the skill with which the bot began.
  float _hasTargetTimePeriod;
  std::optional<float> _lastHasTargetTime;
  float _lastLaunch;
  float _whenPickWillBeAllowed = 0;

  bool _hasTarget = false;
  bool _shot = false;
  bool _zoom = false;
  bool _isBusy = false;  // by a killstreak
};

}  // namespace BattlePlayerAI
