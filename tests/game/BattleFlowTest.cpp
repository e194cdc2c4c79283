/*
 * Plays whole battles as a user does, by taps and keys, and checks the screens from the entry to
 * the result. The fixture shortens the rules and offers the common steps: Show waits for a screen
 * and takes its picture, Fell and BeKilled make one death each, and ExpectResult follows the end
 * back to the menu. Puppets are the other players, moved by the tests. Timing matters throughout:
 * many tests bring a death, a departure or the end of a round while a popup, a table or a card is
 * open.
 */
#include "battle/avatar/control/SoldierController.h"
#include "battle/core/bomb/BombGameMode.h"
#include "battle/core/modes/PickWeaponMode.h"
#include "battle/core/score/GameScore.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/presentation/cameras/BattleCameraManager.h"
#include "battle/presentation/cameras/SmoothFollow.h"
#include "battle/units/combat/BaseImpactController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "engine/audio/AudioSource.h"
#include "engine/text/Format.h"
#include "engine/ui/Touch.h"
#include "foundation/SoundManager.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "profile/LocalUser.h"
#include "server/Gifts.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using engine::Vec3;
using server::Fault;
using test::Puppet;

// What a player is shown from the entry into a battle to its result.
class BattleFlowTest : public test::BattleGameTest {
 protected:
  // With two rounds the sides change after the first and the battle ends after the second. The
  // rules reach the base before Launch() starts the game.
  BattleFlowTest()
      : BattleGameTest({.Changes = {"battle rules/rounds=2", "battle rules/warm-up=14", "battle rules/choosing=3",
                                    "battle rules/side change=4"},
                        .Newcomer = {.Level = 12, .Credits = 20'000}}) {
    Launch();
  }

  static bool AreControlsBlocked() { return GameUI::Battle::BattleUIManager::Instance()->IsControlBlocked(); }
  // The extra 0.6 seconds let the screen settle before the picture. The mode is part of the
  // picture's name, so modes that run the same steps don't overwrite each other's. It is read from
  // the battle, which must still exist.
  void Show(const std::string& what, const std::string& step, float seconds = 10) {
    Player.WaitFor(what, seconds);
    RunSeconds(0.6f);
    Screenshots("Flow" + std::string(NameOf(Battle().GameMode()->GameModeType())) + step);
  }
  // The jump button shows that he has a body to steer. That he lives and that the controls answer
  // is checked apart, as a popup can block them while he stands there.
  void ExpectToFight() {
    Player.WaitFor("BottomRight/Jump");
    EXPECT_FALSE(Me().IsDead());
    EXPECT_FALSE(AreControlsBlocked());
  }
  // Of his side, and of the other.
  static std::pair<int, int> Points() {
    // The team is asked for at each call, so the pair stays "his, the other's" after a change of
    // sides.
    const auto team = static_cast<BattleTeam>(Me().Team());
    const GameScore& score = *Battle().GameScore();
    return {score.GetTeamPoints(team), score.GetTeamPoints(ScoreTeam::GetOpositeTeamColor(Me().Team()))};
  }
  // A blade needs the enemy within reach, hence 1.2 units instead of 4.
  void Fell(Puppet& enemy) {
    Spawn(enemy, HERE + Vec3(Me().WeaponController()->CurrentWeapon()->IsColdWeapon() ? 1.2f : 4, 0, 0));
    Kill(enemy);
  }
  // The enemy has to be spawned already, since he kills with the weapon that he holds at the
  // moment. In some modes that isn't the same as at the start.
  void BeKilled(Puppet& enemy) {
    const WeaponType weapon = Body(enemy).WeaponController()->CurrentWeapon()->Type();
    DieBy(enemy, weapon);
    Show("Battlescreens/txtKilledBy", "Killer");
    EXPECT_EQ(Player.Read("Killer/Name"), Body(enemy).UserName());
  }
  // Leaves the battle behind: after the headline it waits for the menu, so this has to be a test's
  // last step.
  void ExpectResult(const std::string& headline) {
    WaitForEnd(20);
    // Taken before the picture and the wait for the music, so the 8 seconds below cover all the
    // time that the headline stands. The music must begin within that time, not after it.
    const float end = engine::Time::Now();
    Show("Banner/Headline", "Result");
    EXPECT_EQ(Player.Read("Banner/Headline"), headline);
    Player.WaitUntil([] { return SoundManager::Instance().UIMusicSource()->IsPlaying(); }, "the music begins");
    EXPECT_TRUE(Player.Sees("Banner/Headline"));
    Player.WaitUntilGone("Banner/Headline");
    EXPECT_NEAR(engine::Time::Now() - end, 8, 0.5f);
    WaitForMenu();
  }
};

class RespawningModesFlowTest : public BattleFlowTest, public testing::WithParamInterface<GameModeType> {};

// He fells the enemy twice and dies once, which the killer's card has to show as 2:1. Then he
// comes back, opens and closes the table, and wins when the time is up.
TEST_P(RespawningModesFlowTest, LeadsThroughADeathToTheResult) {
  Puppet& enemy = CreateBattle(GetParam());
  JoinPuppet();
  Show("Fight/Ready", "Respawn");
  EXPECT_TRUE(AreControlsBlocked());
  Spawn();
  ExpectToFight();
  Fell(enemy);
  Fell(enemy);
  // Near enough for a knife too, as the enemy kills with whatever the mode gives him.
  Spawn(enemy, HERE + Vec3(1.5f, 0, 0));
  Show("BottomRight/Jump", "Fight");

  BeKilled(enemy);
  EXPECT_EQ(Player.Read("Tally/Own") + ":" + Player.Read("Tally/His"), "2:1");
  Show("Fight/Waiting", "Waiting");
  // The tap comes while the button still shows that he waits. It must be remembered and bring him
  // back without another one.
  Player.Tap("Fight");
  ExpectToFight();

  Player.SetKeys("tab", true);
  Show("Battlescreens/txtKillsShort", "Table");
  Player.SetKeys("tab", false);
  ExpectToFight();

  // In milliseconds: ten minutes, enough to run out the battle's clock.
  Server.SkipBattleTime(10 * 60'000);
  ExpectResult(Battle().GameMode()->IsAllAgainstAllMode() ? "PLACE 1" : "VICTORY");
}

INSTANTIATE_TEST_SUITE_P(Modes, RespawningModesFlowTest,
                         testing::Values(GameModeType::DEATHMATCH, GameModeType::TEAM_DEATHMATCH,
                                         GameModeType::CONTROL_POINTS, GameModeType::DEATHMATCH_KNIVES,
                                         GameModeType::GUN_GAME));

// A death in the warm-up still offers the next fight, while one in a round makes him a spectator.
// He loses the first round and wins the second, so the result is a draw.
TEST_F(BattleFlowTest, BombLeadsThroughWarmUpRoundsAndTheChangeOfSides) {
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  Puppet& friendly = JoinPuppet();
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  Show("Fight/Ready", "WarmUp");
  Spawn();
  Spawn(enemy);
  BeKilled(enemy);
  Show("Fight", "WarmUpDeath");

  // Goes from the preparation to a round with everybody in place. The round spawns him by itself,
  // so he only has to be moved to HERE, and the puppets are set around him.
  const auto beginRound = [&](const char* side) {
    Show("Battlescreens/txtRoundStartsIn", "Preparation", 20);
    EXPECT_TRUE(Player.Sees(side));
    Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins");
    ExpectToFight();
    GoTo(HERE);
    Spawn(friendly, HERE + Vec3(0, 0, 3));
    Spawn(enemy);
  };
  beginRound("Battlescreens/txtYourTeamCT");
  Show("BottomRight/Jump", "Fight");
  BeKilled(enemy);
  Show("Battlescreens/txtWaitForEndOfRound", "Spectator");
  // The round ends only when his mate has fallen as well. The limit of 30 shots lets the test fail
  // at the next screen instead of running on forever.
  for (int shots = 0; shots < 30 && friendly.IsAlive; ++shots) {
    enemy.Shoot(friendly.Actor);
    Run(5);
  }
  Show("Battlescreens/txtHalfTime", "HalfTime");
  Show("Battlescreens/txtTeamsSwapIn", "Swap");

  beginRound("Battlescreens/txtYourTeamT");
  EXPECT_FALSE(Player.Sees("Lines/Notice")) << "nobody has come or left";
  EXPECT_EQ(static_cast<BattleTeam>(Me().Team()), BattleTeam::Terror);
  Player.Tap("Menu");
  Show("Battlescreens/txtWaitForEndOfBattle", "Menu");
  Player.Tap("Battlescreens/btnResume");
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnSettings");
  Show("GamePage/Layout", "Settings");
  Player.Tap("MainMenuHead/Back");
  // This evens the score at one round each.
  Kill(enemy);
  ExpectResult("DRAW");
}

// He dies while the settings cover the battle. The back key must close them and show the killer's
// card within a second.
TEST_F(BattleFlowTest, TheBackKeyLeavesTheSettingsAlsoForWhoHasDiedBelowThem) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnSettings");
  DieBy(enemy);
  Player.Hold("escape");
  Player.WaitFor("Killer/Name", 1);
}

TEST_F(BattleFlowTest, WhoDiesOverTheQuestionWhetherToLeaveStillLeaves) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnLeave");
  DieBy(enemy);
  // Time for the screens that follow a death to come up. The question has to outlast them and its
  // answer must still count.
  RunSeconds(3);
  Player.Tap("Popups/btnLeaveBattle");
  WaitForMenu();
}

// On a tablet the question's "Leave" comes under the same finger.
TEST_F(BattleFlowTest, WhoTapsTwiceIsStillAskedWhetherToLeave) {
  engine::App::SetScreen(1024, 768);
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Player.Tap("Menu");
  // Both taps land on the same spot of the button. The second may not answer the question that the
  // first has opened.
  TapTwice("GameMenuPopup/Exit", {90, 15});
  RunSeconds(1);
  EXPECT_TRUE(Player.Sees("LeaveBattlePopup"));
  Player.Tap("LeaveBattlePopup/Fight");
  Player.Tap("Menu");
  Player.WaitFor("GameMenuPopup/Resume");
  // The place is noted while the button is there, because it is gone after the tap.
  const engine::Vec2 resume = client::Sight::Locate("GameMenuPopup/Resume").value();
  Player.Tap("GameMenuPopup/Resume");
  // Nothing runs between the tap and this look, so the controls below the menu must take touches
  // at once.
  EXPECT_TRUE(engine::Touches::ObjectAt(resume)) << "a fight doesn't wait";
}

// The finger goes down while the killer's card is there and up after it has gone. The button under
// it must still take this for a tap.
TEST_F(BattleFlowTest, AnAnswerCountsAlsoWhenTheScreenBehindTheQuestionChangesMeanwhile) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnLeave");
  DieBy(enemy);
  const auto hasCard = [] { return !client::Sight::Matches("KillerInfoPopup").empty(); };
  Player.WaitUntil(hasCard, "his killer's card is there");
  Player.Press("LeaveBattlePopup/Fight");
  Player.WaitUntil([&] { return !hasCard(); }, "it is gone");
  Player.Lift("LeaveBattlePopup/Fight");
  Player.WaitUntilGone("LeaveBattlePopup", 1);
}

