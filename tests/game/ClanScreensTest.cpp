// The clan screens, played by taps: beside another real client, or beside players who are only links.
#include "boot/CustomSceneManager.h"
#include "data/catalogue/Blueprint.h"
#include "engine/localisation/Localisation.h"
#include "engine/text/Format.h"
#include "engine/ui/TextInput.h"
#include "network/realtime/ConnectionManager.h"
#include "profile/LocalUser.h"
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
using Change = Clan::OperationCode;

class ClanScreensTest : public GameTest {
 protected:
  ClanScreensTest() : GameTest({.Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    Allow("StatusCode: DisconnectByServer");
    Allow("Could not parse error SYSTEM_ERROR");  // the refusal of a broken request
  }
  void SetUp() override {
    Launch();
    AWAIT(Link().IsConnected());
  }

  static ClanNetworkManager& Link() { return ConnectionManager::ClanNetworkManager(); }
  static const ClansLogic::ClanPtr& Ours() { return LocalUser::Clan(); }
  static std::string Me() { return "&uid=" + std::to_string(LocalUser::UserID()); }
  static bool HasPopup() { return GameUI::PopupManager::Instance()->IsAnyPopupOpen(); }
  // In the order of the hierarchy, which for lists is that on the screen.
  static std::vector<std::string> TextsOf(std::string_view what) {
    std::vector<std::string> texts;
    for (const auto& object : client::Sight::Matches(what)) {
      if (object->ActiveInHierarchy()) {
        texts.push_back(client::Sight::TextOf(*object));
      }
    }
    return texts;
  }
  static bool IsOffered(std::string_view button) { return client::Sight::Locate(button).Pixel.has_value(); }

  void Look(const std::string& name) {
    RunSeconds(0.6f);
    Screenshot("clan_" + name);
  }
  // The client knows the server's clock to two seconds, and takes no change that may be older than its reading.
  void LetTheReadingAge() { RunSeconds(2.5f); }
  void Enter(std::string_view field, const std::string& text) {
    Player.Tap(field);
    Player.Type(text + "\n");
  }
  void Say(const std::string& text) { Enter("ChatPage/Write", text); }
  void Found(const std::string& name, const std::string& tag) {
    Player.Tap("Lobby/Clans");
    Player.Tap("ClanSearch/Create");
    Enter("ClanCreatePopup/Name", name);
    Enter("ClanCreatePopup/Tag", tag);
    Player.Tap("ClanCreatePopup/Buy");
    Player.WaitFor("ChatPage");
    AWAIT(!HasPopup());
    LetTheReadingAge();
  }
  // From the clan's window, and back to its members.
  void AdmitByRequest() {
    Player.Tap("Clan/Tabs/Members");
    Player.Tap("MembersPage/Manage");
    Player.Tap("ClanSettings/Type/Change");
    Look("chooser");
    Player.Tap("ClanSettings/Chooser/ByInvite");
    Look("settings");
    Player.Tap("MainMenuHead/Back");
    Player.WaitFor("MembersPage");
    AWAIT(Ours()->ClanAccessType() == ClansLogic::ClanAccessType::ByInvite);
  }
  void OpenTopList() {
    Player.Tap("Lobby/Ratings");
    Player.Tap("RatingSelection/Clans");
  }
  void JoinTheFirstClan() {
    OpenTopList();
    Player.Tap("Top/Enter");
    Player.WaitFor("ChatPage");
    AWAIT(!HasPopup() && Ours()->GetOnlineMembersCount() == 2);
    LetTheReadingAge();
  }
  Companion& Meet(const std::string& device) { return _companions.emplace_back(Server, device); }
  static void Apply(Companion& who) {
    who.Clan->Peer.Send(Change::AddInvite, {{1, 1}, {2, who.Get("clan/addinvite/&cid=1")["req"].get<std::string>()}});
  }
  void CutLink() {
    {
      const auto held = Server.Hold();
      Server.TheWorld().Links("clan", LocalUser::UserID()).at(0)->Disconnect();
    }
    AWAIT(!Link().IsConnected());
  }

 private:
  std::list<Companion> _companions;
};

TEST_F(ClanScreensTest, OneFoundsItTheOtherAppliesTalksTradesRisesAndLeaves) {
  OtherClient& other = LaunchOther();
  Found("Wolves", "WLF");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "[WLF] WOLVES");
  Look("empty_chat");
  AdmitByRequest();

