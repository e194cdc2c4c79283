/*
 * Plays battles that one kill decides and walks through the pages that follow: scores, rewards,
 * then the offer to double the credits for an advert. The fixture brings a test to a known page,
 * and the test taps on from there and compares the numbers on the screen with the player's
 * balance. That balance has to be read before the win, or the reward can't be told from what was
 * there already. Where the server has to fail, the fault is set up before the tap that runs into
 * it.
 */
#include "engine/services/Adverts.h"
#include "engine/settings/SafeFile.h"
#include "profile/LocalUser.h"
#include "profile/PlayerReload.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::AdvertResult;
using server::Fault;

class BattleResultsTest : public test::BattleGameTest {
 protected:
  // Far from the next level, which has rewards of its own.
  BattleResultsTest() : BattleGameTest({.Newcomer = {.Level = 10}}) {}

  // A battle that one kill decides, up to its scores.
  void WinUpToScores(GameModeType mode = GameModeType::DEATHMATCH) {
    test::Puppet& enemy = CreateBattle(mode, 1);
    Spawn();
    Spawn(enemy);
    Kill(enemy);
    Player.WaitFor("BattleResultsPopup/Continue", 40);
    RunSeconds(1);
    // Drops the puppets once the scores are up, so a second Win() in the same test starts with
    // none left over.
    Puppets.clear();
  }
  // Up to the page of its rewards.
  void Win(GameModeType mode = GameModeType::DEATHMATCH) {
    WinUpToScores(mode);
    Screenshots(Format("ResultsScores_{0}", mode));
    // In a deathmatch the winner is told his place; the other modes played here tell him of his
    // team's victory.
    EXPECT_EQ(Player.Read("BattleResultsPopup/Result"), mode == GameModeType::DEATHMATCH ? "PLACE 1" : "VICTORY");
    EXPECT_THAT(Player.Read("BattleResultsPopup"), testing::HasSubstr(LocalUser::Name()));
    Player.Tap("BattleResultsPopup/Continue");
    RunSeconds(1);
  }
  // Drops whatever isn't a digit before it converts, so "+1,250" gives 1250. A minus sign is lost
  // as well, and a text without digits makes std::stoi throw, which fails the test.
  int Shown(const std::string& what) {
    std::string digits = Player.Read(what);
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return std::stoi(digits);
  }

  std::shared_ptr<engine::DesktopAdverts> _adverts = engine::Adverts::Use<engine::DesktopAdverts>();
};

TEST_F(BattleResultsTest, WhatIsShownIsPaidAndAnAdvertDoublesIt) {
  Launch();
  const int before = LocalUser::VCur();
  Win();
  Screenshots("ResultsRewards");
  const int earned = Shown("Earned/Credits/Value");
  EXPECT_GT(earned, 0);
  EXPECT_GT(Shown("Premium/Credits/Value"), earned);

  Player.Tap("BattleResultsPopup/Continue");
  RunSeconds(1);
  Screenshots("ResultsOffer");
  Player.Tap("BattleResultsPopup/Watch");
  Player.WaitFor("Results/doubledTitle");
  RunSeconds(1);
  Screenshots("ResultsDoubled");
  // The page shows the whole sum, not what the advert adds: 50 earned reads as 100.
  EXPECT_EQ(Shown("BattleResultsPopup/Page/Credits/Value"), 2 * earned);
  WaitForMenu();
  // The advert adds the reward once more: 1000 before and 50 earned end as 1100, not 1150.
  EXPECT_EQ(LocalUser::VCur(), before + 2 * earned);
}

TEST_F(BattleResultsTest, WhoTapsTwiceSeesHisRewardsAndIsAskedWhetherToDoubleThem) {
  Launch();
  WinUpToScores();
  // The first round goes from the scores to the rewards, the second from the rewards to the offer.
  // If the second tap counted, a round would end one page too far.
  for (const char* page : {"Results/earned", "Results/decline"}) {
    // Located once before both taps and then tapped by coordinates, so the second tap hits the
    // same spot even if the page has changed under it.
    const engine::Vec2 button = *client::Sight::Locate("BattleResultsPopup/Continue");
    for (int tap = 0; tap < 2; ++tap) {
      Player.Tap(Format("{0},{1}", button.x - 60, button.y));
      RunSeconds(0.1f);
    }
    RunSeconds(1);
    EXPECT_TRUE(Player.Sees(page)) << page;
  }
}

