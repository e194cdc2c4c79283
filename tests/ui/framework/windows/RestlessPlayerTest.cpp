/*
 * Plays the menu at random and checks after each minute of game time that it can still be used. A
 * step draws one action, such as a touch, a popup or a change of window, and then lets frames run;
 * handlers of popups and windows may start further changes. After the minute Calm stops these
 * handlers, returns to the menu and closes the popups through their buttons, and ExpectUsable then
 * goes from the lobby to the shop and back. The draws come from dice seeded with the test
 * parameter.
 */
#include <cstdlib>

#include "engine/core/Random.h"
#include "engine/services/DesktopDevice.h"
#include "engine/ui/Button.h"
#include "tests/support/Dice.h"
#include "tests/support/galleries/Galleries.h"
#include "tests/ui/framework/windows/MenuTest.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PromptPopup.h"
#include "ui/framework/popups/WaitingPopup.h"
#include "ui/framework/windows/GameWindowsManager.h"
#include "ui/menu/CustomLanguageManager.h"
#include "ui/shop/bank/ShopTabItemViews.h"

namespace GameUI {

using engine::App;
using engine::InputQueue;
using engine::Ref;
using engine::Vec2;
using Popups::WaitingPopup;

namespace {

// Presses whatever there is, at any moment, while the game opens popups, changes scenes and goes to the background.
//
// Ten minutes of the game for each of some seeds. An hour of one:
//   MINUTES=60 build/debug/tests --gtest_filter='*RestlessPlayer*/3'
class RestlessPlayerTest : public MenuTest, public testing::WithParamInterface<int>, protected test::Dice {
 protected:
  RestlessPlayerTest() : Dice(GetParam()) {
    test::UseGalleries();
    // Asked to close the game, this phone takes its time.
    engine::NativeBridge::Use<engine::DesktopDevice>()->Activity->On(
        "closeApp", [](const engine::NativeArguments&) { return engine::NativeValue(); });
  }

  // ---- what the player does

  Vec2 SomePlace() {
    const std::vector<Ref<engine::TouchArea>> areas = engine::Object::FindAll<engine::TouchArea>();
    // One place in five is anywhere on the screen, the others are the middle of a touch area.
    // Without areas there is nothing to index, so the whole screen serves then too.
    if (areas.empty() || Chance(0.2)) {
      return {static_cast<float>(Any(App::ScreenWidth())), static_cast<float>(Any(App::ScreenHeight()))};
    }
    return PixelOf(areas[static_cast<std::size_t>(Any(static_cast<int>(areas.size())))]->WorldBounds().Centre);
  }
  // Nobody has logged in, so the ways that need a player are closed.
  static void CloseWays() {
    // Part dereferences the manager, which a scene may lack, and the paths below belong to the
    // menu.
    if (WindowsManager::Instance() && engine::Scenes::Active().Name() == "Menu") {
      for (const Ref<engine::Button>& button : Part("Lobby")->GetAllInDescendants<engine::Button>(true)) {
        button->SetEnabled(button->Owner().Name() == "Shop");
      }
      Part("Shop")->GetInDescendants<Shop::FreeGoldItemView>(true)->GetInDescendants<engine::Button>(true)->SetEnabled(
          false);
    }
  }
  void Press() {
    CloseWays();
    // A finger that an earlier press left on the screen can be drawn again, so the same number may
    // go down twice in a row.
    const int finger = 1 + Any(2);
    const Vec2 from = SomePlace();
    InputQueue::FingerDown(finger, from);
    if (Chance(0.2)) {
      Wait();
      InputQueue::FingerMoved(finger, SomePlace());
      Wait();
    }
    // The second chance is drawn only if the first fails: of 100 presses about 5 are cancelled, 90
    // are lifted and 5 leave the finger down.
    if (Chance(0.05)) {
      InputQueue::FingerCancelled(finger);
    } else if (Chance(0.95)) {  // else it stays on the screen
      // The finger goes up where it came down, even if it has moved in between.
      InputQueue::FingerUp(finger, from);
    }
  }
  void PressBackKey() {
    InputQueue::SetKey(engine::Key::Escape, true);
    Run();
    InputQueue::SetKey(engine::Key::Escape, false);
  }
  void Wait() {
    // Nine waits in ten last from 0.02 to 0.4 seconds.
    const float seconds = Chance(0.1) ? OneOf({0.0f, 0.33f, 3.0f}) : 0.02f * static_cast<float>(1 + Any(20));
    // No frame is longer than 0.1 seconds: 0.33 is run as three frames of 0.1 and one of about
    // 0.03. Because of the >= a wait of zero still runs one frame, of no length.
    for (float left = seconds; left >= 0; left -= 0.1f) {
      engine::Time::Test::RunFrame(std::min(left, 0.1f));
      _seconds += std::min(left, 0.1f);
    }
  }

  // ---- what happens meanwhile

