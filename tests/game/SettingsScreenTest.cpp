/*
 * Plays through the settings screen as a user would and checks that a choice takes effect at once,
 * reaches the stored options and outlives a reload or restart. Further tests cover language,
 * region, outside pages, linked accounts and the debug overlays, and whether sound settings hold
 * in a battle. OpenTab is the way in for most of them, and Stored gives a snapshot of the options
 * to compare before and after.
 */
#include <filesystem>
#include <fstream>

#include "battle/core/movement/Lagometer.h"
#include "boot/Auth.h"
#include "boot/CustomSceneManager.h"
#include "data/OptionsManager.h"
#include "data/config/Configuration.h"
#include "engine/audio/Audio.h"
#include "engine/core/App.h"
#include "engine/scenes/Scenes.h"
#include "engine/services/GamePlatform.h"
#include "engine/services/SocialNetwork.h"
#include "engine/settings/Settings.h"
#include "engine/text/Unicode.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/TextInput.h"
#include "network/web/WebUrls.h"
#include "profile/LocalUser.h"
#include "tests/server/Visitor.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/tools/FPSDisplay.h"
#include "ui/menu/tools/ListerensStatesDebugUI.h"

namespace {

using testing::ContainsRegex;
using Options = OptionsManager;

class SettingsScreenTest : public test::BattleGameTest {
 protected:
  // Works from the menu as well as from inside the settings: the head's button is tapped only if
  // the tabs are not on screen yet. The short wait lets the new page settle.
  void OpenTab(const std::string& tab) {
    if (!Player.Sees("Settings/Tabs")) {
      Player.Tap("MainMenuHead/Settings");
    }
    Player.Tap("Settings/Tabs/" + tab);
    Player.Wait(0.5f);
  }
  // The tuple holds copies, so a snapshot keeps its values when options change later. The order of
  // its members must match the tuple of chosen values in the test below.
  static auto Stored() {
    return std::tuple(Options::Sensivity(), Options::EnableAutoaim(), Options::EnableAutoshot(),
                      Options::AutoSwitchWeapon(), Options::EnableVibration(), Options::ZoomMode(),
                      Options::SoundVolumeMusic(), Options::SoundVolumeEffect(), Options::Fov(),
                      Options::QualityLevelIndex(), Options::AllowFrameRate());
  }
};

TEST_F(SettingsScreenTest, EachOptionCountsAtOnceAndIsKept) {
  Launch();
  // Starts from known values, so that the Defaults buttons can be checked against this snapshot at
  // the end.
  Options::ResetGameSettings();
  const auto defaults = Stored();
  OpenTab("Game");
  Screenshots("SettingsGame");
  EXPECT_EQ(Player.Read("Sensitivity/Value"), "70");
  Player.Drag("Sensitivity/Slider", {400, 0});
  EXPECT_EQ(Player.Read("Sensitivity/Value"), "100");
  for (const char* control :
       {"AutoAim/Toggle", "AutoShoot/Toggle", "AutoSwitch/Toggle", "Vibration/Toggle", "Zoom/Hold"}) {
    Player.Tap(control);
  }

  OpenTab("Media");
  Screenshots("SettingsMedia");
  Player.Drag("Music/Slider", {400, 0});
  Player.Drag("Effects/Slider", {-400, 0});
  Player.Drag("Fov/Slider", {400, 0});
  Player.Tap("MediaPage/FrameRate/Toggle");
  Player.Tap("Quality/Low");
  // The quality is not applied by the tap itself. A waiting notice comes up first, and the new
  // level counts once that has gone.
  EXPECT_NE(Options::QualityLevelIndex(), 0) << "First the player is told to wait";
  Screenshot("SettingsWaiting");
  Player.WaitUntilGone("MediaPage/Waiting");
  // In the order of Stored: sensitivity 1.3, four switches off, zoom by holding, music 1, effects
  // 0, field of view 60, quality 0, frame rate switch off.
  const auto chosen = std::tuple(1.3f, false, false, false, false, ZoomMode::Hold, 1.0f, 0.0f, 60.0f, 0, false);
  EXPECT_EQ(Stored(), chosen);

  // What a new run would find.
  Player.Tap("MainMenuHead/Home");
  Player.WaitFor("Lobby/Battle");
  engine::Settings::Save();
  // Wipes the options in memory and sets quality 2, which differs from the chosen 0, so that a
  // match after Load can come only from what was saved.
  Options::Instance() = {};
  engine::App::SetQualityLevel(2);
  Options::Instance().Load();
  EXPECT_EQ(Stored(), chosen);

  // Who looks elsewhere meanwhile finds the page free.
  OpenTab("Media");
  Player.Tap("Quality/High");
  Player.WaitFor("MediaPage/Waiting");
  OpenTab("Game");
  OpenTab("Media");
  EXPECT_FALSE(Player.Sees("MediaPage/Waiting"));
  Player.Tap("MediaPage/Defaults");
  EXPECT_EQ(Player.Read("Fov/Value"), "50°");
  OpenTab("Game");
  Player.Tap("GamePage/Defaults");
  // It takes both Defaults buttons to get here: the one on the media page and the one on the game
  // page each reset their own options.
  EXPECT_EQ(Stored(), defaults);

  Player.Tap("GamePage/Layout");
  Player.WaitFor("Save");
  Screenshots("Layout");
}

TEST_F(SettingsScreenTest, EveryScreenFollowsTheLanguageAtOnce) {
  Launch();
  // Language is opened last because the tap on "Lang/Russian" below needs its page.
  for (const std::string tab : {"Other", "Language"}) {
    OpenTab(tab);
    Screenshots("Settings" + tab);
  }
  EXPECT_EQ(Player.Read("Languages"), "ENGLISH РУССКИЙ");
  // This player has no special permission. The tests below get the Region tab as Tester and the
  // Debug tab as Admin.
  EXPECT_FALSE(Player.Sees("ChangeRegion") || Player.Sees("Tabs/Region") || Player.Sees("Tabs/Debug"));
  Player.Tap("Lang/Russian");
  EXPECT_EQ(Player.Read("MainMenuHead/Title"), "НАСТРОЙКИ");
  Player.Tap("MainMenuHead/Home");
  EXPECT_EQ(Player.Read("Lobby/Battle"), "В БОЙ");
}

TEST_F(SettingsScreenTest, TheMakersPagesOpenInTheBrowser) {
  // The desktop opens addresses with the program of this name.
  const std::string opener = Folder() + "xdg-open";
  std::ofstream(opener) << "#!/bin/sh\necho \"$1\" >> \"$0.opened\"\n";
  std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
  setenv("PATH", Folder().c_str(), 1);
  Launch();
  OpenTab("Other");
  for (const std::string page : {"Videos", "Vk", "Facebook", "Privacy", "Terms"}) {
    Player.Tap("OtherPage/" + page);
    // Polled, since the program runs as a process of its own and may write late. The file keeps
    // growing, so just its end is compared: "Videos" expects "/videos" and a line break.
    const auto isOpened = [&] {
      std::ifstream opened(opener + ".opened");
      return std::string(std::istreambuf_iterator<char>(opened), {}).ends_with("/" + engine::ToLower(page) + "\n");
    };
    Player.WaitUntil(isOpened, page + " is opened", 120);
  }
}

TEST_F(SettingsScreenTest, WhoBindsAFacebookAccountCanInviteFriendsFromThere) {
  const auto network = engine::SocialNetwork::Use<engine::DesktopNetwork>();
  // The network already knows a token, so tapping Connect needs no login by hand.
  network->Known = engine::SocialToken{"f1", "token"};
  Server.Equip({.Level = 3});
  Launch();
  OpenTab("Other");
  Player.Tap("FacebookAccount/Connect");
  Player.WaitFor("FacebookAccount/Disconnect");
  EXPECT_FALSE(Auth::IsGuest());

  Player.Tap("MainMenuHead/Home");
  Player.WaitFor("Lobby/Friends");
  EXPECT_FALSE(Player.Sees("Lobby/SaveProgress"));
  Player.Tap("Lobby/Friends");
  Player.WaitFor("Friends/Tabs/Search");
  Player.Tap("Friends/Tabs/Search");
  Player.Tap("SearchPage/Invite");
  EXPECT_EQ(network->Invitations.size(), 1);

  // The link to the account must survive a restart, otherwise the lobby would offer to save the
  // progress again.
  CustomSceneManager::Instance().RestartGame(false, "test");
  Player.WaitFor("Lobby/Battle", 60);
  EXPECT_FALSE(Player.Sees("Lobby/SaveProgress"));
}

TEST_F(SettingsScreenTest, WhoKeepsHisPlayerIsNotShownAsLinkedToAnother) {
  Launch();
  const test::Visitor another(Server.TheWeb().Port(), "another");
  for (const std::string platform : {"cg", "cfb"}) {
    // Another player claims the identity "ann" on both platforms first. Connecting with it
    // afterwards therefore raises the question whether to switch accounts.
    another.Get("account/" + platform + "/&data[playerId]=ann");
  }
  const auto platform = engine::GamePlatform::Use<engine::DesktopPlatform>();
  platform->Known = {"ann", "Ann"};
  platform->Code = "code";
  engine::SocialNetwork::Use<engine::DesktopNetwork>()->Known = engine::SocialToken{"ann", "token"};
  // Declines the switch and checks that the same button can be tapped again, which it could not if
  // the account now passed for linked.
  const auto refuse = [this](const std::string& button) {
    SCOPED_TRACE(button);
    Player.Tap(button);
    Player.Tap("ConnectSwitchAccountPopup/Stay");
    Player.WaitUntilGone("ConnectSwitchAccountPopup");
    RunSeconds(0.4f);
    EXPECT_TRUE(Player.CanTap(button));
  };
  OpenTab("Other");
  refuse("Account/Connect");
  refuse("FacebookAccount/Connect");
  Player.Tap("MainMenuHead/Home");
  refuse("Lobby/SaveProgress");
}

TEST_F(SettingsScreenTest, AnotherRegionStartsTheGameAnew) {
  Launch();
  LocalUser::Permission().Tester = true;
  OpenTab("Region");
  EXPECT_EQ(Player.Read("RegionPage/Region_5"), "DEVELOPMENT");
  OpenTab("Language");
  Player.Tap("LanguagePage/ChangeRegion");
  Player.WaitFor("ChangeRegion/Region_5");
  Player.Wait(0.5f);
  Screenshots("ChangeRegion");
  Allow("Try change:SA");
  Allow("Attempt to change region to SA.");
  Player.Tap("Gui/region_SA");
  // Leaving the old menu is awaited first, so that the wait for the lobby's button is not met by
  // the menu from before the change.
  Player.WaitUntil([] { return engine::Scenes::Active().Name() != "Menu"; }, "the game starts anew");
  Player.WaitFor("Lobby/Battle", 60);
  // The region has to be both in use and written to the settings, where the next start can find
  // it.
  EXPECT_EQ(WebUrls::CurrentRegion(), "SA");
  EXPECT_EQ(engine::Settings::GetText("uReg"), "SA");
}

TEST_F(SettingsScreenTest, OverABattleTheOverlaysShowRealFigures) {
  Launch();
  LocalUser::Permission().Admin = true;
  CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  // Once the configuration forbids changing it, the auto-shoot option disappears from the page
  // while auto-aim stays.
  Configuration::SetCanUserChangeAutoShot(false);
  GameUI::WindowsManager::Instance()->ShowInstantly(GameUI::WindowType::Settings);
  Player.WaitFor("AutoAim");
  EXPECT_FALSE(Player.Sees("AutoShoot"));

  OpenTab("Debug");
  Player.Tap("FrameTimes/Toggle");
  Player.Tap("Links/Toggle");
  FPSDisplay::Instance().SetNeedToCalculateAdditionalFPSData(true);
  // 34 << 20 bytes are 34 MiB, which the overlay shows below as "GC: 34".
  engine::App::SetHeapBytes(34 << 20);
  Run(130);
  Screenshot("SettingsDebug");
  const auto row = FPSDisplay::Instance().FirstRow();
  // A frame of 0.02 seconds would read "20.0 ms (50 fps)".
  EXPECT_EQ(row[0], Format("{0:0.0} ms ({1:0.} fps)", engine::Time::Frame() * 1000, 1 / engine::Time::Frame()));
  EXPECT_EQ(row[2], "GC: 34");
  EXPECT_THAT(row[3], ContainsRegex("^Ping:( [0-9]+){5}$"));
  EXPECT_THAT(ListerensStatesDebugUI::Lines(), testing::Contains(ContainsRegex("^Battle=Connected.*127.0.0.1")));

  Player.ScrollTo("DebugPage/Radar");
  Player.Drag("DebugPage/Radar/Slider", {400, 0});
  EXPECT_EQ(Player.Read("DebugPage/Radar/Value"), "3000");

  OpenTab("Other");
  Player.Tap("OtherPage/ChangeName");
  Player.WaitFor("ChangeNamePopup/Free");
  EXPECT_TRUE(engine::TextInput::Focused()) << "there is nothing to do before";
  Player.Tap("ChangeNamePopup/Close");
  // The settings are opened again for the report button, and the report popup must then close this
  // window.
  GameUI::WindowsManager::Instance()->ShowInstantly(GameUI::WindowType::Settings);
  OpenTab("Other");
  Player.Tap("OtherPage/Report");
  EXPECT_TRUE(GameUI::PopupManager::Instance()->IsContained(GameUI::PopupType::UserReportingPopup));
  EXPECT_FALSE(GameUI::WindowsManager::Instance()->ActiveWindow());
}

TEST_F(SettingsScreenTest, WithoutEffectsABattleIsSilent) {
  // Counts every sound played but notes the names of the audible ones alone. The count proves that
  // the silence is not due to nothing having been played.
  struct Ear : engine::EventTarget {
    std::set<std::string> Heard;
    int Played = 0;
    void Hear(engine::AudioSource&, engine::AudioClip& clip, float volume) {
      ++Played;
      if (volume > 0) {
        Heard.insert(clip.Name());
      }
    }
  } ear;
  Launch();
  Options::SetSoundVolumeMusic(0);
  Options::SetSoundVolumeEffect(0);
  test::Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH);
  Spawn();
  Spawn(enemy);
  // Listening begins after both have spawned, so the count covers the fight alone.
  engine::Audio::OnPlayed().Add(&ear, &Ear::Hear);
  for (const char* key : {"mouse0", "g", "h"}) {
    LookAt(HERE + engine::Vec3(4, 0, 0));
    Player.Hold(key, 0.5f);
    enemy.Shoot(Me().ActorID());
    RunSeconds(2);
  }
  EXPECT_GT(ear.Played, 20);
  EXPECT_THAT(ear.Heard, testing::IsEmpty());
}

TEST_F(SettingsScreenTest, TheLagMeterCountsTheMovesOfOthersAndTheConsoleShowsTheLog) {
  Launch();
  CreateBattle(GameModeType::DEATHMATCH);
  JoinPuppet();
  JoinPuppet();
  Spawn();
  // Each puppet is placed one unit further along x than the one before, so that they do not stand
  // in one spot.
  for (float x = 0; test::Puppet & puppet : Puppets) {
    Spawn(puppet, THERE + engine::Vec3(x++, 0, 0));
  }
  // The value is negative until there is a measurement.
  Player.WaitUntil([] { return Lagometer::LagValue() >= 0; }, "the lag is measured", 15);
  EXPECT_LT(Lagometer::LagValue(), 5);

  engine::DebugConsole::Show(true);
  Run(2);
  Screenshots("Console");
  // Press and release are separated by a run of the game, so that it sees a finger going down and
  // then up. This tap closes the console.
  engine::InputQueue::FingerDown(1, {1230, 700});
  Run();
  engine::InputQueue::FingerUp(1, {1230, 700});
  Run(2);
  EXPECT_FALSE(engine::DebugConsole::IsShown());
}

}  // namespace
