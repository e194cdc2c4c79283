/*
 * Gets the client into the lobby and into a room, and turns the server's answers into events.
 * JoinRoom, CreateRoom and MakeSquad store what was asked in _currentRequestedRoom and send it
 * through _battleListener. The answer arrives later: OnRoomJoined stores it in
 * _currentResponsedRoom, and refusals, including those found on this side, go through the failure
 * methods. Room states pass through Understand before they are stored or announced.
 */
#include "battle/core/preloading/PreloadingControllersManager.h"
#include "boot/Auth.h"
#include "data/config/AccessLimiter.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/core/Log.h"
#include "engine/scenes/Scenes.h"
#include "engine/text/Format.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsRequest.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "matchmaking/rooms/ResponseRoom.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/battle/BattleListener.h"
#include "network/realtime/battle/Responses.h"
#include "profile/LocalUser.h"

using engine::Log;

namespace {

// Hands the error back, so a check can log and return in one statement.
ClientJoiningErrorType Refuse(ClientJoiningErrorType error, const std::string& why) {
  Log::Error("[BattleServerConnectionController.IsJoiningValid(...)] " + why);
  return error;
}

}  // namespace

// Empty while no current server is known. JoinRoom and CreateRoom send it as it is.
std::string BattleServerConnectionController::GameLogicHost() {
  const ServerPtr& server = ConnectionManager::GMNetworkManager().CurrentServerInfo();
  return server != nullptr ? server->HostV4() : "";
}

// None until a join has been answered, and again after CleanBattleData.
BattleServerConnectionController::RoomState BattleServerConnectionController::CurrentRoomState() const {
  return _currentResponsedRoom != nullptr ? _currentResponsedRoom->RoomState() : RoomState::None;
}

// ---- the lobby

void BattleServerConnectionController::JoinLobby() {
  if (IsConnected()) {
    _battleListener->SendJoinLobby();
  }
}

void BattleServerConnectionController::OnLobbyJoined() {
  Log::Info("[BATTLE LYFECIRCLE] Joined to lobby");
  OnJoinedToLobbyEvent(ReturnCode::Ok);
}

void BattleServerConnectionController::OnLobbyJoinFailed(ReturnCode returnCode) {
  // The event goes out before the general error handling, in the same order as in
  // OnRoomJoinFailed.
  OnJoinedToLobbyEvent(returnCode);
  ProcessOperationError(OperationCode::JoinLobby, returnCode);
}

// ---- asking for a room

bool BattleServerConnectionController::IsRoomFull(const ResponseRoom& room, bool isGuest) {
  // A guest is let past this test even when the room itself says it is full.
  return !isGuest && room.IsRoomFull();
}

// The first check that fails decides the error. A null room outside the lobby therefore gives
// HaveNotJoinedToLobby, and from the second check on the room can be read.
ClientJoiningErrorType BattleServerConnectionController::IsJoiningValid(const ResponseRoom* room, bool isGuest) const {
  using enum ClientJoiningErrorType;
  if (!_battleListener->IsJoinedToLobby()) {
    return Refuse(HaveNotJoinedToLobby, "You must be connected to lobby!");
  }
  if (room == nullptr) {
    return Refuse(CurrentJoiningRoomIsNull, "currentJoiningRoom is null.");
  }
  // Only rooms joined by way of a friend go through the level and fullness checks below. For the
  // others this answers OK even if the room is full.
  if (room->RoomConnectionMode() != RoomConnectionMode::Friend) {
    return OK;
  }
  const int level = LocalUser::Level();
  if (int needed = 0; !AccessLimiter::IsGameModeAccessible(room->GameMode(), level, needed)) {
    // If the needed level is 5, a player of level 3 is too low. If it is 10, one of level 12 is
    // too high, and so would be one of exactly 10, since only a smaller level counts as too low.
    return Refuse(level < needed ? UserLvlIsTooLowForGameMode : UserLvlIsTooHighForGameMode,
                  Format("Game mode isn`t accessible because of level. GameMode={0}, neededForModeLevel={1}",
                         room->GameMode(), needed));
  }
  if (!room->IsRoomAvailByLevel()) {
    // With limits of 5 and 10, level 3 gives too low. Whatever isn't below the minimum is taken as
    // too high, for instance 12.
    return Refuse(level < room->UserLvlMin() ? UserLvlIsTooLowForRoom : UserLvlIsTooHighForRoom,
                  Format("Room isn`t accessible because of level. UserLvlMin={0}, UserLvlMax={1}, LoclUser.Level={2}",
                         room->UserLvlMin(), room->UserLvlMax(), level));
  }
  if (IsRoomFull(*room, isGuest)) {
    return Refuse(RoomIsFull, Format("Room is full. UserOnline={0}, UserMax={1}", room->UserOnline(), room->UserMax()));
  }
  return OK;
}

