#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <random>
#include <string>

#include "network/realtime/GMCodes.h"
#include "server/Catalogue.h"
#include "server/Faults.h"
#include "server/SaveFile.h"

namespace server {

class Link;

// A change of a player that the web server signs and the game-logic server takes.
using Change = Vexil::Network::Nexar::GM::OperationCode;
using SaveKey = Vexil::Network::Nexar::GM::TarskUserSaveKeys;

// Somebody who plays here, in the parts of NewPlayer.json. A reference to a part stays good; one to a member of a part
// ends when that part gets another member.
struct Player {
  int Id = 0;
  std::map<std::string, Json> Parts;
  // When somebody last reached for a part that he might change. Whoever only looks at many players uses Parts.
  std::chrono::steady_clock::time_point Reached;

  Json& operator[](const std::string& part) {
    Reached = std::chrono::steady_clock::now();
    return Parts[part];
  }
  std::string Name() const { return Parts.at("info").at("un"); }
  int Level() const { return Parts.at("info").at("lvl"); }
  // The thing on a shelf of the inventory; null when it isn't there.
  Json* Owned(const std::string& shelf, int id, const std::string& key = "id");
};

// Error codes that the client knows.
enum class Error {
  Maintenance = 50,
  TryAgain = 55,
  System = 100,
  MissingMoney = 101,
  ItemNotFound = 118,
  ChestNotFound = 200,
  ChestLocked = 202,
  NameInvalid = 300,
  NameLength = 301,
  NameExists = 302,
  ClanName = 350,
  ClanNameLength = 351,
  ClanNameExists = 352,
  ClanTag = 353,
  ClanTagLength = 354,
  ClanTagExists = 355,
  ClanLevelTooLow = 356,
  AlreadyInClan = 357,
  ClanIsFull = 358,
  ClanAccessDenied = 360,
  ClanIsClosed = 361,
  BlueprintRequestTooSoon = 362,
  BlueprintCount = 363,
  ClanIsOpen = 364,
  ClanOnlyByRequest = 365,
  ClanTrophiesTooFew = 366,
  HasFoundedClan = 367,
};

// Thrown to answer a request with "no".
struct Refused {
  Error Code = Error::System;
};

// What all the servers share: the players, the goods, the time. Whoever touches it holds the lock.
class World {
 public:
  // Players are read from the file and kept there; without a name they are forgotten with the program.
  World(Catalogue goods, const std::string& saveFile);

  std::recursive_mutex Lock;
  Catalogue Goods;
  server::Faults Faults;
  std::mt19937 Dice;
  // Unix seconds.
  std::function<std::int64_t()> Clock;
  std::int64_t Now() const { return Clock(); }
  // The battle server's.
  std::function<std::uint32_t()> BattleClock;
  // Its milliseconds as battle messages tell them, in 31 bits, some time from now.
  int BattleTime(int later = 0) const { return static_cast<int>((BattleClock() + later) & 0x7FFFFFFF); }

  // ---- log-in
  struct Registration {
    server::Player* Player = nullptr;
    std::string Id;
    std::string Token;
  };
  // The player of a device, made at the first time; a known one gets a new token.
  Registration Register(const std::string& device);
  // Hears of each new player.
  std::function<void(Player&)> Welcome;
  // None when nobody has this registration.
  Player* FindRegistered(const std::string& registration);
  // A new key for the player's session; the old one ends.
  std::string OpenSession(Player& player);
  // None when the key is wrong.
  Player* FindSession(int id, const std::string& key);
  // Whether it was the key until the player's last log-in.
  bool HasEnded(int id, const std::string& key);
  Player* Find(int id);
  std::map<int, Player>& Players() { return _players; }
  // What a table shows of a player, or of one of the regulars, who are only there for the tables.
  std::optional<Json> PersonOf(int id);
  // By their ids, as texts.
  Json Clans = Json::object();
  // By the clan's id: its latest changes in the order in which they were made, with their signatures. Each tells itself
  // to the members, unless they know.
  std::map<int, std::deque<std::pair<std::string, std::function<void()>>>> ClanChanges;

  // ---- links
  void AddLink(const std::shared_ptr<Link>& link);
  // Those that are connected to "gm", "battle", "clan" or "social"; of one player, or of all.
  std::vector<std::shared_ptr<Link>> Links(const std::string& server, std::optional<int> player = {}) const;

  // ---- changes
  // Takes every amount of a price at a duration ("1", "7", "30", "P"), or throws Refused and takes nothing.
  void Pay(Player& player, const Json& price, const std::string& duration = "P");
  // What the client hands to a realtime server with an operation. It is accepted once, and then gives what was signed.
  std::string Sign(Player& player, int operation, Json content = Json::object());
  std::optional<Json> Redeem(Player& player, int operation, const std::string& signature);
  // What the next save event adds to a main counter of the client. Only for what the client doesn't add by itself.
  void Owe(Player& player, SaveKey counter, int amount);
  // What the game-logic server was handed, in order.
  struct TakenChange {
    int Player;
    Change Operation;
    bool IsAccepted;
    bool operator==(const TakenChange&) const = default;
  };
  std::vector<TakenChange> Taken;

  // Runs on the servers' thread, under the lock.
  void Later(int milliseconds, std::function<void()> function);
  void RunDue();

  // Writes what has changed; whoever confirms a change calls it first. False when the disk lacks something.
  void MarkChanged() { _changed = true; }
  bool Save();
  // Leaves the file in one piece.
  void SaveAtEnd();

 private:
  void Take(const Json& change, std::map<int, Player>& players, Json& clans) const;
  Json ChangesSince(std::chrono::steady_clock::time_point moment) const;
  Json Everything() const;
  std::int64_t Passed();

  std::optional<SaveFile> _file;
  bool _changed = false;
  int _nextId = 1001;
  std::map<int, Player> _players;
  // As the file has them.
  std::map<int, Player> _keptPlayers;
  Json _keptClans = Json::object();
  std::chrono::steady_clock::time_point _lastSave;
  std::vector<std::weak_ptr<Link>> _links;
  // By the engine's clock, which tests step. That one begins anew after 49 days, this one goes on.
  std::multimap<std::int64_t, std::function<void()>> _later;
  std::int64_t _passed = 0;
  std::uint32_t _ticks;
};

// Adds to a number that may not be there yet.
void Add(Json& counter, std::int64_t amount);
// Whether it is UTF-8. No other text gets into the world.
bool IsText(const std::string& bytes);
// In characters, not bytes.
std::size_t LengthOf(const std::string& text);
// Runs a step of the server. Its failure is told on the terminal, and gives false.
bool Attempt(const std::string& what, const std::function<void()>& step);
// A line on the terminal, without what a terminal would take for a command.
void Complain(const std::string& line);

// Unguessable, of letters and digits that a URL can hold.
std::string NewSecret();
// Secrets are kept as this only.
std::string Fingerprint(const std::string& secret);

}  // namespace server
