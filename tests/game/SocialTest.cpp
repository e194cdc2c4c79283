// Friends, squads and clans of the real client, against the local server and players who are only links.
#include "battle/hud/BattleUIManager.h"
#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Blueprint.h"
#include "data/catalogue/Map.h"
#include "data/config/Configuration.h"
#include "data/json/BaseLists.h"
#include "economy/ShopManager.h"
#include "engine/core/Time.h"
#include "engine/scenes/Scenes.h"
#include "engine/text/Format.h"
#include "engine/text/Unicode.h"
#include "foundation/UnixTime.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/ServerConfigManager.h"
#include "network/realtime/battle/Responses.h"
#include "network/web/Ajax.h"
#include "profile/LocalUser.h"
#include "server/community/SocialLink.h"
#include "social/clans/ClanManagerWrapper.h"
#include "social/friends/FriendsManager.h"
#include "social/links/ClanNetworkManager.h"
#include "social/links/SocialNetworkManager.h"
#include "social/squads/SquadController.h"
#include "social/squads/SquadInvitationManager.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Companion.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/progression/medals/BattleRewardsWindow.h"
#include "ui/social/squads/SquadWindow.h"

// Runs the game until it holds.
#define AWAIT(...) Player.WaitUntil([&]() -> bool { return __VA_ARGS__; }, #__VA_ARGS__)

