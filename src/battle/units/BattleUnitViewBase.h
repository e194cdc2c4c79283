#pragma once

#include "battle/units/combat/BaseThirdLookCombatUnit.h"
#include "network/realtime/battle/BattleUnitType.h"
#include "network/realtime/battle/ShotTarget.h"

class BattleUnitBase;
class IDamageableBattleUnit;
namespace Battle {
class IBattlePlayer;
}

// The model of a battle unit: what is seen, aimed at and hit.
class BattleUnitViewBase : public Battle::BaseThirdLookCombatUnit {
 public:
  // Takes the owner's team.
  virtual void Init(BattleUnitBase& battleUnit, const engine::Ref<Battle::IBattlePlayer>& battleUnitOwner);
  // Once in each physics step.
  virtual void CustomUpdate() {}

  // The player whose unit this is.
  const engine::Ref<Battle::IBattlePlayer>& UnitOwner() const { return _unitOwner; }
  std::uint8_t BattleUnitID() const { return _battleUnitID; }
  ::BattleUnitType BattleUnitType() const { return _battleUnitType; }
  Battle::CombatUnitType CombatUnitType() const override { return Battle::CombatUnitType::BattleUnit; }
  Battle::BaseImpactController* ImpactController() const override { return nullptr; }

  void SetIsDeadFlag(bool isDead) { SetIsDead(isDead); }
  void DispatchOnHealthHasBeenChangedEvent(bool changedByDamage) { DispatchOnHealthHasBeenChanged(changedByDamage); }
  void DispatchOnEnergyHasBeenChangedEvent(bool changedByDamage) { DispatchOnEnergyHasBeenChanged(changedByDamage); }

 private:
  engine::Ref<Battle::IBattlePlayer> _unitOwner;
  std::uint8_t _battleUnitID = 0;
  ::BattleUnitType _battleUnitType = ::BattleUnitType::None;

  COMPONENT(BattleUnitViewBase, Battle::BaseThirdLookCombatUnit)
  FIELDS()
};

// The model of a unit that can be shot down. The unit keeps the values; they read as 0 once it is gone.
class DamageableBattleUnitViewBase : public BattleUnitViewBase {
 public:
  void Init(BattleUnitBase& battleUnit, const engine::Ref<Battle::IBattlePlayer>& battleUnitOwner) override;

  std::optional<int> Health() const override;
  std::optional<int> MaxHealth() const override;
  std::optional<int> Armor() const override;
  std::optional<int> MaxArmor() const override;

 private:
  engine::Ref<IDamageableBattleUnit> _damageableBattleUnit;

  COMPONENT(DamageableBattleUnitViewBase, BattleUnitViewBase)
  FIELDS()
};

// Stands beside each collider of a unit's model that takes shots; their objects have the tag "BattleUnit".
class BattleUnitHitCollider : public engine::Component {
 public:
  const engine::Ref<engine::Object>& Root() const { return _root; }
  const engine::Ref<BattleUnitViewBase>& View() const { return _view; }
  PlayerHitZone HitZone() const { return _hitZone; }

 private:
  engine::Ref<engine::Object> _root;
  engine::Ref<BattleUnitViewBase> _view;
  PlayerHitZone _hitZone = PlayerHitZone::EMPTY;

  COMPONENT(BattleUnitHitCollider, engine::Component)
  FIELDS(_root, _view, _hitZone)
};
