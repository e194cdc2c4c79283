/*
 * Leads a killstreak from its launch to its end, with the owner's actor and the type as its key.
 * Launch takes the points and notes the key in _launched; Activate moves it to _running, sets its
 * end and either puts a gun into the owner's hands or sets up a unit. Time, an empty gun, a death
 * or the owner's wish all end in Finish, which tells the clients and undoes what was put on. Who
 * acts hears an answer, the others an event.
 */
#include "server/battle/Killstreaks.h"

#include "server/battle/Match.h"
#include "server/battle/Scores.h"
#include "server/battle/Units.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

using Key = NetworkKillstrikeKey;

// The index is the slot in the loadout, counted from 0. The reference leads into the fighter's own
// loadout, so it must not outlive the entry there.
const Killstreak& Asked(const Request& request) {
  const std::map<int, Killstreak>& carried = request.Actor.Carried.Killstreaks;
  const auto found = carried.find(request.Data.Get<std::uint8_t>(Key::Index));
  if (found == carried.end()) {
    throw Denied("No such killstreak");
  }
  return found->second;
}

}  // namespace

void Killstreaks::Begin() {
  const int pause = _match.Goods().Milliseconds("killstreak time");
  // Without a positive pause, time brings no points.
  if (pause <= 0) {
    return;
  }
  _match.Every(pause, [this] {
    AddPoints(1);
    // The clients add the points themselves on this event, so its number must equal the one given
    // to AddPoints.
    _match.Tell(Event::IncreaseKillstreakScoresByTime, {{Keys::IncreaseKillstreakScoresByTime::ScoresToAdd, Short(1)}});
  });
}

void Killstreaks::AddPoints(int points) {
  for (auto& [actor, fighter] : _match.Fighters()) {
    fighter.Score.KillstreakPoints += points;
  }
}

// The cooldown, and how many a team may have at once, are the clients' affair.
void Killstreaks::Launch(const Request& request) {
  Fighter& owner = request.Actor;
  const Killstreak& streak = Asked(request);
  if (!_match.Rules().MayLaunch()) {
    if (owner.IsBot()) {
      return;
    }
    throw Denied("The round is over");  // a player may not have heard of it yet, and his hands wait for an answer
  }
  // All refusals come before the points are taken, so a denied launch costs nothing. A carried
  // killstreak that runs blocks the launch of every type, others only their own.
  if (owner.Score.KillstreakPoints < streak.Cost) {
    throw Denied("Too few points");
  }
  if (_running.contains({owner.Actor, streak.Type}) || CarriedBy(owner)) {
    throw Denied("Another one runs");
  }
  // The points are spent here and not at the activation; a death in between drops the launch
  // without giving them back.
  owner.Score.KillstreakPoints -= streak.Cost;
  _launched.emplace(owner.Actor, streak.Type);
  Parameters launch{{Key::Index, request.Data.At(Key::Index)}};
  _match.Answer(owner, Operation::LaunchKillstreak, launch);
  // The actor is added after the answer has gone out, so only the others' event names him.
  launch[Key::ActorID] = Byte(owner.Actor);
  _match.TellOthers(owner, Event::LaunchKillstreak, launch);
}

void Killstreaks::Activate(const Request& request) {
  Fighter& owner = request.Actor;
  const Killstreak& streak = Asked(request);
  Vec3 position = owner.Position;
  int rotation = 0;
  request.Data.Read(Key::Position, position);
  request.Data.Read(Key::Rotation, rotation);
  CheckedPlace(position);
  const Whose whose(owner.Actor, streak.Type);
  // The erase comes first, so a launch is used up even if a later test denies it. Two carried ones
  // can be launched before either runs; the last test keeps the second from being put on over the
  // first.
  if (_launched.erase(whose) == 0 || _running.contains(whose) || (streak.IsCarried() && CarriedBy(owner))) {
    throw Denied("It hasn't been launched");
  }

  // The entry must exist before FinishAt looks it up. PutOn needs this very entry and no copy, for
  // it stores the weapon put aside in it.
  Running& running = _running[whose] = {streak};
  FinishAt(whose, streak.Duration);
  Parameters event{{Key::Index, request.Data.At(Key::Index)},
                   {Key::TimeOfFinishingMSec, _match.ServerTime(streak.Duration)}};
  Parameters answer = event;
  // The rewards go into the owner's answer alone; the event was copied before.
  answer[Keys::ActivateKillstreakResponse::Rewards] = _match.Scores().Grant(owner, {RewardType::UseKillstrike});
  _match.Answer(owner, Operation::ActivateKillstreak, answer);
  event[Key::ActorID] = Byte(owner.Actor);
  _match.TellOthers(owner, Event::ActivateKillstreak, event);
  if (streak.IsCarried()) {
    PutOn(owner, running);
  } else {
    _match.Units().SetUp(owner, streak, position, rotation);
  }
}

void Killstreaks::PutOn(Fighter& owner, Running& running) {
  const Weapon& gun = *running.What.Gun;
  // What lay in the gun's slot is kept until TakeOff. An empty slot leaves PutAside empty.
  if (auto old = owner.Carried.Weapons.extract(gun.Slot)) {
    running.PutAside = std::move(old.mapped());
  }
  owner.Carried.Weapons[gun.Slot] = gun;
  owner.Slot = gun.Slot;
  // A reload under way belonged to the weapon he held before.
  owner.Reload = {};
  if (running.What.Health > 0) {
    owner.Health = owner.MaxHealth = running.What.Health;
    _match.Tell(Event::UpdatePlayerEnergy, HealthOf(owner));
  }
}

