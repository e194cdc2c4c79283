/*
 * Takes the operations of one client of the battle server. Serve decides by application and log-in
 * what the link may do; ServePlayer then handles rooms and squads and passes everything else to
 * the match that the player is in. _match and _actor belong together: Join sets both once the
 * match has let him in, and _actor means something only until LeaveRoom empties _match.
 */
#include "server/battle/BattleLink.h"

#include "network/realtime/battle/WireTypes.h"
#include "server/battle/BattleSquads.h"
#include "server/battle/Match.h"
#include "server/battle/RoomSettings.h"

namespace server {
namespace {

bool IsSameBattle(const Room& one, const Room& other) {
  return one.Mode == other.Mode && one.Map == other.Map && one.MaxUsers == other.MaxUsers && one.AiMode == other.AiMode;
}

}  // namespace

BattleLink::BattleLink(World& world, Rooms& rooms, const engine::LogIn& logIn)
    : Link(world, "battle", logIn), _rooms(rooms) {
  Vexil::Network::Nexar::Battle::RegisterSerialize();
}

void BattleLink::Serve(std::uint8_t code, const Parameters& parameters) {
  const auto operation = static_cast<Operation>(code);
  const bool isPing = Application() == "PING";
  try {
    // Only the ping may be measured by anybody, and a probe may only probe.
    if (operation == Operation::JoinLobby && (isPing || Me() != nullptr)) {
      JoinLobby();
    } else if (Me() == nullptr || isPing || Application() == "ROOMS") {
      // So a link of ROOMS can do nothing but join the lobby, even when its player is logged in.
      throw NoEntry{ReturnCode::AuthInvalid};
    } else {
      ServePlayer(operation, parameters);
    }
  } catch (const NoEntry& refusal) {
    Answer({}, static_cast<int>(refusal.Code));
  }
}

void BattleLink::ServePlayer(Operation operation, const Parameters& parameters) {
  switch (operation) {
    case Operation::ServerConfig:
      return Answer(ServerConfiguration(_world.Goods));
    case Operation::RefreshUserKits:  // a kit is read at each spawn
      return Answer();
    case Operation::CreateRoom:
      return CreateRoom(parameters);
    case Operation::JoinRoom: {
      const std::string* password = parameters.Find<std::string>(ParameterKey::Password);
      return Join(operation, parameters.Get<int>(ParameterKey::GameId), password == nullptr ? "" : *password);
    }
    case Operation::MakeSquad:
    case Operation::MakeCustomBattleSquad:
      return Answer(_rooms.Squads().Make(Self(), operation, parameters));
    case Operation::JoinSquad:
      return Answer(_rooms.Squads().Join(Self(), parameters.Get<int>(ParameterKey::SquadId)));
    case Operation::Leave:
      LeaveRoom();
      return Answer();
    default:
      if (_match == nullptr) {
        throw Denied("Not in a room");
      }
      _match->Serve(_actor, operation, parameters);
  }
}

// The client tells by the small numbers of its own operation which one was refused: slots, ids, the bot.
Parameters BattleLink::EchoOf(const engine::OperationRequest& request) const {
  Parameters echo;
  for (const auto& [key, value] : request.Parameters) {
    // Of a refused DropWeapon the slot comes back, which is a byte, but not the pose.
    if (value.Is<std::uint8_t>() || value.Is<std::int16_t>()) {
      echo[key] = value;
    }
  }
  return echo;
}

void BattleLink::Refuse(const engine::OperationRequest& request, const std::string& reason) {
  Answer(request.OperationCode, EchoOf(request), static_cast<int>(ReturnCode::SystemError), reason);
}

void BattleLink::JoinLobby() {
  Answer({{ParameterKey::Available, _rooms.AreOpen}});
  if (Application() == "ROOMS" && _rooms.AreOpen) {
    _rooms.Watch(Self());
  }
}

void BattleLink::CreateRoom(const Parameters& properties) {
  const Room room = RoomFrom(_world.Goods, properties, *Me());
  const std::optional<int> others = FindOthersWhoJustBegin(room);
  // He asked to create a room and is answered so, even if he lands in one that others began.
  Join(Operation::CreateRoom, others ? *others : _rooms.Add(room), room.Password);
}

// Those who search at the same moment all find nothing, and each would wait alone in a room of his own. Administrators
// and testers get the room that they ask for: their clients send no other request when they make one by hand.
std::optional<int> BattleLink::FindOthersWhoJustBegin(const Room& wanted) const {
  constexpr int LONGEST_SEARCH = 10'000;
  if (MayDebug(*Me()) || !wanted.Password.empty()) {
    return std::nullopt;
  }
  // Walks over a copy, so that the walk stays good even if Open changes the rooms.
  for (const auto& [id, room] : std::map(_rooms.All())) {
    // BattleTime(-StartTime) is the time since the start, and its 31 bits keep it right when the
    // clock wraps: started at 2,147,483,000 and now told as 352, it gives 1,000, which is under
    // 10,000.
    const bool hasJustBegun = room.State == Room::WAITING || _world.BattleTime(-room.StartTime) < LONGEST_SEARCH;
    if (hasJustBegun && !room.IsHidden && IsSameBattle(room, wanted)) {
      const std::shared_ptr<Match> match = _rooms.Open(id);
      if (match != nullptr && match->Check(*Me(), wanted.Password) == ReturnCode::Ok) {
        return id;
      }
    }
  }
  return std::nullopt;
}

void BattleLink::Join(Operation asked, int room, const std::string& password, BattleTeam team) {
  // The old room and squad are left before the new room is looked at, so a refusal leaves him in
  // none.
  LeaveRoom();
  const std::shared_ptr<Match> match = _rooms.Open(room);
  const ReturnCode verdict = match == nullptr ? ReturnCode::RoomNotFound : match->Check(*Me(), password);
  if (verdict != ReturnCode::Ok) {
    return Answer(asked, {}, static_cast<int>(verdict));
  }
  // Enter comes first because the answer needs the actor's number, and _match is set only once
  // that has succeeded.
  _actor = match->Enter(Self(), team);
  _match = match;
  Answer(asked,
         {{ParameterKey::ActorNr, _actor},
          {ParameterKey::RoomState, Byte(match->Settings().State)},
          {ParameterKey::GameProperties, PropertiesOf(_world.Goods, room, match->Settings())}},
         OK);
  match->OpenWhenReady();
}

void BattleLink::LeaveRoom() {
  _rooms.Squads().Leave(*this);
  // _match is emptied before Leave runs, so a second call finds no match to leave, while the local
  // pointer keeps this one alive until Leave returns.
  if (const std::shared_ptr<Match> match = std::exchange(_match, nullptr)) {
    match->Leave(_actor);
  }
}

void BattleLink::OnConnected() {
  if (Me() != nullptr && Application() != "PING" && Application() != "ROOMS") {
    _rooms.Squads().Expect(Self());
  }
}

void BattleLink::OnDisconnected(engine::StatusCode) {
  Attempt("Leaving a room", [this] {
    // Lose comes first, for LeaveRoom also takes him out of his squad, by the ordinary Leave. If
    // either fails, that is told on the terminal and goes no further.
    _rooms.Squads().Lose(*this);
    LeaveRoom();
  });
}

}  // namespace server
