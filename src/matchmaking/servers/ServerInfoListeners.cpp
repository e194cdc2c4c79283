/*
 * Visits the lobby of one battle server and reports how that went. Start begins the connection,
 * Update runs the time limit, and the answer to the join request tells whether the server takes
 * players. Failures go out through Fail. Success goes out through Succeed, which the ping probe
 * calls on joining and the rooms probe when the room list arrives. The result flags are set before
 * a handler runs, since the updater counts them from inside it.
 */
#include "matchmaking/servers/ServerInfoListeners.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "network/realtime/battle/Responses.h"

using engine::Log;
using engine::PeerState;
using engine::StatusCode;
namespace Protocol = Vexil::Network::Nexar::Battle;

BaseServerInfoListener::BaseServerInfoListener(ServerPtr server)
    : BattleListener(engine::ConnectionProtocol::Udp), _server(std::move(server)) {}

bool BaseServerInfoListener::Start(bool isInfiniteUpdate, SuccessHandler onSuccessHandler,
                                   ErrorHandler onErrorHandler) {
  _isAvailable = _isRefreshed = _isUnsafe = false;
  _isInfiniteUpdate = isInfiniteUpdate;
  _isHurried = false;
  _onSuccessHandler = std::move(onSuccessHandler);
  _onErrorHandler = std::move(onErrorHandler);
  _state = BattlePingState::Connecting;
  // Covers the connecting only; OnConnected replaces it with the limit for the answer, so it has
  // to be set before that call.
  _timeToDisconnect = Configuration::TimoutSecForGetBattleServerInfoResponse();
  if (IsPeerConnected()) {
    OnConnected();
  }
  // A peer that is still connected has just asked for the lobby again, and gives false here
  // because no new connection was begun.
  return Peer().State() == PeerState::Disconnected && ConnectTo(Format("{0}:{1}", _server->Host(), _server->UdpPort()));
}

void BaseServerInfoListener::Update() {
  BattleListener::Update();
  const float left = _timeToDisconnect - engine::Time::PhysicsStep();
  // While this holds, the time left keeps its last positive value, so the check is repeated in
  // each step. With 0.01 left and a step of 0.02, the probe waits until it is hurried or the
  // handshake ends.
  const bool isAwaited = left <= 0 && !_isHurried && Peer().State() == PeerState::Initialising;
  if (!_isRefreshed && _timeToDisconnect > 0 && !isAwaited) {
    _timeToDisconnect = left;
    // The stored value is now zero or less, which keeps later updates from hanging up again.
    if (left <= 0) {
      Log::Error(Format("[BaseServerInfoListener.ProcessCustomTimeout] Host={0}", _server->Host()));
      Disconnect();
    }
  }
}

void BaseServerInfoListener::Dispose() {
  Disconnect();
  _onSuccessHandler = nullptr;
  _onErrorHandler = nullptr;
}

bool BaseServerInfoListener::Equals(const BaseServerInfoListener& other) const {
  // Host and ping don't count, only type and ID.
  return _server->Type() == other._server->Type() && _server->ID() == other._server->ID();
}

std::string BaseServerInfoListener::ToText() const {
  return Format("[BaseServerInfoListener] ServerConfig={0}, IsActive={1}, IsRefreshed={2}, State={3}", _server,
                _isAvailable, _isRefreshed, _state);
}

void BaseServerInfoListener::OnStatusChanged(StatusCode statusCode) {
  switch (statusCode) {
    case StatusCode::Connect:
      return OnConnected();
    case StatusCode::SecurityExceptionOnConnect:
    case StatusCode::ExceptionOnConnect:
    case StatusCode::Exception:
      Log::Error(Format("[BaseServerInfoListener.ProcessServerConnectionError()] Host={0}, statusCode={1}",
                        _server->Host(), statusCode));
      // Only a security failure marks the server as unsafe; the updater's AreAllUnsafe reads this.
      _isUnsafe = statusCode == StatusCode::SecurityExceptionOnConnect;
      return Fail(Format("[BaseServerInfoListener.ProcessServerConnectionError] SC={0}", statusCode));
    case StatusCode::Disconnect:
    case StatusCode::TimeoutDisconnect:
    case StatusCode::DisconnectByServer:
    case StatusCode::DisconnectByServerUserLimit:
    case StatusCode::DisconnectByServerLogic:
      return ProcessDisconnected(statusCode);
    default:
      return;
  }
}

