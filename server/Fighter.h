#pragma once

#include "battle/core/BattleTeam.h"
#include "data/catalogue/WeaponType.h"
#include "data/config/RewardType.h"
#include "engine/math/Vectors.h"
#include "server/Link.h"

namespace server {

// A player in a battle: what he carries, how he is, and what he has done.
class Fighter {
 public:
  Fighter(World& world, const std::shared_ptr<Link>& link, int actor, BattleTeam team);

  std::weak_ptr<Link> Client;
  const int UserId;
  const int Actor;
  const BattleTeam Team;
  // He has got the state of the battle; what happened before that is in it.
  bool KnowsBattle = false;

  struct Weapon {
    int Id;
    WeaponType Type;
    int Damage;
    int ReloadTime;  // milliseconds
    int Magazine;
    int Loaded;
    int Reserve;
  };
  int Level() const { return _world.Find(UserId)->Parts.at("info").at("lvl"); }
  // None when he doesn't carry it.
  Weapon* Find(WeaponType type);
  Weapon* Find(int id);

  // Comes to life with the whole content of a kit; the first one takes the place of one that he lacks.
  void Spawn(int kit, const engine::Vec3& place, float turn);
  // Half of it, at most, is taken by the armour.
  struct Loss {
    int Health;
    int Armour;
  };
  Loss Hurt(int damage);
  bool IsAlive() const { return Health > 0; }

  int Health = 0;
  int Armour = 0;
  engine::Vec3 Position;

  int Kills = 0;
  int Deaths = 0;
  // Sums of what the rewards are worth.
  struct {
    int Experience = 0;
    int Points = 0;
    int Trophies = 0;
    int Credits = 0;
  } Earned;
  engine::Bytes Rewards;
  void Earn(GameLogic::Reward::RewardType reward);

  // ---- as the clients read it
  engine::Table Profile() const;
  engine::Table SpawnData() const;
  // The running score.
  engine::Table Tally() const;
  engine::Table Results() const;

 private:
  void TakeKit(int number);
  void TakeWeapon(const Json& item);

  World& _world;
  std::vector<Weapon> _weapons;
  engine::Table _kit;
  int _maxHealth = 0;
  int _maxArmour = 0;
  float _turn = 0;
};

// The numbers of a row that stand under a key of the protocol.
engine::Table NumbersOf(const Json& row);

}  // namespace server
