// The clan screens, played by taps: beside another real client, or beside players who are only links.
#include "boot/CustomSceneManager.h"
#include "data/catalogue/Blueprint.h"
#include "economy/ShopManager.h"
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "network/realtime/ConnectionManager.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "tests/support/Companion.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/PopupManager.h"

// Runs the game until it holds.
#define AWAIT(...) Player.WaitUntil([&]() -> bool { return __VA_ARGS__; }, #__VA_ARGS__)

namespace test {
namespace {

using server::Fault;
using testing::HasSubstr;
using enum UserOnlineStatus;
using Change = Clan::OperationCode;

// Gives the tests their steps. The player acts through taps, the others through companions or a
// second client, and the server's world is read or changed under Hold(). Two states need to be
// told apart throughout: being connected to the clan server, and being in the clan's room, which
// comes later.
class ClanScreensTest : public GameTest {
 protected:
  // Level 6 matters to the tests of entry rules, which ask for 7 and then for 6. The credits pay
  // for a clan, which costs 3,000.
  ClanScreensTest() : GameTest({.Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    // CutLink() makes the server end the link, which the client reports as this complaint.
    Allow("StatusCode: DisconnectByServer");
    Allow("Could not parse error SYSTEM_ERROR");  // the refusal of a broken request
  }
  // The tests start with a link that stands, because CutLink() needs one to cut.
  void SetUp() override {
    Launch();
    AWAIT(Link().IsConnected());
  }

  static ClanNetworkManager& Link() { return ConnectionManager::ClanNetworkManager(); }
  // A reference to the user's own pointer, so it follows him when he joins or leaves; it is empty
  // while he has no clan.
  static const ClansLogic::ClanPtr& Ours() { return LocalUser::Clan(); }
  // A piece to be joined to a request: for user 7, "remove/" + Me() gives "remove/&uid=7".
  static std::string Me() { return "&uid=" + std::to_string(LocalUser::UserID()); }
  // Holds for a waiting popup too, so waiting until it is false also waits for an answer that is
  // still awaited.
  static bool HasPopup() { return GameUI::PopupManager::Instance()->IsAnyPopupOpen(); }

  // The screen gets 0.6 seconds to come to rest before the pictures are taken.
  void Look(const std::string& name) {
    RunSeconds(0.6f);
    Screenshots("clan_" + name);
  }
  // Sends nothing by itself: the text must end with a line break to be sent, and a tab leads to
  // the next field.
  void Enter(std::string_view field, const std::string& text) {
    Player.Tap(field);
    Player.Type(text);
  }
  void Say(const std::string& text) { Enter("ChatPage/Write", text + "\n"); }
  // Starts in the lobby and ends in the chat of the new clan, with all popups closed.
  void Found(const std::string& name, const std::string& tag) {
    Player.Tap("Lobby/Clans");
    Player.Tap("ClanSearch/Create");
    Enter("ClanCreatePopup/Name", name + "\t" + tag + "\n");
    Player.WaitFor("ChatPage");
    AWAIT(!HasPopup());
  }
  // From the clan's window, and back to its members.
  void AdmitByRequest() {
    Player.Tap("Clan/Tabs/Members");
    Player.Tap("MembersPage/Manage");
    Player.Tap("ClanSettings/Type/Change");
    Look("chooser");
    // Holds for a clan that has just been founded, which is open; a clan with another rule would
    // fail here.
    EXPECT_TRUE(Player.Sees("Chooser/Open/Selected"));
    EXPECT_FALSE(Player.Sees("Chooser/ByInvite/Selected"));
    Player.Tap("ClanSettings/Chooser/ByInvite");
    Look("settings");
    // The chosen rule is sent when the settings are left, so the clan can't change before this
    // tap.
    Player.Tap("MainMenuHead/Back");
    Player.WaitFor("MembersPage");
    AWAIT(Ours()->ClanAccessType() == ClansLogic::ClanAccessType::ByInvite);
  }
  void OpenTopList() {
    Player.Tap("Lobby/Ratings");
    Player.Tap("RatingSelection/Clans");
  }
  // Needs an open clan with its founder alone in it and online: the wait ends at exactly two
  // members online.
  void JoinTheFirstClan() {
    OpenTopList();
    Player.Tap("Top/Enter");
    Player.WaitFor("ChatPage");
    AWAIT(!HasPopup() && Ours()->GetOnlineMembersCount() == 2);
  }
  // The reference stays good for the whole test, however many companions follow, because a list
  // doesn't move its elements.
  Companion& Meet(const std::string& device) { return _companions.emplace_back(Server, device); }
  // The founder of the first clan, with the player in it.
  Companion& JoinWhoAsksForBlueprints() {
    Companion& founder = Meet("Bob");
    founder.FoundClan();
    JoinTheFirstClan();
    founder.Change("rbp/&bid=1", Change::BlueprintRequest);
    Player.WaitFor("Entries/Request");
    return founder;
  }
  // He and another member want one each. Nothing stands between their requests: times are whole seconds.
  void JoinTwoWhoAskForABlueprint() {
    // With one blueprint to a request the first gift fills it and it disappears, so the other
    // request moves up to where the finger is.
    Server.Set("settings/blueprints in a request=1");
    Companion& founder = Meet("Bob");
    founder.FoundClan();
    JoinTheFirstClan();
    Companion& other = Meet("Ann");
    other.Change("joinm/", Change::Join);
    AWAIT(Ours()->Members().size() == 3);
    // Puts Ann's joining into an earlier second than both requests, so that its line can't be
    // sorted between them.
    RunSeconds(1);
    founder.Change("rbp/&bid=1", Change::BlueprintRequest);
    other.Change("rbp/&bid=1", Change::BlueprintRequest);
    AWAIT(ReadAll("Entries/Request").size() == 2);
  }
  // The founder again, in whose clan the player asks. By the end no event of before is in doubt.
  Companion& AskOneForBlueprints() {
    Companion& founder = Meet("Bob");
    founder.FoundClan();
    JoinTheFirstClan();
    Player.Tap("ChatPage/Ask");
    Player.Tap("Cells/Blueprint");
    Player.WaitFor("Entries/Request");
    AWAIT(!HasPopup());
    RunSeconds(15);
    return founder;
  }
  // Applying takes two steps: the web server notes the request and returns its text, and that text
  // is then sent through the link to tell the clan. The Get() stands in the arguments and so is
  // finished before the sending.
  static void Apply(Companion& who) {
    who.Clan->Peer.Send(Change::AddInvite, {{1, 1}, {2, who.Get("clan/addinvite/&cid=1")["req"].get<std::string>()}});
  }
  // Ends the link from the server's side and returns when the client has noticed. It needs a
  // standing link, since at(0) throws without one. The client connects again by itself, so what
  // has to happen without a link must follow at once.
  void CutLink() {
    {
      // Released before the wait, during which the server has to go on working.
      const auto held = Server.Hold();
      Server.TheWorld().Links("clan", LocalUser::UserID()).at(0)->Disconnect();
    }
    AWAIT(!Link().IsConnected());
    if (Ours()) {
      // Without this the old state would still say online, and AwaitLink() would end before he is
      // back in the room.
      LocalUser::ClanMember()->ForgetState();  // he is online again once he is back in the room
    }
  }
  // A connected link is not enough, because messages are refused until he is in the room; his own
  // state tells when he is.
  void AwaitLink() { AWAIT(Link().IsConnected() && Ours() && LocalUser::ClanMember()->OnlineStatus() == Online); }
  // The first clan, as the server keeps it.
  server::Json Kept() {
    const auto held = Server.Hold();
    return Server.TheWorld().Clans["1"];
  }
  // Changes the server's clan without telling anybody. The client sees it when it reads the clan
  // anew, for instance after CutLink().
  void Alter(const std::function<void(server::Json& clan)>& change) {
    const auto held = Server.Hold();
    change(Server.TheWorld().Clans["1"]);
  }

 private:
  // A list and not a vector, because the tests keep references to companions while more are added.
  std::list<Companion> _companions;
};

// Loses a line in three ways: the link is gone when he sends, the link is back but he isn't in the
// room yet, and the server doesn't answer what was sent.
TEST_F(ClanScreensTest, ALineThatGotLostWaitsInTheKeyboard) {
  Allow("Unprocessed operation=ChatMsg");  // the refusal of who isn't in the room
  // Types no more than "!" and sends. The line can appear with that mark at its end only if its
  // text was still in the keyboard.
  const auto sendAgain = [this](const std::string& line) {
    AwaitLink();
    Player.Tap("ChatPage/Write");
    Player.Type("!\n");
    Player.WaitFor(line + "!");
  };
  Found("Wolves", "WLF");
  // Typed without a line break, so it isn't sent before the link is cut.
  Enter("ChatPage/Write", "We meet at eight");
  CutLink();
  Player.Type("\n");
  sendAgain("We meet at eight");

  // The clan is read before its room is entered. Slowing that reading by a second opens a gap in
  // which the link stands and a message is still refused.
  Server.Break("clan/i/", {.What = Fault::Kind::Delay, .Milliseconds = 1000});
  CutLink();
  AWAIT(Link().IsConnected());
  Say("I bring cake");  // he isn't in the room yet
  sendAgain("I bring cake");

  // Faults on the clan link are named by the number of the operation, those on web requests by the
  // start of their address.
  Server.Break(Format("clan/{0}", static_cast<int>(Change::ChatMsg)), {.What = Fault::Kind::Ignore});
  Say("And tea");  // into a link that is dead already
  CutLink();
  sendAgain("And tea");
  // Three lines were written, and each may stand there once, neither lost nor doubled.
  EXPECT_EQ(ReadAll("Entries/Own").size(), 3u);
}

// Two real clients go through the whole life of a clan together, so each step is checked on both
// screens. Both are restarted in the middle, to show that the server keeps what they saw.
TEST_F(ClanScreensTest, OneFoundsItTheOtherAppliesTalksTradesRisesAndLeaves) {
  OtherClient& other = LaunchOther();
  Found("Wolves", "WLF");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "[WLF] WOLVES");
  Look("empty_chat");
  // A new clan is open and would take the other one in at once; by this rule he has to apply.
  AdmitByRequest();