// Slot isn't touched, so if he still holds the gun's slot, the old weapon is in hand again, or
// none if nothing was put aside.
void Killstreaks::TakeOff(Fighter& owner, const Running& running) {
  const int slot = running.What.Gun->Slot;
  owner.Carried.Weapons.erase(slot);
  if (running.PutAside) {
    owner.Carried.Weapons[slot] = *running.PutAside;
  }
  if (running.What.Health > 0 && owner.IsAlive()) {
    owner.MaxHealth = owner.Carried.Health;
    // What is left above the usual maximum is lost, but nothing is mended: with a maximum of 100,
    // 180 left become 100, and 40 stay 40.
    owner.Health = std::min(owner.Health, owner.MaxHealth);
    _match.Tell(Event::UpdatePlayerEnergy, HealthOf(owner));
  }
}

std::optional<KillStreakType> Killstreaks::CarriedBy(const Fighter& owner) const {
  for (const auto& [whose, running] : _running) {
    if (whose.first == owner.Actor && running.What.IsCarried()) {
      return whose.second;
    }
  }
  return std::nullopt;
}

// ---- their end

void Killstreaks::FinishAt(const Whose& whose, int delay) {
  // Timers aren't called off, so each checks the deadline when it fires. If a run due at 30000 is
  // cut short to 10400 and a new one is due at 42000, the timer of 30000 finds a later deadline
  // and leaves it alone. The key must be running already, or at() throws.
  _running.at(whose).Until = _match.Now() + delay;
  _match.After(delay, [this, whose] {
    if (_running.contains(whose) && _running.at(whose).Until <= _match.Now()) {
      Finish(*_match.Find(whose.first), whose.second);
    }
  });
}

// The owner's client hears of it as an answer: only that reaches the mind of a bot.
void Killstreaks::Finish(Fighter& owner, KillStreakType type) {
  // Taken out before anything is told, so a second call for the same key finds nothing. The
  // extracted node keeps the weapon put aside for TakeOff.
  const auto finished = _running.extract({owner.Actor, type});
  if (!finished) {
    return;
  }
  _match.Units().Dismiss(owner.Actor, type);
  _match.Answer(owner, Operation::FinishKillstreak, {{Key::KillstreakType, Byte(type)}});
  _match.TellOthers(owner, Event::FinishKillstreak,
                    {{Key::ActorID, Byte(owner.Actor)}, {Key::KillstreakType, Byte(type)}});
  if (finished.mapped().What.IsCarried()) {
    TakeOff(owner, finished.mapped());
  }
}

void Killstreaks::GiveUp(const Request& request) {
  const auto type = static_cast<KillStreakType>(request.Data.Get<std::uint8_t>(Key::KillstreakType));
  if (!_running.contains({request.Actor.Actor, type})) {
    throw Denied("It doesn't run");
  }
  Finish(request.Actor, type);
}

void Killstreaks::FinishAll(Fighter& owner) {
  OnDeath(owner);
  // Goes through a copy, because Finish removes entries from _running.
  for (const auto& [whose, running] : std::map(_running)) {
    if (whose.first == owner.Actor) {
      Finish(owner, whose.second);
    }
  }
}

void Killstreaks::OnDeath(Fighter& owner) {
  std::erase_if(_launched, [&owner](const Whose& whose) { return whose.first == owner.Actor; });
  // Finish ignores a key that doesn't run, so None will do when he carries nothing.
  Finish(owner, CarriedBy(owner).value_or(KillStreakType::None));
}

void Killstreaks::OnGunEmpty(Fighter& owner) {
  constexpr int LAST_SHOT = 400;  // is seen to its end
  // Moves the deadline to 400 milliseconds from now; the timer set at the activation then no
  // longer decides. He must be carrying a killstreak, or value() throws.
  FinishAt({owner.Actor, CarriedBy(owner).value()}, LAST_SHOT);
}

Parameters Killstreaks::Describe() const {
  Parameters all;
  for (const auto& [whose, running] : _running) {
    // The outer key is the actor, the inner one the type. The inner table is taken out, extended
    // and put back, so that several of one owner add up.
    Parameters own = all.Has(whose.first) ? all.Get<Parameters>(whose.first) : Parameters();
    Parameters data = running.What.Data;
    data[Key::TimeOfFinishingMSec] = _match.ServerTime(running.Until - _match.Now());
    own[whose.second] = data;
    all[whose.first] = own;
  }
  return all;
}

void Killstreaks::Greet(const Fighter& newcomer) const {
  for (const auto& [actor, type] : _launched) {
    // _launched knows the type but the event wants the slot, so the loadout is searched for it.
    // Find is used without a test: a launch must not outlast its fighter, and FinishAll removes
    // his.
    for (const auto& [slot, streak] : _match.Find(actor)->Carried.Killstreaks) {
      if (streak.Type == type) {
        _match.TellOwner(newcomer, Event::LaunchKillstreak, {{Key::Index, Byte(slot)}, {Key::ActorID, Byte(actor)}});
      }
    }
  }
}

}  // namespace server
