/*
 * Keeps a player's state in a battle and turns it into the tables of the realtime messages. The
 * saved kit with the wanted number is matched with the catalogue, which gives the weapons, the
 * maxima and a prepared kit table. The constructor leaves health at 0, so Spawn must run before
 * the fighter counts as alive. Hurt and Earn then change the state that SpawnData, Tally and
 * Results report.
 */
#include "server/Fighter.h"

#include "network/realtime/battle/Keys.h"

namespace server {
namespace {

using engine::Table;

// Things by their place in the kit.
using Items = engine::Dictionary<std::int32_t, Table>;

constexpr int SHOWING_TIME = 500;  // milliseconds
constexpr int HIDING_TIME = 50;

Table Describe(const Json& weapon, const Fighter::Weapon& carried, int slot) {
  using Key = TarskWeaponKeys;
  // The rapidity is the time of one shot: 600 a minute gives 60000 / 600 = 100 milliseconds. A
  // missing or zero rate counts as 1, so that nothing is divided by zero.
  constexpr int MINUTE = 60'000;
  const float range = weapon.value("stDi", 0.0f);
  return {{Key::WeaponID, carried.Id},
          {Key::WeaponTypeID, static_cast<int>(carried.Type)},
          {Key::WeaponSlotID, slot},
          {Key::WeaponRapidity, MINUTE / std::max(weapon.value("stRa", 0), 1)},
          {Key::WeaponReloadTime, carried.ReloadTime},
          {Key::WeaponBoltAction, false},
          {Key::WeaponLife, 0},
          {Key::WeaponVelocity, 0},
          {Key::WeaponShortRange, range / 4},
          {Key::WeaponMediumRange, range},
          {Key::WeaponLongRange, 0.0f},
          {Key::ShowingDurationMSec, SHOWING_TIME},
          {Key::HidingDurationMSec, HIDING_TIME},
          {Key::WeaponCrit, weapon.value("krit", 0)},
          {Key::WeaponMaxLoadedAmmo, carried.Magazine},
          {Key::WeaponMaxAmmoReserve, carried.Loaded + carried.Reserve},
          {Key::WeaponSystemName, weapon["sname"].get<std::string>()}};
}

// How far hits push, by the weapon.
Table PushesOf(const Catalogue& goods) {
  enum class Key : std::uint8_t { InTheAir = 92, Forces = 94 };
  constexpr float IN_THE_AIR = 0.5f;
  Table forces;
  for (const Json& row : goods.List("pushes")) {
    forces[static_cast<std::uint8_t>(row["type"].get<int>())] = row["force"].get<float>();
  }
  return {{Key::InTheAir, IN_THE_AIR}, {Key::Forces, forces}};
}

}  // namespace

// Takes the columns whose key starts with a digit: "92" becomes key 92, while a named column is
// left out. A key must fit in a byte, and its value must be a number, or get throws.
Table NumbersOf(const Json& row) {
  Table numbers;
  for (const auto& [key, value] : row.items()) {
    if (std::isdigit(static_cast<unsigned char>(key[0]))) {
      numbers[static_cast<std::uint8_t>(std::stoi(key))] = value.get<float>();
    }
  }
  return numbers;
}

// Takes the first kit at once, so that Profile has something to tell before the first Spawn.
Fighter::Fighter(World& world, const std::shared_ptr<Link>& link, int actor, BattleTeam team)
    : Client(link), UserId(link->PlayerId()), Actor(actor), Team(team), _world(world) {
  constexpr int FIRST_KIT = 1;
  TakeKit(FIRST_KIT);
}

// Replaces all that came from the previous kit, so pointers from Find don't outlast it. The player
// must be in the world.
void Fighter::TakeKit(int number) {
  constexpr int HEALTH = 100;
  Player& player = *_world.Find(UserId);
  // Weapons and wears are sought separately, and each falls back on its own first kit when the
  // number is missing. An empty list makes at(0) throw.
  const auto kit = [&](const char* part) -> const Json& {
    const Json& kits = player["ukit"][part];
    const auto found = std::find_if(kits.begin(), kits.end(), [&](const Json& one) { return one["sid"] == number; });
    return found == kits.end() ? kits.at(0) : *found;
  };

  _weapons.clear();
  Items weapons;
  for (const auto& [place, id] : kit("we").items()) {
    // "sid" holds the number of the kit and not an item; ids that the catalogue doesn't know are
    // passed over.
    const Json* item = place == "sid" ? nullptr : _world.Goods.Find("weapons", "w_id", id);
    if (item != nullptr) {
      TakeWeapon(*item);
      const int slot = item->at("ws").get<int>() - 1;  // battles count from 0
      weapons[slot] = Describe(*item, _weapons.back(), slot);
    }
  }
  _maxHealth = HEALTH;
  _maxArmour = 0;
  Items wears;
  for (const auto& [place, id] : kit("wr").items()) {
    const Json* item = place == "sid" ? nullptr : _world.Goods.Find("wears", "w_id", id);
    if (item != nullptr) {
      // Bonuses add up: wears with 10 and 5 make 115 of the basic 100.
      _maxHealth += item->value("stAHe", 0);
      _maxArmour += item->value("stArm", 0);
      wears[id.get<int>()] = Table{{TarskWearKeys::WearTypeID, item->at("wt").get<int>()},
                                   {TarskWearKeys::WearSystemName, item->at("sname").get<std::string>()}};
    }
  }
  _kit = {{TarskGameKeys::Weapons, weapons}, {TarskGameKeys::Wears, wears}};
}

void Fighter::TakeWeapon(const Json& item) {
  const int magazine = item.value("ammo", 0);
  // The total includes the loaded magazine: ammo 30 and ammo_tot 120 leave 90 in reserve. A total
  // below the magazine is raised to it, so the reserve can't be negative.
  const int total = std::max(item.value("ammo_tot", 0), magazine);
  _weapons.push_back({.Id = item["w_id"],
                      .Type = static_cast<WeaponType>(item["wt"].get<int>()),
                      .Damage = item.value("stDa", 0),
                      .ReloadTime = static_cast<int>(1000 * item.value("stRt", 0.0f)),
                      .Magazine = magazine,
                      .Loaded = magazine,
                      .Reserve = total - magazine});
}

Fighter::Weapon* Fighter::Find(WeaponType type) {
  const auto found = std::ranges::find(_weapons, type, &Weapon::Type);
  return found == _weapons.end() ? nullptr : &*found;
}

Fighter::Weapon* Fighter::Find(int id) {
  const auto found = std::ranges::find(_weapons, id, &Weapon::Id);
  return found == _weapons.end() ? nullptr : &*found;
}

void Fighter::Spawn(int kit, const engine::Vec3& place, float turn) {
  // The kit comes first, because it sets the maxima that health and armour start from.
  TakeKit(kit);
  Health = _maxHealth;
  Armour = _maxArmour;
  Position = place;
  _turn = turn;
}

// Armour takes half, rounded down, and health the rest, also what the armour lacks: 51 damage
// against 10 armour and 100 health costs 10 and 41. Each loss is cut to what is left, so the
// result tells what was really lost.
Fighter::Loss Fighter::Hurt(int damage) {
  const int armour = std::min(Armour, damage / 2);
  const int health = std::min(Health, damage - armour);
  Armour -= armour;
  Health -= health;
  return {health, armour};
}

void Fighter::Earn(GameLogic::Reward::RewardType reward) {
  // Listed even when the catalogue gives it no worth.
  Rewards.push_back(static_cast<std::uint8_t>(reward));
  if (const Json* worth = _world.Goods.Find("battle rewards", "t", static_cast<int>(reward))) {
    Earned.Experience += worth->value("1", 0);
    Earned.Points += worth->value("2", 0);
    Earned.Trophies += worth->value("4", 0);
    Earned.Credits += worth->value("5", 0);
  }
}

Table Fighter::Profile() const {
  using Key = TarskParameterKeys;
  Player& player = *_world.Find(UserId);
  const Json& look = player["pr"];
  Table info = _kit;
  for (const auto& [key, value] : NumbersOf(_world.Goods.List("movement").at(0))) {
    info[key] = value;
  }
  // The maxima; SpawnData tells what is left of them.
  info[TarskGameKeys::Health] = _maxHealth;
  info[TarskGameKeys::Energy] = _maxArmour;
  info[TarskGameKeys::Team] = static_cast<std::int16_t>(Team);
  info[TarskGameKeys::Level] = Level();
  info[TarskGameKeys::ShotForce] = PushesOf(_world.Goods);
  info[TarskGameKeys::CardId] = look.value("cid", 0);
  info[TarskGameKeys::FlagId] = look.value("fid", 0);
  info[TarskGameKeys::Medal1] = look.value("mid1", 0);
  info[TarskGameKeys::Medal2] = look.value("mid2", 0);
  return {{Key::AuthID, UserId},
          {Key::AuthName, player["info"]["un"].get<std::string>()},
          {Key::RewardLeague, 0},
          {Key::ActorInfo, info}};
}

Table Fighter::SpawnData() const {
  using Key = TarskTransformKeys;
  const Table transform{{Key::X, Position.x}, {Key::Y, Position.y}, {Key::Z, Position.z}, {Key::RotationY, _turn}};
  return {{TarskGameKeys::Team, static_cast<std::int16_t>(Team)},
          {TarskGameKeys::Health, Health},
          {TarskGameKeys::Energy, Armour},
          {TarskGameKeys::Transform, transform},
          {TarskGameKeys::UserKits, _kit}};
}

Table Fighter::Tally() const {
  using Key = TarskGameKeys;
  return {{Key::ScoreKill, Kills},
          {Key::ScoreDeath, Deaths},
          {Key::ScorePoint, Earned.Points},
          {Key::ScoreExp, Earned.Experience},
          {Key::Trop, Earned.Trophies}};
}

// Uses the keys of Tally with other types: kills and deaths shrink to 16 bits, and the sums become
// floats. Assists and dominations aren't counted here and go out as 0.
Table Fighter::Results() const {
  using Key = TarskGameKeys;
  return {{Key::ScoreKill, static_cast<std::int16_t>(Kills)},
          {Key::ScoreDeath, static_cast<std::int16_t>(Deaths)},
          {Key::ScorePoint, static_cast<float>(Earned.Points)},
          {Key::ScoreAssist, std::int16_t{0}},
          {Key::ScoreExp, static_cast<float>(Earned.Experience)},
          {Key::Trop, static_cast<float>(Earned.Trophies)},
          {Key::ScoreDominations, 0},
          {Key::ScoreReward, Rewards}};
}

}  // namespace server
