/*
 * Keeps the address of a realtime server and turns it into other forms: log texts, a JSON text for
 * other players, and a packed IPv4 number. Host chooses between the two stored addresses at each
 * call, and texts, equality and hash all build on that choice. Bad input to the parsers is
 * reported and answered with an empty result or 0 instead of an exception.
 */
#include "network/realtime/ServerConfig.h"

#include "data/json/Auth.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "foundation/ExceptionAnalytic.h"
#include "platform/NetworkTypeChecker.h"

namespace Vexil::Network::Config {

using engine::Log;
using GameLogic::JSON::JSON_SrvItem;

// The kind is cast without a check here; ServerConfigManager::Update tests its range before it
// builds a server.
ServerConfig::ServerConfig(const JSON_SrvItem& json, std::string region)
    : ServerConfig(json.i, json.h, json.h6, json.tcp, json.udp, static_cast<ServerNetworkType>(json.t),
                   std::move(region)) {}

// The packed address is computed from the member, since the parameter has been moved from by then.
// That needs _hostV4 to stay declared before _hostIPV4Integer.
ServerConfig::ServerConfig(int id, std::string hostV4, std::string hostV6, int tcpPort, int udpPort,
                           ServerNetworkType type, std::string region)
    : _id(id),
      _type(type),
      _hostV4(std::move(hostV4)),
      _hostV6(std::move(hostV6)),
      _region(std::move(region)),
      _tcpPort(tcpPort),
      _udpPort(udpPort),
      _hostIPV4Integer(ServerIPToInt(_hostV4)) {}

const std::string& ServerConfig::Host() const {
  using NetworkTypeChecker::Checker;
  return Checker::AvailableIPType() == Checker::IPData::Type::IPV6 ? _hostV6 : _hostV4;
}

std::string ServerConfig::Name() const {
  return Format("Srv {0} {1} {2}:[{3}/{4}]", _id, _type, Host(), _tcpPort, _udpPort);
}

std::string ServerConfig::ToText() const {
  return Format("[ServerConfig] ID={0}, Type={1}, Host={2}, TcpPort={3}, UdpPort={4}, Region={5}, NexarPing={6}", _id,
                _type, Host(), _tcpPort, _udpPort, _region, _nexarPing);
}

// Carries both addresses, so that a reader on another kind of network can use its own. Region and
// ping are left out.
std::string ServerConfig::GetServerDescriptionJson() const {
  return engine::Json::Write(JSON_SrvItem{_id, static_cast<int>(_type), _hostV4, _hostV6, _tcpPort, _udpPort});
}

std::optional<JSON_SrvItem> ServerConfig::TryParseServerInfo(const std::string& text) {
  if (text.empty()) {
    Log::Error("[ServerConfig.TryParseServerInfo] The text is empty.");
    return std::nullopt;
  }
  try {
    std::optional<JSON_SrvItem> server = engine::Json::Read<JSON_SrvItem>(text);
    if (!server) {
      Log::Error(Format("[ServerConfig.TryParseServerInfo] The text holds no server. text={0}", text));
    }
    return server;
  } catch (const engine::Error& error) {
    Log::Error(Format("[ServerConfig.TryParseServerInfo] Exception! text={0}. msg={1}, stackTrace={2}", text,
                      error.Message(), error.StackTrace()));
    return std::nullopt;
  }
}

int ServerConfig::ServerIPToInt(const std::string& serverIP) {
  if (serverIP.empty()) {
    Log::Error("[ServerConfig.ServerIPToInt(string)] serverIP is null or empty.");
    return 0;
  }
  const std::string address = serverIP.substr(0, serverIP.find(':'));
  if (address.size() != serverIP.size()) {
    Log::Error(
        Format("[ServerConfig.ServerIPToInt(string)] serverIP {0} contains the port which will be deleted "
               "and ignored.",
               address));
  }
  const std::vector<std::string> parts = engine::Split(address, ".");
  // A text without a dot is only logged. One with two or three parts passes here and fails in the
  // loop, which reports to the analytics.
  if (parts.size() < 2) {
    Log::Error(Format("[ServerConfig.ServerIPToInt(string)] serverIP {0} is invalid.", address));
    return 0;
  }
  std::uint32_t packed = 0;
  for (std::size_t i = 0; i < 4; ++i) {
    const std::optional<int> part = i < parts.size() ? engine::Parse<int>(parts[i]) : std::nullopt;
    if (!part) {
      ExceptionAnalytic::Instance().AddException(
          "[ServerConfig.ServerIPToInt(string)] Exception! serverIP={0}. msg={1}, stackTrace={2}", address,
          Format("Part {0} is not a number", i + 1), engine::CurrentStack());
      return 0;
    }
    // Shifts by 24, 16, 8 and 0; unsigned, so that a high first part may fill the top bit.
    packed |= static_cast<std::uint32_t>(*part) << (24 - 8 * i);
  }
  return static_cast<int>(packed);
}

std::string ServerConfig::ServerIPToString(int serverIP) {
  const auto packed = static_cast<std::uint32_t>(serverIP);
  return packed == 0 ? std::string()
                     : Format("{0}.{1}.{2}.{3}", packed >> 24, packed >> 16 & 0xFF, packed >> 8 & 0xFF, packed & 0xFF);
}

// Only the address in use is compared, so records that differ just in the other one are equal.
bool ServerConfig::operator==(const ServerConfig& other) const {
  return _type == other._type && _id == other._id && Host() == other.Host() && _tcpPort == other._tcpPort &&
         _udpPort == other._udpPort;
}

}  // namespace Vexil::Network::Config

std::size_t std::hash<Vexil::Network::Config::ServerConfig>::operator()(
    const Vexil::Network::Config::ServerConfig& server) const {
  // Takes the same five values as operator==, so equal servers hash alike; change both together.
  // The host depends on the network type found, and so does the hash.
  return std::hash<std::string>()(
      Format("{0}:{1}:{2}:{3}:{4}", server.ID(), server.Type(), server.Host(), server.TcpPort(), server.UdpPort()));
}