namespace test {
namespace {

using namespace Vexil::Network::Config;
using server::Fault;
using testing::HasSubstr;
using Operation = Social::OperationCode;
using Event = Social::EventCode;
using Key = Social::ParameterCode;
using enum Social::Operations::ReturnCode;
using enum UserOnlineStatus;

// Starts the real client, waits for its friends and its clan link, and adds Bob, a Companion who
// talks to the server without a client of his own. Tests call the client's managers or tap its
// screens, let Bob answer, and wait with AWAIT, because answers arrive over links while the game
// runs. A plain EXPECT right after a wait therefore checks what must already be true at that
// moment.
class SocialTest : public BattleGameTest {
 protected:
  SocialTest() : BattleGameTest({.Newcomer = {.Level = 6, .Credits = 50'000, .Gold = 2000}}) {
    // Cut makes the server end the player's link, and the client may log that with this status.
    Allow("StatusCode: DisconnectByServer");
  }
  void SetUp() override {
    Launch();
    // Both links must stand before a test begins, since the tests send on them at once and Cut
    // needs an existing link to end.
    AWAIT(People().IsInited() && ClanLink().IsConnected());
    Bob.emplace(Server, "Bob");
  }

  static int Self() { return LocalUser::UserID(); }
  static FriendsManager& People() { return FriendsManager::Instance(); }
  static SocialNetworkManager& Link() { return ConnectionManager::SocialNetworkManager(); }
  static ClanNetworkManager& ClanLink() { return ConnectionManager::ClanNetworkManager(); }
  static bool HasPopup() { return GameUI::PopupManager::Instance()->IsAnyPopupOpen(); }

  // Only the player's own.
  void Cut(const std::string& server, const CommunityLink& link) {
    {
      // The hold covers only the access to the server's world. It ends with the block, before the
      // wait below lets the game run on.
      const auto held = Server.Hold();
      Server.TheWorld().Links(server, Self()).at(0)->Disconnect();
    }
    // Returns as soon as the client has noticed the loss, not when it is connected again. Tests
    // use this gap to act while the link is down, and wait for the connection themselves when they
    // need it.
    AWAIT(!link.Connected());
  }
  // Bob asks and the player accepts. The wait covers his status as well as the friendship, so that
  // a later change to InBattle or Offline starts from a known Online.
  void BefriendBob() {
    EXPECT_EQ(Bob->TryAbout(Self(), Operation::AddFriendRequest), Ok);
    AWAIT(People().HaveInboxRequest(Bob->Id));
    Link().SendOpAcceptFriendRequest(Bob->Id);
    AWAIT(People().IsFriend(Bob->Id) && People().FindFriend(Bob->Id)->OnlineStatus() == Online);
  }
  std::string TakeError() {
    // The text is read before the tap, because the tap takes the popup away.
    const std::string text = Player.Read("GameErrorPopup");
    Player.Tap("Gui/btnOk");
    return text;
  }

  std::optional<Companion> Bob;
};

// ---- friends

TEST_F(SocialTest, FriendsAreAskedTalkAndPart) {
  auto& news = People().NotificationsManager();
  EXPECT_TRUE(Link().SendOpAddFriendRequest(Bob->Id));
  // The client has no outbox request on record until the server answers, so this second call still
  // returns true. Once the request is known, the third call is refused by the client itself, with
  // the log line named below and false.
  EXPECT_TRUE(Link().SendOpAddFriendRequest(Bob->Id)) << "a quick second tap";
  AWAIT(People().HaveOutboxRequest(Bob->Id));
  ExpectComplaint("The outbox request for user");
  EXPECT_FALSE(Link().SendOpAddFriendRequest(Bob->Id));
  Link().SendOpCancelOutboxFriendRequest(Bob->Id);
  AWAIT(People().CanSendFriendRequest(Bob->Id));
  // Holds the player's request back for half a second. Bob's own request, sent five frames later,
  // overtakes it, so the two cross on the server.
  Server.Break(Format("social/{0}", static_cast<int>(Operation::AddFriendRequest)),
               {.What = Fault::Kind::Delay, .Milliseconds = 500});
  EXPECT_TRUE(Link().SendOpAddFriendRequest(Bob->Id)) << "while his is on its way";
  Run(5);
  EXPECT_EQ(Bob->TryAbout(Self(), Operation::AddFriendRequest), Ok);
  AWAIT(People().HaveInboxRequest(Bob->Id));
  // One second is longer than the delay of 500 ms, so the late request has been dealt with before
  // the check that it brought no error popup.
  RunSeconds(1);
  EXPECT_FALSE(HasPopup());
  Link().SendOpRejectFriendRequest(Bob->Id);
  AWAIT(People().CanSendFriendRequest(Bob->Id));
  Link().SendOpAddFriendRequest(Bob->Id);
  AWAIT(People().HaveOutboxRequest(Bob->Id));
  Bob->TryAbout(Self(), Operation::AcceptFriendRequest);
  AWAIT(People().FriendsCount() == 1 && People()[0]->OnlineStatus() == Online);
  EXPECT_EQ(People().OutboxFriendRequestsCount(), 0);

  Bob->TryAbout(Self(), Operation::PrivateChatMessage, {{Key::Message, "my secret"}});
  AWAIT(news.GetNewMessagesCount(Bob->Id) == 1);
  EXPECT_THAT(Player.Read("Lobby/Friends"), HasSubstr("1"));
  ExpectComplaint("Text is too long");
  EXPECT_TRUE(Link().SendOpSendPrivateChatMessageRequest(Bob->Id, "[b]secret" + std::string(150, 'x')));
  // The player's own line counts as new too: Bob's one and this one make 2, until the chat is
  // marked as seen.
  AWAIT(news.GetNewMessagesCount() == 2);
  // The tag goes first and the limit of 100 characters applies to the rest: 6 for "secret" and 94
  // of the 150 x. Cutting before removing the tag would have left only 91.
  EXPECT_EQ(Bob->Hear(Event::PrivateChat).Get<std::string>(Key::Message), "secret" + std::string(94, 'x'));
  EXPECT_EQ(People()[0]->GetMessage(0)->Text, "my secret");
  // Both private messages contain the word "secret", so this one check shows that neither of them
  // was written to the log.
  EXPECT_THAT(TakeLog(), testing::Not(testing::Contains(HasSubstr("secret"))));
  news.OnChatWithUserHasBeenSeen(Bob->Id);
  EXPECT_EQ(news.GetNewMessagesCount(), 0);

  Link().SendOpAddFriendRequest(424242);
  EXPECT_THAT(TakeError(), HasSubstr("THIS PLAYER CAN'T BE REACHED NOW."));
  Bob->TryAbout(Self(), Operation::PrivateChatMessage, {{Key::Message, "Wait!"}});
  AWAIT(news.GetNewMessagesCount() == 1);
  Link().SendOpRemoveFriendRequest(Bob->Id);
  AWAIT(People().FriendsCount() == 0);
  EXPECT_EQ(news.GetNewMessagesCount(), 0) << "nobody can read it any more";
}

TEST_F(SocialTest, WhoseListIsFullTakesNobodyAndReadsWhy) {
  // Writes the list straight into the server's world, without telling the client. The client can't
  // know that a list is full, so the refusal has to come from the server.
  const auto fill = [this](int player, int friends) {
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(player))["friends"] = std::vector<int>(friends, -1);
  };
  Bob->TryAbout(Self(), Operation::AddFriendRequest);
  AWAIT(People().HaveInboxRequest(Bob->Id));
  for (const int full : {Self(), Bob->Id}) {
    fill(full, FriendsManager::MAX_FRIENDS_COUNT);
    Link().SendOpAcceptFriendRequest(Bob->Id);
    EXPECT_THAT(TakeError(), HasSubstr("YOUR LIST OR THIS PLAYER'S IS FULL."));
    // Frees exactly one place again. After the loop both lists are one short of the limit, so the
    // last accept below also tests that the final place can still be taken. It works because a
    // refused accept leaves the request in the inbox.
    fill(full, FriendsManager::MAX_FRIENDS_COUNT - 1);
  }
  Link().SendOpAcceptFriendRequest(Bob->Id);
  AWAIT(People().IsFriend(Bob->Id));
}

TEST_F(SocialTest, EveryRefusalIsASentence) {
  using Code = Social::Operations::ReturnCode;
  // Four codes for a friend request and seven for an invitation make eleven refusals. Each is
  // forced on the server in turn, whatever the real state of the players.
  const std::pair<Operation, std::vector<Code>> cases[] = {
      {Operation::AddFriendRequest, {UserNotFound, InvalidOperation, SystemError, AuthInvalid}},
      {Operation::Invite2Squad,
       {SquadMemberLimit, SquadNotExist, SquadAlreadyExist, UserNotFound, InvalidOperation, SystemError, AuthInvalid}}};
  for (const auto& [operation, codes] : cases) {
    for (const Code code : codes) {
      Server.Break(Format("social/{0}", static_cast<int>(operation)), {.Code = static_cast<int>(code)});
      operation == Operation::AddFriendRequest ? Link().SendOpAddFriendRequest(Bob->Id)
                                               : Link().SendOpInviteToSquad(Bob->Id);
      Player.WaitFor("GameErrorPopup");
      LookInBothLanguages(Format("Refused{0}{1}", operation, code));
      // A text that contains "ReturnCode" would be a bare name and not a sentence. Taking the
      // popup away here also matters for the next round, whose wait would otherwise find the old
      // one.
      EXPECT_THAT(TakeError(), testing::Not(HasSubstr("ReturnCode"))) << NameOf(code);
    }
  }
}

TEST_F(SocialTest, ALostLinkAndARestartEndWithTheServersFriends) {
  BefriendBob();
  Companion cay(Server, "Cay");
  Cut("social", Link());
  // The link is still down right after Cut, so the message must be refused at once and must not
  // stay in the chat as if it had been sent.
  EXPECT_FALSE(Link().SendOpSendPrivateChatMessageRequest(Bob->Id, "anybody there?"));
  EXPECT_EQ(People()[0]->MessagesCount(), 0);
  // Both changes happen while the player may be away. When he is connected again, his list has to
  // follow the server: Bob gone, Cay's request there, and only that one request counted in the
  // lobby.
  Bob->TryAbout(Self(), Operation::RemoveFriend);
  cay.TryAbout(Self(), Operation::AddFriendRequest);
  AWAIT(People().FriendsCount() == 0 && People().HaveInboxRequest(cay.Id));
  EXPECT_THAT(Player.Read("Lobby/Friends"), HasSubstr("1"));

  // While it waits to connect again.
  Cut("social", Link());
  Allow("RestartGame");
  CustomSceneManager::Instance().RestartGame(false, "test");
  // Waits for the old state to go first. Without this the next wait could be satisfied by the
  // friends loaded before the restart.
  AWAIT(!People().IsInited());
  Player.WaitUntil([] { return People().IsInited(); }, "the friends are back", 60);
  Link().SendOpRejectFriendRequest(cay.Id);
  AWAIT(People().InboxFriendRequestsCount() == 0);
}

TEST_F(SocialTest, ASecondLossInARowLeadsToTheNextServer) {
  using namespace Vexil::Network::Config;
  // A copy, because the Connect below changes which server is the current one.
  const ServerConfig own = *Link().CurrentServerInfo();
  // The same host, type and region as the real server, but with TCP port 1 and UDP port 0, where
  // the connection is expected to fail.
  const auto nowhere = std::make_shared<ServerConfig>(99, own.HostV4(), "", 1, 0, own.Type(), own.Region());
  Allow("Unprocessed status=ExceptionOnConnect");
  ExpectComplaint("try to connect to other SOCIAL server");
  Cut("social", Link());
  // The cut was the first loss and this failed attempt is the second. The client must then turn to
  // a server from its list by itself, and end at the real one.
  EXPECT_TRUE(Link().Connect(nowhere));
  AWAIT(Link().Connected());
  EXPECT_EQ(*Link().CurrentServerInfo(), own);
}

TEST_F(SocialTest, AnEnemyIsAskedForFriendshipFromTheTableOfScores) {
  const Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  GameUI::Battle::BattleUIManager::Instance()->ShowTabScorePopup();
  Player.Tap("AddFriend");
  // The request is made from inside a battle, so the social link has to work on beside the battle
  // link.
  AWAIT(People().HaveOutboxRequest(enemy.UserID));
}

TEST_F(SocialTest, ASearchThatIsAnsweredLateLeavesTheNewOneAlone) {
  Companion ann(Server, "Ann");
  {
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(Bob->Id))["info"]["un"] = "BarnOwl";
    (*Server.TheWorld().Find(ann.Id))["info"]["un"] = "Raven";
  }
  Player.Tap("Lobby/Friends");
  // Only the first search gets this answer. The client repeats a failed request by itself, so the
  // result for "raven" can arrive after the player has already searched for something else.
  Server.Break("account/searcname/", {.What = Fault::Kind::Answer, .Text = "<h1>502 Bad Gateway</h1>", .Status = 502});
  Player.Tap("SearchPage/Query");
  Player.Type("raven\n");
  AWAIT(!HasPopup());
  Player.Tap("SearchPage/Query");
  // Five backspaces take away the five letters of "raven" before the new word is typed.
  Player.Type("\b\b\b\b\bowl\n");
  Player.WaitForText("Found/Name", "BarnOwl");
  // Waits until no request is open. By then the repeated first search has had its chance to
  // replace the newer result, which the last check rules out.
  AWAIT(Ajax::Complete());
  EXPECT_EQ(Player.Read("Found/Name"), "BarnOwl");
}

// Its window is another one by then.
TEST_F(SocialTest, WhatIsStillOpenSinceTheLastVisitToTheMenuCanBeAskedAgain) {
  // One first try and ERROR_ATTEMPT repeats. The faults below cover all but the last of them, so
  // each question stays open for a long time and is still answered properly in the end.
  constexpr int ATTEMPTS = Ajax::ERROR_ATTEMPT + 1;
  const auto search = [this] {
    Player.Tap("Lobby/Friends");
    Player.Tap("SearchPage/Query");
    Player.Type("player\n");
    AWAIT(!HasPopup());
  };
  const auto askForMedals = [this] {
    const auto window = GameUI::WindowsManager::Instance()->Show(GameUI::WindowType::BattleRewards);
    window.Cast<GameUI::BattleRewardsWindow>()->FillUser(Bob->Id);
  };
  for (const char* question : {"account/searcname/", "pvw/a/"}) {
    Server.Break(question, {.What = Fault::Kind::Answer, .Status = 502, .Times = ATTEMPTS - 1});
  }
  search();
  askForMedals();
  // Going towards a battle and cancelling it loads the menu again. The windows that asked the
  // first time are gone by then, while their requests are still being repeated.
  Player.Tap("MainMenuHead/Home");
  Player.Tap("Lobby/Battle");
  Player.Tap("Cancel");
  Player.WaitForScene("Menu");
  search();
  askForMedals();
  Player.WaitFor("Medals/txtNone");
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("Found/Name");
  for (const std::string& question : {std::string("account/searcname/"), Format("pvw/a/&id={0}", Bob->Id)}) {
    // The second visit has to join the request that is still open. The failed tries and the one
    // good answer then make exactly ATTEMPTS, and a request of its own would raise the count.
    EXPECT_EQ(std::ranges::count(Server.TheWeb().Requests(), question), ATTEMPTS) << question << " was asked anew";
  }
}

TEST_F(SocialTest, ANewNameIsAnsweredAlsoBehindAnotherPopup) {
  // Puts an error popup on top while the answer to the new name is 300 ms away. The answer thus
  // reaches a ChangeNamePopup that is not the topmost one, and must still take effect there.
  const auto answerBehindError = [this] {
    Server.Break("pl/snamef/", {.What = Fault::Kind::Delay, .Milliseconds = 300});
    Player.Tap("ChangeNamePopup/Free");
    GameUI::PopupManager::Instance()->ShowErrorPopup();
    AWAIT(Ajax::Complete());
    Player.Tap("GameErrorPopup/Ok");
  };
  Player.Tap("MainMenuHead/Player");
  Player.Tap("Profile/Rename");
  Player.Tap("ChangeNamePopup/Name");
  Player.Type("Hazel");
  answerBehindError();
  // A refused name leaves the popup open with the reason in its field. The accepted one below has
  // to close it, although another popup lay above it when the answer came.
  Player.WaitForText("ChangeNamePopup/Name", "USER_NAME_EXISTS");
  Player.Tap("ChangeNamePopup/Name");
  Player.Type("Walnut");
  answerBehindError();
  Player.WaitForText("Profile/Name", "Walnut");
  EXPECT_FALSE(HasPopup());
}

TEST_F(SocialTest, WhoPlaysNextOnThisDeviceFindsNoHalfWrittenLine) {
  const auto openChat = [this] {
    CreateBattle(GameModeType::DEATHMATCH);
    Spawn();
    Player.Tap("OpenChat");
  };
  openChat();
  Player.Tap("Chat/Input");
  // There is no line break at the end, so the line stays in the input field and is not sent. A
  // draft kept beyond the restart would show up for the next account.
  Player.Type("my secret");
  Allow("RestartGame");
  CustomSceneManager::Instance().RestartGame(false, "Another account");
  WaitForMenu();
  openChat();
  EXPECT_EQ(Player.Read("Chat/Input"), "");
}

// ---- squads

class SquadTest : public SocialTest {
 protected:
  SquadTest() { Allow("[JoinSquadResponse]"); }  // the battle link logs each answer to a member

