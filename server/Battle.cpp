/*
 * Keeps the list of rooms and serves the links of players to the battle server. Rooms holds
 * settings and running matches under the same ids, and a change to the settings goes through Tell
 * to the links that watch the lobby. A BattleLink handles lobby, configuration and room operations
 * itself; once JoinRoom has set its match and actor number, Play passes the other operations to
 * that Match. Entering a room goes through LeaveRoom first, so a link is in one match at most. The
 * free functions turn rooms and catalogue lists into the tables that are sent.
 */
#include "server/Battle.h"

#include "data/config/GameModeType.h"
#include "network/realtime/battle/WireTypes.h"
#include "server/Match.h"

namespace server {
namespace {

using engine::Parameters;
using engine::Table;
using engine::Value;
using Vexil::Network::Nexar::Battle::EventCode;
using Vexil::Network::Nexar::Battle::OperationCode;
using Vexil::Network::Nexar::Battle::ParameterKey;
using Vexil::Network::Nexar::Battle::ReturnCode;

std::uint8_t Byte(int value) {
  return static_cast<std::uint8_t>(value);
}

// In the order that the client reads.
std::vector<Value> Describe(const Room& room) {
  // The client tells these values apart by position alone, so a new one can't be put between them.
  // The password itself stays here; only whether there is one goes out.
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

// The same for those who are inside.
Table PropertiesOf(int id, const Room& room) {
  using Key = ParameterKey;
  // Users, password and start time are left out, and JoinRoom sends the state under a key of its
  // own.
  const auto number = [](int value) { return static_cast<std::int16_t>(value); };
  return {{Key::GameId, id},
          {Key::Map, room.Map},
          {Key::GameMode, Byte(room.Mode)},
          {Key::TimeLimit, number(room.TimeLimit)},
          {Key::FragLimit, number(room.FragLimit)},
          {Key::FriendlyFire, room.FriendlyFire},
          {Key::LvlMin, number(room.LevelMin)},
          {Key::LvlMax, number(room.LevelMax)},
          {Key::MaxUsers, number(room.MaxUsers)},
          {Key::AIMode, Byte(room.AiMode)}};
}

// The same for all modes and leagues: league 0 is the one that others fall back to.
Table Rewards(const Catalogue& goods) {
  Table deeds;
  for (const Json& row : goods.List("battle rewards")) {
    deeds[Byte(row["t"])] = NumbersOf(row);
  }
  Table modes;
  // Modes are single bits here. 128 is the highest that fits a byte; 256 would become 0 in Byte.
  for (int mode = 1; mode <= 128; mode *= 2) {
    modes[Byte(mode)] = Table{{std::int32_t{0}, deeds}};
  }
  return modes;
}

Table ModeSettings(const Catalogue& goods) {
  constexpr int KNIVES = 16;
  constexpr int GUN_GAME = 64;
  constexpr int PICK_WEAPON = 128;
  // The two lists run side by side: the weapon and the kills at one index are one step, in the
  // order of the catalogue's rows.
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
  // Type 0 has a delay even when the list has no row for it; a row with type 0 replaces this one.
  Table delays{{Byte(0), std::int16_t{200}}};
  for (const Json& row : goods.List("auto shot")) {
    delays[Byte(row["type"])] = row["delay"].get<std::int16_t>();
  }
  return delays;
}

}  // namespace

// Ids begin at 1 and only rise, so the id of a removed room isn't given to a later one.
int Rooms::Add(Room room) {
  const int id = _nextId++;
  Change(id, std::move(room));
  return id;
}

// The room is stored before Tell runs, because Tell sends what it finds in the map.
void Rooms::Change(int id, Room room) {
  _rooms[id] = std::move(room);
  Tell(id);
}

// With the room already erased, Tell finds nothing and sends an empty value under the id, which is
// how watchers learn that it is gone.
void Rooms::Remove(int id) {
  _matches.erase(id);
  _rooms.erase(id);
  Tell(id);
}

std::shared_ptr<Match> Rooms::Open(int id) {
  if (!_rooms.contains(id)) {
    return nullptr;
  }
  // This is a reference to the map's own slot, so the match made below is stored by the assignment
  // and the next call finds it.
  std::shared_ptr<Match>& match = _matches[id];
  if (match == nullptr) {
    match = std::make_shared<Match>(_world, *this, id);
  }
  return match;
}

void Rooms::Update() {
  // One that ends is removed.
  for (auto next = _matches.begin(); next != _matches.end();) {
    // A match may remove itself from the map during its Update. The iterator has moved on by then,
    // since erasing from a std::map spoils only iterators to the erased entry, and this copy keeps
    // the match alive until its Update returns.
    const std::shared_ptr<Match> match = (next++)->second;
    match->Update();
  }
}

void Rooms::Tell(int id) {
  const auto room = _rooms.find(id);
  const Value news = room == _rooms.end() ? Value() : Value(Describe(room->second));
  // Links that are gone are dropped here, before the loop uses what lock() gives.
  std::erase_if(_watchers, [](const std::weak_ptr<Link>& watcher) { return watcher.expired(); });
  for (const std::weak_ptr<Link>& watcher : _watchers) {
    watcher.lock()->Raise(
        {static_cast<std::uint8_t>(EventCode::RoomListUpdate), {{ParameterKey::Data, Table{{id, news}}}}});
  }
}

BattleLink::BattleLink(World& world, Rooms& rooms, const engine::LogIn& logIn)
    : Link(world, "battle", logIn), _rooms(rooms) {
  Vexil::Network::Nexar::Battle::RegisterSerialize();
}

void BattleLink::Serve(std::uint8_t operation, const Parameters& parameters) {
  // Only the ping may be measured by anybody.
  if (Me() == nullptr && Application() != "PING") {
    return Refuse(ReturnCode::AuthInvalid);
  }
  switch (static_cast<OperationCode>(operation)) {
    case OperationCode::JoinLobby:
      return JoinLobby();
    case OperationCode::ServerConfig:
      return SendConfiguration();
    case OperationCode::RefreshUserKits:  // a kit is read at each spawn
      return Answer();
    case OperationCode::CreateRoom:
      return CreateRoom(parameters);
    case OperationCode::JoinRoom:
      return JoinRoom(parameters.Get<int>(ParameterKey::GameId));
    case OperationCode::Leave:
      LeaveRoom();
      return Answer();
    default:
      // Play uses the match without asking, so the test for one has to come first. An operation
      // that ends here is only logged; the client gets no answer from this branch.
      if (_match == nullptr || !Play(operation, parameters)) {
        std::fprintf(stderr, "Nothing serves operation %d of the battle server yet\n", operation);
      }
  }
}

// False for what no battle here knows.
bool BattleLink::Play(std::uint8_t operation, const Parameters& parameters) {
  // Only SwitchWeapon and ReloadWeapon give back something that is answered here. The other calls
  // leave it to the match what the players hear.
  switch (static_cast<OperationCode>(operation)) {
    case OperationCode::GameStateRequest:
      _match->SendState(_actor);
      return true;
    case OperationCode::Spawn:
      _match->Spawn(_actor, parameters);
      return true;
    case OperationCode::Move:
      _match->Move(_actor, parameters);
      return true;
    case OperationCode::AnimateState:
      _match->Animate(_actor, parameters);
      return true;
    case OperationCode::Shot:
      _match->Shoot(_actor, parameters);
      return true;
    case OperationCode::SwitchWeapon:
      Answer(_match->SwitchWeapon(_actor, parameters));
      return true;
    case OperationCode::ReloadWeapon:
      Answer(_match->Reload(_actor, parameters));
      return true;
    case OperationCode::ChatMessage:
      _match->Say(_actor, parameters);
      return true;
    default:
      return false;
  }
}

void BattleLink::CreateRoom(const Parameters& properties) {
  using Key = ParameterKey;
  // What isn't named here keeps the default from Room, such as levels 1 to 100.
  Room room{.Map = properties.Get<std::string>(Key::Map),
            .Mode = properties.Get<std::uint8_t>(Key::GameMode),
            .FragLimit = properties.Get<std::int16_t>(Key::FragLimit),
            .MaxUsers = properties.Get<std::int16_t>(Key::MaxUsers),
            .FriendlyFire = properties.Get<bool>(Key::FriendlyFire)};
  properties.Read<std::int16_t>(Key::DBG_TimeLimit, room.TimeLimit);
  const int id = _rooms.Add(std::move(room));
  JoinRoom(id);
  // JoinRoom leaves the former match before anything else, so an empty _match means that entry was
  // refused. The room, which watchers have already heard of, is then taken back.
  if (_match == nullptr) {
    _rooms.Remove(id);
  }
}

void BattleLink::JoinRoom(int id) {
  // The former match is left even if the new one then refuses the player.
  LeaveRoom();
  const std::shared_ptr<Match> match = _rooms.Open(id);
  if (match == nullptr) {
    return Refuse(ReturnCode::RoomNotFound);
  }
  if (const ReturnCode refusal = match->Check(PlayerId()); refusal != ReturnCode::Ok) {
    return Refuse(refusal);
  }
  _match = match;
  _actor = match->Enter(shared_from_this());
  // Read after Enter, so a change of state that the player's entry causes is already in the
  // answer.
  const std::uint8_t state = Byte(match->Settings().State);
  Answer({{ParameterKey::ActorNr, _actor},
          {ParameterKey::RoomState, state},
          {ParameterKey::GameProperties, PropertiesOf(id, match->Settings())}});
  Raise({static_cast<std::uint8_t>(EventCode::RoomStateUpdated), {{ParameterKey::RoomState, state}}});
}

void BattleLink::LeaveRoom() {
  // The exchange empties _match before Leave is called, so a disconnect after an ordinary leave
  // does nothing more. The local pointer keeps the match alive during the call.
  if (const std::shared_ptr<Match> match = std::exchange(_match, nullptr)) {
    match->Leave(_actor);
  }
}

void BattleLink::OnDisconnected(engine::StatusCode) {
  LeaveRoom();
}

void BattleLink::Refuse(ReturnCode code) {
  Answer({}, static_cast<int>(code));
}

void BattleLink::JoinLobby() {
  Answer({{ParameterKey::Available, _rooms.AreOpen}});
  // Other applications only learn whether the rooms are open. The whole list goes out before the
  // link becomes a watcher, so later single updates build on it. A watcher is held weakly and
  // doesn't outlive its connection for the list's sake.
  if (Application() == "ROOMS" && _rooms.AreOpen) {
    Table list;
    for (const auto& [id, room] : _rooms.All()) {
      list[std::int32_t{id}] = Describe(room);
    }
    Raise({static_cast<std::uint8_t>(EventCode::RoomList), {{ParameterKey::Data, list}}});
    _rooms._watchers.push_back(weak_from_this());
  }
}

void BattleLink::SendConfiguration() {
  Answer({{ParameterKey::Rewards, Rewards(_world.Goods)},
          {ParameterKey::GameModeConfigs, ModeSettings(_world.Goods)},
          {ParameterKey::AutoshotDelay, AutoShotDelays(_world.Goods)}});
}

}  // namespace server
