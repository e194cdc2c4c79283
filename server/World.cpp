#include "server/World.h"

#include <openssl/rand.h>
#include <openssl/sha.h>
#include <sys/stat.h>

#include <chrono>
#include <cstdio>
#include <fstream>

namespace server {
namespace {

std::string ToHex(const unsigned char* bytes, std::size_t count) {
  std::string text;
  for (std::size_t i = 0; i < count; ++i) {
    char digits[3];
    std::snprintf(digits, sizeof digits, "%02x", bytes[i]);
    text += digits;
  }
  return text;
}

std::int64_t SystemClock() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// The letters of a price's currencies and where a player keeps them.
constexpr std::pair<char, const char*> PURSES[] = {
    {'v', "vcur"}, {'r', "rcur"}, {'p', "pcur"}, {'s', "scur"}, {'b', "bcur"}};

}  // namespace

std::string NewSecret() {
  unsigned char bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) {
    throw std::runtime_error("no random numbers");
  }
  return ToHex(bytes, sizeof bytes);
}

std::string Fingerprint(const std::string& secret) {
  unsigned char digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
  return ToHex(digest, sizeof digest);
}

Json* Player::Owned(const std::string& shelf, int id, const std::string& key) {
  for (Json& thing : Parts["inventory"][shelf]) {
    if (thing.value(key, 0) == id) {
      return &thing;
    }
  }
  return nullptr;
}

World::World(const std::string& content, std::string saveFile)
    : Goods(content), Clock(&SystemClock), _saveFile(std::move(saveFile)) {
  std::ifstream stream(_saveFile);
  if (!stream) {
    return;
  }
  for (const Json& kept : Json::parse(stream)) {
    const int id = kept["info"]["u_id"];
    // A part that is newer than the file begins like everybody's.
    _players[id] = Player{id, Goods.NewPlayer()};
    for (const auto& [part, value] : kept.items()) {
      _players[id][part] = value;
    }
    _nextId = std::max(_nextId, id + 1);
  }
}

World::Registration World::Register(const std::string& device) {
  Registration made{nullptr, NewSecret(), NewSecret()};
  for (auto& [id, player] : _players) {
    if (!device.empty() && player["device"] == device) {
      made.Player = &player;
      made.Id = player["registration"];
    }
  }
  if (made.Player == nullptr) {
    const int id = _nextId++;
    made.Player = &(_players[id] = Player{id, Goods.NewPlayer()});
    Player& player = *made.Player;
    player["info"]["u_id"] = id;
    player["info"]["un"] = "Player" + std::to_string(id);
    player["device"] = device;
    player["registration"] = made.Id;
  }
  (*made.Player)["token"] = Fingerprint(made.Token);
  MarkChanged();
  return made;
}

bool World::IsRegistered(const std::string& registration) const {
  return std::any_of(_players.begin(), _players.end(),
                     [&](const auto& entry) { return entry.second.Parts.at("registration") == registration; });
}

Player* World::LogIn(const std::string& registration, const std::string& token) {
  for (auto& [id, player] : _players) {
    if (player["registration"] == registration && player["token"] == Fingerprint(token)) {
      return &player;
    }
  }
  return nullptr;
}

std::string World::OpenSession(Player& player) {
  std::string key = NewSecret();
  player["session"] = Fingerprint(key);
  MarkChanged();
  return key;
}

Player* World::Find(int id) {
  const auto found = _players.find(id);
  return found == _players.end() ? nullptr : &found->second;
}

Player* World::FindSession(int id, const std::string& key) {
  Player* player = Find(id);
  return player != nullptr && (*player)["session"] == Fingerprint(key) ? player : nullptr;
}

void World::Pay(Player& player, const Json& price, const std::string& duration) {
  Json& purses = player["info"];
  for (const bool isOnlyLook : {true, false}) {
    for (const auto& [letter, purse] : PURSES) {
      const std::int64_t amount = price.value("t" + duration + letter, std::int64_t{0});
      const std::int64_t left = purses.value(purse, std::int64_t{0}) - amount;
      if (isOnlyLook && amount > 0 && left < 0) {
        throw Refused{Error::MissingMoney};
      }
      if (!isOnlyLook && amount > 0) {
        purses[purse] = left;
      }
    }
  }
}

std::string World::Sign(Player& player, int operation) {
  std::string signature = NewSecret();
  player["signed"][Fingerprint(signature)] = operation;
  return signature;
}

bool World::Redeem(Player& player, int operation, const std::string& signature) {
  Json& open = player["signed"];
  const std::string key = Fingerprint(signature);
  if (!open.contains(key) || open[key] != operation) {
    return false;
  }
  open.erase(key);
  MarkChanged();
  return true;
}

void World::Owe(Player& player, int counter, int amount) {
  Json& owed = player["owed"][std::to_string(counter)];
  owed = (owed.is_null() ? 0 : owed.get<int>()) + amount;
  MarkChanged();
}

Json World::TakeOwed(Player& player) {
  return std::exchange(player["owed"], Json::object());
}

void World::Later(int milliseconds, std::function<void()> function) {
  _later.emplace(std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds), std::move(function));
}

void World::RunDue() {
  while (!_later.empty() && _later.begin()->first <= std::chrono::steady_clock::now()) {
    _later.extract(_later.begin()).mapped()();
  }
}

void World::Save() {
  if (!std::exchange(_changed, false) || _saveFile.empty()) {
    return;
  }
  Json all = Json::array();
  for (const auto& [id, player] : _players) {
    all.push_back(player.Parts);
  }
  // Replaced as a whole, so that a crash loses nothing older.
  const std::string fresh = _saveFile + ".new";
  {
    std::ofstream stream(fresh);
    chmod(fresh.c_str(), S_IRUSR | S_IWUSR);
    stream << all.dump(1) << '\n';
    if (!stream.flush()) {
      return;
    }
  }
  std::rename(fresh.c_str(), _saveFile.c_str());
}

}  // namespace server
