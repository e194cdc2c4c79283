/*
 * Buys all item packs, the passes of two seasons and fifty chests, and holds what the popups and
 * events tell against the player's records on the server. Fortune copies those records before a
 * purchase, and CreditsSince gives the change in credits after it. The order of the stages
 * matters: the first season leaves him with the things that the second offers again, and for these
 * he must get credits instead.
 */
#include "economy/BankManager.h"
#include "economy/Chests.h"
#include "economy/ShopChestsManager.h"
#include "profile/PlayerReload.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/SeasonsManager.h"
#include "progression/UserSeason.h"
#include "tests/game/ShopScreensTest.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// Whether a player gets what he pays for, and reads what it is, also of things that he has already.
class PaidForTest : public test::ShopScreensTest {
 protected:
  PaidForTest() : ShopScreensTest({"item packs/4/day=-", "item packs/5/type=permanent", "item packs/*/to=60"}) {
    Server.Equip({.Level = 30, .Credits = 20'000, .Gold = 10'000, .Weapons = {32, 102}});
  }

  // What is his on the server.
  std::pair<server::Json, server::Json> Fortune() { return {Saved("info"), Saved("inventory")}; }
  int CreditsSince(const server::Json& info) { return Saved("info")["vcur"].get<int>() - info["vcur"].get<int>(); }
  // An entry with an eD other than 0 does not count as owned, while one without that key does.
  bool Owns(const std::string& shelf, int id) {
    const server::Json inventory = Saved("inventory");
    return std::ranges::any_of(
        inventory[shelf], [id](const server::Json& thing) { return thing["id"] == id && thing.value("eD", 0) == 0; });
  }
  // Keeps the digits alone, so "+1,500" becomes 1500. A text without digits gives 0, where stoi
  // would throw.
  static int Number(std::string text) {
    std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
    return text.empty() ? 0 : std::stoi(text);
  }

  void BuyAllPacks() {
    Player.Tap("Lobby/Shop");
    Player.WaitFor("Packs/Offers/ForGold");
    // The number of packs is read once. A bought pack leaves the shelf, so the next one is always
    // at place 0, and the note about the empty shelf must follow the last.
    for (std::size_t left = BankManager::UniqueSetPacks().size(); left > 0; --left) {
      const auto before = Fortune();
      TapNth("Packs/Offers/ForGold", 0);
      Player.Tap("PurchaseConfirmationPopup/Buy");
      const std::string told = Player.Read("BankSetPurchasedPopup");
      // Only the inventory is compared: the other half changes by the price alone and would prove
      // nothing.
      EXPECT_NE(Fortune().second, before.second) << told;
      EXPECT_THAT(told, Not(HasSubstr("Harrier")));
      EXPECT_THAT(told, Not(HasSubstr("Magpie")));
      Player.Tap("BankSetPurchasedPopup/Ok");
    }
    Player.WaitFor("Packs/EmptyNote");
    Player.Tap("MainMenuHead/Home");
  }

  void BuyLegendaryPass() {
    Player.Tap("SeasonPass/Buy");
    Player.Tap("Pass/Buy");
    Player.Tap("PurchaseConfirmationPopup/Buy");
    Player.WaitFor("SeasonPass/Rank");
    Player.Wait(1);
  }

  // Gives the credits that took the place of things.
  int TakeAllSteps(const std::string& track) {
    int instead = 0;
    // Asks for the pass again at each call, so the loop sees the step that follows once one is
    // taken.
    const auto pass = [&track] {
      const auto season = LocalUser::CurrentSeasonPass();
      return track == "Common" ? season->Common().Pass : season->Legendary().Pass;
    };
    // StepNum is the step to be taken next, counted from 1, while cells and rewards are counted
    // from 0; hence the step - 1 below. Past 30 nothing is left.
    while (pass()->StepNum() <= 30) {
      const int step = pass()->StepNum();
      const auto before = Fortune();
      std::vector<engine::Ref<engine::Object>> cells = client::Sight::Matches("Step/" + track);
      std::erase_if(cells, [](const auto& cell) { return !cell->ActiveInHierarchy(); });
      EXPECT_TRUE(CallByName(cells.at(static_cast<std::size_t>(step - 1)), "OnItemClicked"));
      Player.WaitUntil([&] { return pass()->StepNum() > step; }, "the step is taken");
      EXPECT_NE(Fortune(), before) << track << " " << step;
      if (pass()->Data()->RewardItems().at(static_cast<std::size_t>(step - 1)).RewardType ==
          Seasons::SeasonData::RewardItem::RewardItemType::CHEST) {
        // It opens by itself, wherever he is.
        Player.WaitFor("ChestOpening/Take", 30);
        Player.Tap("ChestOpening/Take");
        Player.WaitFor("SeasonPass/Rank");
        continue;
      }
      // He has the thing already, so the value in the popup must equal the credits that the server
      // has added since this step began.
      if (Player.Read("SeasonPassRewardPopup").find("In place of what you have") != std::string::npos) {
        Screenshots("season_instead");
        instead += CreditsSince(before.first);
        EXPECT_EQ(Number(Player.Read("SeasonPassRewardPopup/Value")), CreditsSince(before.first)) << track << step;
      }
      Player.Tap("SeasonPassRewardPopup/Continue");
    }
    return instead;
  }

