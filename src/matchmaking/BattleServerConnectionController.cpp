/*
 * Owns the link to a battle server and turns the events of its BattleListener into events of its
 * own. Init must come first, as it makes the listener that Connect uses unchecked; Restart then
 * subscribes to it and Dispose unsubscribes. After Connect, OnConnected joins the lobby and sees
 * to the server's config. An error or a disconnection is told to subscribers first and then
 * cleaned up by EndConnection. The connection counter and the flag for a managed disconnection
 * keep one connection's end from being mixed up with the next.
 */
#include "matchmaking/BattleServerConnectionController.h"

#include "battle/core/LastFinishedBattleDataContainer.h"
#include "data/config/BattleServerConfigsController.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/Listening.h"
#include "matchmaking/RoomSettingsRequest.h"
#include "matchmaking/ServersErrorsHandler.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/battle/BattleListener.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"

REGISTER(BattleServerConnectionController)

using engine::Log;
using engine::PeerState;
using GameLogic::Config::BattleServerConfigsController;
using Self = BattleServerConnectionController;

namespace {
engine::Ref<BattleServerConnectionController> instance;
}

BattleServerConnectionController::BattleServerConnectionController() = default;
BattleServerConnectionController::~BattleServerConnectionController() = default;

engine::Ref<BattleServerConnectionController> BattleServerConnectionController::Instance() {
  return instance;
}

void BattleServerConnectionController::Init() {
  // A later component doesn't replace the first as the shared instance, though it still gets a
  // listener of its own.
  if (!instance) {
    instance = this;
    Log::Info("[BATTLE LYFECIRCLE] BattleServerConnectionController has been created");
  }
  // A second Init keeps the existing listener, since the subscriptions made by Restart hang on it.
  if (_battleListener != nullptr) {
    return Log::Error("[BattleServerConnectionController] Init. Listener is not null!");
  }
  _battleListener = std::make_shared<BattleListener>(engine::ConnectionProtocol::Udp);
  Log::Info("[BATTLE LYFECIRCLE] BattleListener has been created");
}

void BattleServerConnectionController::Restart() {
  if (_battleListener == nullptr) {
    return Log::Error("[BattleServerConnectionController] Subcribe. Listener is null!");
  }
  Log::Info("[BATTLE LYFECIRCLE] BattleServerConnectionController has been subscribed to BattleListener events");
  // The end of a connection that Dispose closed was not heard.
  _isManagedDisconnection = _battleListener->Peer().State() == PeerState::Disconnecting;
  // The flag is settled before this, because OnDisconnected uses it up with the first end it
  // hears.
  Listen(true);
}

void BattleServerConnectionController::Dispose() {
  if (_battleListener == nullptr) {
    return Log::Error("[BattleServerConnectionController] Unsubcribe. Listener is null!");
  }
  Log::Info("[BATTLE LYFECIRCLE] BattleServerConnectionController has been unsubscribed from BattleListener events");
  // The handlers come off before Abandon hangs up, so subscribers of this controller don't hear of
  // that end.
  Listen(false);
  Abandon();
}

// Subscribes or unsubscribes by one shared list, so the two can't drift apart. An event added here
// is covered in both directions.
void BattleServerConnectionController::Listen(bool listens) {
  const auto hear = [&](auto& event, auto handler) { SetListening(listens, event, this, handler); };
  BattleListener& link = *_battleListener;
  hear(link.OnConnectedEvent, &Self::OnConnected);
  hear(link.OnConnectionErrorEvent, &Self::OnConnectionError);
  hear(link.OnDisconnectedEvent, &Self::OnDisconnected);
  hear(link.OnJoinRoomEvent, &Self::OnRoomJoined);
  hear(link.OnJoinRoomFailedEvent, &Self::OnRoomJoinFailed);
  hear(link.OnLeftRoomEvent, &Self::OnRoomLeft);
  hear(link.OnChangedRoomStateEvent, &Self::OnRoomStateChanged);
  hear(link.OnJoinLobbyEvent, &Self::OnLobbyJoined);
  hear(link.OnJoinLobbyFailedEvent, &Self::OnLobbyJoinFailed);
  hear(link.OnOperationResponseServerConfig, &Self::OnServerConfig);
  hear(link.OnGameLogicServerErrorEvent, &Self::OnGameLogicServerError);
  hear(link.OnRefreshingUserKitsDoneEvent, &Self::OnUserKitsRefreshed);
  hear(link.OnChatMessageEvent, &Self::OnChatMessage);
  hear(link.OnMakeSquadEvent, &Self::OnSquadMade);
  hear(link.OnMakeSquadFailedEvent, &Self::OnSquadMakingFailed);
  // Grenades and boosters are bought over the game-logic link, so the battle server has to be
  // asked to refresh the kits afterwards. Without that manager these two events are skipped.
  if (const engine::Ref<GMNetworkManager> gameLogic = Get<GMNetworkManager>()) {
    hear(gameLogic->OnBuyGrenadeDoneEvent, &Self::RefreshUserKits);
    hear(gameLogic->OnBuyBoosterDoneEvent, &Self::RefreshUserKits);
  }
}

