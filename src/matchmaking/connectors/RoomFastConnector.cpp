/*
 * Finds a battle without the player choosing a room. It refreshes the servers and tries their
 * rooms server by server; when the attempts are spent it creates a room of its own. Once inside, a
 * timer limits the wait for other players: when it runs out, the connector leaves the room but
 * keeps the link and, if the configuration allows, creates a room with an AI mode. From then on
 * _hasWaitedInVain changes how room states and a lost connection are handled, and failures on that
 * way mostly start the search over through Reconnect.
 */
#include "matchmaking/connectors/RoomFastConnector.h"

#include "data/catalogue/Map.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "ui/menu/LoadingBattleWindow.h"

using engine::Log;

namespace RoomConnectionTactics {

bool RoomFastConnector::Connect(RoomSettingsRequest roomSettings) {
  if (!CheckEquippedWeapons()) {
    return false;
  }
  // Set at each start, so a Reconnect gets the full number of attempts again.
  _findRoomAttemptCount = Configuration::FindRoomIterationCount();
  _hasWaitedInVain = false;
  _roomSettings = std::move(roomSettings);
  _roomSettings.RoomConnectionMode = RoomConnectionMode::Fast;
  LoadMatchmakingScreen(RoomConnectionMode::Fast, _roomSettings.Map, _roomSettings.GameMode,
                        [this] { QueryBattleServers(); });
  _active = this;
  return true;
}

void RoomFastConnector::Reconnect() {
  // Goes before Abandon: with the subscriptions gone, the end of the old link can't come back as a
  // disconnect and call Reconnect again.
  Dispose();
  Connection().Abandon();
  if (!Connect(_roomSettings)) {
    UI()->OnSearchingForRoom();  // for its button
  }
}

void RoomFastConnector::Dispose() {
  BaseRoomConnector::Dispose();
  Release(_connector);
  Release(_creator);
  if (_active == this) {
    _active = nullptr;
  }
  // There is no screen before the first load. Later it may hold a callback with this connector in
  // it, which must not start a battle after the disposal.
  if (UI()) {
    UI()->SetOnUIFakeActionsWillBeDoneHandler(nullptr);
  }
  Connection().OnLeftRoomEvent.Remove(this, &RoomFastConnector::BSCC_OnLeftRoomEvent);
  Connection().OnJoinedToRoomEvent.Remove(this, &RoomFastConnector::OnJoinedToCreatedAIRoomHandler);
}

// ---- the search

void RoomFastConnector::QueryBattleServers() {
  // Counted before the outcome is known. With a count of 3 the queries leave 2, 1 and 0, so the
  // first two failures wait and the third creates a room.
  --_findRoomAttemptCount;
  ConnectionManager::BattleServersManager().UpdateServerRooms(
      false,
      [this](auto&, bool success) {
        if (!success) {
          return ProcessFailedAttemps();
        }
        const std::string map = _roomSettings.Map != nullptr ? _roomSettings.Map->SystemName() : "";
        _availServers = RoomListManager::Instance().GetAvailToJoinRooms(_roomSettings.GameMode, map);
        ConnectToBestRoom();
      },
      [this](auto& updater) {
        Log::Error("ERROR! [RoomsFastConnector.OnAllServersFailedToRefresh]");
        if (updater.AreAllUnsafe()) {
          EndWithoutServers();
        }
      });
}

void RoomFastConnector::ConnectToBestRoom() {
  // Also drops the server tried last, whose rooms were moved out below. With 2, 0 and 1 rooms on
  // three servers, the first call takes the 2, the second call the 1, and the third finds nothing
  // and counts as a failed attempt.
  std::erase_if(_availServers, [](const RoomListManager::ServerRooms& server) { return server.Rooms.empty(); });
  if (_availServers.empty()) {
    return ProcessFailedAttemps();
  }
  // The screen goes on searching, and keeps the way out, until a room has let him in.
  const ResponseRooms rooms = std::exchange(_availServers.front().Rooms, {});
  ShowRoom(*rooms.front());
  // May run inside the previous helper's handler. Finish keeps that helper and its handler alive
  // until it returns, so the member can be replaced here.
  _connector = std::make_shared<RoomsConnectingHelper>(
      rooms, RoomConnectionMode::Fast, [this](const ResponseRoom& room) { ShowRoom(room); },
      [this](bool success) { success ? EnterJoinedRoom() : ConnectToBestRoom(); });
  _connector->Connect();
}

void RoomFastConnector::ProcessFailedAttemps() {
  if (_findRoomAttemptCount < 1) {
    Log::Error("[RoomFastConnector.ProcessFailedAttemps] FAILED! All attempts are spent so we will create a new room");
    return CreateRoomOnBestServer();
  }
  // The link to the game-logic server may have dropped during the pause, so it is awaited again
  // before the next query.
  WaitForRoomSearching(static_cast<float>(Configuration::FindRoomIterationTimeout()),
                       [this] { WaitConnectionToGameLogicServer([this] { QueryBattleServers(); }); });
}

void RoomFastConnector::CreateRoomOnBestServer() {
  _creator = std::make_shared<BestBattleServerRoomCreatingHelper>(
      _roomSettings, [this](const RoomSettingsRequest& room) { ShowRoom(room.Map, room.GameMode); },
      [this](bool success) {
        if (success) {
          return EnterJoinedRoom();
        }
        Log::Error("[RoomFastConnector.OnRoomCreationWorkDone] FAILED!");
        Reconnect();
      });
  _creator->Create();
}

// ---- in a room

void RoomFastConnector::EnterJoinedRoom() {
  UI()->HideCurrentState();
  UI()->OnBattleFoundSequence();
  WatchRoom();
}

void RoomFastConnector::OnRoomWaitsForPlayers() {
  UI()->OnWaitingForPlayersSequence();
  // In the room with bots the timer must not start again, or the connector would leave that room
  // as well.
  if (!_hasWaitedInVain) {
    WaitForRoomSearching(static_cast<float>(Configuration::TimeoutSingleRoom()),
                         [this] { OnWaitingPlayersTimerFinished(); });
  }
}

void RoomFastConnector::OnRoomPlays() {
  UI()->SetWaitingPlayersCancelBtnState(false);
  // The same slot holds the timer for an empty room; left running, it would pull the player out of
  // a battle that has begun.
  StopWaitForRoomSearching();
  if (_hasWaitedInVain || UI()->IsReadyToLoadBattleScene()) {
    LoadBattle();
  } else {
    // The screen is still busy with its own sequence, and loads the battle when that is done.
    UI()->SetOnUIFakeActionsWillBeDoneHandler([this] { LoadBattle(); });
  }
}

// ---- nobody came

void RoomFastConnector::OnWaitingPlayersTimerFinished() {
  // Set before leaving, because a connection lost from here on should lead to a new search and not
  // end the connector.
  _hasWaitedInVain = true;
  StopWorkingTimeCalculation();  // it found nobody
  // Timer and subscription both stand before the request goes out, so an immediate answer finds
  // them.
  AwaitAnswer();
  SetListening(true, Connection().OnLeftRoomEvent, this, &RoomFastConnector::BSCC_OnLeftRoomEvent);
  Connection().LeaveRoomWithoutDisconnecting();
}

void RoomFastConnector::AwaitAnswer() {
  WaitForRoomSearching(ConnectingHelper::LONGEST_ANSWER, [this] { Reconnect(); });
}

void RoomFastConnector::BSCC_OnLeftRoomEvent(ReturnCode rc) {
  Connection().OnLeftRoomEvent.Remove(this, &RoomFastConnector::BSCC_OnLeftRoomEvent);
  Log::Info(Format("[RoomFastConnector.BSCC_OnLeftRoomEvent] rc={0}", rc));
  if (rc != ReturnCode::Ok || !Configuration::AIBattleOnIdle()) {
    return Reconnect();
  }
  AwaitAnswer();
  // A copy, so that the AI mode doesn't get into _roomSettings, with which Reconnect searches for
  // real players.
  const auto room = std::make_shared<RoomSettingsRequest>(_roomSettings);
  room->AIMode = Configuration::DefaultAIModeForAIBattleOnIdle();
  SetListening(true, Connection().OnJoinedToRoomEvent, this, &RoomFastConnector::OnJoinedToCreatedAIRoomHandler);
  Connection().CreateRoom(room);
}

void RoomFastConnector::OnJoinedToCreatedAIRoomHandler(ReturnCode rc, const std::string& debugMsg) {
  Connection().OnJoinedToRoomEvent.Remove(this, &RoomFastConnector::OnJoinedToCreatedAIRoomHandler);
  StopWaitForRoomSearching();
  if (rc != ReturnCode::Ok) {
    Log::Error(
        Format("[RoomFastConnector.OnJoinedToCreatedAIRoomHandler] Cant join to room! _roomSettings={0}, "
               "returnCode={1}, debugMsg={2}",
               _roomSettings, rc, debugMsg));
    // Disposed of before leaving: _hasWaitedInVain is set, and a disconnect heard now would start
    // a new search instead of ending with the error.
    Dispose();
    return Connection().LeaveRoomByError(Format("{0}", rc));
  }
  UI()->OnBattleFoundSequence();
  WatchRoom();
}

void RoomFastConnector::OnDisconnectedFromServerEvent(const std::string& reason, bool isManagedDisconnection) {
  if (!_hasWaitedInVain) {
    return BaseRoomConnector::OnDisconnectedFromServerEvent(reason, isManagedDisconnection);
  }
  Log::Error("[RoomFastConnector] The connection was lost on the way into a room with bots. reason=" + reason);
  Reconnect();
}

}  // namespace RoomConnectionTactics
