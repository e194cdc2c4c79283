/*
 * Provokes errors of the game-logic and battle servers, and of the links to them, and checks which
 * message the player reads and whether the game carries on, returns to the menu, restarts or
 * quits. Tests send an error through a server link, break an operation or drop a link, then call
 * Read for the message and Expect for what follows. A scene-change handler records the sequel in a
 * shared field, which Expect compares and clears, so each provoked error needs its own Expect
 * before the next. Cases that quit the game stand last in their test.
 */
#include "boot/CustomSceneManager.h"
#include "engine/core/App.h"
#include "engine/localisation/Localisation.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/connectors/BaseRoomConnector.h"
#include "matchmaking/rooms/RoomListManager.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMCodes.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "network/realtime/battle/Keys.h"
#include "network/web/Ajax.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Companion.h"

namespace {

namespace GM = Vexil::Network::Nexar::GM;
using namespace Vexil::Network::Nexar::Battle;
using RoomConnectionTactics::Connection;

// What each error of a realtime server shows, and what follows it.
class ServerErrorsTest : public test::BattleGameTest, public engine::EventTarget {
 protected:
  // Read treats the two differently: a ByItself message has to vanish untouched, a ByPlayer one
  // has to stay until its Ok is tapped.
  enum Closes { ByItself, ByPlayer };
  // The order is by severity and must stay so, since the scene handler keeps the greatest value it
  // has met.
  NAMED_ENUM_IN_CLASS(Sequel, Nothing, Menu, Restart)

  ServerErrorsTest() : BattleGameTest({.Changes = {"achievements/*/goal=9999"}, .Newcomer = {.Level = 12}}) {
    Launch();
    for (const char* part : {"[SEH.", "SEH.Battle", "statusCode=", "[BattleServerConnectionController.", "Helper.",
                             "[RoomCreator.", "NetworkManager.", "[BattleListener."}) {
      Allow(part);
    }
    // A restart passes through several scenes. With max, "FirstLoading" sets Restart, and a later
    // "Menu", which counts as Nothing, cannot lower it again.
    CustomSceneManager::Instance().OnSceneChange.Add(this, "", [this](const std::string& scene) {
      _sequel = std::max(_sequel, scene.starts_with("FirstLoading") ? Sequel::Restart
                                  : scene == "UnloadBattleScene"    ? Sequel::Menu
                                                                    : Sequel::Nothing);
    });
  }

  // ---- what the servers say
  void TellGameLogicError(GM::GameLogicErrorType type) {
    using Key = GM::GameLogicClientParameterCode;
    // The hold lasts until the method returns, so it covers both finding the link and writing to
    // it.
    const auto held = Server.Hold();
    server::Link& link = *Server.Links("gm").at(0);
    const engine::Table error{{Key::ErrorType, static_cast<std::uint8_t>(type)}};
    link.Tell(GM::EventCode::Error, {{Key::AuthID, link.PlayerId()}, {Key::Data, error}});
  }
  void Notify(NotificationType type) {
    const auto held = Server.Hold();
    const engine::Table notification{{TarskParameterKeys::NotificationType, static_cast<std::uint8_t>(type)}};
    // Every battle link gets the notice, puppets' links included, whereas PassOn picks the newest
    // link alone.
    for (const auto& link : Server.Links("battle")) {
      link->Tell(EventCode::NotificationEvent, {{TarskEventKey::Data, notification}});
    }
  }
  void RefuseRoom(ReturnCode code) {
    // The refusal has to be in place before the room is asked for.
    Server.Break("battle/228", {.Code = static_cast<int>(code)});
    RoomConnectorsFactory::CreateRoom({});
  }
  // The battle server passes on what the game-logic server has told it.
  void PassOn(GM::ReturnCode code) {
    const auto held = Server.Hold();
    Server.Links("battle").back()->Answer(OperationCode::RefreshUserKits,
                                          {{GameLogicServerParameterCode::ErrorCode, static_cast<std::int16_t>(code)}},
                                          static_cast<int>(ReturnCode::GameLogicError));
  }