  void OpenPopup() {
    PopupManager& popups = *PopupManager::Instance();
    Ref<PopupInfo> popup;
    switch (Any(10)) {
      case 0:
        popup = popups.ShowErrorPopup();
        popup.Cast<Popups::GameErrorPopup>()->FilltWithText("Error", "Text", Chance(0.5));
        break;
      case 1:
        // The condition holds for zero to four seconds of _seconds, which only Wait moves on.
        popup = WaitingPopup::ShowPopupWhile([this, end = _seconds + Any(5)] { return _seconds < end; }, 4);
        break;
      case 2:
        // In another scene this draw opens nothing and popup stays empty.
        if (engine::Scenes::Active().Name() == "Menu") {  // it leads to the shop
          popup = popups.ShowNoMoneyPopup(OneOf({ShopCost::Currency::VCur, ShopCost::Currency::RCur}), false);
        }
        break;
      case 3:
        popups.ShowPurchaseConfirmationPopup("Item", ShopCost(0, 10), ItemRarityType::Rare, Chance(0.5), nullptr);
        break;
      case 4:
        popups.ShowConnectSwitchAccountPopup("Name", 5, nullptr, {});
        break;
      case 5:
        popups.ShowDisconnectAccountPopup(nullptr);
        break;
      default:
        popup =
            popups.ShowPopup(OneOf({PopupType::InfoPopup, PopupType::PromptPopup, PopupType::LeaveBattlePopup}),
                             OneOf({PopupPriority::Low, PopupPriority::Normal, PopupPriority::Critical}), Chance(0.5));
    }
    // Cases 3 to 5 do not keep their popup, so the listener can only go to the others. It makes a
    // change start while a popup is being destroyed.
    if (popup && Chance(0.2)) {
      popup->AddDestroyEventListener([this](const std::string&, const std::any&) { ChangeSomething(); });
    }
  }
  void ClosePopup() {
    const Ref<PopupInfo> popup = PopupManager::Instance()->GetCurrentPopup(
        OneOf({PopupPriority::Low, PopupPriority::Normal, PopupPriority::Critical}));
    if (popup) {
      popup->Destroy();
    }
  }
  void ChangeWindow() {
    const Ref<WindowsManager> windows = WindowsManager::Instance();
    if (!windows) {
      return;
    }
    // With a GameWindowsManager only Settings is asked for, otherwise one of five types, which may
    // also be the window already shown.
    const WindowType type = windows.As<GameWindowsManager>()
                                ? WindowType::Settings
                                : OneOf({WindowType::Lobby, WindowType::Settings, WindowType::PlayerInfo,
                                         WindowType::Shop, WindowType::SellBlueprints});
    switch (Any(5)) {
      case 0:
        windows->ShowInstantly(type);
        break;
      case 1:
        windows->ShowPrevWindow();
        break;
      case 2:
        windows->ShowPrevWindowInstantly();
        break;
      default:
        // The callback may ask for another change while this one is still being carried out.
        windows->Show(type, [this](const Ref<WindowBase>&) {
          if (Chance(0.2)) {
            ChangeSomething();
          }
        });
    }
  }
  // Menu is listed three times out of six, so about half of the loads return to it.
  void ChangeScene() { engine::Scenes::Load(OneOf({"Menu", "Menu", "Menu", "Port", "Popups", "Widgets"})); }
  void GoToBackground() {
    App::SetFocused(false);
    // In three cases of ten the game loses the focus without being paused.
    App::SetPaused(Chance(0.7));
    Wait();
    App::SetPaused(false);
    App::SetFocused(true);
  }
  // A part of the screen is switched off for a moment.
  void Deactivate() {
    const char* const path = OneOf({"", "MainMenuHead", "Background"});
    const Ref<WindowsManager> windows = WindowsManager::Instance();
    // An empty path takes the manager's own object, and with it all that lies below. Without a
    // manager Part must not be called. A part that is already off is left alone, or it would be
    // switched on at the end.
    if (const ObjectRef object = !windows     ? nullptr
                                 : *path == 0 ? ObjectRef(windows->Owner())
                                              : Part(path);
        object && object->ActiveSelf()) {
      object->SetActive(false);
      Wait();
      // Frames have run since, and if the object was destroyed in them the reference is empty.
      if (object) {
        object->SetActive(true);
      }
    }
  }
  // Also out of the handlers of popups and windows.
  void ChangeSomething() {
    // Listeners added earlier still fire while Calm closes the popups, and without this check they
    // would open new ones.
    if (!_isCalm) {
      // The chances are 60 percent for a popup, 0.4 * 0.8 = 32 percent for a window and 8 percent
      // for a scene.
      Chance(0.6) ? OpenPopup() : Chance(0.8) ? ChangeWindow() : ChangeScene();
    }
  }

