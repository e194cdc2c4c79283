/*
 * Runs the client from its first scene to the menu beside a real test server and checks the
 * loading steps, the messages on screen and the player's data. A test breaks an answer, the
 * network or a setting, calls Launch() and waits with ReachesMenu(), while the loader retries,
 * restarts or tells the player what is wrong. The steps are read from the log, and reading empties
 * it, so TakeSteps() and TakeLog() compete for the same lines and their order matters. A complete
 * run has 17 steps, the number many tests use to show that it ran through exactly once.
 */
#include "boot/Auth.h"
#include "boot/AuthAndroidV2.h"
#include "boot/CustomSceneManager.h"
#include "boot/loading/MainLoadManager.h"
#include "economy/AbilityManager.h"
#include "economy/BankManager.h"
#include "engine/localisation/Localisation.h"
#include "engine/services/Network.h"
#include "engine/services/Push.h"
#include "engine/settings/Settings.h"
#include "engine/text/DateTime.h"
#include "engine/ui/Label.h"
#include "foundation/GameLayers.h"
#include "foundation/UnixTime.h"
#include "network/realtime/ConnectionManager.h"
#include "network/realtime/GMNetworkManager.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "profile/NewlyAddedItemsManager.h"
#include "profile/UserKit.h"
#include "progression/AchievementManager.h"
#include "progression/DailyQuestsManager.h"
#include "server/Gifts.h"
#include "social/clans/Clan.h"
#include "social/clans/ClansAjaxManager.h"
#include "tests/network/web/WebTest.h"
#include "tests/support/Templates.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Vexil::FirstLoading::LoadManager {

namespace {

using engine::Object;
using engine::Ref;
using engine::Settings;
using server::Fault;
using testing::ElementsAre;
using testing::SizeIs;

// The whole client from its first scene on, beside a server of its own.
class FirstLoadingTest : public test::WebTest {
 protected:
  FirstLoadingTest() {
    GameLayers::SetUp();
    engine::App::SetScreen(1280, 720);
    engine::Localisation::SetLanguage("English");
    // Removes the region and account of an earlier test. The two consents then have to be written
    // again, or the start would stop at its questions.
    Settings::DeleteAll();
    Settings::SetInt("AgreeTerms", 1);
    Settings::SetInt("AgreeGDPR", 0);
  }
  ~FirstLoadingTest() override {
    // The loader stops first, so no step is still running when the fader and the popups it may use
    // are destroyed.
    MainLoadManager::Instance().Stop();
    engine::DestroyNow(Ref<engine::Managed>(GameUI::GlobalUIFader::Instance().Owner()));
    if (GameUI::PopupManager::HasInstance()) {
      engine::DestroyNow(Ref<engine::Managed>(GameUI::PopupManager::Instance()->Owner()));
    }
  }