  // ---- what the player sees
  void Read(const std::string& term, Closes closes) {
    // The message must still be there 4 seconds after it was found, with no sequel begun. One that
    // closes by itself then has 1.5 seconds to go, so it is gone by about 5.5. One that the player
    // closes must still offer its Ok after 4 + 2 = 6 seconds, which tells the two kinds apart.
    SCOPED_TRACE(term);
    const std::string message = engine::Localisation::Translate("Errors/" + term);
    Player.WaitFor(message, 60);
    RunSeconds(4);
    Screenshot(term);
    EXPECT_TRUE(Player.Sees(message));
    EXPECT_EQ(_sequel, Sequel::Nothing) << "before he has read it";
    if (closes == ByPlayer) {
      RunSeconds(2);
      Player.Tap("GameErrorPopup/Ok");
    }
    Player.WaitUntilGone(message, 1.5f);
  }
  // Waiting for the menu comes before the comparison, so that scenes loaded on the way still count
  // towards this sequel. The exchange then resets the field for the next error. Puppets are
  // dropped because their battle is over.
  void Expect(Sequel sequel) {
    RunSeconds(2);
    EXPECT_FALSE(Player.Sees("GameErrorPopup/Ok"));
    if (sequel != Sequel::Nothing) {
      WaitForMenu();
      Puppets.clear();
      EXPECT_FALSE(Connection().IsUserNowInBattle());
    }
    EXPECT_EQ(std::exchange(_sequel, Sequel::Nothing), sequel);
  }
  // The game has to survive the first 4 seconds, in which the message can be read, and quit within
  // the following 2. Running a game that has quit throws StepFailed, hence the expected exception.
  void ExpectTheGameToEndAfter(const std::string& term) {
    Allow("The device can't close the game");
    Player.WaitFor(engine::Localisation::Translate("Errors/" + term));
    RunSeconds(4);
    EXPECT_THROW(RunSeconds(2), client::StepFailed);
    EXPECT_TRUE(engine::App::HasQuit());
  }

 private:
  Sequel _sequel = Sequel::Nothing;
};

TEST_F(ServerErrorsTest, OfTheGameLogicServer) {
  using enum GM::GameLogicErrorType;
  // A save error is passed over in silence: no popup and no change of scene.
  TellGameLogicError(SaveError);
  Expect(Sequel::Nothing);
  TellGameLogicError(DataReadError);
  Read("GameLogicErrorType_DataReadError", ByItself);
  Expect(Sequel::Menu);

  CreateBattle(GameModeType::DEATHMATCH);
  TellGameLogicError(DataBrokenError);
  Read("GameLogicErrorType_DataBrokenError", ByItself);
  Expect(Sequel::Menu);
  // The first AuthError restarts the game without a word. Only when the new session meets the same
  // error is the message shown, and the restart then waits for the player's Ok.
  TellGameLogicError(AuthError);
  Expect(Sequel::Restart);
  TellGameLogicError(AuthError);  // the new session too
  Read("GameLogicErrorType_AuthError", ByPlayer);
  Expect(Sequel::Restart);

  // The companion has a name so that it lives to the end of the test, while the game is still
  // reacting to it.
  const test::Companion onAnotherDevice(Server, Saved("device"));
  ExpectTheGameToEndAfter("GameLogicErrorType_MultijoinError");
}

TEST_F(ServerErrorsTest, WhoseSessionEndsWhileHeSearchesLogsInAnewHoweverSoon) {
  Allow("");
  for (const bool searches : {false, true}) {
    if (searches) {
      RoomConnectorsFactory::FastJoinRoom(GameModeType::DEATHMATCH);
      Player.WaitForScene("LoadingBattle");
    }
    {
      // The inner braces release the hold before the link is dropped. By the time the client
      // reconnects, its stored session no longer matches.
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(LocalUser::UserID()))["session"] = "over";
    }
    Server.Drop("gm");
    RunSeconds(10);
    Expect(Sequel::Restart);
  }
}

