/*
 * Picks enemies for a unit out of the battle's players and its damageable units. For the
 * closest-target calls, both kinds go into one list as combat units, are filtered by one validity
 * check and sorted by distance; the path variant then walks that list until a target can be
 * reached. Scan works apart from this: it takes the first match in list order, not the nearest,
 * and looks at units only when no player fits. The players and units are held by reference, so
 * they must outlive the scanner.
 */
#include "battle/units/targeting/TeamScaner.h"

#include <algorithm>

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/modes/BaseGameMode.h"
#include "battle/units/BattleUnitViewBase.h"
#include "engine/navigation/Navigation.h"

namespace {

bool IsDamageable(const BattleUnitBase& unit) {
  return unit.BattleUnitView() && dynamic_cast<const IDamageableBattleUnit*>(&unit) != nullptr;
}

}  // namespace

TeamScaner::TeamScaner(const IBattleUnitsGameDataProvider& game)
    : TeamScaner(game.BattlePlayersCtrl(), game.ActiveBattleUnits(), game.GameMode().GameModeType()) {}

// Where all fight against all, team numbers are ignored, so two players with the same number are
// still opposed.
bool TeamScaner::AreOpposed(std::int16_t team, std::int16_t otherTeam) const {
  return GameModeTypeUtils::IsAllAgainstAllMode(_gm) || team != otherTeam;
}

bool TeamScaner::ValidateClosestTargetForBattleUnit(const BattleUnitViewBase& view, const Target& target) const {
  const auto unit = target.As<BattleUnitViewBase>();
  // A target that isn't a unit is a player, and he is compared with the owner himself.
  const bool isOwn = unit ? unit->UnitOwner() == view.UnitOwner() : target == view.UnitOwner();
  return target && !target->IsDead() && !isOwn && AreOpposed(target->Team(), view.Team());
}

std::vector<TeamScaner::Target> TeamScaner::GetDistanceSortedActiveTargetsForBattleUnit(
    const BattleUnitViewBase& view) const {
  std::vector<Target> targets;
  for (const PlayerRef& player : _players.Players()) {
    targets.push_back(player.As<Battle::BaseCombatUnit>());
  }
  for (const IBattleUnitsList::UnitRef& unit : _units) {
    if (IsDamageable(*unit)) {
      targets.emplace_back(unit->BattleUnitView());
    }
  }
  // This must come before the sort, whose key dereferences each target: empty entries from the
  // player list are dropped here.
  std::erase_if(targets, [&](const Target& target) { return !ValidateClosestTargetForBattleUnit(view, target); });
  const engine::Vec3 from = view.Owner().Position();
  // Squared lengths give the same order as lengths and spare the root: 3 and 4 metres compare as 9
  // and 16.
  std::ranges::sort(targets, {},
                    [&](const Target& target) { return (target->Owner().Position() - from).SquaredLength(); });
  return targets;
}

TeamScaner::Target TeamScaner::GetClosestTargetForBattleUnit(const BattleUnitViewBase& view) const {
  const std::vector<Target> targets = GetDistanceSortedActiveTargetsForBattleUnit(view);
  return targets.empty() ? nullptr : targets.front();
}

TeamScaner::Target TeamScaner::GetClosestTargetForBattleUnit(const BattleUnitViewBase& view,
                                                             engine::NavigationPath& resultPath) const {
  for (const Target& target : GetDistanceSortedActiveTargetsForBattleUnit(view)) {
    // A path that was found may still stop short of the target, so its status must be complete
    // too. Each try writes to resultPath; when nothing is returned, it may hold what the last
    // failed try left.
    if (engine::Navigation::FindPath(view.Owner().Position(), target->Owner().Position(), resultPath) &&
        resultPath.Status() == engine::PathStatus::Complete) {
      return target;
    }
  }
  return nullptr;
}

int TeamScaner::Scan(const engine::Vec3& pos, float maxSqrDist, const PlayerRef& initiatorPlayer,
                     const BattleUnitBase& unitInitiator) const {
  // The limit is a squared distance and is itself excluded: for a reach of 10 pass 100, and
  // somebody exactly 10 away isn't near.
  const auto isNear = [&](const engine::Vec3& other) { return (other - pos).SquaredLength() < maxSqrDist; };
  for (const PlayerRef& player : _players.Players()) {
    // The initiator must not be empty, since his team and actor number are read.
    if (player && !player->IsDead() && !(player == initiatorPlayer) &&
        AreOpposed(player->Team(), initiatorPlayer->Team()) && isNear(player->Owner().Position())) {
      return player->ActorID();
    }
  }
  for (const IBattleUnitsList::UnitRef& unit : _units) {
    if (unit.get() != &unitInitiator && IsDamageable(*unit) && unit->OwnerActorID() != initiatorPlayer->ActorID() &&
        isNear(unit->CurrentPosition())) {
      return unit->UnitID();
    }
  }
  return -1;
}
