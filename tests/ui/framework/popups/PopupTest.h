/*
 * Prepares what the popup tests share: a landscape screen, English texts, two small scenes and the
 * popup manager, which is destroyed again after each test. Tests open popups through the manager,
 * collect the results that listeners write to one list, and ask the static checks whether a popup
 * is shown or the screen is free.
 */
#pragma once

#include "engine/localisation/Localisation.h"
#include "engine/scenes/Scenes.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"
#include "ui/framework/popups/PopupManager.h"

namespace GameUI {

// A scene with a window blocker, and the popup service with the game's own templates.
class PopupTest : public test::EngineTest {
 protected:
  PopupTest() {
    GameLayers::SetUp();
    engine::App::SetScreen(1280, 720);
    engine::Localisation::SetLanguage("English");
    WriteAsset("Scenes/Battle.scene", R"({"roots": []})");
    WriteAsset("Scenes/Windows.scene", R"({"roots": [{"name": "Windows",
      "components": [{"type": "GameUI.WindowsManager", "fields": {"_blockerObj": {"ref": "Blocker"}}}],
      "children": [{"name": "Blocker", "active": false}]}]})");
    engine::Scenes::Load("Windows");
    Run();
    // Asked for here so that the frames below run with the manager in place.
    Manager();
    Run(3);
  }
  // The body runs before _heard is destroyed, so popups that close now can still reach their
  // listeners, which hold this fixture.
  ~PopupTest() override { engine::DestroyNow(engine::Ref<engine::Managed>(Manager().Owner())); }

  static PopupManager& Manager() { return *PopupManager::Instance(); }
  static bool IsShown(const engine::Ref<PopupInfo>& popup) { return popup && popup->Owner().ActiveInHierarchy(); }

  // Every listener appends "name:result".
  void Listen(const engine::Ref<PopupInfo>& popup, const std::string& name) {
    popup->AddDestroyEventListener(
        [this, name](const std::string& result, const std::any&) { _heard.push_back(name + ":" + result); });
  }
  std::vector<std::string> TakeHeard() { return std::exchange(_heard, {}); }

  // What the player's input depends on.
  static bool IsWindowBlocked() {
    // Without a Windows object, as in the Battle scene, nothing counts as blocked.
    const engine::Ref<engine::Object> windows = engine::Object::FindByName("Windows");
    return windows && windows->Child("Blocker")->ActiveSelf();
  }
  static void ExpectFree() {
    const engine::Object& root = Manager().Owner();
    EXPECT_FALSE(Manager().IsAnyPopupOpen());
    EXPECT_FALSE(IsWindowBlocked());
    // Takes the first component by position, so the order of components in the manager's template
    // matters.
    EXPECT_FALSE(root.Child("Camera")->Components()[0]->Enabled());
    EXPECT_FALSE(root.Child("Layers/Background/Shade")->Components()[0]->Enabled());
    for (const char* layer : {"Layers/Low", "Layers/Normal", "Layers/Critical"}) {
      EXPECT_FALSE(root.Child(layer)->ActiveSelf()) << layer;
    }
  }

 private:
  std::vector<std::string> _heard;
};

}  // namespace GameUI
