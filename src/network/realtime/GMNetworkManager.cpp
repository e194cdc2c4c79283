/*
 * Keeps one GMListener alive and connected: Init makes it, Restart attaches the handlers, Connect
 * picks a server and OnPhysicsStep services the link. A loss goes to OnDisconnect, which chooses
 * the next server and starts Reconnect; that waits CONNECT_TIMEOUT seconds and calls Connect
 * again. The circle runs until OnConnected resets the loss counter or Dispose stops the routine.
 * Signed changes leave through Send.
 */
#include "network/realtime/GMNetworkManager.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/ExceptionAnalytic.h"
#include "network/realtime/PlayerLinks.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/LocalUser.h"

using engine::ConnectionProtocol;
using engine::Log;
using engine::PeerState;
using engine::StatusCode;
using Vexil::Network::Config::ServerConfigManager;
using Vexil::Network::Config::ServerConfigPtr;
using Vexil::Network::Nexar::GMListener;
using Vexil::Network::Nexar::ServerAfter;

REGISTER(GMNetworkManager)

void GMNetworkManager::Init() {
  if (_listener != nullptr) {
    return Log::Error("[GMNetworkManager] Init. Listener is not null!");
  }
  _listener = std::make_unique<GMListener>(ConnectionProtocol::Udp);
}

// The one list of listener events and their handlers. Restart and Dispose both go through it, so a
// pair added here is attached and detached alike.
template <class Do>
void GMNetworkManager::EachHandler(Do apply) {
  apply(_listener->OnConnectedEvent, &GMNetworkManager::OnConnected);
  apply(_listener->OnDisconnectedEvent, &GMNetworkManager::OnDisconnect);
  apply(_listener->OnError, &GMNetworkManager::OnError);
  apply(_listener->OnSave, &GMNetworkManager::OnSave);
  apply(_listener->OnBuyGrenadeDoneEvent, &GMNetworkManager::OnBuyGrenadeDone);
  apply(_listener->OnBuyBoosterDoneEvent, &GMNetworkManager::OnBuyBoosterDone);
}

void GMNetworkManager::Restart() {
  if (_listener == nullptr) {
    return Log::Error("[GMNetworkManager] Subcribe. Listener is null!");
  }
  EachHandler([this](auto& event, auto handler) {
    // Removing first keeps a second Restart without a Dispose from attaching the handler twice,
    // which would count each loss double.
    event.Remove(this, handler);
    event.Add(this, handler);
  });
}

void GMNetworkManager::Dispose() {
  // A retry still waiting would open the link again after the disposal.
  StopRoutine(_reconnect);
  StopRoutine(_reading);
  _lacksSaves = false;
  if (_listener == nullptr) {
    return Log::Error("[GMNetworkManager] Unsubcribe. Listener is null!");
  }
  // Handlers come off before Disconnect, so the loss it causes doesn't reach OnDisconnect and
  // start a new try.
  EachHandler([this](auto& event, auto handler) { event.Remove(this, handler); });
  Disconnect();
}

void GMNetworkManager::Disconnect() {
  Log::Warning(Format("[GMNetworkManager] Disconnect listener is {0}", _listener == nullptr ? "null" : "there"));
  if (_listener != nullptr) {
    _listener->Disconnect();
  }
}

void GMNetworkManager::OnPhysicsStep() {
  if (_listener != nullptr) {
    _listener->Service();
  }
}

// ---- connecting

void GMNetworkManager::Connect() {
  const ServerConfigManager::Servers servers = ServerConfigManager::Instance().GetAllGameLogicServers();
  if (servers.empty()) {
    throw engine::InvalidOperation("[GMNetworkManager] Connect GM list is empty");
  }
  const int user = LocalUser::UserID();
  // Spreads players by id: with 3 servers, user 10 gets index 1. A negative id takes the first
  // server, since the cast would turn it into a huge number.
  Connect(servers[user < 0 ? 0 : static_cast<std::size_t>(user) % servers.size()]);
}

void GMNetworkManager::Connect(const ServerConfigPtr& server) {
  Log::Info(Format("[GMNetworkManager] Connecting server={0}", server));
  if (ConnectAsPlayer(*_listener, *server, "GM")) {
    _currentServerInfo = server;
    return;
  }
  if (_listener->Peer().State() == PeerState::Disconnecting) {
    _currentServerInfo = server;  // where it goes when the old link has closed
  } else if (_listener->Peer().State() == PeerState::Disconnected) {
    _currentServerInfo = server;
    // An attempt that didn't begin is reported as a loss by hand, which keeps the retries going.
    OnDisconnect("The connection can't begin");
  }
}

