/*
 * Drives the menu's tools for an account with a special right and checks the outcome both on the
 * screen and in the controllers behind it. The right is written into the profile before the game
 * starts, and OpenTab then leads to the page under test. Puppets hold battle rooms and companions
 * send social operations, so the player has others to join, befriend, invite and chat with. Tests
 * that enter a room wait until the connection reports it before they read its settings.
 */
#include "engine/core/App.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/Push.h"
#include "engine/ui/TextInput.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsRequest.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/LocalUser.h"
#include "social/squads/SquadController.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Companion.h"
#include "ui/framework/widgets/UIToggle.h"
#include "ui/menu/tools/FPSDisplay.h"

namespace {

using testing::HasSubstr;
using enum GameModeType;

class AdminTest : public test::BattleGameTest {
 protected:
  AdminTest() : BattleGameTest({.Newcomer = {.Level = 12}}) {}
  void SetUp() override {
    KeepNewsAway();
    // Done before the launch, so that the first profile the client receives already carries the
    // right.
    ChangeNewcomer([](server::Player& player) { player["rights"]["a"] = 1; });
    LaunchWithNews();
  }

  // Works from the lobby as well as from another tab: the lobby's button is tapped only while the
  // tabs are out of sight.
  void OpenTab(const std::string& tab) {
    if (!Player.Sees("BattleModesDev/Tabs")) {
      Player.Tap("Lobby/Admin");
    }
    Player.Tap("BattleModesDev/Tabs/" + tab);
    Player.Wait(0.5f);
  }
  static BattleServerConnectionController& Connection() {
    return ConnectionManager::BattleServerConnectionController();
  }
  // Returns the room as it was answered. CurrentRequestedRoom, which some tests read instead,
  // holds what the client asked for.
  std::shared_ptr<RoomSettingsResponse> WaitForRoom() {
    Player.WaitUntil([] { return Connection().IsUserNowInBattle(); }, "he is in a room", 90);
    return Connection().CurrentResponsedRoom();
  }
  void LeaveRoom() {
    Connection().LeaveRoomBySearchingOrCreatingTimeout();
    // Each puppet keeps a battle link of its own, so the player's link is gone once links and
    // puppets are equal in number. Without puppets this waits for zero.
    Player.WaitUntil([this] { return Server.Links("battle").size() == Puppets.size(); }, "he has left");
    Player.WaitFor("Lobby/Admin");
  }
};

class AdminModesTest : public AdminTest, public testing::WithParamInterface<GameModeType> {};

TEST_P(AdminModesTest, HeCreatesARoomAndJoinsAnother) {
  OpenTab("Create");
  Player.ScrollTo("CreatePage/Modes/" + NameOf(GetParam()));
  Player.Tap("CreatePage/Modes/" + NameOf(GetParam()));
  Player.Tap("CreatePage/Go");
  EXPECT_EQ(WaitForRoom()->GameMode(), GetParam());
  LeaveRoom();

  // Added only now, so that LeaveRoom above waits for zero links and can't take the player's link
  // for the puppet's.
  test::Puppet& other = AddPuppet();
  other.CreateRoom(GetParam());
  OpenTab("Rooms");
  Player.Tap("Modes/title_" + NameOf(GetParam()));
  Player.Tap("RoomsPage/Join");
  EXPECT_EQ(WaitForRoom()->GameMode(), GetParam());
}
// Seven modes give seven runs, each with a game of its own.
INSTANTIATE_TEST_SUITE_P(Modes, AdminModesTest,
                         testing::Values(TEAM_DEATHMATCH, CONTROL_POINTS, DEATHMATCH, DEATHMATCH_KNIVES, GUN_GAME, BOMB,
                                         PICK_WEAPON));

TEST_F(AdminTest, TheRoomIsAsHeHasSetIt) {
  OpenTab("Create");
  Player.Tap("Maps/map_Port_name");
  Screenshots("AdminCreate");
  Player.Tap("CreatePage/RoomSettings");
  EXPECT_EQ(Player.Read("BattleSettingsDev/Players"), "Players 4 8 10 16");
  // The labels come back in the checks below: "8" as the players, "20" as the time limit, "NO" as
  // the hidden flag and "3 - BOT PVE" as MultiPlayerAI.
  for (const char* option : {"8", "20", "NO", "3 - BOT PVE"}) {
    Player.Tap(option);
  }
  Screenshots("AdminRoomSettings");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("CreatePage/Go");
  const auto room = WaitForRoom();
  // He has picked a map but no mode, so this is the one the page begins with.
  EXPECT_EQ(room->GameMode(), TEAM_DEATHMATCH);
  EXPECT_EQ(room->MaxPlayers(), 8);
  EXPECT_EQ(room->TimeLimit(), 20);
  EXPECT_EQ(room->AIMode(), BattleAIMode::MultiPlayerAI);
  EXPECT_EQ(Connection().CurrentRequestedRoom()->DBG_HiddenRoom, false);
}

TEST_F(AdminTest, RoomsAreSortedFilteredCountedAndFound) {
  // Three rooms with one puppet in each, which gives "Rooms: 3" and "Players: 3" below, and a
  // count of 2 for BOMB.
  for (const GameModeType mode : {BOMB, DEATHMATCH, BOMB}) {
    AddPuppet().CreateRoom(mode);
  }
  OpenTab("Rooms");
  Player.WaitFor("Rooms: 3");
  EXPECT_EQ(Player.Read("PlayersCount"), "Players: 3");
  Player.Tap("ByGameMode");
  const std::string list = Player.Read("RoomsPage/List");
  // Compares the first place of each name in the list. A bomb room was made first, so the order of
  // creation would fail here.
  EXPECT_LT(list.find("Deathmatch"), list.find("Bomb"));
  Player.Tap("Modes/title_DEATHMATCH");
  Screenshots("AdminRooms");
  Player.Tap("RoomsPage/Switch");
  EXPECT_THAT(Player.Read("RoomsPage/Counts"), HasSubstr("[BOMB] RoomsCount=2"));
  Player.Tap("RoomsPage/Filter");
  Player.Type("987654");
  Player.WaitFor("Rooms: 0");
  // With every room filtered out there is nothing to join, so the button must be gone too.
  EXPECT_FALSE(client::Sight::Locate("RoomsPage/Join"));

  OpenTab("Fast");
  Player.Tap("FastPage/Modes/DEATHMATCH");
  Player.Tap("FastPage/Go");
  EXPECT_EQ(WaitForRoom()->GameMode(), DEATHMATCH);
}

TEST_F(AdminTest, ARoomWithAPasswordStaysClosed) {
  {
    const auto held = Server.Hold();
    // Put straight into the server's list, so no puppet has to host it. No mode is given; the tap
    // on TEAM_DEATHMATCH relies on that being the default.
    Server.TheRooms().Add({.Map = "Port", .Password = "sesame"});
  }
  OpenTab("Rooms");
  Player.Tap("Modes/title_TEAM_DEATHMATCH");
  Player.Tap("RoomsPage/Join");
  Player.WaitFor("Errors/ClientJoiningErrorType_WrongPassword");
  Player.Wait(3);
  Screenshot("AdminPassword");
  Player.Tap("GameErrorPopup/Ok");
  Player.WaitFor("RoomsPage/Join");
}

TEST_F(AdminTest, HePinsServersAndSeesNoToken) {
  // A reference, so each check below sees what the last tap has changed.
  const auto& config = Vexil::Network::Config::ServerConfigManager::Instance();
  OpenTab("Servers");
  Player.Tap("ServersPage/Battle/Line");
  EXPECT_TRUE(config.BattleServerForTest());
  Screenshots("AdminServers");
  Player.Tap("ServersPage/Battle/Reset");
  EXPECT_FALSE(config.BattleServerForTest());

  Allow("[GMNetworkManager.OnDisconnect]");
  Player.Tap("ServersPage/Logic/Line");
  // Picking a logic server drops the link and makes a new one. The drop is awaited first, because
  // the old link would satisfy the second wait at once.
  Player.WaitUntil([] { return !ConnectionManager::GMNetworkManager().Connected(); }, "the link is down");
  Player.WaitUntil([] { return ConnectionManager::GMNetworkManager().Connected(); }, "it is back");
  EXPECT_EQ(ConnectionManager::GMNetworkManager().CurrentServerInfo(), config.GameLogicServerForTest());

  OpenTab("Ids");
  Screenshots("AdminIds");
  EXPECT_EQ(Player.Read("userID/Value"), std::to_string(LocalUser::UserID()));
  // The page tells only that there is a token, so neither it nor the screenshot gives the value
  // away.
  EXPECT_EQ(Player.Read("regtoken/Value"), "set");
}

TEST_F(AdminTest, HeMakesFriendsAndChatsByIds) {
  using Operation = test::Social::OperationCode;
  test::Companion bob(Server, "Bob");
  test::Companion ann(Server, "Ann");
  // The star stands for the name, so the id alone decides: an id of 12 gives "[12] *".
  const auto lineOf = [](const test::Companion& other) { return Format("[{0}] *", other.Id); };
  OpenTab("Friends");
  EXPECT_FALSE(client::Sight::Locate("FriendsPage/Remove") || client::Sight::Locate("FriendsPage/Accept"));

  bob.TryAbout(LocalUser::UserID(), Operation::AddFriendRequest);
  Player.WaitFor("FriendsPage/Inbox/Line");
  Player.Tap("FriendsPage/Accept");
  Player.WaitUntilGone("FriendsPage/Inbox/Line");
  Player.WaitFor(lineOf(bob));
  Player.Tap("FriendsPage/Chat/Input");
  // The brackets look like markup and must come out as typed. The line break sends the message.
  Player.Type("Hello [b]\n");
  EXPECT_EQ(Player.Read("FriendsPage/Chat/Line"), "Hello [b]");

  Player.Tap("Ask/Input");
  Player.Type(std::to_string(ann.Id) + "\n");
  Player.WaitFor(lineOf(ann));
  Screenshots("AdminFriends");
  // Ann hasn't answered, so her line is a request that can be withdrawn; Bob has become a friend
  // and is removed.
  Player.Tap("FriendsPage/Withdraw");
  Player.WaitUntilGone(lineOf(ann));
  Player.Tap("FriendsPage/Remove");
  Player.WaitUntilGone(lineOf(bob));
  EXPECT_FALSE(Player.Sees("FriendsPage/Chat/Line"));

  // Taken from his profile on the server, as the search has to match what is stored there.
  const std::string bobsName = bob.Get("pl/i/")["info"]["un"];
  Player.Tap("FriendsPage/Search");
  Player.Tap("FindUserPopup/Query");
  Player.Type(bobsName + "\n");
  EXPECT_EQ(Player.Read("FriendsPage/Found/Line"), Format("[{0}] {1}", bob.Id, bobsName));
}

TEST_F(AdminTest, HeLeadsASquadIntoABattleByIds) {
  test::Companion bob(Server, "Bob");
  test::Companion ann(Server, "Ann");
  // Held by reference because there is no squad yet; once one is made, the same name leads to it.
  const std::shared_ptr<Squad>& squad = SquadController::Instance().CurrentSquad();
  OpenTab("Squad");
  EXPECT_EQ(Player.Read("SquadPage/ID"), "SquadID=null");
  EXPECT_FALSE(client::Sight::Locate("SquadPage/Start"));
  // Chosen while there is no squad, so that the checks below can show that a new squad doesn't
  // take it over.
  Player.Tap("SquadPage/Modes/GUN_GAME");
  Player.Tap("SquadPage/New");
  Player.WaitFor(Format("UserID={0}, Team=*", LocalUser::UserID()));
  const auto isLit = [](const std::string& mode) {
    return client::Sight::Find("SquadPage/Modes/" + mode)->Get<GameUI::Additional::UIToggle>()->State();
  };
  EXPECT_TRUE(isLit("TEAM_DEATHMATCH")) << "each new squad begins with it";
  EXPECT_FALSE(isLit("GUN_GAME"));
  Player.Tap("Private/Toggle");
  Player.WaitUntil([&] { return squad->Type() == Squad::LobbyType::Private; }, "the squad has room for more");
  const auto command = [this](const std::string& name, const test::Companion& other) {
    Player.Tap(name + "/Input");
    // Sets the whole value instead of typing, so Ann's id replaces Bob's in the same field.
    engine::TextInput::Focused()->SetValue(std::to_string(other.Id));
    Player.Tap(name + "/Send");
    Player.Wait(0.5f);
  };
  for (test::Companion* guest : {&bob, &ann}) {
    command("Invite", *guest);
    // The guest joins by an operation of its own that names the squad, and the next invitation
    // waits until the guest is listed.
    guest->Try(test::Social::OperationCode::JoinSquad, {{test::Social::ParameterCode::SquadId, squad->ID()}});
    Player.WaitFor(Format("UserID={0}, Team=*", guest->Id));
  }

  Player.Tap("SquadPage/Write");
  Player.Type("Ready?\n");
  EXPECT_THAT(Player.Read("SquadPage/Chat/Line"), HasSubstr("Ready?"));
  Player.Tap("SquadPage/Modes/CONTROL_POINTS");
  Player.Tap("SquadPage/Maps/Line");
  Screenshots("AdminSquad");

  command("Kick", ann);
  EXPECT_FALSE(Player.Sees(Format("UserID={0}, Team=*", ann.Id)));
  Player.Tap("SquadPage/Start");
  // The test ends at the request and doesn't wait for a room. The mode must be the one picked
  // last, not the one the squad began with.
  Player.WaitUntil([] { return Connection().CurrentRequestedRoom() != nullptr; }, "a room is asked for", 30);
  EXPECT_EQ(Connection().CurrentRequestedRoom()->GameMode, CONTROL_POINTS);
}

TEST_F(AdminTest, HeIsInvitedJoinsAndLeavesByIds) {
  using Operation = test::Social::OperationCode;
  using Key = test::Social::ParameterCode;
  test::Companion bob(Server, "Bob");
  OpenTab("Squad");
  bob.Try(Operation::CreateSquad, {{Key::Name, "Bob"}, {Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
  // The id comes from the answer to CreateSquad, so it is read before Bob sends anything else.
  const int squad = bob.Answer().Get<int>(Key::SquadId);
  bob.TryAbout(LocalUser::UserID(), Operation::Invite2Squad, {{Key::Name, "Bob"}, {Key::Tag, ""}});
  EXPECT_EQ(Player.Read("SquadPage/Invites/Line"), Format("SquadID={0}, InviterID={1}", squad, bob.Id));

  Player.Tap("Invitation/Decline");  // it lies over the window until it is answered
  // He has declined, yet can still join by typing the id.
  Player.Tap("SquadPage/Join/Input");
  Player.Type(std::to_string(squad));
  Player.Tap("SquadPage/Join/Send");
  Player.WaitFor(Format("UserID={0}, Team=*", bob.Id));
  // Joining clears the invitation, and Start is missing because Bob leads this squad.
  EXPECT_FALSE(Player.Sees("SquadPage/Invites/Line") || client::Sight::Locate("SquadPage/Start"));
  Player.Tap("SquadPage/Leave");
  Player.WaitFor("SquadID=null");
  EXPECT_FALSE(Player.Sees("SquadPage/Members/Line"));
}

TEST_F(AdminTest, HeTriesThePhonesServices) {
  // Casts to references throw if another kind of service is in use. Both names refer to the
  // services' own lists and so follow each tap.
  const auto& topics = dynamic_cast<engine::DesktopPush&>(engine::Push::Instance()).Topics;
  const auto& notices = dynamic_cast<engine::DesktopDevice&>(engine::NativeBridge::Instance()).Notifications;
  OpenTab("Other");
  // The number is both the choice and the expected result: 1 subscribes and finds the topic once,
  // 0 unsubscribes and finds none.
  for (const int count : {1, 0}) {
    Player.Tap(count == 1 ? "OtherPage/Subscribe" : "OtherPage/Unsubscribe");
    EXPECT_EQ(std::ranges::count(topics, "TestTopicForTesters"), count);
  }
  Player.Tap("OtherPage/LowRates");
  EXPECT_TRUE(FPSDisplay::Instance().NeedToCalculateAdditionalFPSData());

  Allow("ScheduleTextNotification");
  Player.Tap("OtherPage/Notification");
  // The game quits during this wait, so the failed step is the expected result. It has to come
  // last, as nothing can be played afterwards.
  EXPECT_THROW(Player.Wait(3), client::StepFailed);
  EXPECT_TRUE(engine::App::HasQuit());
  EXPECT_THAT(notices, testing::Contains(testing::Field(&engine::ScheduledNotification::Id, -1)));
}

}  // namespace