  // As another start of the app: the links of the last one have ended with it.
  static void Launch() {
    // Before the first launch there may be no connection to end.
    if (ConnectionManager::HasInstance()) {
      ConnectionManager::Instance().Disponse();
    }
    engine::Scenes::Load("FirstLoadingPerfomance");
  }
  static std::string Scene() { return engine::Scenes::Active().Name(); }
  static bool ReachesMenu() {
    return Await([] { return Scene() == "Menu"; });
  }
  // The text of a label that the player sees; empty for a hidden one.
  static std::string Shown(const std::string& path) {
    // Missing, hidden and not yet loaded all read as empty, so a wait can poll this while scenes
    // change.
    const Ref<Object> root = Object::FindByName("UI Root");
    const Ref<Object> object = root ? test::Below(*root, path) : nullptr;
    return object && object->ActiveInHierarchy() ? object->Get<engine::Label>()->PrintedText() : std::string();
  }
  static bool IsOpen(GameUI::PopupType type) {
    // Popups of one type may appear on either layer, so both are searched; only the current popup
    // of each layer counts.
    for (const auto layer : {GameUI::PopupPriority::Low, GameUI::PopupPriority::Critical}) {
      const auto popup = GameUI::PopupManager::Instance()->GetCurrentPopup(layer);
      if (popup && popup->CurrentType() == type) {
        return true;
      }
    }
    return false;
  }
  // What the game knows of the player, but for his number.
  static std::map<std::string, int> Player() {
    // Everything becomes a number, lists by their size and flags as 0 or 1, so two runs can be
    // compared as whole maps and a difference is reported by its name.
    Inventory& mine = Inventory::Instance();
    const auto count = [](const auto& things) { return static_cast<int>(things.size()); };
    return {{"level", LocalUser::Level()},
            {"experience", LocalUser::Exp()},
            {"trophies", LocalUser::Trophies()},
            {"credits", LocalUser::VCur()},
            {"gold", LocalUser::RCur()},
            {"keys", LocalUser::PVPCur()},
            {"blueprint money", LocalUser::BCur()},
            {"season points", LocalUser::SeasonPoints()},
            {"premium", LocalUser::HavePremium()},
            {"administrator", LocalUser::Permission().Admin},
            {"card", LocalUser::CardID()},
            {"flag", LocalUser::FlagID()},
            {"weapons", count(mine.Weapons())},
            {"weapon parts", count(mine.WeaponParts())},
            {"wears", count(mine.Wears())},
            {"enhancers", count(mine.Enhancers())},
            {"killstreaks", count(mine.Killstreaks())},
            {"chests", count(mine.Chests())},
            {"cards", count(mine.Cards())},
            {"medals", count(mine.Medals())},
            {"packs", count(BankManager::Instance().BoughtSetPacksIDs())},
            {"abilities", count(AbilityManager::Instance().LocalUserAbilities())},
            {"achievements", count(AchievementManager::Instance().CompleteSimpleAchievements())},
            {"main weapon", LocalUser::SelectedKit()->WeaponSlot().GetSlotID(1)}};
  }
  // At the server he has something else than a newcomer everywhere.
  void MakeVeteran() {
    // Held until the function returns, so that the server's world is changed under one hold.
    const auto held = Server.Hold();
    server::World& world = Server.TheWorld();
    // The player must already exist at the server, so a launch has to have got as far as an
    // account before this is called.
    server::Player& me = *world.Find(LocalUser::UserID());
    // Each value has to differ from a newcomer's: the launch test compares every entry of Player()
    // and fails on an equal one. A new entry there needs a change here as well.
    me["info"].update({{"trop", 777}, {"bcur", 77}});
    me["pr"].update({{"cid", 2}, {"fid", 2}, {"mid1", 1}});
    me["rights"] = {{"a", 1}};
    me["packs"] = {2};
    me["abilities"] = {{{"i", 1}, {"l", 2}}};
    me["achievements"] = {{{"i", 1}, {"v", 10}, {"c", true}, {"r", true}}};
    // As a battle does of which he hasn't heard yet.
    Credit(world, me, {{"experience", 9000}, {"vcur", 7000}, {"rcur", 700}, {"pcur", 70}, {"scur", 7}});
    // The first row names std::tuple, which gives the bare rows after it their type.
    for (const auto& [shelf, id, amount] : {std::tuple("premium", 0, 7000),
                                            {"we", 42, 0},
                                            {"wep", 1, 0},
                                            {"wr", 12, 0},
                                            {"en", 1, 7000},
                                            {"ks", 2, 0},
                                            {"ch", 3, 1},
                                            {"cd", 2, 0},
                                            {"md", 1, 0}}) {
      Give(world, me, shelf, id, amount);
    }
    // Puts the weapon given above, number 42, into the slot that Player() reads as "main weapon".
    me["ukit"]["we"][0]["s1"] = 42;
  }
  // The steps that began since the last call.
  std::vector<std::string> TakeSteps() {
    std::vector<std::string> steps;
    for (const std::string& line : TakeLog()) {
      // From "[MainLoadManager.StartLoadManager] STARTED ShopLoadManager!" this keeps "Shop", the
      // part between the mark and "LoadManager!". Other lines are dropped, and they are gone from
      // the log afterwards.
      const std::string mark = "[MainLoadManager.StartLoadManager] STARTED ";
      if (line.starts_with(mark)) {
        steps.push_back(line.substr(mark.size(), line.find("LoadManager!") - mark.size()));
      }
    }
    return steps;
  }
};

TEST_F(FirstLoadingTest, LaunchLeadsToTheMenuAsTheSamePlayer) {
  constexpr int NOON = 1'700'049'600;  // the device's clock is years ahead
  Server.SetTime(NOON);
  Launch();
  // The number appears in the middle of loading, once the player is known, so the checks below see
  // the loading screen before the menu replaces it.
  ASSERT_TRUE(Await([] { return Shown("UserId") != ""; }));
  // LocalUser is the eighth of the 17 steps, and 8/17 is 47%.
  EXPECT_EQ(Shown("Percent"), "47%");
  EXPECT_EQ(Shown("Trouble"), "");
  const int player = LocalUser::UserID();
  EXPECT_EQ(Shown("UserId"), "ID: " + std::to_string(player));
  // The game has to follow the server's time and not the device's; the 60 seconds allow for the
  // time the launch takes.
  EXPECT_NEAR(static_cast<double>(UnixTime::CurrentPHPTime()), NOON, 60);
  ASSERT_TRUE(ReachesMenu());
  // The order is part of the check, because later steps build on what earlier ones have fetched,
  // as LocalUser does on Auth.
  EXPECT_THAT(TakeSteps(), ElementsAre("CheckInternet", "UserCheckRegion", "Auth", "NetworkTypeChecker", "BaseJson",
                                       "Firebase", "Assemblage", "LocalUser", "Shop", "BaseData", "Bank", "Inventory",
                                       "Clan", "Achievement", "Ability", "Pool", "EndData"));
  RunSeconds(1);
  GameUI::WindowsManager::Instance()->ShowInstantly(GameUI::WindowType::Lobby);  // his news come first
  EXPECT_EQ(Shown("MainMenuHead/Left/Player/Name"), LocalUser::Name());
  EXPECT_EQ(Shown("MainMenuHead/Right/Gold/Value"), std::to_string(LocalUser::RCur()));

  // Taken before the server's data changes, as the measure for what the next launch must bring.
  const std::map<std::string, int> newcomer = Player();
  MakeVeteran();
  const auto launchAgain = [&] {
    CustomSceneManager::Instance().RestartGame(true, "test");
    // Lets the restart leave the old menu. ReachesMenu() would otherwise be satisfied by the scene
    // that is about to go.
    Run(3);
    EXPECT_TRUE(ReachesMenu());
    EXPECT_EQ(LocalUser::UserID(), player);
    // The menu can open while data is still on its way, so the player is read once the connection
    // stands and no request is pending.
    EXPECT_TRUE(Await([] { return ConnectionManager::GMNetworkManager().Connected() && Ajax::Complete(); }));
    return Player();
  };
  const std::map<std::string, int> veteran = launchAgain();
  // An entry equal to the newcomer's would mean that its part of the data was not loaded anew.
  for (const auto& [what, value] : veteran) {
    EXPECT_NE(value, newcomer.at(what)) << what;
  }
  EXPECT_EQ(launchAgain(), veteran) << "nothing is counted twice";
}

TEST_F(FirstLoadingTest, ThePlayerHearsWhatHoldsItUpAndGetsToTheMenu) {
  using enum Fault::Kind;
  const std::string slow = "The server is slow to answer. One moment, please.";
  const std::string away = "The server can't be reached. We keep trying.";
  const std::string broken = "The server is in trouble. We keep trying.";
  // More failures than the web client bears, and as many bad answers as a step does.
  const Fault gone{.What = Answer, .Text = "Bad gateway", .Status = 502, .Times = 8};
  const Fault nonsense{.What = Answer, .Text = "<html>Welcome</html>", .Times = 5};
  const struct {
    std::string Path;
    Fault What;
    std::string Text;
  } cases[] = {
      {"auth/reg/", nonsense, broken},
      {"auth/au/", gone, away},
      {"shop/base/", gone, away},
      {"pl/inv/", gone, away},
      {"pl/i/", nonsense, broken},
      {"pl/bd/", {.What = Ignore, .Times = 2}, away},
      {"shop/items/", {.What = Delay, .Milliseconds = 1500}, slow},
  };
  // Zero stands for no account yet. The first case therefore compares the number with itself, and
  // the later ones must keep the player it found.
  int player = 0;
  for (const auto& each : cases) {
    Server.Break(each.Path, each.What);
    Launch();
    // The message has to be caught while loading, as it belongs to the loading screen; the fault
    // ends by itself and the same launch goes on.
    EXPECT_TRUE(Await([&] { return Shown("Trouble") == each.Text; })) << each.Path;
    ASSERT_TRUE(ReachesMenu()) << each.Path;
    // A step that is tried again does not log a second start, so 17 also shows that no case led to
    // a restart.
    EXPECT_THAT(TakeSteps(), SizeIs(17)) << each.Path;
    EXPECT_EQ(LocalUser::UserID(), player == 0 ? LocalUser::UserID() : player) << each.Path;
    player = LocalUser::UserID();
  }
}

TEST_F(FirstLoadingTest, AStepThatKeepsFailingRestartsTheGame) {
  // The list holds an entry that is not a number. Five bad answers are borne in the test above, so
  // the sixth uses up the attempts of BaseData and restarts the game, which then finds the
  // server's normal answer.
  Answer("pl/bd/", R"({"result":true,"bpa":"3,x"})", 6);
  Launch();
  ASSERT_TRUE(ReachesMenu());
  const std::vector<std::string> log = TakeLog();
  EXPECT_TRUE(Contains(log, "reason=Failed to load Max Attempts:BaseData"));
}

TEST_F(FirstLoadingTest, AListThatCanNotBeUsedIsFetchedInFull) {
  // The answer parses and has a crc but no maps. The step has to ask a second time and must not
  // send that crc, or the server could take the useless list for a current one.
  Answer("shop/base/", R"({"result":true,"crc":"7","maps":[]})");
  Launch();
  ASSERT_TRUE(ReachesMenu());
  const std::vector<std::string> asked = Server.TheWeb().Requests();
  EXPECT_EQ(std::ranges::count_if(asked, [](const std::string& request) { return request.starts_with("shop/base/"); }),
            2);
  EXPECT_FALSE(Contains(asked, "crc=7"));
}

// Nothing of the old run reaches the new one, which belongs to another player.
TEST_F(FirstLoadingTest, ARestartFromAnyPointStartsClean) {
  const char* const paths[] = {"region/",     "auth/",  "shop/base/", "shop/assemb/", "pl/i/",
                               "shop/items/", "pl/bd/", "shop/bank/", "pl/inv/",      "stats/ybest/"};
  std::map<std::string, int> newcomer;
  for (const std::string path : paths) {
    // With a known region the first step would not ask, and the case of "region/" would wait in
    // vain.
    Settings::Delete("uReg");
    // The list of requests grows through all cases, so only what comes after this position belongs
    // to the current launch.
    const std::size_t before = Server.TheWeb().Requests().size();
    const auto isAsked = [&] {
      const std::vector<std::string> all = Server.TheWeb().Requests();
      return std::any_of(all.begin() + static_cast<std::ptrdiff_t>(before), all.end(),
                         [&](const std::string& request) { return request.starts_with(path); });
    };
    // The prefix "auth/" matches the registration as well as the login, so a request of either
    // kind starts the restart, while the delay is on the login.
    Server.Break(path == "auth/" ? "auth/au/" : path, {.What = Fault::Kind::Delay, .Milliseconds = 300});
    Launch();
    // The restart comes while the answer to this request is still held back, so it arrives in the
    // middle of the new run.
    ASSERT_TRUE(Await(isAsked)) << path;
    const std::uint32_t old = Auth::UserID();
    // A new device without a stored registration gets another account, which makes anything left
    // of the old player visible.
    engine::App::SetDeviceId("device of " + path);
    AuthAndroidV2::Instance().Clear();
    CustomSceneManager::Instance().RestartGame(false, "Another account");
    // Throws away the steps of the run that was cut off, so the 17 below belong to the new one
    // alone.
    TakeLog();
    Run(2);
    ASSERT_TRUE(ReachesMenu()) << path;
    // The server's delay passes in real time and not in game time. Sleeping as long as the delay
    // and then running a few frames gives the old answer its chance to do harm before the checks.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    Run(5);
    EXPECT_THAT(TakeSteps(), SizeIs(17)) << path;
    EXPECT_NE(Auth::UserID(), old) << path;
    EXPECT_EQ(LocalUser::UserID(), static_cast<int>(Auth::UserID())) << path;
    // The first case sets the measure, and each later newcomer has to look the same.
    newcomer = newcomer.empty() ? Player() : newcomer;
    EXPECT_EQ(Player(), newcomer) << path;
    EXPECT_EQ(NewlyAddedItemsManager::GetNewItemsCount(JexItemType::WEAPON), 0) << path;
    auto& quests = Quests::DailyQuestsManager::Instance();
    EXPECT_EQ(quests.GetCurrentQuest()->CurrentValue(), 0) << path;

    // Leaves as much behind as possible, at the server, among the new items and in the quest, so
    // that the next case would show whatever a restart failed to reset.
    MakeVeteran();
    NewlyAddedItemsManager::OnNewItemAdded(Inventory::Instance().Weapons().front());
    quests.ProcessQuestsByType(quests.GetCurrentQuest()->Action(), 1);
    EXPECT_EQ(quests.GetCurrentQuest()->CurrentValue(), 1);
  }
}

TEST_F(FirstLoadingTest, ASecondStartWaitsForTheRunningStep) {
  Launch();
  std::vector<std::string> steps;
  const auto isShopLoading = [&] {
    // Each call empties the log, so the steps are gathered over the frames of the wait. If nothing
    // new has started, the last known step still counts.
    std::ranges::move(TakeSteps(), std::back_inserter(steps));
    return !steps.empty() && steps.back() == "Shop";
  };
  ASSERT_TRUE(Await(isShopLoading));
  MainLoadManager::Instance().Load();
  ASSERT_TRUE(ReachesMenu());
  // These are the steps since Shop began. Exactly 17 means that the old run started none after it
  // and that the new one went through from the beginning once.
  EXPECT_THAT(TakeSteps(), SizeIs(17));

  // Who looks for the internet goes with the scene: nobody waits for that.
  const auto network = engine::Network::Use<engine::DesktopReach>();
  network->Now = engine::Reachability::None;
  Launch();
  // Without a network the loader stays at its first step, which would never finish by itself; a
  // new launch must not wait for it.
  Run(20);
  ASSERT_EQ(Scene(), "FirstLoadingMain");
  network->Now = engine::Reachability::Local;
  Launch();
  Run(2);
  EXPECT_TRUE(ReachesMenu());
}

// Who has to update is asked about again.
TEST_F(FirstLoadingTest, TheWaiterStartsAnewWhatIsStuck) {
  // A version far above the game's own brings up the update popup and holds the loading there. The
  // next registration gets the server's normal answer, so the second try can succeed.
  Answer("auth/reg/", R"({"result":true,"v":"999.0","user_id":1,"key":"k"})");
  Launch();
  EXPECT_TRUE(Await([&] { return IsOpen(GameUI::PopupType::UpdateGamePopup); }));
  // The limit lies between 230 and 255 seconds: the popup is still open at the first and gone at
  // the second, when loading has begun anew.
  RunSeconds(230);
  EXPECT_TRUE(IsOpen(GameUI::PopupType::UpdateGamePopup));
  RunSeconds(25);
  EXPECT_FALSE(IsOpen(GameUI::PopupType::UpdateGamePopup));
  EXPECT_TRUE(ReachesMenu());
}

TEST_F(FirstLoadingTest, TheGameGoesOnWithoutHisClanAndFindsItLater) {
  Server.Equip({.Level = 6, .Credits = 50'000, .Gold = 2'000});
  Launch();
  ASSERT_TRUE(ReachesMenu());
  const auto hasClan = [] { return ::LocalUser::Clan() != nullptr; };
  ClansAjaxManager::Instance().CreateClan("Sweepers", "SWP", "We sweep all day", nullptr);
  ASSERT_TRUE(Await(hasClan));

  // One more than the web client's attempts, so the request fails for good and the clan step has
  // to let the game go on.
  Server.Break("clan/i/", {.What = Fault::Kind::Ignore, .Times = Ajax::ERROR_ATTEMPT + 1});
  CustomSceneManager::Instance().RestartGame(false, "test");
  Run(2);
  ASSERT_TRUE(ReachesMenu());
  EXPECT_FALSE(hasClan());
  // The clan is looked for again from within the menu, without another launch.
  EXPECT_TRUE(Await(hasClan));

  constexpr int GONE = 4711;
  ::LocalUser::RemoveClan(false);
  ClansAjaxManager::EnterLater(GONE);
  // A long frame makes the delayed search due without waiting for it.
  engine::Time::Test::RunFrame(10);
  ASSERT_TRUE(Await([&] { return Asked(Format("clan/i/&cid={0}", GONE)) == 1; }));
  ASSERT_TRUE(Await(Ajax::Complete));
  // Far more time than the first search needed, so another one would have been sent by now if the
  // answer "none" did not end the matter.
  engine::Time::Test::RunFrame(600);
  Run(2);
  ASSERT_TRUE(Await(Ajax::Complete));
  EXPECT_EQ(Asked(Format("clan/i/&cid={0}", GONE)), 1u) << "the server has told that there is none";
}

TEST_F(FirstLoadingTest, DuringAMaintenanceTheWaiterEndsTheGame) {
  // Unlike a bad answer, this error is not tried again until it works: the popup stays, and in the
  // end the game quits instead of restarting.
  Answer("pl/inv/", R"({"result":false,"error":50})");
  Launch();
  EXPECT_TRUE(Await([&] { return IsOpen(GameUI::PopupType::GameErrorPopup); }));
  RunSeconds(230);
  EXPECT_TRUE(IsOpen(GameUI::PopupType::GameErrorPopup));
  // Runs single frames and stops at the first one after the game has quit, at most 1250 of them.
  for (int frame = 0; frame < 25 * 50 && !engine::App::HasQuit(); ++frame) {
    Run();
  }
  EXPECT_TRUE(engine::App::HasQuit());
}

TEST_F(FirstLoadingTest, WithNobodyToPingTheServersTell) {
  // The device reports no network and there is no address to check that against. The game must not
  // stop at this, because the answers of its own servers can settle it.
  engine::Network::Use<engine::DesktopReach>()->Now = engine::Reachability::None;
  WriteAsset("Config/Deployment.data", R"({"type": "Deployment", "fields": {"PingAddresses": []}})");
  Launch();
  EXPECT_TRUE(ReachesMenu());
}

TEST_F(FirstLoadingTest, WithoutInternetThePlayerIsToldAndTheGameGoesOnWithIt) {
  const auto network = engine::Network::Use<engine::DesktopReach>();
  network->Now = engine::Reachability::None;
  // The device may be wrong.
  (*network->Answers)["8.8.4.4"] = 30;
  Launch();
  ASSERT_TRUE(ReachesMenu());

  // Now neither the device nor a ping speaks for a connection, so the loader has to stay and tell
  // the player.
  network->Answers->clear();
  constexpr GameUI::PopupType NO_INTERNET = GameUI::PopupType::GameErrorPopup;
  Launch();
  // The popup waits a little, so a short gap goes unnoticed: nothing after 3 seconds, open after
  // 5. Closing it starts a similar wait.
  RunSeconds(3);
  EXPECT_FALSE(IsOpen(NO_INTERNET));
  RunSeconds(2);
  ASSERT_TRUE(IsOpen(NO_INTERNET));
  // Closed, it comes again.
  GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Critical)->Destroy();
  RunSeconds(1);
  EXPECT_FALSE(IsOpen(NO_INTERNET));
  RunSeconds(4);
  ASSERT_TRUE(IsOpen(NO_INTERNET));
  // The player switches it on.
  engine::App::SetPaused(true);
  // Changed during the pause, as when the player goes to the device's settings. On return the
  // popup closes by itself and the same launch goes on.
  network->Now = engine::Reachability::Mobile;
  engine::App::SetPaused(false);
  Run(5);
  EXPECT_FALSE(IsOpen(NO_INTERNET));
  EXPECT_TRUE(ReachesMenu());
}

