/*
 * Lets several persons use a local server through its web side and their social and clan links,
 * and checks what each is answered, refused or told. A clan change takes two steps: the web server
 * makes it and returns a signed text, which the person then hands to the clan server, and that
 * tells the members. The persons share one server and its clock, so the steps of a test build on
 * each other. Hear drops the events it passes over, so successive calls for one person also check
 * the order in which things were told.
 */
#include "tests/server/community/Person.h"

namespace test {
namespace {

using server::Json;
using People = std::vector<Parameters>;

class CommunityTest : public EngineTest {
 protected:
  // Replaces any running server: emplace destroys the old one before it makes the new one, which
  // is given the same save file. What a test finds after a second start must therefore have been
  // saved.
  server::LocalServer& Start() {
    _server.emplace(server::Options{.SaveFile = Folder() + "players.json",
                                    .Newcomer = {.Level = 6, .Credits = 20'000, .Gold = 120}});
    _server->SetTime(NOON);
    return *_server;
  }
  // The persons must come again because their links led to the server that is gone. Come makes
  // both links anew, so events not yet read from the old ones are lost.
  void Restart() {
    Start();
    for (Person* person : {&Ann, &Bob, &Cay}) {
      person->Come(*_server);
    }
  }

  // Has to stand before the persons. Ann's initializer fills it through Start, and Bob and Cay
  // then dereference it. On destruction the order is reversed, so the persons go while the server
  // still exists.
  std::optional<server::LocalServer> _server;
  Person Ann{Start(), "Ann"};
  Person Bob{*_server, "Bob"};
  Person Cay{*_server, "Cay"};
};

// ---- the social server

class SocialServerTest : public CommunityTest {
 protected:
  using Operation = Social::OperationCode;
  using Event = Social::EventCode;
  using Key = Social::ParameterCode;
  using enum Social::Operations::ReturnCode;

  static Parameters About(const Person& person) { return {{Key::UserId, person.Id}}; }
  static Parameters Options(int lobby) { return {{Key::LobbyType, lobby}, {Key::Mode, 2}, {Key::Map, "Port"}}; }
  // Takes the squad's id from the invitation instead of assuming it, and returns the code the
  // guest gets for joining. Ann must already own a squad with a free place, or the invitation
  // itself fails the expectation.
  Social::Operations::ReturnCode Bring(Person& guest) {
    EXPECT_EQ(Ann.Try(Operation::Invite2Squad, About(guest)), Ok);
    return guest.Try(Operation::JoinSquad, {{Key::SquadId, guest.Hear(Event::Invite2Squad).Get<int>(Key::SquadId)}});
  }
};

TEST_F(SocialServerTest, FriendsAreAskedSeeEachOtherTalkAndPart) {
  const Parameters hello{{Key::UserId, Bob.Id}, {Key::Message, "[b]hello"}};
  // Each call reads the next state event, so there must be one call per change and in the same
  // order: 1 once they are friends, 2 when Bob is in room 7, 0 when his link is cut.
  const auto statusOfBob = [this] { return Ann.Hear(Event::ChangePlayerState).Get<std::uint8_t>(Key::State); };
  // The search ignores case: Bob's name is written Player1002.
  EXPECT_EQ(Ann.Get("account/searcname/&v=player1002")["names"].at(0)["i"], Bob.Id);
  // Neither a message nor an acceptance works before there is a friendship or a request to build
  // on.
  EXPECT_EQ(Ann.Try(Operation::PrivateChatMessage, hello), UserNotFound);
  EXPECT_EQ(Ann.Try(Operation::AcceptFriendRequest, About(Bob)), UserNotFound);
  ASSERT_EQ(Ann.Try(Operation::AddFriendRequest, About(Bob)), Ok);
  EXPECT_EQ(Bob.Hear(Event::AddFriend).Get<Parameters>(Key::Friends).Get<std::int16_t>(Key::UserLevel), 6);
  // The first request is still open, so a second one to the same person is refused.
  EXPECT_EQ(Ann.Try(Operation::AddFriendRequest, About(Bob)), InvalidOperation);
  Cay.Try(Operation::AddFriendRequest, About(Bob));

  // Ann's and Cay's requests were made before this, so the 2 in Bob's inbox show that open
  // requests outlive the server.
  Restart();
  Bob.Try(Operation::FriendList);
  EXPECT_EQ(Bob.Answer().Get<People>(Key::InboxRequests).size(), 2);
  Bob.Try(Operation::DeclineFriendRequest, About(Cay));
  EXPECT_EQ(Cay.Hear(Event::DeclineFriend).Get<int>(Key::UserId), Bob.Id);
  Bob.Try(Operation::AcceptFriendRequest, About(Ann));
  EXPECT_EQ(Ann.Hear(Event::AcceptFriend).Get<std::int64_t>(Key::Time), NOON);
  EXPECT_EQ(statusOfBob(), 1);
  EXPECT_EQ(Ann.Try(Operation::PrivateChatMessage, hello), Ok);
  EXPECT_EQ(Bob.Hear(Event::PrivateChat).Get<std::string>(Key::Message), "[b]hello");
  Bob.Try(Operation::ChangeState, {{Key::RoomId, 7}, {Key::ServerIpV4, 1}});
  EXPECT_EQ(statusOfBob(), 2);
  Bob.Social->Peer.Disconnect();
  Bob.Social->Peer.Service();
  EXPECT_EQ(statusOfBob(), 0);

  // Bob is offline when he is removed. He needs a new link to ask for his lists, and the one
  // answer to FriendList serves all three checks.
  EXPECT_EQ(Ann.Try(Operation::RemoveFriend, About(Bob)), Ok);
  Bob.Come(*_server);
  Bob.Try(Operation::FriendList);
  for (const Key list : {Key::Friends, Key::InboxRequests, Key::OutboxRequests}) {
    EXPECT_TRUE(Bob.Answer().Get<People>(list).empty());
  }
}

TEST_F(SocialServerTest, ASquadTakesThoseWhoAreInvitedAndObeysItsOwner) {
  // The limit of 2 makes the squad full as soon as Bob joins Ann. It is for the open lobby, type
  // 0; after the change to type 1 below, Cay fits in as the third.
  _server->Set("settings/members of an open squad in team modes=2");
  ASSERT_EQ(Ann.Try(Operation::CreateSquad, Options(0)), Ok);
  EXPECT_EQ(Ann.Hear(Event::JoinSquad).Get<int>(Key::UserId), Ann.Id);
  EXPECT_EQ(Bob.Try(Operation::JoinSquad, {{Key::SquadId, 1}}), InvalidOperation);
  // Cay is invited while there is still a place, so that her open invitation has to be withdrawn
  // when Bob takes it.
  Ann.Try(Operation::Invite2Squad, About(Cay));
  ASSERT_EQ(Bring(Bob), Ok);
  EXPECT_EQ(Bob.Answer().Get<People>(Key::Players).size(), 2);
  EXPECT_EQ(Ann.Hear(Event::JoinSquad).Get<std::string>(Key::Name), "Player1002");
  EXPECT_EQ(Cay.Hear(Event::LeaveSquad).Get<int>(Key::SquadId), 1) << "the squad is full";
  EXPECT_EQ(Cay.Try(Operation::JoinSquad, {{Key::SquadId, 1}}), SquadMemberLimit);
  EXPECT_EQ(Ann.Try(Operation::Invite2Squad, About(Cay)), SquadMemberLimit);
  // The same request is refused from a member and accepted from the owner.
  EXPECT_EQ(Bob.Try(Operation::ChangeSquadOption, Options(1)), InvalidOperation);
  Ann.Try(Operation::ChangeSquadOption, Options(1));
  EXPECT_EQ(Bob.Hear(Event::ChangeOptionSquad).Get<int>(Key::LobbyType), 1);
  // Done before Cay enters, so that the list she gets on joining must already show Bob, its second
  // entry, in team 2.
  Ann.Try(Operation::ChangeTeamSquad, {{Key::UserId, Bob.Id}, {Key::Team, 2}});
  ASSERT_EQ(Bring(Cay), Ok);
  EXPECT_EQ(Cay.Answer().Get<People>(Key::Players).at(1).Get<int>(Key::Team), 2);

  Cay.Try(Operation::ChatMessageSquad, {{Key::Message, "go"}});
  EXPECT_EQ(Cay.Hear(Event::ChatMessageSquad).Get<std::string>(Key::Message), "go");
  Ann.Try(Operation::ReadyBattleSquad, {{Key::ServerId, "{}"}, {Key::BattleSquadId, 9}});
  EXPECT_EQ(Bob.Hear(Event::ReadyBattleSquad).Get<int>(Key::BattleSquadId), 9);
  // A kick uses up the right to enter: without a new invitation Cay gets the same refusal as Bob
  // did before he was invited.
  Ann.Try(Operation::KickFromSquad, About(Cay));
  EXPECT_EQ(Cay.Hear(Event::KickFromSquad).Get<int>(Key::AuthID), Ann.Id);
  EXPECT_EQ(Cay.Try(Operation::JoinSquad, {{Key::SquadId, 1}}), InvalidOperation);

  // Leaves an invitation open, so that Ann's departure has to reach both a member and somebody who
  // was only asked.
  Ann.Try(Operation::Invite2Squad, About(Cay));
  Ann.Come(*_server);  // her link was lost, and the server hasn't noticed
  EXPECT_EQ(Bob.Hear(Event::LeaveSquad).Get<int>(Key::UserId), Ann.Id);
  EXPECT_EQ(Cay.Hear(Event::LeaveSquad).Get<int>(Key::SquadId), 1) << "the invitation is void";
  EXPECT_EQ(Bob.Try(Operation::LeaveSquad), Ok);
  // Works only if the server no longer counts Ann as a member of her former squad.
  EXPECT_EQ(Ann.Try(Operation::CreateSquad, Options(0)), Ok);
}

// ---- clans

class ClanServerTest : public CommunityTest {
 protected:
  using enum Clan::OperationCode;
  using Key = Clan::ParameterCode;

  // Founds the clan with id 1, the id that Change and Refusal add to every request. Founding
  // happens at the web server only, so Ann still has to enter at the clan server before she hears
  // its events.
  ClanServerTest() {
    EXPECT_EQ(Ann.Get("clan/create/&data[name]=Dock+Rats&data[tag]=RAT")["id"], 1);
    Ann.Change("reqjoin/", Join);
  }
  Json Information(const Person& asker) { return asker.Get("clan/i/&cid=1"); }
};

TEST_F(ClanServerTest, NamesAreCheckedAndUniqueAndAClanCosts) {
  // The plus signs stand for spaces. Names and tags are compared without regard to case, so "DOCK
  // rats" and "rat" are taken. ЧАЙ passes as three characters although it has six bytes. The order
  // matters: the seventh case succeeds with code 0, and only therefore is the eighth, valid in
  // itself, refused with 357, as Bob now has a clan.
  const std::pair<const char*, int> cases[] = {{"ab&data[tag]=ABC", 351},        {"[b]old&data[tag]=ABC", 350},
                                               {"DOCK+rats&data[tag]=ABC", 352}, {"Gulls&data[tag]=ABCDE", 354},
                                               {"Gulls&data[tag]=A+C", 353},     {"Gulls&data[tag]=rat", 355},
                                               {"Чайки&data[tag]=ЧАЙ", 0},       {"Gulls&data[tag]=GUL", 357}};
  for (const auto& [names, code] : cases) {
    EXPECT_EQ(Bob.Refusal(std::string("create/&data[name]=") + names), code) << names;
  }
  // One founding costs 3,000 of the 20,000 credits; the seven refusals cost nothing.
  EXPECT_EQ(Bob.Get("pl/i/")["info"]["vcur"], 17'000);
  EXPECT_EQ(Cay.Get("clan/g/")["d"].size(), 2);
  EXPECT_EQ(Cay.Get("clan/src/&val=чай&type=-1")["d"].at(0)["fn"], "Player1002");
  EXPECT_EQ(Cay.Get("clan/src/&val=rat&type=1")["d"].size(), 0);
  EXPECT_EQ(Ann.Change("cnamtag/&data[name]=Rats&data[tag]=RATS", ChangeNameTag).Get<std::string>(Key::Tag), "RATS");
  EXPECT_EQ(Ann.Get("pl/i/")["cl"]["t"], "RATS");
}

TEST_F(ClanServerTest, AnApplicantIsAcceptedTalksRisesAndIsExcluded) {
  // Closes the clan to direct entry: joinm is now refused, and reqjoin stays refused until an
  // application has been accepted. Bob's level of 6 meets the minimum of 5.
  Ann.Change("caccess/&type=1&lvl=5&trop=0", ChangeAccess);
  EXPECT_EQ(Bob.Refusal("joinm/"), 365);
  EXPECT_EQ(Bob.Refusal("reqjoin/"), 360);
  // Uses Get and not Change, so nothing is handed to the clan server. The wait gives the server
  // time to tell Ann by itself.
  Bob.Get("clan/addinvite/&cid=1");
  RunSeconds(3.1f);
  EXPECT_EQ(Ann.Hear(AddInvite).Get<std::int16_t>(Key::UserLevel), 6) << "though his client never handed it over";
  EXPECT_EQ(Cay.Refusal("accept/" + Bob.Uid()), 360);
  EXPECT_EQ(Ann.Change("accept/" + Bob.Uid(), AcceptInvite).Get<int>(Key::InvitedId), Bob.Id);
  // Bob has asked nothing over his clan link in this test, so this response comes unasked and
  // tells him which clan took him.
  ASSERT_TRUE(Bob.Clan->Await([this] { return !Bob.Clan->Responses.empty(); }));
  EXPECT_EQ(Bob.Clan->Responses[0].Parameters->Get<int>(Key::ClanId), 1);

  Restart();
  // Membership comes from the save file, but the links are new, so both enter the clan server
  // again.
  Ann.Change("reqjoin/", Join);
  EXPECT_EQ(Bob.Change("reqjoin/", Join).Get<int>(Key::MemberLevel), 2);
  EXPECT_EQ(Information(Cay)["i"]["mcnt"], 2);
  // Sends two states within one second on purpose: the server must give the second a later time
  // than the first.
  for (const int battle : {5, 0}) {
    Bob.Clan->Peer.Send(ChangeState, {{Key::RoomId, battle}, {Key::ServerIpV4, 1}});
  }
  Bob.Clan->Peer.Send(ChatMsg, {{Key::Message, "ahoy"}});
  Bob.Hear(ChatMsg);
  const auto first = Ann.Hear(ChangeState).Get<std::int64_t>(Key::Time);
  EXPECT_GT(Ann.Hear(ChangeState).Get<std::int64_t>(Key::Time), first) << "a client drops what has the same second";
  EXPECT_EQ(Ann.Hear(ChatMsg).Get<int>(Key::AuthID), Bob.Id);
  EXPECT_NE(Cay.Clan->Ask(ChatMsg, {{Key::Message, "me too"}}).ReturnCode, 0);
  EXPECT_NE(Cay.Clan->Ask(Join, {{Key::ClanId, 1}, {Key::Signature, "forged"}}).ReturnCode, 0);

  // Bob has rank 2 and may not describe the clan. Ann may raise him to 4 but not to her own 5, and
  // with 4 he still can't remove her.
  EXPECT_EQ(Bob.Refusal("cdesc/&data[desc]=Mine+from+now+on"), 360);
  EXPECT_EQ(Ann.Refusal("cmaccess/&mlvl=5" + Bob.Uid()), 360);
  Ann.Change("cmaccess/&mlvl=4" + Bob.Uid(), ChangeMemberLevel);
  EXPECT_EQ(Bob.Refusal("remove/" + Ann.Uid()), 360);
  Ann.Change("remove/" + Bob.Uid(), Remove);
  EXPECT_EQ(Bob.Hear(Remove).Get<int>(Key::MemberId), Bob.Id);
  EXPECT_EQ(Bob.Get("pl/i/")["cl"]["cid"], 1) << "his client may have missed it";
  // Asking with cid=0 confirms that Bob knows of his removal; until then his profile goes on
  // naming the clan.
  Bob.Get("clan/gmreqsc/&cid=0");
  EXPECT_EQ(Bob.Get("pl/i/")["cl"]["cid"], 0);
  // The last member goes, and the clan vanishes from the list. It isn't lost, though: its founder
  // can come back with joinf and has rank 5 again.
  Ann.Change("leave/", Leave);
  EXPECT_EQ(Bob.Get("clan/g/")["d"].size(), 0);
  EXPECT_EQ(Ann.Change("joinf/", Join).Get<int>(Key::MemberLevel), 5);
}

TEST_F(ClanServerTest, WhatTwoChangeAtOnceIsToldInTheOrderInWhichItWasChanged) {
  Person dan{*_server, "Dan"};
  for (Person* member : {&Bob, &Cay, &dan}) {
    member->Change("joinm/", Join);
  }
  // With rank 4 Bob is able to do his part in all three cases, both the renaming and the changes
  // to Dan.
  Ann.Change("cmaccess/&mlvl=4" + Bob.Uid(), ChangeMemberLevel);
  struct Deed {
    Person& Who;
    std::string Request;
    Clan::OperationCode Operation;
  };
  // In each pair the first deed is done first at the web server but handed over last. The final
  // pair removes Dan, which the part after the loop relies on when he enters anew.
  const Deed cases[][2] = {
      {{Ann, "cmaccess/&mlvl=3" + dan.Uid(), ChangeMemberLevel},
       {Bob, "cmaccess/&mlvl=2" + dan.Uid(), ChangeMemberLevel}},
      {{Ann, "cnamtag/&data[name]=Rats&data[tag]=RATS", ChangeNameTag},
       {Bob, "cnamtag/&data[name]=Mice&data[tag]=MICE", ChangeNameTag}},
      {{Bob, "cmaccess/&mlvl=3" + dan.Uid(), ChangeMemberLevel}, {Ann, "remove/" + dan.Uid(), Remove}}};
  // Cay has heard of all that this one has handed over.
  const auto settle = [this](Person& who) {
    // The message serves as a marker: it follows on the same link whatever this person sent
    // before, so once Cay hears it, the rest has reached her too.
    who.Clan->Peer.Send(ChatMsg, {{Key::Message, "done"}});
    who.Clan->Peer.Service();
    Cay.Hear(ChatMsg);
  };
  // Makes the change at the web server and returns its signed text without handing it over, which
  // Change would do at once.
  const auto sign = [](const Deed& deed) -> std::string {
    return deed.Who.Get("clan/" + deed.Request + "&cid=1").at("req");
  };
  for (const auto& [first, second] : cases) {
    // Clears away events of earlier rounds, so that the position noted next marks the start of
    // this one.
    settle(Ann);
    const std::size_t before = Cay.Clan->Read;
    const std::string signature = sign(first);
    second.Who.Clan->Peer.Send(second.Operation, {{1, 1}, {2, sign(second)}});
    settle(second.Who);
    // By now the first deed must have been told, ahead of the second. Handing it over late must
    // not make it be told again, as exactly two events are expected.
    first.Who.Clan->Peer.Send(first.Operation, {{1, 1}, {2, signature}});
    settle(first.Who);
    using Told = std::pair<Clan::OperationCode, int>;
    std::vector<Told> heard;
    for (std::size_t i = before; i < Cay.Clan->Read; ++i) {
      const engine::EventData& event = Cay.Clan->Events[i];
      heard.emplace_back(static_cast<Clan::OperationCode>(event.Code), event.Parameters.Get<int>(Key::AuthID));
    }
    std::erase_if(heard, [](const Told& told) { return told.first == ChatMsg; });
    EXPECT_THAT(heard,
                testing::ElementsAre(Told(first.Operation, first.Who.Id), Told(second.Operation, second.Who.Id)));
  }

  // Who is promoted before he enters comes with his new rank.
  const std::string entry = sign({dan, "joinm/", Join});
  // Dan's entry was signed while he still had the rank of a newcomer, so the 3 can't come from
  // that moment.
  Ann.Change("cmaccess/&mlvl=3" + dan.Uid(), ChangeMemberLevel);
  dan.Clan->Peer.Send(Join, {{1, 1}, {2, entry}});
  dan.Clan->Peer.Service();
  EXPECT_EQ(Cay.Hear(Join).Get<int>(Key::MemberLevel), 3);

  // What nobody has to hand over comes in its turn, too.
  sign({Ann, "cmaccess/&mlvl=3" + Bob.Uid(), ChangeMemberLevel});
  // With the owner gone, another member is raised to 5. Cay must hear of Bob's 3 first and of that
  // 5 afterwards, though neither request was handed over.
  sign({Ann, "leave/", Leave});
  for (const int rank : {3, 5}) {
    EXPECT_EQ(Cay.Hear(ChangeMemberLevel).Get<int>(Key::MemberLevel), rank);
  }
}

TEST_F(ClanServerTest, TheNextInRankLeadsUntilTheFounderIsBack) {
  const auto ranks = [this] {
    const Json clan = Information(Cay);
    std::vector<int> ranks;
    for (const Json& member : clan["m"]) {
      ranks.push_back(member["mlvl"]);
    }
    return ranks;
  };
  Bob.Change("joinm/", Join);
  Cay.Change("joinm/", Join);
  Ann.Change("cmaccess/&mlvl=3" + Cay.Uid(), ChangeMemberLevel);
  // Takes Cay's rise to 3 out of Bob's events, so that his next one is the rise to 5 when Ann
  // leaves.
  Bob.Hear(ChangeMemberLevel);
  Ann.Change("leave/", Leave);
  EXPECT_EQ(Bob.Hear(ChangeMemberLevel).Get<int>(Key::MemberId), Cay.Id);
  EXPECT_EQ(ranks(), std::vector({2, 5}));
  EXPECT_EQ(Cay.Change("caccess/&type=1&lvl=5&trop=0", ChangeAccess).Get<int>(Key::AccessType), 1);

  // Cay, who led meanwhile, steps down to 4 and not to his earlier 3. Ann comes back as the last
  // in the list, hence 2, 4, 5.
  Ann.Change("joinf/", Join);
  EXPECT_EQ(Bob.Hear(ChangeMemberLevel).Get<int>(Key::MemberLevel), 4);
  EXPECT_EQ(ranks(), std::vector({2, 4, 5}));

  {
    // Takes Ann, at index 2, out of the data directly, so nobody is promoted as in a normal leave.
    // The next reading must make up for it and raise Cay from 4 to 5. The block ends first, so
    // nothing is held while ranks() asks.
    const auto held = _server->Hold();
    _server->TheWorld().Clans["1"]["m"].erase(2);
  }
  EXPECT_EQ(ranks(), std::vector({2, 5})) << "as saves have it in which nobody took his place";
}

TEST_F(ClanServerTest, BlueprintsMoveFromGiverToAskerWithinTheLimits) {
  const auto blueprints = [](const Person& person) { return person.Get("pl/inv/")["data"]["bp"][0]["cnt"].get<int>(); };
  Bob.Change("joinm/", Join);
  EXPECT_EQ(Bob.Refusal("rbp/&bid=2"), 363) << "he has none of these";
  EXPECT_EQ(Bob.Change("rbp/&bid=1", BlueprintRequest).Get<int>(Key::BPMaxCount), 10);
  EXPECT_EQ(Bob.Refusal("rbp/&bid=1"), 362);
  // The next request is possible only after 28,800 seconds, which is eight hours.
  EXPECT_EQ(Information(Bob)["ui"]["t"], NOON + 28'800);
  // Bob can't give to his own request, and a negative count, which would turn the gift round, is
  // refused.
  EXPECT_EQ(Bob.Refusal("dbp/&rid=1&cnt=1"), 363);
  EXPECT_EQ(Ann.Refusal("dbp/&rid=1&cnt=-1"), 363);
  Ann.Change("dbp/&rid=1&cnt=2", BlueprintDonate);
  // Ann has given 2 and is refused even one more, although she still owns 4 and the request is far
  // from its 10.
  EXPECT_EQ(Ann.Refusal("dbp/&rid=1&cnt=1"), 363);
  EXPECT_EQ(Bob.Hear(BlueprintDonate).Get<int>(Key::BPCount), 2);
  // Both began with 6: 6 - 2 = 4 and 6 + 2 = 8.
  EXPECT_EQ(std::pair(blueprints(Ann), blueprints(Bob)), std::pair(4, 8));
  EXPECT_EQ(Information(Ann)["br"].at(0)["uc"], 2);
  // Somebody outside the clan isn't shown its requests.
  EXPECT_EQ(Information(Cay)["br"].size(), 0);
}

// ---- accounts

TEST_F(CommunityTest, ABoundAccountCanBePlayedOnAnotherDeviceAndStillOnTheFirst) {
  const Json first = Ann.Get("auth/reg/&data[did]=Ann");
  Ann.Key = first["key"];
  EXPECT_EQ(Ann.Get("account/cg/&data[playerId]=p1"), Json({{"result", true}}));
  EXPECT_FALSE(Bob.Get("account/cfb/&data[playerId]=p1").contains("reg")) << "another platform";
  const Json offer = Bob.Get("account/cg/&data[playerId]=p1");
  EXPECT_EQ(offer["uinfo"]["u_id"], Ann.Id);
  // Logs in from Bob's device with the id of Ann's registration, so the token alone decides whose
  // account is given.
  const auto logIn = [&](const std::string& token) {
    return Bob.Get("auth/au/&data[did]=Bob&data[reguid]=" + first["reguid"].get<std::string>() +
                   "&data[regtoken]=" + token);
  };
  const std::string token = offer["reg"]["regtoken"];
  // The token offered to Bob must not replace the one of Ann's own device: both work, in turn and
  // repeatedly.
  for (const std::string& accepted : {token, first["regtoken"].get<std::string>(), token}) {
    EXPECT_EQ(logIn(accepted)["user_id"], Ann.Id);
  }

  // Each call offers the account once more, and eight of them are enough to push out Bob's token.
  for (int device = 0; device < 8; ++device) {
    Cay.Get("account/cg/&data[playerId]=p1");
  }
  const Json own = logIn(token);
  EXPECT_EQ(own["user_id"], Bob.Id) << "Others have taken his place: he has his own account again";
  EXPECT_NE(own["reguid"], first["reguid"]);
  // A token that was never given out yields no account at all, unlike one that was valid once.
  EXPECT_EQ(logIn("guessed")["user_id"], 0);
}

TEST_F(CommunityTest, AdvertsAreCountedByPlacementForAPeriod) {
  Ann.Get("ch/aop/&cT=14&ads=5");
  Ann.Get("ch/aop/&cT=14&ads=5");  // too soon
  Ann.Get("ch/aop/&cT=1&ads=1");
  // The advert that came too soon isn't counted: one for placement 5 and one for placement 1 make
  // 2. The period runs for 3,600 seconds.
  EXPECT_EQ(Ann.Get("pl/i/")["ads"], Json({{"t", NOON + 3600}, {"u", 2}, {"t5", 1}, {"t1", 1}}));
  _server->SetTime(NOON + 86'400);
  Ann.Get("ch/aop/&cT=1&ads=1");
  // A day later the old period is over, so the counts start afresh and placement 5 is gone. The
  // new end is 86,400 + 3,600 = 90,000 seconds after noon.
  EXPECT_EQ(Ann.Get("pl/i/")["ads"], Json({{"t", NOON + 90'000}, {"u", 1}, {"t1", 1}}));
}

}  // namespace
}  // namespace test