  static SquadController& Squads() { return SquadController::Instance(); }
  // Empty while the player is in no squad. It refers to the controller's own pointer, so calling
  // it again after a wait gives the present squad and not an earlier one.
  static const std::shared_ptr<Squad>& Ours() { return Squads().CurrentSquad(); }
  static SquadInvitationManager& Invitations() { return ConnectionManager::SquadInvitationManager(); }

  void Create(Squad::LobbyType type) {
    EXPECT_TRUE(Squads().CreateSquad(type, GameModeType::TEAM_DEATHMATCH, "Port", nullptr));
    // The squad can be there before its owner has a team, so the wait goes on until he stands in
    // team 1.
    AWAIT(Ours() && Ours()->CountInTeam(1) == 1);
  }
  // Invites through the client and lets the guest accept over his own link. The invitation must be
  // on record before he joins, and a team other than 0 shows that he has been given his place.
  // Needs a squad of the player's own.
  void Bring(Companion& guest) {
    EXPECT_TRUE(Squads().InviteMember(guest.Id));
    AWAIT(Invitations().HaveSentInvitation(Ours()->ID(), guest.Id));
    EXPECT_EQ(guest.Try(Operation::JoinSquad, {{Key::SquadId, Ours()->ID()}}), Ok);
    AWAIT(Ours()->GetMember(guest.Id) && Ours()->GetMember(guest.Id)->Team() != 0);
  }
  // The reverse of Bring: the companion owns the squad and the player's client joins it. The
  // newest invitation is taken, since older ones may still be in the list.
  void Join(Companion& owner) {
    owner.Try(Operation::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
    owner.TryAbout(Self(), Operation::Invite2Squad);
    AWAIT(!Invitations().ReceivedInvitation().empty());
    bool hasJoined = false;
    Squads().JoinSquad(Invitations().ReceivedInvitation().back().SquadID, [&](bool success) { hasJoined = success; });
    // The callback writes to a local variable, so this function has to stay until it has been
    // called.
    AWAIT(hasJoined);
  }
  // Bob's link to the battle server.
  Puppet& Fighter() {
    Puppet& fighter = Puppets.emplace_back(Server, "Bob", Server.Address("battle"));
    // The same name must lead to the same account, otherwise the battle server would meet somebody
    // who is not in the squad.
    EXPECT_EQ(fighter.UserID, Bob->Id);
    AWAIT(fighter.Link.IsPeerConnected());
    return fighter;
  }
  static const ServerConfig& OwnBattleServer() {
    return *ServerConfigManager::Instance().GetServer(ServerNetworkType::Battle);
  }
  // Does what the owner's client would do: it tells the squad where to go, with the server's
  // description as JSON and the number the squad has there. The player's client is then expected
  // to follow by itself.
  void BobCalls(const ServerConfig& server, int battleSquad) {
    Bob->Try(Operation::ReadyBattleSquad,
             {{Key::ServerId, server.GetServerDescriptionJson()}, {Key::BattleSquadId, battleSquad}});
  }
  // Takes the steps of an owner in the order they depend on each other. The web server signs the
  // squad and both its members, the battle server makes a squad from that signature and returns
  // its number, and only then can Bob call the player there. Needs Bob to own the squad.
  Puppet& FollowBobToBattle() {
    const std::string signature =
        Bob->Get(Format("squad/make/&sid={0}&ids={1},{2}", Ours()->ID(), Bob->Id, Self()))["req"];
    Puppet& owner = Fighter();
    int battleSquad = 0;
    owner.Link.OnMakeSquadEvent.Add(&owner, "made", [&](const auto& made) { battleSquad = made.BattleSquadID; });
    owner.Link.SendMakeSquad("", Ours()->ID(), signature, RoomSettingsRequest(Ours()->MyRoomSettings()).Serialize());
    // Zero stands for "not yet told", until the event brings the real number.
    AWAIT(battleSquad != 0);
    BobCalls(OwnBattleServer(), battleSquad);
    WaitForBattle();
    return owner;
  }
  // Asks the server again and again through Bob's friend list, so it shows what others see and not
  // what the player's client believes. The player must be Bob's first friend, and the answer is
  // read only after the request came back Ok.
  void ExpectBobToSee(UserOnlineStatus status) {
    AWAIT(Bob->Try(Operation::FriendList) == Ok &&
          Bob->Answer().Get<std::vector<Parameters>>(Key::Friends).at(0).Get<int>(Key::State) ==
              static_cast<int>(status));
  }
};

TEST_F(SquadTest, TheOwnerInvitesSetsUpAndKicks) {
  Companion cay(Server, "Cay");
  Squads().CreateSquad(Squad::LobbyType::Private, GameModeType::TEAM_DEATHMATCH, "Port", nullptr);
  Create(Squad::LobbyType::Private);  // a quick second tap
  Bring(*Bob);
  EXPECT_FALSE(HasPopup());
  Bring(cay);
  // The owner stands in team 1, so Bob goes to team 2 and Cay to team 1 again. Moving Cay below
  // makes two in team 2.
  EXPECT_EQ(std::pair(Ours()->GetMember(Bob->Id)->Team(), Ours()->GetMember(cay.Id)->Team()), std::pair(2, 1));
  Squads().ToggleMemberTeam(Ours()->GetMember(cay.Id));
  AWAIT(Ours()->CountInTeam(2) == 2);
  Squads().SetGameMode(GameModeType::DEATHMATCH);
  AWAIT(Ours()->MyRoomSettings().GameMode() == GameModeType::DEATHMATCH);
  // A change of mode must not lose the chosen map.
  EXPECT_EQ(Ours()->MyRoomSettings().MapSystemName(), "Port");

  Squads().SendChatMessage("ready?");
  AWAIT(Ours()->ChatMessages().size() == 1);
  Bob->Try(Operation::ChatMessageSquad, {{Key::Message, "yes"}});
  AWAIT(Ours()->ChatMessages().size() == 2);
  EXPECT_EQ(Ours()->ChatMessages()[1]->Sender->UserID(), Bob->Id);

  Squads().SetSquadType(Squad::LobbyType::Open);
  Screenshot("squad_opens");
  Player.Tap("PromptPopup/Yes");
  // Opening the squad, once confirmed, sends both guests away and leaves the owner alone, with no
  // invitation still listed as sent.
  AWAIT(Ours()->Type() == Squad::LobbyType::Open && Ours()->Members().size() == 1);
  EXPECT_TRUE(Invitations().SentInvitation().empty());

  // The first invitations would end before these.
  RunSeconds(10);
  Bring(*Bob);
  Bring(cay);
  // Three members are more than the new limit of two, so the change of mode is refused and the
  // message names the number.
  Configuration::SetOpenedSquadCapacityTM(2);
  Squads().SetGameMode(GameModeType::TEAM_DEATHMATCH);
  EXPECT_THAT(TakeError(), HasSubstr(" 2 "));
  RunSeconds(10);
  // The first invitations to the same two guests are more than ten seconds older. If their time
  // still ran, it would take these away too early, so both must still be listed now and end later
  // by themselves.
  EXPECT_EQ(Invitations().SentInvitation().size(), 2);
  AWAIT(Invitations().SentInvitation().empty());
}

// On a tablet the popup's button ends where the squad's "Leave" begins.
TEST_F(SquadTest, ASecondTapOnAModeDoesNotLeaveIt) {
  engine::App::SetScreen(1024, 768);
  Player.Tap("Lobby/Squad");
  Player.Tap("Options/Mode");
  // The second tap lands 30 lower, where "Leave" may already lie open once the first has closed
  // the popup. It must neither leave the squad nor bring up a question.
  TapTwice("SelectSquadGameModePopup/Select", {0, 30});
  RunSeconds(1);
  EXPECT_FALSE(HasPopup());
  EXPECT_TRUE(Ours());
}

TEST_F(SquadTest, WhoPressesAButtonAsAFriendLeavesIsHeard) {
  Bob->TryAbout(Self(), Operation::AddFriendRequest);
  AWAIT(People().InboxFriendRequests().size() == 1);
  Link().SendOpAcceptFriendRequest(Bob->Id);
  Player.Tap("Lobby/Squad");
  Player.WaitFor("Online/User");
  Player.Press("Options/Mode");
  // Bob's row disappears between pressing and lifting, which can rebuild the list while the finger
  // is down. The button must still take the lift as a tap.
  Bob->Social->Peer.Disconnect();
  Player.WaitUntilGone("Online/User");
  Player.Lift("Options/Mode");
  Player.WaitFor("SelectSquadGameModePopup");
}

TEST_F(SquadTest, WhoWritesOnSendsEachLine) {
  Player.Tap("Lobby/Squad");
  Player.Tap("Writing/Message");
  // Nothing taps the field again between the two lines, so it has to keep the focus after sending
  // the first. The squad exists because opening the window from the lobby makes one.
  Player.Type("ready\ngo\n");
  AWAIT(Ours()->ChatMessages().size() == 2);
}

TEST_F(SquadTest, AMemberIsOutByKickByTheOwnersLeavingAndByALostLink) {
  Companion cay(Server, "Cay");
  Join(*Bob);
  // The player comes first in the sorted list even when somebody else owns the squad.
  EXPECT_EQ(Ours()->SortedMembers().front()->UserID(), Self());
  // A friend noted here is to be invited as soon as a squad is made. Being kicked has to drop the
  // note, or he would be invited into a later squad.
  Squads().SetInviteFriendOnSquadCreated(std::make_shared<::Player>(cay.Id, "Cay", 6, 0));
  Bob->TryAbout(Self(), Operation::KickFromSquad);
  AWAIT(!Ours());
  EXPECT_FALSE(Squads().InviteFriendOnSquadCreated()) << "the next squad is another matter";
  Join(*Bob);
  // The player is still in Bob's squad here, so accepting Cay's invitation has to move him over.
  // The check of the owner shows that it did.
  Join(cay);
  EXPECT_EQ(Ours()->OwnerID(), cay.Id);
  cay.Try(Operation::LeaveSquad);
  AWAIT(!Ours());
  Join(*Bob);
  Cut("social", Link());
  EXPECT_FALSE(Ours());

  AWAIT(Link().Connected());
  std::optional<bool> outcome;
  // The request for a new squad stays without an answer. Five frames let it leave before the link
  // is cut, and the loss must then report false to the caller; the optional tells that apart from
  // no report at all.
  Server.Break("social/200", {.What = Fault::Kind::Ignore});
  Squads().CreateSquad(Squad::LobbyType::Open, GameModeType::DEATHMATCH, "Port", [&](bool is) { outcome = is; });
  Run(5);
  Cut("social", Link());
  EXPECT_EQ(outcome, false) << "nobody is left waiting";
}

TEST_F(SquadTest, TheOwnerLeadsItIntoOneRoomAndBack) {
  BefriendBob();
  Create(Squad::LobbyType::Private);
  Bring(*Bob);

  // Bob reports a room of his own, so a search for the squad must be refused with his name. The
  // comparison ignores case, since the popup may write the name in capitals.
  Bob->Try(Operation::ChangeState, {{Key::RoomId, 5}, {Key::ServerIpV4, 1}});
  AWAIT(People()[0]->OnlineStatus() == InBattle);
  EXPECT_FALSE(RoomConnectorsFactory::FindSquadRoom(Ours()));
  EXPECT_THAT(engine::ToLower(TakeError()), HasSubstr(engine::ToLower(People()[0]->Name())));
  Bob->Try(Operation::ChangeState, {{Key::RoomId, 0}, {Key::ServerIpV4, 0}});
  AWAIT(People()[0]->OnlineStatus() == Online);

  ExpectComplaint("Signature is null!");
  Server.Break("squad/cbattle/", {});
  // Returns true because the search has begun. The answer without a signature comes later, and
  // only as a popup.
  EXPECT_TRUE(RoomConnectorsFactory::FindSquadRoom(Ours()));
  TakeError();
  AWAIT(!HasPopup());

  // Bob needs his battle link now: once the server calls the squad, he has to join the same battle
  // squad himself with the number from that event.
  Puppet& fighter = Fighter();
  EXPECT_TRUE(RoomConnectorsFactory::FindSquadRoom(Ours()));
  AWAIT(Bob->Social->Events.back().Code == static_cast<int>(Event::ReadyBattleSquad));
  fighter.Link.SendSquadJoin("", Bob->Hear(Event::ReadyBattleSquad).Get<int>(Key::BattleSquadId), 6);
  WaitForBattle();
  Spawn();
  Spawn(fighter);
  // They were in different teams in the squad, and the room must keep them apart.
  EXPECT_NE(Me().Team(), Body(fighter).Team());
  ExpectBobToSee(InBattle);

  LeaveByMenu();
  ExpectBobToSee(Online);
  ASSERT_TRUE(Ours());
  // Leaving the battle doesn't end the squad, so both can search again.
  EXPECT_EQ(Ours()->Members().size(), 2);

  // With this list no map is open to the squad, so the search is refused with a message of its
  // own.
  MapList::Instance().InitBaseList({{1, "Port", 255, "8", 0, false, 1}});
  EXPECT_FALSE(RoomConnectorsFactory::FindSquadRoom(Ours()));
  EXPECT_THAT(engine::ToLower(TakeError()), HasSubstr("no map is open"));
}

TEST_F(SquadTest, AFriendWhoFightsIsInvitedWhenHeIsBack) {
  BefriendBob();
  Bob->Try(Operation::ChangeState, {{Key::RoomId, 5}, {Key::ServerIpV4, 1}});
  AWAIT(People()[0]->OnlineStatus() == InBattle);
  Player.Tap("Lobby/Friends");
  Player.Tap("Friend/More");
  Player.Tap("Actions/ToSquad");
  Player.WaitFor("OpenLobby");
  RunSeconds(2);
  // Bob is still fighting, so the player gets his squad at once while the invitation waits. Two
  // seconds are given for it to go out too early.
  EXPECT_TRUE(Invitations().SentInvitation().empty());

  // By then another one may have his place.
  Companion cay(Server, "Cay");
  Bring(cay);
  Configuration::SetOpenedSquadCapacityTM(2);
  {
    // A status that only newer clients know.
    const auto held = Server.Hold();
    server::social::Tell(Server.TheWorld(), Self(), Event::ChangePlayerState, Bob->Id, {{Key::State, std::uint8_t{9}}});
  }
  // An unknown status has to be taken as Online, or Bob would never count as back. The player and
  // Cay already fill the squad of two, so Cay has to leave before Bob can be asked.
  AWAIT(People()[0]->OnlineStatus() == Online);
  cay.Try(Operation::LeaveSquad);
  AWAIT(Invitations().HaveSentInvitation(Ours()->ID(), Bob->Id));
  EXPECT_EQ(Bob->Hear(Event::Invite2Squad).Get<int>(Key::InviterId), Self());
}

TEST_F(SquadTest, AMemberFollowsOnlyToAServerOfHisOwnList) {
  BefriendBob();
  Join(*Bob);
  const ServerConfig& own = OwnBattleServer();
  ExpectComplaint("Unknown battle server");
  // Equal to the real server in everything but the IPv4 host. A matching id is therefore not
  // enough: the client must refuse the call, show an error and stay in the menu.
  BobCalls(ServerConfig(own.ID(), "127.0.0.2", own.HostV6(), own.TcpPort(), own.UdpPort(), own.Type(), own.Region()),
           1);
  TakeError();
  EXPECT_EQ(engine::Scene::Active().Name(), "Menu");

  Puppet& owner = FollowBobToBattle();
  AWAIT(owner.KnowsBattle && Battle().FindThirdLookPlayer(owner.Actor));
  ExpectBobToSee(InBattle);

  // The server forgets invitations with the link.
  Companion cay(Server, "Cay");
  // Older invitations may still be listed, so the wait below looks for a longer list and not
  // merely for one that isn't empty.
  const std::size_t invited = Invitations().ReceivedInvitation().size();
  cay.Try(Operation::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
  cay.TryAbout(Self(), Operation::Invite2Squad);
  AWAIT(Invitations().ReceivedInvitation().size() > invited);
  Cut("social", Link());
  EXPECT_FALSE(Squads().TakeUnseenInvitation());
  // Bob first sees the player go offline. When the social link is back, the client has to report
  // the battle again, although nothing about the battle itself has changed.
  ExpectBobToSee(Offline);
  ExpectBobToSee(InBattle);
}

// As a newer server may describe it.
TEST_F(SquadTest, AnUnknownOrOverfullSquadIsOpenToWhoIsInIt) {
  constexpr int UNKNOWN = 7;
  for (const int lobby : {UNKNOWN, static_cast<int>(Squad::LobbyType::Open)}) {
    std::vector<Parameters> members;
    for (int id = 1; id <= 9; ++id) {
      // Ids 1 to 8 are strangers and the ninth member is the player. Odd ids give team 2 and even
      // ones team 1, so five stand against four.
      members.push_back({{Key::UserId, id == 9 ? Self() : id}, {Key::Name, "Mate"}, {Key::Team, 1 + id % 2}});
    }
    // Keeps the server's own answer back, so that the one made up below is the only answer to this
    // request. The five frames let the request leave first.
    Server.Break("social/199", {.What = Fault::Kind::Ignore});
    Squads().JoinSquad(5, nullptr);
    Run(5);
    const Parameters squad{{Key::SquadId, 5},       {Key::OwnerId, 1},
                           {Key::LobbyType, lobby}, {Key::Mode, lobby == UNKNOWN ? 200 : 2},
                           {Key::Map, "Canyon"},    {Key::Players, members}};
    {
      const auto held = Server.Hold();
      Server.TheWorld().Links("social", Self()).at(0)->Answer(Operation::JoinSquad, squad, 0);
    }
    AWAIT(Ours() != nullptr);
    GameUI::SquadWindow::ShowIfInSquad();
    // A kind of squad that the client doesn't know is shown as a private one.
    Player.WaitFor(lobby == UNKNOWN ? "PrivateLobby" : "OpenLobby");
    RunSeconds(1);
    EXPECT_FALSE(HasPopup());
    Screenshot("SquadOfKind" + std::to_string(lobby));
    Player.Tap("MainMenuHead/Back");
    AWAIT(!Ours());
  }
}

TEST_F(SquadTest, AMemberIsCalledOutOfTheTutorial) {
  auto& tutorial = Tutorial::MainTutorialController::Instance();
  Join(*Bob);
  // Set before the tutorial starts, so that the last check can tell whether the player's own
  // choice is still in force after he was called away.
  OptionsManager::SetEnableAutoaim(false);
  tutorial.StartTutorial(false);
  Player.WaitFor("TutorialLoc/Overlook_title");
  FollowBobToBattle();
  Spawn();
  EXPECT_FALSE(tutorial.IsTutorialActive());
  EXPECT_FALSE(OptionsManager::EnableAutoaim());
  LeaveByMenu();
}

// ---- clans

class ClanGameTest : public SocialTest {
 protected:
  using Change = Clan::OperationCode;
  using ClanKey = Clan::ParameterCode;
  using State = ClansLogic::ClanRequestState;
  using Rank = ClansLogic::MemberAccessLevel;
  using News = ClanNotificationsManager::EventType;

  static ClansAjaxManager& Web() { return ClansAjaxManager::Instance(); }
  static const ClansLogic::ClanPtr& Ours() { return LocalUser::Clan(); }
  // The part of a web query that names the player. It hides the Me() of the battle fixture, which
  // gives his body in the room.
  static std::string Me() { return "&uid=" + std::to_string(Self()); }

  // Returns the first clan found; at(0) throws if there is none, so the clan must exist before.
  std::shared_ptr<ClansLogic::Clan> Search(const std::string& query) {
    std::shared_ptr<ClansLogic::Clan> found;
    Web().SearchClan(query, 0, ClansLogic::ClanAccessType::Any, [&](const auto& clans) { found = clans->at(0); });
    AWAIT(found != nullptr);
    return found;
  }
  const Blueprint& JoinAndAskForBlueprints(int members) {
    ClanManagerWrapper::SendEntranceRequest(Search("wol"), nullptr);
    // The player counts as online only when he has entered the clan's room. Waiting for the full
    // number makes sure that later events reach him there.
    AWAIT(Ours() && Ours()->GetOnlineMembersCount() == members);
    const Blueprint& blueprint = *ShopManager::Instance().Blueprint().at(1);
    Web().AskBlueprints(Ours(), blueprint, nullptr);
    AWAIT(Ours()->BlueprintsRequests().size() == 1);
    return blueprint;
  }
  // Leaves an application open in a clan where entry has to be granted. Ours() stays empty
  // afterwards, until Bob accepts.
  void ApplyToBob() {
    Bob->FoundClan();
    Bob->Change("caccess/&type=1&lvl=0&trop=0", Change::ChangeAccess);
    ClanManagerWrapper::SendEntranceRequest(Search("wol"), nullptr);
    EXPECT_THAT(engine::ToLower(TakeError()), HasSubstr("request sent"));
  }
};

TEST_F(ClanGameTest, TheFounderLeadsIt) {
  const auto wealth = [] { return std::pair(LocalUser::VCur(), LocalUser::RCur()); };
  const auto before = wealth();
  int answers = 0;
  for (int taps = 0; taps < 2; ++taps) {
    // The second call is made before the first is answered. Both callers must still be given the
    // clan, which makes two answers, while the price may be taken only once.
    EXPECT_EQ(Web().CreateClan("Волки 1", "WLF", "", [&](const auto& clan, State) { answers += clan != nullptr; }),
              State::OK);
  }
  AWAIT(answers == 2 && Ours()->GetOnlineMembersCount() == 1);
  EXPECT_NE(wealth(), before);
  EXPECT_EQ(LocalUser::ClanMember()->MemberAccessLevel(), Rank::Owner);

  Web().ChangeNameAndTag(Ours(), "Bears", "BRS", nullptr);
  // The ampersand would split a web query and [b] looks like a tag. Here, unlike in a chat
  // message, both have to arrive unchanged.
  Web().ChangeDescription(Ours(), "We sleep & we [b]eat", nullptr);
  Web().ChangeClanAccessLevel(Ours(), ClansLogic::ClanAccessType::ByInvite, 5, 0, nullptr);
  AWAIT(Ours()->ClanNameWithTag() == "[BRS] Bears" && Ours()->Desc() == "We sleep & we [b]eat" &&
        Ours()->ClanAccessType() == ClansLogic::ClanAccessType::ByInvite);

  const auto apply = [&] {
    Bob->Clan->Peer.Send(Change::AddInvite, {{1, 1}, {2, Bob->Get("clan/addinvite/&cid=1")["req"].get<std::string>()}});
    AWAIT(Ours()->Requests().size() == 1);
    // Returns a copy, because rejecting or approving the request removes it from the list.
    return *Ours()->Requests()[0];
  };
  Web().RejectRequest(Ours(), apply(), nullptr);
  AWAIT(Ours()->Requests().empty());
  Web().ApproveRequest(Ours(), apply(), nullptr);
  AWAIT(Ours()->MembersCount() == 2);
  EXPECT_EQ(ClanLink().NotificationManager().NewClanEntranceRequestsCount(), 2);
  ClanManagerWrapper::ChangeMemberAccessLvl(Ours(), Ours()->GetMember(Bob->Id), Rank::Moder, nullptr);
  AWAIT(Ours()->GetMember(Bob->Id)->MemberAccessLevel() == Rank::Moder && !HasPopup());

  // The same after a restart; he has paid each price once.
  const auto kept = std::pair(wealth(), Ours()->GetMember(Bob->Id)->ToText());
  Allow("RestartGame");
  CustomSceneManager::Instance().RestartGame(false, "test");
  AWAIT(!People().IsInited());
  Player.WaitUntil([] { return People().IsInited() && Ours()->GetOnlineMembersCount() == 1; }, "he is back", 60);
  EXPECT_EQ(std::pair(wealth(), Ours()->GetMember(Bob->Id)->ToText()), kept);

  Player.WaitFor("Lobby/Friends");
  ClanManagerWrapper::RemoveFromClan(Ours(), Ours()->GetMember(Bob->Id), nullptr);
  Screenshot("clan_excludes");
  Player.Tap("Clans/doYouReallyWantToExcludeMember_confirmBtn");
  AWAIT(Ours()->MembersCount() == 1 && Ours()->MemberRemovedEvents().size() == 1);
  ClanManagerWrapper::LeaveClan(Ours(), nullptr);
  Player.Tap("Clans/btnLeaveClan");
  AWAIT(!Ours() && !HasPopup());
  // The clan outlives its last member: it is found by its tag in small letters and takes the
  // player in again at once.
  ClanManagerWrapper::SendEntranceRequest(Search("brs"), nullptr);
  AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 1 && !HasPopup());
}

TEST_F(ClanGameTest, AnApplicantIsAcceptedTalksTradesAndIsExcluded) {
  std::vector<News> news;
  ClanLink().NotificationManager().OnSomeChangesOccurred.Add(&ClanLink(), "test",
                                                             [&](News what, const auto&) { news.push_back(what); });
  ApplyToBob();
  Bob->Change("accept/" + Me(), Change::AcceptInvite);
  AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2);
  EXPECT_THAT(news, testing::Contains(News::LocalUserEntranceRequestAccepted));

