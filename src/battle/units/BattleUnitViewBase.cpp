/*
 * Ties a unit's model to its owner and, where the unit can be damaged, to the object that holds
 * its health and armor. Init has to run first, since it fills the identity fields and the link
 * that the four value getters read through.
 */
#include "battle/units/BattleUnitViewBase.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/units/BattleUnitBase.h"

REGISTER(BattleUnitViewBase)
REGISTER(DamageableBattleUnitViewBase)
REGISTER(BattleUnitHitCollider)

void BattleUnitViewBase::Init(BattleUnitBase& battleUnit, const engine::Ref<Battle::IBattlePlayer>& battleUnitOwner) {
  _unitOwner = battleUnitOwner;
  _battleUnitID = battleUnit.UnitID();
  _battleUnitType = battleUnit.Type();
  // Dereferences the owner, so Init must be given one.
  SetTeam(battleUnitOwner->Team());
}

void DamageableBattleUnitViewBase::Init(BattleUnitBase& battleUnit,
                                        const engine::Ref<Battle::IBattlePlayer>& battleUnitOwner) {
  // The cast yields null for a unit that lacks this interface, and the getters then fall back to
  // 0.
  _damageableBattleUnit = dynamic_cast<IDamageableBattleUnit*>(&battleUnit);
  BattleUnitViewBase::Init(battleUnit, battleUnitOwner);
}

std::optional<int> DamageableBattleUnitViewBase::Health() const {
  return _damageableBattleUnit ? _damageableBattleUnit->Health() : 0;
}

std::optional<int> DamageableBattleUnitViewBase::MaxHealth() const {
  return _damageableBattleUnit ? _damageableBattleUnit->MaxHealth() : 0;
}

std::optional<int> DamageableBattleUnitViewBase::Armor() const {
  return _damageableBattleUnit ? _damageableBattleUnit->Armor() : 0;
}

std::optional<int> DamageableBattleUnitViewBase::MaxArmor() const {
  return _damageableBattleUnit ? _damageableBattleUnit->MaxArmor() : 0;
}
