/*
 * Adapts the bolt time to the way the shotgun reloads, and takes the reload times from its view.
 */
#include "battle/weapons/kinds/ShotGunWeapon.h"

#include "battle/presentation/first_look/ShotgunViewController.h"
#include "battle/weapons/calculators/ShotgunCalculator.h"
#include "engine/math/Scalars.h"

std::unique_ptr<WeaponCalculator> ShotGunWeapon::CreateCalculator(const WeaponServices& services) {
  if (ReloadingType() == ReloadingTypes::Partial) {
    // Set before the calculator is built on this weapon. A shot of 900 ms gives a bolt time of
    // 450.
    SetBoltDurMSec(ShotDurMSec() / 2);
  }
  return std::make_unique<ShotgunCalculator>(*this, services);
}

void ShotGunWeapon::SetWeaponView(const engine::Ref<BaseWeaponViewController>& view) {
  BattleWeapon::SetWeaponView(view);
  if (const auto shotgun = view.As<ShotgunViewController>()) {
    // Seconds become whole milliseconds, rounded up: 0.3501 s gives 351. A view of another type
    // leaves the earlier times.
    _reloadingStartingDurMSec = engine::CeilToInt(shotgun->ReloadingStartingDurSec() * 1000);
    _reloadingFinishingDurMSec = engine::CeilToInt(shotgun->ReloadingFinishingDurSec() * 1000);
  }
}
