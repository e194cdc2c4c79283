#pragma once

#include "battle/presentation/loaders/TextureController.h"
#include "battle/units/kinds/ArmedBattleUnit.h"
#include "battle/units/targeting/UnitGunner.h"

namespace engine {
class LodGroup;
class Material;
}  // namespace engine

class TurretBattleUnitView : public ArmedBattleUnitView {
 protected:
  void OnStarted() override;

 private:
  void OnMaterialReady(const engine::Ref<engine::Material>& material);

  // Its renderers share the one material that gets the textures.
  engine::Ref<engine::LodGroup> _lodController;
  TextureController _textureController;

  COMPONENT(TurretBattleUnitView, ArmedBattleUnitView)
  FIELDS(_lodController, _textureController)
};

// A gun that stands where its owner put it. Its rotation is that of the gun: pitch and yaw.
class TurretBattleUnit : public ArmedBattleUnit {
 public:
  TurretBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Durability& durability,
                   std::shared_ptr<BattleWeapon> wpn, IBattleUnitsGameDataProvider& gameDataProvider);

  void SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                              const std::optional<engine::Vec3>& rotation) override;
  void DestroyUnit(DestroyReason reason) override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;
  std::string ToText() const override;

 protected:
  const engine::ClassInfo& ViewClass() const override { return TurretBattleUnitView::StaticClass(); }
  void Place(const engine::Vec3& position, const engine::Vec3& rotation) override;
};

// Fires at the enemies in front of it, and turns round to one who hurts it.
class TurretBattleUnitControllable : public TurretBattleUnit, public IBattleUnitControllable {
 public:
  static constexpr int SCAN_PERIOD_MSEC = 100;
  static constexpr float MIN_SHOOT_ANGLE = 10;

  TurretBattleUnitControllable(const TurretBattleUnit& remote, BattleUnitsCreationData creationData);

  void UpdateUnit() override;
  void ApplyDamage(std::int16_t healthDmg, std::int16_t armorDmg,
                   const engine::Ref<Battle::BaseCombatUnit>& shooter) override;
  void SetAgroBattlePlayer(const engine::Ref<Battle::BaseCombatUnit>& aggressor) { _agroBattleItem = aggressor; }
  bool IsTargetTracked() const { return _isTargetTracked; }
  bool IsReadyToShootToTarget() const { return _isTargetTracked && _gunner && _gunner->IsOnTarget(); }
  std::string ToText() const override;

 protected:
  void Start(const engine::Vec3& position, const engine::Vec3& rotation) override;

 private:
  // Both say whether a target is tracked.
  bool UpdateTurretOrientation();
  bool TurnToAggressor();
  void ReportRotation();

  BattleUnitsCreationData _reports;
  std::optional<UnitGunner> _gunner;
  bool _isTargetTracked = false;
  engine::Ref<Battle::BaseCombatUnit> _agroBattleItem;
  std::int64_t _nextTimeToScan = 0;
  engine::Vec3 _prevRotation;
};
