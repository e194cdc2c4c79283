// The screens of friends, squads, profiles and leagues, by taps.
#include "client/play/Sight.h"
#include "data/catalogue/Cards.h"
#include "engine/core/App.h"
#include "engine/text/Format.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Companion.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/CustomLanguageManager.h"
#include "ui/social/friends/FindUserPopup.h"

namespace test {
namespace {

using client::Sight;
using server::Fault;
using server::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using Key = Social::ParameterCode;
using Operation = Social::OperationCode;

class TogetherTest : public BattleGameTest {
 protected:
  static constexpr const char* ODD_NAME = "[FF0000]Bo[-][b]";

  TogetherTest() : BattleGameTest({.Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    Allow("StatusCode: DisconnectByServer");
  }

  void NameNewcomers(const std::string& name) {
    ChangeNewcomer([name](server::Player& player) { player["info"]["un"] = name; });
  }
  OtherClient& LaunchAnnAndBob() {
    NameNewcomers("Ann");
    Launch();
    NameNewcomers("Bob");
    return LaunchOther();
  }
  // Both end in the window of their friends.
  void Befriend(OtherClient& bob) {
    Player.Tap("Lobby/Friends");
    Enter("SearchPage/Query", " [b]bob[/b] \n");
    Player.Tap("Found/Add");
    bob.Do("tap Lobby/Friends\ntap Tabs/Requests\nsee Ann\ntap Request/Accept\ngone Request\nsee Online/Friend");
    Player.WaitFor("Online/Friend");
  }
  void Enter(const std::string& input, const std::string& text) {
    Player.Tap(input);
    Player.Type(text);
  }
  void Expect(const std::string& what, const std::string& text) {
    Player.WaitUntil([&] { return Sight::Find(what) && Sight::TextOf(*Sight::Find(what)) == text; },
                     what + " shows " + text);
  }
  void TapNth(const std::string& what, std::size_t index) {
    RunSeconds(0.6f);
    const auto pixel = Sight::PixelOf(*Sight::Matches(what).at(index));
    Player.Tap(Format("{0:0},{1:0}", pixel->x, pixel->y));
  }
  void CutSocialLink() {
    {
      const auto held = Server.Hold();
      Server.TheWorld().Links("social", LocalUser::UserID()).at(0)->Disconnect();
    }
    Player.WaitUntil([] { return !ConnectionManager::SocialNetworkManager().Connected(); }, "the link is lost");
  }
};

TEST_F(TogetherTest, TwoPlayersBecomeFriendsTalkAndPart) {
  OtherClient& bob = LaunchAnnAndBob();
  Befriend(bob);
  Expect("FriendNews/Sheet", "Bob is your friend now OK");
  EXPECT_FALSE(Player.CanTap("Found/Add"));
  LookInBothLanguages("Search");
  Player.Tap("FriendNews/Ok");

  Player.Tap("Online/Friend");
  Enter("Talk/Message", "Hello\n");
  bob.Do(
      "see Friend/Unread\nsee Tabs/Chat/Badge\ntap Online/Friend\nsee \"Ann: Hello\"\ngone Friend/Unread\n"
      "gone Tabs/Chat/Badge\ntap Talk/Message\ntype Hi\ntap Talk/Send");
  Player.WaitFor("Bob: Hi");
  EXPECT_THAT(ReadAll("Talk/Lines/Line"), ElementsAre("Ann: Hello", "Bob: Hi"));
  EXPECT_FALSE(Player.Sees("Friend/Unread"));

  Player.Tap("Friend/More");
  LookInBothLanguages("FriendActions");
  Player.Tap("Actions/Profile");
  Expect("Profile/Name", "Bob");
  EXPECT_TRUE(Player.Sees("Friendship/Added"));
  Player.Tap("MainMenuHead/Back");
  for (const char* answer : {"No", "Yes"}) {
    Player.Tap("Friend/More");
    Player.Tap("Actions/Remove");
    Player.WaitFor("Remove Bob from your friends?");
    EXPECT_EQ(FriendsManager::Instance().FriendsCount(), 1);
    Player.Tap(Format("PromptPopup/{0}", answer));
    RunSeconds(0.5f);
  }
  Player.WaitFor("Friends/txtAddFriendsToChat");
  bob.Do("see Friends/txtNoFriends\nsee Friends/txtAddFriendsToChat");
}

TEST_F(TogetherTest, TwoPlayersFightAsASquadAndAreInItAfterwards) {
  OtherClient& bob = LaunchAnnAndBob();
  Befriend(bob);
  Player.Tap("Friend/More");
  Player.Tap("Actions/ToSquad");
  Player.WaitFor("User/Invited");
  EXPECT_FALSE(Player.CanTap("Squad/Start"));
  bob.Do("see \"Ann invites you into a squad\"\ntap Invitation/Accept\nsee OpenLobby\ntap Chat/Message\ntype Ready\\n");
  Player.WaitFor("Bob: Ready");
  EXPECT_THAT(ReadAll("OpenLobby/Place"), ElementsAre("Ann", "Bob"));
  EXPECT_THAT(ReadAll("Chat/Lines/Line"), ElementsAre("Bob has joined", "Bob: Ready"));
  EXPECT_EQ(Player.Read("User/Status"), "In the squad");

  Player.Tap("Options/Mode");
  Player.Tap("SelectSquadGameModePopup/Deathmatch");
  LookInBothLanguages("SquadModes");
  Player.Tap("SelectSquadGameModePopup/Select");
  Expect("OpenLobby/Count", "2/4");
  Player.Tap("Options/Map");
  LookInBothLanguages("SquadMaps");
  Player.Tap("Maps/map_Port_name");
  bob.Do("see Maps/map_Port_name\nsee Modes/title_DEATHMATCH");
  LookInBothLanguages("SquadOpen");

  bob.Do("allow [JoinSquadResponse]");  // the battle link logs each answer to a member
  Player.Tap("Squad/Start");
  WaitForBattle();
  bob.Do("scene Port");
  Player.WaitUntil(
      [] {
        return std::ranges::any_of(Battle().Players(), [](const auto& player) { return player->UserName() == "Bob"; });
      },
      "Bob is in her room");
  Spawn();
  LeaveByMenu();
  EXPECT_THAT(ReadAll("OpenLobby/Place"), ElementsAre("Ann", "Bob", "Free place", "Free place"));
  EXPECT_EQ(Player.Read("User/Status"), "In battle");
  bob.Do("tap Menu\ntap Battlescreens/btnLeave\ntap Popups/btnLeaveBattle\nlobby\nsee OpenLobby");
  Expect("User/Status", "In the squad");
}

TEST_F(TogetherTest, APrivateLobbyHasTeamsAndEndsWithItsOwner) {
  OtherClient& bob = LaunchAnnAndBob();
  Befriend(bob);
  Player.Tap("MakeSquad");
  Player.Tap("Options/Type");
  LookInBothLanguages("SquadTypes");
  Player.Tap("SelectSquadLobbyTypePopup/Private");
  Player.Tap("Online/User");
  bob.Do("tap Invitation/Accept\nsee PrivateLobby");
  Expect("Second/Place", "Bob");
  LookInBothLanguages("SquadPrivate");
  Player.Tap("Second/Place");
  Player.Tap("Actions/ChangeTeam");
  Expect("Second/Place", "Free place");
  EXPECT_THAT(ReadAll("Teams/Count"), ElementsAre("2/4", "0/4"));
  EXPECT_THAT(ReadAll("First/Place/Member"), ElementsAre("Ann", "Bob"));
  bob.Do("see 2/4");

  TapNth("First/Place", 1);
  Player.Tap("Actions/Kick");
  bob.Do("see Lobby/Battle");
  Player.WaitFor("Bob has left");

  Player.WaitFor("User/Invite", 20);
  Player.Tap("Online/User");
  bob.Do("tap Invitation/Accept\nsee PrivateLobby");
  Player.Tap("Squad/Leave");
  Player.WaitFor("Lobby/Battle");
  bob.Do("see Lobby/Battle");
}

TEST_F(TogetherTest, OddTextsStayPlainAndTheChatKeepsItsReader) {
  Launch();
  NameNewcomers(ODD_NAME);
  std::optional<Companion> odd(std::in_place, Server, "Odd");
  odd->TryAbout(LocalUser::UserID(), Operation::AddFriendRequest);
  Player.Tap("Lobby/Friends");
  Player.Tap("Tabs/Requests");
  Expect("Request/Name", ODD_NAME);
  LookInBothLanguages("Requests");
  Player.Tap("Request/Accept");
  Player.Tap("Online/Friend");
  Enter("Talk/Message", "[00FF00]{0}[-] {[NAME]}\n");
  Player.WaitFor("Talk/Lines/Line");
  EXPECT_THAT(engine::ReplaceAll(Player.Read("Talk/Lines/Line"), "\u2060", ""), HasSubstr("[00FF00]{0}[-] {[NAME]}"));

  const auto write = [&](const std::string& text) {
    odd->TryAbout(LocalUser::UserID(), Operation::PrivateChatMessage, {{Key::Message, text}});
    RunSeconds(0.5f);
  };
  const auto isInView = [](const std::string& text) {
    const auto pixel = Sight::PixelOf(*Sight::Matches("*: " + text).at(0));
    return pixel->y > Sight::PixelOf(*Sight::Find("Talk/Message"))->y + 24;
  };
  for (int i = 0; i < 10; ++i) {
    write(std::string(100, 'W'));
  }
  write("first");
  EXPECT_TRUE(isInView("first"));
  LookInBothLanguages("Chat");
  Player.Drag("Talk/Lines", {0, -200});
  RunSeconds(1);
  write("second");
  EXPECT_FALSE(isInView("second"));
  Enter("Talk/Message", "third\n");
  RunSeconds(1);
  EXPECT_TRUE(isInView("third"));

  // An invitation keeps the windows from being touched, until it runs out.
  odd->Try(Operation::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
  odd->TryAbout(LocalUser::UserID(), Operation::Invite2Squad);
  Player.WaitFor("Invitation/Accept");
  LookInBothLanguages("Invitation");
  EXPECT_FALSE(Player.CanTap("Tabs/Search"));
  Player.WaitUntilGone("Invitation/Accept", 16);
  EXPECT_TRUE(Player.CanTap("Tabs/Search"));

  odd.reset();
  Player.WaitFor("Talk/Blocked", 30);
  EXPECT_EQ(Player.Read("Offline/Friend/Status"), "Offline");
  LookInBothLanguages("Offline");
}

TEST_F(TogetherTest, LostLinksAndAnswersLeaveNoScreenStuck) {
  Launch();
  Companion bob(Server, "Bob");
  bob.TryAbout(LocalUser::UserID(), Operation::AddFriendRequest);

  // While the squad is made, and in it.
  Server.Break("social/200", {.What = Fault::Kind::Ignore});
  Player.Tap("Lobby/Squad");
  RunSeconds(0.5f);
  CutSocialLink();
  Player.WaitUntil([] { return ConnectionManager::SocialNetworkManager().Connected(); }, "it is back");
  Player.Tap("Lobby/Squad");
  Player.WaitFor("OpenLobby");
  LookInBothLanguages("SquadAlone");
  CutSocialLink();

  Player.Tap("Lobby/Friends");
  Player.WaitFor("Friends/txtConnecting");
  Player.Tap("Tabs/Requests");
  Player.Tap("Request/Accept");
  Player.Tap("Online/Friend");
  CutSocialLink();
  bob.TryAbout(LocalUser::UserID(), Operation::RemoveFriend);
  Player.WaitFor("Friends/txtNoFriends");
  Player.WaitFor("Friends/txtAddFriendsToChat");

  Player.Tap("Tabs/Search");
  Allow("JSON");
  Server.Break("account/searcname/", {.What = Fault::Kind::Answer, .Text = "<html>"});
  Enter("SearchPage/Query", "owl\n");
  Player.WaitFor("Friends/txtNobodyFound");
  Player.Tap("SearchPage/Find");
  Expect("Found/Name", "BarnOwl");

  std::vector<std::string> found;
  GameUI::PopupManager::Instance()
      ->ShowPopup<GameUI::Popups::FindUserPopup>(GameUI::PopupType::FindUserPopup)
      ->InitCallbacks([&](const auto& players) { found.push_back(players.at(0).Name); });
  Server.Break("account/searcname/", {});
  Enter("FindUserPopup/Query", "ow");
  Player.Tap("FindUserPopup/Find");
  Player.WaitUntilGone("FindUserPopup/Find");
  Enter("FindUserPopup/Query", "l");
  Player.Tap("FindUserPopup/Find");
  Player.WaitUntilGone("FindUserPopup");
  EXPECT_THAT(found, ElementsAre("BarnOwl"));
}

TEST_F(TogetherTest, NoticesTellOfClansRequestsAndInvitations) {
  Launch();
  NameNewcomers("Bob");
  Companion bob(Server, "Bob");
  NameNewcomers("Cay");
  Companion cay(Server, "Cay");
  const int self = LocalUser::UserID();

  Player.Tap("Lobby/Friends");
  Enter("SearchPage/Query", "cay\n");
  Player.Tap("Found/Name");
  Player.Tap("Friendship/Add");
  Player.WaitFor("Friendship/Added");
  cay.TryAbout(self, Operation::DeclineFriendRequest);
  Expect("FriendNews/Sheet", "Cay has declined your request OK");
  EXPECT_TRUE(Player.Sees("Friendship/Add"));
  Player.WaitUntilGone("FriendNews/Sheet");
  Player.Tap("MainMenuHead/Home");

  // The second invitation takes the place of the first, and who declines stays where he is.
  for (Companion* owner : {&bob, &cay}) {
    owner->Try(Operation::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
    owner->TryAbout(self, Operation::Invite2Squad);
    Player.WaitFor(owner == &bob ? "Bob invites *" : "Cay invites *");
  }
  RunSeconds(0.5f);
  Player.Tap("Invitation/Decline");
  EXPECT_TRUE(Player.CanTap("Lobby/Battle"));

  // A guest may change nothing, and leaves one squad for the next.
  for (Companion* owner : {&bob, &cay}) {
    owner->TryAbout(self, Operation::Invite2Squad);
    RunSeconds(1);
    Player.Tap("Invitation/Accept");
    Expect("OpenLobby/Place", owner == &bob ? "Bob" : "Cay");
  }
  LookInBothLanguages("SquadGuest");
  EXPECT_FALSE(Player.CanTap("Squad/Start") || Player.CanTap("Options/Type") || Player.CanTap("Options/Mode") ||
               Player.CanTap("Options/Map"));
  Player.Tap("OpenLobby/Place");
  LookInBothLanguages("SquadActions");
  EXPECT_FALSE(Player.CanTap("Actions/Kick"));
  Player.Tap("100,300");

  // Who is both in the clan and a friend is listed once.
  bob.FoundClan("Wolves", "ABC");
  ClansAjaxManager::Instance().SearchClan("wol", 0, ClansLogic::ClanAccessType::Any, [](const auto& clans) {
    ClanManagerWrapper::SendEntranceRequest(clans->at(0), nullptr);
  });
  Player.WaitFor("You have joined the clan");
  LookInBothLanguages("ClanNews");
  Expect("Online/User", "Bob Online");
  bob.TryAbout(self, Operation::AddFriendRequest);
  Player.WaitUntil([&] { return FriendsManager::Instance().HaveInboxRequest(bob.Id); }, "Bob has asked");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Lobby/Friends");
  EXPECT_EQ(SquadController::Instance().CurrentSquad(), nullptr);
  Player.Tap("Tabs/Requests");
  Player.Tap("Request/Accept");
  Player.WaitFor("Online/Friend");
  Player.Tap("MakeSquad");
  Expect("Online/Count", "(1)");
  bob.Change("remove/&uid=" + std::to_string(self), Clan::OperationCode::Remove);
  Player.WaitFor("You were excluded from the clan");
}

TEST_F(TogetherTest, TheProfileTellsAndIsAdorned) {
  ChangeNewcomer([](server::Player& player) {
    player["statistics"] = {{"k", 7}, {"hs", 2}, {"w", 1}, {"l", 2}};
    const auto entry = [](int kills, int hits) { return Json{{"wid", 41}, {"k", kills}, {"hi", hits}, {"sh", 10}}; };
    player["weaponStatistics"] = {entry(4, 3), entry(3, 5)};
    player["info"]["fcn"] = 1;
    player["achievements"] = Json::array({{{"i", 27}, {"v", 1000}, {"c", true}, {"r", false}}});
  });
  KeepNewsAway();
  LaunchWithNews();
  Player.GoToLobby();
  const auto onServer = [this] {
    const auto held = Server.Hold();
    return (*Server.TheWorld().Find(LocalUser::UserID()))["info"];
  };
  Player.Tap("MainMenuHead/Player");
  Expect("Ratio/Value", "7.0");
  EXPECT_EQ(Player.Read("Won/Value"), "33%");
  EXPECT_EQ(Player.Read("HeadshotShare/Value"), "28%");
  EXPECT_FALSE(Player.Sees("Friendship"));
  Player.Tap("Profile/Copy");
  EXPECT_EQ(engine::App::CopiedText(), std::to_string(LocalUser::UserID()));
  Player.Tap("Bar/Arms");
  EXPECT_THAT(ReadAll("Arsenal/Weapon/Accuracy"), ElementsAre("40%"));
  LookInBothLanguages("Weapons");
  Player.Tap("Types/Snipers");
  Player.WaitFor("Profile/txtNoWeapons");
  Player.Tap("Bar/Overview");

  for (const auto& [choice, id] : {std::pair{"None", 0}, {"Card1", 1}, {"Card3", 1}}) {  // the last isn't his
    Player.Tap("Profile/CardPicture");
    Player.Tap(Format("ChangeCard/{0}", choice));
    LookInBothLanguages("Cards");
    Player.Tap("MainMenuHead/Back");
    Player.WaitFor("Profile/CardPicture");
    EXPECT_EQ(LocalUser::CardID(), id);
  }
  Player.Tap("Profile/Flag");
  Player.Tap("ChangeFlag/Flag3");
  LookInBothLanguages("Flags");
  Player.Tap("MainMenuHead/Back");
  Player.WaitUntil([] { return LocalUser::FlagID() == 3; }, "the flag is his");
  Player.Tap("Profile/ChangeMedals");
  Player.Tap("Storm I");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Bar/Rewards");
  EXPECT_FALSE(MedalsList::IsDefault(LocalUser::MedalSlot()[MedalSlotNumber::First]));
  Player.WaitFor("BattleRewards");
  Player.Tap("MainMenuHead/Back");

  Player.Tap("Profile/Rename");
  Enter("ChangeNamePopup/Name", "Hazel");
  Player.Tap("ChangeNamePopup/Free");
  Expect("ChangeNamePopup/Name", "USER_NAME_EXISTS");
  EXPECT_FALSE(Player.CanTap("ChangeNamePopup/Free"));
  Enter("ChangeNamePopup/Name", "Walnut");
  Player.Tap("ChangeNamePopup/Free");
  Expect("Profile/Name", "Walnut");
  Player.Tap("Profile/Rename");
  Enter("ChangeNamePopup/Name", ODD_NAME);
  LookInBothLanguages("Rename");
  Player.Tap("ChangeNamePopup/Paid");
  Expect("Profile/Name", ODD_NAME);
  EXPECT_EQ(onServer()["un"], ODD_NAME);
  LookInBothLanguages("Profile");
}

TEST_F(TogetherTest, TheLeaguesLeadToTheirPlayers) {
  Launch();
  Player.Tap("Lobby/Ratings");
  LookInBothLanguages("Ratings");
  ExpectComplaint("CurrentUser is null!");
  Server.Break("stats/league/", {.What = Fault::Kind::Answer, .Text = "<html>"});
  Player.Tap("RatingSelection/Players");
  Player.WaitFor("Leagues/txtNobody");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("RatingSelection/Players");
  Expect("Own/Name", LocalUser::Name());
  TapNth("Leagues/Choice", 5);
  Expect("Rival/Name", "Anouk");
  EXPECT_THAT(Player.Read("League/Span"), testing::EndsWith("+"));
  LookInBothLanguages("Leagues");
  Player.Tap("Rival/More");
  LookInBothLanguages("LeagueActions");
  EXPECT_FALSE(Player.CanTap("LeagueUserActionPopup/Add"));
  Player.Tap("LeagueUserActionPopup/Profile");
  Expect("Profile/Name", "Anouk");
  LookInBothLanguages("Stranger");
  EXPECT_TRUE(Player.CanTap("Friendship/Add"));
  EXPECT_FALSE(Player.CanTap("Profile/CardPicture") || Player.CanTap("Profile/Rename") ||
               Player.CanTap("Profile/ChangeMedals"));
  Player.Tap("MainMenuHead/Back");
  Expect("Rival/Name", "Anouk");
}

}  // namespace
}  // namespace test
