/*
 * Loads the menu scene on a 1280 by 720 screen and lets tests work it through touches and the back
 * key instead of calls to the windows. A path is looked up below the object that owns the windows
 * manager, turned into a pixel and tapped, and then a second of frames runs to give the menu time
 * to react. The helpers for windows and paths dereference the manager, so they need a loaded scene
 * that has one.
 */
#pragma once

#include "engine/input/Input.h"
#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Touch.h"
#include "engine/ui/Widget.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "ui/framework/popups/GlobalUIFader.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace GameUI {

// The game's own menu, used with a finger and the back key.
class MenuTest : public test::EngineTest {
 protected:
  using ObjectRef = engine::Ref<engine::Object>;

  MenuTest() {
    GameLayers::SetUp();
    engine::App::SetScreen(1280, 720);
    engine::Assets::SetRoots({"content"});
    engine::Localisation::SetLanguage("English");
    engine::Scenes::Load("Menu");
    RunSeconds(1);
    TakeErrors();
  }
  ~MenuTest() override {
    engine::DestroyNow(engine::Ref<engine::Managed>(GlobalUIFader::Instance().Owner()));
    if (PopupManager::HasInstance()) {
      engine::DestroyNow(engine::Ref<engine::Managed>(PopupManager::Instance()->Owner()));
    }
  }

  // Nobody has logged in, which the lobby complains of.
  std::vector<std::string> TakeErrors() {
    std::vector<std::string> errors = EngineTest::TakeErrors();
    std::erase_if(errors, [](const std::string& error) { return error.starts_with("[LobbyWindow.FillUpgrade"); });
    return errors;
  }
  static WindowsManager& Windows() { return *WindowsManager::Instance(); }
  static WindowType Active() { return Windows().ActiveWindow()->Type(); }
  static ObjectRef Part(const std::string& path) { return test::Below(Windows().Owner(), path); }
  // Every camera of the interface is two units high.
  static engine::Vec2 PixelOf(const engine::Vec3& place) {
    const float half = static_cast<float>(engine::App::ScreenHeight()) / 2;
    // Half the height is the scale both ways: at 1280 by 720 the place (1, 0.5) becomes (640 +
    // 360, 360 + 180), the pixel (1000, 540).
    return {static_cast<float>(engine::App::ScreenWidth()) / 2 + place.x * half, half + place.y * half};
  }

  void Tap(const std::string& path) {
    const ObjectRef object = Part(path);
    ASSERT_TRUE(object) << path;
    // PixelOf takes zero as the middle of the screen, so the position of the root is taken off
    // first.
    TapAt(PixelOf(object->Get<engine::Widget>()->WorldCentre() - object->Root()->Position()));
  }
  void TapAt(const engine::Vec2& pixel) {
    engine::Touches::Down(1, pixel);
    engine::Touches::Up(1, pixel);
    RunSeconds(1);
  }
  void PressBack() {
    engine::InputQueue::SetKey(engine::Key::Escape, true);
    Run();
    engine::InputQueue::SetKey(engine::Key::Escape, false);
    RunSeconds(1);
  }
};

}  // namespace GameUI
