#pragma once

#include <array>
#include <vector>

#include "foundation/Singleton.h"
#include "network/realtime/ServerConfig.h"

namespace Vexil::Network::Config {

// The realtime servers that the last log-in named, by kind and in its order.
class ServerConfigManager : public Singleton<ServerConfigManager> {
 public:
  using Servers = std::vector<ServerConfigPtr>;

  void Update(const std::vector<GameLogic::JSON::JSON_SrvItem>& servers, const std::string& region);

  // Empty when there are none of that kind.
  const Servers& GetServers(ServerNetworkType type) const;
  std::size_t GetServerCount(ServerNetworkType type) const { return GetServers(type).size(); }
  // The first one; null when there is none.
  ServerConfigPtr GetServer(ServerNetworkType type) const;
  // One to test the network with.
  ServerConfigPtr GetAnyServer() const;

  // Only the pinned server, if there is one.
  Servers GetAllGameLogicServers() const { return PinnedOrAll(_gameLogicServerForTest, ServerNetworkType::GameLogic); }
  Servers GetAllBattleServers() const { return PinnedOrAll(_battleServerForTest, ServerNetworkType::Battle); }

  // Pinned servers take the place of the lists until they are set to null.
  const ServerConfigPtr& GameLogicServerForTest() const { return _gameLogicServerForTest; }
  void SetGameLogicServerForTest(ServerConfigPtr server) { _gameLogicServerForTest = std::move(server); }
  const ServerConfigPtr& BattleServerForTest() const { return _battleServerForTest; }
  void SetBattleServerForTest(ServerConfigPtr server) { _battleServerForTest = std::move(server); }

 private:
  Servers PinnedOrAll(const ServerConfigPtr& pinned, ServerNetworkType type) const;

  std::array<Servers, static_cast<std::size_t>(ServerNetworkType::Social) + 1> _servers;
  ServerConfigPtr _gameLogicServerForTest;
  ServerConfigPtr _battleServerForTest;
};

}  // namespace Vexil::Network::Config
