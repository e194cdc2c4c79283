#pragma once

#include "battle/units/kinds/DamageableBattleUnit.h"
#include "battle/units/kinds/TurretGunView.h"
#include "engine/render/Camera.h"

// A model whose gun sits on two joints: one for left and right, and on it one for up and down.
class ArmedBattleUnitView : public DamageableBattleUnitViewBase {
 public:
  void CustomUpdate() override;

  const engine::Ref<::TurretGunView>& TurretGunView() const { return _turretGunView; }
  // Fixed to the gun. It draws nothing: the aim and the shots start at it.
  const engine::Ref<engine::Camera>& Camera() const { return _camera; }
  const engine::Ref<engine::Object>& TrToCheckTargetVisibilityFrom() const { return _upDownTransform; }

  // Pitch and yaw of the joints, in degrees.
  engine::Vec3 GunRotation() const;
  void SetGunRotation(const engine::Vec3& angles);
  void AddTurretGunRotation(float yaw, float pitch) { SetGunRotation(GunRotation() + engine::Vec3(pitch, yaw, 0)); }

 protected:
  engine::Ref<engine::Object> _upDownTransform;

 private:
  engine::Ref<engine::Object> _orbitalTransform;
  engine::Ref<engine::Camera> _camera;
  engine::Ref<::TurretGunView> _turretGunView;

  COMPONENT(ArmedBattleUnitView, DamageableBattleUnitViewBase)
  FIELDS(_upDownTransform, _orbitalTransform, _camera, _turretGunView)
};

// A turret or a helicopter.
class ArmedBattleUnit : public DamageableBattleUnit, public IWeaponBattleUnit {
 public:
  WeaponType WpnType() const override;
  bool CanVictimTrackThisUnitPosition() const override { return true; }
  // Only now is the round counted.
  void ProcessShootingData(const BattleUnitShotData& shot) override;

 protected:
  // Without a weapon it neither aims nor fires.
  ArmedBattleUnit(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type, KillStreakType ksType,
                  const Durability& durability, std::shared_ptr<BattleWeapon> wpn,
                  IBattleUnitsGameDataProvider& gameDataProvider);

  engine::Ref<ArmedBattleUnitView> ArmedView() const { return BattleUnitView().As<ArmedBattleUnitView>(); }

  std::shared_ptr<BattleWeapon> _wpn;
};
