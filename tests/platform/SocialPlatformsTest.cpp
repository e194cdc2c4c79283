/*
 * Takes three platforms through the same story against one desktop service. Before the sign-in a
 * load brings no events; after it achievements and scores go through, and a later sign-out leads
 * to a logged error while loaded data stays. Store holds what differs between the platforms, such
 * as the board ID and the number of board events. A separate test covers the progress report of a
 * Huawei achievement.
 */
#include "engine/core/App.h"
#include "platform/social_platforms/AndroidSocialPlatforms.h"
#include "platform/social_platforms/GameCenterSocialPlatform.h"
#include "platform/social_platforms/HuaweiSocialAchievement.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;
using namespace SocialPlatforms;

struct Store {
  const char* Name;
  // The three singletons have different classes, but the template Get gives them functions of one
  // type. The platform itself is fetched inside the running test.
  BaseSocialPlatform& (*Get)();
  std::string KillsBoard;
  int BoardEvents;
};
template <class T>
BaseSocialPlatform& Get() {
  return T::Instance();
}

class SocialPlatformsTest : public test::EngineTest,
                            public testing::WithParamInterface<Store>,
                            public engine::EventTarget {
 protected:
  SocialPlatformsTest() {
    // Game Center builds its board ID from the package, so our.game leads to our.game.kills.
    engine::App::SetPackageId("our.game");
    _service->Known = {"id", "Ann"};
    // The first achievement is there to be unlocked, and the second is already complete so that it
    // can be looked up after the sign-out.
    _service->Achievements = {{.Id = "open"}, {.Id = "done", .Percent = 100, .Completed = true}};
    _service->Initialise(false, nullptr);
  }
  void OnAchievements() { ++_achievementEvents; }
  void OnBoards() { ++_boardEvents; }

  std::shared_ptr<engine::DesktopPlatform> _service = engine::GamePlatform::Use<engine::DesktopPlatform>();
  int _achievementEvents = 0;
  int _boardEvents = 0;
};

TEST_P(SocialPlatformsTest, AchievementsAndScoresReachThePlatformOfWhoIsSignedIn) {
  BaseSocialPlatform& platform = GetParam().Get();
  platform.OnAchievementsLoaded.Add(this, "", [this] { OnAchievements(); });
  platform.OnLeaderboardsLoaded.Add(this, "", [this] { OnBoards(); });
  platform.LoadAchievements();
  Run(2);
  EXPECT_FALSE(platform.IsReady());
  EXPECT_EQ(_achievementEvents, 0);

  _service->Authenticate(nullptr);
  platform.LoadAchievements();
  platform.LoadLeaderboards();
  Run(6);
  EXPECT_TRUE(platform.IsReady());
  EXPECT_EQ(_achievementEvents, 1);
  EXPECT_EQ(_boardEvents, GetParam().BoardEvents);
  EXPECT_FALSE(platform.GetAchievement("unknown").has_value());

  platform.UnlockAchievement("open");
  platform.SubmitScore(platform.KillsLeaderboardID(), 12);
  Run(2);
  EXPECT_TRUE(_service->Achievements[0].Completed);
  EXPECT_THAT(_service->Scores, ElementsAre(Pair(GetParam().KillsBoard, 12)));

  // The sign-in ends behind the game's back: failures are logged, and what was loaded stays.
  TakeErrors();
  // The load begins while the player is signed in, and the sign-out comes before a frame has run.
  // Together with the score it must log one error, which names the platform.
  platform.LoadAchievements();
  _service->SignOut();
  platform.SubmitScore("any", 1);
  Run(2);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(platform.Name())));
  EXPECT_TRUE(platform.GetAchievement("done").has_value());
}

INSTANTIATE_TEST_SUITE_P(Stores, SocialPlatformsTest,
                         testing::Values(Store{"GooglePlay", &Get<GooglePlayManagerSocialPlatform>, "play.kills", 1},
                                         Store{"Huawei", &Get<HuaweiSocialPlatform>, "gallery.kills", 1},
                                         Store{"GameCenter", &Get<GameCenterSocialPlatform>, "our.game.kills", 2}),
                         [](const auto& info) { return info.param.Name; });

// This test is not run for each Store and has no parameter, so GetParam must not be called in it.
TEST_F(SocialPlatformsTest, AHuaweiAchievementTellsHowItsReportEnded) {
  const auto make = [](const char* id, int state) {
    return std::make_shared<HuaweiSocialAchievement>(HuaweiSocialAchievement::JSON{.id = id, .state = state});
  };
  // State 3 reads as completed with 100 percent, and state 2 as hidden with 0.
  EXPECT_THAT(make("a", 3)->ToText(), HasSubstr("percentCompleted=100, completed=True, hidden=False"));
  EXPECT_THAT(make("a", 2)->ToText(), HasSubstr("percentCompleted=0, completed=False, hidden=True"));
  _service->Authenticate(nullptr);
  std::vector<bool> results;
  // Kept in a variable so that its percentage can be read after the report. The service knows open
  // but not unknown, so one report succeeds and the other fails.
  const auto known = make("open", 1);
  for (const auto& achievement : {known, make("unknown", 1)}) {
    achievement->ReportProgress([&results](bool result) { results.push_back(result); });
  }
  Run(2);
  EXPECT_THAT(results, ElementsAre(true, false));
  EXPECT_EQ(known->Percent, 100);
}

}  // namespace
