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

// A client takes everybody for a beginner until he is handed a weapon.
void GunGameMode::Greet(const Fighter& player) {
  for (const auto& [actor, fighter] : _match.Fighters()) {
    if (const std::size_t rung = StandingOf(fighter).Rung; rung > 0 && fighter.IsAlive()) {
      _match.TellOwner(player, Event::PickWeapon, _match.Armoury().DescribeHanding(fighter, _ladder[rung].Gun));
    }
  }
}

void GunGameMode::Restrict(Fighter& fighter) const {
  LeaveOnlyKnife(fighter.Carried);
  TakeHeavyThings(fighter.Carried);
  const Weapon& gun = _ladder.at(StandingOf(fighter).Rung).Gun;
  fighter.Carried.Weapons[gun.Slot] = gun;
}

void GunGameMode::MoveTo(Fighter& fighter, std::size_t rung) {
  _standings[fighter.Actor] = {rung};
  LeaveOnlyKnife(fighter.Carried);
  _match.Tell(Event::PickWeapon, _match.Armoury().Hand(fighter, _ladder[rung].Gun));
}

// The clients give a weapon only to the living, and so tell of the fall only now.
void GunGameMode::OnSpawn(Fighter& fighter) {
  if (_fallen.erase(fighter.Actor) > 0) {
    const Weapon& gun = _ladder[StandingOf(fighter).Rung].Gun;
    _match.Tell(Event::PickWeapon, _match.Armoury().DescribeHanding(fighter, gun));
  }
}

void GunGameMode::OnKill(Fighter& killer, Fighter& victim, const Cause& cause) {
  const Weapon* weapon = cause.By == KillerType::Weapon ? killer.Find(cause.ItemId) : nullptr;
  if (const std::size_t fallen = StandingOf(victim).Rung; fallen > 0 && weapon != nullptr && weapon->IsMelee()) {
    _match.Scores().GrantLate(victim, RewardType::GunGameLvlDown);
    _standings[victim.Actor] = {fallen - 1};
    _fallen.insert(victim.Actor);
  }
  Standing& standing = _standings[killer.Actor];
  const Rung& rung = _ladder[standing.Rung];
  if (cause.By != KillerType::Weapon || cause.ItemId != rung.Gun.Id || ++standing.Kills < rung.Kills) {
    return;
  }
  _match.Scores().GrantLate(killer, RewardType::GunGameLvlUp);
  if (standing.Rung + 1 == _ladder.size()) {
    _isTopReached = true;
  } else {
    MoveTo(killer, standing.Rung + 1);
  }
}

}  // namespace server
