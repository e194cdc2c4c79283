/*
 * Holds the players and clans in memory and decides what of them goes to the file. Methods that
 * alter a player mostly mark the world as changed; Save then compares the live state with copies
 * of what the file holds, writes the parts that differ, and brings the copies up to date with
 * Take, which also replays the file at the start. Secrets are handed out in clear while tokens,
 * session keys and signatures are kept as fingerprints. Delayed steps wait until RunDue is called
 * and run on a clock that outlasts the 32-bit tick counter.
 */
#include "server/World.h"

#include <openssl/rand.h>
#include <openssl/sha.h>

#include <chrono>
#include <cstdio>

#include "engine/core/Time.h"
#include "server/Link.h"

namespace server {
namespace {

std::uint32_t Ticks() {
  return static_cast<std::uint32_t>(engine::Time::Ticks());
}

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

// 16 random bytes become 32 hex digits. It throws rather than give out something that could be
// predicted.
std::string NewSecret() {
  unsigned char bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) {
    throw std::runtime_error("no random numbers");
  }
  return ToHex(bytes, sizeof bytes);
}

// What a client shows later is hashed again and compared, so the clear value needn't be kept.
std::string Fingerprint(const std::string& secret) {
  unsigned char digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), digest);
  return ToHex(digest, sizeof digest);
}

// A missing shelf is created empty by the lookup and gives null. A thing without the key counts as
// 0. The pointer goes into the shelf's array, so it holds only until something is added to or
// removed from that shelf.
Json* Player::Owned(const std::string& shelf, int id, const std::string& key) {
  for (Json& thing : Parts["inventory"][shelf]) {
    if (thing.value(key, 0) == id) {
      return &thing;
    }
  }
  return nullptr;
}

// Null counts as 0, so a member that [] has just created can be passed.
void Add(Json& counter, std::int64_t amount) {
  counter = (counter.is_null() ? 0 : counter.get<std::int64_t>()) + amount;
}

bool IsText(const std::string& bytes) {
  // Writing JSON checks for valid UTF-8 and throws this error at other bytes.
  try {
    Json(bytes).dump();
    return true;
  } catch (const Json::type_error&) {
    return false;
  }
}

std::size_t LengthOf(const std::string& text) {
  // Counts characters, not bytes, by leaving out the bytes that continue one in UTF-8: "é" has two
  // bytes and counts once.
  return std::ranges::count_if(text, [](unsigned char byte) { return (byte & 0xC0) != 0x80; });
}

void Complain(const std::string& line) {
  constexpr std::size_t LONGEST = 400;
  std::string shown = line.substr(0, LONGEST);
  // Line breaks become '?' too, so one complaint stays one line whatever text it quotes.
  std::ranges::replace_if(shown, [](unsigned char byte) { return byte < ' ' || byte > '~'; }, '?');
  std::fprintf(stderr, "Server: %s\n", shown.c_str());
}

bool Attempt(const std::string& what, const std::function<void()>& step) {
  try {
    step();
    return true;
  } catch (const std::exception& error) {
    Complain(what + " failed: " + error.what());
    return false;
  }
}

World::World(Catalogue goods, const std::string& saveFile)
    : Goods(std::move(goods)), Clock(&SystemClock), _ticks(Ticks()) {
  if (!saveFile.empty()) {
    _file.emplace(saveFile);
    _file->Read([this](const Json& change) { Take(change, _keptPlayers, _keptClans); });
    // The live state starts equal to the copies, so the first save finds only what has changed
    // since.
    _players = _keptPlayers;
    Clans = _keptClans;
    // The map is sorted by id, so its last player has the highest: after 1041 comes 1042, unless
    // _nextId is already beyond that.
    _nextId = _players.empty() ? _nextId : std::max(_nextId, _players.rbegin()->first + 1);
  }
}

void World::Take(const Json& change, std::map<int, Player>& players, Json& clans) const {
  // The first files held the players alone.
  for (const Json& parts : change.is_array() ? change : change.at("players")) {
    const int id = parts.at("info").at("u_id");
    if (!players.contains(id)) {
      // A part that is newer than the file begins like everybody's.
      players[id] = Player{id, Goods.NewPlayer()};
    }
    // A part is replaced as a whole, and parts that aren't named stay. This is why a change may
    // hold just the parts that differ.
    for (const auto& [part, value] : parts.items()) {
      players[id].Parts[part] = value;
    }
  }
  if (change.contains("clans")) {
    for (const auto& [id, clan] : change["clans"].items()) {
      clans[id] = clan;
    }
  }
}

