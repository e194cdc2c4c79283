/*
 * Drives the game's opening scenes from FirstLoadingPerfomance towards FirstLoadingMain and checks
 * how far a start gets and what it leaves behind. Stored consents, memory and the platform in use
 * are set before Start() loads the first scene; a held sign-in is answered afterwards. Settings
 * and singletons outlive a scene, so a second Start() within one test acts as the next launch on
 * the same device. Tests that are not about the questions call Consent() before Start(), since the
 * start would otherwise stop at the Terms panel.
 */
#include "boot/AndroidPreloadSceneLoader.h"
#include "boot/AuthAndroidV2.h"
#include "boot/AuthIos.h"
#include "boot/CustomSceneManager.h"
#include "boot/accounts/LogInIOSPopup.h"
#include "data/config/Configuration.h"
#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/ForeignThread.h"
#include "engine/services/GamePlatform.h"
#include "engine/settings/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "engine/ui/Widget.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "ui/framework/popups/PopupManager.h"

namespace {

using engine::App;
using engine::Object;
using engine::Ref;
using engine::Settings;
using testing::ElementsAre;
using testing::IsEmpty;

// Answers when the test says so.
class SlowPlatform : public engine::DesktopPlatform {
 public:
  // Holds the callback instead of answering, which keeps the game waiting until Answer(). There is
  // room for one: a second request replaces a callback that is still held.
  void Authenticate(Done done) override {
    ++Asked;
    _done = std::move(done);
  }
  // The base class works out its answer at this point, so Known, Code or PlayerRefuses can still
  // be set after the game has asked.
  void Answer() { DesktopPlatform::Authenticate(std::move(_done)); }
  int Asked = 0;

 private:
  Done _done;
};

// The game's own first scenes, and an empty one behind them.
class FirstScenesTest : public test::EngineTest {
 protected:
  FirstScenesTest() {
    GameLayers::SetUp();
    App::SetScreen(1280, 720);
    engine::Localisation::SetLanguage("English");
    WriteAsset("Scenes/FirstLoadingMain.scene", R"({"roots": []})");
    Settings::DeleteAll();
  }
  ~FirstScenesTest() override {
    // Not every test here brings up a popup, so the manager may not exist. Destroying its owner at
    // once keeps an open popup from reaching the next test.
    if (GameUI::PopupManager::HasInstance()) {
      engine::DestroyNow(Ref<engine::Managed>(GameUI::PopupManager::Instance()->Owner()));
    }
  }

