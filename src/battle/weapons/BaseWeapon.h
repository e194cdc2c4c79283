#pragma once

#include <cstdint>
#include <string>

#include "battle/weapons/AmmoData.h"
#include "battle/weapons/WeaponSpread.h"
#include "battle/weapons/WeaponTypeHelper.h"
#include "engine/core/Event.h"

class BattleAdditionalValues;
struct DroppedWeaponData;

// The numbers of one weapon as the battle server gave them, and the cartridges that it has now.
class BaseWeapon : public engine::EventTarget {
 public:
  NAMED_ENUM_IN_CLASS_OF(ReloadingTypes, std::uint8_t, None = 0, Full = 1, Partial = 2)

  // A required key that is missing or of another type throws.
  BaseWeapon(std::uint8_t slotIndex, const engine::Table& kitData);
  BaseWeapon(std::uint8_t slotIndex, const engine::Parameters& data);
  // Without ammunition.
  BaseWeapon(const DroppedWeaponData& drop, std::string systemName);

  engine::Event<> OnWeaponReadyEvent;
  engine::Event<> OnAmmoShotEvent;
  engine::Event<> OnReloadEvent;
  engine::Event<> OnChangeEvent;
  // The reserve was set.
  engine::Event<> OnUpdateAmmoEvent;

  // In the catalogue.
  int WeaponID() const { return _weaponID; }
  WeaponType Type() const { return _type; }
  const std::string& SystemName() const { return _systemName; }
  // From 0.
  std::uint8_t SlotIndex() const { return _slotIndex; }
  void SetSlotIndex(std::uint8_t slotIndex) { _slotIndex = slotIndex; }
  // It was picked up from the ground.
  bool IsDrop() const { return _isDrop; }
  void SetIsDrop(bool isDrop) { _isDrop = isDrop; }

  bool IsColdWeapon() const { return WeaponTypeHelper::IsCloseCombatWeapon(_type); }
  bool IsCloseCombatWeapon() const { return IsColdWeapon(); }
  bool IsKillStreak() const;
  bool IsAutoshotForbidden() const { return IsKillStreak(); }
  bool CanDrop() const { return _type != WeaponType::ONE_HANDED_COLD_ARMS && !IsKillStreak(); }

  // ---- ammunition
  int MaxLoadedAmmo() const { return _maxLoadedAmmo; }
  int LoadedAmmo() const { return _loadedAmmo; }
  void SetLoadedAmmo(int count) { _loadedAmmo = count; }
  // Of a full weapon, the magazine included.
  int MaxAmmoReserve() const { return _maxAmmoReserve; }
  int AmmoReserve() const { return _ammoReserve; }
  void SetAmmoReserve(int count);
  AmmoData Ammo() const { return {_loadedAmmo, _maxLoadedAmmo, _ammoReserve}; }
  bool HasAmmo() const { return _ammoReserve != 0 || _loadedAmmo != 0; }
  // Neither raises the event.
  void RestoreAmmo();
  void ResetAmmo();
  // The server confirmed a shot.
  void OnShot();

  // ---- reach, in metres
  float ShortRange() const { return _shortRange; }
  float MediumRange() const { return _mediumRange; }
  float LongRange() const { return _longRange; }
  virtual float Distance() const { return _mediumRange; }
  virtual float ActualWeaponRange() const;
  float Velocity() const { return _velocity; }
  const ::WeaponSpread& WeaponSpread() const { return _spread; }
  float Angle() const { return _spread.GetMaxSpread(); }

  // ---- times
  int ShotDurMSec() const { return _shotDurMSec; }
  bool IsNeededToBoltAfterShot() const { return _isNeededToBoltAfterShot; }
  int BoltDurMSec() const { return _boltDurMSec; }
  void SetBoltDurMSec(int duration) { _boltDurMSec = duration; }
  int ReloadDurMSec() const { return _reloadDurMSec; }
  ReloadingTypes ReloadingType() const { return _reloadingType; }
  int ShowingDurationMSec() const { return _showingDurationMSec; }
  int HidingDurationMSec() const { return _hidingDurationMSec; }
  // Milliseconds that a sniper aims before the shot goes.
  float LaunchTime() const { return _launchTime; }

  // ---- what modifiers give
  // Within it, enemies' radars show the shots.
  float RadarSqrDistance() const { return _radarSqrDistance; }
  float Silence() const { return _silence; }
  float Optics() const { return _optics; }
  // Multiplies the speed of who carries it.
  float SpeedValue() const { return _speedValue; }

  // The model that stands in for a dropped weapon whose own is missing.
  static std::string GetSystemName(WeaponType type);
  virtual std::string ToText() const;

 protected:
  void ApplyAdditionalValues(const BattleAdditionalValues& values);

 private:
  void Read(const engine::Table& data, bool rangesAreWhole);

  int _weaponID = -1;
  WeaponType _type = WeaponType::NONE;
  std::string _systemName;
  std::uint8_t _slotIndex;
  bool _isDrop = false;

  int _maxLoadedAmmo = 0;
  int _loadedAmmo = 0;
  int _maxAmmoReserve = 0;
  int _ammoReserve = 0;

  float _shortRange = 0;
  float _mediumRange = 100;
  float _longRange = 0;
  float _velocity = 0;
  ::WeaponSpread _spread = ::WeaponSpread::DefaultWeaponSpread();

  int _shotDurMSec = 50;
  bool _isNeededToBoltAfterShot = false;
  int _boltDurMSec = 850;
  int _reloadDurMSec = 150;
  ReloadingTypes _reloadingType = ReloadingTypes::None;
  int _showingDurationMSec = 0;
  int _hidingDurationMSec = 0;
  float _launchTime = 0;

  float _radarSqrDistance = 1000000;
  float _silence = 0;
  float _optics = 1;
  float _speedValue = 1;
};
