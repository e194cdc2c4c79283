#pragma once

#include <memory>
#include <optional>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/realtime/Values.h"
#include "matchmaking/BattleSceneLoader.h"
#include "matchmaking/ClientJoiningErrorType.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/INetworkController.h"
#include "network/realtime/ServerConfig.h"
#include "network/realtime/battle/Codes.h"

class BattleListener;
class BattleManager;
class BattleNetworkManager;
class ResponseRoom;
class RoomSettingsResponse;
struct RoomSettingsRequest;
enum class BattleLeaveReasonType;
namespace Vexil::Network::Nexar::Battle::Operations {
struct JoinRoomResponse;
struct SquadOperationResponse;
}  // namespace Vexil::Network::Nexar::Battle::Operations

// The client's one connection to a battle server, from its lobby to the end of a battle. The order is: Connect, the
// lobby (joined by itself), one request for a room, LoadRoomAppropriateScene once the room plays, and one of the ways
// to leave. Its events are raised in the physics step, and their handlers may call it.
class BattleServerConnectionController : public engine::Component, public INetworkController {
 public:
  using RoomState = Vexil::Network::Nexar::Battle::RoomState;
  using ReturnCode = Vexil::Network::Nexar::Battle::ReturnCode;
  using OperationCode = Vexil::Network::Nexar::Battle::OperationCode;
  using GMReturnCode = Vexil::Network::Nexar::GM::ReturnCode;
  using ServerPtr = Vexil::Network::Config::ServerConfigPtr;

  BattleServerConnectionController();
  ~BattleServerConnectionController() override;

  engine::Event<> OnConnectedToServerEvent;
  engine::Event<ReturnCode> OnJoinedToLobbyEvent;
  // Also for a room that was created, and for a failure, then with the server's own words.
  engine::Event<ReturnCode, const std::string&> OnJoinedToRoomEvent;
  engine::Event<RoomState> OnRoomStateChangedEvent;
  engine::Event<ReturnCode> OnLeftRoomEvent;
  // With the squad's id on the battle server and its data; -1 and none after a failure.
  engine::Event<ReturnCode, int, const std::optional<engine::Table>&> OnMakeSquadEvent;
  // Neither of these two is raised during a fast join, which tries the next room by itself.
  engine::Event<ClientJoiningErrorType> OnJoiningClientErrorEvent;
  engine::Event<OperationCode, ReturnCode> OnOperationErrorEvent;
  engine::Event<OperationCode, ReturnCode, GMReturnCode> OnGameLogicServerErrorEvent;
  engine::Event<const std::string&> OnConnectionErrorEvent;
  // With the reason, and whether this side ended the connection.
  engine::Event<const std::string&, bool> OnDisconnectedFromServerEvent;
  engine::Event<> OnRefreshingUserKitsDoneEvent;
  // Sender, text, team and the one it is meant for; 0 = all.
  engine::Event<std::uint8_t, const std::string&, std::uint8_t, std::uint8_t> OnChatMessageEvent;
  // The player left by himself.
  inline static engine::Event<> OnBattleLeftByUserEvent;

  // The first one that was initialised; none before.
  static engine::Ref<BattleServerConnectionController> Instance();
  void Init() override;
  void Restart() override;
  void Dispose() override;

  // ---- the connection
  // True when it was begun. Needs the link to the game-logic server.
  bool Connect(const ServerPtr& serverInfo);
  void Disconnect();
  bool IsConnected() const;
  // Until then no other connection can begin.
  bool IsHangingUp() const;
  // Of the last connection, also when that is over.
  const ServerPtr& CurrentServerInfo() const { return _currentServerInfo; }
  // Milliseconds there and back.
  int Ping() const;
  void FetchServerTime();
  std::string GetOverallStateDescription() const;
  std::string GetPeerState() const;

  // ---- rooms
  void JoinLobby();
  // True when the join was sent.
  bool JoinRoom(const std::shared_ptr<ResponseRoom>& room, bool isGuest);
  static bool IsRoomFull(const ResponseRoom& room, bool isGuest);
  // These two choose a mode and a map where the settings leave them open, and write them there. When no map fits,
  // the failure is told from inside the call.
  void CreateRoom(const std::shared_ptr<RoomSettingsRequest>& roomSettings);
  void MakeSquad(const std::string& gameLogicHost, int squadID, bool isPrivate, const std::string& signature,
                 const std::shared_ptr<RoomSettingsRequest>& roomSettings);
  bool JoinSquad(const std::string& gameLogicHost, int battleSquadID);
  // The IPv4 host of the game-logic server, by which battle servers know it.
  static std::string GameLogicHost();

