/*
 * Plays the daily quests of the client against a test server and checks that both sides end with
 * the same quests in the same states. Offer writes a day's quests into the player's record and
 * loads them, Do fulfils the current one, and AtTheServer and Here give each side as pairs of ID
 * and state. The parameterised tests repeat this under each of the TROUBLES, where IsGiven tells
 * whether the change is expected to take hold. The others set times, progress and adverts
 * directly.
 */
#include "progression/DailyQuestsManager.h"

#include "data/json/Quests.h"
#include "engine/services/Adverts.h"
#include "engine/settings/Settings.h"
#include "tests/progression/CareerTest.h"

namespace {

using Quests::ActiveQuest;
using Quests::DailyQuestsManager;
using QuestRef = DailyQuestsManager::QuestRef;
using QuestState = ActiveQuest::QuestState;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int FIVE_ENEMIES = 1;    // 400 credits
constexpr int WIN_TWICE = 11;      // a chest
constexpr int BUY_A_WEAPON = 14;   // 500 credits
constexpr int TEN_IN_A_TEAM = 17;  // a chest
constexpr int HOLD_POINTS = 18;    // keys

class DailyQuestsManagerTest : public test::CareerTest {
 protected:
  DailyQuestsManagerTest() {
    Offer(FIVE_ENEMIES);
    _adverts->Initialise("game", false, false);
    // Each event becomes one text, such as "reward 1 True", so a single comparison covers kind,
    // quest, outcome and number of events.
    const auto note = [this](const char* what) {
      return [this, what](const QuestRef& quest, bool isDone) {
        _heard.push_back(Format("{0} {1} {2}", what, quest->ID(), isDone));
      };
    };
    Quests().OnQuestCompleted.Add(&_ear, "test", note("reward"));
    Quests().OnQuestChanged.Add(&_ear, "test", note("change"));
  }
  static DailyQuestsManager& Quests() { return DailyQuestsManager::Instance(); }

