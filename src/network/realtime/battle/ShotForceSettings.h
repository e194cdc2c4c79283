#pragma once

#include <map>

#include "data/catalogue/WeaponType.h"
#include "engine/realtime/Values.h"

// How far a hit pushes the local player, by the weapon of the shooter.
class ShotForceSettings {
 public:
  ShotForceSettings() = default;
  // What the table lacks is 0; a value of another type throws.
  explicit ShotForceSettings(const engine::Table& table);

  // 0 for a weapon without a force.
  float GetShotForce(WeaponType weapon, bool isInAir) const;
  void SetShotForce(WeaponType weapon, float force) { _forces[weapon] = force; }

  float AirMultiplier() const { return _airMultiplier; }
  void SetAirMultiplier(float multiplier) { _airMultiplier = multiplier; }

 private:
  std::map<WeaponType, float> _forces;
  float _airMultiplier = 0;
};
