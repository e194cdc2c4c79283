/*
 * Checks achievements from progress to reward against a web server and a game server that both run
 * inside the test. Progress arrives in tables from the game server, while a reward is taken by a
 * web request, which the tests delay, lose or refuse. After each fault the player's balances must
 * equal the server's, and a reward must be given once at most. Other tests cover what a completion
 * sets off on the gaming platform and in analytics, and how the lists are sorted and counted.
 */
#include "progression/AchievementManager.h"

#include "engine/services/Analytics.h"
#include "engine/services/GamePlatform.h"
#include "progression/AchievementHelper.h"
#include "tests/progression/ProgressionTest.h"

namespace {

using engine::Table;
using GameLogic::JSON::JSON_AchievementBase;
using GameLogic::JSON::JSON_BaseDataAchievement;
using server::Json;
using testing::ElementsAre;
using testing::IsEmpty;

// The keys of the value and of the completion flag in the table that the game server sends for one
// achievement.
constexpr std::uint8_t VALUE = 2;
constexpr std::uint8_t COMPLETE = 3;

class AchievementManagerTest : public test::ProgressionTest {
 protected:
  AchievementManagerTest() {
    std::vector<JSON_AchievementBase> base;
    for (const Json& row : Server.TheWorld().Goods.List("achievements")) {
      base.push_back(*engine::Json::Read<JSON_AchievementBase>(row.dump()));
    }
    // Progress is merged into the base list, so the list has to come first.
    Manager.InitBaseList(base);
    Manager.MergeUsersAchievementProgressesIntoBaseList({});
    Load();
    Manager.OnAchievementRewardTaken.Add(&_ear, "taken", [this](const auto& ach) {
      Rewarded.push_back(ach->ID());
      // When the event fires, the achievement must already be out of the active list, because a
      // listener may redraw from that list at once.
      EXPECT_THAT(Manager.SimpleActiveAchievements(), testing::Not(testing::Contains(ach))) << "its window draws these";
    });
  }
  const std::shared_ptr<Achievement>& Find(int id) const { return Manager.BaseAchievementsList().at(id); }
  // The battle that completes it, at both servers.
  void Reach(int id) {
    {
      const auto held = Server.Hold();
      // The web server's record is written under the hold, which ends with this block, before the
      // game server is told. Both must know of the completion, or the web server would have
      // nothing to reward.
      Me()["achievements"].push_back({{"i", id}, {"v", Find(id)->MaxValue()}, {"c", true}, {"r", false}});
    }
    Save({{std::uint8_t{50}, Table{{id, Table{{VALUE, Find(id)->MaxValue()}, {COMPLETE, true}}}}}});
    ASSERT_TRUE(Await([&] { return Find(id)->IsCompleted(); }));
  }
  // What each of two clicks heard.
  std::vector<bool> Take(int id) {
    std::vector<bool> heard;
    for (int i = 0; i < 2; ++i) {
      // The second click comes without waiting for the first. The callbacks write to a local
      // vector by reference, so the function must not return before Ajax is complete.
      Manager.GetAchievementReward(Find(id), [&heard](bool isTaken) { heard.push_back(isTaken); });
    }
    EXPECT_TRUE(Await(&Ajax::Complete));
    return heard;
  }
  bool IsRewardedByServer(int id) {
    // The world is shared with the running server, so it is read only while held.
    const auto held = Server.Hold();
    const Json& all = Me()["achievements"];
    return std::any_of(all.begin(), all.end(), [id](const Json& each) { return each["i"] == id && each["r"] == true; });
  }
  static std::vector<int> IDs(const AchievementManager::List& list) {
    std::vector<int> ids;
    for (const auto& achievement : list) {
      ids.push_back(achievement->ID());
    }
    return ids;
  }

  AchievementManager& Manager = AchievementManager::Instance();
  std::vector<int> Rewarded;

