#pragma once

#include "battle/weapons/BattleWeapon.h"

// A shotgun. Its first-look model tells how long a reload takes to begin and to end.
class ShotGunWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;

  float GetOpticsValue() const override { return OpticsOr(2); }
  void SetWeaponView(const engine::Ref<BaseWeaponViewController>& view) override;
  int ReloadingStartingDurMSec() const { return _reloadingStartingDurMSec; }
  int ReloadingFinishingDurMSec() const { return _reloadingFinishingDurMSec; }

 protected:
  std::unique_ptr<WeaponCalculator> CreateCalculator(const WeaponServices& services) override;

 private:
  int _reloadingStartingDurMSec = 0;
  int _reloadingFinishingDurMSec = 0;
};