// A device that is known gets its player back with the old registration but a new token, and the
// former token no longer matches. An empty device matches nobody, so it makes a new player each
// time.
World::Registration World::Register(const std::string& device) {
  Registration made{nullptr, NewSecret(), NewSecret()};
  for (auto& [id, player] : _players) {
    if (!device.empty() && player.Parts["device"] == device) {
      made.Player = &player;
      made.Id = player["registration"];
    }
  }
  if (made.Player == nullptr) {
    const int id = _nextId++;
    // The elements of a map keep their address when others are added, so pointers to players stay
    // good.
    made.Player = &(_players[id] = Player{id, Goods.NewPlayer()});
    Player& player = *made.Player;
    player["info"]["u_id"] = id;
    player["info"]["un"] = "Player" + std::to_string(id);
    player["device"] = device;
    player["registration"] = made.Id;
    if (Welcome) {
      Welcome(player);
    }
  }
  (*made.Player)["token"] = Fingerprint(made.Token);
  MarkChanged();
  return made;
}

std::optional<Json> World::PersonOf(int id) {
  Player* player = Find(id);
  if (player == nullptr) {
    // An id that no player has may be one of the catalogue's "regulars", whose entry is given as
    // it stands.
    const Json* regular = Goods.Find("regulars", "i", id);
    return regular == nullptr ? std::nullopt : std::make_optional(*regular);
  }
  const Json& totals = player->Parts["statistics"];
  // In thousandths, with "d" taken as at least 1: 15 and 10 give 1500, 7 and 0 give 7000.
  const int ratio = 1000 * totals.value("k", 0) / std::max(totals.value("d", 0), 1);
  return Json{{"i", id},
              {"n", player->Name()},
              {"l", player->Level()},
              {"tr", player->Parts["info"]["trop"]},
              {"kd", ratio},
              {"cid", player->Parts["cl"].value("cid", 0)},
              {"ct", player->Parts["cl"].value("t", "")}};
}

Player* World::FindRegistered(const std::string& registration) {
  for (auto& [id, player] : _players) {
    if (player.Parts["registration"] == registration) {
      return &player;
    }
  }
  return nullptr;
}

