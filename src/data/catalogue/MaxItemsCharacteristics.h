#pragma once

#include <map>

#include "data/catalogue/WeaponType.h"

class Booster;
class Grenade;
class Weapon;

// The largest values in the catalogue: the full lengths of the bars that show an item's characteristics. A weapon
// counts as the best of its chain, so that its bar shows how far it can grow.
class MaxItemsCharacteristics {
 public:
  // Of the weapons of one type.
  struct WeaponsValues {
    float MaxPowerPoints = 0;
    float MaxDamagePoints = 0;
    float MaxAccuraryPoints = 0;
    float MaxFireratePoints = 0;
    float MaxRangePoints = 0;
    float MaxReloadSpeedPoints = 0;
  };

  void ProcessWeapon(const Weapon& weapon);
  void ProcessGrenade(const Grenade& grenade);
  // Only first-aid kits count.
  void ProcessBooster(const Booster& booster);
  // Keeps the values by type.
  void Clean() { _all = {}; }

  // An unknown type is logged, and has zeros.
  const WeaponsValues& GetWeaponsValues(WeaponType type);
  float GrenadeDamage() const { return _all.GrenadeDamage; }
  float HealBoosterValue() const { return _all.HealBoosterValue; }

  // ---- nothing in the game calls these
  float MaxWeaponPowerPoints() const { return _all.Weapons.MaxPowerPoints; }
  float MaxWeaponDamagePoints() const { return _all.Weapons.MaxDamagePoints; }
  float MaxWeaponAccuraryPoints() const { return _all.Weapons.MaxAccuraryPoints; }
  float MaxWeaponFireratePoints() const { return _all.Weapons.MaxFireratePoints; }
  float MaxWeaponRangePoints() const { return _all.Weapons.MaxRangePoints; }
  // 100 once there is a weapon.
  float MaxWeaponMovementSpeedPercent() const { return _all.MovementSpeed; }

 private:
  struct All {
    WeaponsValues Weapons;
    float MovementSpeed = 0;
    float GrenadeDamage = 0;
    float HealBoosterValue = 0;
  };
  All _all;
  std::map<WeaponType, WeaponsValues> _byType;
};
