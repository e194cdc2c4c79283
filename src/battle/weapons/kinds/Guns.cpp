/*
 * Gives the flamer and the sniper gun calculators of their own, each tied to the weapon that
 * creates it.
 */
#include "battle/weapons/kinds/Guns.h"

#include "battle/weapons/calculators/FlamerCalculator.h"
#include "battle/weapons/calculators/SniperCalculator.h"

std::unique_ptr<WeaponCalculator> FlamerWeapon::CreateCalculator(const WeaponServices& services) {
  return std::make_unique<FlamerCalculator>(*this, services);
}

std::unique_ptr<WeaponCalculator> SniperGunWeapon::CreateCalculator(const WeaponServices& services) {
  return std::make_unique<SniperCalculator>(*this, services);
}