TEST_F(ServerErrorsTest, AMissingGameLogicServerIsToldOnceAndInTheMenu) {
  const std::string message = engine::Localisation::Translate("Errors/CantConnectToGMServer");
  using namespace Vexil::Network::Config;
  auto& lists = ServerConfigManager::Instance();
  // While this entry is set as the game-logic server, a dropped link cannot be restored. Setting
  // nullptr lifts the override.
  const auto nobody = std::make_shared<ServerConfig>(9, "127.0.0.1", "", 1, 0, ServerNetworkType::GameLogic, "EU");
  CreateBattle(GameModeType::DEATHMATCH);
  lists.SetGameLogicServerForTest(nobody);
  Server.Drop("gm");
  // The failure happens during the fight, but its message is held back until the player has left
  // the room.
  RunSeconds(30);
  EXPECT_FALSE(Player.Sees(message)) << "over the fight";
  Connection().LeaveRoomByUser();
  Player.WaitFor(message, 20);
  Player.Tap("GameErrorPopup/Ok");
  // The server is still missing here, yet one Ok is enough: a whole minute passes without a second
  // message.
  RunSeconds(60);
  EXPECT_FALSE(Player.Sees(message)) << "again";

  lists.SetGameLogicServerForTest(nullptr);
  const auto isConnected = [] { return ConnectionManager::GMNetworkManager().Connected(); };
  // A restored link makes the next loss news again, so the same message is expected once more
  // below.
  Player.WaitUntil(isConnected, "the link is there again", 20);
  lists.SetGameLogicServerForTest(nobody);
  Server.Drop("gm");
  Player.WaitFor(message, 30);
}

TEST_F(ServerErrorsTest, AMaintenanceWaitsForTheEndOfTheBattle) {
  const std::string message = engine::Localisation::Translate("ErrorsInfoDescr/SERVER_MAINTENANCE");
  ExpectComplaint("The server is closed for maintenance");
  const server::Fault maintenance{
      .What = server::Fault::Kind::Answer, .Text = R"({"result":false,"error":50})", .Times = -1};
  // The round that mends the server has to come first, since the other one ends with the game
  // quitting.
  for (const bool isOverByThen : {true, false}) {
    CreateBattle(GameModeType::DEATHMATCH);
    Server.Break("pl/i/", maintenance);
    std::string answer;
    // The request meets the maintenance answer during the battle. Its callback stays pending, and
    // in the first round it is answered after the server has been mended and the room left.
    Ajax::RequestAlone(WebUrls::USER_INFO_URL(), [&answer](const std::string& text) { answer = text; });
    RunSeconds(10);
    EXPECT_FALSE(Player.Sees(message)) << "over the fight";
    if (isOverByThen) {
      MendServer();
    }
    Connection().LeaveRoomByUser();
    if (isOverByThen) {
      Player.WaitUntil([&answer] { return !answer.empty(); }, "what was asked is answered", 20);
      WaitForMenu();
      Puppets.clear();
    } else {
      Player.WaitFor(message, 20);
      Player.Tap("GameErrorPopup/Ok");
      EXPECT_THROW(RunSeconds(2), client::StepFailed);
      EXPECT_TRUE(engine::App::HasQuit());
    }
  }
}

TEST_F(ServerErrorsTest, WhoseLinkWasDownHearsThatHisAccountPlaysElsewhere) {
  Server.Drop("gm");
  // The pause is short so that the companion arrives while the link is still down. The client then
  // learns of it on coming back.
  RunSeconds(0.5f);
  const test::Companion onAnotherDevice(Server, Saved("device"));
  ExpectTheGameToEndAfter("GameLogicErrorType_MultijoinError");
}

TEST_F(ServerErrorsTest, NoticesOfTheBattleServerEndTheBattleOrNothing) {
  using enum NotificationType;
  for (const NotificationType type : {MoveCheating, TimeCheating, PingOverhead, ActivityIdle}) {
    CreateBattle(GameModeType::DEATHMATCH);
    Spawn();
    // Each battle first gets a notice that must change nothing, which shows that it is the second
    // one that ends it.
    Notify(WallCheating);
    Expect(Sequel::Nothing);
    Notify(type);
    Read("BattleNotificationType_" + NameOf(type), ByItself);
    Expect(Sequel::Menu);
  }
}