TEST_F(BattleFlowTest, WhoTapsOnAndOnForHisNextLifeNeedNotWaitForIt) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Player.WaitFor("Fight/Ready");
  // He taps a fixed place rather than the button, so the taps go on whether or not it is shown.
  const engine::Vec2 fight = client::Sight::Locate("Fight/Ready").value();
  Spawn();
  Spawn(enemy);
  DieBy(enemy);
  for (const float died = engine::Time::Now(); Me().IsDead(); RunSeconds(0.15f)) {
    // Without this limit the spawn that comes by itself would end the loop and hide that his taps
    // did nothing.
    ASSERT_LT(engine::Time::Now() - died, 10) << "by then he comes back by himself";
    Player.Tap(Format("{0},{1}", fight.x, fight.y));
  }
}

// Puppets join the two sides in turn, so one and other are his mates and the one between them is
// an enemy.
TEST_F(BattleFlowTest, TheDeadWatchNobodyWhoDiedBehindTheKillersCard) {
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  Puppet& one = JoinPuppet();
  JoinPuppet();  // on the other side
  Puppet& other = JoinPuppet();
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  // Nobody fights in the warm-up here, so it is waited out together with the preparation.
  Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 40);
  ExpectToFight();
  GoTo(HERE);
  Spawn(one, HERE + Vec3(0, 0, 3));
  Spawn(other, HERE + Vec3(0, 0, -3));
  Spawn(enemy);
  DieBy(enemy);
  const auto isWatched = [](const Puppet& mate) {
    return Battle().BattleCameraController()->IsSpectatingPlayer(&Body(mate));
  };
  Player.WaitUntil([&] { return isWatched(one) || isWatched(other); }, "the camera follows a mate");
  Puppet& watched = isWatched(one) ? one : other;
  // The camera already follows a mate behind the killer's card. He has to fall before the card
  // goes, which the assertion below makes sure of.
  while (watched.IsAlive) {
    enemy.Shoot(watched.Actor);
    Run(5);
  }
  ASSERT_FALSE(Player.Sees("Battlescreens/txtWaitForEndOfRound"));
  Player.WaitFor("Battlescreens/txtWaitForEndOfRound");
  Run(2);
  // When the card is gone the camera must have gone on to the mate who still lives.
  EXPECT_TRUE(isWatched(&watched == &one ? other : one));
}

