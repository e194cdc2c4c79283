/*
 * Breaks battles off at chosen moments, by a lost link, vanished servers, a restart or the
 * player's own wish, and checks that he ends up in a menu from which the next battle starts. Reach
 * takes him from the menu to a step, the test does its harm, and ExpectMenu waits for the return
 * and mends the server for the next turn. Other tests lose or delay the saves that carry his
 * credits, and compare the client's numbers with the server's record.
 */
#include "boot/CustomSceneManager.h"
#include "engine/localisation/Localisation.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "matchmaking/connectors/BaseRoomConnector.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "progression/StatisticManager.h"
#include "server/GameLogic.h"
#include "server/Gifts.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/GlobalUIFader.h"

namespace {

using RoomConnectionTactics::Connection;
using server::Fault;
using test::Puppet;

// How far he has come on the way from the menu to the result.
NAMED_ENUM(Step, Asking, Waiting, Loading, Entering, Choosing, Spawning, Fighting, InSettings, Dead, Result)

// Whatever ends a battle before its time leaves the player in a menu from which the next one starts: each step here is
// reached from the menu that the one before has left.
class BattleMishapsTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  // With no achievement and no new level, whose news would lie over the lobby.
  BattleMishapsTest() : BattleGameTest({.Changes = {"achievements/*/goal=9999"}, .Newcomer = {.Level = 12}}) {
    Launch();
    // The name stays until another scene is announced. Reach compares it with "Port", so the way
    // back to the menu has to announce a scene too, or the next wait for the map would end at
    // once.
    CustomSceneManager::Instance().OnSceneChange.Add(this, "",
                                                     [this](const std::string& scene) { _nextScene = scene; });
  }