 private:
  engine::EventTarget _ear;
};

TEST_F(AchievementManagerTest, ARewardIsThePlayersOnceHoweverTheAnswerComes) {
  int id = 1;  // credits, credits, gold
  // Each fault uses up one achievement, in the order of IDs 1, 2 and 3.
  for (const server::Fault& fault : LateOrLost()) {
    Reach(id);
    Server.Break("pl/ra/", fault);
    // Both clicks hear true although only one reward is given. Taking it again later is also
    // answered with true and changes no balance.
    EXPECT_THAT(Take(id), ElementsAre(true, true)) << static_cast<int>(fault.What);
    EXPECT_THAT(Take(id), ElementsAre(true, true)) << "it gives nothing more";
    EXPECT_TRUE(IsRewardedByServer(id));
    EXPECT_EQ(LocalUser::VCur(), Purse("vcur"));
    EXPECT_EQ(LocalUser::RCur(), Purse("rcur"));
    ++id;
  }
  EXPECT_EQ(LocalUser::VCur(), 650);
  EXPECT_EQ(LocalUser::RCur(), 55);
  // Four clicks on each achievement still fire the event once for each.
  EXPECT_THAT(Rewarded, ElementsAre(1, 2, 3));
  EXPECT_THAT(IDs(Manager.CompleteSimpleAchievements()), ElementsAre(1, 2, 3));
  EXPECT_EQ(Manager.SimpleActiveAchievements().front()->ID(), 4);

  Reach(4);
  for (const server::Fault& fault : Missing()) {
    Server.Break("pl/ra/", fault);
    // Here the server gave nothing, so both clicks hear false, and the achievement stays done and
    // first in the active list.
    EXPECT_THAT(Take(4), ElementsAre(false, false)) << static_cast<int>(fault.What);
    EXPECT_FALSE(IsRewardedByServer(4));
    EXPECT_EQ(LocalUser::RCur(), Purse("rcur"));
    EXPECT_TRUE(Find(4)->IsDone());
    EXPECT_EQ(Manager.SimpleActiveAchievements().front()->ID(), 4) << "it can be taken later";
  }
  // With no fault left the same achievement can be taken, so the failures before it did no lasting
  // damage.
  EXPECT_THAT(Take(4), ElementsAre(true, true));
  EXPECT_EQ(LocalUser::RCur(), Purse("rcur"));
  EXPECT_THAT(Take(5), ElementsAre(false, false)) << "it isn't completed";
}

TEST_F(AchievementManagerTest, ChestsAndMedalsGoToTheInventory) {
  Reach(10);
  Reach(27);
  Take(10);
  Take(27);
  const auto chest =
      std::ranges::find(Inventory::Instance().Chests(), Chests::ChestType::LEGENDARY, &InventoryChest::Type);
  ASSERT_NE(chest, Inventory::Instance().Chests().end());
  EXPECT_EQ((*chest)->Count(), 1);
  // Between them the two rewards bring one legendary chest and medal 1, and the server must have
  // recorded exactly two completions.
  EXPECT_TRUE(MedalsList::Instance().GetMedal(1, MedalSlotNumber::None)->IsBuyed());
  EXPECT_THAT(Taken(2), ElementsAre(server::Change::CompleteAchievement, server::Change::CompleteAchievement));
}

TEST_F(AchievementManagerTest, ANewlyCompletedOneIsToldOnce) {
  // The file mixes both kinds of line ending, has an empty line and a line without a platform
  // name; the two good bindings must still be read.
  WriteAsset("social_achievements_binding_file.txt", "1\tplatform one\r\n2\tplatform two\n\n3\n");
  const auto platform = engine::GamePlatform::Use<engine::DesktopPlatform>();
  platform->Known = engine::PlatformUser{"id", "Me"};
  platform->Achievements = {{.Id = "platform one"}, {.Id = "platform two"}};
  platform->Initialise(false, nullptr);
  platform->Authenticate(nullptr);
  const auto analytics = engine::Analytics::Use<engine::AnalyticsRecorder>();
  const auto isUnlocked = [&platform](std::size_t index) { return platform->Achievements[index].Completed; };

  // Achievement 2 is complete before Init, so Init unlocks it on the platform but sends no
  // analytics event: it isn't news.
  Manager.MergeUsersAchievementProgressesIntoBaseList({JSON_BaseDataAchievement{.i = 2, .v = 100, .c = true}});
  Manager.Init();
  ASSERT_TRUE(Await([&] { return isUnlocked(1); }));
  EXPECT_FALSE(isUnlocked(0));
  EXPECT_THAT(analytics->Events, IsEmpty());
  Reach(1);
  // Completing it again must not send a second event.
  Reach(1);
  ASSERT_TRUE(Await([&] { return isUnlocked(0); }));
  EXPECT_EQ(analytics->Events.size(), 1);

  // Without the flag it isn't completed any more; what can't be read changes nothing.
  TakeLog();
  // Only the first entry is usable. 2 has a number instead of a table, "2" is a string key and 99
  // is no known achievement, so all three are skipped and achievement 2 stays completed.
  Manager.Update({{1, Table{{VALUE, 4}}}, {2, 5}, {"2", Table{}}, {99, Table{{COMPLETE, true}}}});
  EXPECT_FALSE(Find(1)->IsCompleted());
  EXPECT_EQ(Find(1)->Value(), 4);
  EXPECT_TRUE(Find(2)->IsCompleted());
  EXPECT_EQ(analytics->Events.size(), 1);
}

TEST_F(AchievementManagerTest, ListsFollowCodesAndLevels) {
  const auto make = [](int id, const char* code, int reward, int level) {
    return JSON_AchievementBase{.id = id, .i = code, .ul = level, .rT = reward, .ena = true};
  };
  // In an 11-digit code the first nine digits are the family and the last two the level:
  // 50000060003 is level 3 of 500000600. IDs 3 and 4 share a code, so 4 is reported and left out.
  Manager.InitBaseList({make(1, "50000060003", 4, 1), make(2, "50000060001", 4, 1), make(3, "50000060002", 4, 1),
                        make(4, "50000060002", 4, 1), make(5, "50000070001", 4, 1), make(6, "10000000101", 1, 12),
                        make(7, "10000000102", 1, 12), make(8, "77", 1, 11)});
  TakeLog();
  // 77 finds ID 8 through its code, 2 and 7 match by ID, and 55 matches nothing and adds nothing.
  Manager.MergeUsersAchievementProgressesIntoBaseList(
      {{.i = 77, .v = 3, .c = true}, {.i = 55, .c = true}, {.i = 2, .c = true}, {.i = 7, .c = true, .r = true}});
  EXPECT_THAT(TakeErrors(), ElementsAre("[AchievementsManager.CollectMedalsAchievementsByLevels] Duplicate of "
                                        "4:50000060002!"));
  const auto& families = Manager.MedalsActiveAchievementsByLevels();
  ASSERT_EQ(families.size(), 2);
  // Sorted by level and not by ID: levels 1, 2 and 3 belong to IDs 2, 3 and 1.
  EXPECT_THAT(IDs(families.at(500000600)), ElementsAre(2, 3, 1));
  EXPECT_EQ(Find(1)->RewardMedalType(), GameLogic::Reward::RewardType::KillFirstBlood);
  EXPECT_EQ(Find(1)->Name(), "Achivements/ach50000060003name");
  // ID 7 is rewarded already, so it is no longer active.
  EXPECT_THAT(IDs(Manager.SimpleActiveAchievements()), ElementsAre(6, 8));
  EXPECT_EQ(Manager.GetDoneSimpleAchievementsNotificationsCount(), 1);
  EXPECT_EQ(Manager.GetDoneMedalAchievementsNotificationsCount(), 1);
  Manager.CollectDoneButUnrewardedAchievements();
  EXPECT_THAT(IDs(Manager.GetDoneAchievements()), ElementsAre(2, 8));
  // Reading the done achievements empties the list, so each is shown once.
  EXPECT_THAT(Manager.GetDoneAchievements(), IsEmpty());

  LocalUser::SetLevel(11);
  // Level 11 opens ID 8. Once that is inspected, level 12 counts only ID 6, as ID 7 is already
  // rewarded.
  EXPECT_EQ(Manager.GetNewSimpleAchievementsCount(), 1);
  Manager.SetInspectedNewSimpleAchievments();
  EXPECT_EQ(Manager.GetNewSimpleAchievementsCount(), 0);
  LocalUser::SetLevel(12);
  EXPECT_EQ(Manager.GetNewSimpleAchievementsCount(), 1);

  Manager.CollectDoneButUnrewardedAchievements();
  Manager.InitBaseList({make(1, "1", 1, 1)});
  EXPECT_THAT(Manager.GetDoneAchievements(), IsEmpty()) << "the game began anew, maybe for another player";
  // An empty list, a repeated ID and a code that isn't a number are each refused with an
  // exception.
  EXPECT_THROW(Manager.InitBaseList({}), engine::InvalidOperation);
  EXPECT_THROW(Manager.InitBaseList({make(1, "1", 1, 1), make(1, "2", 1, 1)}), engine::InvalidOperation);
  EXPECT_THROW(Manager.InitBaseList({make(1, "x", 1, 1)}), engine::ParseError);
}

}  // namespace