  other.Do(R"(tap Lobby/Clans
              tap SearchPage/Type
              wait 0.5
              tap ClanSearch/Chooser/Any
              tap SearchPage/Query
              type wol\n
              tap "[WLF] Wolves"
              see "Members: 1/*"
              tap ClanInfo/Apply
              tap Gui/btnOk)");
  EXPECT_EQ(Player.Read("MembersPage/Requests/Count"), "1");
  Player.Tap("MembersPage/Requests");
  // Read before he is accepted, because his row then disappears. The name finds him later among
  // the members and in the chat.
  const std::string his = Player.Read("Applicant/Name");
  Player.Tap("Applicant/Accept");
  Player.WaitFor("Clans/txtNoRequests");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("ChatPage/Joined");

  other.Do("see \"[WLF] Wolves\"\ntap ChatPage/Write\ntype \"hello [FF0000]all[-]\\n\"\nsee Entries/Own");
  // Marks for colours in a player's text must stay visible as he typed them.
  EXPECT_EQ(Player.Read("Entries/Other/Words"), "hello [FF0000]all[-]");
  Say("welcome");
  other.Do("see welcome\ntap ChatPage/Ask\ntap Cells/Blueprint\nsee ChatPage/Wait\nsee 0/*");
  // His is the one request there is, and its model is this player's own blueprint, so the count is
  // what he himself has.
  const Blueprint& blueprint = *Ours()->BlueprintsRequests().begin()->second->BlueprintModel();
  const int owned = blueprint.CurrentCount();
  Player.Tap("Request/Donate");
  AWAIT(blueprint.CurrentCount() == owned - 1);
  const std::string collected = Player.Read("Request/Collected");
  EXPECT_THAT(collected, testing::StartsWith("1/"));
  // Both started with the same stock, so after the gift the other one has owned + 1 and this
  // player owned - 1.
  other.Do(Format("see \"{0}\"\nsee \"You have {1}\"", collected, owned + 1));
  Look("chat");

  Player.Tap("Clan/Tabs/Members");
  Player.Tap(his);
  Look("options");
  Player.Tap("ClanMemberOptionsPopup/Raise");
  Player.WaitFor("Clans/MemberAccessLevel_Moder");
  other.Do("tap Clan/Tabs/Members\nsee Officer\nsee MembersPage/Requests\ngone MembersPage/Manage\nsee \"2/2 online\"");
  Look("members");

  // Kept from before the restart and compared afterwards, once for each of the two restarts.
  const std::string members = Player.Read("MembersPage/Info");
  Allow("RestartGame");
  CustomSceneManager::Instance().RestartGame(false, "test");
  Player.WaitUntilGone("MembersPage");
  Player.WaitFor("Lobby/Clans", 60);
  Player.GoToLobby();
  Player.Tap("Lobby/Clans");
  EXPECT_EQ(Player.Read("Request/Collected"), collected);
  Player.Tap("Clan/Tabs/Members");
  AWAIT(Player.Read("MembersPage/Info") == members);

  OtherClient& again = Relaunch(other);
  again.Do(Format(R"(lobby
                     tap Lobby/Clans
                     see "[WLF] Wolves"
                     see "{0}"
                     see "You have {1}"
                     see ChatPage/Wait
                     tap Clan/Tabs/Members
                     see "{2}"
                     see Officer
                     see MembersPage/Requests
                     see "2/2 online")",
                  collected, owned + 1, LocalUser::Name()));
  AWAIT(Player.Read("MembersPage/Info") == members);

