/*
 * Checks that the last battle's players and the sent requests pass through Settings from one
 * manager to the next, and that unreadable texts leave nothing behind.
 */
#include "social/friends/FriendsTempDateManager.h"

#include "engine/settings/Settings.h"
#include "tests/support/Support.h"

namespace {

using engine::Settings;
using testing::IsEmpty;
using testing::SizeIs;

using FriendsTempDateManagerTest = test::EngineTest;

TEST_F(FriendsTempDateManagerTest, BothListsOutliveTheRun) {
  FriendsTempDateManager first;
  first.LastBattle.Add(5, 12, "Ann");
  // Added twice on purpose: the expected size of 2 is Ann once and Bob.
  first.LastBattle.Add(5, 12, "Ann");
  first.LastBattle.Add(6, 3, "Bob");
  first.SentRequests.Add(7);
  first.Store();

  FriendsTempDateManager second;  // left before the game has loaded
  second.Store();
  ASSERT_THAT(FriendsTempDateManager().LastBattle.LastBattlePlayers(), SizeIs(2));
  ASSERT_THAT(second.LastBattle.LastBattlePlayers(), SizeIs(2));
  EXPECT_EQ(second.LastBattle.LastBattlePlayers()[1].Name, "Bob");
  EXPECT_TRUE(second.SentRequests.Remove(7));

  // The first text is cut-off JSON, the second is well-formed but an object; RestoreData has to
  // drop both keys.
  Settings::SetText("LastBattleFriendsKey", "[{");
  Settings::SetText("SentFriendsRequestsKey", R"({"Ann": 5})");
  second.RestoreData();
  EXPECT_THAT(second.LastBattle.LastBattlePlayers(), IsEmpty());
  EXPECT_FALSE(Settings::Has("LastBattleFriendsKey") || Settings::Has("SentFriendsRequestsKey"));
}

}  // namespace
