/*
 * Buys upgrades through the popup the way a player would, then compares the texts shown, the items
 * owned and the purses. An account is equipped on the server, the client is launched, the popup is
 * opened for an item and its offer is tapped. A weapon is upgraded without a wait, while a
 * killstreak starts one, which BeginWait begins through the popup and EndWait cuts short on the
 * server and in the client. The prices, blueprints and times set in the fixture's constructor are
 * what the expected texts rest on, so the two must change together.
 */
#include "ui/shop/upgrades/UpgradePopup.h"

#include "data/catalogue/Supplies.h"
#include "data/catalogue/Weapon.h"
#include "data/catalogue/Wear.h"
#include "economy/ShopUpgradesManager.h"
#include "network/web/Ajax.h"
#include "tests/game/ShopScreensTest.h"

namespace {

using GameUI::Popups::UpgradePopup;
using testing::HasSubstr;
using testing::StartsWith;

class UpgradePopupTest : public test::ShopScreensTest {
 protected:
  // The 600 minutes come back as "Takes 10:00:00", and the 5 and 15 blueprints as the right-hand
  // numbers of "6/5" and "1/15". The dash leaves an offer that shows no price.
  UpgradePopupTest()
      : ShopScreensTest({"killstreak upgrades/*/minutes=600", "wear upgrades/*/price=50 fragments",
                         "weapon upgrades/5/price=-", "weapon upgrades/5/blueprint=1",
                         "weapon upgrades/5/blueprints=15", "weapon upgrades/4/blueprint=1",
                         "weapon upgrades/4/blueprints=5"}) {}