TEST_F(BattleResultsTest, PremiumIsOfferedAndWhoHasItIsOfferedNoAdvert) {
  // Too little for premium, which costs 100, as the last check of this test shows.
  Server.Equip({.Gold = 10});
  Launch();
  Win();
  Player.Tap("Premium/BuyPremium");
  Player.WaitFor("Popups/txtNotEnoughRCur");
  EXPECT_FALSE(Player.Sees("Popups/btnBuy")) << "the shop is in the menu";
  Screenshots("ResultsNoGold");
  Player.Tap("Popups/btnClose");
  Player.Tap("BattleResultsPopup/Continue");
  Player.Tap("BattleResultsPopup/Decline");
  Player.WaitForScene("Menu");
  WaitForMenu();

  Server.Equip({.Gold = 500});
  // The gold was changed on the server while the game was running, so the player is loaded again
  // before the next battle.
  PlayerReload::Load([](const auto*) {});
  Win(GameModeType::TEAM_DEATHMATCH);
  // Read before the purchase: once premium is active, the earned credits have to show this very
  // number.
  const int boosted = Shown("Premium/Credits/Value");
  Player.Tap("Premium/BuyPremium");
  Player.Tap("PurchaseConfirmationPopup/Buy");
  Player.WaitFor("Premium/Active");
  Screenshots("ResultsPremium");
  EXPECT_EQ(Shown("Earned/Credits/Value"), boosted);
  // With premium a single tap leads to the menu; there is no offer to decline in between.
  Player.Tap("BattleResultsPopup/Continue");
  Player.WaitForScene("Menu");
  WaitForMenu();
  EXPECT_TRUE(LocalUser::HavePremium());
  EXPECT_EQ(LocalUser::RCur(), 500 - 100);
}

TEST_F(BattleResultsTest, PremiumIsNotOfferedAgainAfterALostAnswer) {
  Server.Equip({.Gold = 500});
  Launch();
  Allow("");
  Win();
  Server.Break("buy/bprem/", {.What = server::Fault::Kind::Lose, .Times = -1});
  Player.Tap("Premium/BuyPremium");
  Player.Tap("PurchaseConfirmationPopup/Buy");
  Player.WaitFor("GameErrorPopup/Ok", 60);
  Player.Tap("GameErrorPopup/Ok");
  // Premium has to show as active although the purchase ended in an error, so that nobody pays for
  // it twice.
  Player.WaitFor("Premium/Active", 20);
}

TEST_F(BattleResultsTest, TwoWinsBringAMedalAnAchievementAndAQuestsChest) {
  server::World& world = Server.TheWorld();
  // With goals of 1 the first win is enough for the popups below.
  Server.Set("achievements/14/goal=1");
  Server.Set("achievements/33/goal=1");
  ChangeNewcomer([&world](server::Player& player) {
    player["dcon"] = {{"nT", 0}, {"eT", world.Now() + 80000}, {"c1", 11}, {"cs1", 0}, {"c2", 17}, {"cs2", 0}, {"c3", 1},
                      {"cs3", 0}};
  });
  Launch();
  Win(GameModeType::TEAM_DEATHMATCH);
  Player.Tap("BattleResultsPopup/Continue");
  Player.Tap("BattleResultsPopup/Decline");
  Player.WaitFor("NewMedalPopup", 60);
  EXPECT_THAT(Player.Read("NewMedalPopup"), testing::HasSubstr("EARLY BIRD I"));
  Player.Tap("NewMedalPopup/Continue");
  EXPECT_THAT(Player.Read("CompleteAchievmentsPopup"), testing::HasSubstr("WINNER I"));
  WaitForMenu();
  EXPECT_THAT(Player.Read("Quests/First"), testing::EndsWith("1 / 2"));
  EXPECT_THAT(engine::ReadWholeFile(Folder() + "settings.json"), testing::HasSubstr("QuestValue_"))
      << "A crash would lose it";

  // The second win takes the quest from "1 / 2" to its goal, and only then can its chest be taken.
  Win(GameModeType::TEAM_DEATHMATCH);
  WaitForMenu();
  Player.Tap("First/Take");
  Player.WaitFor("ChestOpening/Take", 30);
  Player.Tap("ChestOpening/Take");
  Player.WaitFor("First/Rewarded");
}

TEST_F(BattleResultsTest, NothingIsDoubledAfterASkippedAdvertOrARefusal) {
  Launch();
  for (const AdvertResult result : {AdvertResult::Skipped, AdvertResult::Finished}) {
    _adverts->Result = result;
    if (result == AdvertResult::Finished) {
      // Set up in the second round only, so the first proves that skipping alone prevents the
      // doubling. In the second the advert is watched to its end and the server says no.
      Server.Break("ads/bx2/", {.What = Fault::Kind::Refuse});
    }
    // Read anew in each round, as the first battle has already raised it.
    const int before = LocalUser::VCur();
    Win();
    const int earned = Shown("Earned/Credits/Value");
    Player.Tap("BattleResultsPopup/Continue");
    Player.Tap("BattleResultsPopup/Watch");
    Player.WaitForScene("Menu");
    WaitForMenu();
    EXPECT_EQ(LocalUser::VCur(), before + earned);
  }
}

}  // namespace
