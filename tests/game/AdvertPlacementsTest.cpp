// Each place that offers an advert, by taps: only a finished one pays, and it pays once.
#include "boot/CustomSceneManager.h"
#include "data/catalogue/Supplies.h"
#include "economy/ShopCostHelper.h"
#include "economy/ShopManager.h"
#include "engine/services/Adverts.h"
#include "platform/ads/ADSManager.h"
#include "platform/ads/ADSSetting.h"
#include "profile/LocalUser.h"
#include "server/Gifts.h"
#include "tests/support/BattleGameTest.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/shop/upgrades/UpgradePopup.h"

namespace {

using server::Json;
using Vexil::ADS::ADSType;

// Broken: the service reports an error instead of an end.
NAMED_ENUM(Ending, Skipped, Failed, Broken, Finished)
constexpr Ending UNFINISHED[] = {Ending::Skipped, Ending::Failed, Ending::Broken};

// Remembers what it was asked to play.
struct Screening : engine::DesktopAdverts {
  // Notes the placement before anything else, so an advert counts as played however it ends. While
  // IsEndless is set the base class isn't called, and a test has to call OnFinished itself.
  void Show(const std::string& placement) override {
    Played.push_back(placement);
    if (!IsEndless) {
      DesktopAdverts::Show(placement);
    }
  }
  std::vector<std::string> Played;
  bool IsEndless = false;  // until somebody reports its end
};

// Looks at each advert from three sides: what the service was asked to play, what the server
// saved, and what the client's purses show. Tests prepare the profile before the launch, choose an
// ending with Arrange, and then tap.
class AdvertPlacementsTest : public test::BattleGameTest {
 protected:
  static constexpr int SUPPLY = 11;
  static constexpr int FREE_GOLD = 14;

