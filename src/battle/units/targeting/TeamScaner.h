#pragma once

#include "battle/units/BattleUnitBase.h"
#include "data/config/GameModeType.h"

namespace engine {
class NavigationPath;
}

// Finds the enemies of a unit among the players and the units that can be damaged.
class TeamScaner {
 public:
  using Target = engine::Ref<Battle::BaseCombatUnit>;
  using PlayerRef = BattleUnitBase::PlayerRef;

  TeamScaner(IBattlePlayersList& players, const IBattleUnitsList& units, GameModeType gm)
      : _players(players), _units(units), _gm(gm) {}
  explicit TeamScaner(const IBattleUnitsGameDataProvider& game);

  // Alive, not the unit's owner or any unit of his, and of another team where there are teams.
  bool ValidateClosestTargetForBattleUnit(const BattleUnitViewBase& view, const Target& target) const;
  // The nearest first.
  std::vector<Target> GetDistanceSortedActiveTargetsForBattleUnit(const BattleUnitViewBase& view) const;
  Target GetClosestTargetForBattleUnit(const BattleUnitViewBase& view) const;
  // The nearest to which a whole path leads over the navigation mesh; the path is then that one.
  Target GetClosestTargetForBattleUnit(const BattleUnitViewBase& view, engine::NavigationPath& resultPath) const;

  // The actor number of the first enemy who is nearer than this, else the id of the first such unit of any other
  // player, else -1.
  int Scan(const engine::Vec3& pos, float maxSqrDist, const PlayerRef& initiatorPlayer,
           const BattleUnitBase& unitInitiator) const;

 private:
  bool AreOpposed(std::int16_t team, std::int16_t otherTeam) const;

  IBattlePlayersList& _players;
  const IBattleUnitsList& _units;
  GameModeType _gm;
};