  void EndSeason() {
    {
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(LocalUser::UserID()))["seasonEnd"] = 1;
    }
    bool isLoaded = false;
    // The callback writes to a local variable, so the wait must stay in this function.
    PlayerReload::Load([&isLoaded](const auto*) { isLoaded = true; });
    Player.WaitUntil([&] { return isLoaded; }, "the next season");
  }
  void ReachTheTop() {
    {
      // The points are set on the server first and then fetched; they have to be enough for all 30
      // steps, or TakeAllSteps would stop at one he cannot take.
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(LocalUser::UserID()))["info"]["scur"] = 11'000;
    }
    LocalUser::RequestRefreshLite();
    Player.WaitUntil([] { return LocalUser::SeasonPoints() == 11'000; }, "the points");
  }
};

TEST_F(PaidForTest, TwoSeasonsAllPacksAndFiftyChestsGiveWhatTheyTell) {
  Launch();
  Player.GoToLobby();  // he owns enough weapons for an achievement
  BuyAllPacks();
  int instead[2] = {};
  for (int& credits : instead) {
    Player.WaitFor("Lobby/SeasonPass");
    ReachTheTop();
    Player.Tap("Lobby/SeasonPass");
    Player.WaitFor("SeasonPass/Rank");
    BuyLegendaryPass();
    Screenshots("season_again");
    credits = TakeAllSteps("Common") + TakeAllSteps("Legendary");
    // The client counts the seconds left and the server keeps the moment of the end; turned into
    // seconds left, the two may differ by a minute.
    EXPECT_NEAR(
        LocalUser::PremiumData()->RentTotalSecLeft(),
        static_cast<float>(Saved("info")["pE"].get<std::int64_t>() - engine::DateTime::UtcNow().ToUnixSeconds()), 60);
    Player.Tap("MainMenuHead/Back");
    EndSeason();
  }
  // In the first season nothing had to be replaced. In the second the replaced things come to
  // 10,100 credits.
  EXPECT_EQ(instead[0], 0);
  EXPECT_EQ(instead[1], 700 + 900 + 1000 + 1500 + 2000 + 4000);

  using enum Chests::ChestResult::DropType;
  // Kinds of drop that he should not get twice, with the shelf of the server's inventory where
  // each is kept. Other kinds are not looked up there.
  static const std::map<Chests::ChestResult::DropType, const char*> ONCE = {
      {WEAPON_PART, "wep"}, {CARD, "cd"}, {WEAPON, "we"}, {WEAR, "wr"}, {KILLSTREAK, "ks"}};
  ShopChestsManager& chests = ShopManager::Instance().ChestsManager();
  int opened = 0;
  auto before = Fortune();
  engine::EventTarget ear;
  // Runs while the loop below waits, and reads the before that the loop has renewed for this
  // chest. If there are no drops, ASSERT_NE leaves the lambda before opened is raised, and the
  // wait runs out as well.
  chests.OnChestBoughtEvent.Add(&ear, "told", [&](const auto& chest, const ShopChestsManager::Drops& drops, bool) {
    ASSERT_NE(drops, nullptr);
    // What the chest costs him in the end: at a price of 500 with 200 credits among the drops this
    // is 300, and the balance must change by -300. A chest that costs no credits gives -200, a
    // gain.
    int credits = static_cast<int>(chest->Cost().SelectedVCost());
    for (const Chests::ChestResult::Item& drop : drops->Items) {
      credits -= drop.DType == VCUR ? drop.Value : 0;
      if (const auto shelf = ONCE.find(drop.DType); shelf != ONCE.end()) {
        // He must own it now, and the records from before the purchase must not have it.
        EXPECT_TRUE(Owns(shelf->second, drop.ItemID)) << drop.ItemID;
        EXPECT_EQ(std::ranges::count(before.second[shelf->second], drop.ItemID,
                                     [](const server::Json& thing) { return thing["id"].template get<int>(); }),
                  0)
            << drop.ItemID;
      }
    }
    EXPECT_EQ(CreditsSince(before.first), -credits);
    ++opened;
  });
  const std::vector<std::shared_ptr<ShopChest>> onSale = [] {
    std::vector<std::shared_ptr<ShopChest>> all = ShopManager::Instance().Chests();
    // Relies on the order of the enum: what lies outside COMMON to LEGENDARY, both included, is
    // left out.
    std::erase_if(all, [](const auto& chest) {
      return chest->Type() < Chests::ChestType::COMMON || chest->Type() > Chests::ChestType::LEGENDARY;
    });
    return all;
  }();
  for (int bought = 0; bought < 50; ++bought) {
    // Must come before the purchase, as the listener measures from here.
    before = Fortune();
    // Goes round the shelf: with 4 chests on sale, the purchase numbered 5 takes 5 % 4, the second
    // chest.
    const std::shared_ptr<ShopChest>& chest = onSale.at(static_cast<std::size_t>(bought) % onSale.size());
    chests.BuyChest(chest);
    // Only a price of this kind is asked about in a popup; waiting for one after a purchase for
    // credits would be in vain.
    if (chest->Cost().SelectedRCost() > 0) {
      Player.Tap("PurchaseConfirmationPopup/Buy");
    }
    Player.WaitUntil([&] { return opened > bought; }, "the chest");
  }
  Player.WaitUntil([this] { return Saved("info")["vcur"] == LocalUser::VCur(); }, "the client knows all");
  EXPECT_EQ(Saved("info")["rcur"], LocalUser::RCur());
}

}  // namespace
