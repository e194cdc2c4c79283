/*
 * Sorts the servers of a log-in into one list per kind and answers questions about them. Update
 * replaces all lists at once, while the pinned servers stay as they are. Those matter only to the
 * calls that go through PinnedOrAll.
 */
#include "network/realtime/ServerConfigManager.h"

#include "data/json/Auth.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

namespace Vexil::Network::Config {

// Objects are made anew each time. Whoever still holds an old pointer keeps the old record, with
// its ping.
void ServerConfigManager::Update(const std::vector<GameLogic::JSON::JSON_SrvItem>& servers, const std::string& region) {
  for (Servers& list : _servers) {
    list.clear();
  }
  for (const GameLogic::JSON::JSON_SrvItem& server : servers) {
    // The array has 6 places, 0 to 5, and place 0 stays empty because None isn't accepted.
    if (server.t > 0 && server.t < static_cast<int>(_servers.size())) {
      _servers[static_cast<std::size_t>(server.t)].push_back(std::make_shared<ServerConfig>(server, region));
    } else {
      engine::Log::Error(
          Format("[ServerConfigManager.Update] Server {0} is of an unknown kind {1}", server.i, server.t));
    }
  }
}

const ServerConfigManager::Servers& ServerConfigManager::GetServers(ServerNetworkType type) const {
  return _servers.at(static_cast<std::size_t>(type));
}

ServerConfigPtr ServerConfigManager::GetServer(ServerNetworkType type) const {
  const Servers& servers = GetServers(type);
  return servers.empty() ? nullptr : servers.front();
}

ServerConfigPtr ServerConfigManager::GetAnyServer() const {
  using enum ServerNetworkType;
  // The order is the preference; Master servers aren't considered.
  for (const ServerNetworkType type : {GameLogic, Battle, Social, Clan}) {
    if (ServerConfigPtr server = GetServer(type)) {
      return server;
    }
  }
  return nullptr;
}

ServerConfigManager::Servers ServerConfigManager::PinnedOrAll(const ServerConfigPtr& pinned,
                                                              ServerNetworkType type) const {
  // Returns a copy of the list, which a later Update doesn't touch.
  return pinned != nullptr ? Servers{pinned} : GetServers(type);
}

}  // namespace Vexil::Network::Config