  ClanLink().SendChatMessage("hello");
  Bob->Clan->Peer.Send(Change::ChatMsg, {{ClanKey::Message, "welcome"}});
  // Messages are grouped by sender, so a size of 2 means that both the player and Bob have spoken.
  AWAIT(Ours()->ChatMessages().size() == 2);
  EXPECT_EQ(Ours()->ChatMessages().at(Bob->Id).at(0)->SenderName, Ours()->FounderName());
  EXPECT_EQ(ClanLink().NotificationManager().NewClanChatEventsCount(), 2);

  const Blueprint& blueprint = *ShopManager::Instance().Blueprint().at(1);
  const int owned = blueprint.CurrentCount();
  EXPECT_TRUE(Web().AskBlueprints(Ours(), blueprint, nullptr));
  AWAIT(!Ours()->CanMakeBlueprintsRequest());
  Bob->Change("dbp/&rid=1&cnt=2", Change::BlueprintDonate);
  AWAIT(blueprint.CurrentCount() == owned + 2);
  Bob->Change("rbp/&bid=1", Change::BlueprintRequest);
  AWAIT(Ours()->BlueprintsRequests().size() == 2);
  const ClansLogic::BlueprintRequestPtr his = Ours()->BlueprintsRequests().at(Bob->Id);
  EXPECT_TRUE(Web().DonateBlueprints(Ours(), *his, 1, nullptr));
  // Bob's gift brought owned + 2 and giving one away leaves owned + 1. The next attempt to give 99
  // must fail through its callback alone, without a popup.
  AWAIT(his->DonatedByLocalUser() == 1 && blueprint.CurrentCount() == owned + 1);
  std::optional<bool> outcome;
  Web().DonateBlueprints(Ours(), *his, 99, [&](bool is) { outcome = is; });
  AWAIT(outcome == false);
  EXPECT_FALSE(HasPopup());