  again.Do("tap MembersPage/Leave\ntap PromptPopup/Yes\nsee Lobby/Clans");
  AWAIT(ReadAll("MembersPage/Member").size() == 1);
  Player.Tap("Clan/Tabs/Chat");
  EXPECT_THAT(Player.Read("Entries/Left"), HasSubstr(his));
  // The request leaves the chat together with the one who made it.
  EXPECT_FALSE(Player.Sees("Entries/Request"));
}

TEST_F(ClanScreensTest, TextsAreCheckedPaidForAndShownAsTheyAre) {
  // Takes the name Wolves and the tag WLF, so that both can be refused as used further down.
  Meet("Bob").FoundClan();
  Player.Tap("Lobby/Clans");
  Player.WaitFor("[WLF] Wolves");
  Look("search");
  Player.Tap("[WLF] Wolves");
  Player.WaitFor("ClanInfo/Member");
  Look("info");
  Player.Tap("MainMenuHead/Back");

  Player.Tap("ClanSearch/Create");
  const int credits = LocalUser::VCur();
  // Tries to found a clan and returns the reason shown at the expected field. Both values are set
  // whole, so nothing of the attempt before remains.
  const auto refuses = [&](const std::string& name, const std::string& tag, const std::string& field) {
    for (const auto& [input, text] : {std::pair("ClanCreatePopup/Name", name), {"ClanCreatePopup/Tag", tag}}) {
      client::Sight::Find(input)->Get<engine::TextInput>()->SetValue(text);
    }
    Player.Tap("ClanCreatePopup/Buy");
    const std::string reason = Player.Read(field + "Error/Reason");
    // One reason at a time: that of the attempt before must be gone, also from the other field.
    EXPECT_EQ(ReadAll("ClanCreatePopup/Reason").size(), 1u);
    return reason;
  };
  const auto term = [](const char* state) {
    return engine::Localisation::Translate(Format("Clans/requestState_{0}", state));
  };
  EXPECT_EQ(refuses("Ab", "ABC", "Name"), term("InvalidNameLength"));
  // The reason ends with the characters that aren't allowed, in the order in which they were
  // typed; A and b are left out.
  EXPECT_THAT(refuses("A#!b[", "ABC", "Name"), testing::EndsWith(" #!["));
  Look("create");
  EXPECT_EQ(refuses("Bears", "B", "Tag"), term("InvalidTagLength"));
  EXPECT_EQ(refuses("Wolves", "ABC", "Name"), term("NameAlreadyExists"));
  EXPECT_EQ(refuses("Bears", "WLF", "Tag"), term("TagAlredyExists"));
  // A server may know more forbidden names, and doesn't tell why.
  Server.Break("clan/create/", {.Code = static_cast<int>(ErrorInfo::CODE::CLAN_NAME)});
  EXPECT_EQ(refuses("Bears", "BRS", "Name"), "A name may hold only letters, digits, spaces, - and _.");
  // None of the refused attempts may have cost anything.
  EXPECT_EQ(LocalUser::VCur(), credits);
  Player.Tap("ClanCreatePopup/Close");
  Player.Tap("MainMenuHead/Back");
  Found("Bears", "BRS");
  EXPECT_EQ(LocalUser::VCur(), credits - 3'000);

  // A rule that is chosen outlasts the changes of the texts, and is sent on closing.
  Player.Tap("Clan/Tabs/Members");
  Player.Tap("MembersPage/Manage");
  // From 0 the step to the left leads round to the highest value, shown as 500 000 after closing.
  // Until then the clan itself stays at 0, as is checked before he leaves the settings.
  Player.Tap("ClanSettings/MinTrophies/Left");
  Player.Tap("ClanSettings/Name/Change");
  // Sixteen wide letters, and four for the tag, to see in the pictures whether the screens have
  // room for them.
  Enter("ClanChangeNameTagPopup/Name", "WWWWWWWWWWWWWWWW");
  Enter("ClanChangeNameTagPopup/Tag", "WWWW");
  Look("rename");
  Player.Tap("ClanChangeNameTagPopup/Buy");
  Player.WaitFor("WWWWWWWWWWWWWWWW");
  Allow("{[name]}");  // a player may write so
  // The text comes to 27 + 233 = 260 characters. The colour marks and the braces must be shown as
  // written and not be filled in or interpreted.
  const std::string description = "[FF0000]We[-] {[name]} {0} " + std::string(233, 'W');
  Player.Tap("ClanSettings/Description/Change");
  Enter("ClanChangeDescriptionPopup/Description", description);
  Look("description");
  Player.Tap("ClanChangeDescriptionPopup/Save");
  AWAIT(!HasPopup() && Player.Read("ClanSettings/Description/Value") == description);
  // The second saving fails; the description that was saved before has to remain.
  Server.Break("clan/cdesc/", {});
  Player.Tap("ClanSettings/Description/Change");
  Player.Tap("ClanChangeDescriptionPopup/Save");
  Player.Tap("Gui/btnOk");
  EXPECT_EQ(Ours()->MinUserTropiesToEnterClan(), 0);
  Player.Tap("MainMenuHead/Back");
  AWAIT(Player.Read("MembersPage/MinTrophies/Value") == "500 000");
  EXPECT_EQ(Player.Read("MembersPage/Description"), description);
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "[WWWW] WWWWWWWWWWWWWWWW");
  Look("long_texts");
}

TEST_F(ClanScreensTest, RequestsAreAnsweredOneByOneAndAllAtOnce) {
  Found("Wolves", "WLF");
  AdmitByRequest();
  Player.Tap("MembersPage/Requests");
  Player.WaitFor("Clans/txtNoRequests");
  for (std::size_t count = 1; const char* device : {"Ann", "Bob", "Cid", "Dan"}) {
    Companion& applicant = Meet(device);
    {
      // The name is changed on the server before he applies, so that the request already carries
      // it with its marks.
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(applicant.Id))["info"]["un"] = Format("[FF0000]{0}[-][s]", device);
    }
    Apply(applicant);
    AWAIT(ReadAll("Applicant").size() == count);
    ++count;
    // More than a second between two applicants gives each a time of its own, since times are
    // whole seconds. The newest then surely stands on top, which is Dan.
    RunSeconds(1.1f);
  }
  EXPECT_EQ(Player.Read("Applicant/Name"), "[FF0000]Dan[-][s]");
  Look("requests");
  TapTwice("Applicant/Reject");  // by then another one stands there
  RunSeconds(1);
  // One of four is gone: the second tap must not have rejected the applicant who moved up.
  EXPECT_EQ(ReadAll("Applicant").size(), 3u);

  Companion& founder = Meet("Eve");
  Apply(founder);
  AWAIT(ReadAll("Applicant").size() == 4);
  // The server says that Eve has found another clan. Her request is then of no use and leaves the
  // list, though she wasn't accepted.
  Server.Break("clan/accept/", {.Code = static_cast<int>(ErrorInfo::CODE::CLAN_ALREADY_IN_CLAN)});
  Player.Tap("Applicant/Accept");
  Player.WaitFor("Clans/txtUserAlreadyInOtherClanRequestResponseText");
  Player.Tap("Gui/btnOk");
  AWAIT(ReadAll("Applicant").size() == 3);

  Player.Tap("ClanRequests/RejectAll");
  Player.Tap("PromptPopup/No");
  // One of the three acceptances fails, so two get in, which makes three members with the leader,
  // and one applicant is left over.
  Server.Break("clan/accept/", {});
  Player.Tap("ClanRequests/AcceptAll");
  Player.Tap("PromptPopup/Yes");
  AWAIT(Ours()->MembersCount() == 3 && !HasPopup());
  EXPECT_EQ(ReadAll("Applicant").size(), 1u);
  Player.Tap("ClanRequests/RejectAll");
  Player.Tap("PromptPopup/Yes");
  Player.WaitFor("Clans/txtNoRequests");

  // The leader stands first, and can do nothing to himself.
  Player.Tap("MainMenuHead/Back");
  Player.Tap("MembersPage/Member");
  EXPECT_EQ(Player.Read("ClanMemberOptionsPopup/Name"), LocalUser::Name());
  for (const char* button : {"Befriend", "Raise", "Lower", "Exclude"}) {
    EXPECT_FALSE(Player.Sees(Format("ClanMemberOptionsPopup/{0}", button))) << button;
  }
  Player.Tap("ClanMemberOptionsPopup/Close");
  const std::string last = ReadAll("MembersPage/Member/Name").back();
  EXPECT_EQ(last, "[FF0000]Cid[-][s]");
  Player.Tap(last);
  Player.Tap("ClanMemberOptionsPopup/Befriend");
  // Waits until the friend request is known to the client, because only then may the button be
  // missing when the popup is opened again.
  AWAIT(std::ranges::any_of(Ours()->Members(), [&](const auto& member) {
    return member.second->Name() == last && !FriendsManager::Instance().CanSendFriendRequest(member.first);
  }));
  Player.Tap(last);
  EXPECT_FALSE(Player.Sees("ClanMemberOptionsPopup/Befriend"));
  Player.Tap("ClanMemberOptionsPopup/Exclude");
  EXPECT_THAT(Player.Read("PromptPopup"), HasSubstr("FF0000]"));
  Player.Tap("PromptPopup/Yes");
  AWAIT(ReadAll("MembersPage/Member").size() == 2 && !HasPopup());
  Player.Tap("Clan/Tabs/Chat");
  // Both who were accepted keep their line about joining, even after one of them was removed.
  EXPECT_EQ(ReadAll("Entries/Joined").size(), 2u);
  EXPECT_EQ(Player.Read("Entries/Excluded"), LocalUser::Name() + " removes " + last);
}

