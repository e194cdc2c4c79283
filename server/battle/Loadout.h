#pragma once

#include <map>
#include <optional>

#include "data/catalogue/ItemTypes.h"
#include "data/catalogue/WeaponType.h"
#include "server/battle/Wire.h"

// What a fighter carries. Times are milliseconds. Data is the thing as the clients read it.
namespace server {

// What abilities and enhancers add, by the names of their values.
using Bonuses = std::map<std::string, float>;

struct Weapon {
  int Id = 0;
  WeaponType Type = WeaponType::NONE;
  int Slot = 0;
  float Damage = 0;  // of one pellet
  int Pellets = 1;
  int CriticalChance = 0;  // percent
  float Range = 0;
  float Mobility = 1;  // of who carries it as his first weapon; a blade's counts only in hand
  int DrawingTime = 0;
  int ReloadTime = 0;
  bool ReloadsByShell = false;
  int Magazine = 0;
  int Rounds = 0;  // of a full one, with those in the magazine
  int Loaded = 0;
  int Reserve = 0;
  bool IsPicked = false;
  bool IsKillstreak = false;
  Parameters Data;

  // Out of a row of the weapons and those of its parts.
  static Weapon Make(const Catalogue& goods, const Json& item, const std::vector<int>& parts = {},
                     const Bonuses& bonuses = {});
  // One of the shop, with the parts that it comes with.
  static Weapon Plain(const Catalogue& goods, int id);
  bool IsMelee() const { return Type == WeaponType::ONE_HANDED_COLD_ARMS || Type == WeaponType::TWO_HANDED_COLD_ARMS; }
  bool CanDrop() const { return Type != WeaponType::ONE_HANDED_COLD_ARMS && !IsKillstreak; }
  float DamageAt(float distance) const;
  void Refill();
};

struct Grenade {
  int Id = 0;
  GrenadeType Type = GrenadeType::None;
  float Damage = 0;  // of one blow
  float Radius = 0;
  int Blows = 1;
  int Interval = 0;
  int Left = 0;  // in this life
  Parameters Data;
};

struct Booster {
  int Id = 0;
  int Value = 0;
  bool MendsArmour = false;
  int Left = 0;  // in this life
  Parameters Data;
};

struct Killstreak {
  KillStreakType Type = KillStreakType::None;
  int Id = 0;
  int Cost = 0;
  int Duration = 0;
  int Health = 0;
  float Damage = 0;
  float Range = 0;
  float Speed = 0;
  std::optional<Weapon> Gun;
  Parameters Data;

  // Its gun takes the place of the owner's main weapon.
  bool IsCarried() const { return Gun && Gun->Type != WeaponType::TURRET_MACHINE_GUN; }
};

// A kit by the ids of the catalogue.
struct Kit {
  struct Fitted {
    int Id;
    std::vector<int> Parts;
  };
  struct Stock {
    int Id;
    int Count;
  };
  std::vector<Fitted> Weapons;
  std::vector<Stock> Grenades;
  std::vector<Stock> Boosters;
  std::vector<int> Killstreaks;  // by their places; 0 is an empty one
  std::vector<int> Wears;
  server::Bonuses Bonuses;

  // The first kit takes the place of one that he lacks.
  static Kit OfPlayer(World& world, Player& player, int number);
  static Kit OfBot(const Json& row);
};

// The things by their slots, which count from 0.
struct Loadout {
  Loadout() = default;
  Loadout(const Catalogue& goods, const Kit& kit);

  std::map<int, Weapon> Weapons;
  std::map<int, Grenade> Grenades;
  std::optional<server::Booster> Booster;
  std::map<int, Killstreak> Killstreaks;
  int Health = 0;
  int Armour = 0;
  // Percent of the damage that is kept off.
  float HeadProtection = 0;
  float ShotProtection = 0;
  float BlastProtection = 0;

  // With the speeds that go with it.
  Table Describe(const Catalogue& goods) const;
  // As many rounds, grenades and boosters as a life can begin with.
  void Refill();

 private:
  void Wear(const Json& item);

  float _speed = 100;  // percent
  engine::Dictionary<std::int32_t, Table> _wears;
};

}  // namespace server
