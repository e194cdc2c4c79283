#pragma once

#include <functional>
#include <set>

#include "server/battle/Fighter.h"
#include "server/battle/Rooms.h"

namespace server {

class Armoury;
class Bots;
class Combat;
class Killstreaks;
class Mode;
class Scores;
class Units;
struct Request;

// The battle in a room: who is there, its clock, and who hears of what. The rules are in its parts.
class Match {
 public:
  Match(World& world, Rooms& rooms, int id);
  ~Match();

  // ---- for the links
  ReturnCode Check(const Player& player, const std::string& password) const;
  // Gives the actor number.
  int Enter(const std::shared_ptr<Link>& link, BattleTeam team);
  // Ends the waiting for players when there are enough.
  void OpenWhenReady();
  void Leave(int actor);
  // Throws what is refused.
  void Serve(int sender, Operation operation, const Parameters& parameters);
  // Catches up with the battle server's clock.
  void Update();

  // ---- its parts
  const Room& Settings() const { return _room; }
  const Catalogue& Goods() const { return _world.Goods; }
  Mode& Rules() { return *_mode; }
  server::Scores& Scores() { return *_scores; }
  server::Combat& Combat() { return *_combat; }
  server::Armoury& Armoury() { return *_armoury; }
  server::Units& Units() { return *_units; }
  server::Killstreaks& Killstreaks() { return *_killstreaks; }

  // ---- who is there
  std::map<int, Fighter>& Fighters() { return _fighters; }
  // None when he has left.
  Fighter* Find(int actor);
  bool AreEnemies(const Fighter& one, const Fighter& other) const;
  // The one with fewer players; of equal ones, that with fewer bots.
  BattleTeam SmallerTeam() const;
  // In that team; where everybody is an enemy, among all. Bots make room.
  bool HasSpaceFor(std::size_t players) const;
  // He gets his actor number and his first kit; the others are told.
  Fighter& Add(Fighter fighter);
  void Remove(int actor);

  // ---- time, in milliseconds
  std::int64_t Now() const { return _now; }
  // Some time from now, as messages tell it.
  int ServerTime(std::int64_t later = 0) const;
  // A step must look for its fighters anew: they may have left.
  void After(int delay, std::function<void()> step);
  void Every(int period, std::function<void()> step);
  bool IsOver() const { return _state == State::Over; }
  // From 0 to one below the count.
  int Roll(std::size_t count);

  // ---- events, for the players who know the battle
  void Tell(Event event, const Parameters& parameters) const;
  // To all but the client that plays him, and to that one alone.
  void TellOthers(const Fighter& actor, Event event, const Parameters& parameters, bool isReliable = true) const;
  void TellOwner(const Fighter& actor, Event event, const Parameters& parameters) const;
  void Answer(const Fighter& actor, Operation operation, Parameters answer) const;

  // ---- operations
  void SendState(const Request& request);
  void Spawn(const Request& request);
  void Move(const Request& request);
  void Animate(const Request& request);
  void Say(const Request& request);
  void PassOn(const Request& request);
  void Debug(const Request& request);

 private:
  // The numbers are those of the clients.
  enum class State : std::uint8_t { Loading = 1, Over = 2, Playing = 3 };

  void Publish();
  bool HaveAllLoaded() const;
  void Begin();
  void Greet(const Fighter& player);
  Table StateFor(const Fighter& player);
  static Parameters MotionOf(const Fighter& fighter, int time);
  void Pack(Fighter& fighter, int kit);
  std::vector<Place> HiddenSpawns() const;
  Place SpawnPlace(const Fighter& fighter);
  // After each step: the scores are told, and a battle that is decided ends.
  void Conclude();
  void End();

  World& _world;
  Rooms& _rooms;
  const int _id;
  Room _room;
  const std::vector<Lookout> _lookouts;
  State _state = State::Loading;
  std::map<int, Fighter> _fighters;
  int _lastActor = 0;
  // Their last operations may still be on their way.
  std::set<int> _departed;

  std::int64_t _now = 0;
  std::int64_t _zero;  // of this clock on the server's
  std::multimap<std::int64_t, std::function<void()>> _timers;

  std::unique_ptr<server::Scores> _scores;
  std::unique_ptr<server::Combat> _combat;
  std::unique_ptr<server::Armoury> _armoury;
  std::unique_ptr<server::Units> _units;
  std::unique_ptr<server::Killstreaks> _killstreaks;
  std::unique_ptr<Bots> _bots;
  std::unique_ptr<Mode> _mode;
};

// The lowest id from 1 to 255 after the last one that isn't taken: messages hold them in a byte.
template <class Things>
int NextId(int& last, const Things& taken) {
  constexpr int MOST = 255;
  if (taken.size() >= MOST) {
    throw Denied("Too many at once");
  }
  do {
    last = last % MOST + 1;
  } while (taken.contains(last));
  return last;
}

}  // namespace server