  // As today's quests, at the server and here.
  void Offer(int first) {
    {
      const auto held = Server.Hold();
      const std::int64_t now = Server.TheWorld().Now();
      // An nT ten seconds back lets the first quest begin at once, and an eT far ahead keeps the
      // renewal out of the test.
      Me()["dcon"] = {{"c1", first}, {"c2", BUY_A_WEAPON}, {"c3", TEN_IN_A_TEAM}, {"cs1", 0},
                      {"cs2", 0},    {"cs3", 0},           {"nT", now - 10},      {"eT", now + 50'000}};
    }
    Load();
  }
  // Everything that the current quest asks for.
  static void Do() {
    const QuestRef quest = Quests().GetCurrentQuest();
    // The quest is fed its own action with its whole target value, so one call is enough to
    // complete it.
    Quests().ProcessQuestsByType(quest->Action(), quest->TargetValue());
    EXPECT_TRUE(quest->IsCompleted());
  }
  std::vector<std::pair<int, int>> AtTheServer() {
    const auto held = Server.Hold();
    const server::Json& today = Me()["dcon"];
    return {{today["c1"], today["cs1"]}, {today["c2"], today["cs2"]}, {today["c3"], today["cs3"]}};
  }
  static std::vector<std::pair<int, int>> Here() {
    std::vector<std::pair<int, int>> quests;
    for (const QuestRef& quest : Quests().TodayQuests()) {
      quests.emplace_back(quest->ID(), static_cast<int>(quest->State()));
    }
    return quests;
  }
  void TakeReward(int id) {
    Offer(id);
    Do();
    Break("contract/cc/");
    Quests().CompleteAndTakeReward(Quests().GetCurrentQuest());
    // The second call comes before anything has waited for the first, and both together may bring
    // one event and one reward.
    Quests().CompleteAndTakeReward(Quests().GetCurrentQuest());
    GoOn();
    ExpectThatTheServersAgree();
    EXPECT_THAT(TakeHeard(), ElementsAre(Format("reward {0} {1}", id, GetParam().IsGiven)));
    EXPECT_EQ(Here(), AtTheServer());
    EXPECT_EQ(Quests().TodayQuests()[0]->State(), GetParam().IsGiven ? QuestState::Rewarded : QuestState::InProgress);
    // What isn't rewarded stays done, also after the next start.
    Load();
    EXPECT_EQ(Quests().TodayQuests()[0]->IsCompleted(), !GetParam().IsGiven);
    // After a reward the next quest has to wait, so nothing can be done for now; without one, the
    // finished quest is still the current one.
    EXPECT_EQ(Quests().CanDoCurrentQuest(), !GetParam().IsGiven);
  }
  // Empties the list as well, so that each check sees just what came since the one before.
  std::vector<std::string> TakeHeard() { return std::exchange(_heard, {}); }

  // This initialiser runs before the constructor's body, which already calls Initialise on the
  // object.
  std::shared_ptr<engine::DesktopAdverts> _adverts = engine::Adverts::Use<engine::DesktopAdverts>();

 private:
  engine::EventTarget _ear;
  std::vector<std::string> _heard;
};

TEST_P(DailyQuestsManagerTest, MoneyComesOnce) {
  TakeReward(FIVE_ENEMIES);
}
TEST_P(DailyQuestsManagerTest, AChestComesOnce) {
  TakeReward(WIN_TWICE);
}

// The game-logic server tells of them.
TEST_P(DailyQuestsManagerTest, KeysComeOnceAndAtOnce) {
  TakeReward(HOLD_POINTS);
}

TEST_P(DailyQuestsManagerTest, AnAdvertBringsAnotherQuest) {
  Do();
  Break("contract/chc/");
  Quests().ChangeQuest();
  // Asked for again while the first change is under way; the quest may be changed once at most.
  Quests().ChangeQuest();
  Run(3);
  GoOn();
  ExpectThatTheServersAgree();
  EXPECT_EQ(Here(), AtTheServer());
  const QuestRef quest = Quests().GetQuestByIndex(0);
  // Where the change fails, the player must keep his old quest together with what he has done for
  // it.
  EXPECT_EQ(quest->ID() != FIVE_ENEMIES, GetParam().IsGiven);
  EXPECT_EQ(quest->IsCompleted(), !GetParam().IsGiven);
  if (GetParam().IsGiven) {
    EXPECT_THAT(TakeHeard(), ElementsAre(Format("change {0} True", quest->ID())));
    // Were it to come again, it would begin anew.
    Offer(FIVE_ENEMIES);
    EXPECT_EQ(Quests().GetCurrentQuest()->CurrentValue(), 0);
  }
}

INSTANTIATE_TEST_SUITE_P(With, DailyQuestsManagerTest, testing::ValuesIn(test::TROUBLES), test::NameOfTrouble);

using DailyQuestsTest = DailyQuestsManagerTest;

TEST_F(DailyQuestsTest, OnlyAnAdvertThatWasWatchedBringsAnotherQuest) {
  _adverts->Result = engine::AdvertResult::Skipped;
  Quests().ChangeQuest();
  Run(3);
  _adverts->Now = engine::AdvertState::NoFill;
  Quests().ChangeQuest();
  Run(3);
  // Checked once for both attempts: neither the skipped advert nor the missing one may lead to a
  // request.
  EXPECT_THAT(Requests("contract/"), IsEmpty());
  _adverts->Now = engine::AdvertState::Ready;
  _adverts->Result = engine::AdvertResult::Finished;
  Quests().ChangeQuest();
  ExpectThatTheServersAgree();
  EXPECT_THAT(Requests("contract/"), ElementsAre("contract/chc/&ind=1&ads=3"));
}

TEST_F(DailyQuestsTest, ARewardTakenOnAnotherDeviceLetsTheNextQuestBegin) {
  Do();
  {
    const auto held = Server.Hold();
    // The server has already given this reward, while the client still holds the quest as done but
    // unrewarded. Taking it must then end as a success, or the player would be stuck at this
    // quest.
    Me()["dcon"]["cs1"] = 1;
  }
  Quests().CompleteAndTakeReward(Quests().GetCurrentQuest());
  ExpectThatTheServersAgree();
  EXPECT_THAT(TakeHeard(), ElementsAre("reward 1 True"));
  EXPECT_EQ(Quests().GetCurrentQuest()->ID(), BUY_A_WEAPON);
}

TEST_F(DailyQuestsTest, TheNextQuestWaitsForItsTime) {
  const std::int64_t now = UnixTime::CurrentPHPTime();
  const auto at = static_cast<std::uint32_t>(now);
  Quests().InitTodayQuests({.c1 = FIVE_ENEMIES, .c3 = BUY_A_WEAPON, .cs1 = 1, .nT = at, .eT = at + 60});
  EXPECT_FALSE(Quests().CanDoCurrentQuest());
  // Both waits are two seconds longer than the times given: an nT of now leaves 2, and an eT 60
  // seconds ahead leaves 62.
  EXPECT_EQ(Quests().SecLeftToNextQuest(), 2);
  EXPECT_EQ(Quests().SecLeftToAllQuestsUpdating(), 62);
  EXPECT_EQ(Quests().GetCurrentQuest()->ID(), BUY_A_WEAPON);
  // Index keeps the slot counted from zero, so c3 gives 2. GetQuestByIndex counts just the quests
  // that are there, and as c2 is empty, the same quest is found at 1 and none at 2.
  EXPECT_EQ(Quests().GetCurrentQuest()->Index(), 2);
  EXPECT_EQ(Quests().GetQuestByIndex(1), Quests().GetCurrentQuest());
  EXPECT_EQ(Quests().GetQuestByIndex(2), nullptr);
  // What is done before the quest's time is dropped, not saved up for later.
  Quests().ProcessQuestsByType(Quests().GetCurrentQuest()->Action(), 1);
  EXPECT_EQ(Quests().GetCurrentQuest()->CurrentValue(), 0);
  // One second is enough to open the quest, although SecLeftToNextQuest gave 2.
  ++UnixTime::TimeDifferenceWithPHP;
  EXPECT_TRUE(Quests().CanDoCurrentQuest());
}

TEST_F(DailyQuestsTest, ProgressLastsUntilTheQuestsAreRenewed) {
  Quests().ProcessQuestsByType(Quests().GetCurrentQuest()->Action(), 3);
  const std::uint32_t renewal = Quests().TimeWhenAllQuestsWillBeUpdated();
  // The same eT means the same set of quests, so the 3 already counted must survive the new list.
  Quests().InitTodayQuests({.c1 = FIVE_ENEMIES, .c2 = 999, .eT = renewal});
  EXPECT_EQ(Quests().GetCurrentQuest()->CurrentValue(), 3);
  EXPECT_EQ(Quests().TodayQuests().size(), 1u);  // the server's list lacks the other one
  // A later eT starts a new set. Quest 1 isn't in it, yet its old progress must go too, or it
  // would return with 3 in the next call, which has the same eT.
  Quests().InitTodayQuests({.c1 = BUY_A_WEAPON, .eT = renewal + 1});
  Quests().InitTodayQuests({.c1 = FIVE_ENEMIES, .eT = renewal + 1});
  EXPECT_EQ(Quests().GetCurrentQuest()->CurrentValue(), 0) << "also when it comes by a change";
}

}  // namespace
