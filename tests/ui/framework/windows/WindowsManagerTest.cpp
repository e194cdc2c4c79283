/*
 * Drives the windows managers over a tiny scene of three windows and a blocker, and checks which
 * window is shown, in what order hooks and events run, and that the screen ends up clear. The
 * windows write their hooks into the shared list heard, which a test reads and empties through
 * TakeHeard. Show changes windows behind the fader over several frames, so tests let time pass
 * before they check, while ShowInstantly is done when it returns. The last tests use
 * GameWindowsManager, which shows copies of the windows.
 */
#include <random>

#include "engine/scenes/Scenes.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/GameWindowsManager.h"
#include "ui/framework/windows/MainMenuHead.h"

namespace GameUI {

using engine::Ref;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Shared by all the tests here, so the fixture empties it once the scene is set up.
std::vector<std::string> heard;
std::vector<std::string> TakeHeard() {
  // Leaves the list empty, so each call returns only what came since the one before.
  return std::exchange(heard, {});
}

// Tells when its hooks run.
class LoudWindow : public WindowBase {
 public:
  void OnShowFadingIsDone() override { Say("faded"); }

 protected:
  void OnEnabled() override { Say("on"); }
  void OnDisabled() override { Say("off"); }

 private:
  // The type comes from the field _type in the scene, so one class serves for all three windows
  // and writes lines such as "Shop on".
  void Say(const std::string& what) { heard.push_back(NameOf(Type()) + " " + what); }

  COMPONENT(LoudWindow, WindowBase)
  FIELDS()
};
REGISTER(LoudWindow)

class WindowsTest : public test::EngineTest {
 protected:
  explicit WindowsTest(const std::string& managerClass = "WindowsManager", const std::string& scene = "Menu") {
    GameLayers::SetUp();
    engine::App::SetScreen(1280, 720);
    // An empty scene, there to be loaded when a test wants the windows gone.
    WriteAsset("Scenes/Loading.scene", R"({"roots": []})");
    // The windows and the blocker start inactive, so nothing is shown until a test asks for it.
    // The refs are the names of the children below, and Lobby is first in the list, which the
    // error text about a missing window repeats.
    WriteAsset("Scenes/" + scene + ".scene", R"({"roots": [{"name": "Windows", "components": [{"type": "GameUI.)" +
                                                 managerClass + R"(", "fields": {"_blockerObj": {"ref": "Blocker"},
        "_windows": [{"ref": "Lobby"}, {"ref": "Shop"}, {"ref": "Settings"}]}}],
      "children": [
        {"name": "Blocker", "active": false},
        {"name": "Lobby", "active": false, "components": [{"type": "LoudWindow", "fields": {"_type": "Lobby"}}]},
        {"name": "Shop", "active": false, "components": [{"type": "LoudWindow", "fields": {"_type": "Shop"}}]},
        {"name": "Settings", "active": false, "components": [{"type": "LoudWindow", "fields": {"_type": "Settings"}}]}
      ]}]})");
    engine::Scenes::Load(scene);
    Run();
    // Both are asked for here so that they exist before the test begins. What their first frames
    // log or say is then thrown away.
    GlobalUIFader::Instance();
    PopupManager::Instance();
    Run(3);
    TakeLog();
    TakeHeard();
  }
  ~WindowsTest() override {
    // Destroyed by hand, so that a half-done fade or an open popup does not reach the next test.
    engine::DestroyNow(Ref<engine::Managed>(GlobalUIFader::Instance().Owner()));
    engine::DestroyNow(Ref<engine::Managed>(PopupManager::Instance()->Owner()));
  }

  static WindowsManager& Windows() { return *WindowsManager::Instance(); }
  static bool IsBlocked() { return Windows().Owner().Child("Blocker")->ActiveSelf(); }
  // None stands for no active window, which is what the battle tests expect after the last step
  // back.
  static WindowType Active() { return Windows().ActiveWindow() ? Windows().ActiveWindow()->Type() : WindowType::None; }
  // Longer than a whole change takes, with the fade out and the fade in.
  void FinishFades() { RunSeconds(1.2f); }
  void ExpectUsable() {
    FinishFades();
    EXPECT_EQ(GlobalUIFader::Instance().Value(), 0);
    EXPECT_FALSE(IsBlocked());
  }
};

class WindowsManagerTest : public WindowsTest {};

