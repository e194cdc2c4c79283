/*
 * Walks through the screens that reward progress: the daily calendar, season pass, quests,
 * achievements, levels, leagues and medals. A test first changes the newcomer's record on the
 * server, launches the game with it, then taps its way through popups and windows and reads their
 * texts. Results are compared on both sides, in the client's LocalUser and in what the server has
 * saved. Many tests make the server refuse, delay or lose answers at a chosen moment, to see that
 * nobody is held up and that nothing is given or paid twice. Rules of the server and the outcome
 * of adverts are set the same way.
 */
#include "boot/CustomSceneManager.h"
#include "economy/Chests.h"
#include "economy/ShopChestsManager.h"
#include "economy/ShopManager.h"
#include "engine/audio/Audio.h"
#include "engine/services/Adverts.h"
#include "engine/settings/Settings.h"
#include "foundation/SoundManager.h"
#include "foundation/UnixTime.h"
#include "foundation/Utils.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/AchievementManager.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GroupedSeasonPass.h"
#include "progression/UserSeason.h"
#include "server/Gifts.h"
#include "tests/support/GameTest.h"
#include "ui/framework/popups/GameErrorPopup.h"
#include "ui/framework/popups/PopupManager.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/menu/CustomLanguageManager.h"
#include "ui/progression/medals/BattleRewardsWindow.h"
#include "ui/progression/medals/MedalsWindow.h"
#include "ui/progression/seasons/SeasonPopups.h"

namespace {

using namespace GameUI;
using Quests::DailyQuestsManager;
using server::Fault;
using server::Json;
using testing::ElementsAre;
using testing::HasSubstr;

class ProgressScreensTest : public test::GameTest {
 protected:
  // The change works on the server's record of the player and has to be handed over before the
  // launch, because the client loads that record as it starts.
  void LaunchWith(std::function<void(server::Player&)> change) {
    KeepNewsAway();
    ChangeNewcomer(std::move(change));
    LaunchWithNews();
  }
  // An achievement in this state shows up in the tests as done with its reward still to be taken.
  static Json Done(int achievement) { return {{"i", achievement}, {"v", 1000}, {"c", true}, {"r", false}}; }

  // The objects of that name that are shown, as their cells stand in the list.
  static std::vector<engine::Ref<engine::Object>> Shown(const std::string& what) {
    std::vector<engine::Ref<engine::Object>> shown = client::Sight::Matches(what);
    std::erase_if(shown, [](const auto& object) { return !object->ActiveInHierarchy(); });
    std::ranges::sort(shown, {}, [](const auto& object) {
      // Sorts from top to bottom and, within a row, from left to right. The height is rounded to
      // tenths so that small differences do not split a row: 1.52 and 1.48 both become 15.
      return std::pair(-std::round(object->Position().y * 10), object->Position().x);
    });
    return shown;
  }
  // Places count from 0 among what is shown at this moment, so they shift when an entry leaves the
  // list. If fewer are shown, at throws and the test fails there.
  void TapNth(const std::string& what, std::size_t place) { TapAt(*Shown(what).at(place)); }