  Bob->Change("remove/" + Me(), Change::Remove);
  AWAIT(!Ours());
  EXPECT_THAT(news, testing::Contains(News::LocalUserHasBeenExcludedFromClan));
  // The handler writes to a local vector, so it has to be removed before the test ends.
  ClanLink().NotificationManager().OnSomeChangesOccurred.Remove(&ClanLink(), "test");
}

TEST_F(ClanGameTest, WhatHappensWhileTheLinkIsDownIsCaughtUp) {
  ApplyToBob();
  Cut("clan", ClanLink());
  Bob->Change("accept/" + Me(), Change::AcceptInvite);
  AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2);

  Cut("clan", ClanLink());
  Bob->Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  Bob->Change("cnamtag/&data[name]=Bears&data[tag]=BRS", Change::ChangeNameTag);
  // Bob goes offline while the player is away. The status has to come from what is read on
  // returning, not from what was known before the loss.
  Bob->Clan->Peer.Disconnect();
  AWAIT(Ours()->Name() == "Bears" && LocalUser::ClanMember()->OnlineStatus() == Online);
  EXPECT_EQ(LocalUser::ClanMember()->MemberAccessLevel(), Rank::Moder);
  EXPECT_EQ(Ours()->GetMember(Bob->Id)->OnlineStatus(), Offline);

