/*
 * Moves the weapons of a battle between each fighter's Carried.Weapons, keyed by slot, and
 * _ground, keyed by drop id; the asker hears of it by an answer, the others by events. Reload
 * books its rounds at once and notes them in the fighter's Reload. Whatever cuts in afterwards
 * either takes them back through InterruptReload or lets them stand by clearing the note. All
 * weapons reach the ground through Lay, which also removes expired drops.
 */
#include "server/battle/Armoury.h"

#include "server/battle/Killstreaks.h"
#include "server/battle/Match.h"
#include "server/battle/modes/Mode.h"

namespace server {
namespace {

// A drop tumbles on the clients, away from where it was let go: off the Port's roof up to 14 m. One takes it from 2 m.
constexpr float REACH = 16;

Parameters SwitchOf(const Fighter& fighter) {
  return {{NetworkWeaponKey::ActorID, Byte(fighter.Actor)}, {NetworkWeaponKey::WeaponSlotIndex, Byte(fighter.Slot)}};
}

}  // namespace

// ---- in the hands

// Without a time of finishing the answer puts the client back to the slot that it names.
void Armoury::Switch(const Request& request) {
  using Key = NetworkWeaponKey;
  Fighter& fighter = request.Actor;
  const int slot = request.Data.Get<std::uint8_t>(Key::WeaponSlotIndex);
  if (!fighter.Carried.Weapons.contains(slot)) {
    return _match.Answer(fighter, Operation::SwitchWeapon, {{Key::WeaponSlotIndex, Byte(fighter.Slot)}});
  }
  // The slot changes before InHand() is asked, so that the drawing time is the new weapon's.
  // InterruptReload goes by the weapon's id, not by the slot.
  fighter.Slot = slot;
  const int end = _match.ServerTime(fighter.InHand()->DrawingTime);
  Parameters answer{{Key::WeaponSlotIndex, Byte(slot)}, {Key::TimeWhenSwitchingWillBeFinished, end}};
  answer.SetIfGiven(Keys::SwitchWeaponResponse::InterruptedReloadingWpnData, InterruptReload(fighter));
  _match.Answer(fighter, Operation::SwitchWeapon, answer);
  Parameters event = SwitchOf(fighter);
  event[Keys::SwitchWeaponEvent::WhenSwitchingWillFinish] = end;
  _match.TellOthers(fighter, Event::SwitchWeapon, event);
}

// Reload has moved the rounds already, so breaking it off moves them back. With 10 of 30 loaded
// and 50 in reserve, Reload makes it 30 and 30; broken off early, it is 10 and 50 again. Gives the
// corrected counts, or none when nothing was taken back.
std::optional<WeaponAmmoData> Armoury::InterruptReload(Fighter& fighter) {
  // A client has its magazine full when it begins to work the bolt, half of which belongs to the reload. Besides, its
  // clock may be a little ahead.
  constexpr int BOLT = 850;
  // Comes to 525 ms: a reload that runs until 10,000 counts as done from 9,475 on and keeps its
  // rounds.
  constexpr int LENIENCE = BOLT / 2 + 100;
  const Fighter::Reloading reload = std::exchange(fighter.Reload, {});
  Weapon* weapon = fighter.Find(reload.WeaponId);
  if (weapon == nullptr || _match.Now() + LENIENCE >= reload.Until) {
    return std::nullopt;
  }
  const int rounds = std::min(reload.Rounds, weapon->Loaded);
  weapon->Loaded -= rounds;
  weapon->Reserve += rounds;
  return WeaponAmmoData{weapon->Id, Short(weapon->Loaded), Short(weapon->Reserve)};
}

void Armoury::Reload(const Request& request) {
  using Key = Keys::ReloadWeapon;
  Fighter& fighter = request.Actor;
  const int id = request.Data.Get<int>(Key::WeaponID);
  Weapon* weapon = fighter.Find(id);
  if (weapon == nullptr) {
    // A bot may have dropped it meanwhile, which is no error.
    return fighter.IsBot() ? _match.Answer(fighter, Operation::ReloadWeapon, {{Key::WeaponID, id}})
                           : throw Denied("No such weapon");
  }
  // The smallest of what fits, what is left and, for a shell loader, one. With 12 of 30 loaded and
  // 10 in reserve it is min(18, 10) = 10, which leaves 22 and 0.
  const int rounds =
      std::min({weapon->Magazine - weapon->Loaded, weapon->Reserve, weapon->ReloadsByShell ? 1 : INT_MAX});
  // Has to be read before the note is overwritten below. The others hear only of the first shell
  // of a row; a shot or a switch empties the note, and a new row begins.
  const bool isNextShell = weapon->ReloadsByShell && fighter.Reload.WeaponId == id;
  weapon->Loaded += rounds;
  weapon->Reserve -= rounds;
  // For a shell loader this holds the latest shell alone, so breaking off takes back one at most
  // and leaves the earlier ones loaded.
  fighter.Reload = {id, rounds, _match.Now() + weapon->ReloadTime};
  _match.Answer(fighter, Operation::ReloadWeapon,
                {{Key::WeaponID, id},
                 {Key::TimeWhenReloadingWillBeFinished, _match.ServerTime(weapon->ReloadTime)},
                 {Key::LoadedAmmo, Short(weapon->Loaded)},
                 {Key::ReservedAmmo, Short(weapon->Reserve)}});
  if (!isNextShell) {
    _match.TellOthers(fighter, Event::ReloadWeapon, {{Key::ActorID, Byte(fighter.Actor)}, {Key::WeaponID, id}});
  }
}

bool Armoury::SpendRound(Fighter& shooter, Weapon& weapon) {
  if (!weapon.IsMelee()) {
    if (weapon.Loaded == 0) {
      return false;
    }
    --weapon.Loaded;
    // A shot lets the reload's rounds stand. If the note stayed, a switch right after it could
    // take them back out of the magazine.
    shooter.Reload = {};
  }
  shooter.ShieldedUntil = 0;
  // Checked after the round is counted, so the last shot itself reports the empty gun.
  if (weapon.IsKillstreak && weapon.Loaded + weapon.Reserve == 0) {
    _match.Killstreaks().OnGunEmpty(shooter);
  }
  return true;
}

// A reload that it cuts short keeps its rounds: the client has them already, and hears of no others.
Parameters Armoury::Hand(Fighter& fighter, const Weapon& weapon) {
  // Whatever was in this slot is overwritten and gone. To put it on the ground, shed it first, as
  // Pick does.
  fighter.Carried.Weapons[weapon.Slot] = weapon;
  fighter.Slot = weapon.Slot;
  fighter.Reload = {};
  return DescribeHanding(fighter, weapon);
}

Parameters Armoury::DescribeHanding(const Fighter& fighter, const Weapon& weapon) const {
  using Key = Keys::PickWeapon;
  return {{Key::ActorID, Byte(fighter.Actor)},
          {Key::WpnData, weapon.Data},
          {Key::WhenPickingWillFinish, _match.ServerTime(weapon.DrawingTime)},
          {Key::LoadedAmmo, Short(weapon.Loaded)},
          {Key::ReservedAmmo, Short(weapon.Reserve)}};
}

// ---- on the ground

Parameters Armoury::Describe(int id, const Lying& drop) const {
  using Key = Keys::DroppedWeapon;
  using Part = TarskWeaponPartKeys;
  std::vector<Parameters> parts;
  for (const Table& part : drop.What.Data.Get<std::vector<Table>>(TarskWeaponKeys::WeaponParts)) {
    parts.push_back({{Part::WeaponPartType, part.At(Part::WeaponPartType)},
                     {Part::WeaponPartSystemName, part.At(Part::WeaponPartSystemName)}});
  }
  // Until is by the match's clock, so the time that remains is what gets converted: with Until at
  // 50,000 and now 42,000, it is the server time 8,000 ms from now.
  return {{Key::DropID, Byte(id)},
          {Key::WpnType, Byte(drop.What.Type)},
          {Key::WpnSlotIndex, Byte(drop.What.Slot)},
          {Key::WpnID, drop.What.Id},
          {Key::WpnParts, parts},
          {Key::TimeWhenDropWillDisappear, _match.ServerTime(drop.Until - _match.Now())},
          {Key::DropTrajectoryData, drop.Where}};
}

Parameters Armoury::DescribeGround() const {
  Parameters drops;
  for (const auto& [id, drop] : _ground) {
    if (_match.Now() < drop.Until) {
      drops[id] = Describe(id, drop);
    }
  }
  return drops;
}

Parameters Armoury::Lay(Weapon weapon, const Pose& pose, int duration) {
  // The clients look only now and then for what has had its time.
  constexpr int LENIENCE = 2000;
  // No timer removes expired drops, so one can still be picked up until a later Lay clears it: one
  // that ended at 10,000 goes with the first Lay after 12,000.
  std::erase_if(_ground, [this](const auto& drop) { return drop.second.Until + LENIENCE < _match.Now(); });
  const int id = NextId(_lastDrop, _ground);
  return Describe(id, _ground[id] = {std::move(weapon), pose, _match.Now() + duration});
}

void Armoury::LayOut(int duration) {
  // The clients toss every weapon forwards and down: tilted so, it falls straight.
  constexpr float DOWN = 45;
  ClearGround();
  for (const Place& place : PlacesOf(_match.Goods(), _match.Settings().Map, "weapon")) {
    Lay(Weapon::Plain(_match.Goods(), static_cast<int>(place.Size)), {place.Position, {DOWN, place.Turn, 0}}, duration);
  }
}

// The reload is taken back first, so that the copy on the ground has the true counts: a gun
// dropped early in a reload from 5 to 30 lies there with 5. The slot is erased last, because
// weapon refers into it.
Parameters Armoury::TakeOff(Fighter& fighter, int slot, const Pose& pose) {
  const Weapon& weapon = fighter.Carried.Weapons.at(slot);
  if (fighter.Reload.WeaponId == weapon.Id) {
    InterruptReload(fighter);
  }
  const Parameters drop = Lay(weapon, pose, _match.Goods().Milliseconds("drop time"));
  fighter.Carried.Weapons.erase(slot);
  return drop;
}

// He hasn't asked for it, so he hears of it like the others.
void Armoury::Shed(Fighter& fighter, int slot) {
  const Pose pose{fighter.Position + Vec3::Up(), {0, fighter.Turn, 0}};
  // fighter.Slot stays as it is, even if it names the emptied slot: Pick fills that again at once,
  // and LetFall is for the dead.
  _match.Tell(Event::DropWeapon, {{Keys::DropWeapon::ActorID, Byte(fighter.Actor)},
                                  {Keys::DropWeapon::DropData, TakeOff(fighter, slot, pose)}});
}

void Armoury::LetFall(Fighter& fighter) {
  const Weapon* held = fighter.InHand();
  if (_match.Rules().DropsWeapons() && held != nullptr && held->CanDrop() && held->Loaded + held->Reserve > 0) {
    Shed(fighter, fighter.Slot);
  }
}

void Armoury::Drop(const Request& request) {
  using Key = Keys::DropWeapon;
  Fighter& fighter = request.Actor;
  const Pose& pose = request.Data.Get<Pose>(Key::DropDirection);
  const int slot = request.Data.Get<std::uint8_t>(Key::WeaponSlotIndex);
  const std::map<int, Weapon>& weapons = fighter.Carried.Weapons;
  // The last weapon can't be dropped, so weapons, which refers to the live map, still has a first
  // entry for the choice below: of slots 1, 2 and 3, dropping 1 from the hand leaves him with 2.
  if (!_match.Rules().DropsWeapons() || !weapons.contains(slot) || !weapons.at(slot).CanDrop() || weapons.size() == 1) {
    throw Denied("It can't be dropped");
  }
  const Parameters drop = TakeOff(fighter, slot, {CheckedPlace(pose.Origin), CheckedPlace(pose.Rotation)});
  _match.Answer(fighter, Operation::DropWeapon, {{Key::DropData, drop}});
  _match.TellOthers(fighter, Event::DropWeapon, {{Key::ActorID, Byte(fighter.Actor)}, {Key::DropData, drop}});
  // His client draws the next one by itself, and may have asked for it already.
  fighter.Slot = fighter.Slot == slot ? weapons.begin()->first : fighter.Slot;
}

void Armoury::Pick(const Request& request) {
  using Key = Keys::PickDroppedWeapon;
  Fighter& fighter = request.Actor;
  const int id = request.Data.Get<std::uint8_t>(Key::DropID);
  if (!_ground.contains(id)) {
    // Another was quicker: an answer without a weapon only takes the drop off his map.
    return _match.Answer(fighter, Operation::PickDroppedWeapon, {{Key::DropID, Byte(id)}});
  }
  // A copy, because the entry doesn't last: Shed may clear it away if it has expired, and it is
  // erased below in any case.
  Weapon weapon = _ground.at(id).What;
  const auto old = fighter.Carried.Weapons.find(weapon.Slot);
  const bool isTaken = old != fighter.Carried.Weapons.end();
  if ((_ground.at(id).Where.Origin - fighter.Position).Length() > REACH || (isTaken && old->second.IsKillstreak)) {
    throw Denied("It can't be picked up");
  }
  if (isTaken && old->second.CanDrop()) {
    Shed(fighter, weapon.Slot);
  }
  _ground.erase(id);
  // Set before Hand copies the weapon into the slot, since Greet finds picked weapons by it.
  weapon.IsPicked = true;
  Hand(fighter, weapon);
  _match.Answer(fighter, Operation::PickDroppedWeapon,
                {{Key::DropID, Byte(id)},
                 {Key::PickedWeaponData, weapon.Data},
                 {Key::LoadedAmmo, Short(weapon.Loaded)},
                 {Key::ReservedAmmo, Short(weapon.Reserve)}});
  _match.TellOthers(
      fighter, Event::PickDroppedWeapon,
      {{Key::ActorID, Byte(fighter.Actor)}, {Key::DropID, Byte(id)}, {Key::PickedWeaponData, weapon.Data}});
}

void Armoury::Greet(const Fighter& player) {
  using Key = Keys::DroppedPickedWeaponsState;
  Parameters picked;
  for (const auto& [actor, fighter] : _match.Fighters()) {
    Parameters weapons;
    for (const auto& [slot, weapon] : fighter.Carried.Weapons) {
      if (weapon.IsPicked && fighter.IsAlive()) {
        weapons[slot] = weapon.Data;
        // Stored anew with each picked weapon, so the last table is complete, and who has picked
        // up nothing gets no entry.
        picked[actor] = weapons;
      }
    }
  }
  _match.TellOwner(player, Event::DroppedPickedWeaponsStateEvent,
                   {{Key::DroppedWeaponsData, DescribeGround()}, {Key::PickedWeaponsData, picked}});
  // Without a time of finishing, since these weapons are in hand already.
  for (const auto& [actor, fighter] : _match.Fighters()) {
    if (fighter.IsAlive()) {
      _match.TellOwner(player, Event::SwitchWeapon, SwitchOf(fighter));
    }
  }
}

}  // namespace server