std::string World::OpenSession(Player& player) {
  std::string key = NewSecret();
  // The old fingerprint moves to "formerSession", so HasEnded can tell a key that was just
  // replaced from one that never fitted. It goes back one session only.
  player["formerSession"] = std::exchange(player["session"], Fingerprint(key));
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

bool World::HasEnded(int id, const std::string& key) {
  Player* player = Find(id);
  return player != nullptr && (*player)["formerSession"] == Fingerprint(key);
}

void World::AddLink(const std::shared_ptr<Link>& link) {
  // Links that are gone are dropped here, or the list would grow with each connection.
  std::erase_if(_links, [](const std::weak_ptr<Link>& old) { return old.expired(); });
  _links.push_back(link);
}

std::vector<std::shared_ptr<Link>> World::Links(const std::string& server, std::optional<int> player) const {
  std::vector<std::shared_ptr<Link>> links;
  for (const std::weak_ptr<Link>& weak : _links) {
    // The shared pointer keeps the link alive for as long as the caller holds the result.
    std::shared_ptr<Link> link = weak.lock();
    if (link != nullptr && link->Server() == server && link->IsConnected() && (!player || link->PlayerId() == player)) {
      links.push_back(std::move(link));
    }
  }
  return links;
}

void World::Pay(Player& player, const Json& price, const std::string& duration) {
  Json& purses = player["info"];
  // The first round only checks and the second takes. If a later currency falls short, the earlier
  // purses are still untouched. Marking the change is left to the caller.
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

std::string World::Sign(Player& player, int operation, Json content) {
  constexpr std::size_t MOST_OPEN = 200;
  Json& open = player["signed"];
  // Signatures that nobody redeems would pile up, so at 200 one makes room for the new one.
  if (open.size() >= MOST_OPEN) {
    open.erase(open.begin());
  }
  std::string signature = NewSecret();
  open[Fingerprint(signature)] = {{"operation", operation}, {"content", std::move(content)}};
  MarkChanged();
  return signature;
}

std::optional<Json> World::Redeem(Player& player, int operation, const std::string& signature) {
  Json& open = player["signed"];
  const auto found = open.find(Fingerprint(signature));
  // With the wrong operation the entry stays and can still be redeemed for the right one. After a
  // success it is erased, so a signature works once.
  if (found == open.end() || !found->is_object() || found->at("operation") != operation) {
    return std::nullopt;
  }
  Json content = found->at("content");
  open.erase(found);
  MarkChanged();
  return content;
}

void World::Owe(Player& player, SaveKey counter, int amount) {
  Add(player["owed"][std::to_string(static_cast<int>(counter))], amount);
  MarkChanged();
}

std::int64_t World::Passed() {
  const std::uint32_t ticks = Ticks();
  // The difference is taken in 32 bits, so it survives the counter's wrap: from 0xFFFFFFF0 to 0x10
  // are 32 ticks. Two calls must be less than 2^31 ticks apart.
  _passed += static_cast<std::int32_t>(ticks - _ticks);
  _ticks = ticks;
  return _passed;
}

void World::Later(int milliseconds, std::function<void()> function) {
  _later.emplace(Passed() + milliseconds, std::move(function));
}

void World::RunDue() {
  while (!_later.empty() && _later.begin()->first <= Passed()) {
    // The step is taken out before it runs, so it may call Later itself, and one that fails isn't
    // tried again.
    Attempt("A delayed step", _later.extract(_later.begin()).mapped());
  }
}

Json World::Everything() const {
  Json players = Json::array();
  for (const auto& [id, player] : _players) {
    players.push_back(player.Parts);
  }
  return {{"players", std::move(players)}, {"clans", Clans}};
}

// Of players whom nobody has reached for since the moment, nothing can have changed.
Json World::ChangesSince(std::chrono::steady_clock::time_point moment) const {
  Json players = Json::array();
  for (const auto& [id, player] : _players) {
    const auto kept = _keptPlayers.find(id);
    // A player who isn't in the file yet is always included; for the others the time check comes
    // first and spares the comparison of all their parts.
    if (kept != _keptPlayers.end() && (player.Reached < moment || player.Parts == kept->second.Parts)) {
      continue;
    }
    Json& changed = players.emplace_back(Json::object());
    for (const auto& [part, value] : player.Parts) {
      // The first tells whose they are.
      if (part == "info" || kept == _keptPlayers.end() || !kept->second.Parts.contains(part) ||
          kept->second.Parts.at(part) != value) {
        changed[part] = value;
      }
    }
  }
  Json clans = Json::object();
  for (const auto& [id, clan] : Clans.items()) {
    if (!_keptClans.contains(id) || _keptClans[id] != clan) {
      clans[id] = clan;
    }
  }
  // Null tells Write that there is nothing to add.
  return players.empty() && clans.empty() ? Json() : Json{{"players", std::move(players)}, {"clans", std::move(clans)}};
}

bool World::Save() {
  // Whoever holds a reference to a part may change it after a save. He does so within a request.
  constexpr std::chrono::seconds HELD{10};
  if (_changed && _file) {
    const auto now = std::chrono::steady_clock::now();
    // Looking back 10 seconds before the last save finds late changes: a player reached 5 seconds
    // before it is compared again, though he was compared then too.
    const Json change = ChangesSince(_lastSave - HELD);
    if (!_file->Write(change, [this] { return Everything(); })) {
      // The mark, the copies and _lastSave stay as they were, so the next save tries the same
      // changes again.
      return false;
    }
    if (!change.is_null()) {
      Take(change, _keptPlayers, _keptClans);
    }
    _lastSave = now;
  }
  _changed = false;
  return true;
}

void World::SaveAtEnd() {
  // The earliest moment makes it compare all players, whenever they were reached and whether or
  // not a change was marked. Changes that were added as lines are folded into one whole here.
  if (_file && (_file->HasChanges() || !ChangesSince({}).is_null())) {
    _file->WriteWhole(Everything());
  }
}

}  // namespace server
