#pragma once

#include "network/realtime/battle/Codes.h"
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
class Match;

// The battles of the battle server.
class Rooms {
 public:
  explicit Rooms(World& world) : _world(world) {}

  // Tells everybody who watches the list. An empty room record is gone.
  int Add(Room room);
  void Change(int id, Room room);
  void Remove(int id);
  const std::map<int, Room>& All() const { return _rooms; }
  // The battle in a room, which begins with the first player. None when there is no such room.
  std::shared_ptr<Match> Open(int id);
  // Ends battles whose time is over.
  void Update();

  // What clients hear who ask whether they may play here.
  bool AreOpen = true;

 private:
  friend class BattleLink;
  void Tell(int id);

  World& _world;
  std::map<int, Room> _rooms;
  std::map<int, std::shared_ptr<Match>> _matches;
  int _nextId = 1;
  std::vector<std::weak_ptr<Link>> _watchers;
};

// The battle server: the probes for its ping and its rooms, and the players.
class BattleLink : public Link {
 public:
  BattleLink(World& world, Rooms& rooms, const engine::LogIn& logIn);

 protected:
  void Serve(std::uint8_t operation, const engine::Parameters& parameters) override;
  void OnDisconnected(engine::StatusCode reason) override;

 private:
  void JoinLobby();
  void SendConfiguration();
  void CreateRoom(const engine::Parameters& properties);
  void JoinRoom(int id);
  void LeaveRoom();
  void Refuse(Vexil::Network::Nexar::Battle::ReturnCode code);
  bool Play(std::uint8_t operation, const engine::Parameters& parameters);

  Rooms& _rooms;
  std::shared_ptr<Match> _match;  // that the player is in
  int _actor = 0;
};

}  // namespace server
