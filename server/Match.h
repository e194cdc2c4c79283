#pragma once

#include "server/Battle.h"
#include "server/Fighter.h"

struct ShotTarget;

namespace server {

// The battle in a room. Its rules are few: the teams are filled evenly, shots hurt, and the room's limits end it.
//
// Players are named by their actor number. An operation that lacks something, or has it with another type, throws.
class Match {
 public:
  Match(World& world, Rooms& rooms, int id);

  const Room& Settings() const { return _room; }
  // Whether this user may come in.
  Vexil::Network::Nexar::Battle::ReturnCode Check(int userId) const;
  // Gives the actor number.
  int Enter(const std::shared_ptr<Link>& link);
  void Leave(int actor);
  // Ends the battle when its time is over.
  void Update();

  // ---- what a player does
  void SendState(int actor);
  void Spawn(int actor, const engine::Parameters& wish);
  void Move(int actor, const engine::Parameters& move);
  void Animate(int actor, const engine::Parameters& state);
  void Shoot(int actor, const engine::Parameters& shot);
  // They give the answer.
  engine::Parameters SwitchWeapon(int actor, const engine::Parameters& wish);
  engine::Parameters Reload(int actor, const engine::Parameters& wish);
  void Say(int actor, const engine::Parameters& message);

 private:
  using Event = Vexil::Network::Nexar::Battle::EventCode;
  using Test = std::function<bool(const Fighter&)>;

  void Tell(Event event, const engine::Parameters& parameters, const Test& isMeant = {}, bool isReliable = true) const;
  void CountUsers();
  std::vector<const Json*> SpawnRows() const;
  bool IsForAll() const;  // everybody against everybody
  bool AreEnemies(const Fighter& one, const Fighter& other) const;
  void Hurt(const Fighter& shooter, const Fighter::Weapon& weapon, ShotTarget& hit);
  void Kill(Fighter& killer, Fighter& victim, const Fighter::Weapon& weapon, std::uint8_t hitZone);
  bool IsDecided() const;
  void End();
  void Pay(const Fighter& fighter);
  engine::Table TeamScores() const;

  World& _world;
  Rooms& _rooms;
  const int _id;
  Room _room;
  std::map<int, Fighter> _fighters;
  std::map<BattleTeam, int> _kills;
  int _spawns = 0;
  bool _isOver = false;
};

}  // namespace server
