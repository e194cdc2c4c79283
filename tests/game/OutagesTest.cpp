/*
 * Cuts the player off from the web server around a purchase and around midnight, and checks that
 * afterwards client and server agree on his weapons and credits without a restart of the game.
 * GoAway makes requests fail in the manner of the test parameter, ComeBack waits and then mends
 * the server, and ExpectAllIsHis compares both sides. GoToMidnight moves the clocks of server and
 * client together, so that the day can end during an outage or a battle.
 */
#include "boot/CustomSceneManager.h"
#include "data/catalogue/Weapon.h"
#include "economy/ShopManager.h"
#include "engine/text/DateTime.h"
#include "foundation/UnixTime.h"
#include "network/web/Ajax.h"
#include "profile/Inventory.h"
#include "profile/LocalUser.h"
#include "progression/DailyQuestsManager.h"
#include "tests/support/BattleGameTest.h"

namespace {

using server::Fault;

constexpr int DAY = 24 * 60 * 60;
constexpr int FIVE_ENEMIES = 1;
constexpr int REWARD = 100;  // credits

// The web server is away for a while, and something on the way to it answers in its own words.
struct Outage {
  const char* Name;
  Fault::Kind What;
  const char* Text;
  int Status;
};
void PrintTo(const Outage& outage, std::ostream* out) {
  *out << outage.Name;
}

// Afterwards the player has what the server has for him, without a new start.
class OutagesTest : public test::BattleGameTest,
                    public engine::EventTarget,
                    public testing::WithParamInterface<Outage> {
 protected:
  OutagesTest() : BattleGameTest(server::Options{.Newcomer = {.Level = 30, .Credits = 900'000}}) { Allow(""); }

  void SetUp() override {
    Launch();
    _player = LocalUser::UserID();
    // A restart would also bring everything up to date and hide what is tested, so ExpectAllIsHis
    // wants this count to be 0.
    CustomSceneManager::OnRestart.Add(this, "restart", [this] { ++_restarts; });
  }

  // The server gives it to him, but is heard of no more.
  void BuyWeapon() {
    const auto& weapons = ShopManager::Instance().Weapons();
    // The first weapon for slot 1 that he lacks, may have at his level 30 and pays for in credits,
    // since credits are what is compared later.
    const auto onSale = std::ranges::find_if(weapons, [](const auto& weapon) {
      return weapon->Slot() == 1 && !weapon->IsBuyed() && weapon->IsEnabled() && weapon->NeedLvl() <= 30 &&
             weapon->ShopCost() && weapon->ShopCost()->SelectedVCost() > 0;
    });
    Server.Break("buy/bweap/", {.What = Fault::Kind::Lose});
    GoAway();
    ShopManager::Instance().BuyWeapon(*onSale);
  }
  void GoAway() {
    const auto& [name, what, text, status] = GetParam();
    Server.Break("*", {.What = what, .Text = text, .Status = status, .Times = -1});
  }
  void ComeBack(float after) {
    const std::size_t before = Server.TheWeb().Requests().size();
    Player.Wait(after);
    // The client may ask again during the outage, but no faster than its own waiting time allows,
    // with 5 requests to spare. If that time were 5 seconds, 30 seconds would allow 30 / 5 + 5 =
    // 11.
    EXPECT_LE(Server.TheWeb().Requests().size() - before, after / Ajax::ERROR_WAIT_SEC + 5);
    MendServer();
  }

  // Seconds before the end of a day on which he has finished a quest, or is about to.
  void GoToMidnight(int secondsLeft, bool isDone) {
    // The next multiple of a day: at 100,000 seconds the division gives 1, so midnight is 2 *
    // 86,400 = 172,800.
    const std::int64_t midnight = (UnixTime::CurrentPHPTime() / DAY + 1) * DAY;
    {
      const auto held = Server.Hold();
      (*Server.TheWorld().Find(_player))["dcon"] = {{"c1", FIVE_ENEMIES}, {"c2", 0},  {"c3", 0}, {"cs1", 0},
                                                    {"cs2", 0},           {"cs3", 0}, {"nT", 0}, {"eT", midnight}};
    }
    LocalUser::RequestRefreshLite();
    Player.WaitUntil([this] { return Quests().TodayQuests().size() == 1; }, "his only quest");
    // The server's clock gets a fixed lead over real time and goes on running; at this moment it
    // reads secondsLeft before midnight.
    const std::int64_t lead = midnight - secondsLeft - engine::DateTime::UtcNow().ToUnixSeconds();
    {
      const auto held = Server.Hold();
      Server.TheWorld().Clock = [lead] { return engine::DateTime::UtcNow().ToUnixSeconds() + lead; };
    }
    // The client reckons with an offset of its own, which is moved to the same moment. If only one
    // side moved, they would disagree on which day it is.
    UnixTime::TimeDifferenceWithPHP += midnight - secondsLeft - UnixTime::CurrentPHPTime();
    if (isDone) {
      Finish();
    }
  }
  static Quests::DailyQuestsManager& Quests() { return Quests::DailyQuestsManager::Instance(); }
  static void Finish() { Quests().ProcessQuestsByType(Quests().GetCurrentQuest()->Action(), 5); }
  void ExpectNextDay() {
    // The old day was given a single quest, so three of them can only be the new day's.
    Player.WaitUntil([] { return Quests().TodayQuests().size() == 3; }, "the next day's quests", 60);
  }

  void ExpectAllIsHis(std::size_t weapons, int credits) {
    Player.WaitUntil([&] { return Inventory::Instance().Weapons().size() == weapons; }, "his weapons", 90);
    Player.WaitUntil(Ajax::Complete, "all is answered", 60);
    EXPECT_EQ(LocalUser::UserID(), _player);
    EXPECT_EQ(Saved("inventory")["we"].size(), weapons);
    EXPECT_EQ(Saved("info")["vcur"], credits);
    EXPECT_EQ(LocalUser::VCur(), credits);
    EXPECT_EQ(_restarts, 0);
  }

  int _player = 0;
  int _restarts = 0;
};

TEST_P(OutagesTest, CostNothing) {
  const std::size_t weapons = Inventory::Instance().Weapons().size();
  BuyWeapon();
  ComeBack(30);
  // The credits are read from the server after the outage, so here the client has to catch up with
  // whatever the server has booked.
  ExpectAllIsHis(weapons + 1, Saved("info")["vcur"]);

  // Over midnight.
  GoToMidnight(10, true);
  const int credits = LocalUser::VCur();
  GoAway();
  // He goes away about 10 seconds before midnight and comes back some 30 seconds after it, so the
  // day changes while nothing can be asked.
  ComeBack(40);
  ExpectNextDay();
  ExpectAllIsHis(weapons + 1, credits + REWARD);
}

TEST_P(OutagesTest, ABattleOverMidnightStillFinishesItsQuest) {
  const std::size_t weapons = Inventory::Instance().Weapons().size();
  GoToMidnight(40, false);
  CreateBattle(GameModeType::DEATHMATCH);
  BuyWeapon();
  ComeBack(15);
  // The outage of 15 seconds is over well before midnight, 40 seconds off. The quest is finished
  // in the battle only when its day has been over for more than 20 seconds, and must still be
  // paid.
  Player.WaitUntil([] { return Quests().SecLeftToAllQuestsUpdating() < -20; }, "the day is over", 60);
  Finish();
  const int credits = Saved("info")["vcur"];
  LeaveByMenu();
  ExpectNextDay();
  ExpectAllIsHis(weapons + 1, credits + REWARD);
}

// The first gives no answer at all. The last comes with status 200 but with a page instead of
// data, so the status alone does not show that it failed.
INSTANTIATE_TEST_SUITE_P(Of, OutagesTest,
                         testing::Values(Outage{"TheLink", Fault::Kind::Ignore, "", 0},
                                         Outage{"TheServer", Fault::Kind::Answer, "<h1>502 Bad Gateway</h1>", 502},
                                         Outage{"TheWiFi", Fault::Kind::Answer, "<h1>Welcome! Log in here</h1>", 200}),
                         [](const auto& info) { return info.param.Name; });

}  // namespace
