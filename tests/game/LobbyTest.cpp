/*
 * Starts the game against a test server and plays through the lobby as a user would, tapping and
 * reading widgets by path. Most tests prepare the server's record first, launch, act through
 * Player, and then compare what is on screen with LocalUser, the managers or the server's world.
 * Whatever must hold from the first load is set before the launch. Later changes are made either
 * on the client, which should show them without a restart, or in the server's world, where the
 * client learns of them only by a refresh.
 */
#include "boot/Auth.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "data/config/Configuration.h"
#include "economy/ShopManager.h"
#include "engine/core/App.h"
#include "engine/services/GamePlatform.h"
#include "engine/ui/Pictures.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "matchmaking/RoomSettingsResponse.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "server/Gifts.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/CustomLanguageManager.h"
#include "ui/menu/lobby/MenuBackgroundsManager.h"
#include "ui/menu/modes/GameModesGrid.h"
#include "ui/shop/viewer3d/CharacterView3DContainer.h"
#include "ui/shop/viewer3d/Viewer3DController.h"

namespace {

using namespace GameUI;
using client::Sight;
using server::Fault;
using testing::HasSubstr;

class LobbyTest : public test::GameTest {
 protected:
  static WindowType Active() { return WindowsManager::Instance()->ActiveWindow()->Type(); }
  // The level goes into the server's record before the launch, so the first load already carries
  // it and no level-up happens on the client.
  void LaunchAtLevel(int level) {
    Server.Equip({.Level = level});
    Launch();
  }
  // The wait has to come first: the room's response is dereferenced unchecked, and only a
  // connection that reports the user in battle is taken to have one.
  GameModeType WaitForRoom() {
    const auto connection = BattleServerConnectionController::Instance();
    Player.WaitUntil([&] { return connection->IsUserNowInBattle(); }, "he is in a room", 90);
    return connection->CurrentResponsedRoom()->GameMode();
  }
};

TEST_F(LobbyTest, ANewcomerSeesHisSoldierAndWhatIsStillLockedAndGoesIntoABattle) {
  Launch();
  Screenshot("Lobby");
  EXPECT_EQ(Viewer3DController::Instance()->Character()->WeaponInHands(), LocalUser::SelectedKit()->WeaponSlot()[1]);
  // Only the first entry names std::pair; the braced ones take their type from it. Each gate must
  // both state its level and refuse a tap, since a label alone would not prove that it is shut.
  for (const auto& [gate, level] :
       {std::pair("BlackMarket", "3"), {"Friends", "3"}, {"Clans", "5"}, {"Ratings", "5"}, {"Squad", "5"}}) {
    EXPECT_EQ(Player.Read(Format("Lobby/{0}/Level", gate)), Format("Level {0}", level));
    EXPECT_FALSE(Player.CanTap(Format("Lobby/{0}", gate))) << gate;
  }
  EXPECT_FALSE(Player.Sees("Lobby/Admin") || Player.Sees("Lobby/SeasonPass") || Player.Sees("Lobby/Premium"));

  Player.Tap("MainMenuHead/Experience");
  EXPECT_EQ(Player.Read("Experience/Hover/Value"), "0/400");
  Player.Tap("640,20");
  Player.Tap("Lobby/Battle");
  // While he waits, yesterday's best are shown.
  for (const char* feat : {"Kills", "Headshots", "Dominations", "Assists"}) {
    // The whole text has to match: a word, something in the middle and a closing number. "Kills
    // Ann 12" would pass, while a row still without its figure would not.
    EXPECT_THAT(Player.Read(Format("Best/{0}/Texts", feat)), testing::MatchesRegex("[A-Za-z]+ .+ [0-9]+"));
  }
  Screenshots("Searching");
  WaitForRoom();
}

TEST_F(LobbyTest, ThePictureBehindItFillsAWindowOfAnyShape) {
  Launch();
  const auto pictures = engine::Object::FindFirst<MenuBackgroundsManager>();
  // 1024x768 comes again after the much wider 2340x1080, so the picture must also find its way
  // back from a stretched shape and not merely grow from its first one.
  for (const auto& [width, height] : {std::pair(1024, 768), {2340, 1080}, {1024, 768}, {1280, 720}}) {
    engine::App::SetScreen(width, height);
    Run(3);
    Screenshot(Format("Lobby_{0}", width));
    const auto screen = pictures->Get<engine::Widget>()->WorldCorners();
    const auto picture = pictures->GetInDescendants<engine::TextureWidget>()->WorldCorners();
    // Corners 0 and 2 are opposite ones. The picture covers the screen when its corner 0 lies at
    // or before the screen's and its corner 2 at or beyond it, on both axes.
    EXPECT_TRUE(picture[0].x <= screen[0].x && picture[0].y <= screen[0].y) << width;
    EXPECT_TRUE(picture[2].x >= screen[2].x && picture[2].y >= screen[2].y) << width;
    // The sum of two opposite heights is twice the middle, so equal sums mean the picture is
    // centred vertically. With a screen from -1 to 1, a picture from -1.2 to 1.2 gives 0 and
    // passes; one from -1 to 1.4 gives 0.4 and fails.
    EXPECT_NEAR(picture[0].y + picture[2].y, screen[0].y + screen[2].y, 0.01f) << width;
  }
}

TEST_F(LobbyTest, AGuestSavesHisProgressWithThePlatformsAccount) {
  // The platform is put in place before the launch and knows no account yet, which is why the
  // button is absent at first.
  const auto platform = engine::GamePlatform::Use<engine::DesktopPlatform>();
  Launch();
  EXPECT_FALSE(Player.Sees("Lobby/SaveProgress")) << "Nobody can sign in on this device";
  platform->Known = {"id", "Ann"};
  platform->Code = "code";
  // The account turns up while the lobby is already open; going to the shop and home again lets
  // the lobby be shown anew before the button is used.
  Player.Tap("Lobby/Shop");
  Player.Tap("MainMenuHead/Home");
  // Kept for the last check: signing in must attach the account to this same user, not switch to
  // another one.
  const int user = LocalUser::UserID();
  Player.Tap("Lobby/SaveProgress");
  Player.WaitUntilGone("Lobby/SaveProgress");
  Player.GoToLobby();
  EXPECT_FALSE(Auth::IsGuest() || Player.Sees("Lobby/SaveProgress"));
  EXPECT_EQ(LocalUser::UserID(), user);
}

TEST_F(LobbyTest, GatesAndCountersFollowThePlayer) {
  // Level 4 lies between the gates: Friends opens at 3, Clans, Squad and Ratings at 5. One more
  // level is then enough to see those three open.
  LaunchAtLevel(4);
  EXPECT_EQ(Player.Read("Lobby/SeasonPass/Step"), "2") << "The first step takes no points";
  EXPECT_TRUE(Player.CanTap("Lobby/Friends") && !Player.CanTap("Lobby/Clans"));
  EXPECT_FALSE(Player.Sees("Lobby/Equipment/New") || Player.Sees("Premium/Running"));

  const auto& weapons = ShopManager::Instance().Weapons();
  Inventory::Instance().AddItem(ShopManager::Find(weapons, 32), true);
  LocalUser::ExtendPremium(60);
  // Checked just before the level changes, so that the link awaited below can only have come after
  // it.
  EXPECT_THAT(Server.Links("clan"), testing::IsEmpty());
  LocalUser::SetLevel(5);
  LocalUser::SetSeasonPoints(1000000);
  EXPECT_EQ(Player.Read("Lobby/Equipment/New"), "1");
  EXPECT_EQ(Player.Read("Lobby/Clans/Badge"), "1");
  EXPECT_EQ(Player.Read("Lobby/Ratings/Badge"), "1");
  EXPECT_EQ(Player.Read("Lobby/SeasonPass/Step"), "MAX");
  EXPECT_TRUE(Player.CanTap("Lobby/Clans") && Player.CanTap("Lobby/Squad") && Player.CanTap("Lobby/Ratings"));
  // The counters above are read at once, but the premium mark and the clan link are given time to
  // appear.
  Player.WaitFor("Premium/Running");
  Player.WaitUntil([this] { return !Server.Links("clan").empty(); }, "the clan link is connected");

  CustomLanguageManager::SetCurrentLanguage("Russian");
  engine::App::SetScreen(1560, 720);
  Player.Wait(0.5f);
  Screenshot("LobbyWideRussian");
}

TEST_F(LobbyTest, TheBackKeyPressedTwiceAtOnceLeadsNoFurtherThanTheLobby) {
  LaunchAtLevel(6);
  Player.Tap("Lobby/Squad");
  // The squad has to exist before it is left; otherwise the back key would have no former squad
  // window to return to wrongly.
  Player.WaitUntil([this] { return Player.CanTap("Squad/Leave"); }, "the squad is there");
  Player.Tap("Squad/Leave");
  Player.Tap("Lobby/Shop");
  Player.WaitUntil([this] { return Player.CanTap("MainMenuHead/Back"); }, "the shop is there");
  // Nothing is awaited between the two presses, so the second arrives without the first having
  // been given time to finish.
  Player.Hold("escape");
  Player.Hold("escape");
  // Leaves time for a window that opens late to show itself before the active one is checked.
  Player.Wait(1);
  EXPECT_EQ(Active(), WindowType::Lobby) << "His squad is no more";
}

TEST_F(LobbyTest, ALevelThatComesLateOpensTheSeason) {
  LaunchAtLevel(2);
  EXPECT_FALSE(Player.Sees("Lobby/SeasonPass"));
  {
    // The experience is added in the server's world behind the client's back. The hold ends with
    // this block, before the refresh asks the server for the new state.
    const auto held = Server.Hold();
    server::GainExperience(Server.TheWorld(), *Server.TheWorld().Find(LocalUser::UserID()), 2400);
  }
  LocalUser::RequestRefreshLite();
  // The popup is the sign that the refresh has brought the new level; the season is looked for
  // only after it is out of the way.
  Player.WaitFor("NewLevelVideoPopup/Close");
  Player.GoToLobby();
  EXPECT_TRUE(Player.Sees("Lobby/SeasonPass"));
}

TEST_F(LobbyTest, WhatALevelBringsLateIsMarkedAsNew) {
  LaunchAtLevel(2);
  {
    const auto held = Server.Hold();
    server::GainExperience(Server.TheWorld(), *Server.TheWorld().Find(LocalUser::UserID()), 2400);
  }
  LocalUser::RequestRefreshLite();
  // Five answers on this path are lost and then the fault is spent. The mark is therefore missing
  // when the lobby is first reached and must still come later, without another action by the
  // player.
  Server.Break("pl/cev/", {.What = Fault::Kind::Lose, .Times = 5});
  Player.WaitFor("NewLevelVideoPopup/Close");
  Player.GoToLobby();
  EXPECT_FALSE(Player.Sees("Lobby/Equipment/New"));
  Player.WaitFor("Lobby/Equipment/New", 60);
}

TEST_F(LobbyTest, SuppliesAreFreeThenForAnAdvertAndThenTheyTakeTheirTime) {
  Launch();
  Allow("[ShopChestsManager.");
  Allow("[Ajax]");
  // One fault more than Ajax::ERROR_ATTEMPT uses up the retries and brings the error popup. The
  // requests are ignored, not merely unanswered, so the free supplies must still be on offer
  // afterwards.
  Server.Break("*", {.What = server::Fault::Kind::Ignore, .Times = Ajax::ERROR_ATTEMPT + 1});
  Player.Tap("Lobby/Supplies");
  EXPECT_TRUE(PopupManager::Instance()->IsAnyPopupOpen());
  Player.WaitFor("GameErrorPopup/Ok", 30);
  Player.Tap("GameErrorPopup/Ok");

  // The same steps run twice: the first opening is free, the second is paid for by watching. Only
  // after both does the timer take over.
  for (const char* mark : {"Supplies/Take", "Supplies/Watch"}) {
    Player.WaitFor(mark);
    Player.Tap("Lobby/Supplies");
    Player.WaitFor("ChestOpening/Drops", 30);
    Player.Tap("ChestOpening/Take");
  }
  EXPECT_THAT(Player.Read("Supplies/Timer"), testing::MatchesRegex("[0-9]{2}:[0-9]{2}:[0-9]{2}"));

  const int gold = LocalUser::RCur();
  Player.Tap("Lobby/FreeGold");
  Player.WaitUntil([gold] { return LocalUser::RCur() > gold; }, "he has the gold", 30);
  EXPECT_FALSE(Player.Sees("Lobby/FreeGold"));
}

TEST_F(LobbyTest, UpgradesAreRecommendedAndCountedDown) {
  Server.Equip({.Level = 12, .Credits = 90'000});
  KeepNewsAway();
  server::World& world = Server.TheWorld();
  // The newcomer's record is altered before the launch: item 81 is owned and worn in the first
  // kit, and the first killstreak gets an upgrade that ends 600 seconds from the server's present
  // time.
  ChangeNewcomer([&world](server::Player& player) {
    player["inventory"]["wr"].push_back({{"id", 81}});
    player["ukit"]["wr"][0]["ot"] = 81;
    player["inventory"]["ks"][0].update({{"u_id", 1}, {"u_eD", world.Now() + 600}});
  });
  LaunchWithNews();
  // 600 seconds is 00:10:00. The pattern also takes 00:09:50 to 00:09:59, so about ten seconds may
  // pass before the text is read.
  EXPECT_THAT(Player.Read("Lobby/KillstreakUpgrade"), testing::ContainsRegex("00:(09:5|10:0)"));
  Screenshots("LobbyFull");
  Player.Tap("Lobby/UpgradeRecommendation");
  Player.Tap("Step/Offer/Buy");
  // "ot" in the record above is read back here as Others; the wait ends once item 81 has given up
  // that place.
  Player.WaitUntil([] { return LocalUser::SelectedKit()->View()[JexWearType::Others]->ItemID() != 81; },
                   "it is better");
}

TEST_F(LobbyTest, EveryLayoutOfTheHeadHasATitleAndAWayBack) {
  using State = MainMenuHead::ViewState;
  Allow("{[value]}/{[value_2]}");  // the clan's layout, without a clan
  Launch();
  Configuration::SetSaleDurationSec(4 * 60 * 60);  // from nine o'clock on; it is noon
  WindowsManager::Instance()->Head()->SetVisibility(false);
  CustomLanguageManager::SetCurrentLanguage("Russian");
  // Walks the enum by number with both ends included, so the states must stay consecutive, and one
  // added after FragmentBlueprint would not be covered.
  for (int i = static_cast<int>(State::MainWithBackBtn); i <= static_cast<int>(State::FragmentBlueprint); ++i) {
    SCOPED_TRACE(NameOf(State(i)));
    WindowsManager::Instance()->ShowInstantly(WindowType::BattleModes, State(i));
    EXPECT_EQ(Player.Read("MainMenuHead/Title"), "РЕЖИМЫ БОЯ");
    Run(3);
    // Not every layout shows gold. The sale mark must be there exactly when the gold is, so both
    // being absent passes too.
    EXPECT_EQ(Player.Sees("Gold/Sale"), Player.Sees("MainMenuHead/Gold"));
    Screenshot(Format("Head{0:00}", i));
    Player.Tap("MainMenuHead/Back");
    Player.WaitFor("Lobby/Battle");
    Player.Wait(0.5f);
  }
}

TEST_F(LobbyTest, HeChoosesAmongTheModesThatHisLevelAndTheMapsAllow) {
  using State = GameModesGrid::BattleModeState;
  using enum GameModeType;
  Server.Set("maps/1/modes=deathmatch+team+points+bomb+pick weapon");
  LaunchAtLevel(3);
  // Map 1 offers five modes. Deathmatch and pick weapon are among them but locked at level 3,
  // while gun game and capture the flag are on no list and so count as under development.
  for (const auto& [mode, state] : {std::pair(NONE, State::Unlocked),
                                    {CONTROL_POINTS, State::Unlocked},
                                    {DEATHMATCH, State::Locked},
                                    {PICK_WEAPON, State::Locked},
                                    {GUN_GAME, State::UnderDevelopment},
                                    {CAPTURE_THE_FLAG, State::UnderDevelopment}}) {
    EXPECT_EQ(GameModesGrid::GetModeState(mode), state) << NameOf(mode);
  }
  Player.Tap("Lobby/Modes");
  EXPECT_EQ(Player.Read("Modes/Any/Body"), "Team deathmatch open Control points open Deathmatch lvl 5 Bomb lvl 12");
  Player.Tap("Modes/Points");
  // Tapping a locked mode shows its level but must not replace the choice of Points made just
  // before.
  Player.Tap("Modes/Deathmatch");
  EXPECT_EQ(Player.Read("Deathmatch/Locked"), "LEVEL 5");
  Screenshots("Modes");

  // The choice outlasts the window, and a new level shows.
  Player.Tap("MainMenuHead/Back");
  LocalUser::SetLevel(5);
  Player.Tap("Lobby/Modes");
  Player.WaitFor("Points/Selected");
  EXPECT_FALSE(Player.Sees("Deathmatch/Locked"));
  Player.Tap("BattleModes/Start");
  // The choice has to reach matchmaking as well: the room that the server gives is of the chosen
  // mode.
  EXPECT_EQ(WaitForRoom(), CONTROL_POINTS);
}

}  // namespace
