/*
 * Gives tests a newcomer of level 12 with 30000 credits and 1000 gold, so that a test can state
 * the exact sums left after a purchase. The helpers compare the purse in the client and in the
 * saved profile, tap one of several objects that share a name, and clear an error popup away.
 */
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
  void ExpectPurses(int credits, int gold) {
    EXPECT_EQ(std::pair(LocalUser::VCur(), LocalUser::RCur()), std::pair(credits, gold));
    EXPECT_EQ(Saved("info")["vcur"], credits);
    EXPECT_EQ(Saved("info")["rcur"], gold);
  }
  // Of several with this name, counted from 0.
  void TapNth(std::string_view what, std::size_t index) {
    Player.WaitFor(what);
    Player.Wait(0.5f);
    auto all = client::Sight::Matches(what);
    // Hidden matches are dropped before counting, so the index covers only active objects; at()
    // throws when there are fewer.
    std::erase_if(all, [](const auto& object) { return !object->ActiveInHierarchy(); });
    TapAt(*all.at(index));
  }
  void CloseError() {
    Player.WaitFor("GameErrorPopup");
    GameUI::PopupManager::Instance()->DestroyAllPopupsInAllLayer(GameUI::PopupPriority::Critical);
  }
};

}  // namespace test