  // Stands in for the advert service; a test sets its Result to decide whether the next advert is
  // watched to the end or skipped.
  std::shared_ptr<engine::DesktopAdverts> _adverts = engine::Adverts::Use<engine::DesktopAdverts>();
};

TEST_F(ProgressScreensTest, TheDailyRewardIsTakenOnce) {
  LaunchWith([](server::Player& player) { player["sea"][0].update({{"s", 3}, {"d", "0"}}); });
  Player.WaitFor("DailyRewardPopup/Take");
  LookInBothLanguages("DailyReward");
  // With "s" at 3, the calendar has two rewards behind it and the third, worth 400 credits, is the
  // one to take.
  EXPECT_EQ(Shown("DailyRewardPopup/Taken").size(), 2u);
  const int credits = LocalUser::VCur();
  Player.Tap("DailyRewardPopup/Take");
  EXPECT_EQ(Player.Read("SeasonPassRewardPopup/Value"), "400");
  LookInBothLanguages("SeasonReward");
  Player.GoToLobby();
  // The amount is compared in the client and in the server's saved record, so a reward that is
  // only shown but not kept would be noticed.
  EXPECT_EQ(LocalUser::VCur(), credits + 400);
  EXPECT_EQ(Saved("info")["vcur"], credits + 400);
}

TEST_F(ProgressScreensTest, TheCalendarNamesThingsThemselves) {
  Server.Set("season steps/1/reward=card");
  Server.Set("season steps/1/value=2");
  LaunchWith([](server::Player& player) { player["sea"][0]["d"] = "0"; });
  Player.WaitFor("DailyRewardPopup/Take");
  EXPECT_THAT(ReadAll("Plate/Label"), testing::Each("Common card"));

  Server.Set("season steps/1/reward=wear");
  Server.Set("season steps/1/value=14");
  // The client has the first step from its launch. Only a restart makes it fetch the changed one,
  // so the second label is read after that.
  CustomSceneManager::Instance().RestartGame(false, "test");
  Player.WaitForScene("Menu");
  Player.WaitFor("DailyRewardPopup/Take");
  EXPECT_THAT(ReadAll("Plate/Label"), testing::Each("Storm Helmet"));
}

TEST_F(ProgressScreensTest, ARefusedDailyRewardStillLeadsToTheLobby) {
  LaunchWith([](server::Player& player) { player["sea"][0]["d"] = "0"; });
  Player.WaitFor("DailyRewardPopup/Take");
  const int credits = LocalUser::VCur();
  // Broken only now that the calendar is open, so the launch itself still gets its answers.
  Server.Break("*", {.What = Fault::Kind::Refuse});
  Player.Tap("DailyRewardPopup/Take");
  Player.WaitFor("Lobby/Battle");
  EXPECT_EQ(LocalUser::VCur(), credits);
}

TEST_F(ProgressScreensTest, AServerThatDoesNotAnswerHoldsNobodyAtTheCalendar) {
  LaunchWith([](server::Player& player) { player["sea"][0].update({{"s", 3}, {"d", "0"}}); });
  const int credits = LocalUser::VCur();
  // Five answers in a row are lost, which is longer than he waits at the calendar. He reaches the
  // lobby with his old credits, and the 400 arrive there by a later attempt.
  Server.Break("sea/dbc/", {.What = Fault::Kind::Lose, .Times = 5});
  Player.Tap("DailyRewardPopup/Take");
  Player.Tap("DailyRewardPopup/Leave");
  Player.WaitFor("Lobby/Battle");
  EXPECT_EQ(LocalUser::VCur(), credits);
  Player.WaitUntil([credits] { return LocalUser::VCur() == credits + 400; }, "the reward is there");
}

TEST_F(ProgressScreensTest, AMessageOverTheCalendarLeavesItsWayOut) {
  LaunchWith([](server::Player& player) { player["sea"][0].update({{"s", 3}, {"d", "0"}}); });
  Server.Break("sea/dbc/", {.What = Fault::Kind::Lose, .Times = 5});
  Player.Tap("DailyRewardPopup/Take");
  // The message is laid over the calendar while the request still hangs. Closing it must not take
  // away the way out that appears when the answer stays away.
  PopupManager::Instance()->ShowErrorPopup()->FilltWithText("Link", "lost for a moment", false);
  Player.Tap("GameErrorPopup/Ok");
  Player.WaitFor("DailyRewardPopup/Leave", 8);
}

TEST_F(ProgressScreensTest, AServerThatDoesNotAnswerHoldsNobodyAtHisLevelOrMedals) {
  LaunchWith([this](server::Player& player) {
    // 400 points of experience are enough for level 2, and the two achievements each bring a
    // medal, so both kinds of popup follow one another.
    server::GainExperience(Server.TheWorld(), player, 400);
    player["achievements"] = {Done(27), Done(28)};
  });
  const int credits = LocalUser::VCur();
  // Only these two requests are hit, and each loses five answers. The popups must lead on to the
  // lobby meanwhile.
  for (const char* path : {"pl/cev/", "pl/ra/"}) {
    Server.Break(path, {.What = Fault::Kind::Lose, .Times = 5});
  }
  Player.Tap("NewLevelVideoPopup/Close");
  Player.Tap("NewLevelPopup/Take");
  Player.WaitFor("NewAvailableEquipmentPopup/Continue", 8);
  Player.Tap("NewAvailableEquipmentPopup/Continue");
  Player.Tap("NewMedalPopup/Continue");
  Player.Tap("NewMedalPopup/Continue");
  Player.WaitFor("Lobby/Battle", 8);
  // The requests are repeated behind the lobby. The test waits until none is under way and both
  // medals have arrived before it looks for popups.
  Player.WaitUntil([] { return Ajax::Complete() && Inventory::Instance().Medals().size() == 2; },
                   "the medals are there");
  // Three seconds give a late answer the chance to show its medals again, which it must not do.
  Player.Wait(3);
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen()) << "He has seen them";
  EXPECT_EQ(LocalUser::VCur(), credits + 100);
  // The head of the menu must also have caught up, not only the number behind it.
  EXPECT_EQ(Player.Read("MainMenuHead/Credits/Value"), Vexil::Utils::GetMoneyFormattedStr(credits + 100));
}

