/*
 * Plays the battle modes from the menu to their results, with puppets as enemies and friends, and
 * compares what the client shows with what the server in the same process counts. The first
 * fixture shortens the phases, so that whole rounds fit into a test; the tests that play to the
 * end close with Finish, which returns the player's row once he is back in the menu. Two tests
 * about promotion delay the server to catch the client with something else in hand. The second
 * fixture keeps the usual rules and looks for rooms by the lobby's buttons.
 */
#include "battle/core/LastFinishedBattleDataContainer.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/core/modes/ControlPointGameMode.h"
#include "battle/core/modes/GunGameMode.h"
#include "battle/core/modes/PickWeaponMode.h"
#include "battle/units/killstreaks/BattleKillstreaksController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "battle/weapons/drops/DropWeaponBehaviour.h"
#include "battle/weapons/drops/DroppedWeaponController.h"
#include "data/OptionsManager.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/services/DesktopDevice.h"
#include "engine/text/Format.h"
#include "matchmaking/RoomConnectorsFactory.h"
#include "profile/LocalUser.h"
#include "server/battle/Match.h"
#include "tests/support/BattleGameTest.h"
#include "tests/support/Hands.h"

namespace {

using engine::Vec3;
using GameLogic::GameMods::Bomb::BombGameMode;
using GameLogic::Reward::RewardType;
using LastBattle = LastFinishedBattleDataContainer;
using test::Puppet;

// Each mode from the menu to its end, and back with what was earned.
class BattleModesTest : public test::BattleGameTest {
 protected:
  // With 2 rounds the sides change after the first, which Bomb and PickWeapon use to play both. A
  // killstreak that costs 0 is ready without kills, so Bomb can tap Killstreak1 when it needs to.
  BattleModesTest()
      : BattleGameTest({.Changes = {"battle rules/rounds=2", "battle rules/warm-up=6", "battle rules/choosing=2",
                                    "battle rules/round end=2", "battle rules/side change=2", "battle rules/fuse=12",
                                    "battle rules/capture=2", "killstreaks/1/cost=0"}}) {
    Launch();
    _experience = LocalUser::Exp();
  }

  template <class Mode>
  static Mode& Rules() {
    // A cast to a reference throws when the battle runs in another mode, so a test stops here
    // instead of reading the wrong rules.
    return dynamic_cast<Mode&>(*Battle().GameMode());
  }
  static GameScore& Score() { return *Battle().GameScore(); }
  // Else killstreaks look ready that the server refuses, or the other way round.
  void ExpectKillstreakPointsOfTheServer() {
    const auto agree = [this] {
      // Both counts are compared while the server is held, and the hold ends with each attempt, so
      // the server can go on between them. The last key in All is taken as the room just made.
      const auto held = Server.Hold();
      const auto match = Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
      return Me().BattleKillstreakCtrl()->KillstreakScores() == match->Find(Me().ActorID())->Score.KillstreakPoints;
    };
    Player.WaitUntil(agree, "he has the killstreak points that the server counts", 1);
  }
  // The player's line in the results.
  const ScorePlayer& Finish(const std::string& name) {
    WaitForEnd(20);
    RunSeconds(1);
    Screenshot(name + "End");
    WaitForMenu();
    EXPECT_EQ(LastBattle::LastBattleLeaveReason(), BattleLeaveReasonType::EndOfBattle);
    EXPECT_GT(LocalUser::Exp(), _experience);
    return *LastBattle::GameScores()->GetPlayer(LocalUser::UserID());
  }

  int _experience = 0;
};

TEST_F(BattleModesTest, Deathmatch) {
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH, 2);
  Screenshot("DeathmatchBeforeSpawn");
  Spawn();
  Spawn(enemy);
  LookAt(THERE + Vec3::Up());
  Screenshot("Deathmatch");
  // Taken once and read across his death and return, so the row has to stay the same object for as
  // long as the battle lasts.
  const ScorePlayer& row = *Score().GetPlayer(enemy.UserID);
  EXPECT_FALSE(row.IsDead());
  Kill(enemy);
  EXPECT_TRUE(row.IsDead());
  EXPECT_THAT(Battle().AllReceivedRewards(), testing::IsSupersetOf({RewardType::Kill, RewardType::KillFirstBlood}));
  ExpectKillstreakPointsOfTheServer();
  EXPECT_LT(InHand().LoadedAmmo(), InHand().MaxLoadedAmmo());
  Screenshot("DeathmatchKill");