TEST_F(WindowsManagerTest, ShowsOneWindowAtATimeAndRemembersTheWay) {
  Windows().OnWindowOpened.Add(
      &Windows(), "opened", [](const Ref<WindowBase>& window) { heard.push_back("opened " + NameOf(window->Type())); });
  Windows().OnWindowClosed.Add(&Windows(), "closed", [](WindowType type, const std::string& result) {
    heard.push_back("closed " + NameOf(type) + " " + result);
  });
  const Ref<WindowBase> lobby = Windows().ShowInstantly(WindowType::Lobby);
  EXPECT_THAT(TakeHeard(), ElementsAre("Lobby on", "opened Lobby"));
  // The result goes out with the closed event. A window that sets none reports
  // DefaultClosingResult, as the shop does below.
  lobby->SetClosingResult("Left");
  Windows().ShowInstantly(WindowType::Shop);
  EXPECT_THAT(TakeHeard(), ElementsAre("Lobby off", "closed Lobby Left", "Shop on", "opened Shop"));
  Windows().ShowInstantly(WindowType::Shop);  // again, without a new step on the way back
  EXPECT_THAT(TakeHeard(), ElementsAre("Shop off", "closed Shop DefaultClosingResult", "Shop on", "opened Shop"));
  EXPECT_EQ(Windows().PeekPrevWindow(), lobby);

  // The shop is left without becoming a step on the way back, so the lobby is still the previous
  // window.
  Windows().ShowInstantlyWithoutAddingToStack(WindowType::Settings);
  TakeHeard();
  EXPECT_EQ(Windows().ShowPrevWindowInstantly(), lobby);  // past the shop, and without events
  EXPECT_THAT(TakeHeard(), ElementsAre("Settings off", "Lobby on"));
  // The way back is empty now: null is returned and the lobby stays.
  EXPECT_EQ(Windows().ShowPrevWindowInstantly(), nullptr);
  EXPECT_EQ(Active(), WindowType::Lobby);
}

TEST_F(WindowsManagerTest, ChangesBehindTheFader) {
  const Ref<WindowBase> shop =
      Windows().Show(WindowType::Shop, [](const Ref<WindowBase>& window) { heard.push_back(window->Name()); });
  EXPECT_EQ(shop->Type(), WindowType::Shop);
  // The blocker is up from the moment of the call, before the fader covers anything.
  EXPECT_TRUE(IsBlocked());
  // The change falls between 0.15 and 0.25 seconds: nothing is heard at the first check, and
  // everything at the second.
  RunSeconds(0.15f);
  EXPECT_THAT(TakeHeard(), IsEmpty());
  RunSeconds(0.1f);
  // The window is enabled first, then the callback gets it, and the hook for the end of the fade
  // comes last.
  EXPECT_THAT(TakeHeard(), ElementsAre("Shop on", "Shop", "Shop faded"));
  // The screen is still clearing, and touches stay blocked until that is over.
  EXPECT_TRUE(IsBlocked());
  ExpectUsable();
}

