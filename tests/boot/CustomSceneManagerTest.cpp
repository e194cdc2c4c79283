/*
 * Checks what is told when scenes change, when the game restarts, closes or wakes from a pause,
 * and what the back key does. The fixture writes empty scenes and notes the events in _heard: "to"
 * when a load is asked for, "handler" and "in" when it is done. Loads finish during Run, so a test
 * asks, runs some frames and compares what Take returns. Several of the objects are singletons or
 * are kept across scenes, which is why some tests destroy them by hand.
 */
#include "boot/CustomSceneManager.h"

#include "data/json/BaseLists.h"
#include "engine/input/Input.h"
#include "engine/services/DesktopDevice.h"
#include "engine/settings/Settings.h"
#include "engine/text/DateTime.h"
#include "foundation/GameLayers.h"
#include "matchmaking/BattleServerConnectionController.h"
#include "network/web/WebUrls.h"
#include "profile/DurationManager.h"
#include "profile/LocalUser.h"
#include "progression/LeagueManager.h"
#include "progression/RecentlyUnlockedFunctionalityManager.h"
#include "tests/support/Support.h"
#include "tutorial/MainTutorialController.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/MenuPopups.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/popups/PromptPopup.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CustomSceneManagerTest : public test::EngineTest, public engine::EventTarget {
 protected:
  CustomSceneManagerTest() {
    for (const char* name : {"Menu", "FirstLoadingMain", "FirstLoadingPerfomance", "UnloadBattleScene", "Port"}) {
      WriteAsset(std::string("Scenes/") + name + ".scene", R"({"roots": []})");
    }
    _service.OnSceneChange.Add(this, &CustomSceneManagerTest::NoteChange);
    _service.OnSceneFullyLoaded.Add(this, &CustomSceneManagerTest::NoteLoaded);
  }
  void NoteChange(const std::string& name) { _heard.push_back("to " + name); }
  void NoteLoaded(const std::string& name) { _heard.push_back("in " + name); }
  CustomSceneManager::LoadedHandler Handler() {
    return [this](engine::Scene& scene) { _heard.push_back("handler " + scene.Name()); };
  }
  // Empties the list as well, so each comparison sees only what came since the last one.
  std::vector<std::string> Take() { return std::exchange(_heard, {}); }

  CustomSceneManager& _service = CustomSceneManager::Instance();
  std::vector<std::string> _heard;
};

TEST_F(CustomSceneManagerTest, LoadsAreToldBeforeAndAfter) {
  _service.LoadScene("Port", Handler());
  EXPECT_THAT(Take(), ElementsAre("to Port"));
  // An empty name changes nothing, not even who waits for the load.
  _service.LoadScene("");
  EXPECT_EQ(_service.LoadSceneAsync(""), nullptr);
  Run();
  EXPECT_THAT(Take(), ElementsAre("handler Port", "in Port"));
  EXPECT_TRUE(CustomSceneManager::IsCurrentSceneIsGame());

  // A scene beside the active one is nobody's.
  engine::Scenes::Load("Menu", engine::LoadMode::Additive);
  // This load went past the service, so no "to" is told, and the handler given for Port is used up
  // and not called again.
  Run();
  EXPECT_THAT(Take(), ElementsAre("in Menu"));

  // The scene may load but not become active, so even after 20 frames there is no "in".
  _service.LoadSceneAsync("Menu")->SetAllowActivation(false);
  Run(20);
  EXPECT_THAT(Take(), ElementsAre("to Menu"));
}

