/*
 * Moves the clock over the end of a day, a season or a rental and checks what a running client
 * makes of it. Most tests seed the stored player, start shortly before midnight, launch, and then
 * break the server's answers or wait for the change. Several compare the client's figures with the
 * saved record, so a reward booked on one side alone shows up. The starting time and the player's
 * record have to be set before the launch, and the waiting helpers need the midnight that the
 * launching helper stores.
 */
#include <thread>

#include "boot/CustomSceneManager.h"
#include "data/catalogue/Weapon.h"
#include "economy/BankManager.h"
#include "economy/ShopManager.h"
#include "economy/ShopUpgradesManager.h"
#include "engine/text/DateTime.h"
#include "foundation/UnixTime.h"
#include "platform/ads/ADSSetting.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/DailyQuestsManager.h"
#include "progression/GroupedSeasonPass.h"
#include "server/Gifts.h"
#include "server/web/Calendar.h"
#include "tests/support/BattleGameTest.h"

namespace {

using engine::DateTime;
using engine::TimeSpan;
using server::Fault;

constexpr std::int64_t DAY = 24 * 60 * 60;
constexpr int WIN_A_BATTLE = 10;     // 200 credits
constexpr int WIN_TWO_BATTLES = 11;  // a chest

// Who plays while a day, a season or more ends.
class CalendarTest : public test::BattleGameTest {
 protected:
  CalendarTest() : BattleGameTest({.Newcomer = {.Level = 10}}) {}

  static std::int64_t Now() { return DateTime::UtcNow().ToUnixSeconds(); }
  static void SetNow(std::int64_t now) { engine::Time::Test::SetUtcNow(DateTime::FromUnixSeconds(now).Ticks()); }
  // The first quest of his day asks for won battles, and a pack is on offer only on the next one.
  void LaunchBeforeMidnight(int seconds, int quest = WIN_A_BATTLE) {
    // The division drops the part of the day already gone, and one more day gives the coming
    // midnight in UTC: 100,000 becomes 1, then 2, then 172,800.
    const std::int64_t midnight = (Now() / DAY + 1) * DAY;
    SetNow(midnight - seconds);
    ChangeNewcomer([=](server::Player& player) {
      player["dcon"] = {{"nT", 0},  {"eT", midnight}, {"c1", quest}, {"cs1", 0},
                        {"c2", 17}, {"cs2", 0},       {"c3", 1},     {"cs3", 0}};
    });
    Server.Set(Format("item packs/4/day={0}", DateTime::FromUnixSeconds(midnight).Day()));
    Launch();
    _midnight = midnight;
  }
  void WaitForMidnight() {
    // Needs LaunchBeforeMidnight first: with _midnight still 0 the wait would end at once.
    Player.WaitUntil([this] { return Now() >= _midnight; }, "it is midnight", 200);
  }
  void WaitForNewQuests() {
    // The seeded quests end exactly at _midnight (eT above), so only the later end of the next
    // day's quests passes this strict comparison.
    Player.WaitUntil([this] { return Quests().TimeWhenAllQuestsWillBeUpdated() > _midnight; }, "the new quests", 200);
  }
  static Quests::DailyQuestsManager& Quests() { return Quests::DailyQuestsManager::Instance(); }
  static void FinishQuest() {
    // Feeds the quest its own action with the full target as the amount, so one call is enough
    // whatever the quest asks for.
    Quests().ProcessQuestsByType(Quests().GetCurrentQuest()->Action(), Quests().GetCurrentQuest()->TargetValue());
  }
  static auto Offer() { return ShopManager::Find(BankManager::UniqueSetPacks(), 4); }
  std::ptrdiff_t Asked(const std::string& path) {
    return std::ranges::count_if(Server.TheWeb().Requests(),
                                 [&](const std::string& target) { return target.find(path) != target.npos; });
  }