  Spawn(enemy);
  EXPECT_FALSE(row.IsDead());
  DieBy(enemy);
  RunSeconds(2);
  Screenshot("DeathmatchDeath");
  Spawn();
  Kill(enemy);
  const ScorePlayer& me = Finish("Deathmatch");
  EXPECT_EQ(std::tuple(me.Kills(), me.Deaths(), me.Position()), std::tuple(2, 1, 1));
}

TEST_F(BattleModesTest, TeamDeathmatch) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH, 80);
  // The third to join has to land on the player's side, as the enemy is alone on the other. Two
  // kills at 40 points each then reach the goal of 80.
  Puppet& friendly = JoinPuppet();
  Spawn();
  Spawn(friendly, THERE + Vec3(0, 0, 2));
  Spawn(enemy);
  EXPECT_FALSE(Battle().GameMode()->IsPlayerEnemyForLocalPlayer(Body(friendly)));
  LookAt(THERE + Vec3::Up());
  Screenshot("TeamDeathmatch");
  Kill(enemy);
  EXPECT_EQ(Score().GetTeamPoints(BattleTeam::Swat), 40);
  Spawn(enemy);
  Kill(enemy);
  EXPECT_EQ(Finish("TeamDeathmatch").Kills(), 2);
  EXPECT_EQ(LastBattle::GameScores()->GetTeamModeWinnerTeam(), LastBattle::LocalPlayerTeam());
}

TEST_F(BattleModesTest, Knives) {
  ExpectComplaint("Unknown game mode! GameMode=DEATHMATCH_KNIVES");  // it has settings, which this step has no use for
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH_KNIVES, 1);
  Spawn();
  EXPECT_TRUE(InHand().IsColdWeapon());
  // A cold weapon needs him near: he stands 1.2 units away, where the tests with guns use 4.
  Spawn(enemy, HERE + Vec3(1.2f, 0, 0));
  Kill(enemy);
  EXPECT_EQ(Finish("Knives").Kills(), 1);
}

TEST_F(BattleModesTest, ControlPoints) {
  Puppet& enemy = CreateBattle(GameModeType::CONTROL_POINTS, 30);
  const auto& mode = Rules<ControlPointGameMode>();
  ASSERT_EQ(mode.PointsCount(), 3);
  EXPECT_EQ(mode.GetPoint(2)->Pill()->Letter(), "C");
  EXPECT_FALSE(engine::Object::FindByName("Boards")) << "those of the bomb's sites";
  // The enemy takes C before the player comes. The player then captures points 0 and 1, and holds
  // two against one.
  Spawn(enemy, mode.GetPoint(2)->Owner().Position());
  Player.WaitUntil([&] { return mode.GetPoint(2)->GetTeam() == Body(enemy).Team(); }, "the enemy has C");
  Spawn();
  LookAt(mode.GetPoint(0)->Owner().Position() + Vec3::Up());
  Screenshot("ControlPoints");
  for (const int point : {0, 1}) {
    GoTo(mode.GetPoint(point)->Owner().Position());
    EXPECT_EQ(mode.GetPoint(point)->State(), ControlPointState::Capture);
    Player.WaitUntil([&] { return mode.GetPoint(point)->GetTeam() == Me().Team(); }, "the point is his");
  }
  EXPECT_GT(Finish("ControlPoints").Points(), 0);
}

TEST_F(BattleModesTest, GunGame) {
  Puppet& enemy = CreateBattle(GameModeType::GUN_GAME);
  const auto& mode = Rules<GunGameMode>();
  Spawn();
  std::vector<std::int16_t> climbed;
  // The battle ends the loop when the last weapon has made its kills; 30 is only a limit for a
  // climb that never ends.
  for (int kills = 0; kills < 30 && Battle().GameState() == GameStateType::Play; ++kills) {
    Spawn(enemy, HERE + Vec3(InHand().IsColdWeapon() ? 1.2f : 4, 0, 0));
    const GunGameMode::CurrentWeaponData rung = mode.PlayersWpnIndices().at(Me().ActorID());
    ASSERT_EQ(InHand().WeaponID(), rung.WeaponID);
    // A weapon that needs two kills is met twice, with counts 0 and 1, and is written down at 0.
    // So climbed holds each weapon once, in the order of the climb.
    if (rung.CurrentKillsCount == 0) {
      climbed.push_back(rung.WeaponID);
    }
    Kill(enemy);
  }
  EXPECT_EQ(climbed, mode.WeaponIDs());
  EXPECT_EQ(Finish("GunGame").Position(), 1);
}

