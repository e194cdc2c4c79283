/*
 * Plays the newcomer's tutorial from the offer to the chest, once by touches and otherwise mostly
 * by lines of the script that CI plays too. The fixture brings him to the offer, plays a stretch
 * of the script between two lines, and checks the chest and the lobby afterwards. Around that path
 * the tests restart, quit, skip, press wrong keys, take the server away or remove the rifle. The
 * state at stake is the player's own two options, autoshot and autoaim, which the tutorial
 * switches on for its duration and has to give back.
 */
#include <fstream>
#include <random>

#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/hud/BattleUIManager.h"
#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/BattleWeapon.h"
#include "battle/weapons/ShotController.h"
#include "battle/weapons/controllers/BaseWeaponController.h"
#include "boot/CustomSceneManager.h"
#include "client/Setup.h"
#include "client/play/Aiming.h"
#include "client/play/Script.h"
#include "data/OptionsManager.h"
#include "data/catalogue/Weapon.h"
#include "data/config/Configuration.h"
#include "economy/ShopManager.h"
#include "engine/core/Time.h"
#include "engine/localisation/Localisation.h"
#include "engine/render/Camera.h"
#include "engine/scenes/Scenes.h"
#include "engine/services/Analytics.h"
#include "engine/settings/Settings.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "profile/UserKit.h"
#include "progression/DailyQuestsManager.h"
#include "tests/support/BattleGameTest.h"
#include "tutorial/MainTutorialController.h"
#include "tutorial/StartTutorialPromptPopup.h"
#include "tutorial/battle/TutorialEnemyTarget.h"
#include "tutorial/battle/TutorialUtils.h"
#include "tutorial/menu/MenuTutorialUI.h"
#include "ui/menu/MenuSceneManager.h"

namespace {

using client::Aiming;
using client::Sight;
using engine::Vec2;
using test::Puppet;
using Tutorial::Battle::TutorialEnemyTarget;

constexpr const char* OFFER = "StartTutorialPromptPopup";
constexpr const char* STEP_DONE = "TutorialLoc/txtStepDone";
// Both a line of the script and a signal to PlayUpTo, which then goes a little further, until the
// rifle is being drawn.
constexpr const char* DRAWING = "see TutorialLoc/ShotWithMainWeapon_title";

class TutorialTest : public test::BattleGameTest {
 protected:
  TutorialTest() : BattleGameTest({.Newcomer = {.Tutorial = true}}) {}

  static bool IsActive() { return Tutorial::MainTutorialController::Instance().IsTutorialActive(); }
  // Found through the HUD, so it can be used just while a battle scene with its HUD is up.
  static FirstLookBattlePlayer& Me() { return *GameUI::Battle::BattleUIManager::Instance()->HUD()->LocalPlayer(); }
  static TutorialEnemyTarget& Enemy(const char* name) {
    return *Sight::Matches(name).at(0)->Get<TutorialEnemyTarget>();
  }

