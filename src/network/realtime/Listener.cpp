/*
 * Wraps a realtime peer and serves as the listener that the peer reports to. Connect and
 * Disconnect drive the peer, and its messages and status changes come back through DebugReturn and
 * OnStatusChanged. At this level a status is only logged; raising the connection events is left to
 * derived classes.
 */
#include "network/realtime/Listener.h"

#include "engine/core/Log.h"
#include "engine/reflect/ClassInfo.h"
#include "engine/text/Format.h"
#include "foundation/LogTexts.h"

namespace Vexil::Network::Nexar {

using engine::Log;

namespace {
constexpr int PING = 249;
}

Listener::Listener(engine::ConnectionProtocol protocol) : _peer(*this, protocol) {}

bool Listener::Connect(const std::string& host, const std::string& appid, const engine::Value& custom) {
  const engine::PeerState state = _peer.State();
  // A link that is still closing may already be opened again.
  if (state != engine::PeerState::Disconnected && state != engine::PeerState::Disconnecting) {
    return false;
  }
  try {
    return custom.IsNull() ? _peer.Connect(host, appid) : _peer.Connect(host, appid, custom);
  } catch (const std::exception& error) {
    // An exception ends as false, like a refusal, so a caller can go on to try another port or
    // protocol.
    Log::Error(Format("[{0}]{1} :{2}", "Listener", "Connect Exception", error.what()));
    return false;
  }
}

void Listener::Disconnect() {
  Log::Warning(Format("[Listener] Disconnect type:{0}", ClassName()));
  _peer.Disconnect();
}

bool Listener::OperationPing() {
  return _peer.Send(PING);
}

void Listener::DebugReturn(engine::DebugLevel level, const std::string& message) {
  switch (level) {
    case engine::DebugLevel::Error:
      return Log::Error(message);
    case engine::DebugLevel::Warning:
      return Log::Warning(message);
    case engine::DebugLevel::Info:
    case engine::DebugLevel::All:
      return Log::Info(message);
    default:
      return;
  }
}

void Listener::OnStatusChanged(engine::StatusCode statusCode) {
  Log::Error(Format("[Listener] OnStatusChanged statusCode:{0}", statusCode));
}

std::string Listener::ClassName() const {
  // The typeid of a polymorphic object names the derived class, except during construction or
  // destruction, when it names the class being built or torn down.
  return ShortNameOf(typeid(*this));
}

}  // namespace Vexil::Network::Nexar
