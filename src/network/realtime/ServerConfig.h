#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/reflect/Enum.h"

namespace GameLogic::JSON {
struct JSON_SrvItem;
}

namespace Vexil::Network::Config {

NAMED_ENUM(ServerNetworkType, None = 0, GameLogic = 1, Battle = 2, Clan = 3, Master = 4, Social = 5)

// One realtime server. Two records of the same server are equal, whatever their region and ping.
class ServerConfig {
 public:
  ServerConfig(const GameLogic::JSON::JSON_SrvItem& json, std::string region);
  ServerConfig(int id, std::string hostV4, std::string hostV6, int tcpPort, int udpPort, ServerNetworkType type,
               std::string region);

  int ID() const { return _id; }
  ServerNetworkType Type() const { return _type; }
  const std::string& HostV4() const { return _hostV4; }
  const std::string& HostV6() const { return _hostV6; }
  // The one to connect to: that of IPv6 only when the check at the start found it usable.
  const std::string& Host() const;
  // Of the web server that named it.
  const std::string& Region() const { return _region; }
  // 0 = none.
  int TcpPort() const { return _tcpPort; }
  int UdpPort() const { return _udpPort; }
  // "a.b.c.d" packed into one number, as players tell each other where they play; 0 for a bad address.
  int HostIPV4Integer() const { return _hostIPV4Integer; }
  // Milliseconds; 0 until measured.
  int NexarPing() const { return _nexarPing; }
  void UpdateNexarPing(int ping) { _nexarPing = ping; }

  std::string Name() const;
  std::string ToText() const;

  // A short text that another player's client reads. It names a server but doesn't vouch for it: the reader looks the
  // server up in its own lists before it connects.
  std::string GetServerDescriptionJson() const;
  static std::optional<GameLogic::JSON::JSON_SrvItem> TryParseServerInfo(const std::string& text);

  static int ServerIPToInt(const std::string& serverIP);
  // Empty for 0.
  static std::string ServerIPToString(int serverIP);

  bool operator==(const ServerConfig& other) const;

 private:
  int _id;
  ServerNetworkType _type;
  std::string _hostV4;
  std::string _hostV6;
  std::string _region;
  int _tcpPort;
  int _udpPort;
  int _hostIPV4Integer;
  int _nexarPing = 0;
};

using ServerConfigPtr = std::shared_ptr<ServerConfig>;

}  // namespace Vexil::Network::Config

template <>
struct std::hash<Vexil::Network::Config::ServerConfig> {
  std::size_t operator()(const Vexil::Network::Config::ServerConfig& server) const;
};