void BaseServerInfoListener::OnConnected() {
  constexpr float MORE = 5;  // seconds
  // Start doesn't reset the sum, so the first connection gets 5 seconds for the answer, the second
  // 10 and the third 15.
  _timeToDisconnect = _longestAnswer += MORE;
  _state = BattlePingState::Connected;
  SendJoinLobby();
}

void BaseServerInfoListener::ProcessDisconnected(StatusCode statusCode) {
  // Succeed sets Ready before it hangs up, so that this disconnect isn't reported as a failure.
  if (_state == BattlePingState::Ready) {
    return;
  }
  _state = BattlePingState::Disconected;
  if (statusCode == StatusCode::DisconnectByServerUserLimit) {
    Log::Error(Format("[DisconnectByServerUserLimit] {0}", _server->Host()));
  }
  Fail(Format("[BaseServerInfoListener.ProcessDisconnected] SC={0}", statusCode));
}

void BaseServerInfoListener::OnOperationResponse(const engine::OperationResponse& response) {
  // Taken from each response before anything else, as the success handler and GetBestServer read
  // the ping from the server's configuration.
  _server->UpdateNexarPing(Ping());
  const auto returnCode = static_cast<Protocol::ReturnCode>(response.ReturnCode);
  if (returnCode == Protocol::ReturnCode::AuthNotExist || returnCode == Protocol::ReturnCode::AuthInvalid) {
    return Fail(Format("[BaseServerInfoListener.OnOperationCodeError] BRC={0}", returnCode));
  }
  if (static_cast<OperationCode>(response.OperationCode) != OperationCode::JoinLobby) {
    return;
  }
  // An answer that can't be read says "not available".
  _isAvailable = false;
  engine::Guarded([&] { _isAvailable = Protocol::Operations::JoinLobbyResponse(response).Available; });
  if (_isAvailable) {
    // The rooms probe does nothing here and goes on waiting for its list, with the time limit
    // still running.
    return OnJoinedToLobby();
  }
  _isRefreshed = true;
  Log::Error(Format("[{3}.OnJoinedToLobby] Server {0} is not available! opResponse={1}, returcCode={2}",
                    _server->Host(), response, returnCode, ClassName()));
  // The state isn't Ready, so the disconnect goes through Fail and the updater stops waiting for
  // this server.
  Disconnect();
}

// The handlers may start the probe anew or dispose of it, so neither is called from its field.
void BaseServerInfoListener::Succeed(bool staysConnected) {
  _isRefreshed = true;
  if (!staysConnected) {
    _state = BattlePingState::Ready;
    Disconnect();
  }
  if (const SuccessHandler handler = std::exchange(_onSuccessHandler, nullptr)) {
    handler(*this);
  }
}

void BaseServerInfoListener::Fail(const std::string& reason) {
  if (const ErrorHandler handler = _onErrorHandler) {
    // Set before the call, because the handler may start the probe again, and Start clears the
    // flag. After Dispose there is no handler, and the flag stays as it is.
    _isRefreshed = true;
    handler(reason, *this);
  }
}

namespace {

// Entries under something else than a number are left out.
RoomListManager::RoomData ParseRoomList(const engine::Parameters& parameters) {
  RoomListManager::RoomData rooms;
  const engine::Value* list = parameters.Look(Protocol::ParameterKey::Data);
  // Without a readable table the result is an empty list, not an error.
  if (list == nullptr || !list->Is<engine::Table>()) {
    return rooms;
  }
  for (const auto& [id, values] : list->Get<engine::Table>()) {
    if (id.Is<int>()) {
      // A value that isn't room data marks the room as gone: 7 with data and 9 with a plain number
      // give a room 7 and an empty entry for 9.
      rooms[id.Get<int>()] =
          values.Is<ResponseRoom::Data>() ? std::optional(values.Get<ResponseRoom::Data>()) : std::nullopt;
    }
  }
  return rooms;
}

}  // namespace

void BattleServerInfoListener::OnEvent(const engine::EventData& event) {
  const auto code = static_cast<EventCode>(event.Code);
  if (code == EventCode::RoomListUpdate) {
    // Changes go straight to the shared table, without the updater.
    RoomListManager::Instance().UpdateRoomInfo(ServerConfig(), ParseRoomList(event.Parameters), GetServerTimestamp());
  } else if (code == EventCode::RoomList) {
    // Stored before Succeed, whose handler in the updater reads Rooms() and enters them in the
    // shared table.
    _rooms = RoomListManager::ParseRooms(ServerConfig(), ParseRoomList(event.Parameters), GetServerTimestamp());
    Succeed(IsInfiniteUpdate());
  }
}