  Cut("clan", ClanLink());
  Bob->Get("clan/remove/&cid=1" + Me());
  AWAIT(!Ours());
  EXPECT_THAT(TakeError(), HasSubstr("NO LONGER A MEMBER"));
  // Gives a second message about the same exclusion time to appear; only one is wanted.
  RunSeconds(1);
  EXPECT_FALSE(HasPopup());
}

TEST_F(ClanGameTest, BlueprintsThatChangeHandsWhileTheLinkIsDownAreCountedOnce) {
  Bob->FoundClan();
  const Blueprint& blueprint = JoinAndAskForBlueprints(2);
  const int owned = blueprint.CurrentCount();
  Bob->Change("rbp/&bid=1", Change::BlueprintRequest);
  AWAIT(Ours()->BlueprintsRequests().size() == 2);
  const ClansLogic::BlueprintRequestPtr his = Ours()->BlueprintsRequests().at(Bob->Id);

  // The player's own gift is told late, when he is back and has read the clan anew.
  Cut("clan", ClanLink());
  Bob->Change("dbp/&rid=1&cnt=2", Change::BlueprintDonate);
  RunSeconds(1);
  Web().DonateBlueprints(Ours(), *his, 1, nullptr);
  AWAIT(ClanLink().IsConnected());
  RunSeconds(4);
  // Bob's two are added and the player's one is taken off. Were his own gift counted again when it
  // is told late, only owned would remain.
  EXPECT_EQ(blueprint.CurrentCount(), owned + 2 - 1);
  EXPECT_EQ(his->CurrentCount(), 1);
  EXPECT_EQ(Ours()->BlueprintsRequests().at(Self())->CurrentCount(), 2);
}

TEST_F(ClanGameTest, AGiftThatIsToldLateCountsAfterANewerOne) {
  Bob->FoundClan();
  Companion ann(Server, "Ann");
  ann.Change("joinm/", Change::Join);
  const Blueprint& blueprint = JoinAndAskForBlueprints(3);
  const int owned = blueprint.CurrentCount();

  ann.Get("clan/dbp/&cid=1&rid=1&cnt=2");
  // Puts Bob's gift clearly after Ann's, although Ann's is told later. A client that skipped
  // whatever is older than the last change would lose her two; both together make owned + 3.
  RunSeconds(1.5f);
  Bob->Change("dbp/&rid=1&cnt=1", Change::BlueprintDonate);
  AWAIT(blueprint.CurrentCount() == owned + 3);
}

TEST_F(ClanGameTest, AGiftThatIsToldAfterTheStockWasLoadedWithItCountsOnce) {
  Bob->FoundClan();
  const Blueprint& blueprint = JoinAndAskForBlueprints(2);
  const int owned = blueprint.CurrentCount();

  // The stock is asked for a second time, since another request crosses the first.
  Server.Break("pl/inv/", {.What = Fault::Kind::Delay, .Milliseconds = 1000});
  Cut("clan", ClanLink());
  // Forgets the old Online, so that the wait below can end only when the clan has been read again.
  LocalUser::ClanMember()->ForgetState();
  AWAIT(ClanLink().IsConnected() && LocalUser::ClanMember()->OnlineStatus() == UserOnlineStatus::Online);
  // The gift is made while the stock is still being loaded, so the loaded number may already
  // contain it. The word about it that follows must not raise owned + 2 to owned + 4.
  Bob->Get("clan/dbp/&cid=1&rid=1&cnt=2");
  Search("wol");
  AWAIT(Ours()->BlueprintsRequests().at(Self())->CurrentCount() == 2);
  RunSeconds(4);
  EXPECT_EQ(Ours()->BlueprintsRequests().at(Self())->CurrentCount(), 2);
  EXPECT_EQ(blueprint.CurrentCount(), owned + 2);
}

// The client's clocks depend on the moments within a second at which it has learnt them.
TEST_F(ClanGameTest, AChangeRightAfterTheReadingIsTakenAtAnyMomentOfASecond) {
  // The clock counts in steps of 100 nanoseconds, so dividing by 1'000'000 gives tenths of a
  // second: 12'345'678 gives 12, and the remainder 2 is the tenth within its second.
  const auto awaitTenth = [this](int tenth) { AWAIT(engine::Time::UtcNow() / 1'000'000 % 10 == tenth); };
  Bob->FoundClan();
  const auto clan = Search("wol");
  for (const int webClockError : {0, -1, -2}) {
    for (const int tenth : {1, 4, 6, 9, 9}) {
      SCOPED_TRACE(testing::Message() << "error " << webClockError << ", tenth " << tenth);
      UnixTime::TimeDifferenceWithPHP = webClockError;
      awaitTenth(tenth);
      Web().JoinClan(clan, nullptr);
      AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2);
      // The promotion can fall into the same second as the reading of the clan, or seem older when
      // the web clock is off. If the client took it for something already read, the rank would
      // never become Moder and the wait would fail.
      Bob->Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
      AWAIT(LocalUser::ClanMember()->MemberAccessLevel() == Rank::Moder);
      Web().LeaveClan(Ours(), nullptr);
      AWAIT(!Ours());
    }
  }
}