TEST_F(FirstLoadingTest, TheRegionIsAskedUntilItIsKnownOrHeHasAnAccount) {
  // A region counts only together with a true result: "AS" with false falls back to EU, just as an
  // unreadable answer does.
  const struct {
    std::string Answer;
    std::string Region;
  } cases[] = {
      {R"({"result":false,"region":"AS"})", "EU"}, {"nonsense", "EU"}, {R"({"result":true,"region":"NA"})", "NA"}};
  for (const auto& each : cases) {
    // The region is asked only for a player without an account, so the one found by the case
    // before has to go.
    AuthAndroidV2::Instance().Clear();
    Answer("region/", each.Answer);
    Launch();
    Run(2);
    ASSERT_TRUE(ReachesMenu());
    EXPECT_EQ(WebUrls::CurrentRegion(), each.Region) << each.Answer;
  }
  // Just the accepted answer was stored, which is why the second and third case asked again.
  EXPECT_EQ(Settings::GetText("uReg"), "NA");
  Launch();
  Run(2);
  ASSERT_TRUE(ReachesMenu());
  // One request for each case; the launch after them used the stored region.
  EXPECT_EQ(Asked("region/&country="), 3u);

  // It was found while no server told the region. Elsewhere nobody would know him.
  Settings::Delete("uReg");
  Launch();
  Run(2);
  ASSERT_TRUE(ReachesMenu());
  // The account alone is now enough to keep the region from being asked, although the stored one
  // is gone.
  EXPECT_EQ(Asked("region/&country="), 3u);
}

