#pragma once

#include "battle/units/BattleUnitBase.h"

// Lists whom the blow of a unit reaches. The server works out what they suffer.
class BlowTargets {
 public:
  // Whether somebody who is exactly the radius away counts.
  enum class Edge { Out, In };
  using UnitFilter = std::function<bool(const BattleUnitBase&)>;

  static constexpr engine::Vec3 EYE_OFFSET{0, 1.7f, 0};

  BlowTargets(const BattleUnitBase& source, const BattleUnitBase::PlayerRef& owner,
              const IBattleUnitsGameDataProvider& game, const engine::Vec3& point, float radius);

  // The living among the owner and his enemies, measured to their eyes.
  std::vector<BattleUnitBase::PlayerRef> PlayersInReach(Edge edge) const;
  BlowTargets& AddPlayers(Edge edge);
  // The owner's and his enemies' units that can be damaged.
  BlowTargets& AddDamageableUnits();
  // The owner's and his enemies' turrets and cars.
  BlowTargets& AddUnitsThatBurn();
  // Everybody's.
  BlowTargets& AddFireGrenades();

  const std::vector<BattleUnitShotTarget>& List() const { return _targets; }

 private:
  bool Reaches(const engine::Vec3& position, Edge edge) const;
  bool IsOwnOrHostile(const BattleUnitBase& unit) const;
  bool IsOwnerInBattle(const BattleUnitBase& unit) const;
  BlowTargets& AddUnits(Edge edge, const UnitFilter& fits);

  const BattleUnitBase& _source;
  BattleUnitBase::PlayerRef _owner;
  const IBattleUnitsGameDataProvider& _game;
  engine::Vec3 _point;
  float _radius;
  std::vector<BattleUnitShotTarget> _targets;
};