TEST_F(ProgressScreensTest, ASeasonIsJoinedItsStepsTakenInTurnAndItsLegendaryTrackBought) {
  Server.Equip({.Level = 3, .Gold = 400});
  LaunchWith([](server::Player& player) {
    // Without this second entry he has not joined the season yet, so the launch leads to the
    // invitation.
    player["sea"].erase(1);
    player["info"]["scur"] = 270;
  });
  Player.WaitFor("SeasonLevelUpPopup/Review");
  LookInBothLanguages("SeasonInvitation");
  Player.Tap("SeasonLevelUpPopup/Review");
  // His 270 points put him 10 points into step 4, so that step begins at 260 and needs 160 more.
  // Three steps lie behind him: one can be taken now, and two are ready but have to wait their
  // turn.
  EXPECT_EQ(Player.Read("SeasonPass/Rank/Points"), "10/160");
  EXPECT_EQ(Player.Read("SeasonPass/Rank/Current"), "4");
  LookInBothLanguages("SeasonPass");
  Player.Tap("SeasonPass/MorePoints");
  Player.WaitFor("MorePoints/Tip");
  LookInBothLanguages("SeasonTip");
  EXPECT_EQ(Shown("Common/Open").size(), 1u);
  EXPECT_EQ(Shown("Common/Ready").size(), 2u);
  EXPECT_EQ(Shown("Legendary/Locked").size(), 30u);

  const int credits = LocalUser::VCur();
  // Place 2 is the third step, which may not be taken before the first two, and the legendary
  // track is not his yet. Neither tap may have an effect, apart from closing the tip.
  TapNth("Steps/Common", 2);
  TapNth("Steps/Legendary", 0);
  RunSeconds(1);
  EXPECT_EQ(Shown("Common/Done").size(), 0u) << "neither is due";
  EXPECT_FALSE(Player.Sees("MorePoints/Tip"));
  for (std::size_t step = 0; step < 3; ++step) {
    // The cells of the track keep their places when they are taken, so the index simply moves on
    // with the steps.
    TapNth("Steps/Common", step);
    Player.Tap("SeasonPassRewardPopup/Continue");
    RunSeconds(0.3f);
  }
  EXPECT_EQ(LocalUser::VCur(), credits + 500 + 500);
  EXPECT_EQ(Shown("Common/Done").size(), 3u);

  Player.Tap("SeasonPass/About");
  LookInBothLanguages("SeasonAbout");
  Player.Tap("Side/Close");
  // The same purchase is made twice, first refused and then accepted. The gold must stay at 400
  // after the refusal and fall by the price of 350 to 50 after the success.
  for (const bool isRefused : {true, false}) {
    Player.Tap("SeasonPass/Buy");
    Player.WaitFor("Pass/Buy");
    Player.Tap("Pass/About");
    // The card stays turned over between the two visits: the first tap shows the information, the
    // second one, in the next round, hides it again.
    EXPECT_EQ(Player.Sees("Pass/Info"), isRefused) << "Each tap turns it over";
    LookInBothLanguages(isRefused ? "SeasonShopInfo" : "SeasonShop");
    Player.Tap("Pass/Buy");
    if (isRefused) {
      Server.Break("*", {.What = Fault::Kind::Refuse});
    }
    Player.Tap("PurchaseConfirmationPopup/Buy");
    if (isRefused) {
      Player.WaitFor("Seasons/txtPassNotBought");
      Player.Tap("GameErrorPopup/Ok");
    }
    Player.WaitFor("SeasonPass/Rank");
    RunSeconds(1);
    EXPECT_EQ(Player.Sees("SeasonPass/Buy"), isRefused);
    EXPECT_EQ(LocalUser::RCur(), isRefused ? 400 : 50);
  }
  TapNth("Steps/Legendary", 0);
  Player.Tap("SeasonPassRewardPopup/Continue");
  LookInBothLanguages("SeasonPassBought");
  // The first legendary reward adds 10 gold to the 50 that were left after the purchase.
  EXPECT_EQ(Saved("info")["rcur"], 60);
  EXPECT_EQ(LocalUser::RCur(), 60);
}

