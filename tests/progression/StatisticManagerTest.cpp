/*
 * Follows the statistics of the player and of others from the web server to the manager: the first
 * loading, growth by battle results, profiles on request and paid resets. The fixture writes known
 * numbers to the server, loads them and calls Init, and the tests start from that state. Requests
 * run asynchronously, so a test waits with Await before it reads what they bring. Updated collects
 * the ids in the order in which the manager announced them.
 */
#include "progression/StatisticManager.h"

#include "data/catalogue/Cards.h"
#include "engine/text/Format.h"
#include "tests/progression/ProgressionTest.h"

namespace {

using engine::Value;
using Ratings::BattleCounts;
using Ratings::UserRatingAdvanced;
using server::Json;
using testing::ElementsAre;
using ClearType = StatisticManager::ClearType;

class StatisticManagerTest : public test::ProgressionTest {
 protected:
  StatisticManagerTest() {
    Remember();
    Load();
    // Subscribed before Init, so that the announcement of the first loading is heard too.
    Manager.OnUserHasBeenUpdatedEvent.Add(&_ear, "updated",
                                          [this](const auto& rating) { Updated.push_back(rating->UserID()); });
    Manager.Init();
    EXPECT_TRUE(Await(&Ajax::Complete));
  }
  void Remember() {
    const auto held = Server.Hold();
    Me()["info"]["un"] = "Me";
    Me()["info"]["rcur"] = 1000;
    Me()["statistics"] = {{"k", 10}, {"d", 4}, {"sh", 200}, {"hi", 50}, {"pt", 60}, {"mdo", 3}, {"ka", 7}, {"w", 2}};
    // Weapon 41 has no shots, so its accuracy must come out as 0 although nothing can be divided;
    // 9999 isn't in the catalogue and is left out on loading.
    Me()["weaponStatistics"] = {{{"wid", 31}, {"k", 3}, {"sh", 8}, {"hi", 2}},
                                {{"wid", 41}, {"k", 7}, {"sh", 0}, {"hi", 5}},
                                {{"wid", 9999}, {"k", 50}}};
  }
  const UserRatingAdvanced& Mine() const { return *Manager.LocalUserAdvanced(); }
  std::vector<std::string> Weapons() const {
    std::vector<std::string> weapons;
    for (const Ratings::UserRatingWeapon& weapon : Mine().WeaponStat()) {
      weapons.push_back(Format("{0}: {1}, {2}%", weapon.WeaponID, weapon.Kill, weapon.Accuracy));
    }
    return weapons;
  }
  // What the handler heard, if the answer came at all.
  StatisticManager::Rating View(int userID) {
    StatisticManager::Rating seen;
    int answers = 0;
    // The handler writes to locals of this function, so it has to be called before the return;
    // that is what Await is for.
    Manager.View(userID, [&](const StatisticManager::Rating& rating) {
      seen = rating;
      ++answers;
    });
    EXPECT_TRUE(Await(&Ajax::Complete));
    EXPECT_EQ(answers, 1);
    return seen;
  }

  StatisticManager& Manager = StatisticManager::Instance();
  std::vector<int> Updated;

