#pragma once

#include <functional>
#include <memory>

#include "engine/core/Life.h"
#include "engine/core/Routine.h"
#include "matchmaking/RoomSettingsRequest.h"
#include "matchmaking/rooms/ResponseRoom.h"

class BattleServersPingUpdater;

// The steps that connectors are made of. Each helper tells its outcome once, maybe from inside the call that starts it,
// and nothing after Dispose or Cancel. Its owner may let go of it inside the handler.
namespace RoomConnectionTactics {

class ConnectingHelper : public engine::EventTarget, public std::enable_shared_from_this<ConnectingHelper> {
 public:
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;
  using DoneHandler = std::function<void(bool success)>;

  // Seconds. A server may take the link and answer nothing.
  static constexpr float LONGEST_ANSWER = 15;

  virtual ~ConnectingHelper() = default;
  virtual void Dispose();
  // Also hangs up.
  void Cancel();

 protected:
  using ReturnCode = Vexil::Network::Nexar::Battle::ReturnCode;

  explicit ConnectingHelper(DoneHandler onWorkDone) : _onWorkDone(std::move(onWorkDone)) {}
  // From now on the end of the connection is the helper's failure. False, after that failure, when it can't begin.
  bool ConnectTo(const ServerPtr& server);
  virtual void OnInLobby() = 0;
  virtual void OnJoinedToRoom(ReturnCode, const std::string& /*debugMsg*/) {}
  // When the next answer doesn't come, it hangs up. Each answer that begins another wait has to call it.
  void AwaitAnswer();
  void Finish(bool result);
  // The class's name, for the log.
  std::string Tag() const;

 private:
  void Listen(bool listens);
  void OnConnectionErrorHandler(const std::string& reason);
  void OnDisconnectedFromServerHandler(const std::string& reason, bool isManagedDisconnection);
  void OnJoinedToLobbyHandler(ReturnCode returnCode);

  DoneHandler _onWorkDone;
  engine::RoutineHandle _patience;
};

// Into the lobby of one server.
class BattleServerConnectingHelper : public ConnectingHelper {
 public:
  explicit BattleServerConnectingHelper(DoneHandler onWorkDone) : ConnectingHelper(std::move(onWorkDone)) {}
  bool Connect(const ServerPtr& sc) { return ConnectTo(sc); }

 protected:
  void OnInLobby() override { Finish(true); }
};

// Into the lobby of the server with the lowest ping.
class BestBattleServerConnectingHelper : public ConnectingHelper {
 public:
  explicit BestBattleServerConnectingHelper(DoneHandler onWorkDone) : ConnectingHelper(std::move(onWorkDone)) {}
  void Connect();
  void Dispose() override;
  // Why it has failed: no battle server has proved who it is, and trying again won't help.
  bool AreAllUnsafe() const { return _areAllUnsafe; }

 protected:
  void OnInLobby() override { Finish(true); }

 private:
  std::shared_ptr<BattleServersPingUpdater> _currentPingUpdater;
  bool _areAllUnsafe = false;
};

// Into a new room on the server with the lowest ping.
class BestBattleServerRoomCreatingHelper : public BestBattleServerConnectingHelper {
 public:
  using RoomChangedHandler = std::function<void(const RoomSettingsRequest&)>;

  // The first handler hears the settings that were sent, with their map and mode chosen.
  BestBattleServerRoomCreatingHelper(RoomSettingsRequest roomSettings, RoomChangedHandler onRoomChanged,
                                     DoneHandler onWorkDone);
  void Create();
  void Dispose() override;

 protected:
  void OnInLobby() override;
  void OnJoinedToRoom(ReturnCode returnCode, const std::string& debugMsg) override;

 private:
  std::shared_ptr<RoomSettingsRequest> _roomSettings;
  RoomChangedHandler _onRoomChangedHandler;
};

// Into the first room of a list that takes the player. All of them lie on one server.
class RoomsConnectingHelper : public ConnectingHelper {
 public:
  using RoomChangedHandler = std::function<void(const ResponseRoom&)>;

  // The first handler hears of the next room whenever one is dropped.
  RoomsConnectingHelper(ResponseRooms rooms, RoomConnectionMode roomConnectingMode, RoomChangedHandler onRoomChanged,
                        DoneHandler onWorkDone);
  // When no room takes him, the failure is told only once the connection is closed and free for another server.
  void Connect();
  // None when all are dropped.
  std::shared_ptr<ResponseRoom> FirstRoom() const { return _rooms.empty() ? nullptr : _rooms.front(); }
  const ServerPtr& Server() const { return _server; }

 protected:
  void OnInLobby() override { JoinToCurrentRoom(); }
  void OnJoinedToRoom(ReturnCode returnCode, const std::string& debugMsg) override;

 private:
  void JoinToCurrentRoom();
  void RemoveFirstRoom();

  ResponseRooms _rooms;
  ServerPtr _server;
  RoomConnectionMode _roomConnectingMode;
  RoomChangedHandler _onRoomChanged;
};

// Disposes of a helper, if there is one, and lets go of it.
template <class Helper>
void Release(std::shared_ptr<Helper>& helper) {
  if (const std::shared_ptr<Helper> last = std::exchange(helper, nullptr)) {
    last->Dispose();
  }
}

}  // namespace RoomConnectionTactics