TEST_F(ProgressScreensTest, ASeasonShowsWhatTheServerHasWhenAnswersAreLostOrLate) {
  Server.Equip({.Level = 3, .Gold = 400});
  LaunchWith([](server::Player& player) { player["info"]["scur"] = 400; });
  Allow("[Ajax]");
  // One more loss than the client's number of attempts, so repeating the request alone does not
  // bring an answer. The client then has to go by what the server already holds.
  const Fault lost{.What = Fault::Kind::Lose, .Times = Ajax::ERROR_ATTEMPT + 1};
  const int credits = LocalUser::VCur();
  Player.Tap("Lobby/SeasonPass");
  Player.WaitFor("SeasonPass/Rank");
  RunSeconds(1);
  Server.Break("*", lost);
  TapNth("Steps/Common", 0);
  Player.WaitFor("SeasonPassRewardPopup/Continue", 60);
  Player.Tap("SeasonPassRewardPopup/Continue");
  EXPECT_EQ(LocalUser::VCur(), credits + 500);

  RunSeconds(0.5f);
  Server.Break("*", {.What = Fault::Kind::Delay, .Milliseconds = 1500});
  // With the answer 1.5 seconds late, the same step is tapped twice. It must give one popup and
  // one step done, which makes two with the step before.
  TapNth("Steps/Common", 1);
  TapNth("Steps/Common", 1);
  Player.Tap("SeasonPassRewardPopup/Continue");
  RunSeconds(0.5f);
  EXPECT_EQ(Shown("Common/Done").size(), 2u);

  Player.Tap("SeasonPass/Buy");
  Player.Tap("Pass/Buy");
  Server.Break("*", lost);
  Player.Tap("PurchaseConfirmationPopup/Buy");
  Player.WaitFor("Legendary/Open", 60);
  RunSeconds(1);
  EXPECT_FALSE(PopupManager::Instance()->IsAnyPopupOpen());
  // The purchase went through although its answers were lost. The gold shows that the price of 350
  // was paid once.
  EXPECT_EQ(LocalUser::RCur(), 50);

  // A chest has no popup; it opens on the way home.
  TapNth("Steps/Legendary", 0);
  Player.Tap("SeasonPassRewardPopup/Continue");
  RunSeconds(0.5f);
  TapNth("Steps/Legendary", 1);
  Player.WaitUntil([] { return Shown("Legendary/Done").size() == 2; }, "the chest is taken");
  EXPECT_FALSE(Player.Sees("SeasonPassRewardPopup"));
  Player.Tap("MainMenuHead/Back");
  Player.WaitFor("ChestOpening/Take", 60);
}

TEST_F(ProgressScreensTest, ASeasonOpensOnTheStepThatIsDueAndEndsWithItsTopRank) {
  Server.Equip({.Level = 3});
  LaunchWith([](server::Player& player) {
    player["info"]["scur"] = 11000;
    player["sea"][1]["s"] = 30;
  });
  Player.Tap("Lobby/SeasonPass");
  EXPECT_EQ(Player.Read("SeasonPass/Rank/Points"), "MAX/MAX");
  RunSeconds(2);
  LookInBothLanguages("SeasonEnd");
  // The due step is the last of 30. The list cannot scroll further than its end, so this step
  // stands near the right edge and not further in.
  EXPECT_GT(client::Sight::PixelOf(*Shown("Common/Open").at(0))->x, 1100) << "The list stops at its end";
  TapNth("Common/Open", 0);
  EXPECT_EQ(Player.Read("SeasonPassRewardPopup/Value"), "3 000");
  Player.Tap("SeasonPassRewardPopup/Continue");
  EXPECT_EQ(Shown("Common/Done").size(), 30u);
}

TEST_F(ProgressScreensTest, EveryRewardOfEverySeasonHasItsPictureAndItsTexts) {
  using enum RewardLook::SeasonReward::RewardItemType;
  Launch();
  const auto pass = LocalUser::CurrentSeasonPass();
  const auto popup =
      PopupManager::Instance()->ShowPopup<Popups::SeasonPassRewardPopup>(PopupType::SeasonPassRewardPopup);
  std::map<RewardLook::SeasonReward::RewardItemType, std::string> told;
  for (const auto& season : {LocalUser::Seasons().front()->Data(), pass->Common().Data, pass->Legendary().Data}) {
    for (const RewardLook::SeasonReward& reward : season->RewardItems()) {
      const RewardLook look = RewardLook::Of(reward);
      // A reward needs a real picture: if it has a texture, that must not be the stub, and
      // otherwise it must name a sprite.
      EXPECT_TRUE(look.Texture ? !Vexil::Utils::IsStubTexture(look.Texture) : !look.Sprite.empty()) << look.Label;
      if (reward.RewardType != CHEST) {
        popup->Fill(reward);
        Run();
        // Only the first reward of a kind is kept and photographed; emplace reports whether the
        // kind was new. The popup is still filled for the others, so each text is built once.
        if (told.emplace(reward.RewardType, Player.Read("SeasonPassRewardPopup")).second) {
          Screenshot(Format("SeasonReward_{0}", reward.RewardType));
        }
      }
    }
  }
  EXPECT_THAT(told[BOOSTER], testing::AllOf(HasSubstr("BANDAGES"), HasSubstr(" 5 ")));
  EXPECT_THAT(told[WEAPON_PART], testing::AllOf(HasSubstr("TIN BIRD"), HasSubstr("SPARROW")));
  EXPECT_THAT(told[PREMIUM], HasSubstr("24"));
}

TEST_F(ProgressScreensTest, WhoWaitsForABattleIsRemindedOfHisQuest) {
  LaunchWith([this](server::Player& player) {
    player["dcon"] = {
        {"nT", 0}, {"eT", Server.TheWorld().Now() + 80000}, {"c1", 11}, {"cs1", 0}, {"c2", 17}, {"cs2", 0}, {"c3", 1},
        {"cs3", 0}};
  });
  Player.Tap("Lobby/Battle");
  Player.WaitFor("*Win 2 battles in any mode.*", 30);
  Screenshot("QuestReminder");
}

