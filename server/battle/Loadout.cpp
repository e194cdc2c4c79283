/*
 * Turns the ids of a kit into the things that a fighter carries in battle. Kit gathers ids, parts,
 * stocks and bonuses from a player's account or a bot's row; the constructor of Loadout looks them
 * up in the catalogue and builds weapons, grenades, a booster and killstreaks. Each thing holds
 * the server's own numbers beside Data, the same thing as the clients read it, so a change to one
 * often needs the other. Describe joins these tables with the speeds, and Refill restores the
 * counts for a new life.
 */
#include "server/battle/Loadout.h"

#include "data/catalogue/Supplies.h"
#include "server/Gifts.h"

namespace server {
namespace {

// Grenades are counted for each slot, so two slots give two grenades.
constexpr int GRENADES_A_LIFE = 1;
constexpr int BOOSTERS_A_LIFE = 2;
// Stocks are cut to this before they go into a Short; bots get it outright.
constexpr int MOST_IN_STOCK = 9999;

// The ids in the places of one part of a player's kit.
std::vector<int> IdsIn(const Json& kits, int number) {
  // An unknown number falls back to the first kit, so there must be at least one. A kit with sid 2
  // and the places 1: 14 and 2: 7 gives 14 and 7.
  const auto found = std::find_if(kits.begin(), kits.end(), [number](const Json& one) { return one["sid"] == number; });
  std::vector<int> ids;
  for (const auto& [place, id] : (found == kits.end() ? kits.at(0) : *found).items()) {
    if (place != "sid") {
      ids.push_back(id);
    }
  }
  return ids;
}

std::vector<int> PartsOn(const Json& owned) {
  std::vector<int> parts;
  for (const auto& [key, id] : owned.items()) {
    // The parts are told from the other fields of an owned weapon by the first letter of their key
    // alone.
    if (key.starts_with('s')) {
      parts.push_back(id);
    }
  }
  return parts;
}

// Adds up the values of abilities and enhancers by name: two that give 2 and 3 to the same name
// make 5.
Bonuses BonusesOf(World& world, Player& player) {
  Bonuses bonuses;
  for (const Json& step : world.Goods.List("abilities")) {
    // Both fields must match, so another step of the same ability adds nothing here.
    const auto isThis = [&step](const Json& own) { return own["i"] == step["i"] && own["l"] == step["l"]; };
    if (std::any_of(player["abilities"].begin(), player["abilities"].end(), isThis)) {
      // The value is a text that holds JSON itself, with its amounts as strings; those of the
      // enhancers below are plain numbers.
      for (const Json& value : Json::parse(step["v"].get<std::string>())) {
        for (const auto& [name, amount] : value.items()) {
          bonuses[name] += std::stof(amount.get<std::string>());
        }
      }
    }
  }
  for (const Json& enhancer : world.Goods.List("enhancers")) {
    const Json* rented = player.Owned("en", enhancer["e_id"]);
    // A rented enhancer counts until its end; one without an end is taken as run out.
    if (rented != nullptr && rented->value("eD", std::int64_t{0}) > world.Now()) {
      for (const auto& [name, amount] : enhancer["bonus"].items()) {
        bonuses[name] += amount.get<float>();
      }
    }
  }
  return bonuses;
}

Grenade MakeGrenade(const Json& item, int count) {
  using Key = GrenadesParametrKeys;
  constexpr int SPEED = 170;  // centimetres in a step of its flight
  constexpr int COOLDOWN = 1500;
  // The damage of the row is shared among the blows: 120 in 4 blows makes 30 for each. Left is
  // what this life may use, while the clients also get the whole stock.
  Grenade grenade{.Id = item["id"],
                  .Type = ::Grenade::DetermineGrenadeTypeByItsSystemName(item["sname"].get<std::string>()),
                  .Damage = item["stDa"].get<float>() / item.value("blows", 1),
                  .Radius = item["stDi"],
                  .Blows = item.value("blows", 1),
                  .Interval = item.value("every", 0),
                  .Left = std::min(count, GRENADES_A_LIFE)};
  grenade.Data = {{Key::GrenadeID, Short(grenade.Id)},
                  {Key::GrenadeType, Byte(grenade.Type)},
                  {Key::Radius, grenade.Radius},
                  {Key::MaxGrenadesCountForSpawn, Byte(GRENADES_A_LIFE)},
                  {Key::TotalGrenadesCount, Short(count)},
                  {Key::BlowDelayMSec, item["lt"].get<std::int16_t>()},
                  {Key::FlightVelocity, Short(SPEED)},
                  {Key::Cooldown, COOLDOWN},
                  // Only the flight with turns knows how to burst on landing.
                  {Key::MovementType, Byte(item["lt"] == 0 || item.contains("spins"))}};
  // The clients get the number of blows and their interval only when there is more than one.
  if (grenade.Blows > 1) {
    grenade.Data[Key::BlowCounts] = Short(grenade.Blows);
    grenade.Data[Key::BlowsIntervalMSec] = grenade.Interval;
  }
  return grenade;
}

Booster MakeBooster(const Json& item, int count) {
  using Key = TarskBoosterKeys;
  constexpr int WITH_ARMOUR = 2;
  // With 1 in stock he has 1 for this life, with 5 he has 2. The cooldown goes out in whole
  // seconds, cut down: 2500 becomes 2.
  return {.Id = item["id"],
          .Value = item["bv"],
          .MendsArmour = item["bt"] == WITH_ARMOUR,
          .Left = std::min(count, BOOSTERS_A_LIFE),
          .Data = {{Key::BoosterId, item["id"].get<std::int16_t>()},
                   {Key::BosterSlot, Short(0)},
                   {Key::BoosterCount, Short(count)},
                   {Key::BoosterAmmo, Short(BOOSTERS_A_LIFE)},
                   {Key::BoosterValue, item["bv"].get<float>()},
                   {Key::BoosterType, item["bt"].get<std::uint8_t>()},
                   {Key::BoosterCooldownTime, item["bc"].get<int>() / 1000},
                   {Key::BoosterSystemName, item["sname"].get<std::string>()}}};
}

std::optional<Weapon> GunOf(const Catalogue& goods, const Json& killstreak) {
  // A killstreak without a row here has no gun, and then IsCarried is false.
  const Json* found = goods.Find("killstreak weapons", "t", killstreak["t"]);
  if (found == nullptr) {
    return std::nullopt;
  }
  // Works on a copy, since the catalogue's row must stay as it is. Range, damage and the total of
  // rounds come from the killstreak and replace those of the weapon.
  Json item = *found;
  item.update({{"stDi", killstreak["stDi"]}, {"stDa", killstreak["stDa"]}, {"ammo_tot", killstreak["stAm"]}});
  // A gun with no ammo of its own takes the killstreak's number: with stAm 200, both ammo and
  // ammo_tot are 200.
  item["ammo"] = item.value("ammo", killstreak["stAm"]);
  Weapon gun = Weapon::Make(goods, item);
  gun.IsKillstreak = true;
  return gun;
}

Killstreak MakeKillstreak(const Catalogue& goods, const Json& item, int slot) {
  using Key = KillstrikeDataKey;
  // The row gives the duration in seconds: 30 becomes 30000. The gun must be made here already,
  // because the data below asks IsCarried.
  Killstreak streak{.Type = static_cast<KillStreakType>(item["t"].get<int>()),
                    .Id = item["i"],
                    .Cost = item["c"],
                    .Duration = 1000 * item["stDu"].get<int>(),
                    .Health = item.value("stHe", 0),
                    .Damage = item.value("stDa", 0.0f),
                    .Range = item.value("stDi", 0.0f),
                    .Speed = item.value("stSp", 0.0f),
                    .Gun = GunOf(goods, item)};
  // The index is the slot under which the loadout keeps it, and the clients send it back to launch
  // and activate. The flag for the owner's death follows IsCarried, the same test by which OnDeath
  // ends a killstreak.
  streak.Data = {{Key::ID, streak.Id},
                 {Key::Type, Byte(streak.Type)},
                 {Key::Index, Byte(slot)},
                 {Key::CoolDown, 1000 * item["cd"].get<int>()},
                 {Key::Cost, Short(streak.Cost)},
                 {Key::Limit, Short(item.value("limit", 0))},
                 {Key::InterruptOnOwnersDeath, streak.IsCarried()},
                 {Key::Duration, streak.Duration}};
  if (streak.IsCarried()) {
    streak.Data[Key::WeaponData] = streak.Gun->Data;
  }
  return streak;
}

template <class Thing>
engine::Dictionary<std::int32_t, Table> DescribeAll(const std::map<int, Thing>& things) {
  engine::Dictionary<std::int32_t, Table> described;
  for (const auto& [slot, thing] : things) {
    described[slot] = ToTable(thing.Data);
  }
  return described;
}

}  // namespace

Kit Kit::OfPlayer(World& world, Player& player, int number) {
  Kit kit;
  // Ids in the kit that the player doesn't own are passed over.
  const auto forOwned = [&](const char* shelf, const std::function<void(int, const Json&)>& take) {
    for (const int id : IdsIn(player["ukit"][shelf], number)) {
      if (const Json* owned = player.Owned(shelf, id)) {
        take(id, *owned);
      }
    }
  };
  const std::vector<int> weapons = IdsIn(player["ukit"]["we"], number);
  // The part for weapons must give at least three ids, as its places are read without a test of
  // the size.
  for (int place = 1; place <= 3; ++place) {
    if (const Json* weapon = WeaponAt(world, player, place, weapons[place - 1])) {
      kit.Weapons.push_back({(*weapon)["id"], PartsOn(*weapon)});
    }
  }
  forOwned("gr", [&](int id, const Json& owned) { kit.Grenades.push_back({id, owned.value("cnt", 0)}); });
  forOwned("bo", [&](int id, const Json& owned) { kit.Boosters.push_back({id, owned.value("cnt", 0)}); });
  forOwned("wr", [&](int id, const Json&) { kit.Wears.push_back(id); });
  for (const int id : IdsIn(player["ukit"]["ks"], number)) {
    // One that he lacks leaves a 0, so that the later ones keep their slots: 5, 6, 7 without 6
    // becomes 5, 0, 7.
    kit.Killstreaks.push_back(player.Owned("ks", id) == nullptr ? 0 : id);
  }
  kit.Bonuses = BonusesOf(world, player);
  return kit;
}

// Bots get neither parts nor bonuses, and a stock that covers what a life allows.
Kit Kit::OfBot(const Json& row) {
  Kit kit{.Killstreaks = row["ks"], .Wears = row["wr"]};
  for (const int id : row["we"]) {
    kit.Weapons.push_back({id, {}});
  }
  for (const int id : row["gr"]) {
    kit.Grenades.push_back({id, MOST_IN_STOCK});
  }
  for (const int id : row["bo"]) {
    kit.Boosters.push_back({id, MOST_IN_STOCK});
  }
  return kit;
}

// What the catalogue no longer has is left at home.
Loadout::Loadout(const Catalogue& goods, const Kit& kit) {
  for (const auto& [id, parts] : kit.Weapons) {
    if (const Json* item = goods.Find("weapons", "w_id", id)) {
      // The catalogue counts slots from 1, the loadout from 0. Of two weapons for one slot the
      // later one stays.
      Weapons[item->at("ws").get<int>() - 1] = Weapon::Make(goods, *item, parts, kit.Bonuses);
    }
  }
  for (const auto& [id, count] : kit.Grenades) {
    if (const Json* item = goods.Find("grenades", "id", id)) {
      // Here the first grenade of a slot stays, unlike with the weapons.
      Grenades.try_emplace(item->at("ws").get<int>() - 1, MakeGrenade(*item, std::clamp(count, 0, MOST_IN_STOCK)));
    }
  }
  for (const auto& [id, count] : kit.Boosters) {
    // The first booster that the catalogue knows is taken; the rest are ignored.
    if (const Json* item = goods.Find("boosters", "id", id); item != nullptr && !Booster) {
      Booster = MakeBooster(*item, std::clamp(count, 0, MOST_IN_STOCK));
    }
  }
  for (int slot = 0; slot < std::ssize(kit.Killstreaks); ++slot) {
    if (const Json* item = goods.Find("killstreaks", "i", kit.Killstreaks[slot])) {
      // The slot is the place in the kit, so an empty place leaves a gap in the map.
      Killstreaks[slot] = MakeKillstreak(goods, *item, slot);
    }
  }
  // A copy, because reading a missing name with [] adds it with 0, which the const kit doesn't
  // allow.
  Bonuses bonuses = kit.Bonuses;
  // The sum loses its fraction: 100 and 12.5 make 112.
  Health = static_cast<int>(goods.Rule("health") + bonuses["cheal"]);
  // This bonus guards against shots and blasts alike, but adds nothing for the head.
  ShotProtection = BlastProtection = bonuses["cdef"];
  _speed += bonuses["cspd"];
  // Wears add to the values set above, so they must come after them.
  for (const int id : kit.Wears) {
    if (const Json* item = goods.Find("wears", "w_id", id)) {
      Wear(*item);
    }
  }
}

// A value that the row lacks counts as 0, so one wear may change just a few of these.
void Loadout::Wear(const Json& item) {
  Health += item.value("stAHe", 0);
  Armour += item.value("stArm", 0);
  HeadProtection += item.value("stPHe", 0.0f);
  ShotProtection += item.value("stPDa", 0.0f);
  BlastProtection += item.value("stPEx", 0.0f);
  _speed += item.value("stMSp", 0.0f);
  _wears[item["w_id"].get<int>()] = Table{{TarskWearKeys::WearTypeID, item["wt"].get<int>()},
                                          {TarskWearKeys::WearSystemName, item["sname"].get<std::string>()}};
}

void Loadout::Refill() {
  for (auto& [slot, weapon] : Weapons) {
    weapon.Refill();
  }
  for (auto& [slot, grenade] : Grenades) {
    grenade.Left = GRENADES_A_LIFE;
  }
  if (Booster) {
    Booster->Left = BOOSTERS_A_LIFE;
  }
}

Table Loadout::Describe(const Catalogue& goods) const {
  using Key = TarskGameKeys;
  Parameters killstreaks;
  for (const auto& [slot, streak] : Killstreaks) {
    killstreaks[slot] = streak.Data;
  }
  engine::Dictionary<std::int32_t, Table> boosters;
  if (Booster) {
    // The one booster lies under 0, the same slot that its data names.
    boosters[0] = ToTable(Booster->Data);
  }
  Table kit{{Key::Weapons, DescribeAll(Weapons)},
            {Key::Grenades, DescribeAll(Grenades)},
            {Key::Boosters, boosters},
            {Key::UserKillstreaksData, killstreaks},
            {Key::Wears, _wears}};
  const Parameters movement = RowOf(goods, "movement");
  // The first weapon is the one in the lowest slot, whatever is in hand. A speed of 105 percent
  // and a mobility of 0.9 give 0.945, so a movement of 4 becomes 3.78. Without weapons the
  // mobility counts as 1.
  const float factor = _speed / 100 * (Weapons.empty() ? 1 : Weapons.begin()->second.Mobility);
  for (const Key speed : {Key::Speed, Key::CrouchSpeed, Key::RunSpeed, Key::SprintSpeed}) {
    kit[speed] = movement.Get<float>(speed) * factor;
  }
  return kit;
}

}  // namespace server
