/*
 * Drives the menu client against a test server through the search for a battle, up to the moment
 * at which the map would load. Typically a test shapes or breaks what the server answers, starts a
 * join or a creation, and watches the window, the messages and the list of visited scenes. It then
 * checks that the player is back in the menu with no handler or connector left, because a leftover
 * would disturb the next search. Some tests leave the window out and look just at the pings to the
 * servers.
 */
#include "boot/Auth.h"
#include "boot/CustomSceneManager.h"
#include "data/json/Auth.h"
#include "data/json/BaseLists.h"
#include "engine/localisation/Localisation.h"
#include "engine/services/Analytics.h"
#include "engine/text/Format.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "matchmaking/connectors/RoomCreator.h"
#include "matchmaking/connectors/RoomFastConnector.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "matchmaking/servers/BattleServersManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "profile/UserKitsController.h"
#include "server/battle/RoomSettings.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/support/GameTest.h"
#include "ui/menu/LoadingBattleWindow.h"

namespace {

using namespace RoomConnectionTactics;
using View = GameUI::LoadingBattleWindow::ViewState;
using Fault = server::Fault;
using Vexil::Network::Nexar::Battle::OperationCode;
using Vexil::Network::Nexar::Battle::ParameterKey;

// The way from the menu up to the moment at which the map would load.
class MatchmakingTest : public test::GameTest, public engine::EventTarget {
 protected:
  // The wait in an empty room is long enough to be met. All maps but Port are only in newer clients.
  MatchmakingTest()
      : GameTest({.Changes = {"settings/seconds a fast join waits alone in a room=6", "maps/*/open=yes"},
                  .Newcomer = {.Level = 10}}) {}

  void SetUp() override {
    Launch();
    // At 0 the player of level 10 is no beginner, so a search first looks for people; a test that
    // wants bots at once raises it to his level.
    Configuration::SetAIEnableUserLevel(0);
    CustomSceneManager::Instance().OnSceneChange.Add(this, &MatchmakingTest::NoteScene);
  }

  static View Shown() {
    const auto window = engine::Object::FindFirst<GameUI::LoadingBattleWindow>();
    return window ? window->CurrentViewState() : View::None;
  }
  void WaitFor(View view) {
    Player.WaitUntil([&] { return Shown() == view; }, Format("the screen shows {0}", view), 90);
  }
  void WaitForMessage(const std::string& term) { Player.WaitFor(engine::Localisation::Translate(term), 30); }
  // Gives the room, and turns back before the map is there.
  std::shared_ptr<RoomSettingsResponse> WaitForMap() {
    Player.WaitUntil([this] { return Scenes.back() == "Port"; }, "the map loads", 150);
    // Held before he leaves, so that the caller can still examine the room whatever the connection
    // does with its own reference.
    const std::shared_ptr<RoomSettingsResponse> room = Connection().CurrentResponsedRoom();
    Connection().LeaveRoomBySearchingOrCreatingTimeout();
    ExpectMenu();
    return room;
  }
  // With nothing left behind, so that the next battle can start.
  void ExpectMenu() {
    Player.WaitForScene("Menu");
    Player.WaitUntil([this] { return Server.Links("battle").empty(); }, "the battle server is left");
    // Time for a forgotten timer or a late answer to show itself: it would change the scene or put
    // him into a battle, and the checks below would notice.
    Player.Wait(5);
    EXPECT_EQ(engine::Scenes::Active().Name(), "Menu");
    EXPECT_FALSE(Connection().IsUserNowInBattle());
    EXPECT_FALSE(Connection().OnDisconnectedFromServerEvent.HasHandlers());
    EXPECT_FALSE(Connection().OnJoinedToRoomEvent.HasHandlers());
    EXPECT_FALSE(RoomFastConnector::IsRoomFastConnectorActiveNow() ||
                 RoomCreator::IsRoomCreatorActiveNowInInfiniteMode());
  }
  void ExpectThatABeginnerGetsIntoABattle() {
    Configuration::SetAIEnableUserLevel(LocalUser::Level());
    ASSERT_TRUE(RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE));
    EXPECT_EQ(WaitForMap()->AIMode(), BattleAIMode::SinglePlayerAI);
    Configuration::SetAIEnableUserLevel(0);
  }
  int Visits(const std::string& scene) const { return static_cast<int>(std::ranges::count(Scenes, scene)); }