TEST_F(ProgressScreensTest, AQuestIsChangedDoneAndTakenAndTheNextOneOpensByItself) {
  LaunchWith([this](server::Player& player) {
    const std::int64_t now = Server.TheWorld().Now();
    // The quests end in 80000 seconds, which is 22 hours, 13 minutes and 20 seconds. That is why
    // the time below contains " 22:", and it holds as long as the test gets there within 800
    // seconds.
    player["dcon"] = {{"nT", 0},  {"eT", now + 80000}, {"c1", 11}, {"cs1", 0},
                      {"c2", 17}, {"cs2", 0},          {"c3", 1},  {"cs3", 0}};
  });
  DailyQuestsManager& quests = DailyQuestsManager::Instance();
  EXPECT_THAT(Player.Read("Quests/First"), testing::EndsWith("0 / 2"));
  Player.Tap("Quests/Third");
  EXPECT_EQ(Player.Read("Hover/Goal"), "Win 2 battles in any mode.");
  EXPECT_THAT(Player.Read("Hover/Time"), HasSubstr(" 22:"));
  LookInBothLanguages("QuestHover");

  Player.Tap("Hover/Change");
  LookInBothLanguages("QuestChange");
  Player.Tap("ChangeQuestPopup/Cancel");
  // The skipped advert comes first. The check at the start of the second round shows that it has
  // left quest 11 in place; only the finished one may change it.
  for (const engine::AdvertResult result : {engine::AdvertResult::Skipped, engine::AdvertResult::Finished}) {
    EXPECT_EQ(quests.GetCurrentQuest()->ID(), 11);
    _adverts->Result = result;
    Player.Tap("Quests/First");
    Player.Tap("Hover/Change");
    Player.Tap("ChangeQuestPopup/Watch");
    RunSeconds(1);
  }
  EXPECT_THAT(Player.Read("Quests/First"), HasSubstr("Among the first three"));

  // A finished battle is reported directly instead of being played. First place fulfils the new
  // quest, which asks for one of the first three.
  quests.ProcessQuestsByType({.QuestType = Quests::QuestType::GameMode, .MaxPlaceInTeam = 1}, 1);
  LookInBothLanguages("QuestDone");
  Player.Tap("Quests/Second");
  Player.WaitFor("Hover/Goal");
  EXPECT_FALSE(Player.Sees("Hover/Change")) << "it would cost him his reward";
  Player.Tap("First/Take");
  Player.WaitUntil([&] { return quests.GetCurrentQuest()->Index() == 1; }, "the reward is taken");
  Player.GoToLobby();
  EXPECT_EQ(Saved("dcon")["cs1"], 1);
  EXPECT_TRUE(Player.Sees("First/Rewarded"));
  Player.Tap("Quests/Second");
  EXPECT_TRUE(Player.Sees("Quests/txtNotOpenYet"));
  LookInBothLanguages("QuestDelayed");
  // Moves the client's clock forward by the time left until the next quest, so the wait passes at
  // once and the quest has to open without a tap.
  UnixTime::TimeDifferenceWithPHP += quests.SecLeftToNextQuest();
  Player.WaitFor("Second/InProgress");
}

TEST_F(ProgressScreensTest, TheBackKeyClosesAPopupAndLeavesNoMenuOpen) {
  Server.Equip({.Level = 3});
  Launch();
  Player.Tap("Quests/First");
  Player.Tap("Hover/Change");
  Player.WaitFor("ChangeQuestPopup/Watch");
  Player.Hold("escape");
  Player.WaitUntilGone("ChangeQuestPopup");
  // A menu that the key left open on the first visit would stand in the way on the second.
  for (int visit = 0; visit < 2; ++visit) {
    Player.Tap("Lobby/SeasonPass");
    Player.Tap("Rank/About");
    Player.WaitFor("Info/Close");
    Player.Hold("escape");
    Player.WaitFor("Lobby/Battle");
  }
}