TEST_F(ClanScreensTest, TheChatFollowsOnlyWhoReadsItsEnd) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  // Waits until the line exists in the list, not until it can be seen: it may be scrolled out of
  // view, which some of the checks are about.
  const auto hear = [&](const std::string& text) {
    bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, text}});
    AWAIT(!client::Sight::Matches(text).empty());
    RunSeconds(1);
  };
  // Comes first, so that the lines after it push it out at the top, where a marker then counts it.
  bob.Change("rbp/&bid=1", Change::BlueprintRequest);
  RunSeconds(1);
  for (int line = 0; line < 7; ++line) {
    hear(Format("line {0}", line));
  }
  hear(std::string(500, 'W'));
  // He is at the end of the chat and follows it, so nothing new is hidden from him.
  EXPECT_FALSE(Player.Sees("Markers/Newest"));
  EXPECT_EQ(Player.Read("Markers/Above"), "1");
  Look("long_chat");

  // Scrolls away from the end. From now on a new line must not pull him back.
  Player.Drag("ChatPage/Entries", {0, -250}, 1);
  hear("are you there?");
  EXPECT_FALSE(Player.Sees("are you there?"));
  Look("scrolled_chat");
  Player.Tap("Markers/Newest");
  Player.WaitUntilGone("Markers/Newest");
  Player.Drag("ChatPage/Entries", {0, -250}, 1);
  Player.WaitFor("Markers/Newest");
  // Writing something himself leads him to the end again, without a tap on the marker.
  Say("yes");
  Player.WaitUntilGone("Markers/Newest");

  // What he misses is counted, and he comes back to it.
  Player.Tap("Clan/Tabs/Members");
  // Sent while he looks at the members, so it is counted on the tab of the chat.
  bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, "good"}});
  EXPECT_EQ(Player.Read("Clan/Tabs/Chat/Count"), "1");
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("good");
  EXPECT_FALSE(Player.Sees("Markers/Newest") || Player.Sees("Clan/Tabs/Chat/Count"));

  Player.Tap("ChatPage/Ask");
  Look("ask");
  Player.Tap("Cells/Blueprint");
  AWAIT(ReadAll("Entries/Request").size() == 2 && Player.Sees("ChatPage/Wait"));
  Look("asked");
  EXPECT_FALSE(Player.CanTap("Request/Donate"));  // his own one; Bob's is out of sight
  Player.Tap("MainMenuHead/Home");
  Player.WaitFor("Lobby/Clans");
  EXPECT_FALSE(Player.Sees("Lobby/Clans/Badge")) << "He has read it all";
}

TEST_F(ClanScreensTest, WhoWritesWithoutEndLeavesTheOthersTheirGameAndTheirPlace) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  bob.Change("rbp/&bid=1", Change::BlueprintRequest);
  // Sends a run of numbered lines and waits for the last one in the clan's own data. The second
  // after that lets the list catch up with it.
  const auto write = [&](int first, int last) {
    for (int line = first; line <= last; ++line) {
      bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, Format("line {0}", line)}});
    }
    const auto& said = Ours()->ChatMessages();
    AWAIT(said.contains(bob.Id) && said.at(bob.Id).back()->MessageText == Format("line {0}", last));
    RunSeconds(1);
  };
  write(1, 100);
  EXPECT_TRUE(Player.Sees("line 100"));
  Player.Drag("ChatPage/Entries", {0, -250}, 1);
  RunSeconds(1);
  // The height of a line he is reading. It has to stay the same while lines are added below and
  // removed above.
  const auto place = [] { return client::Sight::PixelOf(*client::Sight::Matches("line 95").at(0))->y; };
  const float before = place();
  write(101, 120);
  EXPECT_NEAR(place(), before, 1);
  // The chat keeps a hundred lines of talk: after 120 the first twenty are gone. The request is
  // older than all of them and must still be there.
  EXPECT_EQ(ReadAll("Entries/Other/Words").size(), 100u);
  EXPECT_EQ(ReadAll("Entries/Request").size(), 1u);

  Player.Tap("Clan/Tabs/Members");
  // The same flood while the chat is hidden; the limit must hold when it is shown again.
  write(121, 140);
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("line 140");
  EXPECT_EQ(ReadAll("Entries/Other/Words").size(), 100u);

  // What comes at once is laid out at once, and who reads the end stays there.
  const auto table = client::Sight::Find("Entries/Other")->Parent()->Get<engine::TableLayout>();
  int layouts = 0;
  // Counts how often the list is laid out. A thousand lines may cause fewer than fifty layouts, so
  // they have to be taken together.
  table->OnReposition.Add(table.Get(), "count", [&] { ++layouts; });
  write(141, 1140);
  // The handler refers to a local variable and must be gone before the test ends.
  table->OnReposition.Remove(table.Get(), "count");
  EXPECT_LT(layouts, 50);
  EXPECT_TRUE(Player.Sees("line 1140"));
  EXPECT_EQ(ReadAll("Entries/Other/Words").size(), 100u);
}

TEST_F(ClanScreensTest, TheTopListExplainsRefusalsAndMarksRequests) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  // Asks for level 7, one more than the player has, and for an application.
  bob.Change("caccess/&type=1&lvl=7&trop=0", Change::ChangeAccess);
  OpenTopList();
  // The second tap must show the reason again and not just hide it.
  for (int taps = 0; taps < 2; ++taps) {
    Player.Tap("Top/Enter");
    Player.WaitFor("ClanTopList/Reason");
  }
  EXPECT_EQ(Player.Read("ClanTopList/Reason"),
            engine::Localisation::Translate("Clans/sendEnterRequestAttemptError_NotEnoughUserLevel"));
  Look("top");
  // It stays beside its row, which glides into view when it was half hidden.
  const auto height = [](const char* what) { return client::Sight::PixelOf(*client::Sight::Find(what))->y; };
  const float before = height("Top/Enter");
  engine::Object& list = client::Sight::Find("Top/Enter")->GetInParents<engine::ScrollView>()->Owner();
  // Moves the list by 40, so that the row is partly hidden before the frames that follow bring it
  // back.
  list.SetLocalPosition(list.LocalPosition() - engine::Vec3(0, 40, 0));
  Run(2);
  // First shows that the row has moved at all, without which the comparison after it would mean
  // nothing.
  EXPECT_NE(height("Top/Enter"), before);
  EXPECT_NEAR(height("ClanTopList/Reason"), height("Top/Enter"), 1);
  Player.Tap("[WLF] Wolves");
  Player.WaitFor("ClanInfo/Member");
  AWAIT(!HasPopup());
  RunSeconds(1);
  EXPECT_FALSE(Player.CanTap("ClanInfo/Apply"));

  Player.Tap("MainMenuHead/Back");
  Player.Tap("ClanTopList/Search");
  Player.Tap("SearchPage/Type");
  Look("filter");
  Player.Tap("ClanSearch/Chooser/ByInvite");
  Player.Tap("SearchPage/Find");
  Player.WaitFor("SearchPage/Found/Clan");
  // With this filter a clan whose rules he doesn't meet drops out of what was found.
  Player.Tap("SearchPage/CanJoin");
  Player.WaitFor("Clans/txtNothingFound");

  // Level 6 is exactly what he has, and it is enough.
  bob.Change("caccess/&type=1&lvl=6&trop=0", Change::ChangeAccess);
  Player.Tap("MainMenuHead/Back");
  EXPECT_EQ(Player.Read("Top/Enter"), engine::Localisation::Translate("Clans/btnApply"));
  Player.Tap("Top/Enter");
  EXPECT_FALSE(Player.Sees("ClanTopList/Reason"));
  Player.Tap("Gui/btnOk");
  Player.WaitFor("Top/Sent");

  // Who is accepted waits for no list any more.
  Player.Tap("MainMenuHead/Back");
  // Holds the list back for four seconds. He is accepted meanwhile, and the chat has to open in
  // place of the waiting popup.
  Server.Break("clan/g/", {.What = Fault::Kind::Delay, .Milliseconds = 4000});
  Player.Tap("RatingSelection/Clans");
  Player.WaitFor("WaitingPopup");
  bob.Change("accept/" + Me(), Change::AcceptInvite);
  Player.WaitFor("ChatPage");
  EXPECT_FALSE(HasPopup());
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Lobby/Clans");
  Player.Tap("Clan/MakeSquad");
  Player.WaitFor("Screen/Squad");
}