TEST_F(ClanGameTest, WhoComesWhileThePlayerIsOnHisWayIntoTheRoomIsSeenIfHeStays) {
  const auto readings = [this] {
    return std::ranges::count_if(Server.TheWeb().Requests(),
                                 [](const auto& url) { return url.starts_with("clan/i/"); });
  };
  Bob->FoundClan();
  const auto clan = Search("wol");
  // The clan is read at once, and the answers are slow.
  Server.Break("clan/i/", {.What = Fault::Kind::Delay, .Milliseconds = 1000, .Times = 2});
  Web().JoinClan(clan, nullptr);
  // The first reading must be on its way before anybody else comes, so that Ann and Cay arrive
  // behind its back.
  AWAIT(readings() == 1);
  Companion ann(Server, "Ann");
  Companion cay(Server, "Cay");
  ann.Change("joinm/", Change::Join);
  ann.Clan->Peer.Send(Change::ChatMsg, {{ClanKey::Message, "hello"}});
  cay.Change("joinm/", Change::Join);
  AWAIT(readings() == 2);
  // The first reading knew only Bob and the player. Cay now leaves while the second is under way,
  // so that one may still list him.
  EXPECT_EQ(Ours()->MembersCount(), 2);
  cay.Change("leave/", Change::Leave);
  AWAIT(Ours()->GetOnlineMembersCount() == 3);
  EXPECT_EQ(Ours()->ChatMessages().at(ann.Id).at(0)->SenderName, Ours()->GetMember(ann.Id)->Name());
  RunSeconds(1);
  // Bob, the player and Ann remain. The third reading puts right what the second had seen, and
  // after one more second there has been no fourth.
  EXPECT_EQ(std::pair(Ours()->MembersCount(), readings()), std::pair(3, std::ptrdiff_t{3}))
      << "Cay left during the second one";
}

TEST_F(ClanGameTest, WhoLeavesBeforeHeHasEnteredTheRoomIsOut) {
  Bob->FoundClan();
  const auto clan = Search("wol");
  Server.Break(Format("clan/{0}", static_cast<int>(Change::Join)), {.What = Fault::Kind::Delay, .Milliseconds = 2000});
  Web().JoinClan(clan, nullptr);
  AWAIT(Ours() != nullptr);
  Web().LeaveClan(Ours(), nullptr);
  AWAIT(!Ours());
  // Three seconds are longer than the delay of two, so the held entry has gone through by now. It
  // must not bring him back into the clan or show an error.
  RunSeconds(3);
  EXPECT_FALSE(Ours() || HasPopup());
}