  // Holds the scenes in the order of their visits. It starts with the menu, so back() is valid
  // before the first change.
  std::vector<std::string> Scenes{"Menu"};

 private:
  void NoteScene(const std::string& name) { Scenes.push_back(name); }
};

TEST_F(MatchmakingTest, WhoFindsNobodyMakesARoomAndThenPlaysAgainstBots) {
  const auto analytics = engine::Analytics::Use<engine::AnalyticsRecorder>();
  ASSERT_TRUE(RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE));
  WaitFor(View::Searching);
  Player.Wait(2);
  Screenshots("Searching");
  WaitFor(View::WaitingPlayers);
  Screenshots("WaitingPlayers");
  // Noted while he waits, because the room with bots takes its place as the current one.
  const int waitingRoom = Connection().CurrentResponsedRoom()->RoomID();
  const std::shared_ptr<RoomSettingsResponse> room = WaitForMap();
  EXPECT_NE(room->RoomID(), waitingRoom);
  EXPECT_EQ(room->GameMode(), GameModeType::TEAM_DEATHMATCH);
  EXPECT_EQ(room->AIMode(), BattleAIMode::SinglePlayerAI);
  // Both rooms belong to one visit of the loading screen; a second visit would mean that the
  // screen was loaded anew between them.
  EXPECT_EQ(Visits("LoadingBattle"), 1);
  EXPECT_EQ(std::ranges::count(analytics->Events, "MatchMakingWorkingTime", &engine::AnalyticsRecorder::Entry::Name), 0)
      << "as if it had found players";
}

TEST_F(MatchmakingTest, ThePlayerCanCancelAtEveryMoment) {
  // With a slow server each step lasts long enough to be met: the pings, the lobby, the creation, and the room.
  for (const char* slow : {"", "battle/230", "battle/228"}) {
    // Together with the outer loop this makes 15 cancellations, which share one running game, so
    // whatever one leaves behind can spoil the next.
    for (const float seconds : {0.1f, 1.2f, 1.7f, 2.4f, 6.0f}) {
      SCOPED_TRACE(Format("{0} after {1} s", slow, seconds));
      Server.Break(slow, {.What = Fault::Kind::Delay, .Milliseconds = 600, .Times = 2});
      ASSERT_TRUE(RoomConnectorsFactory::CreateRoom({}));
      Player.WaitForScene("LoadingBattle");
      Player.Wait(seconds);
      // The view may change between this look and the tap, so it is read first; only Searching
      // that turned into BattleFound earns a second tap.
      const View before = Shown();
      Player.Tap("Cancel");
      // The news of a room that was found has no button, and may have come under his finger.
      if (before == View::Searching && Shown() == View::BattleFound) {
        Player.Tap("Cancel");
      }
      ExpectMenu();
    }
  }
  ExpectThatABeginnerGetsIntoABattle();
}

TEST_F(MatchmakingTest, ALinkThatIsLostInTheRoomIsToldAlsoDuringAFastJoin) {
  Allow("");
  using enum engine::StatusCode;
  for (const auto& [reason, message] :
       {std::pair(DisconnectByServer, "Errors/HaveBeenDisconnectedFromBattleServer_Unmanaged"),
        {Exception, "Errors/BattleServerConnectionError"}}) {
    RoomConnectorsFactory::FastJoinRoom(GameModeType::DEATHMATCH);
    WaitFor(View::WaitingPlayers);
    Server.Drop("battle", reason);
    WaitForMessage(message);
    if (reason == DisconnectByServer) {
      Player.Wait(40);  // no timer of the connector is left
      Player.Tap("OK");
    }
    ExpectMenu();
  }
  ExpectThatABeginnerGetsIntoABattle();
}

