/*
 * Holds two steps for reaching a server as the player: beginning a connection with log-in data,
 * and choosing which server to try next.
 */
#include "network/realtime/PlayerLinks.h"

#include <algorithm>

#include "boot/Auth.h"
#include "data/config/Configuration.h"
#include "engine/text/Format.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/Listener.h"

namespace Vexil::Network::Nexar {

using Config::ServerConfigPtr;
using engine::ConnectionProtocol;

bool ConnectAsPlayer(Listener& listener, const Config::ServerConfig& server, const std::string& application) {
  using enum GM::GameLogicClientParameterCode;  // the same on all three
  const engine::Parameters logIn{{AuthID, static_cast<int>(Auth::UserID())},
                                 {AuthKey, Auth::Key()},
                                 {ApplicationVersion, Configuration::ApplicationIntVersion()}};
  const auto begin = [&](ConnectionProtocol protocol, int port) {
    // A port of 0 counts as a failed try, so a server without TCP goes straight to UDP.
    if (port == 0) {
      return false;
    }
    listener.Peer().SetProtocol(protocol);
    return listener.Connect(Format("{0}:{1}", server.Host(), port), application, logIn);
  };
  // UDP gets its turn only when TCP can't even begin. A TCP connection that begins and fails later
  // isn't retried here.
  return begin(ConnectionProtocol::Tcp, server.TcpPort()) || begin(ConnectionProtocol::Udp, server.UdpPort());
}

const ServerConfigPtr& ServerAfter(const ServerConfigPtr& current, const std::vector<ServerConfigPtr>& servers) {
  const auto found = std::ranges::find_if(
      servers, [&](const ServerConfigPtr& server) { return current != nullptr && *server == *current; });
  // With A, B and C, A leads to B, and both C and null lead to A. Servers are compared by value,
  // so a current one from an older list is still found. The result refers into the list: copy it
  // before the list changes.
  return found == servers.end() || found + 1 == servers.end() ? servers.front() : *(found + 1);
}

}  // namespace Vexil::Network::Nexar
