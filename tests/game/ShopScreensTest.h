#pragma once

#include "client/play/Sight.h"
#include "economy/ShopManager.h"
#include "profile/LocalUser.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/menu/CustomLanguageManager.h"

namespace test {

// A player with money to spend.
class ShopScreensTest : public GameTest {
 protected:
  static constexpr int CREDITS = 30000;
  static constexpr int GOLD = 1000;

  explicit ShopScreensTest(std::vector<std::string> changes = {})
      : GameTest({.Changes = std::move(changes), .Newcomer = {.Level = 12, .Credits = CREDITS, .Gold = GOLD}}) {}

  static ShopManager& Shop() { return ShopManager::Instance(); }
  // As the server keeps him, and a restart would show him; this looks while the server stands still.
  server::Json Saved(const char* part) {
    const auto held = Server.Hold();
    return (*Server.TheWorld().Find(LocalUser::UserID()))[part];
  }
  void ExpectPurses(int credits, int gold) {
    EXPECT_EQ(std::pair(LocalUser::VCur(), LocalUser::RCur()), std::pair(credits, gold));
    EXPECT_EQ(Saved("info")["vcur"], credits);
    EXPECT_EQ(Saved("info")["rcur"], gold);
  }
  // The texts of all that are shown with this name, from left to right.
  static std::vector<std::string> ReadAll(std::string_view what) {
    std::vector<std::string> texts;
    for (const engine::Ref<engine::Object>& object : client::Sight::Matches(what)) {
      if (object->ActiveInHierarchy()) {
        texts.push_back(client::Sight::TextOf(*object));
      }
    }
    return texts;
  }
  // Of several with this name, counted from 0.
  void TapNth(std::string_view what, std::size_t index) {
    Player.WaitFor(what);
    Player.Wait(0.5f);
    auto all = client::Sight::Matches(what);
    std::erase_if(all, [](const auto& object) { return !object->ActiveInHierarchy(); });
    const engine::Vec2 pixel = client::Sight::PixelOf(*all.at(index)).value();
    Player.Tap(Format("{0},{1}", static_cast<int>(pixel.x), static_cast<int>(pixel.y)));
  }
  void CloseError() {
    Player.WaitFor("GameErrorPopup");
    GameUI::PopupManager::Instance()->DestroyAllPopupsInAllLayer(GameUI::PopupPriority::Critical);
  }
  // In both languages.
  void Screenshots(const std::string& name) {
    for (const char* language : {"Russian", "English"}) {
      if (std::getenv("SCREENSHOTS") != nullptr) {
        CustomLanguageManager::SetCurrentLanguage(language);
        Player.Wait(0.6f);
        Screenshot(name + "_" + language);
      }
    }
  }
};

}  // namespace test