TEST_F(MatchmakingTest, ALinkThatIsLostInTheRoomWithBotsBeginsTheSearchAnew) {
  Allow("");
  RoomConnectorsFactory::FastJoinRoom(GameModeType::DEATHMATCH);
  WaitFor(View::WaitingPlayers);
  // The server that makes this room doesn't open it at once.
  Server.Break("battle/228", {.What = Fault::Kind::Ignore});
  // The first request was for the waiting room; the bots' mode marks the second one, which is to
  // be answered by hand.
  const auto asksForBots = [] {
    const auto& asked = Connection().CurrentRequestedRoom();
    return asked != nullptr && asked->AIMode != BattleAIMode::None;
  };
  Player.WaitUntil(asksForBots, "he asks for a room with bots", 60);
  {
    const auto held = Server.Hold();
    const engine::Table properties = PropertiesOf(Server.TheWorld().Goods, 9, server::Room{.Map = "Port", .AiMode = 1});
    Server.Links("battle").back()->Answer(
        OperationCode::CreateRoom,
        {{ParameterKey::RoomState, std::uint8_t{server::Room::WAITING}}, {ParameterKey::GameProperties, properties}},
        0);
  }
  Player.WaitUntil([] { return Connection().IsUserNowInBattle(); }, "he is in that room");
  Server.Drop("battle");
  WaitFor(View::Searching);
  Player.Tap("Cancel");
  ExpectMenu();
}

TEST_F(MatchmakingTest, ARoomWithWhatOnlyNewerClientsKnowCostsNobodyHisBattle) {
  Allow("");
  constexpr int SOON_OVER = 3;
  // Two reasons to turn a room down, a map for newer clients and a state that is soon over, each
  // with bots and without.
  for (const server::Room& room :
       {server::Room{.Map = "Canyon", .State = server::Room::PLAYING, .AiMode = 1}, server::Room{.Map = "Canyon"},
        server::Room{.Map = "Port", .State = SOON_OVER, .AiMode = 1},
        server::Room{.Map = "Port", .State = SOON_OVER}}) {
    SCOPED_TRACE(Format("{0}, state {1}, {2} bots", room.Map, room.State, room.AiMode == 0 ? "no" : "with"));
    Configuration::SetAIEnableUserLevel(room.HasBots() ? LocalUser::Level() : 0);
    Server.Break("battle/228", {.What = Fault::Kind::Ignore});
    ASSERT_TRUE(RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE));
    Player.WaitUntil([] { return Connection().CurrentRequestedRoom() != nullptr; }, "he asks for a room", 60);
    Player.Wait(0.2f);
    {
      const auto held = Server.Hold();
      Server.Links("battle").back()->Answer(
          OperationCode::CreateRoom,
          {{ParameterKey::RoomState, static_cast<std::uint8_t>(room.State)},
           {ParameterKey::GameProperties, PropertiesOf(Server.TheWorld().Goods, 9, room)}},
          0);
    }
    // For the Canyon rooms WaitForMap already fails if he stays, as it insists on Port; for those
    // on Port the state shows whether he got another room.
    EXPECT_EQ(WaitForMap()->RoomState(), Vexil::Network::Nexar::Battle::RoomState::Play);
  }
}

TEST_F(MatchmakingTest, ABeginnersRoomIsTriedAgainInSilenceUntilItStands) {
  Allow("");
  Server.Break("battle/228", {.Code = -20, .Times = 2});
  ExpectThatABeginnerGetsIntoABattle();
  // Two refused creations and the third that succeeds: 2 + 1 visits.
  EXPECT_EQ(Visits("LoadingBattle"), 3);
}

