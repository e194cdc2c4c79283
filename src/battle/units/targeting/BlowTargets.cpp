/*
 * Gathers the players and units within a radius of one point into a list of shot targets, the
 * third value of each entry being 0. A caller chains the Add calls that suit its kind of blow and
 * then reads the list. The calls append to the same list and don't look for duplicates, so the
 * same call made twice lists its targets twice. The source and the game data are held by reference
 * and must outlive this object.
 */
#include "battle/units/targeting/BlowTargets.h"

#include "battle/avatar/players/IBattlePlayer.h"
#include "battle/core/IBattlePlayersList.h"
#include "battle/core/IPlayersRelationshipsController.h"
#include "battle/units/BattleUnitViewBase.h"

using PlayerRef = BattleUnitBase::PlayerRef;

BlowTargets::BlowTargets(const BattleUnitBase& source, const PlayerRef& owner, const IBattleUnitsGameDataProvider& game,
                         const engine::Vec3& point, float radius)
    : _source(source), _owner(owner), _game(game), _point(point), _radius(radius) {}

// At a radius of 5, somebody exactly 5 away is reached with Edge::In and missed with Edge::Out.
bool BlowTargets::Reaches(const engine::Vec3& position, Edge edge) const {
  const float distance = engine::Distance(_point, position);
  return edge == Edge::In ? distance <= _radius : distance < _radius;
}

std::vector<PlayerRef> BlowTargets::PlayersInReach(Edge edge) const {
  std::vector<PlayerRef> players;
  for (const PlayerRef& player : _game.BattlePlayersCtrl().Players()) {
    // The owner is let in by name, as the enemy check alone needn't cover him: his own blow can
    // reach him.
    if (player && !player->IsDead() &&
        (player == _owner || _game.PlayersRelationshipsController().ArePlayersEnemies(_owner, player)) &&
        Reaches(player->Owner().Position() + EYE_OFFSET, edge)) {
      players.push_back(player);
    }
  }
  return players;
}

BlowTargets& BlowTargets::AddPlayers(Edge edge) {
  for (const PlayerRef& player : PlayersInReach(edge)) {
    _targets.emplace_back(player->ActorID(), ShotTargetType::PLAYER, 0);
  }
  return *this;
}

// Ownership goes by actor number, so the owner's other units count even where the relationship
// check wouldn't call them enemies.
bool BlowTargets::IsOwnOrHostile(const BattleUnitBase& unit) const {
  return unit.OwnerActorID() == _source.OwnerActorID() ||
         _game.PlayersRelationshipsController().AreEnemies(_source.BattleUnitView(), unit.BattleUnitView());
}

// A unit can still be active when its owner is no longer among the battle's players.
bool BlowTargets::IsOwnerInBattle(const BattleUnitBase& unit) const {
  return static_cast<bool>(_game.BattlePlayersCtrl().GetPlayer(unit.OwnerActorID()));
}

BlowTargets& BlowTargets::AddUnits(Edge edge, const UnitFilter& fits) {
  for (const IBattleUnitsList::UnitRef& unit : _game.ActiveBattleUnits()) {
    // The view is checked before the filter runs, because IsOwnOrHostile hands it to the
    // relationship check. The source never lists itself.
    if (unit.get() != &_source && unit->BattleUnitView() && fits(*unit) && Reaches(unit->CurrentPosition(), edge)) {
      _targets.emplace_back(unit->UnitID(), ShotTargetType::BATTLE_UNIT, 0);
    }
  }
  return *this;
}

BlowTargets& BlowTargets::AddDamageableUnits() {
  // Being damageable is a matter of the unit's class, not of its type value, hence the cast.
  return AddUnits(Edge::Out, [this](const BattleUnitBase& unit) {
    return dynamic_cast<const IDamageableBattleUnit*>(&unit) != nullptr && IsOwnOrHostile(unit);
  });
}

BlowTargets& BlowTargets::AddUnitsThatBurn() {
  return AddUnits(Edge::In, [this](const BattleUnitBase& unit) {
    return (unit.Type() == BattleUnitType::Turret || unit.Type() == BattleUnitType::RadioCar) &&
           IsOwnerInBattle(unit) && IsOwnOrHostile(unit);
  });
}

BlowTargets& BlowTargets::AddFireGrenades() {
  // Ownership isn't compared here: a grenade of any player fits while he is in the battle.
  return AddUnits(Edge::In, [this](const BattleUnitBase& unit) {
    const auto* grenade = dynamic_cast<const IGrenadeBattleUnit*>(&unit);
    return grenade != nullptr && grenade->GrenadeType() == GrenadeType::Fire && IsOwnerInBattle(unit);
  });
}
