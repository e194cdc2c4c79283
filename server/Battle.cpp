#include "server/Battle.h"

namespace server {
namespace {

using engine::Parameters;
using engine::Table;
using engine::Value;

constexpr int DATA = 245;

constexpr int SERVER_CONFIG = 99;
constexpr int JOIN_LOBBY = 230;
constexpr int LEAVE = 254;

constexpr std::uint8_t ROOM_LIST_UPDATE = 251;
constexpr std::uint8_t ROOM_LIST = 252;

constexpr int AUTH_INVALID = -2;

std::uint8_t Byte(int value) {
  return static_cast<std::uint8_t>(value);
}

// In the order that the client reads.
std::vector<Value> Describe(const Room& room) {
  const auto number = [](int value) { return static_cast<std::int16_t>(value); };
  return {room.Map,
          number(room.LevelMin),
          number(room.LevelMax),
          room.Mode,
          number(room.TimeLimit),
          number(room.FragLimit),
          number(room.Users),
          number(room.MaxUsers),
          room.FriendlyFire,
          !room.Password.empty(),
          room.StartTime,
          Byte(room.State),
          Byte(room.AiMode)};
}

// The same for all modes and leagues: league 0 is the one that others fall back to.
Table Rewards(const Catalogue& goods) {
  Table deeds;
  for (const Json& row : goods.List("battle rewards")) {
    Table worth;
    for (const auto& [key, amount] : row.items()) {
      if (key != "t") {
        worth[Byte(std::stoi(key))] = amount.get<float>();
      }
    }
    deeds[Byte(row["t"])] = worth;
  }
  Table modes;
  for (int mode = 1; mode <= 128; mode *= 2) {
    modes[Byte(mode)] = Table{{std::int32_t{0}, deeds}};
  }
  return modes;
}

Table ModeSettings(const Catalogue& goods) {
  constexpr int KNIVES = 16;
  constexpr int GUN_GAME = 64;
  constexpr int PICK_WEAPON = 128;
  std::vector<std::int16_t> weapons;
  std::vector<std::uint8_t> kills;
  for (const Json& step : goods.List("gun game")) {
    weapons.push_back(step["w"]);
    kills.push_back(step["k"]);
  }
  // Grenades of the first and the second slot; the weapons and their kills; rounds played for one team.
  return {{Byte(KNIVES), Table{{Byte(2), Byte(0)}, {Byte(3), Byte(1)}}},
          {Byte(GUN_GAME), Table{{Byte(2), weapons}, {Byte(3), kills}}},
          {Byte(PICK_WEAPON), Table{{Byte(0), Byte(3)}}}};
}

Table AutoShotDelays(const Catalogue& goods) {
  Table delays{{Byte(0), std::int16_t{200}}};
  for (const Json& row : goods.List("auto shot")) {
    delays[Byte(row["type"])] = row["delay"].get<std::int16_t>();
  }
  return delays;
}

}  // namespace

int Rooms::Add(Room room) {
  const int id = _nextId++;
  Change(id, std::move(room));
  return id;
}

void Rooms::Change(int id, Room room) {
  _rooms[id] = std::move(room);
  Tell(id);
}

void Rooms::Remove(int id) {
  _rooms.erase(id);
  Tell(id);
}

void Rooms::Tell(int id) {
  const auto room = _rooms.find(id);
  const Value news = room == _rooms.end() ? Value() : Value(Describe(room->second));
  std::erase_if(_watchers, [](const std::weak_ptr<Link>& watcher) { return watcher.expired(); });
  for (const std::weak_ptr<Link>& watcher : _watchers) {
    watcher.lock()->Raise({ROOM_LIST_UPDATE, {{DATA, Table{{id, news}}}}});
  }
}

void BattleLink::Serve(std::uint8_t operation, const Parameters&) {
  // Only the ping may be measured by anybody.
  if (Me() == nullptr && Application() != "PING") {
    return Answer({}, AUTH_INVALID);
  }
  switch (operation) {
    case JOIN_LOBBY:
      return JoinLobby();
    case SERVER_CONFIG:
      return SendConfiguration();
    case LEAVE:
      return Answer();
    default:
      std::fprintf(stderr, "Nothing serves operation %d of the battle server yet\n", operation);
  }
}

void BattleLink::JoinLobby() {
  constexpr int AVAILABLE = 1;
  Answer({{AVAILABLE, _rooms.AreOpen}});
  if (Application() == "ROOMS" && _rooms.AreOpen) {
    Table list;
    for (const auto& [id, room] : _rooms.All()) {
      list[std::int32_t{id}] = Describe(room);
    }
    Raise({ROOM_LIST, {{DATA, list}}});
    _rooms._watchers.push_back(weak_from_this());
  }
}

void BattleLink::SendConfiguration() {
  constexpr int REWARDS = 100;
  constexpr int MODES = 102;
  constexpr int AUTO_SHOT = 103;
  Answer({{REWARDS, Rewards(_world.Goods)},
          {MODES, ModeSettings(_world.Goods)},
          {AUTO_SHOT, AutoShotDelays(_world.Goods)}});
}

}  // namespace server