 private:
  engine::EventTarget _ear;
};

TEST_F(StatisticManagerTest, ThePlayersOwnGrowWithEachBattle) {
  EXPECT_EQ(Mine().Name(), "Me");
  EXPECT_EQ(Mine().Kill, 10);
  EXPECT_EQ(Mine().KillAssist, 7);
  EXPECT_EQ(Mine().KD, 2.5f);
  EXPECT_EQ(Mine().Accuracy, 25);
  EXPECT_EQ(Mine().PlayedTimeString(), "60 min");
  EXPECT_EQ(Mine().MedalID_1(), -1) << "the default one";
  EXPECT_THAT(Weapons(), ElementsAre("41: 7, 0%", "31: 3, 25%")) << "those that the catalogue has";
  EXPECT_THAT(Updated, ElementsAre(LocalUser::UserID()));

  // Counts are added and maxima kept: 10 + 5 kills and 60 + 1 minutes, but mdo stays at 3 against
  // 2. Assists stay at 7 here, and the text under w changes nothing.
  const BattleCounts battle = {{"k", 5},  {"d", std::int64_t{1}}, {"pt", 1}, {"mdo", 2}, {"mre", 4},
                               {"ka", 9}, {"trop", 30},           {"s", {}}, {"w", "x"}};
  // Entries without a wid, or that aren't maps, are skipped. Weapon 9999 is listed from now on,
  // with 1 hit in 4 shots as 25%, and the order follows the kills: 8, 7, 1.
  const std::vector<Value> weapons = {BattleCounts{{"wid", 31}, {"k", 5}, {"sh", 2}}, BattleCounts{{"k", 99}}, 7,
                                      BattleCounts{{"wid", 9999}, {"k", 1}, {"sh", 4}, {"hi", 1}}};
  Save({{std::uint8_t{10}, weapons}, {std::uint8_t{11}, battle}});
  ASSERT_TRUE(Await([this] { return Mine().Kill == 15; }));
  EXPECT_EQ(Mine().Death, 5);
  EXPECT_EQ(Mine().Win, 2);
  EXPECT_EQ(Mine().MaxDomination, 3);
  EXPECT_EQ(Mine().MaxRevenge, 4);
  EXPECT_EQ(Mine().KillAssist, 7);
  EXPECT_EQ(Mine().Trophies(), LocalUser::Trophies() + 30);
  EXPECT_EQ(Mine().PlayedTimeString(), "1 h 1 min");
  EXPECT_THAT(Weapons(), ElementsAre("31: 8, 25%", "41: 7, 0%", "9999: 1, 25%"));
  EXPECT_EQ(Mine().FavoriteWeapon()->Weapon, Weapon(41)) << "only the web server chooses it";

  // Nothing of these can be added.
  Save({{std::uint8_t{10}, 1}, {std::uint8_t{11}, std::vector<Value>{}}});
  // A good save after the odd one, so that there is something to wait for. Waiting for a change
  // from 15, and not for 16, lets the last line show a wrong sum.
  Save({{std::uint8_t{11}, BattleCounts{{"k", 1}}}});
  ASSERT_TRUE(Await([this] { return Mine().Kill != 15; }));
  EXPECT_EQ(Mine().Kill, 16);
}

TEST_F(StatisticManagerTest, OthersAreAskedForOnce) {
  int other = 0;
  {
    const auto held = Server.Hold();
    server::Player& player = *Server.TheWorld().Register("another device").Player;
    other = player.Id;
    player["info"]["un"] = R"(\u017baba "Frog")";  // some servers write it so
    player["cl"] = {{"cid", 5}, {"n", R"(\u017b Pond)"}, {"t", "PND"}};
    // Without deaths KD is the number of kills, 3.
    player["statistics"] = {{"k", 3}, {"d", 0}};
  }
  for (int i = 0; i < 2; ++i) {
    const StatisticManager::Rating rating = View(other);
    EXPECT_EQ(rating->UserID(), other);
    EXPECT_EQ(rating->Name(), "Żaba \"Frog\"");
    EXPECT_EQ(rating->ClanNameWithTag(), "[PND] Ż Pond");
    EXPECT_EQ(rating->KD, 3);
  }
  EXPECT_EQ(View(501)->Name(), "Anouk") << "from the tables of the leagues";
  EXPECT_EQ(View(LocalUser::UserID())->Name(), "Me");
  EXPECT_THAT(Updated, ElementsAre(LocalUser::UserID(), other, other, 501, LocalUser::UserID()));
  // Five announcements but three requests: the second look at the other player and the look at
  // oneself are answered from memory.
  EXPECT_EQ(Requests("pl/i/&v=1&w=1&ui=").size(), 3);
  EXPECT_TRUE(Manager.View(0, nullptr)) << "nobody waits for nobody";
  EXPECT_TRUE(Ajax::Complete());
}

TEST_F(StatisticManagerTest, AProfileComesLateOrNotAtAll) {
  int player = 500;
  for (const server::Fault& fault : LateOrLost()) {
    Server.Break("pl/i/", fault);
    // Each fault gets a fresh id, since a profile that is already known would be answered without
    // a request.
    EXPECT_FALSE(Manager.View(++player, nullptr));
    EXPECT_TRUE(Manager.View(player, nullptr)) << "who looks again sees the same";
    EXPECT_EQ(View(player)->UserID(), player) << static_cast<int>(fault.What);
  }
  for (const server::Fault& fault : Missing()) {
    Server.Break("pl/i/", fault);
    // On failure the handler still gets a rating, with UserID 0, and that one isn't remembered.
    EXPECT_EQ(View(++player)->UserID(), 0) << static_cast<int>(fault.What);
    EXPECT_EQ(View(player)->UserID(), player) << "who looks again asks again";
  }
}

TEST_F(StatisticManagerTest, ForgettingIsPaidOnce) {
  const auto clear = [this](ClearType type) {
    Manager.ClearStatistic(type);
    // The second call comes before the first has been waited for, and must not cost another 100.
    Manager.ClearStatistic(type);
    EXPECT_TRUE(Await(&Ajax::Complete));
    EXPECT_EQ(LocalUser::RCur(), Purse("rcur"));
  };
  for (const server::Fault& fault : LateOrLost()) {
    const int before = LocalUser::RCur();
    Server.Break("stats/reset/", fault);
    clear(ClearType::General);
    EXPECT_EQ(LocalUser::RCur(), before - 100) << static_cast<int>(fault.What);
    EXPECT_EQ(Mine().Kill, 0);
    EXPECT_EQ(Mine().WeaponStat().size(), 2);
    clear(ClearType::Weapons);
    EXPECT_EQ(LocalUser::RCur(), before - 200);
    EXPECT_TRUE(Mine().WeaponStat().empty());
    // There is nothing left to forget.
    clear(ClearType::General);
    clear(ClearType::Weapons);
    EXPECT_EQ(LocalUser::RCur(), before - 200);

    const int left = LocalUser::RCur();
    // Puts the numbers and the 1000 back for the next fault; the last line of the loop makes sure
    // that the purse really changed.
    Remember();
    Load();
    Manager.Init();
    ASSERT_TRUE(Await(&Ajax::Complete));
    ASSERT_NE(LocalUser::RCur(), left);
  }
  for (const server::Fault& fault : Missing()) {
    Server.Break("stats/reset/", fault);
    clear(ClearType::General);
    EXPECT_EQ(LocalUser::RCur(), 1000) << static_cast<int>(fault.What);
    EXPECT_EQ(Mine().Kill, 10);
  }
  Manager.ClearStatistic(ClearType::General);
  // Waits for the payment alone, while the request for the new numbers may still run.
  EXPECT_TRUE(Await([] { return LocalUser::RCur() == 900; }));
  // Before the new numbers come.
  EXPECT_EQ(Mine().Kill, 0);
  EXPECT_EQ(Mine().WeaponStat().size(), 2);
  EXPECT_TRUE(Await(&Ajax::Complete));
  const std::size_t asked = Requests("stats/reset/").size();
  // One short of the price of 100: the client refuses by itself and sends nothing.
  LocalUser::SetRCur(99);
  Manager.ClearStatistic(ClearType::General);
  EXPECT_TRUE(Ajax::Complete());
  EXPECT_EQ(Requests("stats/reset/").size(), asked);
}

}  // namespace