TEST_F(MatchmakingTest, ARefusedCreationLeavesAWayOut) {
  Allow("");
  Server.Break("battle/228", {.Code = -3});
  RoomConnectorsFactory::CreateRoom({});
  WaitForMessage("Errors/BattleReturnCode__ServerActorCount");
  ExpectMenu();  // the message closes by itself

  Server.Break("battle/228", {.Code = -11});  // which has no message
  RoomConnectorsFactory::CreateRoom({});
  Player.Wait(5);
  Player.Tap("Cancel");
  ExpectMenu();
}

TEST_F(MatchmakingTest, ARefusedRoomWithBotsLeadsToTheMenu) {
  Allow("");
  RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE);
  WaitFor(View::WaitingPlayers);
  // Set only now, so that the waiting room is made normally and the refusal meets the room with
  // bots.
  Server.Break("battle/228", {.Code = -19});
  ExpectMenu();
}

TEST_F(MatchmakingTest, AMapThatCanNotBeReadLeadsBackToTheMenu) {
  Allow("");
  // Unfinished text, written before the search so that the map is broken by the time it is read.
  WriteAsset("Scenes/Port.scene", "{");
  RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE);
  WaitFor(View::MapLoading);
  ExpectMenu();
}

TEST_F(MatchmakingTest, ARoomThatIsGoneSinceItWasListedIsTold) {
  Allow("");
  const auto server = Vexil::Network::Config::ServerConfigManager::Instance().GetAllBattleServers().front();
  // Describes room 77 by hand on a server that does exist, so the link can be made and only the
  // room is missing.
  RoomConnectorsFactory::JoinRoom(
      RoomListManager::CreateRoom(server, 77, {"Port", 1, 99, 2, 5, 30, 1, 16, false, false, 0, 1}, 0));
  Player.WaitFor("Can`t connect to room!*");
  ExpectMenu();
}

TEST_F(MatchmakingTest, ARefreshWithoutAnAvailableServerFailsOnceAfterThreeAttempts) {
  Allow("");
  auto& servers = Vexil::Network::Config::ServerConfigManager::Instance();
  // First the server is listed but refuses the lobby, then the list is empty; both have to end
  // alike.
  for (const bool anyListed : {true, false}) {
    Server.Break("battle/230", {.Code = -20, .Times = -1});
    if (!anyListed) {
      servers.Update({}, "EU");
    }
    // Empties the log, so that the three attempts counted below are those of this refresh alone.
    TakeLog();
    std::vector<std::string> heard;
    ConnectionManager::BattleServersManager().UpdateServersPing(
        [&](auto&, bool success) { heard.push_back(success ? "done" : "failed"); },
        [&](auto&) { heard.push_back("all"); });
    // A fixed wait instead of one for the first call, so that a callback that came twice would
    // also be in the list.
    Player.Wait(20);
    EXPECT_THAT(heard, testing::ElementsAre("failed", "all"));
    EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("ATTEMPT #")).Times(3));
  }
}

TEST_F(MatchmakingTest, ASlowBattleServerIsGivenMoreTimeWhenNoneHasAnswered) {
  Allow("");
  Server.Break("battle/230", {.What = Fault::Kind::Delay, .Milliseconds = 8000, .Times = -1});
  std::optional<bool> isFound;
  ConnectionManager::BattleServersManager().UpdateServersPing([&](auto&, bool success) { isFound = success; });
  Player.WaitUntil([&] { return isFound.has_value(); }, "the visits are over", 60);
  EXPECT_EQ(isFound, true);
}

