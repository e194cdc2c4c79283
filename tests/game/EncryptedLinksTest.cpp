/*
 * Plays against servers that show a certificate made for these tests, and checks when the game
 * accepts them and what it tells the player when it doesn't. Each test picks the trusted identity
 * before the launch: with the servers' own a battle can be played, with another one an error popup
 * has to appear. Two tests then replace the list of battle servers in the running game, to slow
 * the way to one or to change its address.
 */
#include "data/config/Configuration.h"
#include "data/json/Auth.h"
#include "engine/localisation/Localisation.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/LocalUser.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Identity.h"
#include "ui/menu/tools/ListerensStatesDebugUI.h"

namespace {

// Against servers that count as others' machines.
class EncryptedLinksTest : public test::BattleGameTest {
 protected:
  EncryptedLinksTest()
      : BattleGameTest(
            {.Certificate = Servers().CertificateFile(), .Key = Servers().KeyFile(), .Newcomer = {.Level = 12}}) {}

  // Made on first use, which is already in the constructor's call of its base, and then shared, so
  // that the certificate served is the one trusted.
  static const test::Identity& Servers() {
    static const test::Identity identity("IP:0.0.0.0");
    return identity;
  }
  void Read(const char* term) {
    SCOPED_TRACE(term);
    Player.WaitFor(engine::Localisation::Translate(term), 60);
    Player.Tap("GameErrorPopup/Ok");
  }
};

TEST_F(EncryptedLinksTest, ATeamBattleIsPlayed) {
  Servers().TrustAlone();
  Launch();
  test::Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH, 40);
  Spawn();
  Spawn(enemy);
  const std::vector<std::string> links = ListerensStatesDebugUI::Lines();
  EXPECT_EQ(links.size(), 4);
  EXPECT_THAT(links, testing::Each(testing::ContainsRegex("=Connected.*0\\.0\\.0\\.0")));
  const int credits = LocalUser::VCur();
  Kill(enemy);
  WaitForEnd();
  WaitForMenu();
  EXPECT_GT(LocalUser::VCur(), credits);
  EXPECT_EQ(LocalUser::VCur(), Saved("info")["vcur"]);
}

// Its handshake goes back and forth four times.
TEST_F(EncryptedLinksTest, AFarServerIsFoundAndHoldsUpNobodyWhoHasANearOne) {
  using namespace Vexil::Network::Config;
  constexpr int BATTLE = static_cast<int>(ServerNetworkType::Battle);
  Servers().TrustAlone();
  Allow("");
  Launch();
  ServerConfigManager& servers = ServerConfigManager::Instance();
  const int port = servers.GetAllBattleServers().front()->UdpPort();
  // Server 1 is reached by this detour and server 2 straight at the port, so one real server plays
  // both the far and the near one.
  engine::BadNetwork way(port, 1);
  way.Delay = 1000;  // and back
  for (const bool hasNear : {false, true}) {
    SCOPED_TRACE(hasNear);
    std::vector<GameLogic::JSON::JSON_SrvItem> list{{1, BATTLE, "0.0.0.0", "", 0, way.Port()}};
    if (hasNear) {
      list.push_back({2, BATTLE, "0.0.0.0", "", 0, port});
    }
    servers.Update(list, "EU");
    std::optional<bool> isFound;
    const auto search =
        ConnectionManager::BattleServersManager().UpdateServersPing([&](auto&, bool success) { isFound = success; });
    const float begin = engine::Time::Now();
    // The limit ends a search that never answers, and leaves room for the 11 seconds expected
    // below.
    while (!isFound && engine::Time::Now() < begin + 20) {
      Run();
      Server.ServeNow();
      way.Pump();
    }
    ASSERT_EQ(isFound, true);
    EXPECT_EQ(search->GetBestServer()->ID(), hasNear ? 2 : 1);
    // A round trip takes 2 seconds. Alone, the far server needs five of them and 1 second more, 11
    // in all; with a near one the search is over after 4.
    EXPECT_NEAR(engine::Time::Now() - begin, hasNear ? 1 + 3 : 1 + 5 * 2, 0.5);
  }
}

TEST_F(EncryptedLinksTest, WithStrangersInPlaceOfTheServersNobodySearchesWithoutEnd) {
  // Made with the same name as the servers' identity, so that only the trust differs, not the
  // address.
  const test::Identity others("IP:0.0.0.0");
  others.TrustAlone();
  Allow("");
  Launch();
  Read("Errors/CantConnectToGMServer");
  Player.Tap("Lobby/Battle");
  Player.WaitForScene("LoadingBattle");
  Read("Errors/CantConnectToGMServer");
  Player.WaitForScene("Menu");
}

TEST_F(EncryptedLinksTest, ABattleServerThatIsAStrangerIsTold) {
  using namespace Vexil::Network::Config;
  Servers().TrustAlone();
  Allow("");
  Launch();
  const int level = LocalUser::Level();
  for (const int highestOfBeginners : {0, level}) {
    SCOPED_TRACE(highestOfBeginners);
    Configuration::SetAIEnableUserLevel(highestOfBeginners);
    const ServerConfigPtr battle = ServerConfigManager::Instance().GetServer(ServerNetworkType::Battle);
    // Number, type and port stay as they were; only the address becomes a host name, while the
    // certificate was made for an IP entry.
    ServerConfigManager::Instance().Update(
        {{battle->ID(), static_cast<int>(battle->Type()), "LOCALHOST", "", 0, battle->UdpPort()}}, "EU");
    Player.Tap("Lobby/Battle");
    Player.WaitForScene("LoadingBattle");
    Read("Errors/CantRefreshAnyBattleServer");
    Player.GoToLobby();
  }
}

}  // namespace