  std::int64_t _midnight = 0;
};

TEST_F(CalendarTest, AFinishedQuestIsPaidBeforeTheNextDaysCome) {
  LaunchBeforeMidnight(60);
  FinishQuest();
  // Read after the quest is finished but before it is paid, so the 200 credits below must come
  // from the reward itself.
  const int credits = LocalUser::VCur();
  Server.Break("contract/cc/", {.What = Fault::Kind::Lose});
  WaitForNewQuests();
  Player.Tap("RewardPopup/Ok");
  EXPECT_EQ(LocalUser::VCur(), credits + 200);
  EXPECT_EQ(Saved("info")["vcur"], credits + 200);
  EXPECT_EQ(Quests().GetCurrentQuest()->Index(), 0);
  EXPECT_FALSE(Quests().GetCurrentQuest()->IsCompleted());
}

// Those of one request, and of some attempts of the next one.
class LostRewardTest : public CalendarTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Answers, LostRewardTest, testing::Values(6, 7));

TEST_P(LostRewardTest, IsSeenAndTheNextDaysQuestIsOpen) {
  LaunchBeforeMidnight(60, WIN_TWO_BATTLES);
  FinishQuest();
  Server.Break("contract/cc/", {.What = Fault::Kind::Lose, .Times = GetParam()});
  WaitForNewQuests();
  Player.WaitFor("ChestOpening/Drops");
  EXPECT_EQ(Saved("dcon")["cs1"], 0);
}

TEST_F(CalendarTest, WhoTakesHisRewardAtMidnightIsPaidOnce) {
  LaunchBeforeMidnight(60);
  FinishQuest();
  const int credits = LocalUser::VCur();
  Server.Break("contract/cc/", {.What = Fault::Kind::Lose});
  WaitForMidnight();
  // This tap falls between midnight and the new quests, when the change of day is after the same
  // reward.
  Player.Tap("First/Take");
  WaitForNewQuests();
  Player.Tap("RewardPopup/Ok");
  // Leaves time for a late second payment, which would make the sum credits + 400.
  Player.Wait(5);
  EXPECT_EQ(LocalUser::VCur(), credits + 200);
  EXPECT_EQ(Saved("info")["vcur"], credits + 200);
  EXPECT_EQ(Saved("dcon")["cs1"], 0);
}

TEST_F(CalendarTest, ARewardThatIsRefusedHoldsTheNextDayNotUp) {
  Allow("[DailyQuestsManager.CompleteAndTakeReward]");
  LaunchBeforeMidnight(60);
  FinishQuest();
  Server.Break("contract/cc/", {.What = Fault::Kind::Refuse, .Times = -1});
  WaitForNewQuests();
  Player.Wait(60);
  // A lost answer is worth another try, a refusal is not: a long wait has passed and the count is
  // still one.
  EXPECT_EQ(Asked("contract/cc/"), 1);
}