  other.Do(R"(tap Lobby/Clans
              tap SearchPage/Type
              wait 0.5
              tap ClanSearch/Chooser/Any
              tap SearchPage/MinTrophies/Left
              tap SearchPage/Query
              type wol\n
              tap "[WLF] Wolves"
              see "Members: 1/*"
              tap ClanInfo/Apply
              tap Gui/btnOk)");
  EXPECT_EQ(Player.Read("MembersPage/Requests/Count"), "1");
  Player.Tap("MembersPage/Requests");
  const std::string his = Player.Read("Applicant/Name");
  Player.Tap("Applicant/Accept");
  Player.WaitFor("Clans/txtNoRequests");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("ChatPage/Joined");
  LetTheReadingAge();

  other.Do("see \"[WLF] Wolves\"\ntap ChatPage/Write\ntype \"hello [FF0000]all[-]\\n\"\nsee Entries/Own");
  EXPECT_EQ(Player.Read("Entries/Other/Words"), "hello [FF0000]all[-]");
  Say("welcome");
  other.Do("see welcome\ntap ChatPage/Ask\ntap Cells/Blueprint\nsee ChatPage/Wait\nsee 0/*");
  const Blueprint& blueprint = *Ours()->BlueprintsRequests().begin()->second->BlueprintModel();
  const int owned = blueprint.CurrentCount();
  Player.Tap("Request/Donate");
  AWAIT(blueprint.CurrentCount() == owned - 1);
  EXPECT_THAT(Player.Read("Request/Collected"), testing::StartsWith("1/"));
  other.Do(Format("see \"{0}\"\nsee \"You have {1}/*\"", Player.Read("Request/Collected"), owned + 1));
  Look("chat");

  Player.Tap("Clan/Tabs/Members");
  Player.Tap(his);
  Look("options");
  Player.Tap("ClanMemberOptionsPopup/Raise");
  Player.WaitFor("Clans/MemberAccessLevel_Moder");
  other.Do("tap Clan/Tabs/Members\nsee Officer\nsee MembersPage/Requests\ngone MembersPage/Manage\nsee \"2/2 online\"");
  Look("members");

  const std::string members = Player.Read("MembersPage/Info");
  Allow("RestartGame");
  CustomSceneManager::Instance().RestartGame(false, "test");
  Player.WaitUntilGone("MembersPage");
  Player.WaitFor("Lobby/Clans", 60);
  Player.GoToLobby();
  Player.Tap("Lobby/Clans");
  EXPECT_THAT(Player.Read("Request/Collected"), testing::StartsWith("1/"));
  Player.Tap("Clan/Tabs/Members");
  AWAIT(Player.Read("MembersPage/Info") == members);

  LetTheReadingAge();
  other.Do("tap MembersPage/Leave\ntap PromptPopup/Yes\nsee Lobby/Clans");
  AWAIT(TextsOf("MembersPage/Member").size() == 1);
  Player.Tap("Clan/Tabs/Chat");
  EXPECT_THAT(Player.Read("Entries/Left"), HasSubstr(his));
  EXPECT_FALSE(Player.Sees("Entries/Request"));
}