TEST_F(BattleFlowTest, HalfTimeTakesThePlaceOfTheScoreTable) {
  Puppet& enemy = CreateBattle(GameModeType::BOMB);
  Puppet& friendly = JoinPuppet();
  const auto& mode = dynamic_cast<GameLogic::GameMods::Bomb::BombGameMode&>(*Battle().GameMode());
  Player.WaitUntil([&] { return mode.CurrentBombModeState() == BombModeState::BombPlacement; }, "a round begins", 40);
  ExpectToFight();
  Spawn(friendly, HERE);
  Spawn(enemy);
  Player.SetKeys("tab", true);
  Player.WaitFor("Battlescreens/txtKillsShort");
  // The enemy stands alone on his side, so his death ends the round, and the first round's end
  // brings half time while the table is still held open.
  while (enemy.IsAlive) {
    friendly.Shoot(enemy.Actor);
    Run(5);
  }
  Player.WaitFor("Battlescreens/txtHalfTime");
  // Letting go of the key closes the table, which must not bring back the controls under the
  // half-time screen.
  Player.SetKeys("tab", false);
  Run(3);
  Screenshot("HalfTimeAfterTable");
  EXPECT_FALSE(client::Sight::Find("BottomRight/Jump"));
}

TEST_F(BattleFlowTest, PickWeaponLeadsThroughRoundsAndTheChangeOfSides) {
  Server.Set("battle rules/round end=2");  // his killer's card would stay longer
  Puppet& enemy = CreateBattle(GameModeType::PICK_WEAPON);
  const auto& mode = dynamic_cast<PickWeaponMode&>(*Battle().GameMode());
  RunSeconds(1);
  Screenshot("FlowPICK_WEAPONEntry");
  // Both numbers are worked out before the loop starts, so they don't move with the rounds. For
  // rounds 1 and 2 the points on entry are 0:0 and 0:1, as he loses each of them.
  for (const int round : {mode.CurrentRound() + 1, mode.CurrentRound() + 2}) {
    Player.WaitUntil([&] { return mode.CurrentRound() == round; }, "the round begins", 30);
    Spawn(enemy, HERE + Vec3(1.5f, 0, 0));
    Spawn();
    ExpectToFight();
    Show("BottomRight/Jump", "Fight");
    EXPECT_EQ(Points(), std::pair(0, round - 1));
    DieBy(enemy, WeaponType::ONE_HANDED_COLD_ARMS);
    // True only after the first round. He plays the second for Terror, and after that comes the
    // result, not half time.
    if (static_cast<BattleTeam>(Me().Team()) == BattleTeam::Swat) {
      Show("Battlescreens/txtHalfTime", "HalfTime");
      Show("Battlescreens/txtTeamsSwapIn", "Swap");
      EXPECT_EQ(Points(), std::pair(0, 1)) << "the points change sides when the players do";
      // The change of sides lasts 4 seconds by the fixture's rules, so its notice must still stand
      // after these 2.
      RunSeconds(2);
      EXPECT_TRUE(Player.Sees("Battlescreens/txtTeamsSwapIn"));
    }
  }
  ExpectResult("DEFEAT");
}