  static void Start() {
    engine::Scenes::Load("FirstLoadingPerfomance");
    Run(10);
  }
  // Zero is an answer as well: AgreeGDPR = 0 means asked and refused, and the start goes on. A
  // missing key brings up the question.
  static void Consent() {
    Settings::SetInt("AgreeTerms", 1);
    Settings::SetInt("AgreeGDPR", 0);
  }
  static std::string Scene() { return engine::Scenes::Active().Name(); }
  // The panels that ask something.
  static std::string Shown() {
    // Joins the names of all visible panels, so comparing with "Terms" also proves that "Adverts"
    // is hidden. Without a UI root the result is empty.
    std::string shown;
    const Ref<Object> root = Object::FindByName("UI Root");
    for (const char* panel : {"Terms", "Adverts"}) {
      const Ref<Object> object = root ? root->Child(std::string("Screen/") + panel) : nullptr;
      shown += object && object->ActiveInHierarchy() ? panel : "";
    }
    return shown;
  }
  static void Tap(const std::string& button) {
    RunSeconds(0.5f);  // a question that comes by itself takes no touches at first
    test::Click(*test::Below(*Object::FindByName("UI Root"), button));
    Run(10);
  }
};

TEST_F(FirstScenesTest, ConsentsAreAskedOnce) {
  Start();
  EXPECT_EQ(Shown(), "Terms");
  Tap("Terms/Agree");
  EXPECT_EQ(Shown(), "Adverts");
  // Who leaves here is asked the second question only.
  Start();
  EXPECT_EQ(Shown(), "Adverts");
  Tap("Adverts/Yes");
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  EXPECT_TRUE(Configuration::AdsEnableGDPR());

  Start();
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  // A stored refusal must not bring the question back, but it has to switch AdsEnableGDPR() off.
  Settings::SetInt("AgreeGDPR", 0);
  Start();
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  EXPECT_FALSE(Configuration::AdsEnableGDPR());
  // Three of the four starts get past the questions to the sign-in, where nobody is known to the
  // platform; each logs one failure and still reaches the main scene.
  EXPECT_THAT(TakeErrors(),
              ElementsAre("[AuthLite] S1|S2| Authentication failed", "[AuthLite] S1|S2| Authentication failed",
                          "[AuthLite] S1|S2| Authentication failed"));
}

TEST_F(FirstScenesTest, NobodyGetsPastTheConsents) {
  Start();
  // Neither one long frame nor a long pause may count as consent, so Terms is still showing
  // afterwards.
  engine::Time::Test::RunFrame(20);
  App::SetPaused(true);
  engine::Time::Test::RunFrame(1000);
  App::SetPaused(false);
  Run(10);
  EXPECT_EQ(Shown(), "Terms");
}

TEST_F(FirstScenesTest, TheMemoryDecidesAboutTheQuality) {
  // The pairs sit on both sides of each step: level 0 up to 1180, level 1 from 1181 to 2048, level
  // 2 from 2049. The frame rate has its own step, 30 up to 1536 and 60 from 1537, so 1537 gives
  // level 1 with 60.
  const struct {
    int Memory;
    int Quality;
    int FrameRate;
  } cases[] = {{1180, 0, 30}, {1181, 1, 30}, {1536, 1, 30}, {1537, 1, 60}, {2048, 1, 60}, {2049, 2, 60}, {4096, 3, 60}};
  for (const auto& each : cases) {
    Settings::DeleteAll();
    Consent();
    // Each case begins at level 2, so a result of 0, 1 or 3 must come from this start and not from
    // the case before.
    App::SetQualityLevel(2);
    App::SetMemory(each.Memory, 0, "");
    Start();
    engine::Scenes::Load("Training_camp");
    Run(2);
    EXPECT_EQ(App::QualityLevel(), each.Quality) << each.Memory;
    EXPECT_EQ(App::TargetFrameRate(), each.FrameRate) << each.Memory;
  }
}

TEST_F(FirstScenesTest, OnlyThePlayersOwnRefusalIsRemembered) {
  Consent();
  const auto platform = engine::GamePlatform::Use<SlowPlatform>();
  Start();
  EXPECT_EQ(Scene(), "FirstLoadingAuth");
  platform->Answer();  // the network failed
  Run(3);
  EXPECT_EQ(Scene(), "FirstLoadingMain");

  Start();
  // The failed network was not stored as a refusal, so the second start asked again.
  EXPECT_EQ(platform->Asked, 2);
  platform->PlayerRefuses = true;
  platform->Answer();
  Run(3);
  Start();
  // Still two: after the player's own refusal the third start goes on without asking the platform.
  EXPECT_EQ(platform->Asked, 2);
  EXPECT_EQ(Scene(), "FirstLoadingMain");
}

TEST_F(FirstScenesTest, ASignInThatTakesTooLongStillServesTheNextLogIn) {
  Consent();
  const auto platform = engine::GamePlatform::Use<SlowPlatform>();
  AuthAndroidV2::Instance().SetRegistration("guest", "token");
  Start();
  // The two checks enclose the limit: still waiting after 29 seconds, gone on after 31.
  RunSeconds(29);
  EXPECT_EQ(Scene(), "FirstLoadingAuth");
  RunSeconds(2);
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  platform->Known = engine::PlatformUser{"g1", "Ann"};
  platform->Code = "code";
  platform->Answer();
  Run();
  // The late answer is kept although the scene has moved on. Joining both values checks them at
  // once, and the guest's registration token must be gone.
  EXPECT_EQ(AuthAndroidV2::Instance().PlayerId() + AuthAndroidV2::Instance().GoogleToken(), "g1code");
  EXPECT_EQ(AuthAndroidV2::Instance().RegisterToken(), "");
}

TEST_F(FirstScenesTest, ARestartDoesNotWaitForTheOldSignIn) {
  Consent();
  const auto platform = engine::GamePlatform::Use<SlowPlatform>();
  Start();
  CustomSceneManager::Instance().RestartGame(false, "test");
  Run(2);
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  engine::Scenes::Load("Training_camp");
  Run(2);
  platform->Answer();
  // Longer than the sign-in limit of about 30 seconds, so neither the late answer nor an old timer
  // may pull the player out of Training_camp.
  RunSeconds(40);
  EXPECT_EQ(Scene(), "Training_camp");
}

// On a phone with Game Center the player chooses first, and may play as a guest.
TEST_F(FirstScenesTest, TheFirstStartAsksForTheAccountWhereThereAreSeveral) {
  using GameUI::PopupPriority;
  Consent();
  App::SetPlatform(engine::DeviceSystem::Ios);
  const auto platform = engine::GamePlatform::Use<engine::DesktopPlatform>();
  const auto popup = [](PopupPriority layer) { return GameUI::PopupManager::Instance()->GetCurrentPopup(layer); };
  Start();
  // Unlike the sign-in on the other platform, the choice has no time limit: 40 seconds later the
  // popup is still there.
  RunSeconds(40);
  EXPECT_EQ(Scene(), "FirstLoadingAuth");
  ASSERT_TRUE(popup(PopupPriority::Low));
  EXPECT_TRUE(test::Below(popup(PopupPriority::Low)->Owner(), "Facebook")->Get<engine::Button>()->IsEnabled());
  popup(PopupPriority::Low).Cast<GameUI::Popups::LogInIOSPopup>()->OnLoginAsGuestBtnClicked();
  Run(2);
  ASSERT_TRUE(popup(PopupPriority::Critical));
  // Playing as a guest puts a second popup on the Critical layer, and the start goes on once that
  // one is closed.
  popup(PopupPriority::Critical)->OnCloseBtnClicked();
  Run(3);
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  EXPECT_EQ(AuthIos::Instance().UsedLoginType(), AuthIos::LoginType::Guest);

  platform->Known = engine::PlatformUser{"p1", "Ann"};
  platform->Identity = engine::IdentitySignature{"key", "\x0A\xFF", "s", 12};
  Start();
  popup(PopupPriority::Low).Cast<GameUI::Popups::LogInIOSPopup>()->OnLoginWithGameCenterBtnClicked();
  Run(5);
  EXPECT_EQ(Scene(), "FirstLoadingMain");
  EXPECT_EQ(AuthIos::Instance().UsedLoginType(), AuthIos::LoginType::GameCenter);
  // The signature's raw bytes are kept as upper-case hex with two digits each: 0x0A becomes "0A"
  // and 0xFF becomes "FF".
  EXPECT_EQ(AuthIos::Instance().GameCenterIdentity().AuthSignature, "0AFF");
}

TEST_F(FirstScenesTest, AStorageThatIsClosedToTheGameIsAskedFor) {
  const auto device = engine::NativeBridge::Use<engine::DesktopDevice>();
  device->RefusedPermissions = {"android.permission.READ_EXTERNAL_STORAGE"};
  // The device replies on a foreign thread. After the time has passed, three rounds of waiting and
  // running let a reply arrive and its follow-up work finish.
  const auto wait = [](float seconds) {
    RunSeconds(seconds);
    for (int i = 0; i < 3; ++i) {
      engine::AwaitForeignThread();
      Run();
    }
  };
  AndroidPreloadSceneLoader::Instance().TryFix();
  // Nothing is asked at 9 seconds, the first popup is there at about 10.2, and the next follows
  // within another 3.2.
  RunSeconds(9);
  EXPECT_THAT(device->Popups, IsEmpty());
  wait(1.2f);
  EXPECT_THAT(device->Popups, testing::SizeIs(1));
  wait(3.2f);
  EXPECT_THAT(device->Popups, testing::SizeIs(2));
  // With the permission granted, the next check loads the first scene instead of opening a third
  // popup.
  device->RefusedPermissions.clear();
  wait(3.2f);
  EXPECT_EQ(Scene(), "FirstLoadingPerfomance");
  EXPECT_THAT(device->Popups, testing::SizeIs(2));

  // The second scene ends the watch.
  Consent();
  Start();
  // More than the 10 seconds after which the watch stepped in above; if it were still running, it
  // could interfere with the main scene.
  RunSeconds(12);
  EXPECT_EQ(Scene(), "FirstLoadingMain");
}

}  // namespace
