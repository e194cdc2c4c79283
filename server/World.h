#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <string>

#include "server/Catalogue.h"
#include "server/Faults.h"

namespace server {

// Somebody who plays here, in the parts of NewPlayer.json. A reference to a part stays good; one to a member of a part
// ends when that part gets another member.
struct Player {
  int Id = 0;
  std::map<std::string, Json> Parts;

  Json& operator[](const std::string& part) { return Parts[part]; }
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
};

// The number of a main counter of the client, as save events name it.
constexpr int KEYS_COUNTER = 6;

// Thrown to answer a request with "no".
struct Refused {
  Error Code = Error::System;
};

// What all the servers share: the players, the goods, the time. Whoever touches it holds the lock.
class World {
 public:
  // Players are read from the file and kept there; without a name they are forgotten with the program.
  World(const std::string& content, std::string saveFile);

  std::recursive_mutex Lock;
  const Catalogue Goods;
  server::Faults Faults;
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
  // None when the token is wrong.
  Player* LogIn(const std::string& registration, const std::string& token);
  bool IsRegistered(const std::string& registration) const;
  // A new key for the player's session; the old one ends.
  std::string OpenSession(Player& player);
  // None when the key is wrong.
  Player* FindSession(int id, const std::string& key);
  Player* Find(int id);
  std::map<int, Player>& Players() { return _players; }

  // ---- changes
  // Takes every amount of a price at a duration ("1", "7", "30", "P"), or throws Refused and takes nothing.
  void Pay(Player& player, const Json& price, const std::string& duration = "P");
  // A change that the client hands to the game-logic server, which accepts it once.
  std::string Sign(Player& player, int operation);
  bool Redeem(Player& player, int operation, const std::string& signature);
  // What the next save event adds to a main counter of the client. Only for what the client doesn't add by itself.
  void Owe(Player& player, int counter, int amount);
  Json TakeOwed(Player& player);
  // To a player on the game-logic server, at once.
  std::function<void(int player)> SendSave;
  // What the game-logic server was handed, in order.
  struct TakenChange {
    int Player;
    int Operation;
    bool IsAccepted;
    bool operator==(const TakenChange&) const = default;
  };
  std::vector<TakenChange> Taken;

  // Runs on the servers' thread, under the lock.
  void Later(int milliseconds, std::function<void()> function);
  void RunDue();

  // Writes the players when something has changed.
  void MarkChanged() { _changed = true; }
  void Save();

 private:
  std::string _saveFile;
  bool _changed = false;
  int _nextId = 1001;
  std::map<int, Player> _players;
  std::multimap<std::chrono::steady_clock::time_point, std::function<void()>> _later;
};

// Unguessable, of letters and digits that a URL can hold.
std::string NewSecret();
// Secrets are kept as this only.
std::string Fingerprint(const std::string& secret);

}  // namespace server
