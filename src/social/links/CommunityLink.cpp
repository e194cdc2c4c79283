/*
 * Holds one listener and drives a loop of connecting, losing and connecting again. Init makes the
 * listener, Restart subscribes to its events, and Connect begins a connection, while OnPhysicsStep
 * keeps the listener served. A loss comes back through OnDisconnect, which picks a server and
 * starts Reconnect, and that ends in Connect again. The remembered server and the count of losses
 * in a row decide where the next try goes.
 */
#include "social/links/CommunityLink.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "foundation/ExceptionAnalytic.h"
#include "foundation/Listening.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/Listener.h"
#include "network/realtime/PlayerLinks.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/LocalUser.h"

using engine::Log;
using Vexil::Network::Config::ServerConfigManager;

CommunityLink::CommunityLink(Vexil::Network::Config::ServerNetworkType kind)
    : _kind(kind), _logName(NameOf(kind) + "NetworkManager") {}
// Defined here, where Listener is a complete type: the header only declares it, and the unique_ptr
// needs the full type to delete it.
CommunityLink::~CommunityLink() = default;

// MakeListener is pure virtual, so the constructor can't call it. A second Init keeps the listener
// it has and only logs.
void CommunityLink::Init() {
  if (_listener != nullptr) {
    return Log::Error(Format("[{0}] Init. Listener is not null!", _logName));
  }
  _listener = MakeListener();
}

void CommunityLink::Restart() {
  ListenToAll(true);
}

// The order matters: with the handlers gone first, a loss caused by Disconnect can't reach
// OnDisconnect and start another try.
void CommunityLink::Dispose() {
  StopRoutine(_reconnect);
  ListenToAll(false);
  Disconnect();
}

void CommunityLink::ListenToAll(bool listens) {
  if (_listener == nullptr) {
    return Log::Error(Format("[{0}] {1}. Listener is null!", _logName, listens ? "Subcribe" : "Unsubcribe"));
  }
  Hear(listens, _listener->OnConnectedEvent, [this] {
    Log::Info(Format("[{0}] OnConnected. {1}", _logName, _currentServerInfo));
    // A connection ends the row of losses, so the next loss tries the same server first.
    _disconnectCounter = 0;
    OnConnected();
  });
  SetListening(listens, _listener->OnDisconnectedEvent, this, &CommunityLink::OnDisconnect);
  Listen(listens);
}

void CommunityLink::OnPhysicsStep() {
  if (_listener != nullptr) {
    _listener->Service();
  }
}

// ---- connecting

bool CommunityLink::Connect() {
  const ServerConfigManager::Servers& servers = ServerConfigManager::Instance().GetServers(_kind);
  if (servers.empty()) {
    Log::Error(Format("[{0}] Connect {1} list is empty", _logName, _kind));
    return false;
  }
  // The same player gets the same server while the list stays unchanged: user 17 with 5 servers
  // gets index 2. An empty list has to be turned away before this, as the remainder by zero is
  // undefined.
  return Connect(servers[static_cast<std::size_t>(LocalUser::UserID()) % servers.size()]);
}

bool CommunityLink::Connect(const ServerPtr& server) {
  Log::Info(Format("[{0}] Connecting server={1}", _logName, server));
  const bool hasBegun = ConnectAsPlayer(*_listener, *server, NameOf(_kind));
  // A link that is still closing goes there when it has closed.
  if (hasBegun || _listener->Peer().State() == engine::PeerState::Disconnecting) {
    // OnDisconnect goes on from this server, so it changes only when the peer is really heading
    // there.
    _currentServerInfo = server;
  }
  return hasBegun;
}

void CommunityLink::Disconnect() {
  Log::Warning(Format("[{0}] Disconnect listener is {1}", _logName, _listener == nullptr ? "null" : "there"));
  if (_listener != nullptr) {
    _listener->Disconnect();
  }
}

void CommunityLink::OnDisconnect(const std::string& reason) {
  Log::Info(Format("[{0}.OnDisconnect(...)] reason={1}", _logName, reason));
  const ServerConfigManager::Servers& servers = ServerConfigManager::Instance().GetServers(_kind);
  ServerPtr next = _currentServerInfo;
  if (++_disconnectCounter > 1 && !servers.empty()) {
    Log::Error(Format("[{0}.OnDisconnect(TarskOpCode)] try to connect to other {1} server. reason: {2}", _logName,
                      engine::ToUpper(NameOf(_kind)), reason));
    next = Vexil::Network::Nexar::ServerAfter(_currentServerInfo, servers);
    // With 2 servers the seventh loss in a row is reported. The count then starts from 0, so the
    // eighth loss counts as a first one and keeps the current server.
    if (_disconnectCounter > 3 * servers.size()) {
      ExceptionAnalytic::Instance().AddException("[{0}] All {1} servers not avail totalDisconnectCounter: {2}",
                                                 _logName, engine::ToLower(NameOf(_kind)),
                                                 std::exchange(_disconnectCounter, 0));
    }
  }
  // At most one try waits at a time.
  StopRoutine(_reconnect);
  _reconnect = StartRoutine(Reconnect(next));
  OnLost();
}

// The server is taken by value, so the coroutine keeps it alive through the wait.
engine::Routine CommunityLink::Reconnect(ServerPtr server) {
  co_await engine::Seconds(CONNECT_TIMEOUT);
  Connect(server);
}

// ---- how it stands

bool CommunityLink::Connected() const {
  return _listener != nullptr && _listener->IsPeerConnected();
}

int CommunityLink::Ping() const {
  return _listener == nullptr ? 0 : _listener->Peer().RoundTripTime();
}

std::string CommunityLink::GetOverallStateDescription() const {
  const ServerPtr& server = _currentServerInfo;
  return Format("{0}, [{1}:{2}]:{3}", GetPeerState(), server ? server->Host() : "0.0.0.0", server ? server->ID() : 0,
                Ping());
}

std::string CommunityLink::GetPeerState() const {
  return _listener == nullptr ? "Listener is null"
                              : Format("{0} ct:{1}", _listener->Peer().State(), _listener->Peer().ConnectionTime());
}

CommunityLink::BattlePlace CommunityLink::CurrentBattlePlace() {
  const BattleServerConnectionController& battle = ConnectionManager::BattleServerConnectionController();
  if (!battle.IsUserNowInBattle() || !battle.IsConnected()) {
    return {};
  }
  return {battle.CurrentResponsedRoom()->RoomID(), battle.CurrentServerInfo()->HostIPV4Integer()};
}