// The buttons show what was read last, and the rule has changed since, once in each direction:
// from open to applying, and back. The tap is refused, and the refusal must lead to the right
// button.
TEST_F(ClanScreensTest, WhatAClanHasChangedMeanwhileIsToldAndShown) {
  const auto read = [](const char* term) { return engine::Localisation::Translate(term); };
  Player.Tap("Lobby/Clans");
  Player.WaitFor("Clans/txtNothingFound");
  Player.Tap("MainMenuHead/Home");
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  Player.Tap("Lobby/Clans");
  Player.Tap("[WLF] Wolves");
  Player.WaitForText("ClanInfo/Apply", read("Clans/btnJoinOpenedClan"));
  // Changed after the window was read, so his tap still asks to join an open clan.
  bob.Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);
  Player.Tap("ClanInfo/Apply");
  Player.WaitFor("Clans/requestState_WrongClanAccessType");
  Player.Tap("Gui/btnOk");
  Player.WaitForText("ClanInfo/Apply", read("Clans/btnApply"));
  EXPECT_TRUE(Player.CanTap("ClanInfo/Apply"));

  Player.Tap("MainMenuHead/Home");
  OpenTopList();
  Player.WaitForText("Top/Enter", read("Clans/btnApply"));
  // Now the button says that he may apply, while the clan has become open to all.
  bob.Change("caccess/&type=2&lvl=0&trop=0", Change::ChangeAccess);
  Player.Tap("Top/Enter");
  Player.WaitFor("Clans/requestState_WrongClanAccessType");
  Player.Tap("Gui/btnOk");
  Player.WaitForText("Top/Enter", read("Clans/btnJoinOpenedClan"));
  Player.Tap("Top/Enter");
  Player.WaitFor("ChatPage");
}

TEST_F(ClanScreensTest, WhoComesBackReadsWhatWasSaidAndThatHeWasRemoved) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  // Returns when Bob has got his own line back from the server. The line is then kept there, even
  // if nobody else is in the room.
  const auto say = [&bob](const std::string& text) {
    bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, text}});
    bob.Hear(Change::ChatMsg);
  };
  // Said before the player belongs to the clan; he must find it when he comes in.
  say("is anybody there?");
  JoinTheFirstClan();
  Player.WaitForText("Entries/Other/Words", "is anybody there?");
  CutLink();
  say("where are you?");
  Player.WaitFor("where are you?");
  Say("here");
  Player.WaitFor("Entries/Own");

  Allow("RestartGame");
  // Waits until the link is gone, so that what is said next surely falls into his absence.
  const auto restart = [this] {
    CustomSceneManager::Instance().RestartGame(false, "test");
    AWAIT(!Link().IsConnected());
  };
  restart();
  say("again?");
  Player.WaitFor("Lobby/Clans", 60);
  Player.GoToLobby();
  Player.Tap("Lobby/Clans");
  Player.WaitFor("again?");
  // One line from before he joined, one from the lost link and one from the restart, each there
  // once.
  EXPECT_EQ(ReadAll("Entries/Other/Words").size(), 3u);
  EXPECT_EQ(ReadAll("Entries/Own").size(), 1u);
  Look("kept_chat");

  // Taken before the restart, so that it doesn't depend on what the user's data hold while the
  // game starts anew.
  const std::string me = Me();
  restart();
  bob.Change("remove/" + me, Change::Remove);
  EXPECT_THAT(Player.Read("GameErrorPopup"), HasSubstr("WOLVES"));
  Player.Tap("Gui/btnOk");
  Player.GoToLobby();
  Player.Tap("Lobby/Clans");
  Player.WaitFor("SearchPage");
}

// Something changes on each screen while the link is down. The screen must show it after the link
// is back, without being opened again.
TEST_F(ClanScreensTest, EachScreenCatchesUpAfterALostLink) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();

  CutLink();
  Player.WaitFor("Clan/NoLink");
  Look("no_link");
  bob.Change("rbp/&bid=3", Change::BlueprintRequest);
  Player.WaitForText("Request/Stock", "You have 2/15");
  Look("needed");
  Player.WaitFor("Clan/MakeSquad");

  Player.Tap("Clan/Tabs/Members");
  EXPECT_FALSE(Player.Sees("MembersPage/Requests"));
  CutLink();
  // Rank 3 may answer applicants, so the button for the requests has to appear by itself.
  bob.Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  bob.Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);
  Player.Tap("MembersPage/Requests");
  Player.WaitFor("Clans/txtNoRequests");

  CutLink();
  // Ann applies while he can't hear it; he finds her after the link is back.
  Apply(Meet("Ann"));
  Player.WaitFor("Applicant");
  // The web server takes an answer that the clan server can't be told.
  CutLink();
  Allow("[ClanNetworkManager");
  Player.Tap("Applicant/Accept");
  Player.WaitFor("Clans/txtNoRequests");
  // At least two, because the clan server wasn't told of Ann and the number online isn't settled
  // here.
  AWAIT(Ours()->GetOnlineMembersCount() >= 2 && !HasPopup());
  bob.Change("cmaccess/&mlvl=2" + Me(), Change::ChangeMemberLevel);
  AWAIT(ReadAll("MembersPage/Member").size() == 3);

  // Excluded while he looks at a profile, he finds no way back into the clan.
  Player.Tap("MembersPage/Member");
  Player.Tap("ClanMemberOptionsPopup/Profile");
  Player.WaitFor("PlayerInfo");
  CutLink();
  bob.Change("remove/" + Me(), Change::Remove);
  EXPECT_THAT(Player.Read("GameErrorPopup"), HasSubstr("WOLVES"));
  Player.Tap("Gui/btnOk");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Lobby/Clans");
  Player.WaitFor("SearchPage");
}

TEST_F(ClanScreensTest, AfterAnOutageOfTheWebServerHeHearsHisClanAgain) {
  // Answers with a page of HTML and status 502 for as long as MendServer() isn't called. The link
  // is cut as well, because the way back into the room leads through the web server.
  const auto loseWebServer = [this](const char* request) {
    Server.Break(request,
                 {.What = Fault::Kind::Answer, .Text = "<h1>502 Bad Gateway</h1>", .Status = 502, .Times = -1});
    CutLink();
  };
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  Allow("");
  loseWebServer("*");
  RunSeconds(30);
  MendServer();
  // Renamed before he is back, so he must learn it from reading the clan and not from an event.
  bob.Change("cnamtag/&data[name]=Foxes&data[tag]=FOX", Change::ChangeNameTag);
  bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, "is anybody there?"}});
  Player.WaitFor("is anybody there?", 90);
  EXPECT_EQ(Ours()->Name(), "Foxes");

  // Just one kind of request fails this time. Fewer than twenty requests in 120 seconds means that
  // he tries less often than once in six seconds.
  loseWebServer("clan/reqjoin/");
  const auto before = Server.TheWeb().Requests().size();
  RunSeconds(120);
  EXPECT_LT(Server.TheWeb().Requests().size(), before + 20) << "One way that fails leads to no other";
  MendServer();

  loseWebServer("*");
  RunSeconds(30);
  MendServer();
  // Removed before he has found his way back: he has to end in the lobby without a clan, and not
  // keep trying to enter it.
  bob.Change("remove/" + Me(), Change::Remove);
  Player.WaitFor("Lobby/Clans", 90);
  EXPECT_FALSE(Ours());
}

TEST_F(ClanScreensTest, NoNewsAreLostWhenThePhonesClockIsSetForward) {
  constexpr int SECONDS = 200;
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  {
    // Both changes are made under one hold, so that the server doesn't see the shifted time in
    // between.
    const auto held = Server.Hold();
    engine::Time::Test::SetUtcNow((engine::DateTime::UtcNow() + engine::TimeSpan::FromSeconds(SECONDS)).Ticks());
    // Client and server share one clock in this process. Taking the 200 seconds off again leaves
    // the server at the right time and the phone ahead of it.
    Server.TheWorld().Clock = [] { return engine::DateTime::UtcNow().ToUnixSeconds() - SECONDS; };
  }
  // A new link makes him read the clan again, now with a clock that runs ahead of the server's.
  CutLink();
  AwaitLink();
  RunSeconds(3);  // into the room
  bob.Change("cnamtag/&data[name]=Foxes&data[tag]=FOX", Change::ChangeNameTag);
  AWAIT(Ours()->Name() == "Foxes");
  bob.Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  AWAIT(LocalUser::ClanMember()->MemberAccessLevel() == ClansLogic::MemberAccessLevel::Moder);
}