TEST_F(ProgressScreensTest, AchievementsAreTakenOnTheWayAndInTheirWindow) {
  LaunchWith([](server::Player& player) { player["achievements"] = {Done(1), Done(5), Done(10), Done(14)}; });
  Player.WaitFor("CompleteAchievmentsPopup/Take");
  LookInBothLanguages("AchievementsDone");
  const int credits = LocalUser::VCur();
  TapNth("CompleteAchievmentsPopup/Take", 0);
  Player.Tap("RewardPopup/Ok");
  EXPECT_EQ(LocalUser::VCur(), credits + 50);
  RunSeconds(0.5f);
  // The entry taken first has left the list, so place 1 is now the one that stood at place 2
  // before. Its reward is a chest.
  TapNth("CompleteAchievmentsPopup/Take", 1);
  Player.WaitUntil([] { return client::Sight::Locate("ChestOpening/Take").has_value(); }, "the chest is open", 40);
  Screenshot("AchievementChest");
  // A message that comes up over the open chest must leave it there to be taken afterwards.
  PopupManager::Instance()->ShowErrorPopup()->FilltWithText("Link", "lost for a moment", false);
  Player.Tap("GameErrorPopup/Ok");
  Player.Tap("ChestOpening/Take");
  Player.WaitFor("CompleteAchievmentsPopup/Take");
  EXPECT_EQ(Shown("CompleteAchievmentsPopup/Take").size(), 2u);
  Player.GoToLobby();

  Player.Tap("Lobby/Achievements");
  Player.WaitFor("Achievements/Take");
  LookInBothLanguages("Achievements");
  Server.Break("*", {.What = Fault::Kind::Refuse});
  Allow("AchievementManager");
  const int before = LocalUser::VCur();
  TapNth("Achievements/Take", 0);
  // The refused tap must leave the credits as they are and the button usable, since the same place
  // is tapped again below and then pays 50.
  RunSeconds(2);
  EXPECT_EQ(LocalUser::VCur(), before);
  TapNth("Achievements/Take", 0);
  Player.Tap("RewardPopup/Ok");
  EXPECT_EQ(LocalUser::VCur(), before + 50);
  Player.Tap("Tabs/Completed");
  // Two were taken on the way and one here, so of the four only one is left under the current
  // ones.
  EXPECT_EQ(Shown("Achievements/Taken").size(), 3u);
  LookInBothLanguages("AchievementsTaken");
  Player.Tap("Tabs/Current");
  EXPECT_EQ(Shown("Achievements/Take").size(), 1u);
}

TEST_F(ProgressScreensTest, WhatANewLevelOpensIsInViewAtOnce) {
  LaunchWith([](server::Player& player) { player["info"]["lvl"] = 3; });
  Player.GoToLobby();
  EXPECT_EQ(Player.Read("Achievements/Badge"), "8");
  Player.Tap("Lobby/Achievements");
  // Nothing is scrolled between opening the window and this check, so the list itself must start
  // at what is new.
  Player.WaitFor("Achievements/New");
}

TEST_F(ProgressScreensTest, ABeginnersAchievementsBeginWithTheFirst) {
  LaunchWith([](server::Player&) {});
  Player.GoToLobby();
  Player.Tap("Lobby/Achievements");
  RunSeconds(1);
  EXPECT_TRUE(Player.Sees("MARKSMAN I"));
}

TEST_F(ProgressScreensTest, NoEmptyListStaysWhenTheLastAchievementsChestDoesNotOpen) {
  // With a single entry, plain braces could be read as that entry itself; Json::array makes sure
  // that it is a list of one.
  LaunchWith([](server::Player& player) { player["achievements"] = Json::array({Done(10)}); });
  Allow("[ShopChestsManager.");
  Server.Break("ch/op/", {.What = Fault::Kind::Refuse});
  Player.Tap("CompleteAchievmentsPopup/Take");
  Player.Tap("GameErrorPopup/Ok");
  // The refused chest was the only entry. The popup has to close by itself, or he would face a
  // list with nothing in it.
  Player.WaitUntilGone("CompleteAchievmentsPopup");
  Player.GoToLobby();
}

TEST_F(ProgressScreensTest, AnAchievementsChestIsSeenThoughAnotherRewardIsTakenBesideIt) {
  LaunchWith([](server::Player& player) { player["achievements"] = {Done(5), Done(10)}; });
  Server.Break("ch/op/", {.What = Fault::Kind::Delay, .Milliseconds = 300});
  Player.WaitFor("CompleteAchievmentsPopup/Take");
  // Both buttons are looked up before the first tap, because the list changes once an entry is
  // taken and a place would then mean another button.
  const auto buttons = Shown("CompleteAchievmentsPopup/Take");
  // The chest is tapped first but its answer is 300 milliseconds late, so the other reward's popup
  // comes up beside it and lies over the chest as it opens.
  TapAt(*buttons.at(1));
  TapAt(*buttons.at(0));
  Player.WaitFor("RewardPopup/Ok");
  RunSeconds(8);  // the cards turn below it
  Player.Tap("RewardPopup/Ok");
  RunSeconds(2);
  Player.Tap("ChestOpening/Take");
  Player.WaitFor("Lobby/Battle");
}

