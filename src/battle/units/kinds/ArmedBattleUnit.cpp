/*
 * Turns a unit's gun on its two joints and plays its shots. Yaw sits on the orbital joint and
 * pitch on the up-down joint, and reading and setting must keep to that split. A shot has an
 * effect only while the unit has an armed view.
 */
#include "battle/units/kinds/ArmedBattleUnit.h"

#include "battle/presentation/effects/BattleEffectManager.h"
#include "battle/weapons/BattleWeapon.h"

REGISTER(ArmedBattleUnitView)

void ArmedBattleUnitView::CustomUpdate() {
  _turretGunView->CustomUpdate();
}

engine::Vec3 ArmedBattleUnitView::GunRotation() const {
  return {_upDownTransform->LocalAngles().x, _orbitalTransform->LocalAngles().y, 0};
}

void ArmedBattleUnitView::SetGunRotation(const engine::Vec3& angles) {
  // Roll is dropped: (10, 90, 5) turns this joint by 90 and the other by 10, and reads back as
  // (10, 90, 0).
  _orbitalTransform->SetLocalAngles({0, angles.y, 0});
  _upDownTransform->SetLocalAngles({angles.x, 0, 0});
}

ArmedBattleUnit::ArmedBattleUnit(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type,
                                 KillStreakType ksType, const Durability& durability, std::shared_ptr<BattleWeapon> wpn,
                                 IBattleUnitsGameDataProvider& gameDataProvider)
    : DamageableBattleUnit(owner, unitID, type, ksType, durability, gameDataProvider), _wpn(std::move(wpn)) {}

WeaponType ArmedBattleUnit::WpnType() const {
  return _wpn ? _wpn->Type() : WeaponType::NONE;
}

void ArmedBattleUnit::ProcessShootingData(const BattleUnitShotData& shot) {
  if (const engine::Ref<ArmedBattleUnitView> view = ArmedView()) {
    // The effect below is played even when there is no weapon to count the round.
    if (_wpn) {
      _wpn->OnShot();
    }
    BattleEffectManager::Instance().BattleUnitTurretGunShot(view->TurretGunView(), shot);
  }
}