TEST_F(ClanGameTest, WhoIsPromotedOnHisWayIntoTheRoomHasHisRankInIt) {
  Bob->FoundClan();
  const auto clan = Search("wol");
  Server.Break(Format("clan/{0}", static_cast<int>(Change::Join)), {.What = Fault::Kind::Delay, .Milliseconds = 2000});
  Web().JoinClan(clan, nullptr);
  AWAIT(Ours() != nullptr);
  // The player is a member already but not yet in the room, so he can't hear of this there. His
  // new rank has to reach him when he enters.
  Bob->Change("cmaccess/&mlvl=3" + Me(), Change::ChangeMemberLevel);
  AWAIT(LocalUser::ClanMember()->MemberAccessLevel() == Rank::Moder);
}

// The server tells a change by itself when the player's client is so long about it.
TEST_F(ClanGameTest, ChangesWithSlowAnswersAreMadeAndToldOnce) {
  Bob->FoundClan();
  ClanManagerWrapper::SendEntranceRequest(Search("wol"), nullptr);
  AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2);
  Bob->Change("cmaccess/&mlvl=4" + Me(), Change::ChangeMemberLevel);
  AWAIT(LocalUser::ClanMember()->MemberAccessLevel() == Rank::Admin);

  const Fault slow{.What = Fault::Kind::Delay, .Milliseconds = 9000};
  Server.Break("clan/cdesc/", slow);
  Server.Break("clan/rbp/", slow);
  std::optional<State> outcome;
  Web().ChangeDescription(Ours(), "We sleep and we eat", [&](State state) { outcome = state; });
  Web().AskBlueprints(Ours(), *ShopManager::Instance().Blueprint().at(1), nullptr);
  // Both changes show before their own answers, which take nine seconds. When those arrive at
  // last, the callback still gets OK, and telling the change again must not lead to an error
  // popup.
  AWAIT(Ours()->Desc() == "We sleep and we eat" && Ours()->BlueprintsRequests().size() == 1);
  EXPECT_FALSE(outcome) << "the answer is still on its way";
  AWAIT(outcome == State::OK);
  AWAIT(Ajax::Complete());
  RunSeconds(1);
  EXPECT_FALSE(HasPopup());
}

TEST_F(ClanGameTest, TheLobbyCountsWhatIsSaidInTheClan) {
  Bob->FoundClan();
  ClanManagerWrapper::SendEntranceRequest(Search("wol"), nullptr);
  AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2);
  Player.GoToLobby();
  for (const char* text : {"one", "two"}) {
    Bob->Clan->Peer.Send(Change::ChatMsg, {{ClanKey::Message, text}});
  }
  AWAIT(Player.Read("Lobby/Clans/Badge") == "2");
  Player.Tap("Lobby/Clans");
  Player.Tap("Clan/Tabs/Chat");
  Player.WaitFor("ChatPage");
  Bob->Clan->Peer.Send(Change::ChatMsg, {{ClanKey::Message, "in the open chat"}});
  Player.WaitFor("*in the open chat*");
  const auto restart = [this] {
    CustomSceneManager::Instance().RestartGame(false, "test");
    // Lets the restart begin, so that the old lobby isn't taken for the new one.
    Player.Wait(0.1f);
    Player.GoToLobby();
    AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2);
    // Time for a badge to come up again if the read messages were counted anew.
    RunSeconds(2);
  };
  restart();
  EXPECT_FALSE(Player.Sees("Lobby/Clans/Badge")) << "he has read all";
  Bob->Clan->Peer.Send(Change::ChatMsg, {{ClanKey::Message, "three"}});
  AWAIT(Player.Read("Lobby/Clans/Badge") == "1");
  restart();
  EXPECT_EQ(Player.Read("Lobby/Clans/Badge"), "1") << "he hasn't read that one";

  // Nor will he ever, once he is excluded.
  Bob->Change("remove/" + Me(), Change::Remove);
  TakeError();
  Player.WaitUntilGone("Lobby/Clans/Badge");
}

TEST_F(ClanGameTest, EveryFailureReachesTheCallerOnce) {
  Bob->FoundClan();
  const auto clan = Search("");
  const std::pair<Fault, State> cases[] = {
      {{.Code = 358}, State::ClanIsFull},
      {{.What = Fault::Kind::Answer, .Text = R"({"result":false,"code":0})"}, State::UnknownError},
      {{.What = Fault::Kind::Answer, .Text = "<html>"}, State::UnknownError},
      {{.What = Fault::Kind::Answer, .Text = "down", .Status = 500, .Times = 6}, State::UnknownError}};
  Allow("[ClansAjaxManager]");
  Allow("[Ajax]");
  for (const auto& [fault, state] : cases) {
    std::vector<State> told;
    Server.Break("clan/joinm/", fault);
    ClanManagerWrapper::SendEntranceRequest(clan, [&](State outcome) { told.push_back(outcome); });
    Player.WaitFor("GameErrorPopup", 20);
    TakeError();
    AWAIT(!HasPopup());
    // Exactly one call with the expected state: neither silence nor a second report after the
    // popup.
    EXPECT_THAT(told, testing::ElementsAre(state));
  }
  ClanManagerWrapper::SendEntranceRequest(clan, nullptr);
  AWAIT(Ours() && Ours()->GetOnlineMembersCount() == 2 && !HasPopup());
}

// The server makes the change, and is heard of no more on that path.
TEST_F(ClanGameTest, AChangeWhoseAnswersAreAllLostIsSeenAllTheSame) {
  Allow("[ClansAjaxManager]");
  Allow("[Ajax]");
  // Compares the purse and the clan's name in the client with the server's world. All requests
  // must be finished first, or the client could still be about to learn something.
  const auto agree = [this] {
    AWAIT(Ajax::Complete());
    const auto held = Server.Hold();
    server::Player& me = *Server.TheWorld().Find(Self());
    EXPECT_EQ(std::tuple(LocalUser::VCur(), LocalUser::RCur(), Ours() ? Ours()->Name() : ""),
              std::tuple(me["info"]["vcur"], me["info"]["rcur"], me["cl"].value("n", "")));
  };
  Bob->FoundClan();
  std::vector<State> told;
  const auto note = [&](State state) { told.push_back(state); };
  for (const char* path : {"clan/joinm/", "clan/leave/", "clan/create/", "clan/cnamtag/"}) {
    // A count of -1 sets no end to the fault, so repeating the request doesn't help either.
    Server.Break(path, {.What = Fault::Kind::Lose, .Times = -1});
  }
  const auto isTold = [&](std::size_t count) {
    // The long limit leaves room for the repeats to run out before the caller is told.
    Player.WaitUntil([&] { return told.size() == count; }, "the caller is told", 60);
    agree();
  };

  Web().JoinClan(Search("wol"), note);
  isTold(1);
  EXPECT_EQ(Ours()->GetMember(Self())->MemberAccessLevel(), Rank::User);
  AWAIT(Ours()->GetOnlineMembersCount() == 2);
  Web().LeaveClan(Ours(), [&](bool isDone) { note(isDone ? State::OK : State::UnknownError); });
  isTold(2);
  EXPECT_FALSE(Ours());
  Web().CreateClan("Bears", "BRS", "", [&](const auto&, State state) { note(state); });
  isTold(3);
  Web().ChangeNameAndTag(Ours(), "Foxes", "FXS", note);
  isTold(4);
  // Each change counts as done although none of its answers arrived, so the client has to find out
  // from the server's state what became of it.
  EXPECT_THAT(told, testing::Each(State::OK));
  EXPECT_TRUE(LocalUser::HaveUserCreatedClan());
}

}  // namespace
}  // namespace test
