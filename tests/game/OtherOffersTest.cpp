/*
 * Launches the game with content lists from which some goods are removed, and walks through the
 * shop screens they feed. An emptied list must show its note and offer neither a name nor a
 * purchase, while the lists next to it go on selling.
 */
#include "tests/game/ShopScreensTest.h"
#include "tests/support/ChangedLists.h"

namespace {

using test::ChangedLists;

// Lists that sell no killstreaks, nothing to heal with, and no weapon of one type.
class OtherOffersTest : protected ChangedLists, public test::GameTest {
 protected:
  // ChangedLists has to stay the first base: bases are built in the order of declaration, and
  // GameTest needs Folder() for its options.
  OtherOffersTest()
      : ChangedLists({Empty("Supplies.txt", "killstreaks"),
                      Empty("Supplies.txt", "killstreak upgrades"),
                      Empty("Supplies.txt", "boosters"),
                      {"Weapons.txt", R"(\n\d+ +GG_.*)"},
                      {"Weapons.txt", R"(\n9 +1 +61 .*)"}}),
        GameTest({.Content = Folder(), .Newcomer = {.Level = 12, .Credits = 30000, .Gold = 1000}}) {}
  using ChangedLists::Folder;

  void ExpectNothingToBuy() {
    Player.Wait(1);
    EXPECT_TRUE(Player.Sees("Gui/txtNoOffers"));
    EXPECT_FALSE(Player.Sees("Actions/Buy"));
    EXPECT_FALSE(Player.Sees("About/Name"));
  }
};

TEST_F(OtherOffersTest, AnEmptyListSaysSoAndSellsNothing) {
  Allow("[Inventory");
  Launch();
  Player.Tap("Lobby/Equipment");
  Player.Tap("Kit/SecondKillstreak");
  ExpectNothingToBuy();
  Screenshots("no_killstreaks");
  Player.Tap("MainMenuHead/Back");
  Player.Tap("Kit/Booster");
  ExpectNothingToBuy();
  Player.Tap("Tabs/Explosive");
  Player.Wait(1);
  EXPECT_EQ(Player.Read("About/Name"), "APPLE");
  Player.Tap("MainMenuHead/Back");

  Player.Tap("Arms/Main");
  Player.Wait(2);
  EXPECT_EQ(Player.Read("About/Name"), "BADGER");
  Player.Tap("Tabs/Heavy");
  ExpectNothingToBuy();
  Screenshots("no_heavy_weapons");
  // From an empty tab to a full one: the goods and the button must come back.
  Player.Tap("Tabs/Shotguns");
  Player.Wait(3);
  EXPECT_EQ(Player.Read("About/Name"), "BOAR");
  EXPECT_TRUE(Player.Sees("Actions/Buy"));
}

}  // namespace