  const std::shared_ptr<RoomSettingsRequest>& CurrentRequestedRoom() const { return _currentRequestedRoom; }
  // The joined room, until the player has left it; a lost connection doesn't take it away.
  const std::shared_ptr<RoomSettingsResponse>& CurrentResponsedRoom() const { return _currentResponsedRoom; }
  bool IsUserNowInBattle() const { return _currentResponsedRoom != nullptr; }
  // None without a room.
  RoomState CurrentRoomState() const;

  // ---- the battle
  void LoadRoomAppropriateScene();
  // From the load of the map until the player leaves.
  const std::shared_ptr<BattleManager>& Battle() const { return _battleManager; }
  // False when there is no connection to send it on. Team 0 is everybody.
  bool SendChatMessage(const std::string& msgText, std::uint8_t team = 0);
  void PrepareEndOfBattleByTimeoutData();
  void ProcessEnterBaseRequest(int cheatType);

  // ---- leaving; all but the last two lead to the menu
  // The battle was played to its end.
  void LeaveRoomByTimeout();
  void LeaveRoomByUser();
  void LeaveRoomFromWaitingForAnotherPlayersStucking();
  void LeaveRoomByError(const std::string& reason);
  void LeaveRoomBySearchingOrCreatingTimeout();
  void LeaveRoomWithoutDisconnecting();
  // Forgets an attempt that won't lead into a battle, however far it got, and hangs up.
  void Abandon();

 protected:
  void OnFrame() override;
  void OnPhysicsStep() override;
  void OnAfterFrame() override;
  void OnPaused(bool) override { FetchServerTime(); }

 private:
  using JoinRoomResponse = Vexil::Network::Nexar::Battle::Operations::JoinRoomResponse;
  using SquadOperationResponse = Vexil::Network::Nexar::Battle::Operations::SquadOperationResponse;

  void Listen(bool listens);
  void OnConnected();
  void OnConnectionError(const std::string& reason);
  void OnDisconnected(const std::string& reason);
  void EndConnection(int connection);
  // To the clan and the friends; zeros for no battle.
  static void TellBattlePlace(int roomID, int serverIPV4);
  void OnServerConfig(BattleListener& listener, const engine::Parameters& data);
  void OnGameLogicServerError(OperationCode opCode, ReturnCode returnCode, GMReturnCode gmReturnCode);
  void ProcessOperationError(OperationCode opCode, ReturnCode returnCode);
  void RefreshUserKits();
  void OnUserKitsRefreshed() { OnRefreshingUserKitsDoneEvent(); }
  void OnChatMessage(std::uint8_t sender, const std::string& message, std::uint8_t team, std::uint8_t target);

  void OnLobbyJoined();
  void OnLobbyJoinFailed(ReturnCode returnCode);
  ClientJoiningErrorType IsJoiningValid(const ResponseRoom* room, bool isGuest) const;
  static bool SetRandomMapIfNeed(RoomSettingsRequest& roomSettings);
  void OnRoomJoined(const JoinRoomResponse& response);
  void OnRoomJoinFailed(ReturnCode returnCode, const std::string& debugMessage);
  void ProcessGameModeDataFromServerConfig();
  void OnRoomStateChanged(RoomState state);
  RoomState Understand(RoomState state) const;
  void OnRoomLeft(ReturnCode returnCode) { OnLeftRoomEvent(returnCode); }
  void OnSquadMade(const SquadOperationResponse& response);
  void OnSquadMakingFailed(ReturnCode returnCode) { OnMakeSquadEvent(returnCode, -1, std::nullopt); }

  void OnBattleSceneLoaded(const engine::Ref<engine::Object>& gameRoot, const engine::Ref<GameGlobalRoutineHost>& host);
  void LeaveBattle(BattleLeaveReasonType reason);
  void ReportRoomDataToAnalytic(bool hasUserLeft) const;
  void CleanBattleData();
  void SendLeaveToBattleServer();

  std::shared_ptr<BattleListener> _battleListener;
  ServerPtr _currentServerInfo;
  int _connection = 0;  // counts them, so that the end of one leaves alone the next, which a handler may have begun
  bool _isManagedDisconnection = false;
  std::shared_ptr<RoomSettingsRequest> _currentRequestedRoom;
  std::shared_ptr<RoomSettingsResponse> _currentResponsedRoom;
  BattleSceneLoader _battleSceneLoader;
  std::shared_ptr<BattleNetworkManager> _battleNetworkManager;
  std::shared_ptr<BattleManager> _battleManager;

  COMPONENT(BattleServerConnectionController, engine::Component)
  FIELDS()
};
