/*
 * Plays whole battles with puppets, or with a second client, against a server in the same process,
 * and checks what the player sees of the others. Some tests let him join late, so that all he
 * knows must come from the server's state. Others put a BadNetwork between a client and the battle
 * server, which works just as long as the Carry routine pumps it each frame. The last test plays
 * twenty battles and compares what the process holds after the second or tenth with what it holds
 * at the end.
 */
#include <sanitizer/allocator_interface.h>

#include "battle/core/GameGlobalRoutineHost.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/hud/flow/BadConnectionIcon.h"
#include "data/json/Auth.h"
#include "engine/ui/Widget.h"
#include "network/realtime/ServerConfigManager.h"
#include "tests/engine/realtime/Harness.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/SubscriptionWatch.h"

namespace {

using engine::Vec3;
using GameLogic::GameMods::Bomb::BombGameMode;
using test::Puppet;

// What the process holds at this moment. Only the sanitizer counts bytes.
struct Holdings {
  // The default initialisers do the measuring, so that each newly made Holdings is a snapshot of
  // its moment. TwentyBattlesTest relies on this when it calls emplace_back with no arguments.
  std::size_t Components = engine::Object::FindAll<engine::Component>(true).size();
#if __has_feature(address_sanitizer)
  std::size_t Bytes = __sanitizer_get_current_allocated_bytes();
#else
  std::size_t Bytes = 0;
#endif
};

// How many components the objects of each name have.
std::map<std::string, int> Census() {
  std::map<std::string, int> counts;
  for (const auto& component : engine::Object::FindAll<engine::Component>(true)) {
    ++counts[component->Owner().Name()];
  }
  return counts;
}

engine::Routine Carry(engine::BadNetwork* through) {
  // The loop has no end of its own and holds a bare pointer. Whoever starts it must stop the
  // routine, or destroy its host, before the network goes out of scope.
  for (;; co_await engine::NextFrame()) {
    through->Pump();
  }
}

// The ways into battles and out of them.
class BattleLifeTest : public test::BattleGameTest {
 protected:
  // No beginner, who would get rooms with bots; and the battles bring him no news, which the lobby would show.
  BattleLifeTest()
      : BattleGameTest({.Changes = {"battle rules/warm-up=1", "battle rules/choosing=1", "battle rules/round end=40",
                                    "achievements/*/goal=9999"},
                        .Newcomer = {.Level = 20}}) {
    // Bases are built in the order of their declaration, so in TwentyBattlesTest the
    // SubscriptionWatch is complete when this call starts the game. With the bases the other way
    // round, subscriptions would be made before the watch exists.
    Launch();
  }

