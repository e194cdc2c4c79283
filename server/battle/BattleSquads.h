#pragma once

#include "server/battle/BattleLink.h"

namespace server {

// Squads on their way into a battle. Their owner comes with a list of the members that the web server has signed; when
// all are here they enter one room. Nobody sets out without somebody else: if one cancels the search, or doesn't come,
// the others are sent back to their squad.
class BattleSquads {
 public:
  BattleSquads(World& world, Rooms& rooms) : _world(world), _rooms(rooms) {}

  // They give the answer, or throw NoEntry.
  Parameters Make(const std::shared_ptr<BattleLink>& owner, Operation operation, const Parameters& properties);
  Parameters Join(const std::shared_ptr<BattleLink>& member, int id);
  // Who leaves isn't waited for.
  void Leave(const BattleLink& member);
  // Who cancels the search hangs up.
  void Lose(const BattleLink& member);
  void Update();

 private:
  struct Member {
    BattleTeam Team = BattleTeam::None;
    std::weak_ptr<BattleLink> Client;
  };
  struct Squad {
    Room Wanted;
    bool IsOpen = false;  // to fight others than themselves
    std::map<int, Member> Members;
    int LastArrival = 0;
  };

  void Depart(const Squad& squad);
  static void SendBack(const Squad& squad);
  std::optional<int> FindRoom(const Squad& squad) const;

  World& _world;
  Rooms& _rooms;
  std::map<int, Squad> _squads;
  int _nextId = 1;
};

}  // namespace server