TEST_F(BattleFlowTest, AHalfThatNobodyWinsNamesNoWinnerAndHurtsNobody) {
  // Short enough to run out before anybody is hurt, so the half ends without a winner.
  Server.Set("battle rules/round=6");
  Puppet& enemy = CreateBattle(GameModeType::PICK_WEAPON);
  const auto& mode = dynamic_cast<PickWeaponMode&>(*Battle().GameMode());
  Player.WaitUntil([&] { return mode.CurrentRound() == 1; }, "the round begins", 30);
  Spawn(enemy, HERE + Vec3(1.5f, 0, 0));
  Spawn();
  Show("Battlescreens/txtHalfTime", "DrawnHalf");
  EXPECT_FALSE(Player.Sees("Battlescreens/txtTerrorWonRound"));
  // The enemy stands 1.5 units away and strikes during half time. The health must stay full.
  enemy.Shoot(Me().ActorID(), WeaponType::ONE_HANDED_COLD_ARMS);
  RunSeconds(0.5f);
  EXPECT_TRUE(Player.Sees("Battlescreens/txtHalfTime"));
  EXPECT_EQ(Me().Health(), Me().MaxHealth());
}

TEST_F(BattleFlowTest, WhoWaitsIsSpawnedAndWhoIsUnheardOrRefusedMayAskAgain) {
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  // Two requests to spawn go unheard: the one that the game sends by itself when his wait is over,
  // and his first tap. The button has to come back after the first, so that he can ask again.
  Server.Break("battle/150", {.What = Fault::Kind::Ignore, .Times = 2});
  Player.WaitUntilGone("Fight", 20);
  Player.WaitFor("Fight", 12);
  EXPECT_TRUE(Me().IsDead());

  ExpectComplaint("BattleManager_OnSpawn");
  Player.Tap("Fight");
  RunSeconds(1);
  // Plays the server's refusal by hand. The next tap is the third request and gets its answer.
  Battle().OnSpawnPlayer(Battle().LocalPlayer(), false);
  RunSeconds(1);
  Player.Tap("Fight");
  ExpectToFight();
}

