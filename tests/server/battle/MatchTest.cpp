/*
 * Plays whole battles between guests connected as clients and a server held by the fixture, from
 * the making of a room to the rewards. A test sends a guest's requests, lets the server work with
 * Settle or moves its clock on by milliseconds with Pass, then takes the answers and events that
 * have reached each guest. To fight, a guest has to be in a room, loaded and spawned, in this
 * order. The tests share Ann, Bob, the server and RoomId, the room that was entered last. Where a
 * test reads or changes the server's own state it first takes Server.Hold(), in a scope that ends
 * before the clients go on.
 */
#include "battle/weapons/BattleWeapon.h"
#include "boot/Auth.h"
#include "network/realtime/GMListener.h"
#include "network/realtime/SocialCodes.h"
#include "server/Gifts.h"
#include "server/battle/Loadout.h"
#include "tests/server/Visitor.h"
#include "tests/server/battle/BattleTest.h"

namespace test::battle {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using enum GameModeType;

constexpr int BADGER = 41;  // the machine gun that everybody begins with
constexpr int KNIFE = 11;   // and the knife

// Adds the web server's part in making a squad: the battle server takes a list of members only
// with a signature, so the tests have to sign one themselves.
class MatchTest : public BattleTest {
 protected:
  // What the web server gives a squad's leader, for herself and these members on one side.
  std::string SignSquad(OperationCode operation, std::vector<int> members, const Guest& leader) {
    // The leader is put in here, so callers name just her mates. The vector is taken by value and
    // the caller's own list stays as it was.
    members.push_back(leader.Id);
    const auto held = Server.Hold();
    // Everybody stands on the first side and the second is empty. The 7 has to agree with the
    // number that the tests hand to SendMakeSquad.
    const server::Json list = {{"squad", 7}, {"teams", {members, server::Json::array()}}};
    // The operation is part of what is signed: a list signed for MakeCustomBattleSquad is refused
    // with AuthInvalid when it comes with MakeSquad.
    return Server.TheWorld().Sign(*Server.TheWorld().Find(leader.Id), static_cast<int>(operation), list);
  }
  std::string SignSquad(OperationCode operation, std::vector<int> members) {
    return SignSquad(operation, std::move(members), Ann);
  }
};

// ---- rooms

TEST_F(MatchTest, ARoomWaitsForItsSecondPlayerAndABattleForBothToLoad) {
  const auto room = Create(Ann, {.Limit = 25});
  EXPECT_EQ(room.RoomState, RoomState::WaitingPlayer);
  EXPECT_EQ(room.CurrentGameProperties->Get<std::int16_t>(ParameterKey::FragLimit), 25);
  EXPECT_EQ(room.CurrentGameProperties->Get<Table>(Byte(50)).Get<int>(Byte(53)), 100) << "a tunable, in its width";
  Join(Bob);
  EXPECT_EQ(Ann.TakeLast<RoomState>(), RoomState::Play);
  EXPECT_EQ(Bob.TakeLast<RoomState>(), RoomState::Play);

  // Ann has loaded and Bob hasn't, so the state is still 1 and her try to spawn is answered with
  // an error. The battle begins, as state 3, when both are ready.
  EXPECT_EQ(Load(Ann).GameModeData->Get<std::uint8_t>(TarskParameterKeys::GameState), 1);
  EXPECT_TRUE(Spawn(Ann).ErrorData);
  // Three seconds lie between the two loads, so that StartTime can equal Now() only if it is
  // counted from Bob's load and not from Ann's.
  Pass(3000);
  Load(Bob);
  const auto begun = Ann.TakeLast<GameStateEvent>();
  EXPECT_EQ(begun.GameState, 3);
  EXPECT_EQ(begun.StartTime, Now());
}

TEST_F(MatchTest, WhoComesLaterFindsTheBattleAsItIs) {
  Meet({});
  // The wound and the switch of weapon happen before Cy comes. What she learns of them below must
  // therefore come from the state that the server keeps, as she wasn't there for the events.
  Shoot(Ann, At(Bob));
  Ann.Link.SendSwitchWeapon(1, Now());
  Guest& cy = Connect("Cy");
  EXPECT_EQ(Join(cy).RoomState, RoomState::Play);
  EXPECT_EQ(Ann.TakeLast<PlayerDataReadyEvent>().AuthID, cy.Id);

  const auto state = Load(cy);
  const DataContract::PlayerInfoDataContract& own = *state.ActorData.ActorInfo;
  EXPECT_EQ(own.CurrentKit.Weapons->At(0).Get<int>(TarskWeaponKeys::WeaponID), BADGER);
  EXPECT_EQ(own.ShotForce->GetShotForce(WeaponType::SHOT_GUN, false), 3);
  EXPECT_GT(own.MotorSettingDC.Speed, 4);
  EXPECT_FALSE(state.AIData);
  EXPECT_EQ(DataContract::PlayerDataDataContract(state.JoinRoomActors->Get<Table>(Ann.Actor)).AuthID, Ann.Id);
  const Table& scores = *state.PlayerScores.PlayerScores;
  // Cy has loaded but not spawned, so her entry has no IsAlive at all, which is different from
  // having it as false.
  EXPECT_FALSE(scores.Get<Table>(cy.Actor).Has(TarskGameKeys::IsAlive));
  const DataContract::SpawnDataDataContract bob(scores.Get<Table>(Bob.Actor));
  EXPECT_EQ(bob.Transform->Get<float>(TarskTransformKeys::X), 5);
  // Bob's spawn data still tells the health that he was born with, and the health event the
  // present one. A latecomer needs both, or she would take him for unhurt.
  EXPECT_LT(cy.TakeLast<UpdatePlayerHealthEvent>().Health, bob.Health);
  EXPECT_EQ(cy.Take<SwitchWeaponEvent>().at(0).WpnSlotIndexToSelect, 1);

  for (Guest* guest : {&Bob, &cy}) {
    guest->Link.SendLeaveRoom();
    Settle();
    EXPECT_EQ(Ann.TakeLast<Left>().Actor, guest->Actor);
  }
  Ann.Link.Disconnect();
  // Ann drops her connection instead of leaving, and the server notices that in its own time,
  // hence the waiting. The lock is taken anew for each look, so that the server can work in
  // between and clear the room away.
  EXPECT_TRUE(Await([&] {
    const auto held = Server.Hold();
    return Server.TheRooms().All().empty();
  }));
}

TEST_F(MatchTest, RoomsRefuseWhatTheyCantPlayAndWhoDoesntFit) {
  for (const auto& [wish, code] : {std::pair(Wish{.Mode = CAPTURE_THE_FLAG}, ReturnCode::CannotCreateRoom),
                                   std::pair(Wish{.Places = 17}, ReturnCode::CannotCreateRoom),
                                   std::pair(Wish{.Map = "Canyon"}, ReturnCode::MapNotAllowed)}) {
    Ann.Link.SendCreateRoom("", "", wish.Properties());
    Settle();
    EXPECT_EQ(Ann.TakeLast<ReturnCode>(), code);
  }
  // Some wishes are for administrators and testers.
  for (const auto& [key, value] : {std::pair<ParameterKey, engine::Value>(ParameterKey::DBG_TimeLimit, std::int16_t{1}),
                                   {ParameterKey::DBG_HiddenRoom, true},
                                   {ParameterKey::DBG_WorldType, std::uint8_t{2}}}) {
    // Made anew in each round, so that every request carries just one of these keys and a refusal
    // can be put down to it.
    Parameters properties = Wish().Properties();
    properties[key] = value;
    Ann.Link.SendCreateRoom("", "", properties);
    Settle();
    EXPECT_EQ(Ann.TakeLast<ReturnCode>(), ReturnCode::SystemError);
  }
  // Puts a room straight into the server's list and gives its id. It takes the lock for itself, so
  // callers don't hold it.
  const auto add = [this](const server::Room& room) {
    const auto held = Server.Hold();
    return Server.TheRooms().Add(room);
  };
  const int locked = add({.Map = "Port", .Password = "sesame"});
  // Ann takes the one place there is, which makes this room full for Bob. Join goes to RoomId, so
  // that has to be set first.
  RoomId = add({.Map = "Port", .MaxUsers = 1});
  Join(Ann);
  // Id 77 belongs to no room. The last two rooms are added while the list is built, before Bob's
  // first try, and refuse him from both ends: his level is below 5 and above 0.
  for (const auto& [id, code] : {std::pair(77, ReturnCode::RoomNotFound), std::pair(RoomId, ReturnCode::MaxPlayers),
                                 std::pair(locked, ReturnCode::InvalidPassword),
                                 std::pair(add({.Map = "Port", .LevelMin = 5}), ReturnCode::IncorrectLevel),
                                 std::pair(add({.Map = "Port", .LevelMax = 0}), ReturnCode::IncorrectLevel)}) {
    Bob.Link.SendJoinRoom("", 9, "", id);
    Settle();
    EXPECT_EQ(Bob.TakeLast<ReturnCode>(), code);
  }
  Bob.Link.OperationRequest(OperationCode::JoinRoom,
                            {{ParameterKey::GameId, locked}, {ParameterKey::Password, "sesame"}});
  // Being actor 1 shows that the refused tries, among them one at this same room, used up no
  // number.
  EXPECT_EQ(Entered(Bob).ActorNr, 1);
}

TEST_F(MatchTest, WhoSearchAtTheSameMomentMeetInTheFirstRoom) {
  Create(Ann, {});
  const int first = RoomId;
  // A request to create is also a search: Bob's wish is the same as Ann's, so he is led to her
  // room and no second one is made. Cy gets there too, though the battle is already on.
  Create(Bob, {});
  EXPECT_EQ(RoomId, first);
  EXPECT_EQ(Ann.TakeLast<RoomState>(), RoomState::Play);
  EXPECT_EQ(Bob.TakeLast<RoomState>(), RoomState::Play);
  Create(Connect("Cy"), {});
  EXPECT_EQ(RoomId, first);

  // Each of these wants something else, and so does who makes a room by hand.
  Guest& dan = Connect("Dan");
  for (const Wish& wish : {Wish{.Mode = DEATHMATCH}, Wish{.Places = 8}, Wish{.Bots = 1}, Wish{.Bots = 2}}) {
    Create(dan, wish);
    EXPECT_NE(RoomId, first);
  }
  Parameters locked = Wish().Properties();
  locked[ParameterKey::Password] = "sesame";
  dan.Link.SendCreateRoom("", "", locked);
  // WaitingPlayer tells that he is alone in a new room. Had he been led to the first one, it would
  // be Play.
  EXPECT_EQ(Entered(dan).RoomState, RoomState::WaitingPlayer);
  // Gives or takes the right "t" on Dan's account. With it he gets a room of his own even for a
  // wish that the first room would fit.
  const auto letTest = [&](int may) {
    const auto held = Server.Hold();
    Server.TheWorld().Find(dan.Id)->Parts["rights"] = {{"t", may}};
  };
  letTest(1);
  EXPECT_EQ(Create(dan, {}).RoomState, RoomState::WaitingPlayer);
  letTest(0);
  // Cy, who searched at once, was led to the first room. Dan searches without the right, but ten
  // seconds later, and isn't sent there.
  Pass(10'000);
  EXPECT_EQ(Create(dan, {}).RoomState, RoomState::WaitingPlayer) << "he has found that battle, and couldn't join";
}

TEST_F(MatchTest, ASquadEntersOneRoomOnOneSide) {
  Ann.Link.SendMakeSquad("", 7, SignSquad(OperationCode::MakeCustomBattleSquad, {Bob.Id}), Wish().Properties());
  Settle();
  EXPECT_EQ(Ann.TakeLast<ReturnCode>(), ReturnCode::AuthInvalid) << "signed for the other kind";
  Ann.Link.SendMakeSquad("", 7, SignSquad(OperationCode::MakeSquad, {Bob.Id}), Wish().Properties());
  Pass(0);
  // Members join with the id from this answer, not with the 7 of the signed list.
  const int squad = Ann.TakeLast<SquadOperationResponse>().BattleSquadID;
  // Cy isn't on the signed list, so knowing the squad's id doesn't help her. Her refusal must
  // leave the squad as it is, still waiting for Bob.
  Guest& stranger = Connect("Cy");
  stranger.Link.SendSquadJoin("", squad, 1);
  Pass(5000);
  EXPECT_EQ(stranger.TakeLast<ReturnCode>(), ReturnCode::RoomNotFound);
  EXPECT_FALSE(Ann.Has<JoinRoomResponse>()) << "Bob is still to come";

  Bob.Link.SendSquadJoin("", squad, 1);
  Settle();
  // The squad sets out two seconds after its last member has joined: after the first of them
  // nobody has a room yet, after the second both have.
  Pass(1000);
  EXPECT_FALSE(Ann.Has<JoinRoomResponse>()) << "Bob may still cancel";
  Pass(1000);
  EXPECT_EQ(Entered(Ann).RoomState, RoomState::Play);
  Entered(Bob);
  // They were signed for one side, so they must get the same team, whichever it is.
  EXPECT_EQ(Load(Ann).ActorData.ActorInfo->Team, Load(Bob).ActorData.ActorInfo->Team);
  EXPECT_EQ(Ann.Take<PlayerDataReadyEvent>().size(), 8) << "bots take the other places";
  TakeErrors();  // the client logs each answer to a member
}

TEST_F(MatchTest, SquadsThatSetOutTogetherMeetButNotWhoWaitsAlone) {
  // Three squads of two, leader first. With four places to a room two squads fill it, and the
  // third has to go elsewhere.
  const std::array squads = {std::array{&Ann, &Bob}, std::array{&Connect("Cy"), &Connect("Dan")},
                             std::array{&Connect("Eve"), &Connect("Fay")}};
  Guest& lone = Connect("Gil");
  struct Stay {
    int Room;
    int Team;
    bool operator==(const Stay&) const = default;
  };
  for (const GameModeType mode : {TEAM_DEATHMATCH, DEATHMATCH}) {
    const Wish wish{.Mode = mode, .Places = 4};
    // Gil waits with the very same wish before any squad sets out, so his room would be the
    // obvious one to send them to.
    Create(lone, wish);
    const int roomOfLone = RoomId;
    // The leader founds the squad and the mate joins it. The first Settle is needed because the
    // mate's request carries the id from the leader's answer.
    const auto setOut = [&](const std::array<Guest*, 2>& squad) {
      const auto& [leader, mate] = squad;
      leader->Link.SendMakeSquad("", 7, SignSquad(OperationCode::MakeSquad, {mate->Id}, *leader), wish.Properties());
      Settle();
      mate->Link.SendSquadJoin("", leader->TakeLast<SquadOperationResponse>().BattleSquadID, 1);
      Settle();
    };
    // Entered has to come first, as it sets RoomId to this guest's room. The braces are evaluated
    // from left to right, so the room is read before the guest loads.
    const auto stayOf = [&](Guest& guest) {
      Entered(guest);
      return Stay{RoomId, Load(guest).ActorData.ActorInfo->Team};
    };
    // Both squads set out before the clock moves, so their two seconds run together and the server
    // can match them with each other.
    setOut(squads[0]);
    setOut(squads[1]);
    Pass(2000);
    std::vector<Stay> stays;
    for (const auto& squad : {squads[0], squads[1]}) {
      stays.push_back(stayOf(*squad[0]));
      EXPECT_EQ(stays.back(), stayOf(*squad[1])) << "they stay together";
    }
    EXPECT_EQ(stays[0].Room, stays[1].Room);
    // Two squads are opponents where teams fight. In DEATHMATCH all have the same team number, so
    // there the numbers must be equal.
    EXPECT_EQ(stays[0].Team != stays[1].Team, mode == TEAM_DEATHMATCH);
    EXPECT_NE(stays[0].Room, roomOfLone);
    EXPECT_FALSE(lone.Has<RoomState>()) << "he still waits for one like him";

    // The third finds no space there.
    setOut(squads[2]);
    Pass(2000);
    EXPECT_NE(stayOf(*squads[2][0]).Room, stays[0].Room);
    // Everybody leaves, so that the next mode finds neither a running battle nor guests who are
    // still in a room.
    for (const auto& squad : squads) {
      squad[0]->Link.SendLeaveRoom();
      squad[1]->Link.SendLeaveRoom();
    }
    lone.Link.SendLeaveRoom();
    Settle();
  }
  TakeErrors();  // the client logs each answer to a member
}

TEST_F(MatchTest, NobodyOfASquadSetsOutWithoutWhoHasCancelled) {
  Guest& cy = Connect("Cy");
  // First a member cancels, then the leader. In both cases the one who is left must be told, and
  // not wait for a squad that can't be complete.
  for (Guest* canceller : {&Bob, &Ann}) {
    Ann.Link.SendMakeSquad("", 7, SignSquad(OperationCode::MakeSquad, {Bob.Id, cy.Id}), Wish().Properties());
    Settle();
    const int squad = Ann.TakeLast<SquadOperationResponse>().BattleSquadID;
    Guest& waiting = canceller == &Bob ? Ann : Bob;
    Bob.Link.SendSquadJoin("", squad, 1);
    Settle();
    canceller->Link.Disconnect();
    // A lost connection is noticed in the server's own time, so this waits for the answer instead
    // of only settling. It is an ASSERT because there would be nothing to take on the next line.
    ASSERT_TRUE(Await([&] { return waiting.Has<ReturnCode>(); }));
    EXPECT_EQ(waiting.TakeLast<ReturnCode>(), ReturnCode::RoomNotFound);

    cy.Link.SendSquadJoin("", squad, 1);
    Settle();
    EXPECT_EQ(cy.TakeLast<ReturnCode>(), ReturnCode::RoomNotFound) << "who comes later is sent back as well";
    // Far longer than the two seconds after which a full squad sets out, so a start that was only
    // delayed would show here.
    Pass(30'000);
    EXPECT_FALSE(waiting.Has<JoinRoomResponse>() || cy.Has<JoinRoomResponse>());
    // The second round needs both of them again, so whoever cancelled is connected anew and the
    // loop waits until that is done.
    canceller->Link.Connect(Server.Address("battle"), "BATTTLE", canceller->LogIn);
    ASSERT_TRUE(Await([&] { return canceller->Link.IsPeerConnected(); }));
  }
  // Cy cancels between reaching the server and joining the others; then his client never comes.
  for (const bool comes : {true, false}) {
    cy.Link.Disconnect();
    // The squad must be founded while Cy is surely away. Were his old connection still open,
    // neither of the two cases would be the one that is meant.
    ASSERT_TRUE(Await([&] { return cy.Link.Peer().State() == engine::PeerState::Disconnected; }));
    Ann.Link.SendMakeSquad("", 7, SignSquad(OperationCode::MakeSquad, {Bob.Id, cy.Id}), Wish().Properties());
    Settle();
    Bob.Link.SendSquadJoin("", Ann.TakeLast<SquadOperationResponse>().BattleSquadID, 1);
    Settle();
    // Once he is connected, five seconds without joining aren't held against him, and only his
    // going ends the wait. If he never connects, the others are sent back within thirty seconds.
    if (comes) {
      cy.Link.Connect(Server.Address("battle"), "BATTTLE", cy.LogIn);
      ASSERT_TRUE(Await([&] { return cy.Link.IsPeerConnected(); }));
      Pass(5000);
      EXPECT_FALSE(Ann.Has<ReturnCode>()) << "he may still join";
      cy.Link.Disconnect();
    } else {
      Pass(30'000);
    }
    for (Guest* waiting : {&Ann, &Bob}) {
      EXPECT_TRUE(Await([&] { return waiting->Has<ReturnCode>(); }));
      EXPECT_EQ(waiting->TakeLast<ReturnCode>(), ReturnCode::RoomNotFound);
      EXPECT_FALSE(waiting->Has<JoinRoomResponse>());
    }
  }
  TakeErrors();  // the client logs each answer to a member
}

TEST_F(MatchTest, NobodyWaitsForWhoHasLeftTheSquad) {
  namespace Social = Vexil::Network::Nexar::Social;
  using Key = Social::ParameterCode;
  const Guest cy(Server, "Cy");
  Client menu;
  ASSERT_TRUE(menu.Connect(Server.Address("social"), "Social", cy.LogIn));
  // Cy has no connection to the battle server in this test, only to the social one, where he
  // enters a squad that he can leave later.
  menu.Ask(Social::OperationCode::CreateSquad, {{Key::LobbyType, 0}, {Key::Mode, 2}, {Key::Map, "Port"}});
  Ann.Link.SendMakeSquad("", 7, SignSquad(OperationCode::MakeSquad, {Bob.Id, cy.Id}), Wish().Properties());
  Settle();
  Bob.Link.SendSquadJoin("", Ann.TakeLast<SquadOperationResponse>().BattleSquadID, 1);
  Pass(2000);
  EXPECT_FALSE(Ann.Has<ReturnCode>());
  // Leaving there must reach the battle server at once: the clock doesn't move, yet both are sent
  // back, without the long wait for a client that never comes.
  menu.Ask(Social::OperationCode::LeaveSquad);
  Pass(0);
  EXPECT_EQ(Ann.TakeLast<ReturnCode>(), ReturnCode::RoomNotFound);
  EXPECT_EQ(Bob.TakeLast<ReturnCode>(), ReturnCode::RoomNotFound);
  TakeErrors();  // the client logs each answer to a member
}

// ---- bots

TEST_F(MatchTest, BotsOfBothSidesCarryTheSameWhichSuitsThePlayersLevel) {
  // The enemies' weapons of the round before. It is empty in the first round, so the last check
  // can fail only in the second, where no weapon of level 1 may turn up at level 20.
  std::vector<int> ofBeginner;
  for (const int level : {1, 20}) {
    // Set before she enters, since the bots are chosen for the level that she has then.
    Server.Equip({.Level = level});
    Create(Ann, {.Bots = 2});
    Load(Ann);
    std::vector<int> own;
    std::vector<int> enemies;
    for (const auto& bot : Ann.Take<PlayerDataReadyEvent>()) {
      const DataContract::PlayerInfoDataContract& info = *bot.ActorInfo;
      (info.Team == 1 ? own : enemies).push_back(info.CurrentKit.Weapons->At(0).Get<int>(TarskWeaponKeys::WeaponID));
    }
    // Five enemies carry five different weapons. Ann takes a place on her own side, so her four
    // bots have four of the same five, and hence a superset is asked for and not equality.
    EXPECT_EQ(std::set(enemies.begin(), enemies.end()).size(), 5);
    EXPECT_EQ(own.size(), 4);
    EXPECT_THAT(enemies, testing::IsSupersetOf(own));
    EXPECT_THAT(enemies, testing::Each(testing::Not(testing::AnyOfArray(ofBeginner))));
    ofBeginner = enemies;
    Ann.Link.SendLeaveRoom();
    Settle();
  }
}

TEST_F(MatchTest, BotsStayAwayWhenNoKitHasAWeaponOrSuitsTheLevel) {
  // Either no kit has a weapon, or every kit is for level 5. The room must open and load all the
  // same, just without bots.
  for (const char* change : {"bot kits/*/weapons=", "bot kits/*/level=5"}) {
    Server.Set(change);
    Create(Ann, {.Bots = 2});
    Load(Ann);
    EXPECT_THAT(Ann.Take<PlayerDataReadyEvent>(), IsEmpty()) << change;
    Ann.Link.SendLeaveRoom();
    Settle();
  }
}

TEST_F(MatchTest, BotsFillTheRoomMakeRoomAndAreHandedOn) {
  Create(Ann, {.Places = 6, .Bots = 2});
  // Copied, because what Load gives back is a temporary and the points are still searched below.
  const DataContract::AI::AIDataContract minds = *Load(Ann).AIData;
  EXPECT_EQ(minds.Skill.Start, 8);
  // Each team needs a heavily weighted point of type 0 on the far side. That is where z is above 0
  // for team 1, and where it isn't for team 2.
  for (const int team : {1, 2}) {
    const auto isFar = [team](const auto& point) {
      return point.Team == team && point.Type == 0 && point.Weight >= 80;
    };
    const auto far = std::ranges::find_if(*minds.AIPoints, isFar);
    ASSERT_NE(far, minds.AIPoints->end());
    EXPECT_EQ(far->Position.z > 0, team == 1) << "in the enemy's half";
  }
  const auto bots = Ann.Take<PlayerDataReadyEvent>();
  // Six places less Ann's. It is an ASSERT because the elements are used by index further down.
  ASSERT_EQ(bots.size(), 5);
  std::map<int, int> teams;
  for (const auto& bot : bots) {
    EXPECT_EQ(bot.ActorNr, Ann.Actor) << "hers";
    // A bot is spawned by the client that owns it, which names the bot's actor number in its own
    // request.
    const auto born = Spawn(Ann, bot.BotActorNr);
    EXPECT_EQ(born.BotActorNr, *bot.BotActorNr);
    EXPECT_GT(born.UserKits->RunSpeed, 4);
    EXPECT_EQ(born.UserKits->UserKillstreaksData->Count(), 2);
    ++teams[*born.Team];
  }
  // With Ann on team 1 that makes three against three.
  EXPECT_EQ(teams, (std::map<int, int>{{1, 2}, {2, 3}}));

  // The room is full, so one bot has to go for Bob. He is on team 2, and finds five others: Ann
  // and the four bots that are left.
  Join(Bob);
  const auto gone = Byte(Ann.TakeLast<Left>().Actor);
  const auto state = Load(Bob);
  EXPECT_EQ(state.ActorData.ActorInfo->Team, 2);
  EXPECT_EQ(state.JoinRoomActors->Count(), 5);
  // Either of the first two bots will do, as long as it isn't the one that has just gone.
  const auto bot = *bots[bots[0].BotActorNr == gone ? 1 : 0].BotActorNr;
  // Ann's client may still send for the bot that went, as it can't know at once. This must bring
  // neither an error nor an answer, while the same request for a living bot goes through.
  Ann.Link.SendSwitchWeapon(1, Now(), gone);
  Ann.Link.SendSwitchWeapon(1, Now(), bot);
  Ann.Link.SendMove({{11, Vec3(1, 0, 5)}, {12, 0}, {27, Now()}, {24, bot}}, true);
  Settle();
  EXPECT_EQ(Ann.TakeLast<SwitchWeaponResponse>().BotActorID, bot);
  EXPECT_EQ(Bob.TakeLast<SwitchWeaponEvent>().ActorID, bot);
  EXPECT_THAT(TakeErrors(), IsEmpty()) << "what a bot did before it went is let pass";
  // The bot belongs to Ann, and Bob can't act for it until it is handed on to him.
  Bob.Link.SendReloadWeapon(BADGER, Now(), bot);
  Settle();
  EXPECT_FALSE(Bob.TakeLast<ReloadWeaponResponse>().IsSuccessful) << "not his";
  TakeErrors();

  // It uses up what it has, which the next owner can't know.
  const auto throws = [&](Guest& owner) {
    owner.Link.SendLaunchGrenadeBattleUnit(0, bot);
    Settle();
    return owner.TakeLast<LaunchGrenadeBattleUnitResponse>().IsSuccessful;
  };
  EXPECT_TRUE(throws(Ann));
  const std::vector<DataContract::TrajectoryPointData> flight{{{1, 1, 5}, Now()}, {{1, 0, 9}, Now() + 500}};
  Ann.Link.OperationRequest(OperationCode::ThrowGrenadeBattleUnit,
                            {{0, bot}, {1, std::int16_t{10}}, {2, Byte(0)}, {4, Now() + 2000}, {8, 0}, {6, flight}});
  // Ann uses the bot's grenade and, twice, its booster. After the handing on Bob asks for the same
  // things with the same bot, and the server must still grant them.
  Ann.Link.SendActivateBooster(1, bot);
  Ann.Link.SendActivateBooster(1, bot);
  Settle();
  EXPECT_TRUE(Ann.TakeLast<ThrowGrenadeBattleUnitResponse>().IsSuccessful);

  Ann.Link.SendLeaveRoom();
  Settle();
  const auto passed = Bob.Take<PassBotEvent>();
  // All four bots go to Bob, the only player left, and ActorID names the new owner. A fifth is
  // then made for Ann's place and is his as well.
  ASSERT_EQ(passed.size(), 4);
  EXPECT_EQ(passed[0].ActorID, Bob.Actor);
  EXPECT_EQ(Bob.TakeLast<PlayerDataReadyEvent>().ActorNr, Bob.Actor) << "a new one in her place";
  Bob.Link.SendSwitchWeapon(0, Now(), bot);
  Bob.Link.SendActivateBooster(1, bot);
  EXPECT_TRUE(throws(Bob));
  EXPECT_TRUE(Bob.TakeLast<ActivateBoosterResponse>().IsSuccessful);
  // Ann had switched this bot to slot 1, so going back to slot 0 is a real switch and has a time
  // at which it ends. A refused one has none.
  EXPECT_TRUE(Bob.TakeLast<SwitchWeaponResponse>().WhenSwitchingWillFinish);
}

// ---- weapons

TEST_F(MatchTest, PlayersSeeWhatTheOthersDo) {
  Meet({});
  // The turn is sent packed in one integer, with the degrees shifted up by 9 bits: 90 goes out as
  // 46080 and has to reach Bob as a rotation of (0, 90, 0).
  Ann.Link.SendMove({{11, Vec3(1, 0, 5)}, {12, 90 << 9}, {27, Now()}, {81, std::int16_t{40}}}, true);
  Ann.Link.SendAnimationState(3, Now());
  Ann.Link.SendChatMessage("Hello", 0, 0);
  Ann.Link.SendChatMessage("Behind him", Byte(BattleTeam::Swat), 0);
  Ann.Link.SendRequest(EventCode::LaunchKnife, {});
  ASSERT_TRUE(Await([this] { return Bob.Has<MoveEvent>(); }));
  Settle();
  const auto move = Bob.TakeLast<MoveEvent>();
  EXPECT_EQ(move.ActorNr, Ann.Actor);
  EXPECT_EQ(move.Position, Vec3(1, 0, 5));
  EXPECT_EQ(move.Rotation, Vec3(0, 90, 0));
  EXPECT_EQ(move.Ping, 40);
  EXPECT_EQ(Bob.TakeLast<AnimationStateEvent>().State, 3);
  EXPECT_THAT(Bob.Take<Said>(), ElementsAre(testing::Field(&Said::Text, "Hello"))) << "the other was for her team";
  EXPECT_EQ(Ann.TakeLast<KnifeLaunched>().Actor, Ann.Actor) << "her own strike begins with it";
}

TEST_F(MatchTest, ALargerMagazineHoldsWhatTheShopTells) {
  constexpr int MARTEN = 43;  // 125 rounds
  constexpr int DRUM = 33;    // 45 percent more
  const auto held = Server.Hold();
  const server::Catalogue& goods = Server.TheWorld().Goods;
  // 125 * 1.45 is 181.25, and a part of a round counts as a whole one, so 182.
  EXPECT_EQ(server::Weapon::Make(goods, goods.Get("weapons", "w_id", MARTEN), {DRUM}).Rounds, 182);
}

TEST_F(MatchTest, AKnifeInHandIsAsFastAndASightAsStrongAsTheShopTells) {
  const auto held = Server.Hold();
  const server::Catalogue& goods = Server.TheWorld().Goods;
  // Builds the client's weapon from the data that the server makes, so both ends are checked
  // together. Part 0 stands for no part.
  const auto inHand = [&goods](const server::Json& weapon, int part = 0) {
    return BattleWeapon(0, server::Weapon::Make(goods, weapon, {part}).Data);
  };
  const server::Json& first = goods.Get("weapons", "w_id", KNIFE);
  for (const server::Json& weapon : goods.List("weapons")) {
    // The shop's speeds are percent, and count against the knife that everybody begins with: a
    // weapon of its type with 5 more gives 1.05. Weapons of other types stay at 1.
    const float faster = weapon["wt"] == first["wt"] ? weapon["stSp"].get<float>() - first["stSp"].get<float>() : 0;
    EXPECT_NEAR(inHand(weapon).SpeedValue(), 1 + faster / 100, 0.001f) << weapon["sname"];
  }
  for (const server::Json& part : goods.List("weapon parts")) {
    // Parts without "stOp" get an empty list and are passed over. The weapons that a part fits are
    // listed as strings, hence the stoi.
    for (const std::string weapon : part.contains("stOp") ? part["wids"] : server::Json::array()) {
      EXPECT_EQ(inHand(goods.Get("weapons", "w_id", std::stoi(weapon)), part["id"]).Optics(), part["stOp"]) << weapon;
    }
  }
}

TEST_F(MatchTest, RoundsAreCountedThroughReloadsAndSwitches) {
  Meet({});
  // Two shots more than the magazine holds. They must not reach anybody, so Ann sees 30.
  Shoot(Ann, {}, WeaponType::MACHINE_GUN, 32);
  EXPECT_EQ(Ann.Take<ShotEvent>().size(), 30);
  Ann.Link.SendReloadWeapon(BADGER, Now());
  Settle();
  const auto reload = Ann.TakeLast<ReloadWeaponResponse>();
  EXPECT_EQ(reload.LoadedAmmo, 30);
  // The reload takes 30 of 90 rounds. They are counted off at once, though it is finished only 2.4
  // seconds later.
  EXPECT_EQ(reload.ReservedAmmo, 60);
  EXPECT_EQ(reload.TimeWhenReloadingWillBeFinished, Now() + 2400);
  EXPECT_EQ(Bob.TakeLast<ReloadWeaponEvent>().WeaponID, BADGER);

  // One second is less than those 2.4, so the switch breaks the reload off and everything is given
  // back: 0 loaded and 90 in reserve, as before it.
  Pass(1000);
  Ann.Link.SendSwitchWeapon(1, Now());
  Settle();
  const WeaponAmmoData undone = *Ann.TakeLast<SwitchWeaponResponse>().InterruptedReloadingWpnData;
  EXPECT_EQ(undone.LoadedAmmo, 0);
  EXPECT_EQ(undone.ReservedAmmo, 90);
  // There is nothing to take from slot 5. The answer then has no finishing time and names the slot
  // that stays in hand.
  Ann.Link.SendSwitchWeapon(5, Now());
  Settle();
  const auto back = Ann.TakeLast<SwitchWeaponResponse>();
  EXPECT_FALSE(back.WhenSwitchingWillFinish);
  EXPECT_EQ(back.WpnSlotIndexToSelect, 1);
}

TEST_F(MatchTest, AKitIsWhatThePlayerHasFittedAndLearnt) {
  Server.Equip({.Weapons = {71}, .Wears = {82}});
  {
    // All this has to be on her account before Gather, as the kit is made from it. The block gives
    // the lock back before the clients go on.
    const auto held = Server.Hold();
    server::Player& ann = *Server.TheWorld().Find(Ann.Id);
    (*ann.Owned("we", 31))["s4"] = 31;                  // a fifth more rounds
    ann["abilities"].push_back({{"i", 1}, {"l", 2}});   // ten more health
    server::Give(Server.TheWorld(), ann, "en", 4, 60);  // reloads 15 percent faster
    server::Give(Server.TheWorld(), ann, "en", 5, -1);  // gave ten more health, until a second ago
  }
  Gather({});
  const auto born = Spawn(Ann);
  // The ability's ten are in it. Were the enhancement that has run out still counted, it would be
  // 120.
  EXPECT_EQ(born.Health, 110);
  EXPECT_EQ(born.Energy, 11 + 24) << "her plates are worn over what she had on";
  const Table& sideArm = born.UserKits->Weapons->At(1);
  EXPECT_EQ(sideArm.Get<int>(TarskWeaponKeys::WeaponMaxLoadedAmmo), 14);
  // 85 percent of 1600 milliseconds.
  EXPECT_EQ(sideArm.Get<int>(TarskWeaponKeys::WeaponReloadTime), 1360);
  EXPECT_LT(sideArm.Get<float>(TarskWeaponKeys::WeaponSpreadMinCrouchOptics),
            sideArm.Get<float>(TarskWeaponKeys::WeaponSpreadMinMovingStand));

  Move(Ann, {0, 0, 0});
  Revive(Bob, {21, 0, 0});
  // One shot with nine hits on Bob, sent by hand. The server must count only as many as the weapon
  // has pellets, whatever the client claims.
  Ann.Link.SendShot({{11, Vec3()}, {12, 0}, {91, Byte(WeaponType::SHOT_GUN)}, {86, std::vector(9, At(Bob))}});
  Shoot(Ann, {}, WeaponType::SHOT_GUN);
  // Two shots have been fired, and the first event is the one with the nine hits.
  const std::vector<ShotTarget> pellets = *Bob.Take<ShotEvent>().at(0).Targets;
  EXPECT_EQ(pellets[7].HealthDamage + pellets[7].EnergyDamage, 8);
  EXPECT_EQ(pellets[8].HealthDamage + pellets[8].EnergyDamage, 0) << "it has eight";
  Ann.Link.SendReloadWeapon(71, Now());
  Settle();
  // Two rounds were fired and one shell goes back in, so the magazine is still one short.
  EXPECT_EQ(Ann.TakeLast<ReloadWeaponResponse>().LoadedAmmo, 5) << "shell by shell";
}

TEST_F(MatchTest, DamageDependsOnWhereAndFromHowFar) {
  // So much health that Bob outlives every hit below. The spawn shield is set in seconds, and
  // Pass(2000) waits for its end.
  Server.Set("battle rules/health=1000");
  Server.Set("battle rules/spawn shield=2");
  Meet({});
  // Gives the whole damage of one shot as Bob is told of it. Health and armour are added up, so
  // the result doesn't depend on how much armour he has left.
  const auto damage = [this](const ShotTarget& target) {
    Shoot(Ann, target);
    const ShotTarget hit = Bob.TakeLast<ShotEvent>().Targets->at(0);
    return hit.HealthDamage + hit.EnergyDamage;
  };
  EXPECT_EQ(damage(At(Bob)), 0) << "he has only just come to life";
  Pass(2000);
  EXPECT_EQ(damage(At(Bob)), 24);
  // The armour takes 11 of the 24 and the other 13 come off his health.
  EXPECT_EQ(Bob.TakeLast<UpdatePlayerHealthEvent>().Health, 1000 - 13) << "his armour had 11";
  EXPECT_EQ(damage(At(Bob, PlayerHitZone::HEAD)), 47) << "his cap keeps 3 percent off";
  EXPECT_EQ(damage(At(Bob, PlayerHitZone::LEFT_LEG)), 19);
  // Nobody can hurt himself, even if the client names him as the target.
  EXPECT_EQ(damage(At(Ann)), 0);
  Move(Bob, {0, 0, 80});
  // At this distance half of the 24 is left.
  EXPECT_EQ(damage(At(Bob)), 12);
  Guest& friendly = Connect("Cy");
  Join(friendly);
  Load(friendly);
  Spawn(friendly);
  // Without this the shield would also give 0, and the next line would say nothing about sparing
  // one's own side.
  Pass(2000);
  EXPECT_EQ(damage(At(friendly)), 0);
}

TEST_F(MatchTest, KillsAreRewardedForHowTheyCame) {
  using enum RewardType;
  // Ann has no kills yet, so she can launch a killstreak only if it costs nothing.
  Server.Set("killstreaks/*/cost=0");
  Meet({.Mode = DEATHMATCH});
  Ann.Link.SendLaunchKillstreak(0);
  Ann.Link.SendActivateKillstreak(0, {}, {});
  Settle();
  EXPECT_TRUE(Ann.TakeLast<ActivateKillstreakResponse>().IsSuccessful);
  Guest& cy = Connect("Cy");
  Join(cy);
  Load(cy);
  Revive(cy, {1, 0, -25});
  // Cy wounds Bob but doesn't kill him, which makes her the one who assisted in Ann's kill.
  Shoot(cy, At(Bob), WeaponType::MACHINE_GUN, 2);
  // The class has to be named because the using enum above brings in RewardType's Kill, which
  // hides the fixture's method in this block.
  const auto first = BattleTest::Kill(Ann, Bob, WeaponType::MACHINE_GUN, PlayerHitZone::HEAD);
  EXPECT_THAT(RewardsOf(first.KillType), ElementsAre(RewardType::Kill, KillCabine, KillFirstBlood));
  EXPECT_EQ(first.KillerDamageSourceDataBaseID, BADGER);
  EXPECT_EQ(first.AssistActorID, cy.Actor);
  Shoot(Ann, At(Bob));
  EXPECT_FALSE(Ann.Has<KillPlayerEvent>()) << "nobody dies twice";

  Revive(Bob, {1, 0, -25});
  const auto second = BattleTest::Kill(Ann, Bob, WeaponType::ONE_HANDED_COLD_ARMS);
  EXPECT_THAT(RewardsOf(second.KillType), ElementsAre(RewardType::Kill, KillWithKnife, KillX2));
  EXPECT_THAT(RewardsOf(second.DeadType), ElementsAre(DeathByKnife));
  // Cy's hits belonged to Bob's life before. They don't count again when he dies the next time.
  EXPECT_FALSE(second.AssistActorID);
  Revive(Bob, {1, 0, -25});
  EXPECT_THAT(RewardsOf(BattleTest::Kill(Ann, Bob).KillType), ElementsAre(RewardType::Kill, KillDomination, KillX3));
  Revive(Bob, {1, 0, -25});
  EXPECT_THAT(RewardsOf(BattleTest::Kill(Bob, Ann).KillType), ElementsAre(RewardType::Kill, KillRevenge));
  const Table hers = cy.TakeLast<UpdateScoreEvent>().PlayerScores->Get<Table>(Ann.Actor);
  // Converted rather than read with Get<int>, which asks for the width that was stored.
  EXPECT_EQ(hers.At(TarskGameKeys::ScoreKill).Convert<int>(), 3);
  EXPECT_EQ(hers.Get<int>(TarskGameKeys::ScorePoint), 300) << "only kills count where all fight all";
  Revive(Ann, {0, 0, -25});
  // Bob's kill has ended Ann's series, so her fourth kill brings neither a KillX reward nor a
  // domination.
  EXPECT_THAT(RewardsOf(BattleTest::Kill(Ann, Bob).KillType), ElementsAre(RewardType::Kill)) << "a new series";
}

TEST_F(MatchTest, WeaponsAreDroppedAndPickedUpWithTheirRounds) {
  Meet({});
  // Four of 30 rounds are gone, so the weapon that he drops must have 26 when Ann picks it up.
  Shoot(Bob, {}, WeaponType::MACHINE_GUN, 4);
  Kill(Ann, Bob);
  const std::uint8_t his = Ann.TakeLast<DropWeaponEvent>().DropData->Get<std::uint8_t>(0);
  Ann.Link.SendPickDroppedWeapon(his);
  Settle();
  EXPECT_EQ(Ann.TakeLast<PickDroppedWeaponResponse>().LoadedAmmo, 26);
  EXPECT_EQ(Bob.TakeLast<PickDroppedWeaponEvent>().ActorID, Ann.Actor);
  EXPECT_EQ(Bob.TakeLast<DropWeaponEvent>().ActorID, Ann.Actor) << "her own makes way";
  // The same weapon a second time: it is in her hands and no longer on the ground, so the answer
  // has no weapon in it.
  Ann.Link.SendPickDroppedWeapon(his);
  Ann.Link.SendDropWeapon(1, {{1, 1, -25}, {}}, Now());
  Settle();
  EXPECT_FALSE(Ann.TakeLast<PickDroppedWeaponResponse>().PickedWeaponData) << "it is gone";
  EXPECT_EQ(Ann.TakeLast<DropWeaponResponse>().DropData->Get<int>(3), 31);

  Guest& cy = Connect("Cy");
  Join(cy);
  Load(cy);
  const auto found = cy.TakeLast<DroppedPickedWeaponsStateEvent>();
  // Her first weapon and the side arm 31 lie on the ground. Bob's isn't among them, since Ann
  // carries it, and that is told to a latecomer separately.
  EXPECT_EQ(found.DroppedWeaponsData->Count(), 2);
  EXPECT_TRUE(found.PickedWeaponsData->Has(Ann.Actor));
}

// ---- the end

TEST_F(MatchTest, ThePointsEndTheBattleAndTheSaveTellsWhatItBrought) {
  using enum server::SaveKey;
  Auth::SetSession(Ann.Id, "");
  Vexil::Network::Nexar::GMListener gameLogic(engine::ConnectionProtocol::Udp);
  std::optional<Table> saved;
  gameLogic.OnSave.Add(&gameLogic, "", [&](const Table& payload) { saved = payload.Get<Table>(Byte(52)); });

  Server.Set("battle rewards/End1stTeamLose/trophies=-2");
  // With a goal of 1 this one win is enough for achievement 14, which the save must then report.
  Server.Set("achievements/14/goal=1");
  {
    const auto held = Server.Hold();
    // Her premium has run out a second ago and mustn't double her experience, as a running one
    // does.
    server::Give(Server.TheWorld(), *Server.TheWorld().Find(Ann.Id), "premium", 0, -1);  // it is over
  }
  // A kill is worth 40 points for the team, so the second one reaches 80 and ends the battle.
  Meet({.Limit = 80});
  Shoot(Bob, At(Ann));
  Ann.Link.SendActivateBooster(1);
  Kill(Ann, Bob);
  EXPECT_EQ(Ann.TakeLast<ActivateBoosterResponse>().BoosterUsedCount, 1);
  Revive(Bob, {5, 0, -25});
  Pass(100'000);
  Kill(Ann, Bob);
  const auto end = Bob.TakeLast<GameStateEvent>();
  EXPECT_EQ(end.GameState, 2);
  EXPECT_EQ(DataContract::TeamScoresDataContract(end.TeamScores).Scores.at(1), 80);
  const auto results = DataContract::PlayersScoresDataContract(end.PlayerScores).Scores;
  const PlayerBattleResultsData hers = results.at(Ann.Id);
  EXPECT_EQ(hers.Kill, 2);
  EXPECT_THAT(*hers.Rewards, ElementsAre(RewardType::EndRoundWinTeam, RewardType::End1stTeamWin))
      << "only those that no event has told";
  // 80 for the two kills and 320 for the rest, 400 in all. The results, her account and the save
  // must agree on it.
  constexpr int EXPERIENCE = 2 * 40 + 20 + 20 + 120 + 160;
  EXPECT_EQ(hers.Expirience, EXPERIENCE);
  EXPECT_EQ(Account(Ann, "experience"), EXPERIENCE);
  EXPECT_EQ(Account(Bob, "statistics")["l"], 1);
  EXPECT_EQ(results.at(Bob.Id).Trophies, 0) << "he had none to lose";

  // She comes to the game-logic server only now.
  gameLogic.Connect(Server.Address("gm"), "GM", Ann.LogIn);
  // The save was made while she wasn't connected there and has to be kept until she comes. The
  // callback runs inside Service, so the condition itself must call that.
  ASSERT_TRUE(Await([&] {
    gameLogic.Service();
    return saved.has_value();
  }));
  using Counts = engine::Dictionary<std::string, engine::Value>;
  EXPECT_EQ(saved->Get<Parameters>(MainStat).Get<int>(MainStat_Exp), EXPERIENCE);
  EXPECT_EQ(saved->Get<Parameters>(uStatRating).Get<int>(MainStat_Trop), 16);
  EXPECT_EQ(saved->Get<Counts>(StatPlayerTotal).Get<int>("pt"), 2);
  EXPECT_EQ(saved->Get<std::vector<engine::Value>>(StatWeaponObjList).at(0).Get<Counts>().Get<int>("k"), 2);
  // The second pair of parentheses is for the macro, which would otherwise split its arguments at
  // the comma between the template's types.
  EXPECT_EQ((saved->Get<engine::Dictionary<std::int16_t, std::int16_t>>(UsedBoosters).At(1)), 1);
  EXPECT_EQ(Account(Ann, "inventory")["bo"][0]["cnt"], 9);
  constexpr int FIRST_WIN = 14;
  EXPECT_TRUE(saved->Get<Table>(server::SaveKey::Achievement).Get<Table>(FIRST_WIN).Get<bool>(Byte(3)));
  EXPECT_TRUE(saved->Has(Events)) << "a new level";
  // What was told is cleared from the account.
  EXPECT_EQ(Account(Ann, "untold"), server::Json::object()) << "the next one doesn't tell it again";
}

TEST_F(MatchTest, StatisticsCountDrawsBattlesThatHeLeftAndSwingsThatMeetNobody) {
  Meet({});
  // These swings name no target. They still count as uses of the knife, though not as hits.
  for (int swing = 0; swing < 3; ++swing) {
    Ann.Link.SendShot(
        {{11, Vec3()}, {12, 0}, {91, Byte(WeaponType::ONE_HANDED_COLD_ARMS)}, {TarskTransformKeys::Launch, Byte(1)}});
  }
  // The announcement and the hit that follows are one swing, not two: with the three above that
  // makes 4 uses and 1 hit.
  Ann.Link.SendRequest(EventCode::LaunchKnife, {});
  Shoot(Ann, At(Bob), WeaponType::ONE_HANDED_COLD_ARMS);
  Ann.Link.SendLeaveRoom();
  // The battle's whole five minutes. They end it without a kill, and neither Bob, who stayed, nor
  // Ann, who left, gets a win: both have a loss.
  Pass(5 * 60'000);
  const server::Json knife = Account(Ann, "weaponStatistics").at(0);
  EXPECT_EQ(std::tuple(knife["wid"], knife["sh"], knife["hi"]), std::tuple(KNIFE, 4, 1));
  for (const Guest* player : {&Ann, &Bob}) {
    const server::Json totals = Account(*player, "statistics");
    EXPECT_EQ(std::pair(totals.value("w", 0), totals.value("l", 0)), std::pair(0, 1));
  }
}

TEST_F(MatchTest, WithEqualKillsTheFirstToHaveThemIsAhead) {
  Meet({.Mode = DEATHMATCH, .Limit = 2});
  // The order of the kills is what counts here. Bob gets his one before Ann gets hers, and Cy then
  // ends it with two, so Bob must stand above Ann.
  Kill(Bob, Ann);
  Revive(Ann, {0, 0, -25});
  Guest& cy = Connect("Cy");
  Join(cy);
  Load(cy);
  Revive(cy, {1, 0, -25});
  Kill(Ann, cy);
  Revive(cy, {1, 0, -25});
  Kill(cy, Ann, WeaponType::MACHINE_GUN, PlayerHitZone::HEAD);
  Revive(Ann, {0, 0, -25});
  Kill(cy, Ann);
  const auto results = DataContract::PlayersScoresDataContract(cy.TakeLast<GameStateEvent>().PlayerScores).Scores;
  // The place is the second of the rewards.
  const auto placeOf = [&](const Guest& guest) { return results.at(guest.Id).Rewards->at(1); };
  EXPECT_EQ(placeOf(cy), RewardType::End1stDM);
  EXPECT_EQ(placeOf(Bob), RewardType::End2stDM);
  EXPECT_EQ(placeOf(Ann), RewardType::End3stDM);
}

TEST_F(MatchTest, TimeEndsItTooAndWhoLeavesBeforePays) {
  {
    // Ann gets five trophies so that there is something to lose, and Bob an hour of premium, which
    // outlasts the battle.
    const auto held = Server.Hold();
    (*Server.TheWorld().Find(Ann.Id))["info"]["trop"] = 5;
    server::Give(Server.TheWorld(), *Server.TheWorld().Find(Bob.Id), "premium", 0, 3600);
  }
  // One kill is far from 25, so only the clock can end this battle.
  Meet({.Mode = DEATHMATCH, .Limit = 25});
  Kill(Ann, Bob);
  Ann.Link.SendLeaveRoom();
  Settle();
  // Leaving costs her the experience and all five trophies, but the kill stays in her statistics.
  EXPECT_EQ(Account(Ann, "experience"), 0);
  EXPECT_EQ(Account(Ann, "info")["trop"], 0);
  EXPECT_EQ(Account(Ann, "statistics")["k"], 1);
  // One millisecond short of five minutes the battle must still be on, and the next one ends it.
  Pass(5 * 60'000 - 1);
  EXPECT_FALSE(Bob.Has<GameStateEvent>());
  Pass(1);
  EXPECT_EQ(Bob.TakeLast<GameStateEvent>().GameState, 2);
  // 80 and 200 make 280, doubled to 560 by his premium.
  EXPECT_EQ(Account(Bob, "experience"), (80 + 200) * 2);
}

}  // namespace
}  // namespace test::battle