  void DoSomething() {
    // The bounds add up: 60 in 100 are presses, 10 the back key, 10 new popups, 5 a closed popup,
    // 5 a change of window, and the last five kinds get 2 each.
    const int chance = Any(100);
    if (chance < 60) {
      Press();
    } else if (chance < 70) {
      PressBackKey();
    } else if (chance < 80) {
      OpenPopup();
    } else if (chance < 85) {
      ClosePopup();
    } else if (chance < 90) {
      ChangeWindow();
    } else if (chance < 92) {
      ChangeScene();
    } else if (chance < 94) {
      GoToBackground();
    } else if (chance < 96) {
      Deactivate();
    } else if (chance < 98) {
      const bool upright = Chance(0.3);
      App::SetScreen(upright ? 720 : 1280, upright ? 1280 : 720);
    } else {
      CustomLanguageManager::SetCurrentLanguage(OneOf({"English", "Russian"}));
    }
  }

  // ---- and what must hold whenever they stop

  void Calm() {
    // Comes first, as the frames and taps below can run handlers that would otherwise go on
    // changing things.
    _isCalm = true;
    // Lifts the fingers that Press has left on the screen.
    InputQueue::ReleaseAll();
    App::SetScreen(1280, 720);
    Run(2);
    if (engine::Scenes::Active().Name() != "Menu") {
      engine::Scenes::Load("Menu");
    }
    RunSeconds(5);  // waits and fades end by themselves
    // A player can close what is left.
    const PopupManager& popups = *PopupManager::Instance();
    // The limit keeps a popup that cannot be closed from hanging the test; the expectation below
    // then fails instead.
    for (int i = 0; i < 300 && popups.IsAnyPopupOpen(); ++i) {
      PressTopButton();
    }
    EXPECT_FALSE(popups.IsAnyPopupOpen());
    EXPECT_THAT(popups.Owner().GetAllInDescendants<PopupInfo>(true), testing::IsEmpty());
    TapAt({640, 2});  // closes a hover
  }
  // Taps any active button of the popups, not a certain one, so Calm may need several calls to
  // close a popup.
  void PressTopButton() {
    const std::vector<Ref<engine::Button>> buttons =
        PopupManager::Instance()->Owner().GetAllInDescendants<engine::Button>();
    std::vector<Vec2> places;
    for (const Ref<engine::Button>& button : buttons) {
      if (button->Owner().ActiveInHierarchy()) {
        places.push_back(PixelOf(button->Get<engine::Widget>()->WorldCentre()));
      }
    }
    if (places.empty()) {
      RunSeconds(1);  // it only keeps the player waiting
    } else {
      TapAt(places[static_cast<std::size_t>(Any(static_cast<int>(places.size())))]);
    }
  }
  void ExpectUsable() {
    EXPECT_EQ(GlobalUIFader::Instance().Value(), 0);
    EXPECT_FALSE(Part("Blocker")->ActiveSelf());
    // Active dereferences the window, so a missing one has to end the check here. This leaves only
    // the method, and the loop of the test then stops at HasFailure.
    ASSERT_TRUE(Windows().ActiveWindow());
    for (int i = 0; i < 2 && Active() != WindowType::Lobby; ++i) {
      Tap("MainMenuHead/Right/Home");  // the first tap may close a side menu
    }
    EXPECT_EQ(Active(), WindowType::Lobby);
    Tap("Lobby/Places/Shop");
    EXPECT_EQ(Active(), WindowType::Shop);
    PressBack();
    EXPECT_EQ(Active(), WindowType::Lobby);
    // An empty list passes too. Taking the errors also empties the list, so the next minute
    // answers only for its own.
    EXPECT_THAT(TakeErrors(),
                testing::Each(testing::ContainsRegex("Lobby will be shown instead!|LeaveRoomByUser|userID is 0")));
  }

  // Game time run by Wait. Frames from Run and RunSeconds are not counted.
  float _seconds = 0;
  bool _isCalm = false;
};

TEST_P(RestlessPlayerTest, NeverBlocksTheMenu) {
  const char* const minutes = std::getenv("MINUTES");
  // Ten minutes unless MINUTES says otherwise; a text that is no number gives 0 and plays nothing.
  // The first failed minute is the last one played.
  for (int i = 0; i < (minutes == nullptr ? 10 : std::atoi(minutes)) && !HasFailure(); ++i) {
    // The end is fixed once, and the Wait after each action brings _seconds towards it, so a
    // minute may run over by one action.
    for (const float end = _seconds + 60; _seconds < end;) {
      DoSomething();
      Wait();
    }
    SCOPED_TRACE("minute " + std::to_string(i));
    Calm();
    ExpectUsable();
    _isCalm = false;
  }
}
// Range leaves out its end, so the seeds are 1 to 4. The test names count from 0, which makes the
// one ending in /3 run with seed 4.
INSTANTIATE_TEST_SUITE_P(Seeds, RestlessPlayerTest, testing::Range(1, 5));

}  // namespace

}  // namespace GameUI