bool BattleServerConnectionController::JoinRoom(const std::shared_ptr<ResponseRoom>& room, bool isGuest) {
  if (const ClientJoiningErrorType error = IsJoiningValid(room.get(), isGuest); error != ClientJoiningErrorType::OK) {
    // A fast join fails without an event, and its caller learns of it from the false alone. A null
    // room has no mode to ask, so it does raise the event.
    if (room == nullptr || room->RoomConnectionMode() != RoomConnectionMode::Fast) {
      OnJoiningClientErrorEvent(error);
    }
    return false;
  }
  room->SetIsGuest(isGuest);
  // Decided before the request is stored, so _currentRequestedRoom keeps its former value and
  // nothing is sent.
  if (room->IsPassword()) {
    OnJoiningClientErrorEvent(ClientJoiningErrorType::WrongPassword);
    return false;
  }
  _currentRequestedRoom = std::make_shared<RoomSettingsRequest>(*room);
  // A refusal must leave a fast join its connection, for the server's next room.
  if (room->RoomConnectionMode() == RoomConnectionMode::Fast) {
    // The constructor above has set Join, whatever the mode of the room was.
    _currentRequestedRoom->RoomConnectionMode = RoomConnectionMode::Fast;
  }
  return _battleListener->SendJoinRoom(Auth::Key(), LocalUser::Level(), GameLogicHost(), room->RoomID());
}

// False when no map offers the mode.
bool BattleServerConnectionController::SetRandomMapIfNeed(RoomSettingsRequest& roomSettings) {
  // A random map is drawn for a definite mode, so NONE has to be settled first.
  if (roomSettings.GameMode == GameModeType::NONE) {
    roomSettings.GameMode = GameModeType::TEAM_DEATHMATCH;
  }
  Log::Info(Format("[SetRandomMapIfNeed] BEFORE:\n{0}", roomSettings));
  // A default map counts as no choice. A map that was really chosen is kept, together with the
  // MaxPlayers that came with it.
  if (roomSettings.Map == nullptr || roomSettings.Map->IsDefault()) {
    const std::shared_ptr<Map> map = MapList::GetRandomAllowedMap(roomSettings.GameMode);
    // Empty if there is no map or if the map has no count at its default index. Map and MaxPlayers
    // are written only once both are known; if the count is 10, MaxPlayers becomes 10 whatever it
    // was.
    const std::optional<std::int16_t> players = map ? map->PlayerCount(map->DefaultPlayerIndex()) : std::nullopt;
    if (!players) {
      return false;
    }
    roomSettings.Map = map;
    roomSettings.MaxPlayers = *players;
  }
  Log::Info(Format("[SetRandomMapIfNeed] AFTER:\n{0}", roomSettings));
  return true;
}

void BattleServerConnectionController::CreateRoom(const std::shared_ptr<RoomSettingsRequest>& roomSettings) {
  // The object is shared and not copied, so the mode and map chosen in the next step show up in
  // _currentRequestedRoom as well. It must not be null.
  _currentRequestedRoom = roomSettings;
  if (!SetRandomMapIfNeed(*roomSettings)) {
    // Takes the path of a refusal by the server, so listeners need only one way to handle both.
    return OnRoomJoinFailed(ReturnCode::MapNotAllowed, "No map offers the mode");
  }
  _battleListener->SendCreateRoom(Auth::Key(), GameLogicHost(), roomSettings->Serialize());
}

void BattleServerConnectionController::MakeSquad(const std::string& gameLogicHost, int squadID, bool isPrivate,
                                                 const std::string& signature,
                                                 const std::shared_ptr<RoomSettingsRequest>& roomSettings) {
  // Stored as in CreateRoom, but the host comes from the caller and not from GameLogicHost.
  _currentRequestedRoom = roomSettings;
  if (!SetRandomMapIfNeed(*roomSettings)) {
    OnSquadMakingFailed(ReturnCode::MapNotAllowed);
  } else if (isPrivate) {
    _battleListener->SendMakeCustomBattleSquad(gameLogicHost, squadID, signature, roomSettings->Serialize());
  } else {
    _battleListener->SendMakeSquad(gameLogicHost, squadID, signature, roomSettings->Serialize());
  }
}

// Stores no request, so what is known of the room comes from OnRoomJoined.
bool BattleServerConnectionController::JoinSquad(const std::string& gameLogicHost, int battleSquadID) {
  return _battleListener->SendSquadJoin(gameLogicHost, battleSquadID, LocalUser::Level());
}