// ---- the connection

bool BattleServerConnectionController::Connect(const ServerPtr& serverInfo) {
  // Reset before the checks, so an attempt that is refused below also clears the reason left by
  // the last battle.
  LastFinishedBattleDataContainer::SetLastBattleLeaveReason(BattleLeaveReasonType::None);
  if (!ConnectionManager::GMNetworkManager().Connected()) {
    Log::Error("[BattleServerConnectionController.Connect(ServerItem)] Must be connected to game logic server before.");
    return false;
  }
  // The null check must stand first, as the address is built from the server's data.
  if (serverInfo == nullptr ||
      !_battleListener->Connect(Format("{0}:{1}", serverInfo->Host(), serverInfo->UdpPort()))) {
    return false;
  }
  // Counted and remembered only once the listener has accepted the attempt; a refused one leaves
  // the last server in place. This is still in time for OnConnected, because events arrive later,
  // in the physics step.
  ++_connection;
  _currentServerInfo = serverInfo;
  // Paired with the unsubscription in EndConnection.
  ConnectionManager::ErrorsHandler().SubscribeToBattleServerConnectionCtrlEvents();
  return true;
}

void BattleServerConnectionController::Disconnect() {
  const PeerState state = _battleListener != nullptr ? _battleListener->Peer().State() : PeerState::Disconnected;
  // With nothing left to close the flag must stay untouched. If it were set here without a
  // connection, the loss of the next one would pass for a managed end.
  if (state != PeerState::Disconnected && state != PeerState::Disconnecting) {
    // Set before hanging up, so that it is in place when OnDisconnected reads it.
    _isManagedDisconnection = true;
    _battleListener->Disconnect();
  }
}

bool BattleServerConnectionController::IsConnected() const {
  return _battleListener != nullptr && _battleListener->IsPeerConnected();
}

bool BattleServerConnectionController::IsHangingUp() const {
  return _battleListener != nullptr && _battleListener->Peer().State() == PeerState::Disconnecting;
}

int BattleServerConnectionController::Ping() const {
  return _battleListener != nullptr ? _battleListener->Ping() : 0;
}

void BattleServerConnectionController::FetchServerTime() {
  // OnPaused calls this whatever the state of the link, so being offline must be harmless.
  if (IsConnected()) {
    _battleListener->Peer().FetchServerTime();
  }
}

std::string BattleServerConnectionController::GetOverallStateDescription() const {
  // Empty until a first Connect succeeds, hence the placeholders. Afterwards it names the last
  // server, even when the link is down.
  const ServerPtr& server = _currentServerInfo;
  return Format("{0}, [{1}:{2}]:{3}", GetPeerState(), server ? server->Host() : "0.0.0.0", server ? server->ID() : 0,
                Ping());
}

std::string BattleServerConnectionController::GetPeerState() const {
  if (_battleListener == nullptr) {
    return "Listener is null";
  }
  return Format("{0} ct:{1}", _battleListener->Peer().State(), _battleListener->Peer().ConnectionTime());
}

void BattleServerConnectionController::OnConnected() {
  // Copied before the event is raised: a handler may begin another connection, which replaces
  // _currentServerInfo.
  const std::string host = _currentServerInfo->HostV4();
  Log::Info("[BATTLE LYFECIRCLE] Connected to battle server. Server=" + host);
  OnConnectedToServerEvent();
  JoinLobby();
  // When there is no config to switch to for this host, the server is asked for one. The answer
  // reaches OnServerConfig, which adds it under the host's IPv4 form as well.
  if (!BattleServerConfigsController::Switch(host)) {
    _battleListener->OperationServerConfig();
  }
}

