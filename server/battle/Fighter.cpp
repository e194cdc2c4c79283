/*
 * Finds the weapon that is meant and packs a fighter's state into the tables that the clients
 * read. Profile and SpawnData draw on the loadout and the spawned kit, Profile on the looks too,
 * so these must be filled in before. Results starts from the table of RunningScore and adds what
 * the end of a battle needs. LooksOf gathers the looks and asks LeagueOf for the league among
 * them.
 */
#include "server/battle/Fighter.h"

namespace server {
namespace {

using Key = TarskGameKeys;

// How far hits push, by the weapon.
Table PushesOf(const Catalogue& goods) {
  using PushKey = Keys::ShotForce;
  constexpr float IN_THE_AIR = 0.5f;
  Table forces;
  for (const Json& row : goods.List("pushes")) {
    forces[row["type"].get<std::uint8_t>()] = row["force"].get<float>();
  }
  return {{PushKey::AirMultiplier, IN_THE_AIR}, {PushKey::Forces, forces}};
}

// A key that both tables have ends with the value of the second, so the order of merges decides
// what the clients see.
void Merge(Table& into, const Table& more) {
  for (const auto& [key, value] : more) {
    into[key] = value;
  }
}

// The weapon in hand is tried first, then the slots in rising order. The pointer leads into
// Carried.Weapons and is good only while that entry stays there.
template <class Test>
Weapon* FindWeapon(Fighter& fighter, Test test) {
  if (Weapon* held = fighter.InHand(); held != nullptr && test(*held)) {
    return held;
  }
  for (auto& [slot, weapon] : fighter.Carried.Weapons) {
    if (test(weapon)) {
      return &weapon;
    }
  }
  return nullptr;
}

}  // namespace

Weapon* Fighter::InHand() {
  const auto found = Carried.Weapons.find(Slot);
  return found == Carried.Weapons.end() ? nullptr : &found->second;
}

Weapon* Fighter::Find(WeaponType type) {
  return FindWeapon(*this, [type](const Weapon& weapon) { return weapon.Type == type; });
}

Weapon* Fighter::Find(int id) {
  return FindWeapon(*this, [id](const Weapon& weapon) { return weapon.Id == id; });
}

Table Fighter::Profile(const Catalogue& goods) const {
  Table info = ToTable(RowOf(goods, "movement"));
  // A speed in the spawned kit replaces the plain one of the movement row, so the kit must be
  // merged after it.
  Merge(info, SpawnedKit);
  Merge(info, Looks);
  Merge(info, {{Key::Health, Carried.Health},
               {Key::Energy, Carried.Armour},
               {Key::Team, Short(Team)},
               {Key::Level, Level},
               {Key::ShotForce, PushesOf(goods)}});
  Table profile{{TarskParameterKeys::AuthID, UserId},
                {TarskParameterKeys::AuthName, Name},
                {TarskParameterKeys::League, Looks.At(Key::UserLeague)},
                {TarskParameterKeys::RewardLeague, 0},
                {TarskParameterKeys::ActorInfo, info}};
  if (IsBot()) {
    Merge(profile, {{TarskParameterKeys::BotData, true}, {TarskParameterKeys::ActorID, Actor}});
  }
  return profile;
}

Table Fighter::SpawnData() const {
  // Health and armour are those of the loadout, not what is left of them in this life.
  Table data{{Key::Team, Short(Team)},
             {Key::Health, Carried.Health},
             {Key::Energy, Carried.Armour},
             {Key::Transform, TransformOf(Position, Turn)},
             {Key::UserKits, SpawnedKit}};
  if (IsBot()) {
    data[Key::ActorNr] = Actor;
  }
  return data;
}

Table Fighter::RunningScore() const {
  return {{Key::Team, Short(Team)},
          {Key::ScoreKill, Short(Score.Kills())},
          {Key::ScoreDeath, Short(Score.Count("d"))},
          {Key::ScoreAssist, Short(Score.Count("ka"))},
          {Key::ScoreDominations, Score.Count("dom")},
          {Key::ScorePoint, Score.Earned.Points},
          {Key::ScoreExp, Score.Earned.Experience},
          {Key::Trop, Score.Earned.Trophies}};
}

Table Fighter::Results() const {
  Table results = RunningScore();
  // These three sums leave as floats here, though RunningScore holds them as whole numbers.
  for (const Key sum : {Key::ScorePoint, Key::ScoreExp, Key::Trop}) {
    results[sum] = results.At(sum).Convert<float>();
  }
  results[Key::ScoreReward] = Score.LateRewards;
  return results;
}

Table LooksOf(World& world, Player& player) {
  const Json& look = player["pr"];
  return {{Key::CardId, look.value("cid", 0)},
          {Key::FlagId, look.value("fid", 0)},
          {Key::Medal1, look.value("mid1", 0)},
          {Key::Medal2, look.value("mid2", 0)},
          {Key::UserLeague, LeagueOf(world.Goods, player["info"]["trop"])},
          {Key::ClanID, player["cl"].value("cid", 0)},
          {Key::ClanTag, player["cl"].value("t", "")}};
}

int LeagueOf(const Catalogue& goods, int trophies) {
  int number = 0;
  // The last row that the trophies reach wins, so the rows must rise. With rows from 0, 100 and
  // 200, 150 trophies give the second; its number is its key without the first character. Reaching
  // none gives 0.
  for (const Json& league : goods.List("leagues")) {
    if (trophies >= league["from"]) {
      number = std::stoi(league["k"].get<std::string>().substr(1));
    }
  }
  return number;
}

}  // namespace server