  void BeginWait(KillStreak& killstreak) {
    UpgradePopup::Open(killstreak);
    Player.Tap("Step/Offer/Buy");
    Player.WaitUntil([&] { return killstreak.Upgrade()->IsInProgress(); }, "the wait has begun");
  }
  // Until the better one is his.
  void EndWait(KillStreak& killstreak) {
    {
      // The hold ends with this block, so the server can answer again while the wait below runs.
      const auto held = Server.Hold();
      for (server::Json& each : (*Server.TheWorld().Find(LocalUser::UserID()))["inventory"]["ks"]) {
        if (each["id"] == killstreak.ItemID()) {
          // This moves the end on the server's side to its present moment. The client counts down
          // by itself and is shortened separately below, so that both take the wait for over.
          each["u_eD"] = Server.TheWorld().Now();
        }
      }
    }
    // The step is fetched once and kept, so that the condition asks about the same reward item for
    // as long as it is polled.
    const BaseUpgrade::Ref step = killstreak.Upgrade();
    step->SetDuration(Duration(1));
    Player.WaitUntil([&] { return step->RewardShopItem()->IsBuyed(); }, "it is upgraded", 60);
  }
};

TEST_F(UpgradePopupTest, AWeaponAndAWearAreUpgraded) {
  Server.Equip({.Level = 12, .Credits = CREDITS, .Gold = GOLD, .Weapons = {41, 71, 101}});
  Launch();
  const auto badger = ShopManager::Find(Shop().Weapons(), 41);
  // The next rank of 41 is 1041, as that of 71 is 1071 below. It is looked up before the purchase,
  // and the same object then turns into an owned one.
  const auto better = ShopManager::Find(Shop().Weapons(), 1041);
  UpgradePopup::Open(*badger);
  EXPECT_EQ(Player.Read("Step/Ranks"), "1 Rank 2");
  EXPECT_EQ(Player.Read("Changes/Power/Value"), Format("{0}", std::ceil(better->Power())));
  // Both powers are rounded up before they are subtracted. Powers of 10.2 and 12 would show as 11
  // and 12 with a difference of +1, not the 2 that rounding up 1.8 would give.
  EXPECT_EQ(Player.Read("Changes/Power/Difference"),
            Format("+{0}", std::ceil(better->Power()) - std::ceil(badger->Power())));
  EXPECT_FALSE(Player.Sees("Step/Delay"));
  Screenshots("upgrade_weapon");
  Player.Tap("Step/Offer/Buy");
  Player.WaitUntil([&] { return better->IsBuyed(); }, "the weapon is upgraded");
  ExpectPurses(CREDITS - 1750, GOLD);
  UpgradePopup::Open(*better);
  EXPECT_EQ(Player.Read("Changes/Ammo"), "Ammo 35/140 +5/20");
  Screenshots("upgrade_magazine");
  Player.Tap("UpgradePopup_Weapon/Close");

  // Another one takes blueprints beside its price.
  UpgradePopup::Open(*ShopManager::Find(Shop().Weapons(), 71));
  EXPECT_EQ(Player.Read("Step/Offer"), "Blueprints: 6/5 Upgrade 3 200");
  Screenshots("upgrade_both");
  Player.Tap("Step/Offer/Buy");
  Player.WaitUntil([&] { return ShopManager::Find(Shop().Weapons(), 1071)->IsBuyed(); }, "it is upgraded");
  // Both purchases add up: 1750 and 3200 make 4950 credits gone, and the gold is untouched.
  ExpectPurses(CREDITS - 1750 - 3200, GOLD);

  // Of the third one's he has too few.
  UpgradePopup::Open(*ShopManager::Find(Shop().Weapons(), 101));
  EXPECT_EQ(Player.Read("Step/Offer"), "Blueprints: 1/15 Upgrade");
  EXPECT_FALSE(client::Sight::Locate("Step/Offer/Buy"));
  Screenshots("upgrade_blueprints");
  Player.Tap("UpgradePopup_Weapon/Close");

  // The listener writes here by reference, so the string is declared before the popup opens. Still
  // empty after the failed purchase, it shows that the popup has not closed with a result.
  std::string result;
  UpgradePopup::Open(*ShopManager::Find(Shop().Wears(), 41))
      ->AddDestroyEventListener([&](const std::string& closed, const std::any&) { result = closed; });
  EXPECT_EQ(Player.Read("Step/Changes"), "Armour +3 9 Health +2 2");
  EXPECT_FALSE(Player.Sees("Upgrades/txtNoFragments"));
  Screenshots("upgrade_wear");
  Player.Tap("Step/Offer/Buy");
  Player.WaitFor("Upgrades/txtNoFragments");
  Screenshots("upgrade_wear_short");
  EXPECT_EQ(result, "");
  Player.Tap("Card/Hover");
  Player.WaitUntilGone("Upgrades/txtNoFragments");
}

TEST_F(UpgradePopupTest, ALateAnswerClosesNoPopupAboutAnotherItem) {
  Server.Equip({.Level = 12, .Credits = CREDITS, .Gold = GOLD, .Weapons = {41, 71}});
  Launch();
  // A second of delay keeps the answer about weapon 41 on its way while the popup for 71 is
  // opened.
  Server.Break("buy/bweapupg/", {.What = server::Fault::Kind::Delay, .Milliseconds = 1000});
  UpgradePopup::Open(*ShopManager::Find(Shop().Weapons(), 41));
  Player.Tap("Step/Offer/Buy");
  UpgradePopup::Open(*ShopManager::Find(Shop().Weapons(), 71));
  Player.WaitUntil([] { return ShopManager::Find(Shop().Weapons(), 1041)->IsBuyed(); }, "the first is upgraded");
  // Ownership may change a little before a popup would close, so a check made at once could pass
  // too early.
  Player.Wait(0.5f);
  EXPECT_TRUE(Player.Sees("UpgradePopup_Weapon"));
}

TEST_F(UpgradePopupTest, AKillstreakTakesItsTimeAndKeepsAnotherWaiting) {
  Server.Equip({.Level = 12, .Credits = CREDITS, .Gold = GOLD, .Killstreaks = {1, 2}});
  Launch();
  const auto radar = ShopManager::Find(Shop().KillStreaks(), 1);
  const auto antiRadar = ShopManager::Find(Shop().KillStreaks(), 2);
  UpgradePopup::Open(*radar, KillStreakSlot::Slot::First);
  EXPECT_EQ(Player.Read("Step/Delay"), "Takes 10:00:00");
  Screenshots("upgrade_killstreak");
  Player.Tap("Step/Offer/Buy");
  Player.WaitUntil([&] { return radar->Upgrade()->IsInProgress(); }, "the wait has begun");

  UpgradePopup::Open(*radar, KillStreakSlot::Slot::First);
  // The times are compared as text, which orders them rightly while they have the same width, as
  // 09:59:58 and 09:59:55 do.
  const std::string before = Player.Read("Running/Time");
  Player.Wait(3);
  EXPECT_LT(Player.Read("Running/Time"), before);
  const float left = radar->Upgrade()->UpgradeDelaySecLeft();
  Player.Tap("Running/Watch");
  // A minute is more than the few seconds that pass here, so the drop must come from the advert.
  Player.WaitUntil([&] { return radar->Upgrade()->UpgradeDelaySecLeft() < left - 60; }, "the advert has shortened it");
  UpgradePopup::Open(*radar, KillStreakSlot::Slot::First);
  Screenshots("upgrade_running");
  Player.Tap("UpgradePopup_Killstreak/Close");

  UpgradePopup::Open(*antiRadar, KillStreakSlot::Slot::Second);
  EXPECT_THAT(Player.Read("Other/Warning"), StartsWith("Radar is being upgraded to rank 2"));
  Screenshots("upgrade_other");
  Player.Tap("Other/Finish");
  Player.Tap("PurchaseConfirmationPopup/Buy");
  EXPECT_THAT(Player.Read("Step/Offer/Buy"), HasSubstr("1 850"));
  EXPECT_TRUE(ShopManager::Find(Shop().KillStreaks(), 12)->IsUsedByLocalUser());
  EXPECT_LT(LocalUser::RCur(), GOLD);
  // What finishing costs in gold is left open, so the purse is compared with its own present value
  // and just the credits are checked exactly.
  ExpectPurses(CREDITS - 2000, LocalUser::RCur());
}

TEST_F(UpgradePopupTest, AWaitMayEndWhileAnotherPopupLiesOverIt) {
  Server.Equip({.Level = 12, .Credits = CREDITS, .Gold = GOLD, .Killstreaks = {1, 2}});
  Launch();
  const auto radar = ShopManager::Find(Shop().KillStreaks(), 1);
  const auto antiRadar = ShopManager::Find(Shop().KillStreaks(), 2);
  // The wait ends while a prompt lies on top, and the prompt is taken away afterwards. The popup
  // beneath must have followed the change by the time it is uncovered.
  const auto endCovered = [this](const std::shared_ptr<KillStreak>& killstreak) {
    const auto cover = GameUI::PopupManager::Instance()->ShowPopup(GameUI::PopupType::PromptPopup);
    EndWait(*killstreak);
    cover->Destroy();
  };
  BeginWait(*radar);
  UpgradePopup::Open(*antiRadar);
  EXPECT_TRUE(Player.Sees("Other/Finish"));
  endCovered(radar);
  EXPECT_TRUE(Player.Sees("Step/Offer/Buy")) << "Its own turn has come";
  Player.Tap("UpgradePopup_Killstreak/Close");

  BeginWait(*antiRadar);
  UpgradePopup::Open(*antiRadar);
  EXPECT_TRUE(Player.Sees("Running/Time"));
  endCovered(antiRadar);
  // Here the popup was about the very item whose wait ended, so it closes instead of turning to an
  // offer.
  EXPECT_FALSE(GameUI::PopupManager::Instance()->IsAnyPopupOpen());
}

TEST_F(UpgradePopupTest, AWaitWhoseEndIsNotAnsweredIsOverWhenHeIsReadAnew) {
  Server.Equip({.Level = 12, .Credits = CREDITS, .Gold = GOLD, .Killstreaks = {1}});
  Launch();
  const auto radar = ShopManager::Find(Shop().KillStreaks(), 1);
  BeginWait(*radar);
  UpgradePopup::Open(*radar);
  // One loss more than ERROR_ATTEMPT uses up the client's repeated attempts, so the error comes up
  // that CloseError takes away. It must be set before EndWait lets the wait run out.
  Server.Break("upg/cks/", {.What = server::Fault::Kind::Lose, .Times = Ajax::ERROR_ATTEMPT + 1});
  EndWait(*radar);
  CloseError();
  EXPECT_FALSE(GameUI::PopupManager::Instance()->IsAnyPopupOpen());
}

}  // namespace
