/*
 * Moves fighters up and down a ladder of weapons read from the goods, and keeps each one's rung
 * and kills in _standings. OnKill does the counting: enough kills with the rung's gun hand over
 * the next one at once, while a stabbed victim gets his lower gun through Restrict. OnSpawn and
 * Greet bring the news to clients that don't know a fighter's rung yet.
 */
#include "server/battle/modes/GunGameMode.h"

#include "server/battle/Armoury.h"
#include "server/battle/Match.h"
#include "server/battle/Scores.h"

namespace server {

GunGameMode::GunGameMode(Match& match) : Mode(match) {
  for (const Json& step : match.Goods().List("gun game")) {
    _ladder.push_back({Weapon::Plain(match.Goods(), step["w"]), step["k"]});
  }
}

GunGameMode::Standing GunGameMode::StandingOf(const Fighter& fighter) const {
  return _standings.contains(fighter.Actor) ? _standings.at(fighter.Actor) : Standing();
}

// A client takes everybody for a beginner until he is handed a weapon, which it gives only to the living.
void GunGameMode::Greet(const Fighter& player) {
  for (const auto& [actor, fighter] : _match.Fighters()) {
    if (!fighter.IsAlive()) {
      // OnSpawn makes up for it when this fighter comes to life.
      _unmet[actor].insert(player.Actor);
    } else if (StandingOf(fighter).Rung > 0) {
      _match.TellOwner(player, Event::PickWeapon, DescribeRung(fighter));
    }
  }
}

Parameters GunGameMode::DescribeRung(const Fighter& fighter) const {
  return _match.Armoury().DescribeHanding(fighter, _ladder[StandingOf(fighter).Rung].Gun);
}

void GunGameMode::Restrict(Fighter& fighter) const {
  LeaveOnlyKnife(fighter.Carried);
  TakeHeavyThings(fighter.Carried);
  const Weapon& gun = _ladder.at(StandingOf(fighter).Rung).Gun;
  // Comes after the kit is stripped, or it would be taken away again. A gun of the knife's slot
  // replaces the blade.
  fighter.Carried.Weapons[gun.Slot] = gun;
}

void GunGameMode::MoveTo(Fighter& fighter, std::size_t rung) {
  // Only the rung is given, so the kills start again from 0.
  _standings[fighter.Actor] = {rung};
  LeaveOnlyKnife(fighter.Carried);
  _match.Tell(Event::PickWeapon, _match.Armoury().Hand(fighter, _ladder[rung].Gun));
}

// Who hears of a rung counts its kills anew, so only those hear of it who don't know it.
void GunGameMode::OnSpawn(Fighter& fighter) {
  const std::set<int> unmet = std::exchange(_unmet[fighter.Actor], {});
  // After a fall everybody is told, even of rung 0, and that covers the unmet too. Otherwise a
  // beginner needs no telling.
  if (_fallen.erase(fighter.Actor) > 0) {
    return _match.Tell(Event::PickWeapon, DescribeRung(fighter));
  }
  for (const int actor : unmet) {
    if (const Fighter* player = _match.Find(actor); player != nullptr && StandingOf(fighter).Rung > 0) {
      _match.TellOwner(*player, Event::PickWeapon, DescribeRung(fighter));
    }
  }
}

void GunGameMode::OnKill(Fighter& killer, Fighter& victim, const Cause& cause) {
  const Weapon* weapon = cause.By == KillerType::Weapon ? killer.Find(cause.ItemId) : nullptr;
  // From rung 3 with 2 kills he falls to rung 2 with none; nobody falls below rung 0. He is dead
  // now, so _fallen keeps the news for his next spawn.
  if (const std::size_t fallen = StandingOf(victim).Rung; fallen > 0 && weapon != nullptr && weapon->IsMelee()) {
    _match.Scores().GrantLate(victim, RewardType::GunGameLvlDown);
    _standings[victim.Actor] = {fallen - 1};
    _fallen.insert(victim.Actor);
  }
  Standing& standing = _standings[killer.Actor];
  const Rung& rung = _ladder[standing.Rung];
  // A quick stab with the gun in hand counts too, as on the clients.
  const Weapon* held = killer.InHand();
  const bool isWithGun = cause.ItemId == rung.Gun.Id || (held != nullptr && held->Id == rung.Gun.Id);
  // The count goes up only if both tests before it let the kill through. On a rung of 2 kills the
  // first one returns here, and the second climbs.
  if (cause.By != KillerType::Weapon || !isWithGun || ++standing.Kills < rung.Kills) {
    return;
  }
  _match.Scores().GrantLate(killer, RewardType::GunGameLvlUp);
  // There is no rung above to move to, so IsDecided learns of the win by the flag.
  if (standing.Rung + 1 == _ladder.size()) {
    _isTopReached = true;
  } else {
    MoveTo(killer, standing.Rung + 1);
  }
}

}  // namespace server