TEST_F(ClanScreensTest, WhoOpensItReadsWhatTheMembersHaveWonSince) {
  // Counts how often a clan was read, which tells whether a screen asked anew or used what it had.
  const auto readings = [this] {
    return std::ranges::count_if(Server.TheWeb().Requests(),
                                 [](const auto& url) { return url.starts_with("clan/i/"); });
  };
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  Player.Tap("MainMenuHead/Home");
  {
    // Changed without any event, so he can learn of it only by reading.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(bob.Id))["info"].update({{"un", "Bobby"}, {"trop", 4321}});
  }
  // Opening the clan from the lobby is what reads it again.
  Player.Tap("Lobby/Clans");
  Player.Tap("Clan/Tabs/Members");
  Player.WaitFor("Bobby");
  EXPECT_THAT(Player.Read("MembersPage/Member"), HasSubstr("4 321"));
  Look("won_since");

  const auto asked = readings();
  Player.Tap("MembersPage/Member");
  Player.Tap("ClanMemberOptionsPopup/Profile");
  Player.WaitFor("PlayerInfo");
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("Bobby");
  // A reading that shouldn't take place would have reached the log by now.
  RunSeconds(1);
  EXPECT_EQ(readings(), asked) << "He has only come back to it";
}

TEST_F(ClanScreensTest, AChangeThatIsToldWhileTheClanIsReadStays) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  Player.Tap("MainMenuHead/Home");
  RunSeconds(2);
  // The reading starts with the tap and is answered two seconds later. The changes are told after
  // one second, so the answer arrives after them.
  Server.Break("clan/i/", {.What = Fault::Kind::Delay, .Milliseconds = 2000});
  Player.Tap("Lobby/Clans");
  RunSeconds(1);
  bob.Change("cnamtag/&data[name]=Foxes&data[tag]=FOX", Change::ChangeNameTag);
  bob.Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  const auto isTold = [] {
    return Ours()->Name() == "Foxes" &&
           LocalUser::ClanMember()->MemberAccessLevel() == ClansLogic::MemberAccessLevel::Moder;
  };
  AWAIT(isTold());
  // Long enough for the delayed answer to arrive. It must not put the old name and rank back.
  RunSeconds(2);
  EXPECT_TRUE(isTold());
}

TEST_F(ClanScreensTest, WhoLosesHisRankOverAProfileAnswersNoMoreApplicants) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  // Gives him the rank that may answer applicants, which he loses again further down.
  bob.Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  bob.Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);
  Apply(Meet("Ann"));
  Player.Tap("Clan/Tabs/Members");
  Player.Tap("MembersPage/Requests");
  Player.Tap("Applicant/Name");
  Player.Tap("ClanEnterRequestPopup/Profile");
  Player.WaitFor("PlayerInfo");
  // He looks at a profile that he opened from the applicants. The way back may no longer end there
  // and has to lead to the members.
  bob.Change("cmaccess/&mlvl=2" + Me(), Change::ChangeMemberLevel);
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("MembersPage");
  RunSeconds(1);
  EXPECT_FALSE(Player.Sees("Applicant") || Player.Sees("MembersPage/Requests"));
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("Lobby/Clans");
}

