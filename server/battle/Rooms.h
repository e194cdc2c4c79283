#pragma once

#include <map>
#include <memory>

#include "engine/realtime/Values.h"
#include "server/Link.h"

namespace server {

// A battle that can be joined, as the lobby lists it.
struct Room {
  static constexpr int WAITING = 1;
  static constexpr int PLAYING = 2;

  std::string Map;
  int LevelMin = 1;
  int LevelMax = 100;
  int Mode = 2;
  int TimeLimit = 5;   // minutes
  int FragLimit = 50;  // kills of a fighter, or points of a team
  int Users = 0;       // without the bots
  int MaxUsers = 10;
  bool FriendlyFire = false;
  std::string Password;
  std::int32_t StartTime = 0;  // battle-server milliseconds
  int State = WAITING;
  int AiMode = 0;  // 1 bots for one player, 2 for several
  // Only who knows its id gets in.
  bool IsHidden = false;

  bool HasBots() const { return AiMode == 1 || AiMode == 2; }
};

class BattleSquads;
class Match;

// The battles of the battle server.
class Rooms {
 public:
  explicit Rooms(World& world);
  ~Rooms();

  // Tells everybody who watches the list.
  int Add(Room room);
  void Change(int id, Room room);
  void Remove(int id);
  const std::map<int, Room>& All() const { return _rooms; }
  // He gets the list now, and each change from now on.
  void Watch(const std::shared_ptr<Link>& link);
  // The battle in a room, which is made for the first player. None when there is no such room.
  std::shared_ptr<Match> Open(int id);
  // Lets the time pass in all battles.
  void Update();
  BattleSquads& Squads() { return *_squads; }

  // What clients hear who ask whether they may play here.
  bool AreOpen = true;

 private:
  void Tell(int id, const engine::Value& news);

  World& _world;
  std::map<int, Room> _rooms;
  std::map<int, std::shared_ptr<Match>> _matches;
  int _nextId = 1;
  std::vector<std::weak_ptr<Link>> _watchers;
  std::unique_ptr<BattleSquads> _squads;
};

}  // namespace server
