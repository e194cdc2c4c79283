/*
 * Keeps the rooms and the matches played in them, and tells the watching clients what changes.
 * Both are stored under the same id, but a room exists from Add on and its match only from the
 * first Open. Add, Change and Remove send their news through Tell, hidden rooms excepted. A match
 * may remove its own room while it is being updated, so whoever updates one holds a share of it.
 */
#include "server/battle/Rooms.h"

#include "server/battle/BattleSquads.h"
#include "server/battle/Match.h"

namespace server {
namespace {

// In the order that the client reads.
std::vector<engine::Value> Describe(const Room& room) {
  // Of the password the list tells only whether there is one.
  return {room.Map,
          Short(room.LevelMin),
          Short(room.LevelMax),
          room.Mode,
          Short(room.TimeLimit),
          Short(room.FragLimit),
          Short(room.Users),
          Short(room.MaxUsers),
          room.FriendlyFire,
          !room.Password.empty(),
          room.StartTime,
          Byte(room.State),
          Byte(room.AiMode)};
}

}  // namespace

Rooms::Rooms(World& world) : _world(world), _squads(std::make_unique<BattleSquads>(world, *this)) {}
// Defined here because the header knows BattleSquads by name only, and the unique_ptr needs the
// whole type to delete it.
Rooms::~Rooms() = default;

int Rooms::Add(Room room) {
  const int id = _nextId++;
  Change(id, std::move(room));
  return id;
}

void Rooms::Change(int id, Room room) {
  const Room& kept = _rooms[id] = std::move(room);
  if (!kept.IsHidden) {
    Tell(id, Describe(kept));
  }
}

void Rooms::Remove(int id) {
  _matches.erase(id);
  // Removing an id a second time finds nothing and tells nobody.
  if (const auto removed = _rooms.extract(id); removed && !removed.mapped().IsHidden) {
    Tell(id, {});
  }
}

void Rooms::Watch(const std::shared_ptr<Link>& link) {
  Table list;
  for (const auto& [id, room] : _rooms) {
    if (!room.IsHidden) {
      list[id] = Describe(room);
    }
  }
  link->Tell(Event::RoomList, {{ParameterKey::Data, list}});
  // Whoever asks again is taken out first, so he doesn't get each change twice. Links that are
  // gone are dropped on the way.
  std::erase_if(_watchers, [&link](const std::weak_ptr<Link>& old) { return old.expired() || old.lock() == link; });
  _watchers.push_back(link);
}

std::shared_ptr<Match> Rooms::Open(int id) {
  if (_matches.contains(id)) {
    // The temporary copy keeps the match alive if its update removes the room. That is also why
    // the room is looked up only afterwards.
    std::shared_ptr(_matches.at(id))->Update();  // its time may be over by now
  }
  if (!_rooms.contains(id)) {
    return nullptr;
  }
  if (!_matches.contains(id)) {
    _matches.emplace(id, std::make_shared<Match>(_world, *this, id));
  }
  return _matches.at(id);
}

void Rooms::Update() {
  // One that ends is removed.
  for (const auto& [id, match] : std::map(_matches)) {
    // The loop runs over a copy of the map, so a Remove can't break the iteration or delete the
    // match in the middle of its update.
    match->Update();
  }
  _squads->Update();
}

void Rooms::Tell(int id, const engine::Value& news) {
  for (const std::weak_ptr<Link>& watcher : _watchers) {
    if (const std::shared_ptr<Link> link = watcher.lock()) {
      link->Tell(Event::RoomListUpdate, {{ParameterKey::Data, Table{{id, news}}}});
    }
  }
}

}  // namespace server
