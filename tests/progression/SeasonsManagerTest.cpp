/*
 * Runs the season manager against the local server: daily rewards, the purchase of a track, the
 * rewards of its steps and the change to the next season; a last test checks the arithmetic of a
 * grouped pass. The fixture prepares the player on the server and loads him. Then a test calls the
 * manager, waits until client and server agree, and reads the answers that Note collected and the
 * state in LocalUser. In the parameterized tests IsGiven tells whether the action must succeed in
 * spite of the trouble.
 */
#include "progression/SeasonsManager.h"

#include "progression/GroupedSeasonPass.h"
#include "progression/UserSeason.h"
#include "tests/progression/CareerTest.h"

namespace {

using GameLogic::JSON::JSON_SeasonData;
using GameLogic::JSON::JSON_SeasonItem;
using Seasons::GroupedSeasonPass;
using Seasons::SeasonData;
using Seasons::SeasonsManager;
using Seasons::UserSeason;
using Seasons::UserSeasonPass;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int DAILY = SeasonsManager::DAILY_REWARD_SEASON_ID;
constexpr int COMMON = 2;
constexpr int LEGENDARY = 3;  // 350 gold

class SeasonsManagerTest : public test::CareerTest {
 protected:
  SeasonsManagerTest() {
    {
      const auto held = Server.Hold();
      // Enough for one legendary track at 350, but not for a second one.
      Me()["info"]["rcur"] = 500;
      Me()["info"]["scur"] = 300;
    }
    SetStep(DAILY, 2);  // boosters
    Load();
  }
  static SeasonsManager& Manager() { return SeasonsManager::Instance(); }

  // Changes the server's record only; the client learns of it with the next Load. An id that the
  // player doesn't have changes nothing.
  void SetStep(int season, int step) {
    const auto held = Server.Hold();
    for (server::Json& each : Me()["sea"]) {
      if (each["sid"] == season) {
        each["s"] = step;
      }
    }
  }
  static std::shared_ptr<UserSeason> Own(int id) {
    const auto found = std::ranges::find(LocalUser::Seasons(), id, &UserSeason::ID);
    return found == LocalUser::Seasons().end() ? nullptr : *found;
  }
  static std::shared_ptr<UserSeasonPass> Pass(int id) { return std::dynamic_pointer_cast<UserSeasonPass>(Own(id)); }
  SeasonsManager::Answer Note() {
    return [this](bool isDone) { _heard.push_back(isDone); };
  }
  std::vector<bool> TakeHeard() { return std::exchange(_heard, {}); }
  void Mend() {
    const auto held = Server.Hold();
    Server.TheWorld().Faults.Clear();
  }