TEST_F(MatchmakingTest, WithoutAServerOfAKindANewLogInIsOffered) {
  Allow("");
  using namespace Vexil::Network::Config;
  for (const auto missing : {ServerNetworkType::GameLogic, ServerNetworkType::Battle}) {
    SCOPED_TRACE(NameOf(missing));
    // Runs at each valid log in and replaces the list of servers by one without the missing kind.
    // It must be in place before RestartGame, which brings about that log in.
    Auth::OnValid.Add(this, "list", [missing] {
      std::vector<GameLogic::JSON::JSON_SrvItem> others;
      for (const auto type : {ServerNetworkType::GameLogic, ServerNetworkType::Battle}) {
        const ServerConfigPtr server = ServerConfigManager::Instance().GetServer(type);
        if (type != missing) {
          others.push_back(
              {server->ID(), static_cast<int>(type), "127.0.0.1", "", server->TcpPort(), server->UdpPort()});
        }
      }
      ServerConfigManager::Instance().Update(others, "EU");
    });
    CustomSceneManager::Instance().RestartGame(false, "test");
    Player.GoToLobby();
    // Left in place, it would cut the list again at the next log in, and the closing battle would
    // have no server.
    Auth::OnValid.Remove(this, "list");
    RoomConnectorsFactory::FastJoinRoom(GameModeType::DEATHMATCH);
    WaitForMessage("Errors/CantRefreshAnyBattleServer");
    Player.Tap("GameErrorPopup/Ok");
    Player.WaitUntilGone("GameErrorPopup/Ok");
    Player.GoToLobby();
  }
  ExpectThatABeginnerGetsIntoABattle();
}

// It takes the link, but doesn't answer the lobby, the creation of a room, or who leaves one.
TEST_F(MatchmakingTest, ABattleServerThatIsWellAgainIsFoundByWhoStillSearches) {
  Allow("");
  for (const char* unanswered : {"battle/230", "battle/228", "battle/254"}) {
    SCOPED_TRACE(unanswered);
    Server.Break(unanswered, {.What = Fault::Kind::Ignore, .Times = -1});
    ASSERT_TRUE(RoomConnectorsFactory::FastJoinRoom(GameModeType::DEATHMATCH));
    Player.Wait(60);
    // Only after a minute of vain searching does the server answer again. Mending must come before
    // the wait for the map, and also clears the way for the next case.
    MendServer();
    EXPECT_EQ(WaitForMap()->AIMode(), BattleAIMode::SinglePlayerAI);
  }
}

// It lists a room, and then answers nobody who comes into the lobby, or into that room.
TEST_F(MatchmakingTest, WhoIsNotLetIntoTheBattleThatWasFoundCanTurnBack) {
  Allow("");
  {
    const auto held = Server.Hold();
    Server.TheRooms().Add({.Map = "Port"});
  }
  for (const char* unanswered : {"battle/230", "battle/229"}) {
    SCOPED_TRACE(unanswered);
    RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE);
    Player.WaitForScene("LoadingBattle");
    const auto isFound = [] {
      return !RoomListManager::Instance().GetAvailToJoinRooms(GameModeType::NONE, "").empty();
    };
    // The lobby has to answer until the room is listed; broken earlier, battle/230 would keep it
    // from being found at all.
    Player.WaitUntil(isFound, "a room is found", 30);
    Server.Break(unanswered, {.What = Fault::Kind::Ignore, .Times = -1});
    Player.Wait(1);
    Player.Tap("Cancel");
    ExpectMenu();
    MendServer();
  }
}

// Here 50 physics steps and 30 frames make a second.
TEST_F(MatchmakingTest, AFarServerIsFoundHoweverFewFramesAreDrawn) {
  using Vexil::Network::Config::ServerNetworkType;
  auto& servers = Vexil::Network::Config::ServerConfigManager::Instance();
  // Stands between the client and the server's port. The list is replaced by this one entry, so no
  // ping can take a shorter way.
  engine::BadNetwork way(servers.GetAllBattleServers().front()->UdpPort(), 1);
  way.Delay = 1000;  // and back
  servers.Update({{1, static_cast<int>(ServerNetworkType::Battle), "127.0.0.1", "", 0, way.Port()}}, "EU");
  std::optional<bool> isFound;
  ConnectionManager::BattleServersManager().UpdateServersPing([&](auto&, bool success) { isFound = success; });
  for (int frame = 0; frame < 1500 && !isFound; ++frame) {
    // Frames take 1, 2 and 2 physics steps in turn, 5 in three frames, and 30 / 3 * 5 = 50 steps a
    // second.
    engine::Time::Test::RunFrame(1 / 30.0f, frame % 3 == 0 ? 1 : 2);
    // The loop itself must move the server and the packets on, since it doesn't go through Run or
    // Player.
    Server.ServeNow();
    way.Pump();
  }
  EXPECT_EQ(isFound, true);
}

