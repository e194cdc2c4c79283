// The screens of friends, squads, profiles and leagues, by taps.
#include "boot/CustomSceneManager.h"
#include "client/play/Sight.h"
#include "data/catalogue/Cards.h"
#include "engine/core/App.h"
#include "engine/localisation/Localisation.h"
#include "engine/render/Texture.h"
#include "engine/text/Format.h"
#include "engine/ui/Pictures.h"
#include "engine/ui/Slider.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/MedalSlot.h"
#include "server/community/SocialLink.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/friends/FriendsManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Companion.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/CustomLanguageManager.h"
#include "ui/menu/lobby/MenuBackgroundsManager.h"
#include "ui/social/friends/FindUserPopup.h"
#include "ui/social/notifications/TopHoverManagers.h"
#include "ui/social/profile/PlayerInfoWindow.h"
#include "ui/social/squads/SquadWindow.h"

namespace test {
namespace {

using client::Sight;
using server::Fault;
using server::Json;
using testing::ElementsAre;
using testing::HasSubstr;
using Key = Social::ParameterCode;
using Operation = Social::OperationCode;

// Plays the social screens on this client by tapping and reading widgets, while the others are
// either a whole second client that is given scripts or a Companion that sends its requests
// straight to the server. The helpers build on one another: naming comes before launching,
// friendship before a squad, and a test then changes one thing, such as a delayed call or a cut
// link. Calls are disturbed through Server.Break, set before the step that it is to meet. The
// server's world is shared with the running server, so the tests touch it under Server.Hold and
// let go before they wait. What the others see is checked in their scripts, what this player sees
// with expectations.
class TogetherTest : public BattleGameTest {
 protected:
  // A colour that is opened and closed, then a [b] that stays open. Tests expect all of it to be
  // shown letter by letter; taken as markup, it would lose its brackets and could make the text
  // after it bold.
  static constexpr const char* ODD_NAME = "[FF0000]Bo[-][b]";

