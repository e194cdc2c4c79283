/*
 * Runs what fighters send into the battle: grenades, rockets and the units of killstreaks. All are
 * kept by id from Add until Destroy or RemoveIf takes them out. Their clients report moves, shots
 * and blows; each report goes through Asked, which finds the unit and checks whose it is, then
 * through limits on what the unit still has left. Damage is dealt by a Volley, which is settled
 * after the shot or blow has been told. A grenade is primed, thrown, blows once or several times,
 * and ends when its client gives it up or its time runs out.
 */
#include "server/battle/Units.h"

#include "network/realtime/battle/WireTypes.h"
#include "server/battle/Armoury.h"
#include "server/battle/Killstreaks.h"
#include "server/battle/Match.h"

namespace server {
namespace {

using Key = BattleUnitParametrKeys;
using Points = std::vector<Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData>;
using TurningPoints = std::vector<Vexil::Network::Nexar::Battle::DataContract::TrajectoryTransformData>;

// After this, what flies is taken away even when its client has said nothing.
constexpr int LONGEST_FLIGHT = 15'000;
constexpr std::size_t MOST_POINTS = 256;
constexpr std::size_t MOST_TARGETS = 64;

// Gives back the flight it was given, so the result lives no longer than the argument. That it
// isn't empty matters later: AddFlying takes the first point as the unit's position.
const Points& Checked(const Points& flight) {
  if (flight.empty() || flight.size() > MOST_POINTS) {
    throw Denied("No such flight");
  }
  for (const auto& point : flight) {
    // Called for its check; the result isn't needed.
    CheckedPlace(point.Position);
  }
  return flight;
}

// Every kind of grenade can follow points, so those of a flight with turns are told as well.
Parameters FlightOf(const Parameters& thrown) {
  using Thrown = Keys::ThrowGrenadeBattleUnit;
  const TurningPoints* turning = thrown.Find<TurningPoints>(Thrown::MoveTrajectoryTransforms);
  if (turning == nullptr) {
    return {{Key::MoveTrajectoryPoints, Checked(thrown.Get<Points>(Thrown::MoveTrajectoryPoints))}};
  }
  Points points;
  // The plain points are made from the turning ones, without the rotation, and both lists go out
  // together.
  for (const auto& point : *turning) {
    points.push_back({point.Position, point.Timestamp});
  }
  return {{Key::MoveTrajectoryPoints, Checked(points)}, {Key::MoveTrajectoryTransforms, *turning}};
}

Grenade& GrenadeIn(Fighter& fighter, int slot) {
  const auto found = fighter.Carried.Grenades.find(slot);
  // A slot that is still there but used up is refused like one that never was.
  if (found == fighter.Carried.Grenades.end() || found->second.Left == 0) {
    throw Denied("No such grenade");
  }
  return found->second;
}

BattleUnitType UnitOf(KillStreakType streak) {
  switch (streak) {
    case KillStreakType::Turret:
      return BattleUnitType::Turret;
    case KillStreakType::HelicopterTurret:
      return BattleUnitType::Copter;
    case KillStreakType::RCBombCar:
      return BattleUnitType::RadioCar;
    default:
      // SetUp takes None as the sign that this killstreak has no unit.
      return BattleUnitType::None;
  }
}

}  // namespace

// ---- coming and going

Parameters Units::Describe(const Unit& unit) {
  // A copy, because the values added here change during the unit's life while Data stays as it was
  // set up.
  Parameters data = unit.Data;
  data[Key::UnitID] = Byte(unit.Id);
  data[Key::OwnerActorID] = Byte(unit.Owner);
  data[Key::UnitType] = Byte(unit.Type);
  data[Key::CurrentUnitPosition] = unit.Position;
  data[Key::CurrentUnitRotation] = unit.Rotation;
  // A unit without a maximum has no health to show.
  if (unit.MaxHealth > 0) {
    data[Key::UnitHealth] = Short(unit.Health);
    data[Key::UnitMaxHealth] = Short(unit.MaxHealth);
  }
  return data;
}

std::vector<Parameters> Units::Describe() const {
  std::vector<Parameters> all;
  for (const auto& [id, unit] : _units) {
    // A newcomer would wait in vain for the blow of what has blown.
    if (!unit.HasBlown()) {
      all.push_back(Describe(unit));
    }
  }
  return all;
}

Units::Unit& Units::Add(Unit unit) {
  unit.Id = NextId(_lastId, _units);
  // An id can be given again once its unit is gone, a serial isn't. Whoever comes back later to a
  // unit has to compare both.
  unit.Serial = ++_serial;
  _match.Tell(Event::BattleUnitAdded, Describe(unit));
  return _units[unit.Id] = std::move(unit);
}

void Units::AddFlying(Unit flying, int lifetime) {
  flying.Position = flying.Data.Get<Points>(Key::MoveTrajectoryPoints).front().Position;
  const Unit& unit = Add(std::move(flying));
  // Captures the numbers and not the unit, which may be gone by then. If unit 7 has ended and
  // another has become 7, the serials differ and the timer does nothing.
  _match.After(lifetime, [this, id = unit.Id, serial = unit.Serial] {
    if (_units.contains(id) && _units.at(id).Serial == serial) {
      Destroy(id, DestroyReason::Timeout);
    }
  });
}

void Units::SetUp(const Fighter& owner, const Killstreak& streak, const Vec3& position, int rotation) {
  Unit unit{.Owner = owner.Actor,
            .Type = UnitOf(streak.Type),
            .Position = position,
            .Rotation = rotation,
            .ItemId = streak.Id,
            .Streak = streak.Type,
            .Health = streak.Health,
            .MaxHealth = streak.Health,
            .Damage = streak.Damage,
            .Radius = streak.Range};
  if (unit.Type == BattleUnitType::None) {
    return;
  }
  // A unit with a gun lives by its rounds and gets no blow; one without gets a single blow and a
  // speed to drive there.
  if (streak.Gun) {
    unit.Rounds = streak.Gun->Rounds;
    unit.Data = {{Key::UnitWeaponData, streak.Gun->Data}};
  } else {
    unit.Blows = 1;
    unit.Data = {{Key::MoveSpeed, streak.Speed}, {Key::BlowRadius, streak.Range}};
  }
  Add(std::move(unit));
}

// A killstreak ends with its unit.
void Units::Destroy(int id, DestroyReason reason) {
  // Taken out before anyone is told, so a second call for the same id does nothing and a
  // killstreak isn't finished twice. The owner must still be in the match, as he is looked up
  // without a check.
  if (const auto gone = _units.extract(id)) {
    _match.Tell(Event::BattleUnitDestroyed,
                {{Key::UnitID, Byte(id)}, {Keys::BattleUnitDestroyed::DestroyReason, Byte(reason)}});
    _match.Killstreaks().Finish(*_match.Find(gone.mapped().Owner), gone.mapped().Streak);
  }
}

void Units::Dismiss(int owner, KillStreakType streak) {
  const auto isIt = [&](const auto& one) { return one.second.Owner == owner && one.second.Streak == streak; };
  // Ends one unit, the first that fits.
  if (const auto found = std::ranges::find_if(_units, isIt); found != _units.end()) {
    Destroy(found->first, DestroyReason::Timeout);
  }
}

void Units::RemoveIf(const std::function<bool(const Unit&)>& isMeant) {
  // Unlike Destroy this sends the event for a removal and leaves the killstreak alone. The
  // condition mustn't change the units, since they are being walked through.
  std::erase_if(_units, [&](const auto& one) {
    const bool isGone = isMeant(one.second);
    if (isGone) {
      _match.Tell(Event::BattleUnitRemoved, {{Key::UnitID, Byte(one.first)}});
    }
    return isGone;
  });
}

void Units::RemoveAll(int owner) {
  RemoveIf([owner](const Unit& unit) { return unit.Owner == owner; });
}

void Units::RemoveBlown() {
  RemoveIf(&Unit::HasBlown);
}

int Units::Hurt(int id, const Fighter& attacker, int damage) {
  const auto found = _units.find(id);
  // A unit that is gone, or one of the attacker's own side, loses nothing.
  if (found == _units.end() || !_match.AreEnemies(attacker, *_match.Find(found->second.Owner))) {
    return 0;
  }
  // Gives back what was really lost: 50 damage to a unit with 30 health is 30. At 0 it still
  // stands until ClearWrecks takes it.
  const int loss = std::min(damage, found->second.Health);
  found->second.Health -= loss;
  return loss;
}

void Units::ClearWrecks() {
  const auto isWreck = [](const auto& one) { return one.second.MaxHealth > 0 && one.second.Health == 0; };
  // Searches from the beginning after each wreck, because Destroy removes the element that was
  // found and finishing a killstreak may touch the units as well.
  for (auto wreck = _units.end(); (wreck = std::ranges::find_if(_units, isWreck)) != _units.end();) {
    Destroy(wreck->first, DestroyReason::Killed);
  }
}

std::optional<Vec3> Units::PlaceOf(int id) const {
  return _units.contains(id) ? std::optional(_units.at(id).Position) : std::nullopt;
}

// ---- grenades and rockets

void Units::PrimeGrenade(const Request& request) {
  using Launch = Keys::LaunchGrenadeBattleUnit;
  Fighter& thrower = request.Actor;
  const std::uint8_t slot = request.Data.Get<std::uint8_t>(Launch::GrenadeSlotIndex);
  // Called for its check alone. The grenade is counted off when it is thrown, not here.
  GrenadeIn(thrower, slot);
  thrower.Primed = slot;
  _match.Answer(thrower, Operation::LaunchGrenadeBattleUnit, {{Launch::GrenadeSlotIndex, slot}});
  _match.TellOthers(thrower, Event::LaunchGrenadeBattleUnit,
                    {{Launch::ActorID, Byte(thrower.Actor)}, {Launch::GrenadeSlotIndex, slot}});
}

// Who dies with the pin out still lets it fall.
void Units::ThrowGrenade(const Request& request) {
  using Thrown = Keys::ThrowGrenadeBattleUnit;
  Fighter& thrower = request.Actor;
  const std::uint8_t slot = request.Data.Get<std::uint8_t>(Thrown::GrenadeSlotIndex);
  // Without a primed grenade this differs from any slot, so a second throw of the same one ends
  // here too. A living thrower is refused, while the late message of a dead one is dropped in
  // silence.
  if (thrower.Primed != slot) {
    return thrower.IsAlive() ? throw Denied("The grenade isn't in hand") : void();
  }
  Grenade& grenade = GrenadeIn(thrower, slot);
  // The unit is built completely before anything is counted off: a request that lacks something
  // throws up to here and costs no grenade.
  Unit unit{.Owner = thrower.Actor,
            .Type = BattleUnitType::Grenade,
            .Data = FlightOf(request.Data),
            .Rotation = request.Data.Get<int>(Thrown::Rotation),
            .ItemId = grenade.Id,
            .Grenade = grenade.Type,
            .Damage = grenade.Damage,
            .Radius = grenade.Radius,
            .Blows = grenade.Blows,
            .Interval = grenade.Interval};
  unit.Data[Key::TimeToBlow] = request.Data.Get<int>(Thrown::TimeToBlow);
  unit.Data[Key::GrenadeSlotIndex] = slot;
  unit.Data[Key::GrenadeID] = Short(grenade.Id);
  unit.Data[Key::BlowNormal] = Vec3::Up();

  --grenade.Left;
  thrower.Primed.reset();
  // Throwing ends the protection after a spawn.
  thrower.ShieldedUntil = 0;
  const int used = ++thrower.Score.Record.Grenades[grenade.Id];
  _match.Answer(thrower, Operation::ThrowGrenadeBattleUnit,
                {{Thrown::GrenadeID, Short(grenade.Id)},
                 {Thrown::GrenadeSlotIndex, slot},
                 {Thrown::GrenadeUsedCount, Short(used)}});
  // Twice the time of its blows is added to the flight: 5 blows with 1000 between them make 15000
  // + 10000 = 25000. Taken from the grenade, as the unit is being moved away in the same call.
  AddFlying(std::move(unit), LONGEST_FLIGHT + 2 * grenade.Blows * grenade.Interval);
}

void Units::FireRocket(const Request& request) {
  using Fired = Keys::SpecialShot;
  Fighter& shooter = request.Actor;
  const std::uint8_t type = request.Data.Get<std::uint8_t>(Fired::WeaponType);
  if (type != Byte(WeaponType::ROCKET_LAUNCHER)) {
    throw Denied("No such shot");
  }
  // Read and checked before the round is spent, so a bad request doesn't cost one.
  Unit unit{.Owner = shooter.Actor,
            .Type = BattleUnitType::Rocket,
            .Data = {{Key::MoveTrajectoryPoints, Checked(request.Data.Get<Points>(Fired::Trajectory))},
                     // The client sends the direction of its shot.
                     {Key::BlowNormal, -CheckedPlace(request.Data.Get<Vec3>(Fired::Normal)).Normalised()}},
            .Rotation = request.Data.Get<int>(Fired::Rotation),
            .Blows = 1};
  Weapon* launcher = shooter.Find(WeaponType::ROCKET_LAUNCHER);
  // Without a launcher or a round nothing happens and nobody is told. What the rocket does comes
  // from the launcher, not from the request.
  if (launcher != nullptr && _match.Armoury().SpendRound(shooter, *launcher)) {
    unit.Data[Key::UnitWeaponData] = launcher->Data;
    unit.ItemId = launcher->Id;
    unit.Damage = launcher->Damage;
    unit.Radius = launcher->Range;
    _match.Tell(Event::SpecialShot, {{Fired::ActorID, Byte(shooter.Actor)}, {Fired::WeaponType, type}});
    AddFlying(std::move(unit), LONGEST_FLIGHT);
  }
}

// ---- what their clients report

// The moves and shots of a bot's unit come without the bot's number.
Units::Unit* Units::Asked(const Request& request) {
  const auto found = _units.find(request.Data.Get<std::uint8_t>(Key::UnitID));
  if (found == _units.end()) {
    // A report can arrive after its unit has ended; the callers pass over it without an error.
    return nullptr;
  }
  // Compares the clients behind the two fighters and not the fighters, so a client may speak for
  // the units of its bots.
  if (_match.Find(found->second.Owner)->Owner != request.Actor.Owner) {
    throw Denied("Not this client's unit");
  }
  return &found->second;
}

Cause Units::CauseOf(const Unit& unit) const {
  const bool hasGun = unit.Type == BattleUnitType::Turret || unit.Type == BattleUnitType::Copter;
  return {unit.Owner, KillerType::BattleUnit, Byte(unit.Type), unit.ItemId, unit.Position, !hasGun};
}

void Units::Move(const Request& request) {
  // A lost move doesn't matter, as the next one brings the place again.
  constexpr bool IS_RELIABLE = false;
  Unit* unit = Asked(request);
  if (unit == nullptr) {
    return;
  }
  Parameters event{{Key::ActorID, Byte(unit->Owner)},
                   {Key::UnitID, Byte(unit->Id)},
                   {Key::MoveTimestamp, request.Data.Get<int>(Key::MoveTimestamp)}};
  // Place and rotation may come alone or together. What is missing stays as it was and isn't
  // passed on.
  if (const Vec3* position = request.Data.Find<Vec3>(Key::CurrentUnitPosition)) {
    event[Key::CurrentUnitPosition] = unit->Position = CheckedPlace(*position);
  }
  if (request.Data.Read(Key::CurrentUnitRotation, unit->Rotation)) {
    event[Key::CurrentUnitRotation] = unit->Rotation;
  }
  _match.TellOthers(request.Actor, Event::BattleUnitMove, event, IS_RELIABLE);
}

void Units::Shoot(const Request& request) {
  Unit* unit = Asked(request);
  if (unit == nullptr) {
    return;
  }
  // Rounds come from the gun of a killstreak, so a unit set up without one is refused here.
  if (unit->Rounds == 0) {
    throw Denied("It can't shoot");
  }
  Parameters event{{Key::UnitID, Byte(unit->Id)},
                   {Key::ActorID, Byte(unit->Owner)},
                   {Key::ShotWeaponType, request.Data.Get<std::uint8_t>(Key::ShotWeaponType)}};
  for (const Key place : {Key::ShotOrigin, Key::ShotHitPoint, Key::ShotHitNormal}) {
    event[place] = CheckedPlace(request.Data.Get<Vec3>(place));
  }
  Volley volley(_match, CauseOf(*unit));
  // A shot that hits nobody is told as well. The target goes into the event after Hit has dealt
  // with it, so the clients see the outcome.
  if (BattleUnitShotTarget hit; request.Data.Read(Key::ShotTarget, hit)) {
    volley.Hit(hit, unit->Damage);
    event[Key::ShotTarget] = hit;
  }
  _match.Tell(Event::BattleUnitShot, event);
  // The unit is gone after this and mustn't be used any more; the volley has its own copy of the
  // cause.
  if (--unit->Rounds == 0) {
    Destroy(unit->Id, DestroyReason::HasNoAmmo);
  }
  volley.Settle();
}

// What the blow itself costs a target.
void Units::Reach(const Unit& unit, Volley& volley, BattleUnitShotTarget& hit) {
  // What blows again and again does its plain damage each time. A single blow also hands over its
  // radius.
  if (unit.Interval > 0) {
    volley.Hit(hit, unit.Damage);
  } else {
    volley.Blast(hit, unit.Damage, unit.Radius);
  }
}

// What it does to the target besides.
void Units::AfterReach(const Unit& unit, const BattleUnitShotTarget& hit) {
  constexpr std::uint8_t FACING = 32;  // in place of a part of the body
  if (hit.TargetType == ShotTargetType::BATTLE_UNIT) {
    const bool isCloud = unit.Grenade == GrenadeType::Smoke || unit.Grenade == GrenadeType::Toxic;
    // Smoke and toxic clouds put out a fire that they reach. It is looked up again because the
    // number comes from a client and the fire may have ended since.
    if (isCloud && _units.contains(hit.TargetID) && _units.at(hit.TargetID).Grenade == GrenadeType::Fire) {
      Destroy(hit.TargetID, DestroyReason::SuppressedByOtherUnit);
    }
    return;
  }
  Fighter* victim = hit.TargetType == ShotTargetType::PLAYER ? _match.Find(hit.TargetID) : nullptr;
  if (victim == nullptr) {
    return;
  }
  // Fire and poison stay on a victim only if the blow has cost him something. A flashbang blinds
  // without any damage.
  const bool isHurt = hit.HealthDamage + hit.EnergyDamage > 0;
  if (unit.Grenade == GrenadeType::Flashbang) {
    const bool isFacing = hit.HitZone == FACING;
    // Who looks at it is blinded for 2500 with strength 100, others for 1000 with 60.
    _match.Combat().Afflict(*victim, {ImpactType::Blindness, isFacing ? 2500 : 1000, 0, isFacing ? 100 : 60});
  } else if (unit.Grenade == GrenadeType::Fire && isHurt) {
    _match.Combat().Afflict(*victim, {ImpactType::Fire, 1500, unit.Damage / 4, 100, CauseOf(unit)});
  } else if (unit.Grenade == GrenadeType::Toxic && isHurt) {
    _match.Combat().Afflict(*victim, {ImpactType::Poison, 4000, unit.Damage / 4, 100, CauseOf(unit)});
  }
}

void Units::Blow(const Request& request) {
  using Blown = Keys::BattleUnitBlow;
  Unit* blowing = Asked(request);
  if (blowing == nullptr) {
    return;
  }
  std::vector<BattleUnitShotTarget> hits;
  request.Data.Read(Key::ShotTarget, hits);
  // No blow is left, or the unit never had one. The limit on targets is checked before any of them
  // is worked on.
  if (blowing->Blows == 0 || hits.size() > MOST_TARGETS) {
    throw Denied("It can't blow");
  }
  // The place is read before the blow is counted off, so a request without one costs nothing.
  blowing->Position = CheckedPlace(request.Data.Get<Vec3>(Key::ShotHitPoint));
  --blowing->Blows;
  const Unit unit = *blowing;  // what follows may end it

  std::set<std::pair<ShotTargetType, int>> reached;
  // Each target counts once, however often the client names it; the first mention stays.
  std::erase_if(hits, [&reached](const auto& hit) { return !reached.emplace(hit.TargetType, hit.TargetID).second; });
  Volley volley(_match, CauseOf(unit));
  for (BattleUnitShotTarget& hit : hits) {
    Reach(unit, volley, hit);
  }
  Parameters blow{{Blown::UnitID, Byte(unit.Id)}, {Blown::HitPoint, unit.Position}, {Blown::ShotTargets, hits}};
  // The copy already has this blow taken off, so a time for the next is told only while some are
  // left.
  if (unit.Blows > 0) {
    blow[Blown::NextTimeToBlow] = _match.ServerTime(unit.Interval);
  }
  const Fighter& owner = *_match.Find(unit.Owner);
  // The owner's answer goes out before his number is added, which only the others get.
  _match.Answer(owner, Operation::BattleUnitBlow, blow);
  blow[Blown::ActorID] = Byte(unit.Owner);
  _match.TellOthers(owner, Event::BattleUnitBlow, blow);
  volley.Settle();
  // After Settle, so that lasting effects come on top of the damage that is already dealt.
  for (const BattleUnitShotTarget& hit : hits) {
    AfterReach(unit, hit);
  }
  // Grenades and rockets give up by themselves.
  if (unit.Type == BattleUnitType::RadioCar) {
    // Goes by the id in the copy; if the unit has ended in the meantime, nothing happens.
    Destroy(unit.Id, DestroyReason::SelfBlown);
  }
}

void Units::GiveUp(const Request& request) {
  if (const Unit* unit = Asked(request)) {
    Destroy(unit->Id, DestroyReason::Self);
  }
}

}  // namespace server