  // Goes from the menu to the step and returns as soon as it is reached. The steps are compared by
  // their order in the enum, so a new one must be put where it belongs in time.
  void Reach(Step step) {
    if (step == Step::Asking) {
      Server.Break("battle/228", {.What = Fault::Kind::Ignore});
      RoomConnectorsFactory::CreateRoom({});
      return Player.WaitUntil([] { return Connection().CurrentRequestedRoom() != nullptr; }, "he has asked for a room");
    }
    CreateRoom(GameModeType::DEATHMATCH, 1000);
    if (step == Step::Waiting) {
      return Player.WaitFor("Cancel");
    }
    if (step == Step::Entering) {
      // Laid before the enemy joins, because it is his joining that starts the battle and with it
      // the entry.
      Server.Break("battle/140", {.What = Fault::Kind::Ignore, .Times = 2});
    }
    Puppet& enemy = AddPuppet();
    enemy.Join(Connection().CurrentResponsedRoom()->RoomID());
    if (step == Step::Loading) {
      return Player.WaitUntil([this] { return _nextScene == "Port"; }, "the map loads");
    }
    if (step == Step::Entering) {
      return Player.WaitFor("Battlescreens/txtEnteringBattle");
    }
    WaitForBattle();
    Player.WaitFor("Fight");
    if (step == Step::Spawning) {
      Server.Break("battle/150", {.What = Fault::Kind::Ignore, .Times = -1});
      Player.Tap("Fight");
      return RunSeconds(1);
    }
    // Choosing passes here with nothing left to do, since the Fight button seen above is its goal.
    // The later steps all need him alive first.
    if (step >= Step::Fighting) {
      Spawn();
    }
    if (step == Step::InSettings) {
      Player.Tap("Menu");
      Player.Tap("Battlescreens/btnSettings");
    } else if (step == Step::Dead) {
      Spawn(enemy);
      DieBy(enemy);
    } else if (step == Step::Result) {
      Server.SkipBattleTime(20 * 60'000);
      Player.WaitFor("Banner/Headline");
    }
  }

  void ReadThatTheLinkIsLost(Step step) {
    const std::string message =
        engine::Localisation::Translate("Errors/HaveBeenDisconnectedFromBattleServer_Unmanaged");
    Player.WaitFor(message, 20);
    RunSeconds(2);
    EXPECT_TRUE(Player.Sees(message)) << "It must stay until he has read it";
    EXPECT_EQ(GameUI::GlobalUIFader::Instance().Value(), 0) << "The screen is black";
    Screenshot("LinkLost" + std::string(NameOf(step)));
    Player.Tap("Gui/btnOk");
  }

  void ExpectMenu() {
    WaitForMenu();
    Puppets.clear();
    // Faults that Reach laid would otherwise last into the next step, such as the one that keeps
    // him in Spawning.
    MendServer();
    Player.WaitUntil([this] { return !Server.Links("gm").empty(); }, "he is back at the game-logic server", 20);
    EXPECT_FALSE(Connection().IsUserNowInBattle() || Connection().IsConnected());
    EXPECT_TRUE(client::Sight::Locate("Battle")) << "Something lies over the menu";
  }

  void AllowComplaintsOfLinks() {
    for (const char* part : {"statusCode=", "[SEH.", "[BattleServerConnectionController.", "Helper.", "[RoomCreator.",
                             "NetworkManager."}) {
      Allow(part);
    }
  }

 private:
  std::string _nextScene;
};

TEST_F(BattleMishapsTest, ALostLinkIsToldAtEveryStep) {
  AllowComplaintsOfLinks();
  using enum Step;
  for (const Step step : {Asking, Waiting, Loading, Entering, Choosing, Spawning, Fighting, InSettings, Dead, Result}) {
    SCOPED_TRACE(NameOf(step));
    Reach(step);
    Server.Drop("battle");
    ReadThatTheLinkIsLost(step);
    ExpectMenu();
  }
  // The loop tests each menu by starting the next step from it. The one after Result has no next
  // step, so this battle stands in.
  Reach(Fighting);
}

TEST_F(BattleMishapsTest, SoAreServersThatAreGoneWithoutAWord) {
  AllowComplaintsOfLinks();
  using enum Step;
  for (const Step step : {Asking, Waiting, Loading, Entering, Choosing, Spawning, Fighting, InSettings, Dead, Result}) {
    SCOPED_TRACE(NameOf(step));
    Reach(step);
    for (const char* server : {"gm", "battle", "clan", "social"}) {
      Server.Vanish(server);
    }
    if (step != Result) {  // which has gone by before anybody notices
      ReadThatTheLinkIsLost(step);
    }
    ExpectMenu();
  }
  Reach(Fighting);
}

TEST_F(BattleMishapsTest, TheGameCanStartAnewAtEveryStep) {
  AllowComplaintsOfLinks();
  using enum Step;
  for (const Step step : {Asking, Waiting, Loading, Entering, Choosing, Spawning, Fighting, InSettings, Dead, Result}) {
    SCOPED_TRACE(NameOf(step));
    Reach(step);
    CustomSceneManager::Instance().RestartGame(false, "Too long pause duration!");
    Player.WaitFor("Lobby/Battle", 60);
    ExpectMenu();
  }
  Reach(Fighting);
}

TEST_F(BattleMishapsTest, BattlesAndTheirRewardsNeedNoWebServer) {
  const int credits = LocalUser::VCur();
  WebUrls::UseServer("http://127.0.0.1:1/");  // where nobody listens
  Reach(Step::Fighting);
  // Reach leaves the enemy unspawned at Fighting, and he is the last of the puppets.
  Spawn(Puppets.back());
  Kill(Puppets.back());
  Server.SkipBattleTime(20 * 60'000);
  ExpectMenu();
  EXPECT_GT(LocalUser::VCur(), credits);
  Screenshot("LobbyWithoutWeb");
  Reach(Step::Fighting);
}

// The network goes away while the server tells what the battle has paid.
TEST_F(BattleMishapsTest, ASaveThatGetsLostWithItsLinkIsMadeUpFor) {
  AllowComplaintsOfLinks();
  const int credits = LocalUser::VCur();
  const auto kills = [] { return StatisticManager::Instance().LocalUserAdvanced()->Kill; };
  ASSERT_EQ(kills(), 0);
  Reach(Step::Fighting);
  Spawn(Puppets.back());
  Kill(Puppets.back());
  // An empty list swallows each event on this link, so the rewards are sent and never arrive.
  // Vanish then makes him connect anew, and the new link has no such Tamper.
  Server.Links("gm").front()->Tamper = [](const engine::EventData&) { return std::vector<engine::EventData>(); };
  Server.SkipBattleTime(20 * 60'000);
  Server.Vanish("gm");
  ExpectMenu();
  Player.WaitUntil([credits] { return LocalUser::VCur() > credits; }, "the credits have come", 30);
  EXPECT_EQ(LocalUser::VCur(), Saved("info")["vcur"]);
  Player.WaitUntil([&] { return kills() == 1; }, "his profile counts the battle");
}

// The record that makes up for lost saves may hold what another one tells later.
TEST_F(BattleMishapsTest, ASaveCountsOnceWheneverItComes) {
  AllowComplaintsOfLinks();
  const auto isTrue = [this] { return Saved("info")["vcur"] == LocalUser::VCur(); };
  for (const char* moment : {"before the record", "while it is read", "after it"}) {
    SCOPED_TRACE(moment);
    const std::size_t asked = Server.TheWeb().Requests().size();
    const auto isAsked = [&] { return Server.TheWeb().Requests().size() > asked; };
    Server.Vanish("gm");
    Player.WaitUntil([this] { return !Server.Links("gm").empty(); }, "he is back at the game-logic server", 30);
    std::vector<engine::EventData> late;
    {
      // The server stands still while held lives, so its world can be changed from here. The block
      // ends before the waits below, in which it has to answer again.
      const auto held = Server.Hold();
      server::World& world = Server.TheWorld();
      server::Player& me = *world.Find(LocalUser::UserID());
      const auto link = Server.Links("gm").front();
      // The save is kept in late instead of reaching the client, as if it were still under way.
      // Tamper is taken off before the block ends, so nothing else is caught.
      link->Tamper = [&late](engine::EventData event) {
        late.push_back(std::move(event));
        return std::vector<engine::EventData>();
      };
      server::Credit(world, me, {{"vcur", 100}});
      server::SendSave(world, me);
      link->Tamper = nullptr;
    }
    // The delay opens a gap of 500 milliseconds between the request for the record and its answer.
    // "While it is read" raises the save inside this gap, "after it" waits until both totals
    // agree, and "before the record" waits for nothing.
    Server.Break("pl/i/", {.What = Fault::Kind::Delay, .Milliseconds = 500});
    if (moment != std::string("before the record")) {
      Player.WaitUntil(isAsked, "the record is read", 30);
    }
    if (moment == std::string("after it")) {
      Player.WaitUntil(isTrue, "it has come", 30);
    }
    Server.Links("gm").front()->Raise(late.at(0));
    RunSeconds(20);
    // If he had 500 credits, both sides must now say 600. A save added to a record that already
    // holds it would show 700 on the client.
    EXPECT_TRUE(isTrue()) << LocalUser::VCur() << " instead of " << Saved("info")["vcur"];
  }
}

// Reading him also draws the windows of the shop anew.
TEST_F(BattleMishapsTest, WhoGoesOnShoppingAfterALostLinkIsReadOnce) {
  AllowComplaintsOfLinks();
  const auto readings = [this] { return std::ranges::count(Server.TheWeb().Requests(), "pl/inv/"); };
  const auto before = readings();
  Server.Vanish("gm");
  Player.WaitUntil([this] { return !Server.Links("gm").empty(); }, "he is back at the game-logic server", 30);
  // Four saves over 28 seconds after the new link: together they may cause one reading of
  // "pl/inv/", not one each.
  for (int purchase = 0; purchase < 4; ++purchase) {
    {
      const auto held = Server.Hold();
      server::SendSave(Server.TheWorld(), *Server.TheWorld().Find(LocalUser::UserID()));
    }
    RunSeconds(7);
  }
  EXPECT_EQ(readings(), before + 1);
}

// While the map loads and the result shows there is no button, and nothing to wait for.
TEST_F(BattleMishapsTest, ThePlayerCanTurnBackWhereverHeWaits) {
  Allow("LeaveRoomFromWaitingForAnotherPlayersStucking");
  Allow("[GMNetworkManager.");  // who gives up at the entry tries another game-logic server
  using enum Step;
  for (const Step step : {Asking, Waiting, Entering, Choosing, Fighting, Dead}) {
    SCOPED_TRACE(NameOf(step));
    Reach(step);
    // Compares by the enum's order: Asking, Waiting and Entering show a Cancel button, while
    // Choosing, Fighting and Dead leave by the battle's menu.
    if (step <= Entering) {
      Player.WaitFor("Cancel", 15);
      if (step == Entering) {
        Screenshots("Entering");
      }
      Player.Tap("Cancel");
    } else {
      Player.WaitFor(step == Fighting ? "Joystick" : "Fight");
      LeaveByMenu();
    }
    ExpectMenu();
  }
  Reach(Fighting);
}

}  // namespace
