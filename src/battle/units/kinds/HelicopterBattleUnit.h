#pragma once

#include "battle/units/kinds/ArmedBattleUnit.h"
#include "battle/units/targeting/UnitGunner.h"

class SplineAgent;
namespace engine {
class RigidBody;
}

class HelicopterBattleUnitView : public ArmedBattleUnitView {
 public:
  // Both by the next physics step.
  void MovePosition(const engine::Vec3& position);
  void MoveRotation(const engine::Quat& rotation);
  // In the world's axes.
  void SetTurretGunOrientationForceWithoutOrbitalTransform(const engine::Quat& rotation) {
    _upDownTransform->SetRotation(rotation);
  }

 private:
  engine::Ref<engine::RigidBody> _rigidBody;

  COMPONENT(HelicopterBattleUnitView, ArmedBattleUnitView)
  FIELDS(_rigidBody)
};

// A gun that circles above the map. Its aim isn't relayed: the gun points where the last shot went.
class HelicopterBattleUnit : public ArmedBattleUnit {
 public:
  HelicopterBattleUnit(const PlayerRef& owner, std::uint8_t unitID, const Durability& durability,
                       std::shared_ptr<BattleWeapon> wpn, IBattleUnitsGameDataProvider& gameDataProvider);

  void SetPositionAndRotation(const std::optional<engine::Vec3>& position,
                              const std::optional<engine::Vec3>& rotation) override;
  void ProcessShootingData(const BattleUnitShotData& shot) override;
  void DestroyUnit(DestroyReason reason) override;
  std::shared_ptr<BattleUnitBase> TurnIntoControllable(const BattleUnitsCreationData& creationData) override;

 protected:
  const engine::ClassInfo& ViewClass() const override { return HelicopterBattleUnitView::StaticClass(); }
  // Helicopters are too rare for a pool.
  void DisposeOf(const engine::Ref<engine::Object>& model) const override { engine::Destroy(model); }
  engine::Ref<HelicopterBattleUnitView> View() const { return BattleUnitView().As<HelicopterBattleUnitView>(); }
};

// Comes in on the map's first path, circles on the second, and fires at whom it sees.
class HelicopterBattleUnitControllable : public HelicopterBattleUnit, public IBattleUnitControllable {
 public:
  static constexpr float MIN_SHOOT_ANGLE = 5;

  HelicopterBattleUnitControllable(const HelicopterBattleUnit& remote, BattleUnitsCreationData creationData);

  void UpdateUnit() override;
  void ProcessShootingData(const BattleUnitShotData& shot) override { ArmedBattleUnit::ProcessShootingData(shot); }
  bool IsTargetTracked() const { return _isTargetTracked; }
  bool IsReadyToShootToTarget() const { return _gunner && _gunner->IsOnTarget(); }

 protected:
  // At the nearest point of its paths: one that is taken over flies on from where it is.
  void Start(const engine::Vec3& position, const engine::Vec3& rotation) override;

 private:
  void Follow(const engine::Ref<Spline>& path, float progress);
  void Fly();

  BattleUnitsCreationData _reports;
  engine::Ref<SplineAgent> _splineAgent;
  std::optional<UnitGunner> _gunner;
  bool _isTargetTracked = false;
};