TEST_F(ProgressScreensTest, AnAchievementsChestLiesOpenUntilItIsTaken) {
  LaunchWith([](server::Player& player) { player["achievements"] = {Done(10), Done(18)}; });
  // Both chests are delayed, so the second one is asked for before the first has opened. Only one
  // can be on the screen; the other has to wait.
  Server.Break("ch/op/", {.What = Fault::Kind::Delay, .Milliseconds = 900, .Times = 2});
  Player.WaitFor("CompleteAchievmentsPopup/Take");
  const auto buttons = Shown("CompleteAchievmentsPopup/Take");
  TapAt(*buttons.at(1));
  TapAt(*buttons.at(0));
  Player.WaitFor("ChestOpening/Drops");
  const std::string first = Player.Read("ChestOpening/Head/Name");
  RunSeconds(3);
  // Neither the back key nor the second chest may replace or close the one that lies open; its
  // name is compared with the one read before.
  Player.Hold("escape");
  Player.WaitUntil([] { return client::Sight::Locate("ChestOpening/Take").has_value(); }, "the cards are turned", 40);
  EXPECT_EQ(Player.Read("ChestOpening/Head/Name"), first);
  EXPECT_EQ(ShopManager::Instance().ChestsManager().Unseen().size(), 1u) << "the other one comes in the lobby";
  // As a chest does that holds his fifth weapon.
  AchievementManager::Instance().BaseAchievementsList().at(22)->SetProgress(5, true);
  Player.Tap("ChestOpening/Take");
  Player.WaitFor("CompleteAchievmentsPopup/Take");
}

TEST_F(ProgressScreensTest, ARestartOverTheOpenChestDoesNotHideLaterPopups) {
  LaunchWith([](server::Player& player) { player["achievements"] = Json::array({Done(10)}); });
  Player.Tap("CompleteAchievmentsPopup/Take");
  Player.WaitFor("ChestOpening/Drops");
  CustomSceneManager::Instance().RestartGame(false, "test");
  Player.WaitFor("Lobby/Battle", 60);
  // If the chest's screen had left something behind at the restart, this message would be hidden
  // and its button could not be tapped.
  PopupManager::Instance()->ShowErrorPopup()->FilltWithText("Link", "lost for a moment", false);
  Player.Tap("GameErrorPopup/Ok");
}

TEST_F(ProgressScreensTest, ALevelIsNotConfirmedAsWatchedWithoutAWholeAdvert) {
  LaunchWith([this](server::Player& player) { server::GainExperience(Server.TheWorld(), player, 2400); });
  // The skipped advert must not hold up the level itself, but the server may not count it as
  // watched. An absent "t9" reads as 0 here, which is just as good.
  _adverts->Result = engine::AdvertResult::Skipped;
  Player.Tap("NewLevelVideoPopup/Watch");
  Player.WaitFor("NewLevelPopup/Take");
  Player.GoToLobby();
  EXPECT_EQ(Saved("ads").value("t9", 0), 0);
  EXPECT_TRUE(Saved("events").empty());
}

TEST_F(ProgressScreensTest, NewLevelsComeOneAfterTheOtherWithWhatTheyOpen) {
  _adverts->Result = engine::AdvertResult::Finished;
  Server.Set("settings/level at which the player is asked to rate=3");
  LaunchWith([this](server::Player& player) { server::GainExperience(Server.TheWorld(), player, 2400); });
  EXPECT_EQ(Player.Read("NewLevelVideoPopup/Level"), "2");
  EXPECT_THAT(Player.Read("NewLevelVideoPopup"), HasSubstr(" 100 credits "));
  LookInBothLanguages("LevelOffer");
  const int credits = LocalUser::VCur();
  Player.Tap("NewLevelVideoPopup/Watch");
  EXPECT_EQ(Player.Read("NewLevelPopup/Level"), "2");
  // The level gives 100 credits and the watched advert another 100, so the popup shows 200.
  EXPECT_EQ(ReadAll("NewLevelPopup/Reward").front(), "200") << "with those for the advert";
  LookInBothLanguages("Level");
  Player.Tap("NewLevelPopup/Take");
  // The popup for level 3 is the same one with new contents, so waiting for its button would not
  // tell the two apart; its number does.
  Player.WaitUntil([this] { return Player.Read("NewLevelPopup/Level") == "3"; }, "the next level is shown");
  Player.Tap("NewLevelPopup/Take");
  Player.WaitFor("NewAvailableEquipmentPopup/Item");
  LookInBothLanguages("LevelEquipment");
  Player.Tap("NewAvailableEquipmentPopup/Continue");
  Player.WaitFor("RateUsPopup/Later");
  Player.GoToLobby();
  // At least 200 from level 2 and 150 from level 3. The next line then demands that client and
  // server agree on the exact sum.
  EXPECT_GE(LocalUser::VCur(), credits + 200 + 150);
  EXPECT_EQ(Saved("info")["vcur"], LocalUser::VCur());
  EXPECT_EQ(Saved("ads")["t9"], 1);
  EXPECT_TRUE(Saved("events").empty());
}

TEST_F(ProgressScreensTest, NoAdvertIsOfferedForALevelWithoutCredits) {
  // Level 2 now gives something other than credits, so there is nothing for an advert to double
  // and the reward popup has to come first.
  Server.Set(R"(level rewards/2/rewards=[{"it":4,"v":5,"id":1}])");
  LaunchWith([this](server::Player& player) { server::GainExperience(Server.TheWorld(), player, 400); });
  EXPECT_EQ(Player.Read("NewLevelPopup/Level"), "2");
  EXPECT_EQ(ReadAll("NewLevelPopup/Reward").front(), "5");
}