TEST_F(CalendarTest, ABattleThatOutlastsTheDayFinishesItsQuestAndMayBringALevel) {
  ChangeNewcomer([](server::Player& player) { player["experience"] = 29'499; });
  LaunchBeforeMidnight(60);
  test::Puppet& enemy = CreateBattle(GameModeType::TEAM_DEATHMATCH, 1);
  Spawn();
  Spawn(enemy);
  WaitForMidnight();
  // Puts the deciding kill clearly past midnight, although the battle began the day before.
  RunSeconds(5);
  Kill(enemy);
  WaitForMenu();
  WaitForNewQuests();
  WaitForMenu();
  EXPECT_EQ(LocalUser::Level(), 11);
  EXPECT_EQ(Asked("contract/cc/"), 1);
  EXPECT_EQ(Saved("info")["vcur"], LocalUser::VCur());
  EXPECT_FALSE(Quests().GetCurrentQuest()->IsCompleted()) << "It counted for yesterday's";
  EXPECT_NE(Offer(), nullptr);
}

TEST_F(CalendarTest, TheOfferOfTheNewDayReachesWhoIsPlaying) {
  LaunchBeforeMidnight(60);
  EXPECT_EQ(Offer(), nullptr);
  Server.Set("item packs/4/in lobby=1");
  Player.WaitUntil([] { return Offer() != nullptr; }, "the offer is there", 200);
  // The offer lasts until the following midnight: if it arrives 5 seconds into the day, 86,395
  // seconds are left.
  EXPECT_NEAR(Offer()->AvailabilitySecLeft(), static_cast<float>(_midnight + DAY - Now()), 3);
  Player.Tap("Lobby/Shop");
  Player.Tap("Tabs/Packs");
  Player.WaitFor("Bank/ShopSets_4");
  CustomSceneManager::Instance().LoadScene("Menu");
  Player.WaitFor("OnlyTodayBankSetPopup/Close");
}

TEST_F(CalendarTest, TheNextSeasonComesAlsoToWhoAskedForItTooEarly) {
  const std::int64_t end = server::SeasonEnd(Now());
  SetNow(end - 60);
  Launch();
  Player.Tap("Lobby/SeasonPass");
  // Shifts the client's reckoning of the server's time by five seconds, so it takes the season for
  // over while the server still runs the old one.
  UnixTime::TimeDifferenceWithPHP += 5;
  Player.WaitFor("Gui/txtSeasonIsOver", 100);
  Player.WaitUntilGone("Gui/txtSeasonIsOver", 100);
  EXPECT_GT(LocalUser::CurrentSeasonPass()->TimeToEndSeason().Days(), 80);
}

TEST_F(CalendarTest, WhoOpensHisLaptopTheNextDaySeesWhatHasRunOut) {
  ChangeNewcomer([](server::Player& player) { player["info"]["pE"] = Now() + 7200; });
  LaunchBeforeMidnight(3600);
  FinishQuest();
  const int credits = LocalUser::VCur();
  EXPECT_TRUE(LocalUser::HavePremium());
  SetNow(Now() + DAY);
  Player.WaitUntilGone("Lobby/Battle");
  Player.GoToLobby();
  EXPECT_FALSE(LocalUser::HavePremium());
  EXPECT_GE(LocalUser::VCur(), credits + 200) << "for the quest; the new day's reward may have come, too";
  // Counted once the lobby is back; a number that grows during the wait would mean the client logs
  // in over and over.
  const auto logIns = Asked("auth/");
  Player.Wait(5);
  EXPECT_EQ(Asked("auth/"), logIns);
}

// In frames of a second. The server takes 30 of them to fail.
TEST_F(CalendarTest, YesterdaysRewardKeepsNobodyFromTheMenuForLong) {
  LaunchBeforeMidnight(3600);
  FinishQuest();
  Allow("");
  // 600 real milliseconds at 20 for each frame below make the 30 frames.
  Server.Break("contract/cc/", {.What = Fault::Kind::Answer, .Status = 504, .Milliseconds = 600, .Times = -1});
  SetNow(Now() + DAY);
  Player.WaitUntilGone("Lobby/Battle");
  const float start = engine::Time::Now();
  // The 1,500 seconds only end the loop for a client that never arrives. The real limit is the 250
  // below, room for about eight failed answers of 30 seconds.
  while (engine::Scenes::Active().Name() != "Menu" && engine::Time::Now() < start + 1500) {
    engine::Time::Test::RunFrame(1);
    Server.ServeNow();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  EXPECT_LT(engine::Time::Now() - start, 250);
}

// The number of seconds since 1970 has outgrown 32 bits.
TEST_F(CalendarTest, RentsUpgradesAndAdvertsAlsoEndAfter2038) {
  constexpr int RENTED = 102;
  // This is 2,222,164,800 seconds, above the 2,147,483,647 that a signed 32-bit number can hold.
  SetNow(DateTime(2040, 6, 1, 12).ToUnixSeconds());
  ChangeNewcomer([this](server::Player& player) {
    server::Give(Server.TheWorld(), player, "we", RENTED, 3600);
    // The second rental adds to the first, hence 7,200 seconds below and not 3,600.
    server::Give(Server.TheWorld(), player, "we", RENTED, 3600);
    // Cut to a signed 32-bit number, this end would turn negative and lie far in the past, and no
    // upgrade would be under way.
    player["inventory"]["ks"][0].update({{"u_id", 1}, {"u_eD", Now() + 600}});
    player["ads"] = {{"t", Now() + 1800}, {"t3", 2}};
  });
  Launch();
  const auto weapon = ShopManager::Find(Inventory::Instance().Weapons(), RENTED);
  ASSERT_NE(weapon, nullptr);
  EXPECT_NEAR(weapon->Duration()->TotalSecLeft(), 7200, 60);
  EXPECT_NE(ShopManager::Instance().UpgradesManager().CurrentActiveDelayedUpgrade(), nullptr);
  EXPECT_EQ(Vexil::ADS::ADSSetting::CountPlace(Vexil::ADS::ADSType::ChangeContract), 2);
}

}  // namespace
