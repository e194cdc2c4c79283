/*
 * Sets the optics value for four kinds of weapon, and lets two of them replace the calculator that
 * they would inherit from BattleWeapon.
 */
#pragma once

#include "battle/weapons/BattleWeapon.h"

// The kinds of weapons that differ only in their sight and their calculator.

class HandGunWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;
  float GetOpticsValue() const override { return OpticsOr(1.2f); }
};

class MachineGunWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;
  float GetOpticsValue() const override { return OpticsOr(2); }
};

class FlamerWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;
  // Fixed at 1, whatever Optics says.
  float GetOpticsValue() const override { return 1; }

 protected:
  std::unique_ptr<WeaponCalculator> CreateCalculator(const WeaponServices& services) override;
};

class SniperGunWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;
  // Only a positive value counts: 4 stays 4, while 0 or less becomes 1, so the result is never
  // zero or negative.
  float GetOpticsValue() const override { return Optics() > 0 ? Optics() : 1; }

 protected:
  std::unique_ptr<WeaponCalculator> CreateCalculator(const WeaponServices& services) override;
};