TEST_F(ClanScreensTest, TextsAreCheckedPaidForAndShownAsTheyAre) {
  Meet("Bob").FoundClan();
  Player.Tap("Lobby/Clans");
  Player.WaitFor("Clans/txtNothingFound");
  Player.Tap("SearchPage/MinTrophies/Left");
  Player.Tap("SearchPage/Find");
  Player.WaitFor("[WLF] Wolves");
  Look("search");
  Player.Tap("[WLF] Wolves");
  Player.WaitFor("ClanInfo/Member");
  Look("info");
  Player.Tap("MainMenuHead/Back");

  Player.Tap("ClanSearch/Create");
  const int credits = LocalUser::VCur();
  const auto refuses = [&](const std::string& name, const std::string& tag, const std::string& field) {
    for (const auto& [input, text] : {std::pair("ClanCreatePopup/Name", name), {"ClanCreatePopup/Tag", tag}}) {
      client::Sight::Find(input)->Get<engine::TextInput>()->SetValue(text);
    }
    Player.Tap("ClanCreatePopup/Buy");
    const std::string reason = Player.Read(field + "Error/Reason");
    EXPECT_EQ(TextsOf("ClanCreatePopup/Reason").size(), 1u);
    return reason;
  };
  const auto term = [](const char* state) {
    return engine::Localisation::Translate(Format("Clans/requestState_{0}", state));
  };
  EXPECT_EQ(refuses("Ab", "ABC", "Name"), term("InvalidNameLength"));
  EXPECT_THAT(refuses("A#!b[", "ABC", "Name"), testing::EndsWith(" #!["));
  Look("create");
  EXPECT_EQ(refuses("Bears", "B", "Tag"), term("InvalidTagLength"));
  EXPECT_EQ(refuses("Wolves", "ABC", "Name"), term("NameAlreadyExists"));
  EXPECT_EQ(refuses("Bears", "WLF", "Tag"), term("TagAlredyExists"));
  EXPECT_EQ(LocalUser::VCur(), credits);
  Player.Tap("ClanCreatePopup/Close");
  Player.Tap("MainMenuHead/Back");
  Found("Bears", "BRS");
  EXPECT_EQ(LocalUser::VCur(), credits - 10'000);

  // A rule that is chosen outlasts the changes of the texts, and is sent on closing.
  Player.Tap("Clan/Tabs/Members");
  Player.Tap("MembersPage/Manage");
  Player.Tap("ClanSettings/MinTrophies/Left");
  Player.Tap("ClanSettings/Name/Change");
  Enter("ClanChangeNameTagPopup/Name", "WWWWWWWWWWWWWWWW");
  Enter("ClanChangeNameTagPopup/Tag", "WWWW");
  Player.Tap("ClanChangeNameTagPopup/Buy");
  Player.WaitFor("WWWWWWWWWWWWWWWW");
  const std::string description = "[FF0000]We[-] {[name]} {0} " + std::string(233, 'W');
  Player.Tap("ClanSettings/Description/Change");
  Enter("ClanChangeDescriptionPopup/Description", description);
  Look("description");
  Player.Tap("ClanChangeDescriptionPopup/Save");
  AWAIT(!HasPopup() && Player.Read("ClanSettings/Description/Value") == description);
  Server.Break("clan/cdesc/", {});
  Player.Tap("ClanSettings/Description/Change");
  Player.Tap("ClanChangeDescriptionPopup/Save");
  Player.Tap("Gui/btnOk");
  EXPECT_EQ(Ours()->MinUserTropiesToEnterClan(), 0);
  Player.Tap("MainMenuHead/Back");
  AWAIT(Player.Read("MembersPage/MinTrophies/Value") == "500000");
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
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(applicant.Id))["info"]["un"] = Format("[FF0000]{0}[-][s]", device);
    }
    Apply(applicant);
    AWAIT(TextsOf("Applicant").size() == count);
    ++count;
    RunSeconds(1.1f);
  }
  EXPECT_EQ(Player.Read("Applicant/Name"), "[FF0000]Dan[-][s]");
  Look("requests");
  Player.Tap("Applicant/Reject");
  AWAIT(TextsOf("Applicant").size() == 3);

  Companion& founder = Meet("Eve");
  Apply(founder);
  AWAIT(TextsOf("Applicant").size() == 4);
  Server.Break("clan/accept/", {.Code = static_cast<int>(ErrorInfo::CODE::CLAN_ALREADY_IN_CLAN)});
  Player.Tap("Applicant/Accept");
  Player.WaitFor("Clans/txtUserAlreadyInOtherClanRequestResponseText");
  Player.Tap("Gui/btnOk");
  AWAIT(TextsOf("Applicant").size() == 3);

  Player.Tap("ClanRequests/RejectAll");
  Player.Tap("PromptPopup/No");
  Server.Break("clan/accept/", {});
  Player.Tap("ClanRequests/AcceptAll");
  Player.Tap("PromptPopup/Yes");
  AWAIT(Ours()->MembersCount() == 3 && !HasPopup());
  EXPECT_EQ(TextsOf("Applicant").size(), 1u);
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
  const std::string last = TextsOf("MembersPage/Member/Name").back();
  EXPECT_EQ(last, "[FF0000]Cid[-][s]");
  Player.Tap(last);
  Player.Tap("ClanMemberOptionsPopup/Befriend");
  AWAIT(std::ranges::any_of(Ours()->Members(), [&](const auto& member) {
    return member.second->Name() == last && !FriendsManager::Instance().CanSendFriendRequest(member.first);
  }));
  Player.Tap(last);
  EXPECT_FALSE(Player.Sees("ClanMemberOptionsPopup/Befriend"));
  Player.Tap("ClanMemberOptionsPopup/Exclude");
  EXPECT_THAT(Player.Read("PromptPopup"), HasSubstr("FF0000]"));
  Player.Tap("PromptPopup/Yes");
  AWAIT(TextsOf("MembersPage/Member").size() == 2 && !HasPopup());
  Player.Tap("Clan/Tabs/Chat");
  EXPECT_EQ(TextsOf("Entries/Joined").size(), 2u);
  EXPECT_EQ(Player.Read("Entries/Excluded"), LocalUser::Name() + " excludes " + last);
}

