// What changes while the player fights, when no menu is there to hear of it.
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Companion.h"

// Runs the game until it holds.
#define AWAIT(...) Player.WaitUntil([&]() -> bool { return __VA_ARGS__; }, #__VA_ARGS__)

namespace test {
namespace {

using Change = Clan::OperationCode;
using Operation = Social::OperationCode;

// Starts the player at level 4, one short of what the first two tests reach by a single kill. Each
// test lets something happen during a battle and then looks at what the menu makes of it.
class BackFromBattleTest : public BattleGameTest {
 protected:
  BackFromBattleTest() : BattleGameTest({.Newcomer = {.Level = 4, .Credits = 50'000, .Gold = 2000}}) {}

  static const ClansLogic::ClanPtr& Ours() { return LocalUser::Clan(); }
  // The tail of a companion's request that points at our player: for user 7, "accept/" + Me()
  // gives "accept/&uid=7".
  static std::string Me() { return "&uid=" + std::to_string(LocalUser::UserID()); }

  // Returns right after the last tap, so callers have to wait for what they expect in the menu.
  void Leave() {
    for (const char* step : {"Menu", "Battlescreens/btnLeave", "Popups/btnLeaveBattle"}) {
      Player.Tap(step);
    }
  }
};

TEST_F(BackFromBattleTest, WhoReachesTheLevelForClansCanFoundOne) {
  Server.Set("levels/5/experience=4201");
  Launch();
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH, 1);
  Spawn();
  Spawn(enemy);
  Kill(enemy);
  WaitForEnd();
  WaitForMenu();
  EXPECT_EQ(LocalUser::Level(), 5);

  Player.Tap("Lobby/Clans");
  Player.Tap("ClanSearch/Create");
  Player.Tap("ClanCreatePopup/Name");
  Player.Type("Wolves\tWLF\n");
  Player.WaitFor("ChatPage");
  Player.WaitUntilGone("Clan/NoLink");
  Player.Tap("ChatPage/Write");
  Player.Type("Hello\n");
  Player.WaitFor("Entries/Own");
}

TEST_F(BackFromBattleTest, ALevelThatIsNotConfirmedOpensClansToo) {
  Server.Set("levels/5/experience=4201");
  Launch();
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH, 1);
  Spawn();
  Spawn(enemy);
  // Broken only once the battle runs, and for good with -1, so the launch goes through but the new
  // level is not confirmed. The level below is then the client's own count, and the link to the
  // clans has to open on that alone.
  Server.Break("pl/cev/", {.Times = -1});
  Kill(enemy);
  WaitForEnd();
  WaitForMenu();
  EXPECT_EQ(LocalUser::Level(), 5);
  AWAIT(ConnectionManager::ClanNetworkManager().IsConnected());
}

TEST_F(BackFromBattleTest, TheLastAnswersToWhatHeHasAskedAreToldInTheLobby) {
  Server.Equip({.Level = 6, .Credits = 50'000});
  Launch();
  // Our player exists by now, so the new name goes to the next newcomer, the companion.
  ChangeNewcomer([](server::Player& player) { player["info"]["un"] = "Bob"; });
  Companion bob(Server, "Bob");
  bob.FoundClan();
  // Both lists must be ready before anything is asked, or the requests below would have nowhere to
  // be noted.
  AWAIT(FriendsManager::Instance().IsInited() && ConnectionManager::ClanNetworkManager().IsConnected());
  bob.Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);
  ClansAjaxManager::Instance().SearchClan("wol", 0, ClansLogic::ClanAccessType::Any, [](const auto& clans) {
    ClanManagerWrapper::SendEntranceRequest(clans->at(0), nullptr);
  });
  Player.Tap("Gui/btnOk");
  ConnectionManager::SocialNetworkManager().SendOpAddFriendRequest(bob.Id);
  AWAIT(FriendsManager::Instance().HaveOutboxRequest(bob.Id));

  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  bob.Change("accept/" + Me(), Change::AcceptInvite);
  bob.TryAbout(LocalUser::UserID(), Operation::AcceptFriendRequest);
  // Waits inside the battle until both answers have arrived, so that they come while no menu is
  // there.
  AWAIT(Ours() && FriendsManager::Instance().IsFriend(bob.Id));
  Leave();
  Player.WaitFor("FriendNews/Sheet", 30);
  // The news take turns: friends first, and the clan's sheet only after that one.
  EXPECT_FALSE(Player.Sees("ClanNews/Sheet"));
  Player.WaitFor("ClanNews/Sheet");
  RunSeconds(0.5f);
  Screenshot("accepted");
  EXPECT_FALSE(Player.Sees("FriendNews/Sheet"));

  Player.GoToLobby();
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  bob.Change("remove/" + Me(), Change::Remove);
  // The removal, too, has to arrive before he leaves. The friendship was told the first time and
  // must not be told again below.
  AWAIT(!Ours());
  Leave();
  Player.WaitFor("You were removed from the clan", 30);
  EXPECT_FALSE(Player.Sees("FriendNews/Sheet"));
}

}  // namespace
}  // namespace test
