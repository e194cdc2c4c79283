/*
 * Checks how server entries are packed, written as text, sorted by type and turned into a host to
 * connect to. ServerConfig stands for one entry, and ServerConfigManager keeps those of the latest
 * update by type. The choice between the IPv4 and the IPv6 host depends on a setting of the
 * network checker that is shared by the whole process.
 */
#include "network/realtime/ServerConfigManager.h"

#include "data/json/Auth.h"
#include "platform/NetworkTypeChecker.h"
#include "tests/support/Support.h"

namespace {

using GameLogic::JSON::JSON_SrvItem;
using NetworkTypeChecker::Checker;
using testing::HasSubstr;
using Vexil::Network::Config::ServerConfig;
using Vexil::Network::Config::ServerConfigManager;
using Vexil::Network::Config::ServerNetworkType;

class ServerConfigTest : public test::EngineTest {};

TEST_F(ServerConfigTest, PacksAddresses) {
  struct Case {
    const char* Address;
    std::uint32_t Packed;
    const char* Fault;
  };
  for (const Case& c :
       {Case{"10.0.1.200", 0x0A0001C8, ""}, Case{"255.255.255.254", 0xFFFFFFFE, ""},
        Case{"10.0.1.200:4530", 0x0A0001C8, "contains the port"}, Case{"", 0, "is null or empty"},
        Case{"localhost", 0, "is invalid"}, Case{"1.2.3", 0, "Exception!"}, Case{"1.2.x.4", 0, "Exception!"}}) {
    TakeErrors();
    const int packed = ServerConfig::ServerIPToInt(c.Address);
    EXPECT_EQ(static_cast<std::uint32_t>(packed), c.Packed) << c.Address;
    Run();
    const std::vector<std::string> errors = TakeErrors();
    EXPECT_EQ(errors.size(), *c.Fault == 0 ? 0 : 1) << c.Address;
    for (const std::string& error : errors) {
      EXPECT_THAT(error, HasSubstr(c.Fault));
    }
    // Only faultless addresses come back unchanged. The one with a port would return without it.
    if (errors.empty()) {
      EXPECT_EQ(ServerConfig::ServerIPToString(packed), c.Address);
    }
  }
  EXPECT_EQ(ServerConfig::ServerIPToString(0), "");
}

TEST_F(ServerConfigTest, TravelsAsAShortText) {
  const ServerConfig server(7, "10.0.0.7", "::7", 4530, 5055, ServerNetworkType::Battle, "EU");
  const std::string text = server.GetServerDescriptionJson();
  EXPECT_EQ(text, R"({"i":7,"t":2,"h":"10.0.0.7","h6":"::7","tcp":4530,"udp":5055})");
  // The text carries no region, so the reader supplies one. The copy gets another region and still
  // equals the original, with the same hash.
  const ServerConfig copy(*ServerConfig::TryParseServerInfo(text), "AS");
  EXPECT_EQ(copy, server);
  EXPECT_EQ(std::hash<ServerConfig>()(copy), std::hash<ServerConfig>()(server));
  for (const char* bad : {"", "{", "[1]"}) {
    TakeErrors();
    EXPECT_FALSE(ServerConfig::TryParseServerInfo(bad)) << bad;
    EXPECT_EQ(TakeErrors().size(), 1) << bad;
  }
}

TEST_F(ServerConfigTest, ListsTheServersOfTheLastLogIn) {
  using enum ServerNetworkType;
  ServerConfigManager servers;
  EXPECT_EQ(servers.GetAnyServer(), nullptr);
  servers.Update({{1, 1, "1.1.1.1"}, {2, 2, "2.2.2.2"}, {3, 1, "3.3.3.3"}}, "EU");
  EXPECT_EQ(servers.GetServerCount(GameLogic), 2);
  EXPECT_EQ(servers.GetServer(GameLogic)->ID(), 1);
  // An update replaces the whole list, so types that don't occur in it become empty. Types 0 and 6
  // lead to no list that is asked here, and server 5 is the one that fits any use.
  servers.Update({{4, 3, "4.4.4.4"}, {5, 5, "5.5.5.5"}, {6, 0, "6.6.6.6"}, {7, 6, "7.7.7.7"}}, "EU");
  EXPECT_TRUE(servers.GetServers(GameLogic).empty());
  EXPECT_TRUE(servers.GetServers(None).empty());
  EXPECT_EQ(servers.GetServer(Battle), nullptr);
  EXPECT_EQ(servers.GetAnyServer()->ID(), 5);

  // The pinned server makes up the whole battle list, although its own type is another. The game
  // logic list is not touched.
  servers.SetBattleServerForTest(servers.GetAnyServer());
  ASSERT_EQ(servers.GetAllBattleServers().size(), 1);
  EXPECT_EQ(servers.GetAllBattleServers().front()->ID(), 5);
  EXPECT_TRUE(servers.GetAllGameLogicServers().empty());
}

TEST_F(ServerConfigTest, ConnectsOverIPv6OnlyWhenThatIsUsable) {
  const ServerConfig server(1, "10.0.0.1", "[::1]", 0, 5055, ServerNetworkType::Battle, "EU");
  EXPECT_EQ(server.Host(), "10.0.0.1");
  // The host is chosen at each call, so a change of the network shows without a new ServerConfig.
  Checker::SetAvailableIPType(Checker::IPData::Type::IPV6);
  EXPECT_EQ(server.Host(), "[::1]");
  Checker::SetAvailableIPType(Checker::IPData::Type::IPV4);
  EXPECT_EQ(server.Host(), "10.0.0.1");
}

}  // namespace