TEST_F(ClanScreensTest, TheChatFollowsOnlyWhoReadsItsEnd) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();
  const auto hear = [&](const std::string& text) {
    bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, text}});
    AWAIT(!client::Sight::Matches(text).empty());
    RunSeconds(1);
  };
  bob.Change("rbp/&bid=1", Change::BlueprintRequest);
  RunSeconds(1);
  for (int line = 0; line < 7; ++line) {
    hear(Format("line {0}", line));
  }
  hear(std::string(500, 'W'));
  EXPECT_FALSE(Player.Sees("Markers/Newest"));
  EXPECT_EQ(Player.Read("Markers/Above"), "1");
  Look("long_chat");

  Player.Drag("ChatPage/Entries", {0, -250}, 1);
  hear("are you there?");
  EXPECT_FALSE(Player.Sees("are you there?"));
  Look("scrolled_chat");
  Player.Tap("Markers/Newest");
  Player.WaitUntilGone("Markers/Newest");
  Player.Drag("ChatPage/Entries", {0, -250}, 1);
  Player.WaitFor("Markers/Newest");
  Say("yes");
  Player.WaitUntilGone("Markers/Newest");

  // What he misses is counted, and he comes back to it.
  Player.Tap("Clan/Tabs/Members");
  bob.Clan->Peer.Send(Change::ChatMsg, {{Clan::ParameterCode::Message, "good"}});
  EXPECT_EQ(Player.Read("Clan/Tabs/Chat/Count"), "1");
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("good");
  EXPECT_FALSE(Player.Sees("Markers/Newest") || Player.Sees("Clan/Tabs/Chat/Count"));

  Player.Tap("ChatPage/Ask");
  Look("ask");
  Player.Tap("Cells/Blueprint");
  AWAIT(TextsOf("Entries/Request").size() == 2 && Player.Sees("ChatPage/Wait"));
  Look("asked");
  EXPECT_FALSE(IsOffered("Request/Donate"));  // his own one; Bob's is out of sight
}

TEST_F(ClanScreensTest, TheTopListExplainsRefusalsAndMarksRequests) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  bob.Change("caccess/&type=1&lvl=7&trop=0", Change::ChangeAccess);
  OpenTopList();
  for (int taps = 0; taps < 2; ++taps) {
    Player.Tap("Top/Enter");
    Player.WaitFor("ClanTopList/Reason");
  }
  EXPECT_EQ(Player.Read("ClanTopList/Reason"),
            engine::Localisation::Translate("Clans/sendEnterRequestAttemptError_NotEnoughUserLevel"));
  Look("top");
  Player.Tap("[WLF] Wolves");
  Player.WaitFor("ClanInfo/Member");
  AWAIT(!HasPopup());
  RunSeconds(1);
  EXPECT_FALSE(IsOffered("ClanInfo/Apply"));

  Player.Tap("MainMenuHead/Back");
  Player.Tap("ClanTopList/Search");
  Player.Tap("SearchPage/Type");
  Look("filter");
  Player.Tap("ClanSearch/Chooser/ByInvite");
  Player.Tap("SearchPage/MinTrophies/Left");
  Player.Tap("SearchPage/Find");
  Player.WaitFor("SearchPage/Found/Clan");
  Player.Tap("SearchPage/CanJoin");
  Player.WaitFor("Clans/txtNothingFound");

  bob.Change("caccess/&type=1&lvl=6&trop=0", Change::ChangeAccess);
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Top/Enter");
  EXPECT_FALSE(Player.Sees("ClanTopList/Reason"));
  Player.Tap("Gui/btnOk");
  Player.WaitFor("Top/Sent");
  bob.Change("accept/" + Me(), Change::AcceptInvite);
  Player.WaitFor("ChatPage");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Lobby/Clans");
  Player.Tap("Clan/MakeSquad");
  Player.WaitFor("Screen/Squad");
}

TEST_F(ClanScreensTest, EachScreenCatchesUpAfterALostLink) {
  Companion& bob = Meet("Bob");
  bob.FoundClan();
  JoinTheFirstClan();

  CutLink();
  Player.WaitFor("Clan/NoLink");
  Look("no_link");
  bob.Change("rbp/&bid=1", Change::BlueprintRequest);
  Player.WaitFor("Entries/Request");
  Player.WaitFor("Clan/MakeSquad");

  Player.Tap("Clan/Tabs/Members");
  EXPECT_FALSE(Player.Sees("MembersPage/Requests"));
  CutLink();
  bob.Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  bob.Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);
  Player.Tap("MembersPage/Requests");
  Player.WaitFor("Clans/txtNoRequests");

  CutLink();
  Apply(Meet("Ann"));
  Player.WaitFor("Applicant");
  // The web server takes an answer that the clan server can't be told.
  CutLink();
  Allow("[ClanNetworkManager");
  Player.Tap("Applicant/Accept");
  Player.WaitFor("Clans/txtNoRequests");
  AWAIT(Ours()->GetOnlineMembersCount() >= 2 && !HasPopup());
  LetTheReadingAge();
  bob.Change("cmaccess/&mlvl=2" + Me(), Change::ChangeMemberLevel);
  AWAIT(TextsOf("MembersPage/Member").size() == 3);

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

}  // namespace
}  // namespace test