// He doesn't tap to fight. The spawn that comes by itself has to close the table and hand him the
// controls.
TEST_F(BattleFlowTest, WhoIsSpawnedUnderTheScoreTableCanFight) {
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Player.Tap("Clock");
  Player.WaitFor("Battlescreens/txtKillsShort");
  Player.WaitUntilGone("Battlescreens/txtKillsShort", 20);
  ExpectToFight();
}

TEST_F(BattleFlowTest, WhoWatchesAMateGoesOnToTheNextWhenHeDiesOrLeaves) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Puppet& first = JoinPuppet();
  JoinPuppet();
  Puppet& second = JoinPuppet();
  Spawn();
  Spawn(enemy);
  Spawn(first, HERE + Vec3(0, 0, 3));
  Spawn(second, HERE + Vec3(0, 0, 6));
  DieBy(enemy);
  Player.WaitFor("Fight/Waiting");
  // The camera is looked up at each call, and its target is null when nobody is watched.
  const auto watched = [] { return engine::Object::FindAll<SmoothFollow>(true).at(0)->Target(); };
  Player.Tap("Next");
  // Which of the two mates comes first isn't fixed, so a second step may be needed to reach the
  // one who is to die.
  if (watched() != &Body(first).Owner()) {
    Player.Tap("Next");
  }
  ASSERT_EQ(watched(), &Body(first).Owner());
  while (first.IsAlive) {
    enemy.Shoot(first.Actor);
    Run(5);
  }
  Player.WaitUntil([&] { return watched() == &Body(second).Owner(); }, "the next mate is watched");
  // This takes away second, who joined last. As first lies dead, the camera has no mate left.
  Puppets.pop_back();
  Player.WaitUntil([&] { return !watched(); }, "nobody is left to watch");
}