TEST_F(ProgressScreensTest, ANewLeagueHasItsFanfareAndGivesTheMusicBack) {
  engine::Settings::SetInt("MaxUserLeague1001", 1);
  // Listening starts before the launch, because the fanfare already sounds while the first popup
  // comes up.
  const engine::EventTarget ear;
  std::vector<std::string> heard;
  engine::Audio::OnPlayed().Add(&ear, "fanfare", [&heard](engine::AudioSource&, engine::AudioClip& clip, float volume) {
    // A clip played without volume is noted as an empty name, so only an audible fanfare is
    // counted.
    heard.push_back(volume > 0 ? clip.Name() : "");
  });
  LaunchWith([](server::Player& player) { player["info"]["trop"] = 700; });
  EXPECT_EQ(Player.Read("NewLeaguePopup/Name"), "SILVER");
  // Read while the popup is up and the music is turned down. Back in the lobby it must be twice as
  // loud; the check against 0 keeps silence from passing, as twice nothing is nothing.
  const float lowered = SoundManager::Instance().UIMusicSource()->Volume();
  RunSeconds(1);
  EXPECT_EQ(std::ranges::count(heard, "new_league"), 1);
  LookInBothLanguages("League");
  Player.GoToLobby();
  EXPECT_GT(lowered, 0);
  EXPECT_EQ(SoundManager::Instance().UIMusicSource()->Volume(), 2 * lowered);
}

TEST_F(ProgressScreensTest, MedalsAreEarnedListedExplainedAndChosen) {
  engine::App::SetScreen(1280, 720);  // where the last tile's hover needs to give way
  LaunchWith([](server::Player& player) { player["achievements"] = {Done(27), Done(28), Done(33)}; });
  Player.WaitFor("NewMedalPopup/Continue");
  LookInBothLanguages("NewMedal");
  Player.GoToLobby();
  EXPECT_EQ(Inventory::Instance().Medals().size(), 3u);

  const auto rewards = WindowsManager::Instance()->Show(WindowType::BattleRewards).Cast<BattleRewardsWindow>();
  rewards->FillLocalUser();
  RunSeconds(1);
  EXPECT_EQ(Shown("BattleRewards/Tile").size(), 6u) << "three earned, and the next of three families";
  EXPECT_EQ(Shown("Tile/Fog").size(), 3u);
  TapNth("BattleRewards/Tile", 5);
  EXPECT_THAT(Player.Read("Hover/Goal"), HasSubstr("RANK II"));
  LookInBothLanguages("Medals");
  const auto corners = client::Sight::Find("Hover/Frame")->Get<engine::Widget>()->WorldCorners();
  // The right edge of the screen lies at its width divided by its height, 1280 / 720 or about
  // 1.78, and the hover of the last tile must stay inside it.
  EXPECT_LT(corners[2].x, 1280.f / 720);

  rewards->FillUser(LocalUser::UserID());
  // His own list was on show just before. It must be emptied at once, so that it is not taken for
  // the other player's until the answer comes.
  EXPECT_EQ(Shown("BattleRewards/Tile").size(), 0u) << "nobody else's while the answer is on its way";
  RunSeconds(1);
  EXPECT_EQ(Shown("BattleRewards/Tile").size(), 3u);
  rewards->FillUser(LocalUser::UserID() + 1);
  // An empty list is not yet an answer: the text that says there are none may appear only when the
  // server has replied.
  EXPECT_FALSE(Player.Sees("Medals/txtNone")) << "before the answer";
  Player.WaitFor("Medals/txtNone");
  LookInBothLanguages("MedalsNone");

  const auto medals = WindowsManager::Instance()->Show(WindowType::Medals).Cast<MedalsWindow>();
  RunSeconds(1);
  EXPECT_EQ(Shown("Medals/Tile").size(), 4u);
  EXPECT_EQ(Shown("Tile/About").size(), 3u);
  TapNth("Medals/Tile", 2);
  // Leaves the tab and comes back, so the choice has to survive the list being changed. Opening
  // the explanation of another tile must not alter it either.
  Player.Tap("Tabs/Second");
  Player.Tap("Tabs/First");
  TapNth("Tile/About", 0);
  LookInBothLanguages("MedalChoice");
  EXPECT_EQ(medals->SelectedMedal_1()->ItemID(), 2);
  // One tile was chosen, so only the first place is filled and the second stays empty.
  EXPECT_EQ(medals->SelectedMedal_2(), nullptr);
  EXPECT_TRUE(Shown("Medals/Tile")[2]->Child("Selected")->ActiveSelf());
}

}  // namespace