TEST_F(CustomSceneManagerTest, ARestartLoadsFromTheBeginning) {
  _service.RestartGame(false, "test");
  // Overtakes the first restart before a frame has run: both are told, but only the scene asked
  // for last arrives.
  _service.RestartGame(true, "test");
  Run();
  EXPECT_THAT(Take(), ElementsAre("to FirstLoadingMain", "to FirstLoadingPerfomance", "in FirstLoadingPerfomance"));
  EXPECT_FALSE(CustomSceneManager::IsCurrentSceneIsGame());
  Run(5);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(CustomSceneManagerTest, BattlesRunTwiceAsFast) {
  for (const auto& [scene, rate] : {std::pair("Menu", 30), std::pair("Port", 60), std::pair("FirstLoadingMain", 30)}) {
    // No call to the service here: the frame rate has to follow the scene that arrives, whoever
    // loaded it.
    engine::Scenes::Load(scene);
    Run();
    EXPECT_EQ(engine::App::TargetFrameRate(), rate) << scene;
  }
}

TEST_F(CustomSceneManagerTest, ARestartForgetsThePlayer) {
  auto& tutorial = Tutorial::MainTutorialController::Instance();
  tutorial.SetIsTutorialActive(true);
  RecentlyUnlockedFunctionalityManager::Init();
  LocalUser::SetLevel(5);
  EXPECT_TRUE(RecentlyUnlockedFunctionalityManager::IsClansRecentlyUnlocked());
  LocalUser::SetUserID(42);
  WebUrls::ChangeRegion("NA");
  _service.OnRegionChanged();
  EXPECT_FALSE(RecentlyUnlockedFunctionalityManager::IsClansRecentlyUnlocked());
  EXPECT_FALSE(tutorial.IsTutorialActive());
  EXPECT_EQ(LocalUser::UserID(), -1);
  Run();
  EXPECT_THAT(Take(), ElementsAre("to FirstLoadingPerfomance", "in FirstLoadingPerfomance"));
}

TEST_F(CustomSceneManagerTest, ARestartLeavesNothingForTheNextAccount) {
  LeagueManager::Instance().Init({.v6 = {0, 100}});
  const auto premium = std::make_shared<LocalUserPremiumData>();
  premium->SetDuration(Duration(100));
  ASSERT_TRUE(DurationManager::Instance().Add(premium));
  // The same data is refused a second time. That gives the Add after the restart its meaning: it
  // succeeds only if the manager has let go of the first.
  ASSERT_FALSE(DurationManager::Instance().Add(premium));
  GameUI::MenuPopups::Show([] { return engine::Ref<GameUI::PopupInfo>(); });
  const auto popups = GameUI::PopupManager::Instance();
  popups->ShowPopup(GameUI::PopupType::PromptPopup);

  _service.RestartGame(false, "test");
  EXPECT_EQ(LeagueManager::Instance().GetLeagueCount(), 0);
  EXPECT_TRUE(DurationManager::Instance().Add(premium)) << "He would hear when that of another ends";
  EXPECT_FALSE(GameUI::MenuPopups::IsAnyWaiting());
  EXPECT_FALSE(popups->GetCurrentPopup(GameUI::PopupPriority::Low));
  // The popup manager's object would otherwise stay, with its state, for the tests that follow.
  engine::DestroyNow(engine::Ref<engine::Managed>(popups->Owner()));
}

TEST_F(CustomSceneManagerTest, ALongPauseStartsAnew) {
  // By local time the first pause would last 300 + 3600 s because of the new zone, and the game
  // would restart. Only the 300 may count, and they are still allowed; 301 are too many.
  const auto pause = [](float seconds) {
    engine::App::SetPaused(true);
    engine::Time::Test::RunFrame(seconds);
    engine::Time::Test::SetZone(engine::TimeSpan::FromHours(1).Ticks());  // during the first, summer time begins
    engine::App::SetPaused(false);
    Run(2);
  };
  EXPECT_FALSE(engine::Settings::Has("TimeOfPause"));
  engine::Time::Test::RunFrame(20);
  // A resume with no pause before it, and so no TimeOfPause kept, must do nothing.
  engine::App::SetPaused(false);
  pause(300);
  EXPECT_THAT(Take(), IsEmpty());
  pause(301);
  EXPECT_THAT(Take(), ElementsAre("to FirstLoadingMain", "in FirstLoadingMain"));
}

TEST_F(CustomSceneManagerTest, ASleepOfTheDeviceStartsAnewOnceTheMenuIsThere) {
  const auto enter = [](const char* scene) {
    engine::Scenes::Load(scene);
    Run(4);
  };
  // The game's own clock stands still meanwhile.
  const auto pass = [](int seconds) {
    engine::Time::Test::SetUtcNow((engine::DateTime::UtcNow() + engine::TimeSpan::FromSeconds(seconds)).Ticks());
    Run(4);
  };
  enter("Menu");
  pass(290);
  EXPECT_THAT(Take(), ElementsAre("in Menu"));
  enter("Port");
  // The gaps add up: 290 s in the menu were still allowed, and these 20 make 310. Port is not
  // broken off for it; the restart waits until Menu is entered.
  pass(20);
  EXPECT_THAT(Take(), ElementsAre("in Port"));
  engine::App::SetPaused(true);  // he minimises the game before he gets there
  engine::App::SetPaused(false);
  enter("Menu");
  EXPECT_THAT(Take(), ElementsAre("in Menu", "to FirstLoadingMain", "in FirstLoadingMain"));
  // The restart has settled the account, so entering the menu again brings no second one.
  enter("Menu");
  EXPECT_THAT(Take(), ElementsAre("in Menu"));
  pass(-3600);  // somebody has set the clock
  // A jump backwards counts by its size as well; taken as a negative span it would never reach the
  // limit.
  EXPECT_THAT(Take(), ElementsAre("to FirstLoadingMain", "in FirstLoadingMain"));
}

TEST_F(CustomSceneManagerTest, TheGameClosesOnEveryDevice) {
  const auto device = engine::NativeBridge::Use<engine::DesktopDevice>();
  int asked = 0;
  device->Activity->On("closeApp", [&asked](const engine::NativeArguments&) {
    ++asked;
    return engine::NativeValue();
  });
  _service.CloseTheGame("test");
  Run();
  EXPECT_EQ(asked, 1);
  // With an activity the closing is left to closeApp, and the engine does not quit by itself.
  EXPECT_FALSE(engine::App::HasQuit());

  device->Activity = nullptr;
  // Deleted first, so that finding it at the end proves it was written during the closing.
  engine::Settings::Delete("qli");
  _service.CloseTheGame("test");
  Run();
  EXPECT_TRUE(engine::App::HasQuit());
  EXPECT_TRUE(engine::Settings::Has("qli")) << "The options are saved on the way out";
}

TEST_F(CustomSceneManagerTest, TheDesktopClosesTheGameToo) {
  _service.CloseTheGame("test");
  Run();
  EXPECT_TRUE(engine::App::HasQuit());
}

// ---- the back key

class BackKeyTest : public CustomSceneManagerTest {
 protected:
  BackKeyTest() {
    GameLayers::SetUp();
    // Replaces the empty Port of the base fixture by one with a WindowsManager, without which the
    // back key asks nothing. The Take at the end drops the events of this load.
    WriteAsset("Scenes/Port.scene",
               R"({"roots": [{"name": "Windows", "components": [{"type": "GameUI.WindowsManager"}]}]})");
    engine::Scenes::Load("Port");
    Run(3);
    Take();
  }
  ~BackKeyTest() override {
    engine::DestroyNow(engine::Ref<engine::Managed>(GameUI::PopupManager::Instance()->Owner()));
  }
  static void Press() {
    // Down for one frame and up for the next, so that two calls are two presses and not one long
    // one.
    engine::InputQueue::SetKey(engine::Key::Escape, true);
    Run();
    engine::InputQueue::SetKey(engine::Key::Escape, false);
    Run();
  }
  static engine::Ref<GameUI::PopupInfo> Popup() {
    // Looks at the Low layer, where the prompt appears; a popup on Normal or Critical does not
    // show here.
    return GameUI::PopupManager::Instance()->GetCurrentPopup(GameUI::PopupPriority::Low);
  }
};

TEST_F(BackKeyTest, ABattleIsLeftOnlyByWhoAgrees) {
  const engine::Ref<engine::Object> battle = engine::Object::Create("Battle");
  // The battle has to outlive the change to the unloading scene, so the test must destroy it
  // itself at the end.
  battle->KeepAcrossScenes();
  battle->Add<BattleServerConnectionController>()->Init();
  Press();
  ASSERT_TRUE(Popup());
  EXPECT_EQ(Popup()->CurrentType(), GameUI::PopupType::PromptPopup);
  // The second press answers no: it closes the prompt, and no scene change is told.
  Press();
  EXPECT_FALSE(Popup());
  EXPECT_THAT(Take(), IsEmpty());

  Press();
  Popup().Cast<GameUI::Popups::PromptPopup>()->OnYesBtnClicked();
  Run();
  EXPECT_THAT(Take(), ElementsAre("to UnloadBattleScene", "in UnloadBattleScene"));
  engine::DestroyNow(engine::Ref<engine::Managed>(battle));
}

TEST_F(BackKeyTest, ItClosesWhatCanBeClosedAndNothingInATutorial) {
  Tutorial::MainTutorialController::Instance().SetIsTutorialActive(true);
  Press();
  EXPECT_FALSE(Popup());
  Tutorial::MainTutorialController::Instance().SetIsTutorialActive(false);

  GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::DisconnectAccountPopup);
  Press();
  EXPECT_TRUE(Popup()) << "This one wants an answer";
  Popup()->Destroy();

  GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::PromptPopup);
  // While the error lies on top, a press closes neither it nor the prompt beneath. Once the error
  // is gone the same press closes the prompt.
  const auto error = GameUI::PopupManager::Instance()->ShowErrorPopup();
  Press();
  EXPECT_TRUE(Popup()) << "Nobody sees it";
  EXPECT_FALSE(error->IsDestroyed());
  error->Destroy();
  Press();
  EXPECT_FALSE(Popup());
  for (const GameUI::PopupPriority layer : {GameUI::PopupPriority::Normal, GameUI::PopupPriority::Critical}) {
    // Nothing is open on the Low layer now, so a popup found there after the press could only be a
    // new prompt.
    const auto above = GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::InfoPopup, layer, false);
    Press();
    EXPECT_FALSE(Popup()) << "He would be asked behind it whether to leave";
    above->Destroy();
  }

  engine::Scenes::Load("FirstLoadingMain");
  Run(2);
  Press();
  EXPECT_FALSE(Popup()) << "There are no windows to leave";
}

}  // namespace
