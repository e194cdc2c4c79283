/*
 * Takes a player from no connection into a lobby or a room. ConnectTo opens the link and
 * subscribes the helper to the connection's events; the lobby answer leads to OnInLobby, where a
 * subclass either finishes or asks for a room, and that answer comes to OnJoinedToRoom. Once the
 * link has begun, several failures share one road: the code hangs up, and the disconnect event
 * becomes Finish(false). Finish disposes of the helper before it calls the owner, so the outcome
 * is told at most once.
 */
#include "matchmaking/connectors/ConnectingHelpers.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"
#include "foundation/LogTexts.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/connectors/BaseRoomConnector.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"

using engine::Log;

namespace RoomConnectionTactics {

namespace {

// Knows no helper: it hangs up the shared connection, and the disconnect event carries the failure
// to whoever listens then.
engine::Routine HangUpLater() {
  co_await engine::Seconds(ConnectingHelper::LONGEST_ANSWER);
  Log::Error("[ConnectingHelper] The battle server doesn't answer");
  Connection().Disconnect();
}

}  // namespace

std::string ConnectingHelper::Tag() const {
  return ShortNameOf(typeid(*this));
}

void ConnectingHelper::Listen(bool listens) {
  BattleServerConnectionController& connection = Connection();
  SetListening(listens, connection.OnConnectionErrorEvent, this, &ConnectingHelper::OnConnectionErrorHandler);
  SetListening(listens, connection.OnDisconnectedFromServerEvent, this,
               &ConnectingHelper::OnDisconnectedFromServerHandler);
  SetListening(listens, connection.OnJoinedToLobbyEvent, this, &ConnectingHelper::OnJoinedToLobbyHandler);
  // OnJoinedToRoom is virtual, so this pointer to the base's method still calls the subclass's
  // override.
  SetListening(listens, connection.OnJoinedToRoomEvent, this, &ConnectingHelper::OnJoinedToRoom);
}

void ConnectingHelper::Dispose() {
  Listen(false);
  // Without its handler a later Finish tells nobody anything.
  _onWorkDone = nullptr;
  if (ConnectionManager::HasInstance()) {
    ConnectionManager::Instance().StopRoutine(_patience);
  }
}

void ConnectingHelper::Cancel() {
  Log::Info(Format("[{0}.Cancel()]", Tag()));
  // Comes before the hang-up, or the disconnect event would report a failure to an owner that has
  // cancelled.
  Dispose();
  Connection().Disconnect();
}

bool ConnectingHelper::ConnectTo(const ServerPtr& server) {
  // Finish calls the owner, who may drop the last reference; this one keeps the object until the
  // method returns. It needs a helper that a shared_ptr already owns.
  const std::shared_ptr<ConnectingHelper> self = shared_from_this();
  Log::Info(Format("[{0}.Connect()]", Tag()));
  if (Connection().Connect(server)) {
    Listen(true);
    AwaitAnswer();
    return true;
  }
  Log::Error(Format("[{0}.ConnectToServer()] Cant connect. Server={1}", Tag(), server));
  Finish(false);
  return false;
}

void ConnectingHelper::AwaitAnswer() {
  // The old timer has to go first. With the link begun at second 0 and the lobby reached at second
  // 10, the new limit is second 25; the old one would still hang up at 15.
  ConnectionManager::Instance().StopRoutine(_patience);
  _patience = ConnectionManager::Instance().StartRoutine(HangUpLater());
}

void ConnectingHelper::Finish(bool result) {
  const std::shared_ptr<ConnectingHelper> self = shared_from_this();
  // Taken out first, because Dispose clears the member.
  const DoneHandler handler = std::move(_onWorkDone);
  Log::Info(Format("[{0}.Finish(bool)] result={1}", Tag(), result));
  // The virtual call also runs the subclass's cleanup. It precedes the handler, so that the owner
  // can start another helper there while this one no longer listens to the same connection.
  Dispose();
  if (handler) {
    handler(result);
  }
}

void ConnectingHelper::OnConnectionErrorHandler(const std::string& reason) {
  Log::Error(Format("[{0}.OnConnectionErrorHandler()] Server={1}, reason={2}", Tag(), Connection().CurrentServerInfo(),
                    reason));
  Finish(false);
}

void ConnectingHelper::OnDisconnectedFromServerHandler(const std::string& reason, bool) {
  Log::Error(Format("[{0}.OnDisconnectedFromServerHandler()] Server={1}, reason={2}", Tag(),
                    Connection().CurrentServerInfo(), reason));
  Finish(false);
}

// A refusal becomes the failure when the connection is closed, so that the owner can go on to another server at once.
void ConnectingHelper::OnJoinedToLobbyHandler(ReturnCode returnCode) {
  if (returnCode == ReturnCode::Ok) {
    // Has to precede OnInLobby, which may finish the helper and so stop this timer. Started
    // afterwards, it would hang up a connection that was already handed over.
    AwaitAnswer();
    return OnInLobby();
  }
  Log::Error(Format("[{0}.OnJoinedToLobbyHandler(...)] Cant join to lobby! Server={1}, returnCode={2}", Tag(),
                    Connection().CurrentServerInfo(), returnCode));
  Connection().Disconnect();
}

// ---- the best server

void BestBattleServerConnectingHelper::Connect() {
  _currentPingUpdater = ConnectionManager::BattleServersManager().UpdateServersPing([this](auto&, bool success) {
    if (success) {
      ConnectTo(_currentPingUpdater->GetBestServer());
      return;
    }
    Log::Error(
        Format("[BestBattleServerConnectingHelper.OnBattleServersRefreshedHandler(...)] Cant refresh battle servers! "
               "success={0}",
               success));
    // Copied before Finish, whose Dispose lets go of the updater; the owner asks for it inside its
    // handler.
    _areAllUnsafe = _currentPingUpdater->AreAllUnsafe();
    Connection().Disconnect();
    // Called directly, since ConnectTo hasn't run and no disconnect event is heard yet.
    Finish(false);
  });
}

void BestBattleServerConnectingHelper::Dispose() {
  Release(_currentPingUpdater);
  ConnectingHelper::Dispose();
}

// ---- a new room

BestBattleServerRoomCreatingHelper::BestBattleServerRoomCreatingHelper(RoomSettingsRequest roomSettings,
                                                                       RoomChangedHandler onRoomChanged,
                                                                       DoneHandler onWorkDone)
    : BestBattleServerConnectingHelper(std::move(onWorkDone)),
      _roomSettings(std::make_shared<RoomSettingsRequest>(std::move(roomSettings))),
      _onRoomChangedHandler(std::move(onRoomChanged)) {
  _roomSettings->RoomConnectionMode = RoomConnectionMode::Create;
}

void BestBattleServerRoomCreatingHelper::Create() {
  Log::Info(Format("[BestBattleServerRoomCreatingHelper.Create()] _roomSettings={0}", _roomSettings));
  Connect();
}

void BestBattleServerRoomCreatingHelper::Dispose() {
  _onRoomChangedHandler = nullptr;
  BestBattleServerConnectingHelper::Dispose();
}

void BestBattleServerRoomCreatingHelper::OnInLobby() {
  Connection().CreateRoom(_roomSettings);
  // Told after CreateRoom and from the same shared object, so the handler sees what that call has
  // filled in.
  if (_onRoomChangedHandler) {
    _onRoomChangedHandler(*_roomSettings);
  }
}

void BestBattleServerRoomCreatingHelper::OnJoinedToRoom(ReturnCode returnCode, const std::string& debugMsg) {
  if (returnCode != ReturnCode::Ok) {
    Log::Error(
        Format("[BestBattleServerRoomCreatingHelper.OnJoinedToRoomHandler(...)] Cant join to room! _roomSettings={0}, "
               "returnCode={1}, debugMsg={2}",
               _roomSettings, returnCode, debugMsg));
  }
  Finish(returnCode == ReturnCode::Ok);
}

// ---- listed rooms

RoomsConnectingHelper::RoomsConnectingHelper(ResponseRooms rooms, RoomConnectionMode roomConnectingMode,
                                             RoomChangedHandler onRoomChanged, DoneHandler onWorkDone)
    : ConnectingHelper(std::move(onWorkDone)),
      _rooms(std::move(rooms)),
      _server(_rooms.empty() ? nullptr : _rooms.front()->Server()),
      _roomConnectingMode(roomConnectingMode),
      _onRoomChanged(std::move(onRoomChanged)) {}

void RoomsConnectingHelper::Connect() {
  // The constructor reads the server from the stored list, so _rooms must stay declared before
  // _server.
  ConnectTo(_server);
}

void RoomsConnectingHelper::JoinToCurrentRoom() {
  // A pass that sends no request drops the front room, also on continue. With A too late, B
  // refused by JoinRoom and C accepted, it returns with C in front, where FirstRoom finds it.
  for (; !_rooms.empty(); RemoveFirstRoom()) {
    const std::shared_ptr<ResponseRoom> room = _rooms.front();
    if (!room->IsRoomAvailToJoinByTime()) {
      Log::Info("[RoomsConnectingHelper.JoinToCurrentRoom(...)] It is too late to join " + room->ToStringShort());
      continue;
    }
    room->SetRoomConnectionMode(_roomConnectingMode);
    if (Connection().JoinRoom(room, false)) {
      return AwaitAnswer();
    }
  }
  Log::Error(Format("[RoomsConnectingHelper.JoinToCurrentRoom(...)] There is no any room! Server={0}", _server));
  Connection().Disconnect();
}

void RoomsConnectingHelper::OnJoinedToRoom(ReturnCode returnCode, const std::string&) {
  if (returnCode == ReturnCode::Ok) {
    Finish(true);
  } else if (!_rooms.empty()) {
    // The refused room is still in front, and without this it would be asked for again.
    RemoveFirstRoom();
    JoinToCurrentRoom();
  }
}

void RoomsConnectingHelper::RemoveFirstRoom() {
  _rooms.erase(_rooms.begin());
  // Dropping the last room is not reported here, as there is no next one to show.
  if (!_rooms.empty() && _onRoomChanged) {
    _onRoomChanged(*_rooms.front());
  }
}

}  // namespace RoomConnectionTactics