 private:
  std::vector<bool> _heard;
};

TEST_P(SeasonsManagerTest, ADaysRewardComesOnce) {
  Break("sea/dbc/");
  EXPECT_TRUE(Manager().TakeDailyBonusStepReward(Own(DAILY), Note()));
  // Comes before the first call has been waited for. It is refused and its callback stays silent,
  // which is why a single answer is heard below.
  EXPECT_FALSE(Manager().TakeDailyBonusStepReward(Own(DAILY), Note()));
  GoOn();
  ExpectThatTheServersAgree();
  EXPECT_THAT(TakeHeard(), ElementsAre(GetParam().IsGiven));
  EXPECT_EQ(Own(DAILY)->CanTakeReward(), !GetParam().IsGiven);
  Mend();
  // With the faults gone, a reward that was lost can be taken again, and one that was given can't.
  EXPECT_EQ(Manager().TakeDailyBonusStepReward(Own(DAILY), Note()), !GetParam().IsGiven);
  ExpectThatTheServersAgree();
}

TEST_P(SeasonsManagerTest, ATrackIsPaidOnceAndGivesItsStepsInTurn) {
  Break("sea/a/");
  EXPECT_TRUE(Manager().ActivateSeasonPass(Manager().Get(LEGENDARY), Note()));
  EXPECT_FALSE(Manager().ActivateSeasonPass(Manager().Get(LEGENDARY), Note()));
  GoOn();
  ExpectThatTheServersAgree();
  EXPECT_THAT(TakeHeard(), ElementsAre(GetParam().IsGiven));
  EXPECT_EQ(LocalUser::CurrentSeasonPass()->Legendary().Pass != nullptr, GetParam().IsGiven);

  Break("sea/c/");
  EXPECT_FALSE(Manager().TakeSeasonPassStepReward(Pass(COMMON), 1, Note()));  // not its turn yet
  EXPECT_TRUE(Manager().TakeSeasonPassStepReward(Pass(COMMON), 0, Note()));
  GoOn();
  ExpectThatTheServersAgree();
  EXPECT_THAT(TakeHeard(), ElementsAre(GetParam().IsGiven));
  // StepNum counts from 1 while the index above counts from 0, so taking index 0 moves it from 1
  // to 2.
  EXPECT_EQ(Pass(COMMON)->StepNum(), GetParam().IsGiven ? 2 : 1);
  EXPECT_EQ(LocalUser::CurrentSeasonPass()->Common().Pass, Pass(COMMON));
}

INSTANTIATE_TEST_SUITE_P(With, SeasonsManagerTest, testing::ValuesIn(test::TROUBLES), test::NameOfTrouble);

using SeasonsTest = SeasonsManagerTest;

TEST_F(SeasonsTest, TheGameLogicServerHearsOfRewards) {
  Manager().TakeDailyBonusStepReward(Own(DAILY), {});
  EXPECT_THAT(Taken(1), ElementsAre(server::Change::CompleteSeasonItem));
  // The daily season has no track to buy; the refusal comes without a request, as the list below
  // shows.
  EXPECT_FALSE(Manager().ActivateSeasonPass(Manager().Get(DAILY), {}));
  EXPECT_THAT(Requests("sea/"), ElementsAre("sea/dbc/"));
}

TEST_F(SeasonsTest, AClientThatIsLeftOpenGoesOnWithTheNextSeason) {
  const engine::DateTime end = Manager().Get(COMMON)->EndDate();
  EXPECT_NE(Pass(COMMON), nullptr);
  SetStep(DAILY, 28);
  Load();
  Manager().TakeDailyBonusStepReward(Own(DAILY), {});
  ExpectThatTheServersAgree();
  // 13 weeks, or 7,862,400 seconds, lead past the end of the season. The client's clock has to
  // move along with the server's.
  const std::int64_t later = Server.TheWorld().Now() + 13 * 7 * 86'400;
  Server.SetTime(later);
  UnixTime::SetTimeDifferenceWithPHP(later);
  LocalUser::RequestRefreshLite();  // as at the end of each day
  ExpectThatTheServersAgree();      // also on the rewards that he had reached
  EXPECT_EQ(LocalUser::SeasonPoints(), 0);
  // The next season has the same id, so the later end date, the 0 points and the step back at 1
  // tell the two apart.
  EXPECT_EQ(Pass(COMMON)->StepNum(), 1);
  EXPECT_EQ(LocalUser::CurrentSeasonPass()->Common().Pass, Pass(COMMON));
  EXPECT_GT(LocalUser::CurrentSeasonPass()->Common().Data->EndDate(), end);
  EXPECT_TRUE(Own(DAILY)->CanTakeReward()) << "after the last day comes the first";
}

TEST(GroupedSeasonPassTest, StepsFollowThePoints) {
  const auto season = [](int id) {
    JSON_SeasonData json{.i = id, .gid = 2, .ena = true, .il = std::vector<JSON_SeasonItem>()};
    // The steps come unsorted; the pass has to order them as 100, 250, 500, 800.
    for (const int points : {800, 100, 500, 250}) {
      json.il->push_back({.ind = points, .cV = points});
    }
    return std::make_shared<SeasonData>(json);
  };
  GroupedSeasonPass pass(season(5), season(6));
  EXPECT_TRUE(pass.ValidateSeasonsData());
  EXPECT_EQ(pass.NameLocKey(), "Seasons/name_6");
  const auto common = std::make_shared<UserSeasonPass>(5);
  common->DoneStep();
  pass.SetUserPasses(common, nullptr);

  // points; current, previous and next step; progress; rewards that wait
  const std::tuple<int, int, int, int, float, int> cases[] = {{0, 0, -1, 1, 0.0f, -1},
                                                              {50, 0, -1, 1, 0.5f, -1},
                                                              {300, 2, 1, 3, 0.2f, 1},
                                                              {600, 3, 2, -1, 100.0f / 300, 2},
                                                              {900, -1, -1, -1, 1.0f, 3}};
  // At 300 points the step from 250 to 500 is current: index 2, progress (300 - 250) / 250 = 0.2.
  // Two steps are reached and one is taken, so one waits; at 0 points the same sum gives -1.
  for (const auto& [points, current, previous, next, progress, waiting] : cases) {
    LocalUser::SetSeasonPoints(points);
    EXPECT_EQ(pass.CurrenStepIndex(), current) << points;
    EXPECT_EQ(pass.PrevStepIndex(), previous) << points;
    EXPECT_EQ(pass.NextStepIndex(), next) << points;
    EXPECT_EQ(pass.CurrentStepProgress(), progress) << points;
    EXPECT_EQ(pass.UntakenStepsCount(), waiting) << points;
  }
  const auto legendary = std::make_shared<UserSeasonPass>(6);
  // The passes have to match the seasons 5 and 6 in this order.
  EXPECT_FALSE(pass.SetUserPasses(legendary, common));
  EXPECT_TRUE(pass.SetUserPasses(common, legendary));
  // Four legendary steps wait and three common ones; the result isn't their sum.
  EXPECT_EQ(pass.UntakenStepsCount(), 4);
  EXPECT_EQ(pass.GetNeededSeasonPointsForStep(3), 800);
  EXPECT_EQ(pass.GetNeededSeasonPointsForStep(4), -1);
}

}  // namespace
