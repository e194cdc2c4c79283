#include <cmath>

#include "data/catalogue/Weapon.h"
#include "server/battle/Loadout.h"

namespace server {
namespace {

using Key = TarskWeaponKeys;

constexpr int PART_PLACES = 7;
constexpr int OPTIC = 1;
constexpr float BLADE_SPEED = 84;  // percent, to which a blade adds its own
// Milliseconds. A switch takes a little longer than the type's drawing; the first of it puts the old weapon away.
constexpr int SWITCHING_TIME = 50;
constexpr int HIDING_TIME = 200;

// What a modifier changes.
enum class Modifies : std::uint8_t { Speed = 3, AimingDelay = 30, Zoom = 31, RadarReach = 71 };

Table Modifier(Modifies what, float value) {
  return {{TarskAdditionalValueKeys::ValueType, Byte(what)}, {TarskAdditionalValueKeys::Value, value}};
}

// The weapon's row, its type's, and those of what is fitted to it.
struct Build {
  const Json& Item;
  const Json& Type;
  std::vector<const Json*> Parts;
  const Bonuses& Extras;

  // What the parts and a bonus add to a value.
  float Added(const char* key, const char* bonus = "") const {
    float sum = Extras.contains(bonus) ? Extras.at(bonus) : 0;
    for (const Json* part : Parts) {
      sum += part->value(key, 0.0f);
    }
    return sum;
  }
  float Own(const char* key) const { return Item.value(key, 0.0f); }
  float Raised(const char* key) const { return Own(key) * (1 + Added(key) / 100); }
};

// Four presets of four values each, under the keys from 56 on.
void AddSpread(Parameters& data, const Build& build) {
  constexpr float CROUCHING = 0.7f;
  const float aim = build.Own("stDe") + build.Added("stDe", "wacc");
  // From 100 on each point counts for less, but still for something.
  const float spread = (aim < 100 ? 110 - aim : 100 / (aim - 90)) / 60;
  const float sight = build.Type["sight"];
  int key = static_cast<int>(Key::WeaponSpreadIncreaseStand);
  for (const float stance : {1.0f, CROUCHING, sight, sight * CROUCHING}) {
    for (const char* value : {"growth", "widest", "moving", "first"}) {
      data[key++] = build.Type[value].get<float>() * stance * spread;
    }
  }
}

std::vector<Table> DescribeParts(const Build& build) {
  constexpr float SILENCED = 8;  // metres
  std::vector<Table> parts;
  for (const Json* part : build.Parts) {
    std::vector<Table> modifiers;
    if (part->contains("stOp")) {
      modifiers.push_back(Modifier(Modifies::Zoom, part->at("stOp")));
    }
    if (part->contains("stVi")) {
      modifiers.push_back(Modifier(Modifies::RadarReach, SILENCED));
    }
    parts.push_back({{TarskWeaponPartKeys::WeaponPartType, part->at("wpt").get<std::uint8_t>()},
                     {TarskWeaponPartKeys::WeaponPartSystemName, part->at("sname").get<std::string>()},
                     {TarskWeaponPartKeys::WeaponPartAdditionalValues, modifiers},
                     {TarskWeaponPartKeys::WeaponPartID, part->at("id").get<int>()}});
  }
  // What zooms by itself has a scope of its own, unless another has taken its place.
  if (build.Type.contains("zoom") &&
      std::ranges::none_of(build.Parts, [](const Json* part) { return part->at("wpt") == OPTIC; })) {
    parts.push_back(
        {{TarskWeaponPartKeys::WeaponPartType, Byte(OPTIC)},
         {TarskWeaponPartKeys::WeaponPartSystemName, "Scope"},
         {TarskWeaponPartKeys::WeaponPartAdditionalValues, std::vector{Modifier(Modifies::Zoom, build.Type["zoom"])}},
         {TarskWeaponPartKeys::WeaponPartID, 0}});
  }
  return parts;
}

// Milliseconds that a weapon with a scope of its own takes before each shot.
int AimingTime(const Catalogue& goods, const Build& build) {
  if (!build.Type.contains("zoom")) {
    return 0;
  }
  const float delay = goods.Get("auto shot", "type", build.Type["type"])["delay"];
  return static_cast<int>(delay * (1 - build.Added("stDl") / 100));
}

std::vector<Table> OwnModifiers(const Weapon& weapon, const Build& build, int aimingTime) {
  if (weapon.IsMelee()) {
    return {Modifier(Modifies::Speed, BLADE_SPEED + build.Own("stSp") - 100)};
  }
  if (!build.Type.contains("zoom")) {
    return {};
  }
  return {Modifier(Modifies::Zoom, build.Type["zoom"]),
          Modifier(Modifies::AimingDelay, static_cast<float>(aimingTime))};
}

// The clients take the first range for a blade's reach, 1.5 times the second for a rocket's blast, and the third for
// how far rockets, pellets, flames and turrets go.
Vec3 RangesOf(const Weapon& weapon) {
  constexpr float ROCKET_FLIGHT = 200;
  if (weapon.Type == WeaponType::ROCKET_LAUNCHER) {
    return {0, weapon.Range / 1.5f, ROCKET_FLIGHT};
  }
  return weapon.IsMelee() ? Vec3::One() * weapon.Range : Vec3(0.3f, 0.6f, 1) * weapon.Range;
}

Parameters Describe(const Catalogue& goods, const Weapon& weapon, const Build& build) {
  constexpr int MINUTE = 60'000;
  constexpr int WHOLE = 1;  // ways to reload
  constexpr int BY_SHELL = 2;
  const int shotTime = static_cast<int>(MINUTE / std::max(build.Raised("stRa"), 1.0f));
  const int aimingTime = AimingTime(goods, build);
  const Vec3 ranges = RangesOf(weapon);
  Parameters data{{Key::WeaponID, weapon.Id},
                  {Key::WeaponTypeID, static_cast<int>(weapon.Type)},
                  {Key::WeaponSlotID, weapon.Slot},
                  {Key::WeaponSystemName, build.Item["sname"].get<std::string>()},
                  {Key::WeaponRapidity, shotTime - aimingTime},
                  {Key::WeaponBoltAction, shotTime > build.Type.value("bolt", MINUTE)},
                  {Key::WeaponReloadTime, weapon.ReloadTime},
                  {Key::ReloadingType, Byte(weapon.ReloadsByShell ? BY_SHELL : WHOLE)},
                  {Key::WeaponLife, 0},
                  {Key::WeaponVelocity, build.Type.value("speed", 0)},
                  {Key::WeaponShortRange, ranges.x},
                  {Key::WeaponMediumRange, ranges.y},
                  {Key::WeaponLongRange, ranges.z},
                  {Key::ShowingDurationMSec, std::max(weapon.DrawingTime - HIDING_TIME, 0)},
                  {Key::HidingDurationMSec, HIDING_TIME},
                  {Key::WeaponCrit, weapon.CriticalChance},
                  {Key::WeaponMaxLoadedAmmo, weapon.Magazine},
                  {Key::WeaponMaxAmmoReserve, weapon.Rounds},
                  {Key::WeaponAdditionalValues, OwnModifiers(weapon, build, aimingTime)},
                  {Key::WeaponParts, DescribeParts(build)}};
  AddSpread(data, build);
  return data;
}

}  // namespace

Weapon Weapon::Make(const Catalogue& goods, const Json& item, const std::vector<int>& parts, const Bonuses& bonuses) {
  Build build{item, goods.Get("weapon types", "type", item["wt"]), {}, bonuses};
  for (const int id : parts) {
    const Json* part = goods.Find("weapon parts", "id", id);
    const auto isAlike = [part](const Json* fitted) { return fitted->at("wpt") == part->at("wpt"); };
    if (part != nullptr && std::ranges::none_of(build.Parts, isAlike)) {
      build.Parts.push_back(part);
    }
  }
  const auto whole = [](float number) { return static_cast<int>(std::lround(number)); };
  Weapon weapon;
  weapon.Id = item["w_id"];
  weapon.Type = static_cast<WeaponType>(item["wt"].get<int>());
  weapon.Slot = item["ws"].get<int>() - 1;
  weapon.Pellets = build.Type.value("pellets", 1);
  weapon.Damage = build.Raised("stDa") / static_cast<float>(weapon.Pellets);
  weapon.CriticalChance = item.value("krit", 0);
  weapon.Range = build.Own("stDi") + build.Added("stDi");
  weapon.Mobility = weapon.IsMelee() ? 1 : item.value("stSp", 100.0f) / 100;
  weapon.DrawingTime = build.Type["drawing"].get<int>() + SWITCHING_TIME;
  // As many as the shop tells.
  weapon.Magazine = whole(::Weapon::GetTotalPointsValue(build.Own("ammo"), build.Added("stAm")));
  const float rounds = ::Weapon::GetTotalPointsValue(build.Own("ammo_tot"), build.Added("stAm", "wam"));
  weapon.Rounds = std::max(static_cast<int>(std::ceil(rounds)), weapon.Magazine);
  weapon.ReloadsByShell = build.Type.value("shells", false) && weapon.Magazine > 2;
  const float reload = 1000 * build.Own("stRt") * (1 - build.Added("stRt", "wrel") / 100);
  weapon.ReloadTime = whole(reload) / (weapon.ReloadsByShell ? weapon.Magazine : 1);
  weapon.Refill();
  weapon.Data = Describe(goods, weapon, build);
  return weapon;
}

Weapon Weapon::Plain(const Catalogue& goods, int id) {
  const Json& item = goods.Get("weapons", "w_id", id);
  std::vector<int> parts;
  for (int place = 1; place <= PART_PLACES; ++place) {
    parts.push_back(item.value("bS" + std::to_string(place), 0));
  }
  return Make(goods, item, parts);
}

// All of it up to half the range, and from there down to half of it at one and a half times the range.
// Flames end at the range.
float Weapon::DamageAt(float distance) const {
  if (Type == WeaponType::FLAMER && distance > Range) {
    return 0;
  }
  return IsMelee() ? Damage : Damage * std::clamp(1.25f - 0.5f * distance / std::max(Range, 1.0f), 0.5f, 1.0f);
}

void Weapon::Refill() {
  Loaded = Magazine;
  Reserve = Rounds - Magazine;
}

}  // namespace server