void BattleServerConnectionController::OnServerConfig(BattleListener& listener, const engine::Parameters& data) {
  constexpr const char* WHERE = "[BattleServerConnectionController] BattleListener_OnOperationResponseServerConfig";
  if (&listener != _battleListener.get()) {
    return Log::Error(Format("{0} response from other listener", WHERE));
  }
  if (data.IsEmpty()) {
    return Log::Error(Format("{0} Data is null", WHERE));
  }
  const std::string& host = _currentServerInfo->HostV4();
  // A config that can't be parsed is logged and goes no further, so the connection stays up.
  try {
    BattleServerConfigsController::AddConfig(host, data, true);
  } catch (const engine::Error& error) {
    Log::Error(
        Format("[BattleServerConnectionController._BattleListener_OnOperationResponseServerConfig] Can't parse configs "
               "for '{0}'! {1}",
               host, error.Message()));
  }
  Log::Info("[BATTLE LYFECIRCLE] Server config has been processed. Server=" + host);
}

void BattleServerConnectionController::OnConnectionError(const std::string& reason) {
  Log::Error(
      Format("[BattleServerConnectionController.ProcessDisconnectedFromBattleServer()] reason={0}, "
             "_isManagedDisconnection={1}",
             reason, _isManagedDisconnection));
  // Noted before the event, because a handler may call Connect and move the counter on.
  const int connection = _connection;
  OnConnectionErrorEvent(reason);
  EndConnection(connection);
}

void BattleServerConnectionController::OnDisconnected(const std::string& reason) {
  // Read and cleared in one step, so a managed end doesn't colour the report of the next
  // disconnection.
  const bool isManaged = std::exchange(_isManagedDisconnection, false);
  const std::string line = Format(
      "[BattleServerConnectionController.ProcessDisconnectedFromBattleServer] _isManagedDisconnection={0}", isManaged);
  isManaged ? Log::Info(line) : Log::Error(line);
  const int connection = _connection;
  OnDisconnectedFromServerEvent(reason, isManaged);
  EndConnection(connection);
}

void BattleServerConnectionController::TellBattlePlace(int roomID, int serverIPV4) {
  ConnectionManager::ClanNetworkManager().SendMemberChangedState(roomID, serverIPV4);
  ConnectionManager::SocialNetworkManager().SendMemberChangedState(roomID, serverIPV4);
}

// Takes the number of the connection that ended. If connection 3 ends and a handler has already
// begun connection 4, the numbers differ and the errors handler keeps the subscription that the
// new Connect made. The clan and friends are told of the end in both cases.
void BattleServerConnectionController::EndConnection(int connection) {
  TellBattlePlace(0, 0);
  if (connection == _connection) {
    ConnectionManager::ErrorsHandler().UnsubscribeFromBattleServerConnectionCtrlEvents();
  }
}

void BattleServerConnectionController::ProcessOperationError(OperationCode opCode, ReturnCode returnCode) {
  // A fast join goes on to another room by itself, so a refusal must neither reach subscribers nor
  // cut the connection. Without a requested room the error counts as a real one.
  if (_currentRequestedRoom != nullptr && _currentRequestedRoom->RoomConnectionMode == RoomConnectionMode::Fast) {
    return Log::Error(Format(
        "[BattleServerConnectionController.ProcessError(...)] Error has been ignored. opCode={0}, returnCode={1}",
        opCode, returnCode));
  }
  // Raised before hanging up, so handlers learn the cause ahead of the disconnection that follows
  // from it.
  OnOperationErrorEvent(opCode, returnCode);
  Disconnect();
}

// Unlike ProcessOperationError, this makes no exception for a fast join: the event is raised and
// the connection closed in that mode too.
void BattleServerConnectionController::OnGameLogicServerError(OperationCode opCode, ReturnCode returnCode,
                                                              GMReturnCode gmReturnCode) {
  Log::Error(
      Format("[BattleServerConnectionController.OnGameLogicServerError] opCode={0}, returnCode={1}, gmReturnCode={2}",
             opCode, returnCode, gmReturnCode));
  OnGameLogicServerErrorEvent(opCode, returnCode, gmReturnCode);
  Disconnect();
}

// ---- kits and chat

void BattleServerConnectionController::RefreshUserKits() {
  if (IsConnected()) {
    _battleListener->OperationRequest(OperationCode::RefreshUserKits);
  }
}

bool BattleServerConnectionController::SendChatMessage(const std::string& msgText, std::uint8_t team) {
  // The last argument is the recipient, and 0 addresses everybody. Offline the listener isn't
  // touched and the result is false.
  return IsConnected() && _battleListener->SendChatMessage(msgText, team, 0);
}

void BattleServerConnectionController::OnChatMessage(std::uint8_t sender, const std::string& message, std::uint8_t team,
                                                     std::uint8_t target) {
  OnChatMessageEvent(sender, message, team, target);
}