// ---- the server's answers

void BattleServerConnectionController::OnSquadMade(const SquadOperationResponse& response) {
  OnMakeSquadEvent(ReturnCode::Ok, response.BattleSquadID, response.Data);
}

// The listener tells of a failed join when the properties can't be read.
void BattleServerConnectionController::OnRoomJoined(const JoinRoomResponse& response) {
  if (_isManagedDisconnection) {
    return;  // nobody waits for it any more, and so nobody would leave it
  }
  const auto room = std::make_shared<RoomSettingsResponse>(response.CurrentGameProperties.value_or(engine::Table()));
  if (room->Map() == nullptr || !engine::Scenes::Exists(room->Map()->SystemName())) {
    // The server has chosen one that only newer clients have. He may still find another room.
    SendLeaveToBattleServer();
    // The join had succeeded on the server, so the leave goes out before the failure is told.
    // _currentResponsedRoom hasn't been touched yet.
    return OnRoomJoinFailed(ReturnCode::MapNotAllowed, "This client lacks the map");
  }
  _currentResponsedRoom = room;
  // Understand reads _currentResponsedRoom, so the new room has to be in place by now. In a room
  // with client bots a state beyond Play becomes Play.
  _currentResponsedRoom->UpdateRoomState(Understand(response.RoomState));
  Log::Info(Format("[BATTLE LYFECIRCLE] Joined to room. RoomState={0}, RoomID={1}", response.RoomState,
                   _currentResponsedRoom->RoomID()));
  // Done before the event, so the weapons have been handed to preloading by the time a listener
  // reacts to the join.
  ProcessGameModeDataFromServerConfig();
  OnJoinedToRoomEvent(ReturnCode::Ok, "");
}

void BattleServerConnectionController::ProcessGameModeDataFromServerConfig() {
  using namespace GameLogic::Config;
  const GameModeConfigs& configs = BattleServerConfigsController::GameModeConfigs();
  const auto& ladder = configs.GetConfig<GameModeConfigs::GunGameModeConfig>();
  const GameModeType mode = _currentResponsedRoom->GameMode();
  // Both the config and its list of weapons may be missing. The gun game then goes on without this
  // preloading.
  if (mode == GameModeType::GUN_GAME && ladder && ladder->WeaponsIDs) {
    PreloadingControllersManager::Instance().GunGamePreloadingCtrl().Init(*ladder->WeaponsIDs,
                                                                          _currentResponsedRoom->MaxPlayers());
  } else if (mode != GameModeType::GUN_GAME && configs.HasConfig(mode)) {
    // Reached when a mode other than GUN_GAME has a config, which nothing here handles. It is only
    // logged, and the join goes on.
    Log::Error(
        Format("[BattleServerConnectionController.ProcessGameModeDataFromServerConfig] Unknown game mode! GameMode={0}",
               mode));
  }
  Log::Info("[BATTLE LYFECIRCLE] Game modes configs has been processed");
}

void BattleServerConnectionController::OnRoomJoinFailed(ReturnCode returnCode, const std::string& debugMessage) {
  Log::Error(
      Format("[BattleServerConnectionController.BattleListener_OnJoinRoomFailed(...)] returnCode={0}, message={1}",
             returnCode, debugMessage));
  OnJoinedToRoomEvent(returnCode, debugMessage);
  ProcessOperationError(OperationCode::JoinRoom, returnCode);
}

void BattleServerConnectionController::OnRoomStateChanged(RoomState state) {
  Log::Info(Format("[BATTLE LYFECIRCLE] Room state has been changed. roomState={0}", state));
  const RoomState understood = Understand(state);
  // A change may come while no room is stored. The event is raised all the same, with the state as
  // it was received.
  if (_currentResponsedRoom != nullptr) {
    _currentResponsedRoom->UpdateRoomState(understood);
  }
  OnRoomStateChangedEvent(understood);
}

// A state that only newer clients know ends no battle. Who isn't in one waits as for others, unless he plays against
// bots: the state may last.
BattleServerConnectionController::RoomState BattleServerConnectionController::Understand(RoomState state) const {
  // Relies on the order of RoomState: whatever stands after Play counts as unknown. A state added
  // there would be replaced below until this test is changed.
  if (state <= RoomState::Play || _currentResponsedRoom == nullptr) {
    return state;
  }
  // Looks at the state stored so far, so it must run before UpdateRoomState. An unknown state
  // leaves a room in Play at Play, while a room without bots that was waiting gets WaitingPlayer.
  const bool plays = CurrentRoomState() == RoomState::Play || _currentResponsedRoom->HasClientBots();
  return plays ? RoomState::Play : RoomState::WaitingPlayer;
}