  TogetherTest() : BattleGameTest({.Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    // Links are cut from the server's side here, so this line in the log is expected from the
    // start. It covers this client; the scripts of tests that cut Bob's link allow it for him as
    // well.
    Allow("StatusCode: DisconnectByServer");
  }

  // Holds for accounts that are made after the call, so it has to come before the launch or the
  // Companion it is meant for. The name is captured by value because the function is used later,
  // when the argument may be gone.
  void NameNewcomers(const std::string& name) {
    ChangeNewcomer([name](server::Player& player) { player["info"]["un"] = name; });
  }
  // The name is set anew between the two launches, or both would be called Ann. Ann signs up
  // first, and tests that need Bob's number count on it being hers plus one.
  OtherClient& LaunchAnnAndBob() {
    NameNewcomers("Ann");
    Launch();
    NameNewcomers("Bob");
    return LaunchOther();
  }
  // Both end in the window of their friends.
  void Befriend(OtherClient& bob) {
    Player.Tap("Lobby/Friends");
    // Blanks, markup and small letters surround the name, and Bob must be found all the same. The
    // newline at the end sends the query, so Find needn't be tapped.
    Enter("SearchPage/Query", " [b]bob[/b] \n");
    Player.Tap("Found/Add");
    // Do returns when the whole script is through. Bob has therefore seen the request go and his
    // friend come before Ann looks for hers, and both sides know of the friendship when this
    // helper ends.
    bob.Do("tap Lobby/Friends\ntap Tabs/Requests\nsee Ann\ntap Request/Accept\ngone Request\nsee Online/Friend");
    Player.WaitFor("Online/Friend");
  }
  // Friends first. It is Ann who can set out.
  void FormSquad(OtherClient& bob) {
    Befriend(bob);
    Player.Tap("Friend/More");
    Player.Tap("Actions/ToSquad");
    bob.Do("tap Invitation/Accept\nsee OpenLobby");
  }
  // The tap gives the field the focus and the typing goes wherever the focus is. A newline in the
  // text submits it; without one it stays in the field as a draft.
  void Enter(const std::string& input, const std::string& text) {
    Player.Tap(input);
    Player.Type(text);
  }
  void TapNth(const std::string& what, std::size_t index) {
    // A window that is still moving would give a pixel that is wrong by the time of the tap, hence
    // the pause. The index counts from 0 and at() throws if there are fewer matches. The place is
    // handed to Tap as whole pixels, such as "100,300", because a name alone couldn't tell one row
    // from another.
    RunSeconds(0.6f);
    const auto pixel = Sight::PixelOf(*Sight::Matches(what).at(index));
    Player.Tap(Format("{0:0},{1:0}", pixel->x, pixel->y));
  }
  // The other places are free.
  static void ExpectInSquad(std::vector<std::string> members) {
    // The list is a copy, filled up to the four places of an open lobby: Ann and Bob become Ann,
    // Bob, Free place, Free place. The comparison covers the order too, so the owner has to be
    // named first.
    members.resize(4, "Free place");
    EXPECT_EQ(ReadAll("OpenLobby/Place"), members);
  }
  void CutSocialLink() {
    {
      // The hold ends with this block, so that the wait below doesn't run with the server held.
      // at(0) throws without a link, so the player has to be connected when this is called.
      const auto held = Server.Hold();
      Server.TheWorld().Links("social", LocalUser::UserID()).at(0)->Disconnect();
    }
    // This asks the client itself and returns as soon as the loss is known, with the link still
    // down. Tests use that gap to look at a screen without a link; LoseLink is for those that need
    // it back.
    Player.WaitUntil([] { return !ConnectionManager::SocialNetworkManager().Connected(); }, "the link is lost");
  }
  void WaitForFighter(const std::string& name) {
    // The list of players is read anew at each poll, as others arrive after this player. Call it
    // once the battle is there.
    const auto isHe = [&](const auto& player) { return player->UserName() == name; };
    Player.WaitUntil([&] { return std::ranges::any_of(Battle().Players(), isHe); }, name + " is in the same battle");
  }
  // Until he is back, and has asked for his friends again.
  void LoseLink(int user) {
    // Asks the server, not the client, so it works for Bob too, whose client can't be looked into
    // from here.
    const auto isLinked = [&] {
      const auto held = Server.Hold();
      return !Server.TheWorld().Links("social", user).empty();
    };
    {
      const auto held = Server.Hold();
      Server.TheWorld().Links("social", user).at(0)->Disconnect();
    }
    // First gone, then there: waiting for the return alone could be satisfied by the old link
    // before the server has dropped it.
    Player.WaitUntil(std::not_fn(isLinked), "the link is lost");
    Player.WaitUntil(isLinked, "the link is back");
    RunSeconds(0.5f);
  }
  // The link of this user breaks while his step is on its way to the server (Ignore), or the answer is (Lose).
  void Interrupt(int user, Operation step, Fault::Kind when, const std::function<void()>& take) {
    // The fault has to be in place before the step is taken, and the short pause after it lets the
    // request reach the server before the link is cut. With Ignore the server has done nothing
    // when the link returns, with Lose it has done the step and the client doesn't know. A caller
    // that tries both takes Ignore first, since afterwards the step is still there to be taken.
    Server.Break(Format("social/{0}", static_cast<int>(step)), {.What = when});
    take();
    RunSeconds(0.3f);
    LoseLink(user);
  }
};

TEST_F(TogetherTest, TwoPlayersBecomeFriendsTalkAndPart) {
  OtherClient& bob = LaunchAnnAndBob();
  Befriend(bob);
  // The sheet's text is read together with its button, which is why OK stands at the end.
  Player.WaitForText("FriendNews/Sheet", "Bob is your friend now OK");
  EXPECT_FALSE(Player.CanTap("Found/Add"));
  LookInBothLanguages("Search");
  Player.Tap("FriendNews/Ok");

  Player.Tap("Online/Friend");
  Enter("Talk/Message", "Hello\n");
  // Bob is among his friends with no conversation open, so the message first counts as unread,
  // both at the friend and on the tab. Opening the conversation has to clear the two marks
  // together.
  bob.Do(
      "see Friend/Unread\nsee Tabs/Chat/Badge\ntap Online/Friend\nsee \"Ann: Hello\"\ngone Friend/Unread\n"
      "gone Tabs/Chat/Badge\ntap Talk/Message\ntype Hi\ntap Talk/Send");
  Player.WaitFor("Bob: Hi");
  EXPECT_THAT(ReadAll("Talk/Lines/Line"), ElementsAre("Ann: Hello", "Bob: Hi"));

  // On a slow link, the next is written before the last has its answer. What is refused isn't shown.
  const std::string write = Format("social/{0}", static_cast<int>(Operation::PrivateChatMessage));
  // Both messages are held back for three seconds, so Two is typed while One has no answer yet.
  // They must still appear once each and in the order of writing.
  Server.Break(write, {.What = Fault::Kind::Delay, .Milliseconds = 3000, .Times = 2});
  Enter("Talk/Message", "One\n");
  Enter("Talk/Message", "Two\n");
  Player.WaitFor("Ann: Two");
  // A fault without any settings has the server refuse the call. Three brings up an error, and the
  // four lines below show that it left nothing in the conversation.
  Server.Break(write, {});
  Enter("Talk/Message", "Three\n");
  Player.Tap("GameErrorPopup/Ok");
  EXPECT_THAT(ReadAll("Talk/Lines/Line"), ElementsAre("Ann: Hello", "Bob: Hi", "Ann: One", "Ann: Two"));
  EXPECT_FALSE(Player.Sees("Friend/Unread"));

  Player.Tap("Friend/More");
  LookInBothLanguages("FriendActions");
  Player.Tap("Actions/Profile");
  Player.WaitForText("Profile/Name", "Bob");
  EXPECT_TRUE(Player.Sees("Friendship/Added"));
  Player.Tap("MainMenuHead/Back");
  // The count is checked before the answer is given, so the second round also proves that No
  // removed nobody. Yes has to come last, as there is no friend to open the menu of after it.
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
  // An invitation alone doesn't make a squad: until Bob has accepted, Start stays out of reach and
  // a text tells why.
  Player.WaitFor("User/Invited");
  EXPECT_FALSE(Player.CanTap("Squad/Start"));
  EXPECT_TRUE(Player.Sees("Squad/txtWhoStarts"));
  bob.Do("see \"Ann invites you to a squad\"\ntap Invitation/Accept\nsee OpenLobby\ntap Chat/Message\ntype Ready\\n");
  Player.WaitFor("Bob: Ready");
  ExpectInSquad({"Ann", "Bob"});
  EXPECT_THAT(ReadAll("Chat/Lines/Line"), ElementsAre("Bob has joined", "Bob: Ready"));
  EXPECT_EQ(Player.Read("User/Status"), "In the squad");

  Player.Tap("Options/Mode");
  Player.Tap("SelectSquadGameModePopup/Deathmatch");
  LookInBothLanguages("SquadModes");
  Player.Tap("SelectSquadGameModePopup/Select");
  Player.WaitForText("OpenLobby/Count", "2/4");
  Player.Tap("Options/Map");
  LookInBothLanguages("SquadMaps");
  Player.Tap("Maps/map_Port_name");
  // Bob touches nothing here. He must see the mode and the map that Ann chose, sent to him by way
  // of the server.
  bob.Do("see Maps/map_Port_name\nsee Modes/title_DEATHMATCH");
  LookInBothLanguages("SquadOpen");

  bob.Do("allow [JoinSquadResponse]");  // the battle link logs each answer to a member
  Player.Tap("Squad/Start");
  WaitForBattle();
  // Bob hasn't tapped anything to get here: Ann's start alone must bring him into the battle.
  bob.Do("scene Port");
  WaitForFighter("Bob");
  Spawn();
  LeaveByMenu();
  // Ann is back while Bob still fights. Leaving the battle mustn't take her out of the squad, and
  // his state has to follow him: In battle now, In the squad once he has left as well.
  ExpectInSquad({"Ann", "Bob"});
  EXPECT_EQ(Player.Read("User/Status"), "In battle");
  const auto background = engine::Object::FindFirst<GameUI::MenuBackgroundsManager>();
  EXPECT_EQ(background->GetInDescendants<engine::TextureWidget>()->Texture()->Path(), "Gui/Lobby/Quiet");
  bob.Do("tap Menu\ntap Battlescreens/btnLeave\ntap Popups/btnLeaveBattle\nlobby\nsee OpenLobby");
  Player.WaitForText("User/Status", "In the squad");
}

TEST_F(TogetherTest, WhoPressTheBattleButtonAtTheSameMomentFightEachOther) {
  OtherClient& bob = LaunchAnnAndBob();
  // Begin doesn't wait for the script, so the two taps overlap. With Do, Bob would be in his
  // battle before Ann pressed the button, and nothing would be learned of simultaneous calls.
  bob.Begin("tap Lobby/Battle\nscene Port");
  Player.Tap("Lobby/Battle");
  WaitForBattle();
  WaitForFighter("Bob");
  // Exactly two, in different teams: had each opened a battle of their own, or had they been put
  // side by side, one of these two checks would fail.
  EXPECT_EQ(Battle().Players().size(), 2u);
  EXPECT_NE(Battle().Players()[0]->Team(), Battle().Players()[1]->Team());
}

TEST_F(TogetherTest, ASquadStaysTogetherWhenOneCancels) {
  OtherClient& bob = LaunchAnnAndBob();
  for (const char* line : {"[", "SEH."}) {  // their clients log the refusal, and each answer to a member
    Allow(line);
    bob.Do(Format("allow {0}", line));
  }
  FormSquad(bob);

  // She cancels while he is on his way.
  const std::string join =
      Format("battle/{0}", static_cast<int>(Vexil::Network::Nexar::Battle::OperationCode::JoinSquad));
  // Bob's way into the battle takes five seconds and Ann cancels after two, so he is sure to be
  // still loading. He must be told of it and come back to the same squad.
  Server.Break(join, {.What = Fault::Kind::Delay, .Milliseconds = 5000});
  Player.Tap("Squad/Start");
  bob.Do("scene LoadingBattle");
  RunSeconds(2);
  Player.Tap("Cancel");
  Player.WaitForScene("Menu");
  bob.Do("tap GameErrorPopup/Ok\nscene Menu\nsee OpenLobby");
  Player.WaitFor("OpenLobby");
  ExpectInSquad({"Ann", "Bob"});

  // He cancels before he has joined her.
  Server.Break(join, {.What = Fault::Kind::Delay, .Milliseconds = 30'000});
  Player.Tap("Squad/Start");
  // This time his join would take thirty seconds. He gives up after two and is in the lobby again
  // when this line returns.
  bob.Do("scene LoadingBattle\nwait 2\ntap Cancel\nsee OpenLobby");
  // The clock starts when Bob is back. Ann's error has to come within three seconds, which shows
  // that she is told of his cancelling and doesn't sit out the thirty seconds of the delay.
  const float cancelled = engine::Time::Now();
  Player.Tap("GameErrorPopup/Ok");
  EXPECT_LT(engine::Time::Now() - cancelled, 3);
  Player.WaitFor("OpenLobby");
  ExpectInSquad({"Ann", "Bob"});

  Player.Tap("Squad/Start");
  WaitForBattle();
  bob.Do("scene Port");
  WaitForFighter("Bob");
}

// It takes the links, but doesn't answer the lobby, the making of the squad, or who joins it.
TEST_F(TogetherTest, ASquadWhoseServersDoNotAnswerIsBackInTheMenuAndCanStartAgain) {
  Allow("");
  OtherClient& bob = LaunchAnnAndBob();
  bob.Do("allow \"\"");
  FormSquad(bob);
  // The call that gets no answer, and whether Bob has been called to the battle by then. Where he
  // has, he gets an error of his own and has to find his way back too; in the other rounds he
  // stays in the lobby.
  for (const auto& [unanswered, isBobCalled] :
       {std::pair("battle/230", false), {"battle/50", false}, {"social/201", false}, {"battle/49", true}}) {
    SCOPED_TRACE(unanswered);
    // With -1 the fault holds however often the call is repeated, until MendServer takes it away
    // at the end of the round. Otherwise a second try could succeed, and the next round would
    // begin with two faults.
    Server.Break(unanswered, {.What = Fault::Kind::Ignore, .Times = -1});
    Player.Tap("Squad/Start");
    Player.WaitForScene("LoadingBattle");
    // Another message is opened on purpose while the squad loads. It is no longer active once the
    // error about the start has taken its place, and waiting for that makes sure that the tap on
    // Ok meets the right one.
    const auto other = GameUI::PopupManager::Instance()->ShowErrorPopup();
    Player.WaitUntil([&] { return !other->Owner().ActiveInHierarchy(); }, "the end is told over another message", 120);
    Player.Tap("GameErrorPopup/Ok");
    Player.WaitForScene("Menu");
    if (isBobCalled) {
      bob.Do("see GameErrorPopup/Ok 120\ntap GameErrorPopup/Ok\nscene Menu");
    }
    bob.Do("see OpenLobby");
    ExpectInSquad({"Ann", "Bob"});
    MendServer();
  }
  Player.Tap("Squad/Start");
  WaitForBattle();
  bob.Do("scene Port");
  WaitForFighter("Bob");
}

TEST_F(TogetherTest, WhoSetsOutWithoutAGameLogicServerReadsItAndIsBackInHisSquad) {
  using namespace Vexil::Network::Config;
  // Puts another game logic server in place of the usual one; nullptr brings the usual one back,
  // as the end of this test relies on.
  const auto use = [](const ServerConfigPtr& server) {
    ServerConfigManager::Instance().SetGameLogicServerForTest(server);
  };
  const std::string message = engine::Localisation::Translate("Errors/CantConnectToGMServer");
  Allow("");
  OtherClient& bob = LaunchAnnAndBob();
  bob.Do("allow \"\"");
  FormSquad(bob);
  // In the first round the server vanishes after Start was tapped, in the second it is gone
  // beforehand. Nothing has to be done for the second, because the setting of the first is still
  // in force.
  for (const bool isGoneAlready : {false, true}) {
    SCOPED_TRACE(isGoneAlready);
    // The second of delay leaves time to take the server away between the tap and the making of
    // the squad.
    Server.Break("squad/make/", {.What = Fault::Kind::Delay, .Milliseconds = 1000});
    Player.Tap("Squad/Start");
    if (!isGoneAlready) {
      // The replacement comes before the drop, so that a client which connects again at once meets
      // the new setting and not the old server.
      use(std::make_shared<ServerConfig>(9, "127.0.0.1", "", 1, 0, ServerNetworkType::GameLogic, "EU"));
      Server.Drop("gm");
    }
    Player.WaitForScene("LoadingBattle");
    Player.WaitFor(message, 60);
    Player.Tap("GameErrorPopup/Ok");
    Player.WaitForScene("Menu");
    Player.WaitFor("OpenLobby");
    ExpectInSquad({"Ann", "Bob"});
    // The error has been read and closed. A try that is still running somewhere would bring it up
    // a second time within these twenty seconds.
    RunSeconds(20);
    EXPECT_FALSE(Player.Sees(message)) << "again, in the menu";
  }
  use(nullptr);
  Player.WaitUntil([] { return ConnectionManager::GMNetworkManager().Connected(); }, "the server is there again", 30);
  Player.Tap("Squad/Start");
  WaitForBattle();
  bob.Do("scene Port");
  WaitForFighter("Bob");
}

TEST_F(TogetherTest, WhoJoinsWhileTheSquadSetsOutComesAlongAndNobodyWaitsForWhoLeaves) {
  using Vexil::Network::Nexar::Battle::OperationCode;
  OtherClient& bob = LaunchAnnAndBob();
  NameNewcomers("Cay");
  OtherClient& cay = LaunchOther();
  for (OtherClient* other : {&bob, &cay}) {
    other->Do("allow [JoinSquadResponse]\nallow [SquadConnector");  // the battle link logs each answer to a member
  }
  // The number of a player is looked up in the server's world by his name. The result is
  // dereferenced at once, so the name has to belong to a client that has been launched.
  const auto find = [this](const std::string& name) {
    const auto held = Server.Hold();
    const auto& players = Server.TheWorld().Players();
    return std::ranges::find(players, name, [](const auto& one) { return one.second.Name(); })->first;
  };
  // Invites through the controller, since these three aren't friends and have no row in the lobby
  // that could be tapped.
  const auto invite = [&](const std::string& name) { SquadController::Instance().InviteMember(find(name)); };
  Player.Tap("Lobby/Squad");
  Player.WaitFor("OpenLobby");
  invite("Bob");
  bob.Do("tap Invitation/Accept\nsee OpenLobby");
  invite("Cay");
  cay.Do("see Invitation/Accept\nwait 1");

  // The list of members is on its way to the web server.
  Server.Break("squad/make/", {.What = Fault::Kind::Delay, .Milliseconds = 5000});
  Player.Tap("Squad/Start");
  cay.Do("tap Invitation/Accept");
  bob.Do("tap Squad/Leave\nsee Lobby/Battle");
  const float begun = engine::Time::Now();
  WaitForBattle();
  WaitForFighter("Cay");
  // Waiting for Bob, who has left, would take longer than this. Cay, who wasn't on the list that
  // was sent, must be in the battle all the same.
  EXPECT_LT(engine::Time::Now() - begun, 15);

  // The others are called already, and wait for one of them.
  LeaveByMenu();
  cay.Do("tap Menu\ntap Battlescreens/btnLeave\ntap Popups/btnLeaveBattle\nlobby\nsee OpenLobby");
  invite("Bob");
  bob.Do("see Invitation/Accept\nwait 1");
  // Now the join is the slow step: Cay is loading already when Bob accepts, and he must still be
  // taken along into the same battle.
  Server.Break(Format("battle/{0}", static_cast<int>(OperationCode::JoinSquad)),
               {.What = Fault::Kind::Delay, .Milliseconds = 5000});
  Player.Tap("Squad/Start");
  cay.Do("scene LoadingBattle");
  bob.Do("tap Invitation/Accept");
  WaitForBattle();
  WaitForFighter("Bob");
  WaitForFighter("Cay");
}

TEST_F(TogetherTest, AMateWhoWaitsInAnotherRoomFollowsTheCall) {
  Allow("[JoinSquadResponse]");  // the battle link logs each answer to a member
  OtherClient& bob = LaunchAnnAndBob();
  Befriend(bob);
  // Here Bob invites, so he is the one who can start and Ann is the guest. She then makes a room
  // of her own, and his start has to fetch her out of it.
  bob.Do("tap Friend/More\ntap Actions/ToSquad\nsee User/Invited");
  Player.Tap("Invitation/Accept");
  Player.WaitFor("OpenLobby");
  CreateRoom(GameModeType::TEAM_DEATHMATCH);
  bob.Do("tap Squad/Start\nscene Port");
  WaitForBattle();
  WaitForFighter("Bob");
}

TEST_F(TogetherTest, APrivateBattleEndsInTheSquadAndTheNextOutlivesItsLink) {
  // One kill decides a team battle with this limit, so each fight below ends with the first hit
  // that kills.
  Server.Set("modes/team/limit=1");
  OtherClient& bob = LaunchAnnAndBob();
  Befriend(bob);
  Player.Tap("MakeSquad");
  Player.Tap("Options/Type");
  Player.Tap("SelectSquadLobbyTypePopup/Private");
  Player.Tap("Online/User");
  bob.Do("allow [JoinSquadResponse]\ntap Invitation/Accept\nsee PrivateLobby");
  // One whole battle from the start to its end. What is passed in runs after both clients have
  // been sent off and before Ann spawns, which is the place to break something.
  const auto fight = [&](const std::function<void()>& meanwhile) {
    Player.Tap("Squad/Start");
    WaitForBattle();
    meanwhile();
    Spawn();
    engine::Ref<ThirdLookBattlePlayer> enemy;
    // Bob may be in the list before he has a body, so the body is looked for at each poll and has
    // to be alive. For players other than Bob the earlier finding is kept, or the next one in the
    // list would wipe it out.
    Player.WaitUntil(
        [&] {
          for (const auto& player : Battle().Players()) {
            enemy = player->UserName() == "Bob" ? Battle().FindThirdLookPlayer(player->ActorID()) : enemy;
          }
          return enemy && !enemy->IsDead();
        },
        "Bob fights", 30);
    RunSeconds(0.5f);
    GoTo(enemy->Owner().Position() + enemy->Owner().Forward() * 2);
    Kill(*enemy);
    WaitForEnd();
  };
  const auto goBack = [&] {
    // Begin, not Do: both go through their results at the same time, and Bob is waited for after
    // Ann is in the menu.
    bob.Begin("lobby");
    WaitForMenu();
    Player.WaitUntil([&] { return !bob.IsBusy(); }, "Bob is through his results", 60);
  };

  fight([] {});
  goBack();
  EXPECT_THAT(ReadAll("PrivateLobby/Place/Member"), ElementsAre("Ann", "Bob"));
  EXPECT_EQ(Player.Read("User/Status"), "In the squad");
  bob.Do("see PrivateLobby");

  // The social link breaks during the battle, which has a link of its own and is fought to its
  // end. The results are therefore tapped through one by one, and the news that the squad is lost
  // may come only after them.
  fight([this] { LoseLink(LocalUser::UserID()); });
  for (const char* button : {"Scores/Continue", "Rewards/Continue", "Offer/Decline"}) {
    Player.Tap(button);
  }
  Player.WaitFor("The connection was lost*", 60);
  Player.Tap("GameErrorPopup/Ok");
  bob.Do("tap Scores/Continue\ntap Rewards/Continue\ntap Offer/Decline");
  bob.Do("see \"The leader has left*\" 60\ntap GameErrorPopup/Ok");
  goBack();
  bob.Do("see Lobby/Battle");
  Player.Tap("Lobby/Friends");
  // The lost squad leaves no trace on the friend: he is shown as Online again, neither in a squad
  // nor in battle.
  Player.WaitForText("Friend/Status", "Online");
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
  // The second to come is put into the other team. Changing his team then moves him over, so the
  // counts go from one in each to 2/4 and 0/4.
  Player.WaitForText("Second/Place", "Bob");
  LookInBothLanguages("SquadPrivate");
  Player.Tap("Second/Place");
  Player.Tap("Actions/ChangeTeam");
  Player.WaitForText("Second/Place", "Free place");
  EXPECT_THAT(ReadAll("Teams/Count"), ElementsAre("2/4", "0/4"));
  EXPECT_THAT(ReadAll("First/Place/Member"), ElementsAre("Ann", "Bob"));
  bob.Do("see 2/4");

  // Ann has place 0 and Bob, who was moved into her team, place 1.
  TapNth("First/Place", 1);
  Player.Tap("Actions/Kick");
  bob.Do("see \"The leader has removed you*\"\ntap GameErrorPopup/Ok\nsee Lobby/Battle");
  Player.WaitFor("Bob has left");

  // Bob's row has to offer an invitation again before it is tapped, and that may take a while
  // after he was removed.
  Player.WaitFor("User/Invite", 20);
  Player.Tap("Online/User");
  bob.Do("tap Invitation/Accept\nsee PrivateLobby");
  Player.Tap("Squad/Leave");
  Player.WaitFor("Lobby/Battle");
  bob.Do("see \"The leader has left*\"\ntap GameErrorPopup/Ok\nsee Lobby/Battle");
}

TEST_F(TogetherTest, ALongChatKeepsItsNewestLinesAndItsReadersPlace) {
  Launch();
  Companion bob(Server, "Bob");
  // A Companion has no screens: it sends the request itself, here one that concerns this player.
  // Bob's name wasn't set as a newcomer's, so the lines below are matched by a star in its place.
  bob.TryAbout(LocalUser::UserID(), Operation::AddFriendRequest);
  Player.Tap("Lobby/Friends");
  Player.Tap("Tabs/Requests");
  Player.Tap("Request/Accept");
  Player.Tap("Online/Friend");
  const auto write = [&](int first, int last) {
    for (int line = first; line <= last; ++line) {
      bob.TryAbout(LocalUser::UserID(), Operation::PrivateChatMessage, {{Key::Message, Format("line {0}", line)}});
    }
    // Matches also finds lines that are scrolled out of view, unlike a check of what is seen. That
    // matters in the last call, where the reader has gone up and the new lines lie below.
    Player.WaitUntil([&] { return !Sight::Matches(Format("*: line {0}", last)).empty(); }, "they are there");
    RunSeconds(1);
  };
  write(1, 100);
  write(101, 110);
  EXPECT_TRUE(Player.Sees("*: line 110"));
  Player.Drag("Talk/Lines", {0, -200});
  RunSeconds(1);
  const auto place = [] { return Sight::PixelOf(*Sight::Matches("*: line 95").at(0))->y; };
  const float before = place();
  write(111, 120);
  EXPECT_NEAR(place(), before, 1);
  EXPECT_EQ(ReadAll("Talk/Lines/Line").size(), 100u);
  Player.Tap("Tabs/Search");
  Player.Tap("Tabs/Chat");
  Player.Tap("Online/Friend");
  Player.WaitFor("*: line 120");
  // The conversation was closed and opened again. It must be limited to a hundred lines then too,
  // and not show all 120.
  EXPECT_EQ(ReadAll("Talk/Lines/Line").size(), 100u);
}

TEST_F(TogetherTest, OddTextsStayPlainAndTheChatKeepsItsReader) {
  Launch();
  NameNewcomers(ODD_NAME);
  // Optional, so that he can be ended in the middle of the test, which is how he goes offline
  // below.
  std::optional<Companion> odd(std::in_place, Server, "Odd");
  odd->TryAbout(LocalUser::UserID(), Operation::AddFriendRequest);
  Player.Tap("Lobby/Friends");
  Player.Tap("Tabs/Requests");
  Player.WaitForText("Request/Name", ODD_NAME);
  LookInBothLanguages("Requests");
  Player.Tap("Request/Accept");
  Player.Tap("Online/Friend");
  Allow("{[NAME]}");
  Enter("Talk/Message", "[00FF00]{0}[-] {[NAME]}\n");
  Player.WaitFor("Talk/Lines/Line");
  // The shown text can hold word joiners, U+2060, which have no width. They are taken out here,
  // and what is left has to be exactly what was typed, markup and placeholders included.
  EXPECT_THAT(engine::ReplaceAll(Player.Read("Talk/Lines/Line"), "\u2060", ""), HasSubstr("[00FF00]{0}[-] {[NAME]}"));

  const auto write = [&](const std::string& text) {
    odd->TryAbout(LocalUser::UserID(), Operation::PrivateChatMessage, {{Key::Message, text}});
    RunSeconds(0.5f);
  };
  // Heights grow upwards, so a line is in view if it lies clearly above the input field. With the
  // field at 40, a line at 70 counts and one at 60, hidden behind its upper edge, doesn't.
  const auto isInView = [](const std::string& text) {
    const auto pixel = Sight::PixelOf(*Sight::Matches("*: " + text).at(0));
    return pixel->y > Sight::PixelOf(*Sight::Find("Talk/Message"))->y + 24;
  };
  // Long lines of the widest letter break into several rows and overfill the window. Without them
  // nothing could be scrolled, and the checks below would pass for the wrong reason.
  for (int i = 0; i < 10; ++i) {
    write(std::string(100, 'W'));
  }
  write("first");
  EXPECT_TRUE(isInView("first"));
  LookInBothLanguages("Chat");
  // Once the reader has gone up, another's message mustn't pull him down, but one of his own must.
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

  // Ending the Companion takes his link with him. The friend stays in the list, now as offline,
  // and the conversation is closed to new messages.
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
  // The request has to be out before the link is cut, or it wouldn't be lost on its way but not
  // sent at all.
  RunSeconds(0.5f);
  CutSocialLink();
  Player.WaitUntil([] { return ConnectionManager::SocialNetworkManager().Connected(); }, "it is back");

  // The server doesn't give him his place in it. After five minutes he needn't wait any longer.
  const auto tamper = [this](const decltype(server::Link::Tamper)& function) {
    const auto held = Server.Hold();
    Server.TheWorld().Links("social", LocalUser::UserID()).at(0)->Tamper = function;
  };
  // An empty list takes the place of each event, so the player gets into the lobby but doesn't
  // hear of his own place there.
  tamper([](const engine::EventData&) { return std::vector<engine::EventData>(); });
  Player.Tap("Lobby/Squad");
  Player.WaitFor("OpenLobby");
  // The popup is removed by hand, which spares the test the long wait.
  GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Low)->Destroy();
  tamper(nullptr);
  Player.Tap("Squad/Leave");
  Player.Tap("Lobby/Squad");
  Player.WaitFor("OpenLobby");
  LookInBothLanguages("SquadAlone");
  CutSocialLink();
  Player.WaitFor("The connection was lost*");
  LookInBothLanguages("SquadLost");
  Player.Tap("GameErrorPopup/Ok");

  Player.Tap("Lobby/Friends");
  // CutSocialLink returned at the loss, so the list of friends is opened while the link may still
  // be down and has to say that it is connecting.
  Player.WaitFor("Friends/txtConnecting");
  Player.Tap("Tabs/Requests");
  // Bob's request dates from the start of the test and has outlived both cuts.
  Player.Tap("Request/Accept");
  Player.Tap("Online/Friend");
  CutSocialLink();
  // Bob ends the friendship while the player has no link, so no event can reach him. The change
  // has to show when his friends are asked for again.
  bob.TryAbout(LocalUser::UserID(), Operation::RemoveFriend);
  Player.WaitFor("Friends/txtNoFriends");
  Player.WaitFor("Friends/txtAddFriendsToChat");

  Player.Tap("Tabs/Search");
  Allow("JSON");
  Server.Break("account/searcname/", {.What = Fault::Kind::Answer, .Text = "<html>"});
  Enter("SearchPage/Query", "owl\n");
  Player.WaitFor("Friends/txtNobodyNewFound");
  // The answer that couldn't be read counted as an empty result, and the same query is sent again
  // without typing it anew.
  Player.Tap("SearchPage/Find");
  Player.WaitForText("Found/Name", "BarnOwl");

  std::vector<std::string> found;
  // The callback collects whatever the popup hands over. One name at the end means that the first,
  // unsuccessful search passed nothing on.
  GameUI::PopupManager::Instance()
      ->ShowPopup<GameUI::Popups::FindUserPopup>(GameUI::PopupType::FindUserPopup)
      ->InitCallbacks([&](const auto& players) { found.push_back(players.at(0).Name); });
  Server.Break("account/searcname/", {});
  Enter("FindUserPopup/Query", "ow");
  Player.Tap("FindUserPopup/Find");
  Player.WaitUntilGone("FindUserPopup/Find");
  LookInBothLanguages("FindUserPopup");
  Enter("FindUserPopup/Query", "l");
  Player.Tap("FindUserPopup/Find");
  Player.WaitUntilGone("FindUserPopup");
  EXPECT_THAT(found, ElementsAre("BarnOwl"));
}

TEST_F(TogetherTest, AFriendshipOutlivesALostLinkAtEachStep) {
  using enum Fault::Kind;
  OtherClient& bob = LaunchAnnAndBob();
  const int ann = LocalUser::UserID();
  const int bobID = ann + 1;
  Player.Tap("Lobby/Friends");
  Enter("SearchPage/Query", "bob\n");
  bob.Do("allow DisconnectByServer\ntap Lobby/Friends\ntap Tabs/Requests");

  // Each step is lost first, so that it can be taken again; then only its answer is.
  const auto ask = [this] { Player.Tap("Found/Add"); };
  // The request was ignored, so Bob has none and Ann can ask again. After the lost answer the
  // server does have it, and her button must be out of reach although she was never told.
  Interrupt(ann, Operation::AddFriendRequest, Ignore, ask);
  bob.Do("see Friends/txtNoRequests");
  Interrupt(ann, Operation::AddFriendRequest, Lose, ask);
  EXPECT_FALSE(Player.CanTap("Found/Add"));
  // Ignore leaves the request where it was, so that it can be declined a second time. In the other
  // order there would be nothing left to tap.
  for (const Fault::Kind when : {Ignore, Lose}) {
    Interrupt(bobID, Operation::DeclineFriendRequest, when, [&] { bob.Do("tap Request/Decline"); });
  }
  bob.Do("see Friends/txtNoRequests\ngone Tabs/Requests/Badge");
  // A declined request doesn't bar the next one: the same button works again.
  ask();
  for (const Fault::Kind when : {Ignore, Lose}) {
    Interrupt(bobID, Operation::AcceptFriendRequest, when, [&] { bob.Do("tap Request/Accept"); });
  }
  bob.Do("see Friends/txtNoRequests\nsee Online/Friend");

  Player.Tap("Online/Friend");
  Interrupt(ann, Operation::PrivateChatMessage, Ignore, [this] { Enter("Talk/Message", "Lost\n"); });
  EXPECT_FALSE(Player.Sees("Ann: Lost"));
  Enter("Talk/Message", "Hel");
  // The link is lost in the middle of a word. The draft and the focus have to stay, so that typing
  // on without another tap gives Hello.
  LoseLink(ann);
  Player.Type("lo\n");
  Player.WaitFor("Ann: Hello");
  bob.Do("see Friend/Unread\nsee Tabs/Chat/Badge");

  for (const Fault::Kind when : {Ignore, Lose}) {
    Interrupt(ann, Operation::RemoveFriend, when, [this] {
      Player.Tap("Friend/More");
      Player.Tap("Actions/Remove");
      Player.Tap("PromptPopup/Yes");
    });
  }
  EXPECT_TRUE(Player.Sees("Friends/txtNoFriends") && Player.Sees("Friends/txtAddFriendsToChat"));
  // What she wrote can't be read any more, so nothing counts it.
  bob.Do("see Friends/txtNoFriends\ngone Tabs/Chat/Badge\ntap MainMenuHead/Back\nsee Lobby/Battle\ngone Friends/Badge");
}

TEST_F(TogetherTest, AnUnreadMessageOutlivesALostLinkAndARestart) {
  Launch();
  NameNewcomers("Bob");
  Companion bob(Server, "Bob");
  const int self = LocalUser::UserID();
  bob.TryAbout(self, Operation::AddFriendRequest);
  Player.Tap("Lobby/Friends");
  Player.Tap("Tabs/Requests");
  Player.Tap("Request/Accept");
  // Home first, so that the message comes while no conversation is open and is counted in the
  // lobby.
  Player.Tap("MainMenuHead/Home");
  bob.TryAbout(self, Operation::PrivateChatMessage, {{Key::Message, "At nine?"}});
  Player.WaitForText("Lobby/Friends/Badge", "1");
  LoseLink(self);
  // Still 1 after the friends have been asked for again: the message is neither forgotten nor
  // counted twice.
  EXPECT_EQ(Player.Read("Lobby/Friends/Badge"), "1");
  Allow("RestartGame");
  CustomSceneManager::Instance().RestartGame(false, "test");
  // The old lobby shows a 1 as well. Waiting until the friends are no longer loaded makes sure
  // that the badge read next comes from the new start.
  Player.WaitUntil([] { return !FriendsManager::Instance().IsInited(); }, "the game starts anew");
  Player.WaitForText("Lobby/Friends/Badge", "1");
  Player.Tap("Lobby/Friends");
  Player.Tap("Tabs/Chat");
  Player.Tap("Online/Friend");
  Player.WaitFor("Bob: At nine?");
  EXPECT_FALSE(Player.Sees("Tabs/Chat/Badge"));
}

TEST_F(TogetherTest, ALostLinkEndsASquadAtEachStepAndTheNextOneWorks) {
  using enum Fault::Kind;
  OtherClient& bob = LaunchAnnAndBob();
  const int ann = LocalUser::UserID();
  const int bobID = ann + 1;
  Befriend(bob);
  Allow("] Squad is null! data=");  // the events that follow a lost answer
  bob.Do("allow DisconnectByServer\nallow \"] Squad is null! data=\"\ntap MainMenuHead/Back");
  const auto invite = [&] {
    Player.WaitFor("User/Invite");
    Player.Tap("Online/User");
  };
  // Makes a new squad of two from the lobby and checks both places. It follows each break below,
  // to prove that nothing of the lost squad hinders the next.
  const auto gather = [&] {
    Player.Tap("Lobby/Squad");
    invite();
    bob.Do("tap Invitation/Accept\nsee OpenLobby");
    RunSeconds(0.5f);
    ExpectInSquad({"Ann", "Bob"});
  };
  const auto readThatItIsOver = [&] {
    Player.WaitFor("The connection was lost*");
    Player.Tap("GameErrorPopup/Ok");
  };
  const char* bobReadsThatItIsOver = "see \"The leader has left*\"\ntap GameErrorPopup/Ok";
  // Nothing may be left over on either side: no waiting sign, no second message, and a lobby that
  // can be tapped.
  const auto expectBothInLobby = [&] {
    RunSeconds(0.5f);
    EXPECT_TRUE(Player.CanTap("Lobby/Battle"));
    bob.Do("see Lobby/Battle\ngone WaitingPopup\ngone GameErrorPopup");
  };
  // The server has made a squad that Ann doesn't know of. The second tap must give her a new one.
  Interrupt(ann, Operation::CreateSquad, Lose, [this] { Player.Tap("MakeSquad"); });
  Player.Tap("MakeSquad");

  // The guest: with the invitation before him, while he joins, and as a member.
  invite();
  bob.Do("see Invitation/Accept");
  LoseLink(bobID);
  // An invitation goes with the link of whoever received it, so it has to vanish at once and not
  // run out its time.
  bob.Do("gone Invitation/Accept 1");
  // After Ignore Bob hasn't joined, after Lose he has, without knowing it, and the lost link has
  // taken him out again. Ann must be alone in the squad both times and able to invite him within a
  // second.
  for (const Fault::Kind when : {Ignore, Lose}) {
    Player.WaitFor("User/Invite", 1);
    invite();
    Interrupt(bobID, Operation::JoinSquad, when, [&] { bob.Do("tap Invitation/Accept"); });
    ExpectInSquad({"Ann"});
    bob.Do("see Lobby/Battle");
  }
  invite();
  bob.Do("tap Invitation/Accept\nsee OpenLobby");
  // The server ignores his leaving, yet he is out, because the loss of his link ends his
  // membership. Ann is alone then and can't start.
  Interrupt(bobID, Operation::LeaveSquad, Ignore, [&] { bob.Do("tap Squad/Leave"); });
  bob.Do("see \"The connection was lost*\"\ntap GameErrorPopup/Ok");
  ExpectInSquad({"Ann"});
  EXPECT_FALSE(Player.CanTap("Squad/Start"));

  // The owner: while she invites, chooses, kicks and starts.
  Interrupt(ann, Operation::Invite2Squad, Ignore, invite);
  readThatItIsOver();
  expectBothInLobby();
  gather();
  Player.Tap("Options/Type");
  // The choice of the type is open when the link goes, and stays open under the message. Tapping
  // it afterwards, with no squad behind it, must do nothing but close it.
  LoseLink(ann);
  readThatItIsOver();
  bob.Do(bobReadsThatItIsOver);
  Player.Tap("SelectSquadLobbyTypePopup/Private");
  expectBothInLobby();
  gather();
  Interrupt(ann, Operation::KickFromSquad, Ignore, [this] {
    TapNth("OpenLobby/Place", 1);
    Player.Tap("Actions/Kick");
  });
  readThatItIsOver();
  bob.Do(bobReadsThatItIsOver);
  expectBothInLobby();
  gather();
  Allow("SendOpSquadReady error!");
  Allow("=RoomNotFound");  // the battle server gives the squad up as well
  Interrupt(ann, Operation::ReadyBattleSquad, Ignore, [this] {
    Player.Tap("Squad/Start");
    // The start takes several steps before it comes to the one that is broken, so this one waits
    // longer before the link is cut.
    RunSeconds(5);
  });
  // Two messages are due: first that the start failed, over the loading screen, and in the menu
  // that the squad is lost.
  LookInBothLanguages("SquadStartLost");
  Player.Tap("GameErrorPopup/Ok");
  Player.WaitForScene("Menu");
  readThatItIsOver();
  bob.Do(bobReadsThatItIsOver);
  Player.GoToLobby();
  expectBothInLobby();
  gather();
}

// Neither for the web server nor for a battle server.
TEST_F(TogetherTest, NobodyWaitsForTheStartOfASquadThatIsGone) {
  OtherClient& bob = LaunchAnnAndBob();
  const auto readThatItIsOver = [&] {
    Player.WaitFor("The connection was lost*");
    Player.Tap("GameErrorPopup/Ok");
    bob.Do("see \"The leader has left*\"\ntap GameErrorPopup/Ok");
    RunSeconds(0.5f);
    EXPECT_TRUE(Player.CanTap("Lobby/Squad"));
  };
  FormSquad(bob);
  // The web server refuses each try, so the client is still busy with the start when the link is
  // cut.
  Server.Break("squad/make/", {.What = Fault::Kind::Answer, .Status = 502, .Times = -1});
  Player.Tap("Squad/Start");
  RunSeconds(1);
  LoseLink(LocalUser::UserID());
  readThatItIsOver();

  MendServer();
  Player.Tap("Lobby/Squad");
  Player.WaitFor("User/Invite");
  Player.Tap("Online/User");
  bob.Do("tap Invitation/Accept\nsee OpenLobby");
  Server.Break("battle/230", {.What = Fault::Kind::Ignore, .Times = -1});
  Player.Tap("Squad/Start");
  Player.WaitForScene("LoadingBattle");
  RunSeconds(1);
  CutSocialLink();
  // One second is all it gets: the loss of the squad itself has to end the wait for the battle
  // server, which isn't going to answer.
  Player.WaitFor(engine::Localisation::Translate("Errors/Squad_CantStartBattle"), 1);
  Player.Tap("GameErrorPopup/Ok");
  Player.WaitForScene("Menu");
  readThatItIsOver();
}

TEST_F(TogetherTest, AFullLobbyOfOddNamesStaysReadable) {
  Allow("{[NAME]}");
  // Colours, a name of greatest width, placeholders of the kind that formatting and translation
  // replace, a link tag, and a letter beyond ASCII before a closing tag. The order matters, as
  // later checks pick them by index.
  const std::vector<std::string> names = {ODD_NAME, std::string(16, 'W'), "{0}{[NAME]}[/b]", "[url=x]a[/url]", "Щ[-]"};
  Launch();
  const int self = LocalUser::UserID();
  // A list, because its elements stay where they are when more are added.
  std::list<Companion> guests;
  Player.Tap("Lobby/Friends");
  Player.Tap("Tabs/Requests");
  // One guest after the other: his request is accepted and gone before the next is made, so that
  // Request stands for a single row. The name shown is the one set here, not the Guest one given
  // to the Companion.
  for (const std::string& name : names) {
    NameNewcomers(name);
    guests.emplace_back(Server, Format("Guest{0}", guests.size())).TryAbout(self, Operation::AddFriendRequest);
    Player.WaitForText("Request/Name", name);
    Player.Tap("Request/Accept");
    Player.WaitUntilGone("Request");
  }
  // With a clan of his own the first guest is shown with its tag in squads and ratings, though not
  // in the list of friends checked here.
  guests.front().FoundClan();
  EXPECT_EQ(ReadAll("Online/Friend/Name"), names);
  const auto plain = [](const std::string& text) { return engine::ReplaceAll(text, "\u2060", ""); };

  // He parts with his letter unread, while the question is open whether to remove him.
  guests.back().TryAbout(self, Operation::PrivateChatMessage, {{Key::Message, "Bye"}});
  Player.WaitFor("Tabs/Chat/Badge");
  LookInBothLanguages("OddFriends");
  TapNth("Online/Friend/More", 4);
  Player.WaitForText("Actions/Name", names.back());
  Player.Tap("Actions/Remove");
  EXPECT_THAT(plain(Player.Read("PromptPopup")), HasSubstr("Remove Щ[-] from"));
  LookInBothLanguages("OddRemoval");
  // He ends the friendship himself while the question is open. Yes then concerns someone who is no
  // friend any more; it must do no harm, leave four friends and take the unread mark with him.
  guests.back().TryAbout(self, Operation::RemoveFriend);
  Player.Tap("PromptPopup/Yes");
  Player.WaitUntilGone("Tabs/Chat/Badge");
  guests.pop_back();
  EXPECT_EQ(FriendsManager::Instance().FriendsCount(), 4);

  // What he has begun to write to one of them isn't sent to the next.
  TapNth("Online/Friend", 0);
  Enter("Talk/Message", "Dear");
  EXPECT_THAT(Player.Read("Talk/Message"), HasSubstr("Dear"));
  TapNth("Online/Friend", 1);
  EXPECT_THAT(Player.Read("Talk/Message"), testing::Not(HasSubstr("Dear")));

  Player.Tap("MakeSquad");
  Player.Tap("Options/Type");
  Player.Tap("SelectSquadLobbyTypePopup/Private");
  Player.WaitFor("PrivateLobby");
  // Five names, but the last has gone, so the first four are compared.
  EXPECT_THAT(ReadAll("Online/User/Name"), testing::ElementsAreArray(names.data(), 4));
  for (std::size_t row = 0; row < guests.size(); ++row) {
    TapNth("Online/User", row);
    RunSeconds(0.3f);
  }
  for (Companion& guest : guests) {  // all in the same moment
    guest.Try(Operation::JoinSquad, {{Key::SquadId, SquadController::Instance().CurrentSquad()->ID()}});
  }
  guests.front().Try(Operation::ChatMessageSquad, {{Key::Message, "[00FF00]go[-][s]{1}"}});
  {
    const auto held = Server.Hold();
    // A message from number 77, who is no member. It is shown under the name Player and mustn't
    // upset the chat.
    server::social::Tell(Server.TheWorld(), self, Social::EventCode::ChatMessageSquad, 77,
                         {{Key::SquadId, 1}, {Key::Message, "from nobody"}});
  }
  Player.WaitFor("Player: from nobody");
  const std::string founder = Format("[WLF] {0}", ODD_NAME);
  const std::string chat = plain(Player.Read("Chat/Lines"));
  EXPECT_THAT(chat, HasSubstr(founder + " has joined"));
  EXPECT_THAT(chat, HasSubstr(founder + ": [00FF00]go[-][s]{1}"));
  // The owner and four guests are five, spread as evenly as can be: 3 and 2.
  EXPECT_THAT(ReadAll("Teams/Count"), ElementsAre("3/4", "2/4"));
  LookInBothLanguages("OddTeams");

  // Where all fight against all, the first column fills first, and nobody changes his team.
  Player.Tap("Options/Mode");
  Player.Tap("SelectSquadGameModePopup/Deathmatch");
  Player.Tap("SelectSquadGameModePopup/Select");
  Player.WaitForText("Everybody/Count", "5/8");
  // A column has four places. The owner and the first three guests fill one, and the fourth guest
  // is alone in the other.
  EXPECT_THAT(ReadAll("First/Place/Member"), ElementsAre(LocalUser::Name(), founder, names[1], names[2]));
  EXPECT_THAT(ReadAll("Second/Place/Member"), ElementsAre(names[3]));
  TapNth("First/Place", 1);
  Player.WaitForText("Actions/Name", founder);
  LookInBothLanguages("OddEverybody");
  EXPECT_FALSE(Player.CanTap("Actions/ChangeTeam"));
  // A tap beside the menu closes it.
  Player.Tap("100,300");

  // An open lobby begins without the guests; an owner who kicks himself is out.
  RunSeconds(0.5f);
  Player.Tap("Options/Type");
  Player.Tap("SelectSquadLobbyTypePopup/Open");
  LookInBothLanguages("SquadOpening");
  Player.Tap("PromptPopup/Yes");
  // A private lobby of five becomes an open one of four places, in which just the owner is left,
  // hence the question before it.
  Player.WaitForText("OpenLobby/Count", "1/4");
  Player.Tap("OpenLobby/Place");
  Player.Tap("Actions/Kick");
  Player.Tap("Lobby/Ratings");

  Player.Tap("RatingSelection/Players");
  Player.WaitFor("Rival/Name");
  EXPECT_THAT(ReadAll("Rival/Name"), testing::Contains(founder));
  GameUI::PlayerInfoWindow::Open(guests.front().Id);
  Player.WaitForText("Profile/Name", ODD_NAME);
  LookInBothLanguages("OddProfile");
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("Rival/Name");  // that button no longer leads out of a squad
}

TEST_F(TogetherTest, WhatTheWebServerNeverAnswersEndsItsWait) {
  Launch();
  Companion bob(Server, "Bob");
  Allow("Ajax");
  const Fault down = {.What = Fault::Kind::Answer, .Status = 500, .Times = -1};
  for (const char* path : {"account/searcname/", "pl/i/"}) {
    Server.Break(path, down);
  }

  GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::FindUserPopup);
  Enter("FindUserPopup/Query", "owl");
  Player.Tap("FindUserPopup/Find");
  // While the answer is awaited, the popup can't be closed. It has to be released when the tries
  // are over, or the player would be caught in it.
  EXPECT_FALSE(Player.CanTap("FindUserPopup/Close"));
  Player.WaitUntil([this] { return Player.CanTap("FindUserPopup/Find"); }, "it can be tried again", 60);
  Player.Tap("FindUserPopup/Close");

  // Nothing stays of the profile that was seen before.
  Player.Tap("MainMenuHead/Player");
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("Lobby/Battle");
  GameUI::PlayerInfoWindow::Open(bob.Id);
  LookInBothLanguages("ProfileAwaited");
  Player.WaitUntilGone("WaitingPopup", 60);
  Player.WaitFor("Profile/txtNotLoaded");
  LookInBothLanguages("ProfileMissed");
  Player.Tap("PlayerInfo/Arms");
  for (const char* part : {"Profile", "Arsenal", "Friendship", "Rewards"}) {
    EXPECT_FALSE(Player.Sees(Format("PlayerInfo/{0}", part))) << part;
  }
  Player.Tap("MainMenuHead/Back");

  Player.Tap("Lobby/Friends");
  Enter("SearchPage/Query", "owl");
  Player.Tap("SearchPage/Find");
  Player.WaitUntil([this] { return Player.CanTap("SearchPage/Find"); }, "it can be tried again", 60);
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
  Player.WaitForText("FriendNews/Sheet", "Cay has declined your request OK");
  EXPECT_TRUE(Player.Sees("Friendship/Add"));
  Player.WaitUntilGone("FriendNews/Sheet");
  Player.Tap("Friendship/Add");
  Player.WaitFor("Friendship/Added");
  Player.Tap("MainMenuHead/Home");

  // The second invitation takes the place of the first, and who declines stays where he is.
  for (Companion* owner : {&bob, &cay}) {
    owner->Try(Operation::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
    owner->TryAbout(self, Operation::Invite2Squad);
    Player.WaitFor(owner == &bob ? "Bob invites *" : "Cay invites *");
  }
  // It lies over all other notices, which wait for its end.
  cay.TryAbout(self, Operation::AcceptFriendRequest);
  RunSeconds(1);
  EXPECT_FALSE(Player.Sees("FriendNews/Sheet"));
  Player.Tap("Invitation/Decline");
  Player.WaitForText("FriendNews/Sheet", "Cay is your friend now OK");
  bob.TryAbout(self, Operation::Invite2Squad);
  Player.WaitFor("Bob invites *");
  // The invitation covers the news for three seconds, and the news is there again afterwards:
  // being covered doesn't use it up.
  RunSeconds(3);
  Player.Tap("Invitation/Decline");
  Player.WaitForText("FriendNews/Sheet", "Cay is your friend now OK");
  EXPECT_TRUE(Player.CanTap("Lobby/Battle"));
  cay.TryAbout(self, Operation::RemoveFriend);

  // A guest may change nothing, and leaves one squad for the next.
  for (Companion* owner : {&bob, &cay}) {
    owner->TryAbout(self, Operation::Invite2Squad);
    RunSeconds(1);
    Player.Tap("Invitation/Accept");
    Player.WaitForText("OpenLobby/Place", owner == &bob ? "Bob" : "Cay");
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
  // The first clan found is Bob's, and asking to enter is enough to be let in. Bob is thereby in
  // the clan before he is a friend.
  ClansAjaxManager::Instance().SearchClan("wol", 0, ClansLogic::ClanAccessType::Any, [](const auto& clans) {
    ClanManagerWrapper::SendEntranceRequest(clans->at(0), nullptr);
  });
  Player.WaitFor("You have joined the clan");
  LookInBothLanguages("ClanNews");
  Player.WaitForText("Online/User", "Bob Online");
  bob.TryAbout(self, Operation::AddFriendRequest);
  // Asks the manager, since the request makes its way here while other notices may be on the
  // screen.
  Player.WaitUntil([&] { return FriendsManager::Instance().HaveInboxRequest(bob.Id); }, "Bob has asked");

  // With the squad its invitation goes. Who accepts it at that moment leaves his own for one that is gone by then.
  bob.TryAbout(self, Operation::Invite2Squad);
  Player.WaitFor("Bob invites *");
  bob.Try(Operation::LeaveSquad);
  Player.WaitUntilGone("Invitation/Accept", 3);
  // Joins by number, as the button has vanished with the invitation. The error must leave him in
  // no squad at all, since he gave up his own for it.
  SquadController::Instance().JoinSquad(1, nullptr);
  Player.WaitFor("Errors/Social_SquadNotExist");
  Player.Tap("GameErrorPopup/Ok");
  Player.Tap("Lobby/Friends");
  EXPECT_EQ(SquadController::Instance().CurrentSquad(), nullptr);
  Player.Tap("Tabs/Requests");
  Player.Tap("Request/Accept");
  Player.WaitFor("Online/Friend");
  Player.Tap("MakeSquad");
  Player.WaitForText("Online/Count", "(1)");
  bob.Change("remove/&uid=" + std::to_string(self), Clan::OperationCode::Remove);
  Player.WaitFor("You were removed from the clan");
}

TEST_F(TogetherTest, AnInvitationDuringABattleIsShownInTheLobbyIfItStillStands) {
  Launch();
  NameNewcomers("Bob");
  Companion bob(Server, "Bob");
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  const auto invite = [&] {
    bob.Try(Operation::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
    bob.TryAbout(LocalUser::UserID(), Operation::Invite2Squad);
  };
  const auto leave = [&] {
    // These taps don't wait for the lobby, because the invitation may lie over it when it appears.
    for (const char* step : {"Menu", "Battlescreens/btnLeave", "Popups/btnLeaveBattle"}) {
      Player.Tap(step);
    }
  };
  invite();
  leave();
  Player.WaitFor("Bob invites *", 30);
  EXPECT_FALSE(Player.CanTap("Lobby/Battle"));
  bob.Try(Operation::LeaveSquad);
  // The owner dissolves his squad, and the open invitation has to go soon after.
  Player.WaitUntilGone("Invitation/Accept", 3);

  Player.GoToLobby();
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  invite();
  // Withdrawn while the battle is still on, so there is nothing to show when the player comes
  // back.
  bob.Try(Operation::LeaveSquad);
  leave();
  using Notices = GameUI::TopHoverNotifications::SquadTopHoverNotificationsManager;
  // Before the lobby can show notices at all, the check below would pass without proving anything.
  Player.WaitUntil([] { return bool(engine::Object::FindFirst<Notices>()); }, "the lobby shows notices");
  RunSeconds(1);
  EXPECT_FALSE(Player.Sees("Invitation/Accept"));
}

TEST_F(TogetherTest, TheProfileTellsAndIsAdorned) {
  ChangeNewcomer([](server::Player& player) {
    // Worked out from these: one win in three battles is 33%, two headshots in seven kills are
    // 28.57, shown as 28% without rounding up. No deaths are given, and seven kills without one
    // read as 7.0, not as a division by zero.
    player["statistics"] = {{"k", 7}, {"hs", 2}, {"w", 1}, {"l", 2}};
    const auto entry = [](int kills, int hits) { return Json{{"wid", 41}, {"k", kills}, {"hi", hits}, {"sh", 10}}; };
    // Two entries for one weapon have to become one row: 3 and 5 hits of 10 shots each are 8 of
    // 20, or 40%.
    player["weaponStatistics"] = {entry(4, 3), entry(3, 5)};
    player["info"]["fcn"] = 1;
    player["achievements"] = Json::array({{{"i", 27}, {"v", 1000}, {"c", true}, {"r", false}}});
  });
  KeepNewsAway();
  LaunchWithNews();
  Player.GoToLobby();
  // Returns a copy of the data, so it can be read after the hold has ended.
  const auto onServer = [this] {
    const auto held = Server.Hold();
    return (*Server.TheWorld().Find(LocalUser::UserID()))["info"];
  };
  {
    // Only the web server counts these of a battle.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(LocalUser::UserID()))["statistics"].update({{"ka", 5}, {"mpo", 165}});
  }
  Player.Tap("MainMenuHead/Player");
  // These numbers were changed on the server after the launch, so they show that opening the
  // profile asks for them anew.
  Player.WaitForText("Assists/Value", "5");
  EXPECT_EQ(Player.Read("BestScore/Value"), "165");
  EXPECT_EQ(Player.Read("Ratio/Value"), "7.0");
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

  // The choice is checked after leaving the page. Card3 can be tapped but isn't owned, so Card1
  // has to remain.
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
  Enter("ChangeNamePopup/Name", "Hazel\n");
  // The refusal is written into the field itself, in place of the name. Tapping the field for the
  // next name clears it.
  Player.WaitForText("ChangeNamePopup/Name", "USER_NAME_EXISTS");
  EXPECT_FALSE(Player.CanTap("ChangeNamePopup/Free"));
  Enter("ChangeNamePopup/Name", "Walnut");
  Player.Tap("ChangeNamePopup/Free");
  Player.WaitForText("Profile/Name", "Walnut");
  Player.Tap("Profile/Rename");
  Enter("ChangeNamePopup/Name", ODD_NAME);
  LookInBothLanguages("Rename");
  // The first change was free, this one is paid for. The name goes to the server as it was typed,
  // with its markup.
  Player.Tap("ChangeNamePopup/Paid");
  Player.WaitForText("Profile/Name", ODD_NAME);
  EXPECT_EQ(onServer()["un"], ODD_NAME);
  LookInBothLanguages("Profile");
}

TEST_F(TogetherTest, WhatIsAboveHisLevelIsLockedAndANewCardIsMarkedOnce) {
  // The newcomer has level 6, one too low for clans. The map needs 9 and is still locked after his
  // level is raised to 7 below.
  Server.Set("settings/level to join a clan=7");
  Server.Set("maps/1/level=9");
  Launch();
  Player.Tap("Lobby/Ratings");
  Player.WaitForText("Clans/Locked", "Level 7");
  LookInBothLanguages("RatingsLocked");
  EXPECT_FALSE(Player.CanTap("RatingSelection/Clans"));
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Lobby/Friends");
  Player.WaitFor("MakeSquad");
  RunSeconds(1);
  EXPECT_FALSE(Player.CanTap("MakeSquad"));
  Player.Tap("MainMenuHead/Back");

  Inventory::Instance().AddCard(2, true);
  Player.Tap("MainMenuHead/Player");
  // The first visit sees the mark on the picture and on the card, and looking at the cards clears
  // both for the second.
  for (const bool isNew : {true, false}) {
    Player.WaitFor("Profile/CardPicture");
    RunSeconds(1);
    EXPECT_EQ(Player.Sees("CardPicture/Badge"), isNew);
    Player.Tap("Profile/CardPicture");
    Player.WaitFor("ChangeCard/Card2");
    EXPECT_EQ(Player.Sees("Card2/New"), isNew);
    Player.Tap("MainMenuHead/Back");
  }

  // Enough for a squad, and the window is opened directly.
  LocalUser::SetLevel(7);
  GameUI::SquadWindow::Open();
  Player.Tap("Options/Map");
  Player.WaitForText("Map/Locked", "From level 9");
  LookInBothLanguages("MapLocked");
  // The second map is the locked one. Tapping it changes nothing, so the option still reads Any
  // map after closing.
  TapNth("SelectSquadMapPopup/Map", 1);
  RunSeconds(0.5f);
  Player.Tap("SelectSquadMapPopup/Close");
  Player.WaitForText("Options/Map", "Map Any map");
}

TEST_F(TogetherTest, TheLeaguesLeadToTheirPlayers) {
  Launch();
  Player.Tap("Lobby/Ratings");
  LookInBothLanguages("Ratings");
  ExpectComplaint("CurrentUser is null!");
  // An answer that can't be read gives an empty league. Going back and in again must load it
  // afresh and not keep the emptiness.
  Server.Break("stats/league/", {.What = Fault::Kind::Answer, .Text = "<html>"});
  Player.Tap("RatingSelection/Players");
  Player.WaitFor("Leagues/txtNobody");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("RatingSelection/Players");
  Player.WaitForText("Own/Name", LocalUser::Name());
  // The sixth choice is the highest league. It has no upper bound, so its span ends in a plus.
  TapNth("Leagues/Choice", 5);
  Player.WaitForText("Rival/Name", "Anouk");
  EXPECT_THAT(Player.Read("League/Span"), testing::EndsWith("+"));
  LookInBothLanguages("Leagues");
  Player.Tap("Rival/More");
  LookInBothLanguages("LeagueActions");
  EXPECT_FALSE(Player.CanTap("LeagueUserActionPopup/Add"));
  Player.Tap("LeagueUserActionPopup/Profile");
  Player.WaitForText("Profile/Name", "Anouk");
  LookInBothLanguages("Stranger");
  EXPECT_TRUE(Player.CanTap("Friendship/Add"));
  // On a stranger's profile, nothing that would change it can be tapped.
  EXPECT_FALSE(Player.CanTap("Profile/CardPicture") || Player.CanTap("Profile/Rename") ||
               Player.CanTap("Profile/ChangeMedals"));
  EXPECT_EQ(Player.Read("Won/Value"), "50%");
  Player.Tap("MainMenuHead/Back");
  Player.WaitForText("Rival/Name", "Anouk");
}

}  // namespace
}  // namespace test