  // A battle of two puppets that runs without the player.
  void BeginWithoutHim(GameModeType mode) {
    Puppet& host = AddPuppet();
    host.CreateRoom(mode);
    Player.WaitUntil([&host] { return host.Actor != 0; }, "the room is made");
    JoinPuppet();
    RunSeconds(3);
    for (Puppet& puppet : Puppets) {
      puppet.Spawn();
    }
    RunSeconds(3);
  }
  void ShootDown(Puppet& killer, const Puppet& victim) {
    // Fires every five frames until he is dead, at most 30 times. Running out of shots raises no
    // failure here, so the callers check the death or its score themselves.
    for (int shots = 0; shots < 30 && victim.IsAlive; ++shots) {
      killer.Shoot(victim.Actor);
      Run(5);
    }
  }
};

TEST_F(BattleLifeTest, TwoClientsSeeEachOtherMoveShootAndDie) {
  test::OtherClient& other = LaunchOther();
  CreateRoom(GameModeType::DEATHMATCH, 3);
  other.Begin("tap Battle\nsee Fight 40\ntap Fight\nsee Joystick");
  WaitForBattle();
  Player.WaitUntil([&other] { return !other.IsBusy(); }, "the other is alive", 20);
  ThirdLookBattlePlayer& body = *Battle().ThirdLookPlayers().begin()->second;
  const auto faceHim = [&] {
    Player.WaitUntil([&body] { return !body.IsDead(); }, "the other is seen alive");
    // Two units in front of him is also where he is looking, which his own shots need. The wait
    // comes first because he may still be dead, or lie where he fell.
    GoTo(body.Owner().Position() + body.Owner().Forward() * 2);
    LookAt(body.Owner().Position() + Vec3::Up());
  };

  const Vec3 start = body.Owner().Position();
  other.Do("key w 0.3\nwait 1");
  EXPECT_GT(engine::Distance(body.Owner().Position(), start), 0.5f);

  // He can only hit whom he sees in the right place.
  Spawn();
  faceHim();
  Screenshot("TwoClients");
  other.Do("wait 1\ndrag RightZone 0 -30\npress Fire/HudButton");
  Player.WaitUntil([] { return Me().IsDead(); }, "the other has shot him");
  other.Do("lift Fire/HudButton");

  Spawn();
  faceHim();
  Kill(body);
  // One kill above and two here make the 3 that CreateRoom was given as the goal. Each turn starts
  // with his return, so nobody waits for one after the last kill, which ends the battle.
  for (int again = 0; again < 2; ++again) {
    other.Do("see KillerInfoPopup\nsee Fight\nwait 4\ntap Fight\nsee Joystick");
    faceHim();
    Kill(body);
  }

  // Three kills to one, on both screens.
  WaitForEnd();
  Player.WaitFor("PLACE 1");
  Player.WaitFor("3");
  other.Do("see \"PLACE 2\"\nsee 3");
}

TEST_F(BattleLifeTest, WhoJoinsInTheMiddleFindsEverybodyInHisPlace) {
  BeginWithoutHim(GameModeType::TEAM_DEATHMATCH);
  Puppets[0].StandAt(THERE);
  Puppets[1].StandAt(HERE);
  ShootDown(Puppets[0], Puppets[1]);
  // Sent before the player joins, so he can't see the crouching begin and must learn of it from
  // what the server kept.
  Puppets[0].Link.SendAnimationState(static_cast<std::uint8_t>(MotionStateType::CROUCH),
                                     Puppets[0].Link.GetServerTimestamp());
  RunSeconds(1);
  JoinRoom();
  Player.WaitUntil([this] { return Body(Puppets[0]).MotionState().Crouch; }, "he is seen crouching", 1);
  EXPECT_LT(engine::Distance(Body(Puppets[0]).Owner().Position(), THERE), 0.1f);
  EXPECT_FALSE(Body(Puppets[0]).IsDead());
  EXPECT_TRUE(Body(Puppets[1]).IsDead());
  EXPECT_EQ(Battle().GameScore()->GetPlayer(Puppets[0].UserID)->Kills(), 1);
  EXPECT_EQ(Battle().GameScore()->GetTeamPoints(BattleTeam::Swat), 40);
  Spawn();
}

TEST_F(BattleLifeTest, WhoJoinsAtTheEndOfARoundKnowsItsScore) {
  BeginWithoutHim(GameModeType::BOMB);
  Puppets[0].StandAt(THERE);
  Puppets[1].StandAt(HERE);
  RunSeconds(1);
  ShootDown(Puppets[0], Puppets[1]);
  JoinRoom();
  // Puppets[1] was alone on his side, so his death ended the round. The constructor stretches the
  // round's end to 40 to leave time for joining within it.
  EXPECT_EQ(dynamic_cast<BombGameMode&>(*Battle().GameMode()).CurrentBombModeState(), BombModeState::EndRound);
  EXPECT_EQ(Battle().GameScore()->GetTeamPoints(BattleTeam::Swat), 1);
  RunSeconds(2);
}

TEST_F(BattleLifeTest, APlayerBehindABadLinkStillMovesSmoothly) {
  CreateBattle(GameModeType::DEATHMATCH);
  const std::string address = Server.Address("battle");
  engine::BadNetwork network(std::stoi(address.substr(address.rfind(':') + 1)), 1);
  network.Loss = 0.1;
  network.Delay = 200;
  const engine::RoutineHandle carrying = Battle().RoutineHost()->StartRoutine(Carry(&network));
  Puppet& runner = JoinPuppet("127.0.0.1:" + std::to_string(network.Port()));
  Spawn();
  Spawn(runner, {-24, 0.05f, -30});

  constexpr float SPEED = 4;
  runner.Velocity = {SPEED, 0, 0};
  RunSeconds(1.5f);
  std::vector<float> speeds;
  for (int frame = 0; frame < 500; ++frame) {
    const float before = Body(runner).Owner().Position().x;
    Run();
    speeds.push_back((Body(runner).Owner().Position().x - before) / engine::Time::Frame());
  }
  Battle().RoutineHost()->StopRoutine(carrying);
  const auto [slowest, fastest] = std::ranges::minmax(speeds);
  // Steady means strictly within a quarter of 4, so between 3 and 5. More than 400 of the 500
  // frames must be so; the rest may catch up at less than 10, but not slide backwards.
  const auto steady = std::ranges::count_if(speeds, [](float speed) { return std::abs(speed - SPEED) < SPEED / 4; });
  EXPECT_GE(slowest, 0);
  EXPECT_LT(fastest, SPEED * 2.5f);
  EXPECT_GT(steady, 400);
  RecordProperty("speeds", Format("{0} to {1}, {2} of 500 steady", slowest, fastest, steady));
}

TEST_F(BattleLifeTest, ASilentLinkIsShownUntilItSpeaksAgain) {
  const std::string address = Server.Address("battle");
  engine::BadNetwork network(std::stoi(address.substr(address.rfind(':') + 1)), 1);
  using Vexil::Network::Config::ServerNetworkType;
  // Must come before CreateBattle: the client takes the battle server's address from this list,
  // and here it gets the port of the network instead of the server's own.
  Vexil::Network::Config::ServerConfigManager::Instance().Update(
      {{1, static_cast<int>(ServerNetworkType::Battle), "127.0.0.1", "", 0, network.Port()}}, "EU");
  const auto carrier = engine::Object::Create("Network")->Add<GameGlobalRoutineHost>();
  carrier->Owner().KeepAcrossScenes();
  carrier->StartRoutine(Carry(&network));
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  Spawn(enemy);
  const auto warns = [] {
    const auto icons = engine::Object::FindAll<GameUI::BadConnectionIcon>();
    return !icons.empty() && icons.front()->Get<engine::Widget>()->FinalAlpha() > 0.5f;
  };
  RunSeconds(3);
  EXPECT_FALSE(warns());
  network.Loss = 1;
  // The warning has to start between 1.9 and 4 seconds of silence: it is still absent after 1.9,
  // and there after 1.9 + 2.1.
  RunSeconds(1.9f);
  EXPECT_FALSE(warns());
  RunSeconds(2.1f);
  EXPECT_TRUE(warns());
  Screenshot("SilentLink");
  network.Loss = 0;
  Player.WaitUntil([&] { return !warns(); }, "the warning is gone", 3);
  Kill(enemy);
  engine::DestroyNow(carrier->Owner());
}

// The watch begins before the game does.
class TwentyBattlesTest : protected test::SubscriptionWatch, public BattleLifeTest, public engine::EventTarget {};

TEST_F(TwentyBattlesTest, LeaveNothingBehind) {
  const int before = Count();
  engine::Event<int> probe;
  probe.Add(this, "", [](int) {});
  ASSERT_EQ(Count(), CanSee() ? before + 1 : 0);
  probe.Clear();

  constexpr GameModeType MODES[] = {GameModeType::DEATHMATCH, GameModeType::BOMB, GameModeType::TEAM_DEATHMATCH,
                                    GameModeType::CONTROL_POINTS};
  const auto readError = [this] {
    Player.WaitFor("THE CONNECTION TO THE BATTLE WAS LOST.", 20);
    Player.Tap("Gui/btnOk");
    WaitForMenu();
  };
  const std::function<void(Puppet&)> ways[] = {
      [this](Puppet& enemy) {
        Kill(enemy);
        Server.SkipBattleTime(20 * 60'000);
        WaitForEnd();
        WaitForMenu();
      },
      [this](Puppet&) { LeaveByMenu(); },
      [this](Puppet& enemy) {
        DieBy(enemy);
        if (dynamic_cast<BombGameMode*>(&*Battle().GameMode())) {  // he watches the others
          Player.WaitFor("WaitingForEndOfRoundPopup/Menu");
          return LeaveByMenu();
        }
        Player.WaitFor("Fight");
        Player.Hold("escape");
        Player.Tap("Yes");
        Player.Tap("Popups/btnLeaveBattle");
        WaitForMenu();
      },
      [&, this](Puppet&) {
        Player.Press("Fire/HudButton");
        Server.Drop("battle");
        RunSeconds(0.5f);
        Player.Lift("Fire/HudButton");
        readError();
      },
      [&, this](Puppet&) {
        Server.Vanish("battle");
        readError();
      }};
  Allow("statusCode=TimeoutDisconnect");
  Allow("[SEH.");
  Allow("ProcessDisconnectedFromBattleServer");
  // Each way out loads its popups, and each of the pool's ten bodies gets a part at its first use.
  constexpr int WARM = 10;
  std::vector<Holdings> counts;
  std::map<std::string, int> census;
  std::map<std::string, int> subscriptions;  // after the second
  for (int battle = 0; battle < 20; ++battle) {
    SCOPED_TRACE(battle);
    // Four modes and five ways have no common divisor, so the twenty battles try each pairing
    // exactly once. Battle 7, for instance, is 7 % 4 = 3, CONTROL_POINTS, and 7 % 5 = 2, dying and
    // then leaving.
    Puppet& enemy = CreateBattle(MODES[battle % 4], 5000);
    RunSeconds(2.5f);  // the warm-up
    Spawn(enemy);
    Spawn();
    const engine::Ref<BattleManager> gone = Battle();
    ways[battle % 5](enemy);
    Puppets.clear();
    RunSeconds(6);
    TakeLog();
    EXPECT_FALSE(gone);
    if (battle == WARM - 1) {
      census = Census();
    }
    if (battle == 1) {
      subscriptions = ByHandler();
    }
    // Measured last, so that the maps filled above are already part of the tenth measurement and
    // don't count as growth in the twentieth.
    counts.emplace_back();
  }

  for (const int battle : {2, WARM, 20}) {
    const Holdings& held = counts[battle - 1];
    RecordProperty(Format("after{0}", battle), Format("{0} components, {1} bytes", held.Components, held.Bytes));
  }
  const Holdings& warm = counts[WARM - 1];
  EXPECT_THAT(Census(), testing::ContainerEq(census));
  EXPECT_THAT(ByHandler(), testing::ContainerEq(subscriptions));
  RecordProperty("subscriptions", Count());
  // The server lives in this process too, and keeps the account of every puppet. The client keeps its last thousand
  // events of analytics, and each sound that it has played once.
  constexpr std::size_t BYTES_PER_BATTLE = 40'000;
  // Ten battles lie between the two measurements, which allows 10 * 40,000 = 400,000 bytes of
  // growth. Without the sanitizer both counts are 0 and the check holds trivially.
  EXPECT_LE(counts.back().Bytes, warm.Bytes + (20 - WARM) * BYTES_PER_BATTLE);
}

}  // namespace
