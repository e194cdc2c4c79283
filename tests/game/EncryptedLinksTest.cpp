#include "data/config/Configuration.h"
#include "data/json/Auth.h"
#include "engine/localisation/Localisation.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/LocalUser.h"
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

TEST_F(EncryptedLinksTest, WithStrangersInPlaceOfTheServersNobodySearchesWithoutEnd) {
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
    ServerConfigManager::Instance().Update(
        {{battle->ID(), static_cast<int>(battle->Type()), "LOCALHOST", "", 0, battle->UdpPort()}}, "EU");
    Player.Tap("Lobby/Battle");
    Player.WaitForScene("LoadingBattle");
    Read("Errors/CantRefreshAnyBattleServer");
    Player.GoToLobby();
  }
}

}  // namespace