TEST_F(WindowsManagerTest, GoingBackEndsInTheLobby) {
  // Leaves Settings active with the lobby and the shop behind it, so two steps back lead to the
  // shop and then to the lobby.
  for (const WindowType type : {WindowType::Lobby, WindowType::Shop, WindowType::Settings}) {
    Windows().ShowInstantly(type);
  }
  for (const WindowType type : {WindowType::Shop, WindowType::Lobby}) {
    Windows().ShowPrevWindow();
    FinishFades();
    EXPECT_EQ(Active(), type);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
  // No step is left, so the lobby is shown again and an error is logged.
  Windows().ShowPrevWindow();
  EXPECT_THAT(TakeErrors(), ElementsAre("[WindowsManager.ShowPrevWindow] Can't show prev windows because it`s null. "
                                        "Lobby will be shown instead!"));
  ExpectUsable();
  EXPECT_EQ(Active(), WindowType::Lobby);
  // The forced return to the lobby has not added a step of its own.
  EXPECT_EQ(Windows().PeekPrevWindow(), nullptr);
}

// Whatever happens to the fade, the right window is there in the end, the screen is clear and takes touches.
TEST_F(WindowsManagerTest, OutlivesWhatHappensToItsFade) {
  // Interfere is run while the fade towards the shop is under way, and Shown is the window
  // expected in the end.
  struct Case {
    const char* Name;
    std::function<void()> Interfere;
    WindowType Shown;
  };
  // A new change replaces the waiting one, and an early Unfade still lets the shop come. If the
  // cover is dropped or taken over, the change is lost and the lobby stays. An instant change does
  // not cancel the waiting one, so the shop follows it.
  const Case cases[] = {
      {"replaced by the next change", [] { Windows().Show(WindowType::Settings); }, WindowType::Settings},
      {"finished early", [] { GlobalUIFader::Instance().Unfade(); }, WindowType::Shop},
      {"dropped", [] { GlobalUIFader::Instance().SetForceValue(0); }, WindowType::Lobby},
      {"covered for somebody else, who forgets it", [] { GlobalUIFader::Instance().Fade(); }, WindowType::Lobby},
      {"a change at once in between", [] { Windows().ShowInstantly(WindowType::Settings); }, WindowType::Shop},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    Windows().ShowInstantly(WindowType::Lobby);
    Windows().Show(WindowType::Shop);
    // Still before the change: were the shop already shown, the cases that expect the lobby would
    // fail.
    RunSeconds(0.2f);
    test.Interfere();
    RunSeconds(8);  // a forgotten cover goes by itself
    EXPECT_EQ(Active(), test.Shown);
    ExpectUsable();
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WindowsManagerTest, AChangeFromWithinAChangeWins) {
  // The callback runs with the shop already in place, so the second change starts from there and
  // the shop becomes a step on the way back.
  Windows().Show(WindowType::Shop, [](const Ref<WindowBase>&) { Windows().Show(WindowType::Settings); });
  FinishFades();
  EXPECT_EQ(Active(), WindowType::Settings);
  ExpectUsable();
  EXPECT_EQ(Windows().PeekPrevWindow()->Type(), WindowType::Shop);
}

TEST_F(WindowsManagerTest, AFailureLeavesTheScreenUsable) {
  // An exception from the callback is logged and not passed on. The shop is already shown by then,
  // and the fade must still end and free the screen.
  Windows().Show(WindowType::Shop, [](const Ref<WindowBase>&) { throw engine::InvalidOperation("broken"); });
  FinishFades();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
  EXPECT_EQ(Active(), WindowType::Shop);
  ExpectUsable();

  // An unknown type, in contrast, throws straight to the caller. It must do so without leaving the
  // blocker up or touching the window shown.
  try {
    Windows().Show(WindowType::Medals);
    FAIL();
  } catch (const engine::InvalidOperation& error) {
    EXPECT_EQ(error.Message(),
              "Window with type Medals does not exist. UserID=0, scene=Menu, count=3, first w=[WindowBase] Type=Lobby. "
              "Has default user kit backup?=False");
  }
  EXPECT_EQ(Active(), WindowType::Shop);
  ExpectUsable();
}

TEST_F(WindowsManagerTest, StaysBlockedWhileAPopupIsOpenOrAChangeUnderWay) {
  Windows().Show(WindowType::Shop,
                 [](const Ref<WindowBase>&) { PopupManager::Instance()->ShowPopup(PopupType::InfoPopup); });
  FinishFades();
  // The fades are over, but the popup opened by the callback keeps the blocker up.
  EXPECT_TRUE(IsBlocked());
  Windows().Show(WindowType::Lobby);
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  // The popup is gone, yet the change to the lobby has only begun, and that alone is enough to
  // block.
  EXPECT_TRUE(IsBlocked());
  ExpectUsable();

  // Asks for the blocker to stay up after the change, until Block(false) takes it away.
  Windows().ShowAndBlock(WindowType::Settings, true, MainMenuHead::ViewState::NotInited);
  FinishFades();
  EXPECT_TRUE(IsBlocked());
  Windows().Block(false);
  EXPECT_FALSE(IsBlocked());
}

TEST_F(WindowsManagerTest, WhatIsAskedOfTheBlockerDuringAChangeHoldsAfterIt) {
  Windows().ShowAndBlock(WindowType::Settings, true, MainMenuHead::ViewState::NotInited);
  // Has no effect on the running change, but replaces the earlier wish, so the screen is free once
  // the change ends.
  Windows().Block(false);
  EXPECT_TRUE(IsBlocked());
  FinishFades();
  EXPECT_FALSE(IsBlocked());
}

TEST_F(WindowsManagerTest, ASceneMayCloseUnderAChange) {
  Windows().Show(WindowType::Shop);
  // The manager goes with its scene while the change still waits behind the fader. The fader lives
  // on and has to clear without it.
  engine::Scenes::Load("Loading");
  FinishFades();
  EXPECT_EQ(WindowsManager::Instance(), nullptr);
  EXPECT_EQ(GlobalUIFader::Instance().Value(), 0);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// Players press whatever they can.
TEST_F(WindowsManagerTest, EndsUsableAfterRandomChanges) {
  // The fixed seed gives the same sequence on each run, so a failure can be repeated.
  std::mt19937 random(7);
  const auto pick = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  static constexpr WindowType TYPES[] = {WindowType::Lobby, WindowType::Shop, WindowType::Settings};
  for (int i = 0; i < 1500; ++i) {
    const WindowType type = TYPES[pick(3)];
    switch (pick(8)) {
      case 0:
        Windows().ShowPrevWindow();
        break;
      case 1:
        Windows().ShowInstantly(type);
        break;
      case 2:
        GlobalUIFader::Instance().Unfade();
        break;
      case 3:
        // Jumps to 0 or 1 without a fade, and then starts to clear from there.
        GlobalUIFader::Instance().SetForceValue(static_cast<float>(pick(2)));
        GlobalUIFader::Instance().Unfade();
        break;
      case 4:
        PopupManager::Instance()->ShowPopup(PopupType::InfoPopup, PopupPriority::Low);
        break;
      case 5:
        PopupManager::Instance()->DestroyAllPopupsInAllLayers();
        break;
      default:
        Windows().Show(type);
    }
    // From 0 to 29 frames, so the next action often lands in the middle of a fade.
    Run(pick(30));
    int shown = 0;
    for (const char* name : {"Lobby", "Shop", "Settings"}) {
      shown += Windows().Owner().Child(name)->ActiveSelf() ? 1 : 0;
    }
    // Holds in the middle of a change too. No window at all is allowed, two at once are not.
    ASSERT_LE(shown, 1);
  }
  // An open popup would keep the blocker up, so they must go before the last check.
  PopupManager::Instance()->DestroyAllPopupsInAllLayers();
  ExpectUsable();
}

// ---- over a battle

class GameWindowsManagerTest : public WindowsTest {
 protected:
  GameWindowsManagerTest() : WindowsTest("GameWindowsManager", "Port") {}
  static GameWindowsManager& Game() { return *WindowsManager::Instance().Cast<GameWindowsManager>(); }
  // The templates and the blocker stay.
  static int Copies() { return Game().Owner().ChildCount() - 4; }
};

TEST_F(GameWindowsManagerTest, ShowsCopiesAndLeadsBackToTheBattle) {
  const Ref<WindowBase> first = Game().ShowInstantly(WindowType::Settings);
  EXPECT_EQ(first->Name(), "Settings(Clone)");
  Game().ShowInstantly(WindowType::Shop);
  Run();
  // The first copy has been destroyed, which makes the reference to it empty.
  EXPECT_EQ(first, nullptr);
  EXPECT_EQ(Copies(), 1);
  // There is no previous window to peek at, as its copy is gone, yet the step is remembered:
  // ShowPrevWindow below brings Settings back.
  EXPECT_EQ(Game().PeekPrevWindow(), nullptr);

  EXPECT_EQ(Game().ShowPrevWindow()->Type(), WindowType::Settings);
  FinishFades();
  EXPECT_EQ(Active(), WindowType::Settings);
  // The last step back leads to no window, and the copy is gone after a single frame.
  EXPECT_EQ(Game().ShowPrevWindow(), nullptr);
  Run();
  EXPECT_EQ(Active(), WindowType::None);
  EXPECT_EQ(Copies(), 0);
}

TEST_F(GameWindowsManagerTest, ACopyThatNobodySawIsDestroyed) {
  Game().Show(WindowType::Shop);
  // The shop has been asked for but is not yet shown when Settings takes its place, so its copy
  // has to be cleaned up without ever having been active.
  RunSeconds(0.1f);
  Game().Show(WindowType::Settings);
  FinishFades();
  EXPECT_EQ(Copies(), 1);
  EXPECT_EQ(Active(), WindowType::Settings);
}

}  // namespace

}  // namespace GameUI