  // The news and the terms are dealt with before the first scene loads, so that neither stands
  // between him and the offer.
  void LaunchToOffer() {
    KeepNewsAway();
    client::AgreeToTerms();
    engine::Scenes::Load(client::FIRST_SCENE);
    Player.WaitFor(OFFER, 60);
  }
  void Accept() {
    Player.Tap("StartTutorialPromptPopup/Start");
    WaitForStep("Overlook");
  }
  void StartFromSettings() {
    Player.Tap("MainMenuHead/Settings");
    Player.Tap("Settings/Other");
    Player.Tap("OtherPage/Tutorial");
    WaitForStep("Overlook");
  }
  void WaitForStep(const std::string& key) {
    Player.WaitFor("TutorialLoc/" + key + "_title");
    Player.Wait(0.7f);
    Screenshots("Tutorial" + key);
  }
  // Every step has its mark in the scene, and those not reached are inactive. Counting the active
  // ones gives the progress: after the third step it must be 3.
  void ExpectProgress(long done) {
    Player.WaitFor(STEP_DONE);
    EXPECT_EQ(std::ranges::count_if(Sight::Matches("Progress/Done"), &engine::Object::ActiveInHierarchy), done);
  }
  // Compares places on the screen and allows less than two pixels between the frame and the button
  // it should surround.
  void ExpectFrameAround(const char* button) {
    EXPECT_LT((*Sight::PixelOf(*Sight::Find("Highlight/Frame")) - *Sight::Locate(button)).Length(), 2) << button;
  }
  // Works in two ways. Without untilSeen it turns until the rest of the way to the target is at
  // most 1. With it, the finger keeps following the target until that sign appears, which gives
  // automatic fire the time to finish an enemy.
  void AimByFinger(const char* name, const char* untilSeen = nullptr) {
    Player.Press("RightZone");
    for (int frame = 0; untilSeen != nullptr ? !Player.Sees(untilSeen) : Aiming::TurnTo(name).Length() > 1; ++frame) {
      // A limit on the frames, so that a target that can't be reached fails the test by name
      // instead of hanging it.
      ASSERT_LT(frame, 1200) << name;
      Player.Slide("RightZone", Aiming::TurnTo(name), 0);
    }
    Player.Lift("RightZone");
  }
  // The tutorial still counts as active while the chest is open. Taking it is what ends it, and so
  // the free lobby is checked after the tap.
  void TakeChest() {
    Player.WaitFor("ChestOpening/Take", 20);
    EXPECT_TRUE(IsActive());
    Player.Wait(4);
    Screenshot("TutorialChest");
    // Counted after a pause of four seconds, since the faces have to be shown by then. Three of
    // them must be active.
    EXPECT_EQ(std::ranges::count_if(Sight::Matches("ChestOpening/Face"), &engine::Object::ActiveInHierarchy), 3);
    Player.Tap("ChestOpening/Take");
    ExpectFreeLobby();
    Screenshot("TutorialLobby");
  }
  void ExpectFreeLobby() {
    Player.GoToLobby();
    EXPECT_FALSE(IsActive());
    EXPECT_TRUE(engine::Object::FindAll<Tutorial::Menu::MenuTutorialUI>(true).empty());
  }
  // Off is the telling value: the tutorial switches both on, so a later "off" proves that the
  // player's own choice has come back.
  static void TurnHelpsOff() {
    OptionsManager::SetEnableAutoshot(false);
    OptionsManager::SetEnableAutoaim(false);
  }
  static void ExpectHelps(bool on) {
    EXPECT_EQ(OptionsManager::EnableAutoshot(), on);
    EXPECT_EQ(OptionsManager::EnableAutoaim(), on);
  }
  void Restart() { CustomSceneManager::Instance().RestartGame(false, "test"); }

  // Before a line of the script; or, for DRAWING, in the step that hands him the rifle.
  void PlayUpTo(const std::string& line) {
    PlayScript("tap StartTutorialPromptPopup/Start", line);
    // The script may be cut off between pressing and releasing this key, and he would walk on
    // through the rest of the test.
    Player.SetKeys("w", false);
    if (line == DRAWING) {
      // The sign of the finished step has to go before the next step hands him the rifle.
      Player.WaitUntilGone(STEP_DONE);
    }
    Player.Wait(0.3f);
    // Reads as "if the line is DRAWING, he must be changing weapons right now". For other lines it
    // asks nothing.
    EXPECT_TRUE(line != DRAWING || Me().ShotController()->IsChanging());
  }
  // The steps of the script that CI plays, from one that begins so up to, and without, another.
  void PlayScript(const std::string& from, const std::string& upTo) {
    client::Script script(Player, _scriptsComplaints, false);
    // A relative path, so the tests must be started from the directory that contains .ci.
    std::ifstream file(".ci/newcomer.script");
    bool plays = false;
    // Lines are compared by their beginnings, so "aim FirstEnemy" also finds a line that goes on
    // after that. The end line is looked for from the top of the file, even before the first line
    // is found.
    for (std::string line; std::getline(file, line) && !line.starts_with(upTo);) {
      // Once the first line has matched, plays stays true, and that line itself is played as well.
      if ((plays = plays || line.starts_with(from))) {
        script.Do(line);
      }
    }
    // Both ends must have been found. If the end line is missing, getline runs out of lines and
    // leaves the stream failed. If it comes before the first line, the loop stops with plays still
    // false.
    ASSERT_TRUE(plays && file) << from << " to " << upTo;
  }