TEST_F(FirstLoadingTest, CertainDaysAreReportedOnce) {
  const auto cloud = engine::Push::Use<engine::DesktopPush>();
  // The rows build on each other, since the settings are kept between them: day 2 is reported once
  // and not again in the third row. Day 4 is none of the reported days, and 30 is.
  const struct {
    int Days;
    int Reports;
  } cases[] = {{0, 0}, {2, 1}, {2, 0}, {4, 0}, {30, 1}};
  for (const auto& each : cases) {
    // Half a day more keeps the age away from the change of day: 2.5 days count as day 2 however
    // long the launch takes.
    const auto first = engine::DateTime::Now() - engine::TimeSpan::FromDays(each.Days + 0.5);
    Settings::SetText("LocalNotificationWrapper_FirstEntrance", first.ToText());
    // Counts only the events of the launch below, not those of earlier rows.
    cloud->Events.Events.clear();
    Launch();
    Run(2);
    ASSERT_TRUE(ReachesMenu());
    RunSeconds(1);
    const auto isReport = [](const engine::AnalyticsRecorder::Entry& event) {
      return event.Name.starts_with("RetentionDay_");
    };
    EXPECT_EQ(std::ranges::count_if(cloud->Events.Events, isReport), each.Reports) << each.Days;
  }
}

}  // namespace

}  // namespace Vexil::FirstLoading::LoadManager