// Takes the server by value: the routine outlives the call that starts it, and _currentServerInfo
// may change during the wait.
engine::Routine GMNetworkManager::Reconnect(ServerConfigPtr server) {
  co_await engine::Seconds(CONNECT_TIMEOUT);
  Connect(server);
}

void GMNetworkManager::OnConnected() {
  Log::Info(Format("[GMNetworkManager] OnConnected. {0}", _currentServerInfo));
  _disconnectCounter = 0;
  // The exchange makes this happen once after such a loss, however many tries lay between.
  if (std::exchange(_lacksSaves, false)) {
    ReadPlayerSoon();
  }
  OnChangeConnectionState();
}

void GMNetworkManager::OnDisconnect(const std::string& reason) {
  Log::Error("[GMNetworkManager.OnDisconnect] reason: " + reason);
  const ServerConfigManager& lists = ServerConfigManager::Instance();
  const ServerConfigManager::Servers servers = lists.GetAllGameLogicServers();
  ServerConfigPtr next = _currentServerInfo;
  bool haveAllFailed = false;
  ++_disconnectCounter;
  // Added with |= so that a later failed try with another reason doesn't wipe out the earlier
  // timeout.
  _lacksSaves |= reason == NameOf(StatusCode::TimeoutDisconnect) || reason == NameOf(StatusCode::Exception);
  // The first loss stays with the same server and the second in a row moves on; with a test server
  // set, even the first moves on.
  if (!servers.empty() && (_disconnectCounter > 1 || lists.GameLogicServerForTest() != nullptr)) {
    Log::Error(Format("[GMNetworkManager.OnDisconnect] Try to connect to other GL server. reason={0}", reason));
    next = ServerAfter(_currentServerInfo, servers);
    // With 2 servers this turns true at the seventh loss in a row, as 7 > 6.
    haveAllFailed = static_cast<std::size_t>(_disconnectCounter) > 3 * servers.size();
  }
  // Before the events, since their handlers may dispose of the link.
  StopRoutine(_reconnect);
  _reconnect = StartRoutine(Reconnect(next));
  if (haveAllFailed) {
    ExceptionAnalytic::Instance().AddException(
        "[GMNetworkManager.OnDisconnect] All GM servers not avail totalDisconnectCounter={0}", _disconnectCounter);
    // Starting from zero again reports the failure once per round instead of at each further loss.
    _disconnectCounter = 0;
    OnConnectionFailed();
  }
  OnChangeConnectionState();
}

void GMNetworkManager::SwitchServer() {
  const ServerConfigManager::Servers servers = ServerConfigManager::Instance().GetAllGameLogicServers();
  if (servers.empty() || _currentServerInfo == nullptr) {
    return Log::Error("[GMNetworkManager.SwitchServer] There is no any game logic server to connect!");
  }
  const ServerConfigPtr last = std::exchange(_currentServerInfo, ServerAfter(_currentServerInfo, servers));
  Log::Error(Format("[GMNetworkManager.SwitchServer] Current={0}:{1}, New={2}:{3}", last->ID(), last->Host(),
                    _currentServerInfo->ID(), _currentServerInfo->Host()));
  // The first loss leads there; or the next try, when the link is down.
  _disconnectCounter = 0;
  if (_reconnect) {
    StopRoutine(_reconnect);
    // The waiting routine holds its own copy of the old server, so it has to be replaced.
    _reconnect = StartRoutine(Reconnect(_currentServerInfo));
  }
  Disconnect();
}

std::string GMNetworkManager::GetOverallStateDescription() const {
  const std::string state = _listener == nullptr
                                ? "Listener is null"
                                : Format("{0} ct:{1}", _listener->Peer().State(), _listener->Peer().ConnectionTime());
  return Format("{0}, [{1}:{2}]:{3}", state, _currentServerInfo == nullptr ? "0.0.0.0" : _currentServerInfo->Host(),
                _currentServerInfo == nullptr ? 0 : _currentServerInfo->ID(), Ping());
}

// ---- what goes out and comes in

bool GMNetworkManager::Send(OperationCode code, Signature signature) {
  // False here means dropped, while false from OperationRequest means the change waits. Callers
  // who must tell them apart can ask IsValidSignature first.
  if (!IsValidSignature(signature)) {
    Log::Warning(Format("[GMNetworkManager] {0} without a signature: the game-logic server won't hear of it", code));
    return false;
  }
  return _listener->OperationRequest(code, signature);
}

// Passed on through the manager's own event, so subscribers stay attached while Dispose and
// Restart rewire the listener.
void GMNetworkManager::OnError(GameLogicErrorType type, const std::string& message) {
  OnErrorEvent(type, message);
}
void GMNetworkManager::OnBuyGrenadeDone() {
  OnBuyGrenadeDoneEvent();
}
void GMNetworkManager::OnBuyBoosterDone() {
  OnBuyBoosterDoneEvent();
}