TEST_F(MatchmakingTest, NewRoomsAreMadeOnTheNearestServer) {
  using Vexil::Network::Config::ServerNetworkType;
  auto& servers = Vexil::Network::Config::ServerConfigManager::Instance();
  const int port = servers.GetAllBattleServers().front()->UdpPort();
  engine::BadNetwork ways[] = {{port, 1}, {port, 2}, {port, 3}};
  std::vector<GameLogic::JSON::JSON_SrvItem> list;
  // The delay is also the server's ID, so the result tells directly which way won. The shortest
  // stands in the middle, so taking the first or the last entry would fail.
  for (const int delay : {100, 20, 400}) {  // the visit to the last outlasts the others
    engine::BadNetwork& way = ways[list.size()];
    way.Delay = delay;
    list.push_back({delay, static_cast<int>(ServerNetworkType::Battle), "127.0.0.1", "", 0, way.Port()});
  }
  servers.Update(list, "EU");
  // Declared ahead because the callback reads it through a reference; it is filled only when
  // UpdateServersPing returns, so the callback must come later than that.
  std::shared_ptr<BattleServersPingUpdater> pings;
  // 0 stands for no answer yet, which works as no ID in the list is 0.
  int nearest = 0;
  pings = ConnectionManager::BattleServersManager().UpdateServersPing(
      [&](auto&, bool) { nearest = pings->GetBestServer()->ID(); });
  for (int frame = 0; frame < 300 && nearest == 0; ++frame) {
    Run();
    for (engine::BadNetwork& way : ways) {
      way.Pump();
    }
  }
  EXPECT_EQ(nearest, 20);
}

TEST_F(MatchmakingTest, NobodyGoesIntoABattleWithoutHisWeapons) {
  const UserKitsController& kits = *LocalUser::KitsCtrl();
  kits[kits.KitsCount()]->Load({});  // the last one is his, and empty
  // Slots count from 1. In the second turn the last kit is still empty too, and the message has to
  // name kit 1.
  for (const int slot : {kits.KitsCount(), 1}) {
    kits[slot]->WeaponSlot().Clean();
    EXPECT_FALSE(RoomConnectorsFactory::FastJoinRoom(GameModeType::NONE));
    Player.WaitFor(Format("Kit {0} needs*", slot));
    Player.Tap("GameErrorPopup/Ok");
  }
  EXPECT_EQ(Visits("LoadingBattle"), 0);
}

TEST_F(MatchmakingTest, WhoHasNoOpenMapIsToldSoAndSearchesForNone) {
  constexpr int ONLY_DEATHMATCH = 1;
  // Port is closed to him in two ways: by asking for level 11 when he has 10, or by offering
  // deathmatch alone at level 1. Canyon isn't open at all.
  for (const auto& [modes, level] : {std::pair(255, 11), {ONLY_DEATHMATCH, 1}}) {
    MapList::Instance().InitBaseList({{1, "Port", modes, "8", 0, true, level}, {2, "Canyon", 255, "8", 0, false, 1}});
    // At 10 he counts as a beginner, at 0 he doesn't; neither way may start a search.
    for (const int lastBeginnerLevel : {0, 10}) {
      Configuration::SetAIEnableUserLevel(lastBeginnerLevel);
      Player.Tap("Lobby/Battle");
      WaitForMessage("Errors/NoOpenMap");
      Screenshots("NoOpenMap");
      Player.Tap("GameErrorPopup/Ok");
    }
  }
  EXPECT_EQ(Visits("LoadingBattle"), 0);
}

}  // namespace