TEST_F(BattleModesTest, WhoIsPromotedWhileHeDrawsHisKnifeHoldsWhatTheServerCounts) {
  using Operation = Vexil::Network::Nexar::Battle::OperationCode;
  const auto delay = [this](Operation operation, int milliseconds) {
    Server.Break(Format("battle/{0}", static_cast<int>(operation)),
                 {.What = server::Fault::Kind::Delay, .Milliseconds = milliseconds});
  };
  Server.Set("battle rules/health=1");
  Puppet& enemy = CreateBattle(GameModeType::GUN_GAME);
  Spawn();
  Spawn(enemy, HERE + Vec3(4, 0, 0));
  Kill(enemy);
  Spawn(enemy, HERE + Vec3(4, 0, 0));
  const int first = InHand().WeaponID();
  WaitForFreeHands();
  // With the shot delayed by 300 milliseconds and the switch by 500, the promotion reaches him
  // when the knife is already drawn, but before the server has settled the switch.
  delay(Operation::Shot, 300);
  delay(Operation::SwitchWeapon, 500);
  Player.Press("BottomRight/Fire");
  Run(2);
  Player.Lift("BottomRight/Fire");
  Player.Hold("3");
  EXPECT_TRUE(InHand().IsColdWeapon());
  RunSeconds(3);
  EXPECT_THAT(InHand().WeaponID(), testing::Not(testing::AnyOf(first, 11)));
  const auto held = Server.Hold();
  const auto match = Server.TheRooms().Open(Server.TheRooms().All().rbegin()->first);
  // Agreement on the slot is the point: a switch settled after the promotion could leave the
  // server counting another weapon than he holds.
  EXPECT_EQ(match->Find(Me().ActorID())->Slot, InHand().SlotIndex());
}

TEST_F(BattleModesTest, WhoIsPromotedWithOtherThingsInHandHoldsThemOneAfterTheOther) {
  using Operation = Vexil::Network::Nexar::Battle::OperationCode;
  // With one kill for each weapon and one shot for each kill, each turn of the loop is a
  // promotion.
  Server.Set("gun game/*/kills=1");
  Server.Set("battle rules/health=1");
  Puppet& enemy = CreateBattle(GameModeType::GUN_GAME);
  Spawn();
  for (const char* key : {"h", "x", "v"}) {
    SCOPED_TRACE(key);
    Spawn(enemy, HERE + Vec3(4, 0, 0));
    LookAt(HERE + Vec3(4, 1, 0));
    const int gun = InHand().WeaponID();
    WaitForFreeHands();
    Server.Break(Format("battle/{0}", static_cast<int>(Operation::Shot)),
                 {.What = server::Fault::Kind::Delay, .Milliseconds = 400});
    Player.Press("BottomRight/Fire");
    Run(2);
    Player.Lift("BottomRight/Fire");
    Player.Hold(key);
    for (int frame = 0; frame < 150; ++frame) {
      Run();
      // Checked in each frame, because two things in hand at once could last for just one. None at
      // all is allowed while he changes.
      ASSERT_THAT(test::ThingsInHand(Me()), testing::SizeIs(testing::Le(1))) << frame;
    }
    EXPECT_NE(InHand().WeaponID(), gun);
    EXPECT_THAT(test::ThingsInHand(Me()), testing::ElementsAre(InHand().WeaponView()->Name()));
  }
}

