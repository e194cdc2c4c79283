#pragma once

#include "server/Link.h"

namespace server {

// A battle that can be joined, as the lobby lists it.
struct Room {
  std::string Map;
  int LevelMin = 1;
  int LevelMax = 100;
  int Mode = 2;
  int TimeLimit = 5;  // minutes
  int FragLimit = 50;
  int Users = 0;
  int MaxUsers = 10;
  bool FriendlyFire = false;
  std::string Password;
  std::int32_t StartTime = 0;  // battle-server milliseconds
  int State = 1;               // 1 waits for players, 2 plays
  int AiMode = 0;
};

class BattleLink;

// The battles of the battle server.
class Rooms {
 public:
  // Tells everybody who watches the list. An empty room record is gone.
  int Add(Room room);
  void Change(int id, Room room);
  void Remove(int id);
  const std::map<int, Room>& All() const { return _rooms; }

  // What clients hear who ask whether they may play here.
  bool AreOpen = true;

 private:
  friend class BattleLink;
  void Tell(int id);

  std::map<int, Room> _rooms;
  int _nextId = 1;
  std::vector<std::weak_ptr<Link>> _watchers;
};

// The battle server: the probes for its ping and its rooms, and the players.
class BattleLink : public Link {
 public:
  BattleLink(World& world, Rooms& rooms, const engine::LogIn& logIn) : Link(world, "battle", logIn), _rooms(rooms) {}

 protected:
  void Serve(std::uint8_t operation, const engine::Parameters& parameters) override;

 private:
  void JoinLobby();
  void SendConfiguration();

  Rooms& _rooms;
};

}  // namespace server
