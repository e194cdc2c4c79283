/*
 * Checks on which levels the player is told that ratings and clans are open to him, and how a look
 * at them ends that. The fixture subscribes to both events, and Reach sets a level and hands back
 * the letters heard since the previous call. Their order is the order in which the events came.
 */
#include "progression/RecentlyUnlockedFunctionalityManager.h"

#include "data/config/Configuration.h"
#include "data/json/BaseLists.h"
#include "profile/LocalUser.h"
#include "tests/support/Support.h"

namespace {

using Unlocked = RecentlyUnlockedFunctionalityManager;

class RecentlyUnlockedFunctionalityManagerTest : public test::EngineTest {
 protected:
  RecentlyUnlockedFunctionalityManagerTest() {
    Unlocked::Init();
    // A second Init must not double anything: level 5 still gives "RC".
    Unlocked::Init();
    Unlocked::OnRatingsHasBeenUnlocked.Add(&_ear, "ratings", [this] { _heard += "R"; });
    Unlocked::OnClansHasBeenUnlocked.Add(&_ear, "clans", [this] { _heard += "C"; });
  }
  std::string Reach(int level) {
    LocalUser::SetLevel(static_cast<std::int16_t>(level));
    return std::exchange(_heard, "");
  }

 private:
  engine::EventTarget _ear;
  std::string _heard;
};

TEST_F(RecentlyUnlockedFunctionalityManagerTest, TellsOfEachUntilThePlayerLooked) {
  EXPECT_EQ(Reach(4), "");
  EXPECT_EQ(Reach(5), "RC");
  Unlocked::OnClansInspected();
  EXPECT_FALSE(Unlocked::IsClansRecentlyUnlocked());
  EXPECT_TRUE(Unlocked::IsRatingsRecentlyUnlocked());
  EXPECT_EQ(Reach(5), "R");
  EXPECT_EQ(Reach(6), "");
  Unlocked::OnRatingsInspected();
  EXPECT_FALSE(Unlocked::IsRatingsRecentlyUnlocked());
  EXPECT_EQ(Reach(5), "R") << "he looked on level 6";
  Unlocked::Clean();
  EXPECT_FALSE(Unlocked::IsRatingsRecentlyUnlocked());
}

TEST_F(RecentlyUnlockedFunctionalityManagerTest, TheServerCanMoveTheClans) {
  // Moves the clans from level 5 to 8, while the ratings stay at 5.
  Configuration::Update({GameLogic::JSON::JSON_FrontConfig{113, "8"}});
  EXPECT_EQ(Reach(5), "R");
  EXPECT_EQ(Reach(8), "C");
}

}  // namespace