TEST_F(BattleModesTest, PickWeapon) {
  Puppet& enemy = CreateBattle(GameModeType::PICK_WEAPON);
  const auto& mode = Rules<PickWeaponMode>();
  std::vector<std::size_t> laidOut;
  EXPECT_TRUE(mode.IsPlayerEnemyForLocalPlayer(&Body(enemy)));
  EXPECT_FALSE(mode.IsPlayerEnemyForLocalPlayer(&Body(JoinPuppet())));
  // He was needed only for the question of friend or enemy. He was added last, so pop_back removes
  // him, and the rounds are one against one.
  Puppets.pop_back();
  for (const BattleTeam team : {BattleTeam::Swat, BattleTeam::Terror}) {
    const int round = mode.CurrentRound() + 1;
    Player.WaitUntil([&] { return mode.CurrentRound() == round; }, "the round begins", 20);
    Spawn(enemy);
    Spawn();
    EXPECT_EQ(static_cast<BattleTeam>(Me().Team()), team);
    EXPECT_TRUE(InHand().IsColdWeapon());
    EXPECT_EQ(Player.Read("TopRight/Weapon"), "") << "the gun of the last round is gone";
    const std::size_t weapons = Battle().DroppedWpnCtrl()->Drops().size();
    laidOut.push_back(weapons);
    GoTo({3, 0.05f, -32.5f});
    LookAt({3, 0.6f, -31});
    Screenshot("PickWeapon");
    Player.Tap("PickUp/Glass");
    RunSeconds(1);
    EXPECT_EQ(InHand().WeaponID(), 71);
    EXPECT_EQ(Battle().DroppedWpnCtrl()->Drops().size(), weapons - 1);
    GoTo(HERE);
    Kill(enemy);
  }
  // Each turn takes one gun away, so equal counts mean that the guns were laid out anew, with none
  // left over from before.
  EXPECT_EQ(laidOut[0], laidOut[1]) << "what the last round has left is cleared away";
  EXPECT_EQ(Finish("PickWeapon").Kills(), 2);
  EXPECT_EQ(LastBattle::GameScores()->GetTeamPoints(BattleTeam::Terror), 2);
}

TEST_F(BattleModesTest, Bomb) {
  OptionsManager::SetEnableVibration(false);
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  const auto& mode = Rules<BombGameMode>();
  EXPECT_TRUE(engine::Object::FindByName("Boards")) << "large letters above the sites";
  const Vec3 site = mode.GetPoint(1)->Owner().Position() + Vec3(0, 0.05f, 0);
  const auto waitFor = [&](BombState state) {
    Player.WaitUntil([&] { return mode.Bomb().State() == state; }, "the bomb is " + std::string(NameOf(state)), 20);
  };
  // Waits for the placement phase, lets both spawn, and returns when somebody carries the bomb.
  // Before the spawning its view must be inactive, also after a round that has just shown it.
  const auto beginRound = [&](const Vec3& enemyPlace, const Vec3& place) {
    Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 20);
    EXPECT_FALSE(mode.BombView()->Owner().ActiveInHierarchy()) << "nobody has brought it yet";
    Spawn(enemy, enemyPlace);
    Spawn(place);
    waitFor(BombState::Captured);
  };
  Spawn();
  Spawn(enemy);
  Kill(enemy);
  EXPECT_THAT(Battle().AllReceivedRewards(), testing::Contains(RewardType::Kill));

  // He defuses what the other has planted.
  beginRound(site, site + Vec3(4, 0, 0));
  // The kill above happened in the warm-up and showed a reward; this list must be empty again when
  // the first round begins.
  EXPECT_THAT(Battle().AllReceivedRewards(), testing::IsEmpty()) << "the warm-up doesn't count";
  ExpectKillstreakPointsOfTheServer();
  EXPECT_TRUE(mode.BombView()->Owner().IsChildOf(Body(enemy).Owner()));
  enemy.Ask(BombEventType::DeploymentStart);
  LookAt(site + Vec3::Up());
  RunSeconds(1.5f);
  Screenshot("BombEnemyPlants");
  waitFor(BombState::Activated);
  const engine::Ref<engine::Object> flare = engine::Object::FindByName("BombFlair(Clone)");
  ASSERT_TRUE(flare);
  // He is moved, not killed, so that the defusing alone can decide the round.
  enemy.StandAt(THERE);
  GoTo(site + Vec3(1.5f, 0, 0));
  LookAt(site);
  Player.Press("Plant/HudButton");
  RunSeconds(2);
  Screenshot("BombDefusing");
  Player.WaitUntil([&] { return mode.FinishedRoundsCount() == 1; }, "it is defused");
  Player.Lift("Plant/HudButton");
  EXPECT_EQ(mode.LastRoundWinnerTeam(), BattleTeam::Swat);
  EXPECT_EQ(mode.Bomb().State(), BombState::None) << "the next round has one of its own";
  EXPECT_FALSE(flare->ActiveInHierarchy());
  // Listens through the second after the defusing. It is removed under the same pair of target and
  // name before the next round, in which the bomb may sound again.
  engine::Audio::OnPlayed().Add(&enemy, "", [&mode](engine::AudioSource& source, auto&, float) {
    EXPECT_FALSE(source.Owner().IsChildOf(mode.BombView()->Owner())) << "it beeps on";
  });
  RunSeconds(1);
  engine::Audio::OnPlayed().Remove(&enemy, "");

  // On the other side he throws it away, fetches it, and plants it at the second attempt.
  beginRound(THERE, HERE);
  // The point won as Swat is now found under Terror: points go with the players when the sides
  // change.
  EXPECT_EQ(Score().GetTeamPoints(BattleTeam::Terror), 1);
  LookAt(THERE + Vec3::Up());
  Player.Hold("w", 1.6f);
  EXPECT_LT(Me().Owner().Position().x, THERE.x) << "nobody walks through an enemy, also when that one was there first";
  GoTo(HERE);
  LookAt(HERE + Vec3(2, 0, 0));
  Player.Tap("DropBomb/HudButton");
  waitFor(BombState::Droped);
  RunSeconds(2);
  GoTo(mode.BombView()->Owner().Position());
  waitFor(BombState::Captured);
  GoTo(site);
  Player.Tap("Killstreak1");  // its tablet is still to come
  for (const BombState outcome : {BombState::Captured, BombState::Activated}) {
    Player.Press("Plant/HudButton");
    waitFor(BombState::Deployment);
    // Letting go after 1.5 seconds breaks the planting off, and the bomb is Captured again. After
    // 3.5 seconds it is done and the state is Activated.
    RunSeconds(outcome == BombState::Activated ? 3.5f : 1.5f);
    Screenshot("Bomb" + std::string(NameOf(outcome)));
    Player.Lift("Plant/HudButton");
    waitFor(outcome);
    RunSeconds(1);
  }
  // His weapon is back.
  const int rounds = InHand().LoadedAmmo();
  Player.Tap("Fire/HudButton");
  RunSeconds(0.5f);
  EXPECT_LT(InHand().LoadedAmmo(), rounds);
  Player.WaitUntil([] { return Me().IsDead(); }, "the bomb kills him", 15);
  EXPECT_FALSE(flare->ActiveInHierarchy() || mode.BombView()->Owner().ActiveInHierarchy());
  EXPECT_THAT(dynamic_cast<engine::DesktopDevice&>(engine::NativeBridge::Instance()).Vibrations, testing::IsEmpty());
  Finish("Bomb");
  EXPECT_EQ(LastBattle::GameScores()->GetTeamPoints(BattleTeam::Terror), 2);
}