TEST_F(ServerErrorsTest, RefusalsOfTheBattleServer) {
  using enum ReturnCode;
  // These codes show a message and lead back to the menu. MaxPlayers and MapNotAllowed below just
  // log a complaint and leave the player on a screen that he cancels himself.
  for (const ReturnCode code : {UnkownError, SystemError, PlayerIsKicked, ServerActorCount}) {
    RefuseRoom(code);
    Read("BattleReturnCode__" + NameOf(code), ByItself);
    Expect(Sequel::Menu);
  }
  ExpectComplaint("Unknown return code!");
  for (const ReturnCode code : {MaxPlayers, MapNotAllowed}) {
    RefuseRoom(code);
    Expect(Sequel::Nothing);
    Player.Tap("Cancel");
    WaitForMenu();
  }
  // Comes last because it quits the game.
  RefuseRoom(AuthInvalid);
  ExpectTheGameToEndAfter("BattleReturnCode__AuthInvalid");
}

TEST_F(ServerErrorsTest, WhatTheBattleServerPassesOnRestartsOrEndsTheGame) {
  CreateRoom(GameModeType::DEATHMATCH);
  PassOn(GM::ReturnCode::GLPlayerSaveError);
  Read("GameLogicServerErrorFromBattleServer", ByItself);
  Expect(Sequel::Restart);
  RoomConnectorsFactory::FastJoinRoom(GameModeType::DEATHMATCH);
  // PassOn needs a battle link to answer on, so the player must be in a room again after the
  // restart.
  Player.WaitUntil([] { return Connection().IsUserNowInBattle(); }, "he waits in a room", 60);
  PassOn(GM::ReturnCode::GLPlayerMultijoinError);
  ExpectTheGameToEndAfter("GameLogicServerErrorFromBattleServer");
}

TEST_F(ServerErrorsTest, RoomsThatHeMayNotJoin) {
  CreateRoom(GameModeType::DEATHMATCH);
  // Values 1 to 8 have a message that the player closes; 0 and 9 to 11 show none. No value may
  // move him out of the room.
  for (int value = 0; value <= 11; ++value) {
    const auto error = static_cast<ClientJoiningErrorType>(value);
    Connection().OnJoiningClientErrorEvent(error);
    if (value >= 1 && value <= 8) {
      Read("ClientJoiningErrorType_" + NameOf(error), ByPlayer);
    }
    Expect(Sequel::Nothing);
  }
}

TEST_F(ServerErrorsTest, LinksThatFail) {
  CreateBattle(GameModeType::DEATHMATCH);
  Server.Drop("battle", engine::StatusCode::Exception);
  Read("BattleServerConnectionError", ByItself);
  Expect(Sequel::Menu);

  Allow("Listener.OnJoinedToLobby]");
  Allow("[BaseBattleServersUpdater.");
  Allow("[RoomConnector.");
  // Broken before the join, so that the attempt to enter the room below runs into the error.
  Server.Break("battle/230", {.Code = static_cast<int>(ReturnCode::SystemError), .Times = -1});
  const auto server = Vexil::Network::Config::ServerConfigManager::Instance().GetAllBattleServers().front();
  RoomConnectorsFactory::JoinRoom(
      RoomListManager::CreateRoom(server, 77, {"Port", 1, 99, 2, 5, 30, 1, 16, false, false, 0, 1}, 0));
  Read("CantRefreshAnyBattleServer", ByPlayer);
  Expect(Sequel::Restart);

  // The failures are reported to the manager by hand and the link itself is left alone, which is
  // why no sequel is expected after the Ok.
  for (int attempt = 0; attempt < 3; ++attempt) {
    ConnectionManager::GMNetworkManager().OnConnectionFailed();
  }
  Read("CantConnectToGMServer", ByPlayer);
  Expect(Sequel::Nothing);
}

}  // namespace