  AdvertPlacementsTest() : BattleGameTest({.Newcomer = {.Level = 10, .Credits = 30'000, .Killstreaks = {1}}}) {
    // The text that Arrange sets as the failure for Broken.
    Allow("no video");
  }

  void LaunchWith(std::function<void(server::Player&)> change) {
    KeepNewsAway();
    ChangeNewcomer(std::move(change));
    LaunchWithNews();
  }
  // Gives him one chest of each type that opens after so many seconds: 3600 keeps it shut for the
  // whole test, 15 lets it open on the way. Types and seconds are captured by value, so the change
  // doesn't depend on how long the arguments live.
  void LaunchWithLockedChests(const std::vector<int>& types, int seconds) {
    LaunchWith([=, this](server::Player& player) {
      Json& chests = player["inventory"]["ch"] = Json::array();
      for (const int type : types) {
        chests.push_back({{"cT", type}, {"cnt", 1}, {"opTime", Server.TheWorld().Now() + seconds}});
      }
    });
  }
  // The upgrade is set to 600 minutes, which is the default of 36,000 seconds. A smaller number
  // puts him near the end of that wait. The entry changed is the first killstreak, which the
  // fixture gives to the newcomer, and the gold lets him finish it early.
  void LaunchWithRunningUpgrade(int seconds = 36'000) {
    Server.Set("killstreak upgrades/1/minutes=600");
    LaunchWith([=, this](server::Player& player) {
      player["inventory"]["ks"][0].update({{"u_id", 1}, {"u_eD", Server.TheWorld().Now() + seconds}});
      player["info"]["rcur"] = 1000;
    });
  }

  // Three saved parts in one value, so a single comparison notices a change in any of them.
  Json Belongings() { return {Saved("info"), Saved("inventory"), Saved("dcon")}; }
  // A reward that the client has missed, or has counted twice, shows up as a difference from the
  // saved purses.
  void ExpectTheServersPurses() {
    const Json info = Saved("info");
    EXPECT_EQ(Json({LocalUser::VCur(), LocalUser::RCur(), LocalUser::PVPCur()}),
              Json({info["vcur"], info["rcur"], info["pcur"]}));
  }
  // The server counts each reward that it gives for an advert.
  void ExpectRewards(ADSType placement, int count) {
    EXPECT_EQ(Saved("ads").value("u", 0), count);
    EXPECT_EQ(Saved("ads").value(Format("t{0}", static_cast<int>(placement)), 0), count);
    ExpectTheServersPurses();
  }

  // For the next advert, which begins a new period, so that no limit is in the way.
  void Arrange(Ending ending) {
    using engine::AdvertResult;
    // Broken shares the last branch with Finished; what sets it apart is the failure below, which
    // is assigned on each call so that it doesn't last into the next advert.
    _adverts->Result = ending == Ending::Skipped  ? AdvertResult::Skipped
                       : ending == Ending::Failed ? AdvertResult::Failed
                                                  : AdvertResult::Finished;
    _adverts->Failure = ending == Ending::Broken ? "no video" : "";
    Vexil::ADS::ADSSetting::UpdatePlayerSetting({});
  }
  // Runs the same taps four times: three endings that must leave the belongings as they were, then
  // a finished one that must change them and be counted once. The watch therefore has to work
  // again from wherever it left off. Call it once in a test and before any other advert, since the
  // counters and the list of played adverts are compared from zero.
  void ExpectPaidOnlyWhenFinished(ADSType placement, const std::string& id, const std::function<void()>& watch) {
    const Json before = Belongings();
    for (const Ending ending : UNFINISHED) {
      Arrange(ending);
      watch();
      RunSeconds(0.5f);
      EXPECT_EQ(Belongings(), before);
      ExpectRewards(placement, 0);
    }
    Arrange(Ending::Finished);
    watch();
    RunSeconds(2);
    EXPECT_NE(Belongings(), before);
    ExpectRewards(placement, 1);
    // Four equal entries, one for each run, show that no tap was ignored and none played twice.
    EXPECT_EQ(_adverts->Played, std::vector(4, id));
  }

  // The price is far above the 30,000 credits of the newcomer, so the check fails and brings up
  // the offer for those who lack them.
  static void LackCredits() {
    ShopCostHelper::CanBuyCheck(ShopCost(999999), ShopCostHelper::NotEnoughMoneyBehaviourType::ShowAppropriateShopTab);
  }

  // Set up with the fixture itself, so the service is in place before a test launches the game.
  std::shared_ptr<Screening> _adverts = engine::Adverts::Use<Screening>();
};

TEST_F(AdvertPlacementsTest, TheChestOfTheBlackMarket) {
  Launch();
  Player.Tap("Lobby/BlackMarket");
  ExpectPaidOnlyWhenFinished(ADSType::VideoChest, "videochest", [this] { Player.Tap("Chests/Watch"); });
  Player.WaitFor("ChestOpening/Drops");
}

TEST_F(AdvertPlacementsTest, TheSecondSupplyCrate) {
  // Shut for an hour, so the crate on the lobby's button can be had only by an advert.
  LaunchWithLockedChests({SUPPLY}, 3600);
  ExpectPaidOnlyWhenFinished(ADSType::VideoSupplyChest, "videosupplychest", [this] { Player.Tap("Lobby/Supplies"); });
  Player.WaitFor("ChestOpening/Drops");
}

TEST_F(AdvertPlacementsTest, AnotherQuest) {
  Launch();
  const std::string quest = Player.Read("Quests/First");
  ExpectPaidOnlyWhenFinished(ADSType::ChangeContract, "changecontract", [this] {
    for (const char* button : {"Quests/First", "Hover/Change", "ChangeQuestPopup/Watch"}) {
      Player.Tap(button);
    }
  });
  EXPECT_NE(Player.Read("Quests/First"), quest);
}

TEST_F(AdvertPlacementsTest, FreeGoldInTheLobby) {
  Launch();
  const int gold = LocalUser::RCur();
  ExpectPaidOnlyWhenFinished(ADSType::FreeGold, "freeGold", [this] { Player.Tap("Lobby/FreeGold"); });
  EXPECT_GT(LocalUser::RCur(), gold);
  EXPECT_FALSE(Player.Sees("Lobby/FreeGold") || Player.Sees("Lobby/Promo")) << "They share their wait";
}

TEST_F(AdvertPlacementsTest, FreeGoldInTheBank) {
  Launch();
  Player.Tap("Lobby/Shop");
  Player.Tap("Tabs/Gold");
  ExpectPaidOnlyWhenFinished(ADSType::FreeGold, "freeGold", [this] { Player.Tap("Free/Watch"); });
}

TEST_F(AdvertPlacementsTest, ThePromotion) {
  Launch();
  const int gold = LocalUser::RCur();
  ExpectPaidOnlyWhenFinished(ADSType::IAPPromo, "iapPromo", [this] {
    // The lobby learns of the new period when it is shown again.
    for (const char* button : {"Lobby/Modes", "MainMenuHead/Back", "Lobby/Promo"}) {
      Player.Tap(button);
    }
  });
  EXPECT_GT(LocalUser::RCur(), gold);
  EXPECT_FALSE(Player.Sees("Lobby/FreeGold") || Player.Sees("Lobby/Promo")) << "They share their wait";
}

TEST_F(AdvertPlacementsTest, AShorterUpgrade) {
  LaunchWithRunningUpgrade();
  const std::int64_t end = Saved("inventory")["ks"][0]["u_eD"];
  const auto radar = ShopManager::Find(ShopManager::Instance().KillStreaks(), 1);
  GameUI::Popups::UpgradePopup::Open(*radar, KillStreakSlot::Slot::First);
  ExpectPaidOnlyWhenFinished(ADSType::UpgradeKillstrike, "upgradeKillstrike", [this] { Player.Tap("Running/Watch"); });
  const std::int64_t newEnd = Saved("inventory")["ks"][0]["u_eD"];
  EXPECT_LT(newEnd, end);
  // The client counts down by itself, so three seconds of difference are allowed: with 20,000 left
  // on the server, 19,997 to 20,003 will do.
  EXPECT_NEAR(radar->Upgrade()->UpgradeDelaySecLeft(), static_cast<double>(newEnd - Server.TheWorld().Now()), 3);
}

TEST_F(AdvertPlacementsTest, NoSecondAdvertBeginsForAnUpgradeUntilTheFirstIsAnswered) {
  LaunchWithRunningUpgrade();
  const auto radar = ShopManager::Find(ShopManager::Instance().KillStreaks(), 1);
  GameUI::Popups::UpgradePopup::Open(*radar);
  // Ends by opening the popup again, so the checks see a fresh window: whatever blocks the button
  // has to outlive the old one.
  const auto watch = [this, &radar] {
    Player.WaitUntil([this] { return Player.CanTap("Running/Watch"); }, "an advert is offered");
    Player.Tap("Running/Watch");
    GameUI::Popups::UpgradePopup::Open(*radar);
  };
  Arrange(Ending::Finished);
  Server.Break("upg/ads/", {.What = server::Fault::Kind::Delay, .Milliseconds = 3000});
  watch();
  // One second into a delay of three, the first advert is still unanswered.
  RunSeconds(1);
  EXPECT_FALSE(Player.CanTap("Running/Watch"));
  // A refusal is an answer too. The second watch waits until the first is settled, and the third
  // can begin only if the button comes back after the refusal.
  Server.Break("upg/ads/", {.What = server::Fault::Kind::Refuse});
  watch();
  Player.Tap("GameErrorPopup/Ok");
  watch();
  EXPECT_EQ(_adverts->Played.size(), 3u);
}

// The end of a wait that isn't answered yet.
TEST_F(AdvertPlacementsTest, NoAdvertBeginsForAnUpgradeThatHeHasFinishedForGold) {
  LaunchWithRunningUpgrade();
  const auto radar = ShopManager::Find(ShopManager::Instance().KillStreaks(), 1);
  Server.Break("upg/cks/", {.What = server::Fault::Kind::Delay, .Milliseconds = 3000});
  GameUI::Popups::UpgradePopup::Open(*radar);
  Player.Tap("Running/Finish");
  Player.Tap("PurchaseConfirmationPopup/Buy");
  GameUI::Popups::UpgradePopup::Open(*radar);
  // The button is still in sight while the purchase is on its way, but must not react; it goes
  // away once the answer is there.
  Player.WaitFor("Running/Watch");
  RunSeconds(1);
  EXPECT_FALSE(Player.CanTap("Running/Watch"));
  Player.WaitUntilGone("Running/Watch");
}

TEST_F(AdvertPlacementsTest, NoAdvertBeginsForAnUpgradeWhoseWaitIsOver) {
  LaunchWithRunningUpgrade(15);
  const auto radar = ShopManager::Find(ShopManager::Instance().KillStreaks(), 1);
  Server.Break("upg/cks/", {.What = server::Fault::Kind::Delay, .Milliseconds = 3000});
  GameUI::Popups::UpgradePopup::Open(*radar);
  // The limit of 20 seconds leaves room for the 15 of the upgrade. With the server's answer
  // delayed by three more, the check one second later falls between the end of the wait and its
  // confirmation.
  Player.WaitUntil([&] { return !radar->Upgrade()->IsInProgress(); }, "the wait is over", 20);
  RunSeconds(1);
  EXPECT_FALSE(Player.CanTap("Running/Watch"));
  Player.WaitUntilGone("Running/Watch");
}

TEST_F(AdvertPlacementsTest, KeysForWhoLacksCredits) {
  Launch();
  const int keys = LocalUser::PVPCur();
  ExpectPaidOnlyWhenFinished(ADSType::FreePvpCur, "freePvpCur", [this] {
    LackCredits();
    Player.WaitFor("FreeCurPopup/Watch");
    EXPECT_TRUE(Player.Sees("Popups/txtNotEnoughVCur")) << "why he is offered keys";
    Screenshots("KeysForCredits");
    Player.Tap("FreeCurPopup/Watch");
  });
  EXPECT_GT(LocalUser::PVPCur(), keys);
}

TEST_F(AdvertPlacementsTest, NothingIsOfferedThatCouldNotBePaidAndOffersComeBackWhenTheirWaitEnds) {
  LaunchWithLockedChests({SUPPLY, FREE_GOLD}, 15);
  Player.WaitFor("Supplies/Watch");
  // Both chests are still shut, so an advert for gold could not be paid out now.
  EXPECT_FALSE(Player.Sees("Lobby/FreeGold") || Player.Sees("Lobby/Promo"));
  // 20 seconds are enough for chests that open after 15.
  for (const char* offer : {"Supplies/Take", "Lobby/FreeGold", "Lobby/Promo"}) {
    Player.WaitFor(offer, 20);
  }
  EXPECT_FALSE(Player.Sees("Supplies/Watch"));

  // The one advert of the period is used up.
  Arrange(Ending::Skipped);
  Player.Tap("Lobby/Promo");
  // A skipped advert pays nothing, yet it takes the offer away.
  Player.WaitUntilGone("Lobby/Promo");
  EXPECT_EQ(_adverts->Played.size(), 1u);
}

// What he taps on his way to an advert for a chest, and then while that is on the way.
struct Haste {
  // Only names the test case.
  const char* Chest;
  std::vector<const char*> Before;
  std::vector<const char*> After;
};

class AdvertsInHasteTest : public AdvertPlacementsTest, public testing::WithParamInterface<Haste> {
 protected:
  // Passes over buttons that can't be tapped, since the offer may rightly be gone or blocked by
  // then. "Expensive" is no button but stands for a purchase beyond his means.
  void TapAll(const std::vector<const char*>& buttons) {
    // Copied into a string so that the comparison below is between texts and not between pointers.
    for (const std::string button : buttons) {
      RunSeconds(0.7f);
      if (button == "Expensive") {
        LackCredits();
      } else if (Player.CanTap(button)) {
        Player.Tap(button);
      }
    }
  }
};

TEST_P(AdvertsInHasteTest, NoneIsWatchedForNothing) {
  LaunchWithLockedChests({SUPPLY}, 3600);
  // Eight seconds outlast the taps that follow: the longest list has five, with pauses of 0.7
  // seconds, or 3.5 in all. So they come while the first reward is on its way.
  for (const char* path : {"ch/aop/", "ads/iapP/", "ads/t10/"}) {
    Server.Break(path, {.What = server::Fault::Kind::Delay, .Milliseconds = 8000});
  }
  Arrange(Ending::Finished);
  TapAll(GetParam().Before);
  // TapAll doesn't fail on a missing button, so this makes sure that the way there did lead to an
  // advert.
  ASSERT_EQ(_adverts->Played.size(), 1u);
  TapAll(GetParam().After);
  EXPECT_EQ(_adverts->Played.size(), 1u);
  // Lets the delayed answers arrive before the purses are compared.
  RunSeconds(8);
  ExpectTheServersPurses();
}

// Promo and Gold each try the other's button as well, because the two offers share their wait.
INSTANTIATE_TEST_SUITE_P(
    Chests, AdvertsInHasteTest,
    testing::Values(
        Haste{"Promo", {"Lobby/Promo"}, {"Lobby/Promo", "Lobby/FreeGold", "Lobby/Shop", "Tabs/Gold", "Free/Watch"}},
        Haste{"Gold", {"Lobby/Shop", "Tabs/Gold", "Free/Watch"}, {"Free/Watch", "MainMenuHead/Home", "Lobby/Promo"}},
        Haste{"Supplies", {"Lobby/Supplies"}, {"Lobby/Supplies"}},
        Haste{"Common", {"Lobby/BlackMarket", "Chests/Watch"}, {"Chests/Watch"}},
        Haste{"Keys", {"Expensive", "FreeCurPopup/Watch"}, {"Expensive", "FreeCurPopup/Watch"}}),
    [](const auto& test) { return test.param.Chest; });

TEST_F(AdvertPlacementsTest, AChestThatWasRefusedIsOfferedAgain) {
  Launch();
  Arrange(Ending::Finished);
  // The second tap already needs the first refusal to have left the shared wait alone, or there
  // would be no promotion to tap.
  for (const char* button : {"Lobby/FreeGold", "Lobby/Promo"}) {
    Server.Break("*", {.What = server::Fault::Kind::Refuse});
    Player.Tap(button);
    Player.Tap("GameErrorPopup/Ok");
  }
  Player.WaitFor("Lobby/FreeGold");
}

// These are offered once, so each ending has a game of its own.
class AdvertEndingsTest : public AdvertPlacementsTest, public testing::WithParamInterface<Ending> {
 protected:
  // Serves as the expected count and, added to 1, as the factor on what he gets.
  static int Rewards() { return GetParam() == Ending::Finished ? 1 : 0; }
};

TEST_P(AdvertEndingsTest, TheCreditsOfALevel) {
  constexpr int CREDITS_OF_LEVEL_2 = 100;
  // Replaces the fixture's level 10, so that the experience given below leads to level 2.
  Server.Equip({.Level = 1});
  LaunchWith([this](server::Player& player) { server::GainExperience(Server.TheWorld(), player, 400); });
  Player.WaitFor("NewLevelVideoPopup/Watch");
  // Read while the popup is open, before the level's credits are taken. They are part of the
  // difference: 200 after a finished advert, 100 after the others.
  const int before = LocalUser::VCur();
  Arrange(GetParam());
  Screenshot("AdvertForLevel");
  Player.Tap("NewLevelVideoPopup/Watch");
  Player.Tap("NewLevelPopup/Take");
  RunSeconds(2);
  EXPECT_EQ(LocalUser::VCur() - before, (1 + Rewards()) * CREDITS_OF_LEVEL_2);
  ExpectRewards(ADSType::LevelUp, Rewards());
  EXPECT_THAT(_adverts->Played, testing::ElementsAre("levelUp"));
}

TEST_P(AdvertEndingsTest, TheCreditsOfABattle) {
  Launch();
  const int before = LocalUser::VCur();
  test::Puppet& enemy = CreateBattle(GameModeType::DEATHMATCH, 1);
  Spawn();
  Spawn(enemy);
  Kill(enemy);
  Player.WaitFor("BattleResultsPopup/Continue", 40);
  const int earned = Saved("lastBattle")["vcur"];
  // With nothing earned, double and single would both be 0 and the check on the credits would
  // prove nothing.
  ASSERT_GT(earned, 0);
  Arrange(GetParam());
  for (const char* button : {"Continue", "Continue", "Watch"}) {
    RunSeconds(1);
    Player.Tap(Format("BattleResultsPopup/{0}", button));
  }
  if (GetParam() != Ending::Finished) {
    Player.WaitForScene("Menu");
  }
  WaitForMenu();
  // If the battle earned 40, a finished advert makes it 80 and the other endings leave it at 40.
  EXPECT_EQ(LocalUser::VCur() - before, (1 + Rewards()) * earned);
  EXPECT_EQ(Saved("lastBattle").empty(), GetParam() == Ending::Finished) << "it is doubled once";
  ExpectRewards(ADSType::BattleRewardX2, Rewards());
  EXPECT_THAT(_adverts->Played, testing::ElementsAre("brewardX2"));
}

// This placement pays for no ending, not even a finished one, so purse and counters stay as they
// were in all four runs.
TEST_P(AdvertEndingsTest, WhoLeavesABattleComesToTheMenuAndGetsNothing) {
  Launch();
  const int before = LocalUser::VCur();
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  Arrange(GetParam());
  LeaveByMenu();
  EXPECT_EQ(LocalUser::VCur(), before);
  ExpectRewards(ADSType::LeaveBattle, 0);
  EXPECT_THAT(_adverts->Played, testing::ElementsAre("leavebattle"));
  EXPECT_FALSE(ADSManager::HaveAds(ADSType::LeaveBattle)) << "One in a period";
}

// He has followed it into a store, and comes back after so long that the game starts anew.
TEST_F(AdvertPlacementsTest, OneThatOutlastsARestartLeavesTheNewRunAlone) {
  Launch();
  CreateBattle(GameModeType::DEATHMATCH);
  Spawn();
  // Keeps the advert open across the restart, so that its end can be reported into the new run.
  _adverts->IsEndless = true;
  Player.Tap("Menu");
  Player.Tap("Battlescreens/btnLeave");
  Player.Tap("Popups/btnLeaveBattle");
  Player.WaitUntil([this] { return !_adverts->Played.empty(); }, "the advert plays", 20);
  CustomSceneManager::Instance().RestartGame(false, "test");
  Run(2);
  // Reported before the menu is there. The new run must neither pay for it nor skip its own
  // loading.
  _adverts->OnFinished("leavebattle", engine::AdvertResult::Finished);
  Player.WaitForScene("Menu");
  EXPECT_GT(LocalUser::UserID(), 0) << "He is loaded first";
  Player.GoToLobby();

  _adverts->IsEndless = false;
  Arrange(Ending::Finished);
  Player.Tap("Lobby/FreeGold");
  RunSeconds(2);
  // The total is 1 as well, so the late end was not rewarded, and the next advert works as usual.
  ExpectRewards(ADSType::FreeGold, 1);
}

// Four endings for three tests make twelve games, each named after its ending.
INSTANTIATE_TEST_SUITE_P(Endings, AdvertEndingsTest,
                         testing::Values(Ending::Skipped, Ending::Failed, Ending::Broken, Ending::Finished),
                         [](const auto& test) { return NameOf(test.param); });

}  // namespace