// A fixture of its own, as these battles run under the usual rules, with a player of level 20.
class BattleButtonTest : public test::BattleGameTest {
 protected:
  BattleButtonTest() : BattleGameTest({.Changes = {"achievements/*/goal=9999"}, .Newcomer = {.Level = 20}}) {
    Launch();
  }
};

TEST_F(BattleButtonTest, FindsTheRoomOfTheChosenModeAndLeadsBackWithRewards) {
  using enum GameModeType;
  const std::pair<GameModeType, std::string> cards[] = {{TEAM_DEATHMATCH, "Team"},  {CONTROL_POINTS, "Points"},
                                                        {DEATHMATCH, "Deathmatch"}, {DEATHMATCH_KNIVES, "Knives"},
                                                        {GUN_GAME, "GunGame"},      {BOMB, "Bomb"},
                                                        {PICK_WEAPON, ""}};  // the window doesn't offer it
  for (const auto& [mode, card] : cards) {
    SCOPED_TRACE(NameOf(mode));
    const int experience = LocalUser::Exp();
    const int credits = LocalUser::VCur();
    // The host's room must exist before the player asks, since the search is meant to find it and
    // not to make one. That host.Actor is in the battle proves it later.
    Puppet& host = AddPuppet();
    host.CreateRoom(mode);
    if (card.empty()) {
      RoomConnectorsFactory::FastJoinRoom(mode);
    } else {
      Player.Tap("Lobby/Modes");
      Player.ScrollTo("Content/" + card);
      Player.Tap("Content/" + card);
      Player.Tap("Start");
    }
    WaitForBattle();
    ASSERT_EQ(Battle().GameMode()->GameModeType(), mode);
    EXPECT_TRUE(Battle().ContainsThirdLookPlayer(host.Actor));
    Spawn();
    // Twenty minutes in milliseconds, which ends the modes alike without playing for their goals.
    Server.SkipBattleTime(20 * 60'000);
    WaitForEnd();
    WaitForMenu();
    EXPECT_GT(LocalUser::Exp(), experience);
    EXPECT_GT(LocalUser::VCur(), credits);
    Puppets.clear();
  }
}

}  // namespace