// Repeats the main steps at moments without a link, when just the web server can be asked. As the
// client soon connects again, each step gets its own cut directly before it.
TEST_F(ClanScreensTest, HeSearchesFoundsSetsRulesAndLeavesWithoutALink) {
  const int credits = LocalUser::VCur();
  CutLink();
  Player.Tap("Lobby/Clans");
  Player.WaitFor("Clans/txtNothingFound");
  Player.Tap("ClanSearch/Tabs/Requests");
  Player.WaitFor("Clans/txtOwnRequestsHelp");
  Look("own_requests");
  Player.Tap("MainMenuHead/Back");

  OpenTopList();
  Player.Tap("ClanTopList/Create");
  Enter("ClanCreatePopup/Name", "Wolves");
  Enter("ClanCreatePopup/Tag", "WLF");
  // By now he may be on his way back already. CutLink() needs a standing link, so that is awaited
  // first.
  AWAIT(Link().IsConnected());
  CutLink();
  Player.Tap("ClanCreatePopup/Buy");
  // He gets into the clan he has founded even though its room can't be entered yet.
  Player.WaitFor("Clan/NoLink");
  AwaitLink();
  EXPECT_EQ(LocalUser::VCur(), credits - 3'000);
  Say("anybody?");
  Player.WaitFor("Entries/Own");

  // What he has chosen outlasts the new reading of the clan, and is sent without a link too.
  Player.Tap("Clan/Tabs/Members");
  Player.Tap("MembersPage/Manage");
  Player.Tap("ClanSettings/MinLevel/Right");
  // The rule is chosen but not sent. The new reading of the clan after this cut must not replace
  // it.
  CutLink();
  Player.Tap("ClanSettings/Description/Change");
  Enter("ClanChangeDescriptionPopup/Description", "We hunt at night");
  Player.Tap("ClanChangeDescriptionPopup/Save");
  AWAIT(!HasPopup() && Player.Read("ClanSettings/Description/Value") == "We hunt at night");
  AwaitLink();
  CutLink();
  Player.Tap("MainMenuHead/Back");
  AWAIT(Player.Read("MembersPage/MinLevel/Value") == "6");
  // Read from the server's own data, to show that closing the settings has sent the rule without a
  // link.
  EXPECT_EQ(Kept()["i"]["alvl"], 6);

  AwaitLink();
  Player.Tap("MembersPage/Manage");
  // A choice still unsent when he leaves the clan, so the settings close with something left to
  // save.
  Player.Tap("ClanSettings/MinLevel/Right");
  Player.Tap("ClanSettings/Leave");
  Player.Tap("PromptPopup/No");
  Player.Tap("ClanSettings/Leave");
  // Cut between the question and the answer, so that the leaving itself has no link.
  CutLink();
  Player.Tap("PromptPopup/Yes");
  Player.WaitFor("Lobby/Clans");
  EXPECT_FALSE(Link().IsConnected() || HasPopup());
  // The lobby comes at once and the clan goes later, when the client has learned that he is no
  // member any more.
  AWAIT(!Ours());
  EXPECT_THAT(Player.Read("GameErrorPopup"), HasSubstr("NO LONGER A MEMBER"));
  Player.Tap("Gui/btnOk");

  // He alone finds it, comes back as its founder, and leaves it with a link. Another device doesn't know that he has
  // founded one, and a search may leave out clans that are closed.
  LocalUser::SetHaveUserCreatedClan(false);
  Alter([](server::Json& clan) { clan["i"]["a"] = ClansLogic::ClanAccessType::Disable; });
  Player.Tap("Lobby/Clans");
  Player.Tap("ClanSearch/Tabs/Search");
  Player.Tap("SearchPage/Find");
  Player.WaitFor("[WLF] Wolves");
  // Finding his own clan in the search tells the client that he has founded one, and he can't
  // found another.
  EXPECT_FALSE(Player.CanTap("ClanSearch/Create"));
  Player.Tap("[WLF] Wolves");
  Player.Tap("ClanInfo/Apply");
  Player.WaitFor("anybody?");  // as he left it
  Player.Tap("Clan/Tabs/Members");
  Player.Tap("MembersPage/Manage");
  Player.Tap("ClanSettings/Leave");
  Player.Tap("PromptPopup/Yes");
  Player.Tap("Lobby/Clans");
  Player.WaitFor("SearchPage");
  // This time a link was there, and no message follows him to the lobby.
  EXPECT_FALSE(Ours() || HasPopup());
}

TEST_F(ClanScreensTest, AClanThatIsFoundedButNotReadIsEnteredFromTheSearch) {
  const int credits = LocalUser::VCur();
  Player.Tap("Lobby/Clans");
  Player.Tap("ClanSearch/Create");
  Enter("ClanCreatePopup/Name", "Wolves");
  Enter("ClanCreatePopup/Tag", "WLF");
  // The clan is founded and paid for, but the reading that follows fails, so the client doesn't
  // have it.
  Server.Break("clan/i/", {});
  Player.Tap("ClanCreatePopup/Buy");
  Player.WaitFor("Clans/requestState_UserHaveAlreadyCreatedOneClan");
  Player.Tap("Gui/btnOk");
  Player.Tap("SearchPage/Find");
  Player.Tap("[WLF] Wolves");
  Player.WaitFor("ClanInfo/Member");
  // The clan is his own, so the window has to offer him the way in.
  AWAIT(Player.CanTap("ClanInfo/Apply"));

  // What the window has shown before is forgotten, also when nothing comes in its place.
  Player.Tap("MainMenuHead/Back");
  Server.Break("clan/i/", {.What = Fault::Kind::Delay, .Milliseconds = 3000});
  Player.Tap("[WLF] Wolves");
  Player.WaitFor("WaitingPopup");
  // Asked of the button itself, because the waiting popup lies over it. Before the answer comes it
  // must not work for the clan that was shown last.
  EXPECT_FALSE(client::Sight::Find("ClanInfo/Apply")->Get<engine::Button>()->IsEnabled());
  Player.Tap("ClanInfo/Apply");
  Player.WaitFor("ChatPage");
  AwaitLink();
  // Founded once and paid for once, on the client and below on the server too.
  EXPECT_EQ(LocalUser::VCur(), credits - 3'000);
  const auto held = Server.Hold();
  EXPECT_EQ((*Server.TheWorld().Find(LocalUser::UserID()))["info"]["vcur"], credits - 3'000);
}

TEST_F(ClanScreensTest, ASecondTapGivesNobodyElseABlueprint) {
  JoinTwoWhoAskForABlueprint();
  // The two buttons are 116 pixels apart, and the offset leads from the one that is found to the
  // one below it.
  TapTwice("Request/Donate", {0, -116});  // the lower one; by then the other has moved there
  RunSeconds(1);
  EXPECT_EQ(ReadAll("Entries/Request").size(), 1u);
}

TEST_F(ClanScreensTest, WhoTapsOnWhileHeWaitsGivesNobodyElseABlueprint) {
  JoinTwoWhoAskForABlueprint();
  Server.Break("clan/dbp/", {.What = Fault::Kind::Delay, .Milliseconds = 500});
  AWAIT(client::AutoPlayer::CanTap("Request/Donate"));
  // Kept as a point and not as a name, because the requests move after the first gift and the
  // finger doesn't.
  const engine::Vec2 pixel = client::Sight::Locate("Request/Donate").value();
  const std::string place = Format("{0},{1}", pixel.x, pixel.y - 116);
  Player.Tap(place);
  Player.WaitFor("WaitingPopup");
  // This tap falls on the waiting popup and must neither count nor be kept for later.
  Player.Tap(place);
  AWAIT(ReadAll("Entries/Request").size() == 1);
  // The other request stands under the finger now. Had this tap given to it, none would be left.
  Player.Tap(place);
  RunSeconds(1);
  EXPECT_EQ(ReadAll("Entries/Request").size(), 1u);
}

// The counterpart to the tests above: the request takes ten, stays where it is, and both quick
// taps are meant for it.
TEST_F(ClanScreensTest, WhoGivesTwoBlueprintsTapsAsQuicklyAsHeLikes) {
  JoinWhoAsksForBlueprints();
  TapTwice("Request/Donate");
  AWAIT(Player.Read("Request/Collected") == "2/10");
}

TEST_F(ClanScreensTest, GiftsWithoutALinkAreCountedOnceAndTheWaitForARequestEnds) {
  Companion& bob = JoinWhoAsksForBlueprints();
  const Blueprint& blueprint = *Ours()->BlueprintsRequests().at(bob.Id)->BlueprintModel();
  const int owned = blueprint.CurrentCount();

  CutLink();
  Player.Tap("Request/Donate");
  // Looks at the server's own count, because without a link he hears no event about his gift.
  AWAIT(!HasPopup() && Kept()["br"][0]["c"] == 1);
  AwaitLink();
  Player.Tap("Request/Donate");
  AWAIT(!HasPopup() && Player.Read("Request/Collected") == "2/10");
  // Leaves time for a late event about the same gift, which would make it 3/10 if it were counted
  // again.
  RunSeconds(2);  // a reading may have shown it before its event
  AWAIT(Ajax::Complete());
  EXPECT_EQ(Player.Read("Request/Collected"), "2/10");
  EXPECT_EQ(blueprint.CurrentCount(), owned - 2);
  EXPECT_EQ(Player.Read("Request/Stock"), Format("You have {0}", owned - 2));
  EXPECT_FALSE(Player.CanTap("Request/Donate")) << "he has given what one may";

  // A request that asks for nothing has an empty bar.
  Alter([](server::Json& clan) { clan["br"][0]["mc"] = 0; });
  // He has to read the clan again to see the changed request. Its bar must stand at 0, though 2 of
  // 0 can't be divided.
  CutLink();
  AWAIT(Player.Read("Request/Collected") == "2/0");
  EXPECT_EQ(client::Sight::Find("Entries/Request")->GetInDescendants<engine::Slider>()->Value(), 0);

  AwaitLink();
  Player.Tap("ChatPage/Ask");
  CutLink();
  Player.Tap("Cells/Blueprint");
  AWAIT(!HasPopup() && ReadAll("Entries/Request").size() == 2 && Player.Sees("ChatPage/Wait"));
  AwaitLink();

  for (int line = 0; line < 8; ++line) {
    Say(Format("line {0}", line));
  }
  // Adding 100 puts Bob's request behind the lines just written, so it is found below him and not
  // above once the clan is read again.
  Alter([](server::Json& clan) { clan["br"][0]["d"] = clan["br"][0]["d"].get<std::int64_t>() + 100; });
  Player.Drag("ChatPage/Entries", {0, -400}, 1);
  {
    // Shortens his wait to eight seconds by the server's clock, so the test sees both the wait and
    // its end.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(LocalUser::UserID()))["nextBlueprintRequest"] = Server.TheWorld().Now() + 8;
  }
  CutLink();
  EXPECT_EQ(Player.Read("Markers/Below"), "1");
  Look("request_below");

  EXPECT_TRUE(Player.Sees("ChatPage/Wait"));
  Player.WaitFor("ChatPage/Ask");
  EXPECT_FALSE(Player.Sees("ChatPage/Wait"));
}

// A full request is gone for who reads the clan, and the gift that has filled it is told after that.
TEST_F(ClanScreensTest, TheGiftThatFillsARequestIsCountedThoughTheClanWasReadBeforeItIsTold) {
  // The event of the gift names a request that is no longer in the clan as he has read it.
  Allow("Cant find request");
  const Companion& bob = AskOneForBlueprints();
  const Blueprint& blueprint = *Ours()->BlueprintsRequests().at(LocalUser::UserID())->BlueprintModel();
  const int owned = blueprint.CurrentCount();
  // One short of full, so that the next gift fills the request and it disappears from the clan.
  Alter([](server::Json& clan) { clan["br"][0]["c"] = clan["br"][0]["mc"].get<int>() - 1; });
  // Asks the web server and sends nothing through the link, so the room doesn't hear of the gift
  // yet.
  bob.Get("clan/dbp/&cid=1&rid=1&cnt=1");
  // Leaving and entering again reads the clan, now without the full request.
  Player.Tap("MainMenuHead/Home");
  Player.Tap("Lobby/Clans");
  AWAIT(Ours()->BlueprintsRequests().empty());
  // Not counted yet: the gift reaches his stock with the event, and that is still to come.
  EXPECT_EQ(blueprint.CurrentCount(), owned);
  RunSeconds(6);  // the server tells it by itself
  EXPECT_EQ(blueprint.CurrentCount(), owned + 1);
}

TEST_F(ClanScreensTest, AGiftIsCountedOnceThoughHeIsReadAnewBeforeItIsTold) {
  const Companion& bob = AskOneForBlueprints();
  const Blueprint& blueprint = *Ours()->BlueprintsRequests().at(LocalUser::UserID())->BlueprintModel();
  const int owned = blueprint.CurrentCount();
  bob.Get("clan/dbp/&cid=1&rid=1&cnt=1");
  // Reads the player anew, with the gift already in his stock. The event that follows must not add
  // it a second time.
  PlayerReload::Load();
  AWAIT(blueprint.CurrentCount() == owned + 1);
  RunSeconds(6);  // the server tells it by itself
  EXPECT_EQ(blueprint.CurrentCount(), owned + 1);
}

TEST_F(ClanScreensTest, WhoHasSoldAllHisBlueprintsSeesWhatHeIsGivenAfterThat) {
  Companion& bob = AskOneForBlueprints();
  // A pointer of its own and not a reference into the request, because it is used after the
  // request has changed.
  const auto blueprint = Ours()->BlueprintsRequests().at(LocalUser::UserID())->BlueprintModel();
  ShopManager::Instance().SellBlueprints(blueprint, blueprint->CurrentCount(), nullptr);
  // With nothing left the blueprint may drop out of his inventory, and the gift must bring it
  // back.
  AWAIT(blueprint->CurrentCount() == 0);
  bob.Change("dbp/&rid=1&cnt=1", Change::BlueprintDonate);
  AWAIT(blueprint->CurrentCount() == 1);
  // Exactly one entry, and it is the same object as before: neither absent nor there twice.
  EXPECT_EQ(std::ranges::count(Inventory::Instance().Blueprint(), blueprint), 1);
}

// The clan is read before its room is entered, and only those in the room hear of a change.
TEST_F(ClanScreensTest, WhatHappensOnHisWayBackIntoTheRoomIsNotLost) {
  Companion& bob = JoinWhoAsksForBlueprints();
  const Blueprint& blueprint = *Ours()->BlueprintsRequests().at(bob.Id)->BlueprintModel();
  const int owned = blueprint.CurrentCount();

  // Entering the room takes three seconds, while the link and the reading of the clan are ready
  // earlier. Both changes below are made in that gap.
  Server.Break(Format("clan/{0}", static_cast<int>(Change::Join)), {.What = Fault::Kind::Delay, .Milliseconds = 3000});
  CutLink();
  AWAIT(Link().IsConnected());
  RunSeconds(1);
  // His own gift also falls into the gap, so it is known from the answer of the web server before
  // any event.
  Player.Tap("Request/Donate");
  bob.Change("cnamtag/&data[name]=Foxes&data[tag]=FOX", Change::ChangeNameTag);
  AWAIT(Player.Read("Request/Collected") == "1/10" && Ours()->Name() == "Foxes");
  RunSeconds(4);  // by then the server tells each change by itself
  EXPECT_EQ(Player.Read("Request/Collected"), "1/10");
  // One gift, one blueprint less: the event that comes late must not take another.
  EXPECT_EQ(blueprint.CurrentCount(), owned - 1);
}

TEST_F(ClanScreensTest, RanksDecideWhatIsOfferedAndAnsweringAllEndsWithTheWait) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  Companion& ann = Meet("Ann");
  ann.Change("joinm/", Change::Join);
  // Ann gets rank 3 and he rank 4, so he stands above her and below the founder.
  bob.Change("cmaccess/&mlvl=3" + ann.Uid(), Change::ChangeMemberLevel);
  bob.Change("cmaccess/&mlvl=4" + Me(), Change::ChangeMemberLevel);
  bob.Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);

  Player.Tap("Clan/Tabs/Members");
  Player.Tap("MembersPage/Manage");
  Player.WaitFor("ClanSettings/Name/Change");
  // At his rank he may change the name but not the rules, and so the note about saving them is
  // left out too.
  EXPECT_FALSE(Player.Sees("ClanSettings/Type/Change") || Player.Sees("ClanSettings/MinLevel/Right"));
  EXPECT_FALSE(Player.Sees("Clans/txtRulesAreSavedOnClosing"));
  const std::string rule = Player.Read("ClanSettings/Type/Access");
  // When the founder leaves, the player leads the clan, and the open settings have to offer him
  // the rules.
  bob.Change("leave/", Change::Leave);
  Player.Tap("ClanSettings/Type/Change");
  Player.Tap("ClanSettings/Chooser/Open");
  EXPECT_NE(Player.Read("ClanSettings/Type/Access"), rule);
  // Coming back, the founder takes the lead again while a choice is still unsent.
  bob.Change("joinf/", Change::Join);
  Player.WaitUntilGone("ClanSettings/Type/Change");
  EXPECT_EQ(Player.Read("ClanSettings/Type/Access"), rule) << "He leads it no more, and can't save his choice";
  Player.Tap("MainMenuHead/Back");
  Player.Tap(Ours()->GetMember(ann.Id)->Name());
  Player.WaitFor("ClanMemberOptionsPopup/Exclude");
  // He may lower or exclude her, but not raise her any further.
  EXPECT_FALSE(Player.Sees("ClanMemberOptionsPopup/Raise"));
  Player.Tap("ClanMemberOptionsPopup/Lower");
  Player.WaitUntilGone("Clans/MemberAccessLevel_Moder");

  std::vector<int> applicants;
  for (const char* device : {"Cid", "Dan", "Eve", "Fay"}) {
    Companion& applicant = Meet(device);
    applicants.push_back(applicant.Id);
    Apply(applicant);
    // Waiting for each one keeps the ids in the order in which they applied.
    AWAIT(Ours()->Requests().size() == applicants.size());
  }
  Player.Tap("MembersPage/Requests");
  const std::string name = Player.Read("Applicant/Name");
  Player.Tap("Applicant/Name");
  Look("applicant");
  Player.Tap("ClanEnterRequestPopup/Profile");
  AWAIT(Player.Read("PlayerInfo").find(name) != std::string::npos && !HasPopup());
  Player.Tap("MainMenuHead/Back");

  // Starts to reject all and returns after the first is gone on the server, while its answer is
  // held back for three seconds. The others are asked for one after another, so they are still
  // waiting.
  const auto rejectAllSlowly = [&] {
    const std::size_t count = Kept()["inv"].size();
    Server.Break("clan/decline/", {.What = Fault::Kind::Delay, .Milliseconds = 3000});
    Player.Tap("ClanRequests/RejectAll");
    Player.Tap("PromptPopup/Yes");
    AWAIT(Kept()["inv"].size() == count - 1);
  };
  rejectAllSlowly();
  {
    // Five minutes in one frame, of which the links notice nothing.
    const auto held = Server.Hold();
    // The frame adds 300 seconds, which is 300,000 ticks. Taking them off before it leaves the
    // tick count where it was, while the game's own time jumps.
    engine::Time::Test::SetTicks(engine::Time::Ticks() - 300'000);
    engine::Time::Test::RunFrame(300);
  }
  AWAIT(!HasPopup() && ReadAll("Applicant").size() == 3);
  RunSeconds(3);
  // The waiting popup ran out during the long frame, and the rejecting has to end with it: of four
  // applicants one is gone and the other three stay.
  EXPECT_EQ(Kept()["inv"].size(), 3u);

  // What another member answers meanwhile isn't answered again.
  rejectAllSlowly();
  // Accepts the third who applied while the rejecting is under way. It then has to pass over him
  // without a message of failure.
  bob.Change(Format("accept/&uid={0}", applicants[2]), Change::AcceptInvite);
  Player.WaitFor("Clans/txtNoRequests");
  AWAIT(!HasPopup());

  // Without the rank he may not stay on the page of the applicants, and the button that leads
  // there disappears.
  bob.Change("cmaccess/&mlvl=2" + Me(), Change::ChangeMemberLevel);
  Player.WaitFor("MembersPage");
  EXPECT_FALSE(Player.Sees("MembersPage/Requests"));
}

}  // namespace
}  // namespace test