TEST_F(BattleFlowTest, TheKillCameraLooksAwayFromAKillerWhoLeaves) {
  Puppet& witness = CreateBattle(GameModeType::DEATHMATCH);
  Puppet& killer = JoinPuppet();
  Spawn();
  Spawn(witness, HERE + Vec3(0, 0, 6));
  Spawn(killer);
  DieBy(killer);
  const auto watched = [] { return engine::Object::FindAll<SmoothFollow>(true).at(0)->Target(); };
  ASSERT_EQ(watched(), &Body(killer).Owner());
  // The killer joined last, so he is the one who leaves, and his reference must not be used from
  // here on.
  Puppets.pop_back();
  Player.WaitUntil([&] { return watched() == &Body(witness).Owner(); }, "somebody else is watched", 1);
  // The camera has to stay with the witness for the rest of the time too, not just turn to him for
  // a moment.
  RunSeconds(2.5f);
  EXPECT_EQ(watched(), &Body(witness).Owner());
}

// The battle ends while the kill camera is still on the killer. Under the result it must let go of
// him.
TEST_F(BattleFlowTest, WhomTheLastShotKilledSeesTheMapBelowTheResult) {
  Puppet& killer = CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  Spawn(killer);
  DieBy(killer);
  Server.SkipBattleTime(10 * 60'000);
  Player.WaitFor("Banner/Headline", 1);
  RunSeconds(2.5f);
  EXPECT_FALSE(engine::Object::FindAll<SmoothFollow>(true).at(0)->Target());
}

TEST_F(BattleFlowTest, WhoLeavesWhileTheBattleLoadsIsInNoTable) {
  // One report of a loaded game is dropped, which keeps the battle in its loading state until slow
  // sends his state again below.
  Server.Break("battle/140", {.What = Fault::Kind::Ignore});
  CreateRoom(GameModeType::TEAM_DEATHMATCH);
  Puppet& slow = AddPuppet();
  {
    // The server is held only while its rooms are read. The last room is the one just created.
    const auto held = Server.Hold();
    slow.Join(Server.TheRooms().All().rbegin()->first);
  }
  const int leaver = JoinPuppet().Actor;
  const auto& connection = *BattleServerConnectionController::Instance();
  Player.WaitUntil([&] { return connection.Battle() != nullptr && connection.Battle()->IsInit(); }, "he has loaded",
                   40);
  ASSERT_EQ(Battle().GameState(), GameStateType::Load);
  // Makes sure that the leaver was known before he goes, or his absence at the end would prove
  // nothing.
  ASSERT_TRUE(Battle().ContainsThirdLookPlayer(leaver));
  Puppets.pop_back();
  RunSeconds(1);
  slow.Link.SendGameState();
  WaitForBattle();
  Run(3);
  EXPECT_FALSE(Battle().ContainsThirdLookPlayer(leaver));
  // The local user and slow remain.
  EXPECT_EQ(Battle().GameScore()->GetTeam(BattleTeam::Swat).Players().size() +
                Battle().GameScore()->GetTeam(BattleTeam::Terror).Players().size(),
            2u);
}

// He comes into the battle of two others, in each phase after the first round. The defender has won that.
class LateComerTest : public BattleFlowTest,
                      public testing::WithParamInterface<std::tuple<GameModeType, std::string>> {};

// The two puppets play the first round before the local user joins, so all he knows of it is what
// the server tells a late comer.
TEST_P(LateComerTest, SeesThePhaseAndTheRoundsThatWereWon) {
  const auto& [mode, phase] = GetParam();
  for (const std::string other : {"warm-up", "choosing", "round", "round end", "side change"}) {
    // The phase under test and the round itself get a long time and the others a second each, so
    // the battle hurries to that phase and stays in it.
    Server.Set("battle rules/" + other + (other == phase || other == "round" ? "=60" : "=1"));
  }
  Puppet& defender = AddPuppet();
  defender.CreateRoom(mode);
  Player.WaitUntil([&] { return defender.Actor != 0; }, "the room is there");
  Puppet& attacker = JoinPuppet();
  // Skips the phases before a round, with half a second to spare, and sets both puppets within a
  // blade's reach of each other.
  const auto beginRound = [&](int milliseconds) {
    Server.SkipBattleTime(milliseconds + 500);
    defender.Spawn();
    attacker.Spawn();
    Player.WaitUntil([&] { return defender.IsAlive && attacker.IsAlive; }, "they fight");
    defender.StandAt(HERE);
    attacker.StandAt(HERE + Vec3(1.2f, 0, 0));
    RunSeconds(0.5f);
  };
  // One second of warm-up and one of choosing.
  beginRound(2000);
  for (int stabs = 0; stabs < 10 && attacker.IsAlive; ++stabs) {
    defender.Shoot(attacker.Actor, WeaponType::ONE_HANDED_COLD_ARMS);
    Run(5);
  }
  if (phase == "side change") {
    // Past the one second of the round's end and into the change of sides.
    Server.SkipBattleTime(1500);
  } else if (phase == "round") {
    // The round's end, the change of sides and the choosing take a second each.
    beginRound(3000);
  }
  JoinRoom();
  RunSeconds(2);
  Screenshot("FlowLate" + std::string(NameOf(mode)) + phase);
  EXPECT_TRUE(GameUI::PopupManager::Instance()->IsAnyPopupOpen() || !Me().IsDead()) << "he sees a bare map";
  const GameScore& score = *Battle().GameScore();
  // The defender wins the point for Swat. Once the sides have changed he is Terror, and the point
  // has gone with him.
  EXPECT_EQ(score.GetTeamPoints(phase == "round end" ? BattleTeam::Swat : BattleTeam::Terror), 1);
  if (phase != "round") {
    Server.SkipBattleTime(60'000);
    Player.WaitUntil([] { return !Me().IsDead(); }, "he is in the next round", 10);
    EXPECT_EQ(score.GetTeamPoints(BattleTeam::Terror), 1) << "that is the defender's side now";
  }
}

INSTANTIATE_TEST_SUITE_P(Phases, LateComerTest,
                         testing::Combine(testing::Values(GameModeType::BOMB, GameModeType::PICK_WEAPON),
                                          testing::Values("round end", "side change", "round")),
                         [](const auto& one) {
                           std::string name(NameOf(std::get<0>(one.param)));
                           name += "_" + std::get<1>(one.param);
                           // Test names may not contain spaces, and phases such as "round end" do.
                           std::ranges::replace(name, ' ', '_');
                           return name;
                         });

// One purchase brings ten grenades for 40 credits. Both the tile's count and the balance have to
// follow it.
TEST_F(BattleFlowTest, HeBuysGrenadesBeforeHeSpawns) {
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  const int grenades = std::stoi(Player.Read("ExplosiveTile/Count"));
  const int credits = LocalUser::VCur();
  Player.Tap("ExplosiveTile/Buy");
  Show("Answers/Buy", "Purchase");
  Player.Tap("Answers/Buy");
  Player.WaitUntil([&] { return Player.Read("ExplosiveTile/Count") == std::to_string(grenades + 10); }, "he has them");
  EXPECT_EQ(LocalUser::VCur(), credits - 40);
}

// He has a second kit, with a sniper rifle.
class KitsFlowTest : public test::BattleGameTest {
 protected:
  static constexpr int RIFLE = 41, SNIPER_RIFLE = 101;

  KitsFlowTest() {
    server::World& world = Server.TheWorld();
    // Has to be set before Launch(), so that the new player gets the second kit on his first
    // entry.
    world.Welcome = [&world](server::Player& player) {
      for (server::Json& kits : player["ukit"]) {
        kits.push_back(server::Json(kits[0]));
        // Each list is taken to hold one kit, so its copy is at index 1. The number 2 sets it
        // apart from the first.
        kits[1]["sid"] = 2;
      }
      server::Give(world, player, "we", SNIPER_RIFLE, 0);
      player["ukit"]["we"][1]["s1"] = SNIPER_RIFLE;
    };
    Launch();
  }
  static int WeaponInHand() { return Me().WeaponController()->CurrentWeapon()->WeaponID(); }
};

// The second turn chooses nothing and must still bring the sniper rifle of the turn before. Each
// turn ends with his death, which leads back to the choice of a kit.
TEST_F(KitsFlowTest, HeSpawnsWithTheKitThatHeHasChosenLast) {
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn(enemy);
  for (const auto& [kit, weapon] : {std::pair("Kit 2", SNIPER_RIFLE), {"", SNIPER_RIFLE}, {"Kit 1", RIFLE}}) {
    Player.WaitFor("Fight");
    if (*kit != 0) {
      Player.Tap(kit);
      Screenshot(Format("Flow{0}", kit));
    }
    Spawn();
    RunSeconds(1);
    EXPECT_EQ(WeaponInHand(), weapon);
    Kill(enemy);
    Spawn(enemy);
    DieBy(enemy);
  }
}

// The menu is open when the time runs out. It must make way for the result within 0.4 seconds, and
// as nobody has scored, that is a draw.
TEST_F(BattleFlowTest, TheClockRunsOutUnderTheMenuAndTheResultTakesItsPlace) {
  Server.Set("modes/team/minutes=1");
  Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  Player.WaitFor("00 : 04", 60);
  Show("EndingCountdown", "Countdown");
  Player.Tap("Menu");
  Show("Battlescreens/txtBattleTimeLeft", "Menu");
  EXPECT_TRUE(AreControlsBlocked());
  // Blinds him and sets the enemy on fire at each check, so both effects are running at the very
  // moment the battle ends. The state is checked first, so neither is renewed after the end, and
  // whatever is still active then was not cleared.
  const auto isOver = [&enemy] {
    if (Battle().GameState() == GameStateType::Pause) {
      return true;
    }
    Me().ImpactUpdate(ImpactType::Blindness, 0, 0, 1);
    Body(enemy).ImpactUpdate(ImpactType::Fire, 0, 0, 1);
    return false;
  };
  Player.WaitUntil(isOver, "the battle is over");
  EXPECT_FALSE((*Me().ImpactController())[ImpactType::Blindness]->IsActive()) << "his ears would ring on";
  EXPECT_FALSE(engine::Object::FindByName("FlamerImpact"));
  Player.WaitUntilGone("Battlescreens/btnResume", 0.4f);
  ExpectResult("DRAW");
}

TEST_F(BattleFlowTest, NobodyCountsTheLastSecondsOfABattleThatIsOver) {
  Server.Set("modes/deathmatch/minutes=1");
  // One kill is enough to win here, so the battle can end in the middle of the countdown.
  Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH, 1);
  Spawn();
  Spawn(enemy);
  Player.WaitFor("EndingCountdown/Label", 60);
  // The ticking comes from the source for UI effects, which is kept to check that it falls silent
  // together with the label.
  const engine::Ref<engine::AudioSource> ticks = SoundManager::Instance().UIEffectsSource();
  EXPECT_TRUE(ticks->IsPlaying());
  Kill(enemy);
  Player.WaitFor("Banner/Headline");
  EXPECT_FALSE(Player.Sees("EndingCountdown/Label"));
  EXPECT_FALSE(ticks->IsPlaying());
}

}  // namespace