 private:
  client::Complaints _scriptsComplaints;
};

TEST_F(TutorialTest, ANewPlayerLearnsByTouchesWithoutAServerAndGetsHisChest) {
  // Installed before the launch, so that the recorder is in place when the first step is reported.
  const auto analytics = engine::Analytics::Use<engine::AnalyticsRecorder>();
  LaunchToOffer();
  TurnHelpsOff();
  // Escape must not close the offer, for Accept() needs it below.
  Player.Hold("escape");
  Player.Wait(0.5f);
  Screenshots("TutorialOffer");
  Accept();
  ExpectHelps(true);
  const auto credits = LocalUser::VCur();
  // The count is compared again after the grenade. The whole tutorial battle has to pass without a
  // single web request.
  const std::size_t requests = Server.TheWeb().Requests().size();

  EXPECT_TRUE(Player.Sees("RightHand/Finger"));
  Player.Hold("w escape", 0.5f);
  // While he is to look around he can't walk yet: half a second of "w" must leave him at z = 0.
  EXPECT_NEAR(Me().Owner().Position().z, 0, 0.01f);
  // A short turn to the right doesn't finish the step. The long one to the left, where the script
  // has its "Left table", does.
  Player.Drag("RightZone", {60, 0});
  EXPECT_FALSE(Player.Sees(STEP_DONE));
  Player.Drag("RightZone", {-260, 0});
  ExpectProgress(1);
  Screenshots("TutorialProgress");

  WaitForStep("PlayerMove");
  AimByFinger("MoveTarget/Pointer");
  Screenshots("TutorialMark");
  Player.Press("Joystick/Stick");
  Player.Slide("Joystick/Stick", {0, 90});
  ExpectProgress(2);
  Player.Lift("Joystick/Stick");

  // The screen changes its shape between two steps, so the signs and frames checked from here on
  // must follow the new size.
  engine::App::SetScreen(1560, 720);
  WaitForStep("ShotWithMainWeapon");
  EXPECT_EQ(Me().WeaponController()->CurrentWeapon()->WeaponID(), 33);
  // The sign above the enemy has to stand over him on the screen. His centre is projected by the
  // player's camera, and the two x values may differ by less than two pixels.
  EXPECT_NEAR(Sight::PixelOf(*Sight::Find("Above"))->x,
              Me().Camera()->WorldToScreen(Sight::Matches("FirstEnemy/Center").at(0)->Position()).x, 2);
  // The button for changing weapons stays hidden until the step that teaches it, where it is
  // framed and tapped.
  EXPECT_FALSE(Player.Sees("TopRight/Weapon/Glass"));
  // No fire button is pressed: the finger aims, and the autoshot that the tutorial switched on
  // does the rest.
  AimByFinger("FirstEnemy/Center", STEP_DONE);
  EXPECT_TRUE(engine::Object::FindByName("Wood_hit_2.0"));
  EXPECT_FALSE(engine::Object::FindByName("HealthHit")) << "wood doesn't bleed";
  EXPECT_EQ(Enemy("FirstEnemy").Health(), 0);
  EXPECT_TRUE(Enemy("FirstEnemy").IsDead());
  ExpectProgress(3);

  WaitForStep("ChangeWeaponAndShot");
  EXPECT_EQ(Enemy("FirstEnemy").CurrentTargetState(), TutorialEnemyTarget::TargetState::Dead);
  ExpectFrameAround("TopRight/Weapon/Glass");
  Player.Tap("TopRight/Weapon/Glass");
  // Checked in each of 50 frames, because two weapons at once might be seen for a single frame
  // between putting one away and drawing the other.
  for (int frame = 0; frame < 50; ++frame) {
    Run();
    EXPECT_EQ(Me().GetAllInDescendants<BaseWeaponViewController>().size(), 1u)
        << "he puts one away, then draws the other";
  }
  WaitForStep("ChangeWeaponAndShot_additional");
  EXPECT_EQ(Me().WeaponController()->SlotsCount(), 1);
  AimByFinger("SecondEnemy/Center", STEP_DONE);
  ExpectProgress(4);

  // At his own feet: it fells both all the same, and doesn't harm him.
  WaitForStep("ThrowGrenade");
  ExpectFrameAround("ExplosiveGrenade/Supply");
  EXPECT_TRUE(Player.Sees("TopArrow/Sprite"));
  EXPECT_FALSE(Player.Sees("BottomArrow/Sprite")) << "It would be cut off at the edge of the screen";
  // One drag isn't enough to look straight down, so it is repeated until the grenade must land at
  // his feet.
  Player.Drag("RightZone", {0, -340});
  Player.Drag("RightZone", {0, -340});
  Player.Drag("RightZone", {0, -340});
  Player.Tap("ExplosiveGrenade/Supply");
  ExpectProgress(5);
  EXPECT_TRUE(Enemy("FirstEnemy").IsDead() && Enemy("SecondEnemy").IsDead());
  EXPECT_FALSE(Me().IsDead());
  // His own grenade costs him some health, but he has to survive it.
  EXPECT_LT(Me().Health(), Me().MaxHealth());
  EXPECT_EQ(Server.TheWeb().Requests().size(), requests);
  EXPECT_TRUE(Server.Links("battle").empty() && Server.Links("gm").empty());

  Player.WaitForScene("Menu");
  // Back in the menu, the tutorial must have restored what TurnHelpsOff() chose.
  ExpectHelps(false);
  TakeChest();
  // The chest is worth 200 credits, and its rifle, 42, must already lie in the main slot of his
  // kit.
  EXPECT_EQ(LocalUser::VCur(), credits + 200);
  EXPECT_EQ(LocalUser::SelectedKit()->WeaponSlot()[WeaponSlot::SlotType::Main]->ItemID(), 42) << "the chest's rifle";
  EXPECT_TRUE(Quests::DailyQuestsManager::Instance().CanDoCurrentQuest());

  std::vector<std::string> reported;
  for (const auto& [name, values] : analytics->Events) {
    if (name == "FE_BattleTutorialStep" || name == "FE_MenuTutorialStep") {
      // The first value of either event is the name of the step, and std::get throws if it isn't a
      // string.
      reported.push_back(std::get<std::string>(values.begin()->second));
    }
  }
  // The order matters as much as the names. Switching to the rifle is reported as a step of its
  // own, while the two titles of ChangeWeaponAndShot share one report.
  EXPECT_THAT(reported,
              testing::ElementsAre("OverlookTutorialStep", "PlayerMoveTutorialStep", "SwitchToMainWeaponTutorialStep",
                                   "ShotWithMainWeaponTutorialStep", "ChangeWeaponTutorialStep", "GrenadeTutorialStep",
                                   "OpenChestTutorialStep"));
}

TEST_F(TutorialTest, SkippedItGivesTheChestOnceAndCanBePlayedByKeysFromTheSettings) {
  LaunchToOffer();
  Player.Tap("StartTutorialPromptPopup/Skip");
  TakeChest();

  // A day later, 86,400 seconds, so that a chest or an offer tied to the day would show itself.
  Server.SetTime(Server.TheWorld().Now() + 24 * 60 * 60);
  Restart();
  // Without waiting for the loading scene, the checks could still find the lobby from before the
  // restart.
  Player.WaitForScene("FirstLoadingMain");
  ExpectFreeLobby();

  // Another language must not matter, since the script and the tests look for keys and not for
  // words.
  engine::Localisation::SetLanguage("Russian");
  StartFromSettings();
  std::string from = "see TutorialLoc/Overlook_title";
  for (const std::string key :
       {"PlayerMove", "ShotWithMainWeapon", "ChangeWeaponAndShot", "ChangeWeaponAndShot_additional", "ThrowGrenade"}) {
    const std::string upTo = "see TutorialLoc/" + key + "_title";
    // exchange() hands out the old start and keeps upTo as the next one, so the stretches join
    // without a gap: first from Overlook to PlayerMove, then from PlayerMove to
    // ShotWithMainWeapon.
    PlayScript(std::exchange(from, upTo), upTo);
    WaitForStep(key);
  }
  // Stops before the script's part about the chest, because he has had his when he skipped the
  // tutorial.
  PlayScript(from, "# His first chest");
  Player.WaitFor("Lobby/Battle");
  ExpectFreeLobby();
}

TEST_F(TutorialTest, ARestartInAnyStepLeavesTheOptionsAndOffersItAgain) {
  LaunchToOffer();
  TurnHelpsOff();
  // This first restart happens at the offer itself. It also puts the loop in the state that each
  // pass begins with: a start that leads to the offer.
  Restart();
  for (const char* step :
       {"aim \"Left table\"", "aim MoveTarget/Pointer T", DRAWING, "aim FirstEnemy", "key 2", "scene Menu"}) {
    SCOPED_TRACE(step);
    Player.WaitFor(OFFER, 60);
    EXPECT_FALSE(IsActive());
    ExpectHelps(false);
    PlayUpTo(step);
    Restart();
    // Checked straight after the restart and again when the offer is back, so the options can't be
    // repaired by a later loading step alone.
    ExpectHelps(false);
  }
  Player.WaitFor(OFFER, 60);
  Player.Tap("StartTutorialPromptPopup/Skip");
  TakeChest();
}

TEST_F(TutorialTest, ARestartOnTheWayInOrOutLeavesNothingBehind) {
  LaunchToOffer();
  TurnHelpsOff();
  const auto restartToOffer = [this] {
    Restart();
    Player.WaitForScene("FirstLoadingMain");
    Player.WaitFor(OFFER, 60);
    EXPECT_FALSE(IsActive());
    EXPECT_FALSE(MenuSceneManager::StartMenuTutorOnMenuLoading) << "the menu would teach whoever logs in next";
    ExpectHelps(false);
  };
  // While the pools fill, while the scene loads, and in the frames in which the battle is built.
  for (const int frames : {0, 1, 2}) {
    SCOPED_TRACE(frames);
    // The handler is called directly and not by a tap, so that exactly the given number of frames
    // passes between the start and the restart.
    engine::Object::FindFirst<GameUI::Popups::StartTutorialPromptPopup>()->OnStartTutorialBtnClicked();
    Run(frames);
    EXPECT_TRUE(IsActive());
    restartToOffer();
  }
  // The menu is loaded, but hasn't started.
  PlayScript("tap StartTutorialPromptPopup/Start", "scene Menu");
  // Waits just until the menu is the current scene. Anything longer would let it start, and the
  // moment between the two is what is tested.
  Player.WaitUntil(CustomSceneManager::IsCurrentSceneIsMenu, "the battle is over");
  restartToOffer();

  // The chest is his once it is shown.
  Player.Tap("StartTutorialPromptPopup/Skip");
  Player.WaitFor("ChestOpening/Take", 20);
  // Read while the chest is shown and not yet taken. The same sum after the restart proves that
  // the credits were booked by then and aren't given twice.
  const auto credits = LocalUser::VCur();
  Restart();
  Player.WaitForScene("FirstLoadingMain");
  ExpectFreeLobby();
  EXPECT_EQ(LocalUser::VCur(), credits);
}

TEST_F(TutorialTest, WhileTheServerStaysAwayTheChestWaitsForTheNextStart) {
  LaunchToOffer();
  // Sends the web calls to a local port at which the test has no server, so the report of the
  // finished tutorial can't get through.
  WebUrls::UseServer("http://127.0.0.1:1/");
  PlayScript("tap StartTutorialPromptPopup/Start", "scene Menu");
  Allow("[Ajax] ");
  Allow("Response is null or false");
  ExpectComplaint("[OnQuestCompleted()] success is false");
  Player.WaitForScene("Menu");
  // No chest appears, yet he isn't held in the tutorial either. The next start, with the server
  // back, offers it again.
  ExpectFreeLobby();

  WebUrls::UseServer(Server.Url());
  Restart();
  Player.WaitFor(OFFER, 60);
  Player.Tap("StartTutorialPromptPopup/Skip");
  TakeChest();
}

TEST_F(TutorialTest, NoKeyOutOfTurnKeepsHimFromTheEnd) {
  LaunchToOffer();
  Accept();
  const char* const keys[] = {"1",     "2",   "3", "q", "g", "h", "r",      "v",      "x",      "4",     "c",
                              "space", "tab", "m", "z", "f", "b", "mouse0", "mouse1", "escape", "return"};
  // A fixed seed, and the plain remainder instead of a distribution, give the same sequence of
  // keys in each run, so a failure can be repeated.
  std::mt19937 dice(7);
  const char* held = keys[0];
  // Runs whenever the aiming waits: it lets go of one key, presses another and gives both a frame.
  // "w" isn't among the keys, so walking to the mark isn't disturbed.
  client::AutoPlayer fidget([&] {
    Player.SetKeys(held, false);
    Run();
    held = keys[dice() % std::size(keys)];
    Player.SetKeys(held, true);
    Run();
  });
  Aiming::WithMouse(fidget, "Left table", STEP_DONE);
  Aiming::WithMouse(fidget, "MoveTarget/Pointer", "TutorialLoc/PlayerMove_title");
  Player.SetKeys("w", true);
  Aiming::WithMouse(fidget, "MoveTarget/Pointer", STEP_DONE);
  Player.SetKeys("w", false);
  Aiming::WithMouse(fidget, "FirstEnemy/Center", "TutorialLoc/ChangeWeaponAndShot_additional_title");
  Aiming::WithMouse(fidget, "SecondEnemy/Center", "TutorialLoc/ThrowGrenade_title");
  fidget.WaitUntil(CustomSceneManager::IsCurrentSceneIsMenu, "the battle is over", 30);
  // The last key is still down when the battle ends and would reach into the menu.
  Player.SetKeys(held, false);
  TakeChest();
}

TEST_F(TutorialTest, WhereAutomaticFireIsForbiddenHeFiresByHand) {
  LaunchToOffer();
  OptionsManager::SetEnableAutoshot(true);
  // The option stays on, but the configuration forbids it. The tutorial must respect that and wait
  // for the player's own finger.
  Configuration::SetCanUserChangeAutoShot(false);
  PlayScript("tap StartTutorialPromptPopup/Start", "aim FirstEnemy");
  Player.Wait(1);
  Screenshot("TutorialByHand");
  // Held down while the script aims, so the shots come from the button.
  Player.Press("BottomRight/Fire/HudButton");
  PlayScript("aim FirstEnemy", "see TutorialLoc/ChangeWeaponAndShot_title");
  Player.Lift("BottomRight/Fire/HudButton");
  Restart();
  // Allowed again before the option is read, so that the ban can't hide the player's own choice.
  Configuration::SetCanUserChangeAutoShot(true);
  EXPECT_TRUE(OptionsManager::EnableAutoshot());
}

TEST_F(TutorialTest, TheGunsAreReloadedAndChangedAlsoWhenTheDevicesClockWraps) {
  LaunchToOffer();
  // The ticks are a 32-bit number that jumps from its maximum to negative values. Starting 60,000
  // before that point puts the jump near the fight.
  engine::Time::Test::SetTicks(std::numeric_limits<int>::max() - 60'000);
  PlayScript("tap StartTutorialPromptPopup/Start", "aim FirstEnemy");
  const auto rifle = Me().WeaponController()->CurrentWeapon();
  OptionsManager::SetAutoSwitchWeapon(false);
  // Nine rounds are too few to kill the enemy, so the rifle has to be reloaded in the middle. With
  // automatic switching off he can't escape to the pistol.
  rifle->SetLoadedAmmo(9);
  Aiming::WithMouse(Player, "FirstEnemy/Center");
  Player.WaitUntil([&] { return rifle->IsReloading(); }, "he reloads");
  EXPECT_GE(Enemy("FirstEnemy").Health(), 10);
  Player.WaitUntil([&] { return !rifle->IsReloading(); }, "he has reloaded");
  EXPECT_GE(rifle->LoadedAmmo(), 29);

  PlayScript("aim FirstEnemy", "key 2");
  // Now 300 ticks before the end, so that the jump falls into the change to the pistol.
  engine::Time::Test::SetTicks(std::numeric_limits<int>::max() - 300);
  PlayScript("key 2", "key g");
}

TEST_F(TutorialTest, WhoHoldsThePistolAlreadyIsNotAskedToTakeIt) {
  LaunchToOffer();
  PlayScript("tap StartTutorialPromptPopup/Start", "see TutorialLoc/ChangeWeaponAndShot_title");
  // He takes the pistol before the step asks for it, so the step must go straight on to its second
  // part.
  ASSERT_TRUE(Me().ShotController()->ChangeWeapon(2, true));
  Player.WaitFor("TutorialLoc/ChangeWeaponAndShot_additional_title");
}

// The name of a step, and the line of the script before which he quits.
using Moment = std::pair<const char*, const char*>;
class TutorialQuitTest : public TutorialTest, public testing::WithParamInterface<Moment> {};

TEST_P(TutorialQuitTest, QuittingSavesThePlayersOwnOptions) {
  LaunchToOffer();
  TurnHelpsOff();
  PlayUpTo(GetParam().second);
  // Proves that the options really differ at the moment of quitting. Otherwise saved zeros would
  // say nothing.
  ExpectHelps(true);
  engine::App::Quit();
  Run();
  // The default of 7 is neither on nor off, so an option that wasn't saved at all can't pass for
  // one saved as off.
  EXPECT_EQ(engine::Settings::GetInt("uautosh", 7), 0);
  EXPECT_EQ(engine::Settings::GetInt("uautoaim", 7), 0);
}

INSTANTIATE_TEST_SUITE_P(Steps, TutorialQuitTest,
                         testing::Values(Moment{"Looking", "aim \"Left table\""},
                                         Moment{"Walking", "aim MoveTarget/Pointer T"}, Moment{"Drawing", DRAWING},
                                         Moment{"Shooting", "aim FirstEnemy"},
                                         Moment{"Changing", "see TutorialLoc/ChangeWeaponAndShot_additional"},
                                         Moment{"Throwing", "scene Menu"}),
                         [](const auto& info) { return info.param.first; });

TEST_F(TutorialTest, WithoutItsRifleInTheCatalogueThePlayerGoesOnToHisChest) {
  LaunchToOffer();
  // 33 is the rifle that the first test finds in his hand. Without it the battle can't be played,
  // and starting must lead him to the chest all the same.
  std::erase_if(ShopManager::Instance().Weapons(), [](const auto& weapon) { return weapon->ItemID() == 33; });
  ExpectComplaint("Can't find weapon or killstreak in shop! ItemID=33");
  Player.Tap("StartTutorialPromptPopup/Start");
  TakeChest();
}

TEST_F(TutorialTest, ItAndRealBattlesLeaveNothingToEachOther) {
  LaunchToOffer();
  PlayScript("tap StartTutorialPromptPopup/Start", "# His first chest");
  TakeChest();
  Puppet& opponent = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(opponent);
  // The tutorial forbids jumping, as the check further down shows. A real battle that follows it
  // must allow it again.
  EXPECT_TRUE(Player.Sees("BottomRight/Jump/HudButton"));
  Kill(opponent);
  LeaveByMenu();

  Player.GoToLobby();
  StartFromSettings();
  EXPECT_FALSE(Configuration::IsJumpingAllowed());
  ExpectComplaint("Tutorial is already active!");
  // A second start while the tutorial runs is turned down with the complaint, and the running one
  // must go on undisturbed.
  Tutorial::MainTutorialController::Instance().StartTutorial(false);
  PlayScript("see TutorialLoc/Overlook_title", "see TutorialLoc/ShotWithMainWeapon_title");

  // Switched off in the pause after a step, the sequence goes on with the next one.
  const engine::Ref<engine::Object> root = Sight::Matches("MoveTarget").at(0)->Parent();
  // Switching the parent off and on again stops whatever its objects had under way, so the
  // sequence must find its own way to the next step.
  root->SetActive(false);
  root->SetActive(true);
  EXPECT_FALSE(Player.Sees(STEP_DONE));
  PlayScript("see TutorialLoc/ShotWithMainWeapon_title", "see TutorialLoc/ChangeWeaponAndShot_title");
  ExpectProgress(3);
}

TEST_F(TutorialTest, TheRecordOfAKillstreaksWeaponIsOnlyMadeForALauncher) {
  using Tutorial::TutorialUtils;
  using Tutorial::Battle::TutorialKillstreakWeapon;
  constexpr int LAUNCHER = 3;
  LaunchToOffer();
  const engine::Parameters slots =
      TutorialUtils::CreateWeaponKillstreaksData(TutorialKillstreakWeapon(LAUNCHER, 1, {.WpnID = 7, .Rapidity = 900}));
  // The record is nested: the slot, here 1, leads to a table that holds the weapon under 253.
  const BaseWeapon weapon(0, slots.At(1).Get<engine::Parameters>().At(253).Get<engine::Parameters>());
  // The 7 given as WpnID doesn't come back as the weapon's id, whereas the 900 given as Rapidity
  // does come back as the time of a shot.
  EXPECT_EQ(weapon.WeaponID(), 0);
  EXPECT_EQ(weapon.Type(), WeaponType::ROCKET_LAUNCHER);
  EXPECT_EQ(weapon.ShotDurMSec(), 900);
  // The two failures differ: 1 is a killstreak without a launcher, while 999 isn't known at all.
  EXPECT_THROW(TutorialKillstreakWeapon(1, 0, {}).Slot(), engine::InvalidOperation);
  EXPECT_THROW(TutorialKillstreakWeapon(999, 0, {}).Slot(), engine::KeyMissing);
}

}  // namespace
