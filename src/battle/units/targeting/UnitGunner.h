#pragma once

#include "battle/units/targeting/BattleUnitShotCalculator.h"
#include "battle/weapons/aim/AngleComparableProjection.h"
#include "battle/weapons/aim/AutoAimConfiguration.h"

class ArmedBattleUnitView;

// Works the gun of a turret or a helicopter: turns it to the enemies of the unit's owner, and fires.
class UnitGunner {
 public:
  // It fires at a target that is less than this many degrees off.
  UnitGunner(const engine::Ref<ArmedBattleUnitView>& view, std::shared_ptr<BattleWeapon> wpn,
             const IBattleUnitsGameDataProvider& game, float minShootAngle);

  // One step towards the visible enemy nearest to the middle of the sight. Gives his object; none, and no turn,
  // without one.
  engine::Ref<engine::Object> TurnToBestTarget();
  // One step, at the speed that the last target asked for.
  void TurnTowards(const engine::Vec3& direction);
  bool IsOnTarget() const;
  // None unless it is on a target, loaded, and its time has come.
  std::optional<BattleUnitShotData> Fire();

 private:
  std::vector<engine::Ref<Battle::BaseCombatUnit>> Enemies() const;

  engine::Ref<ArmedBattleUnitView> _view;
  std::shared_ptr<BattleWeapon> _wpn;
  const IBattleUnitsGameDataProvider& _game;
  float _minShootAngle;
  AutoAimLimits _limits;
  AngleComparableProjection _projection;
  BattleUnitShotCalculator _shotCalculator;
};
