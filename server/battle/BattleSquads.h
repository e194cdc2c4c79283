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
  // Those whom its owner has called are its members from now on, since the signed list is older. A team is 1 or 2, or 0
  // for none yet. False when the squad has set out, or was sent back.
  bool Call(int id, int owner, const std::map<int, int>& teams);
  // Who is waited for may still cancel between connecting and joining.
  void Expect(const std::shared_ptr<BattleLink>& client);
  // Who leaves isn't waited for.
  void Leave(const BattleLink& member);
  // Who cancels the search hangs up.
  void Lose(const BattleLink& member);
  // He has left the squad, or his game has gone.
  void GiveUp(int player);
  void Update();

 private:
  struct Member {
    BattleTeam Team = BattleTeam::None;
    std::weak_ptr<BattleLink> Client;  // from its connecting on
    bool HasJoined = false;            // before that his client waits for no room

    std::shared_ptr<BattleLink> Here() const { return HasJoined ? Client.lock() : nullptr; }
    void Arrive(const std::shared_ptr<BattleLink>& client) { Client = client, HasJoined = true; }
  };
  struct Squad {
    int Owner = 0;
    Room Wanted;
    bool IsOpen = false;     // to fight others than themselves
    bool IsGivenUp = false;  // somebody can't come any more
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
