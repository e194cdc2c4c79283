/*
 * Tests services that work across threads and frames: the queue of jobs for the main thread, the
 * start-up of the cloud, its messages, and the measuring of how long new players stay. SlowPush
 * holds back the answer to the dependency check until a test calls Done, so slow, broken and good
 * start-ups can be played through one after another.
 */
#include <thread>

#include "data/config/Configuration.h"
#include "engine/core/Frame.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/ForeignThread.h"
#include "engine/services/Push.h"
#include "engine/settings/Settings.h"
#include "engine/text/Format.h"
#include "platform/AsyncTasksManager.h"
#include "platform/FirebaseAppWrapper.h"
#include "platform/analytics/SessionDuration.h"
#include "platform/notifications/LocalNotificationWrapper.h"
#include "platform/notifications/PushNotificationsWrapper.h"
#include "tests/support/Support.h"

namespace {

using engine::DateTime;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using AsyncTasksManagerTest = test::EngineTest;

TEST_F(AsyncTasksManagerTest, RunsOneJobInEachFrame) {
  std::vector<int> done;
  // The join makes sure that all five jobs are queued before the first frame. Three frames then
  // run jobs 0 to 2, so the exception from job 1 must not hold up job 2.
  std::thread([&done] {
    for (int i = 0; i < 5; ++i) {
      AsyncTasksManager::ExecuteOnOrvelThread([&done, i] {
        EXPECT_TRUE(engine::IsMainThread());
        done.push_back(i);
        if (i == 1) {
          throw engine::InvalidOperation("A job that fails");
        }
      });
    }
  }).join();
  Run(3);
  EXPECT_THAT(done, ElementsAre(0, 1, 2));
  RunSeconds(1);
  EXPECT_THAT(done, ElementsAre(0, 1, 2, 3, 4));
  // The queue has run empty by now, and a job added later must still be run.
  AsyncTasksManager::ExecuteOnOrvelThread([&done] { done.push_back(5); });
  RunSeconds(1.1f);
  EXPECT_EQ(done.size(), 6);
}

// Answers when the test says so.
class SlowPush : public engine::DesktopPush {
 public:
  // Keeps the newest callback alone and ignores the stop token, so a test can still answer after
  // the caller has given up.
  void CheckDependencies(std::function<void(Status)> done, std::stop_token) override {
    ++Checks;
    Done = std::move(done);
  }
  std::function<void(Status)> Done;
  int Checks = 0;
};

class CloudTest : public test::EngineTest {
 protected:
  static std::function<void(bool)> Note(std::vector<std::string>& answers, const std::string& who) {
    return [&answers, who](bool isReady) { answers.push_back(who + (isReady ? " yes" : " no")); };
  }
  std::shared_ptr<SlowPush> _push = engine::Push::Use<SlowPush>();
};

TEST_F(CloudTest, TheStartUpIsWaitedForButNotForEver) {
  FirebaseAppWrapper& app = FirebaseAppWrapper::Instance();
  std::vector<std::string> answers;
  Configuration::SetEnableFirebase(false);
  app.Init(Note(answers, "disabled"));
  EXPECT_EQ(_push->Checks, 0);
  Configuration::SetEnableFirebase(true);
  app.Init(Note(answers, "slow"));
  // This call joins the check already under way. That is why the count ends at 3, for slow, broken
  // and good.
  app.Init(Note(answers, "second"));
  // After 14 seconds both callers are still waiting; by 16 they have been told no. The answer that
  // comes after that must not make the app ready.
  RunSeconds(14);
  EXPECT_THAT(answers, ElementsAre("disabled no"));
  RunSeconds(2);
  _push->Done(engine::Push::Status::Available);
  Run();
  EXPECT_FALSE(app.IsReady());

  app.Init(Note(answers, "broken"));
  _push->Done(engine::Push::Status::UnavailableMissing);
  Run();
  app.Init(Note(answers, "good"));
  _push->Done(engine::Push::Status::Available);
  Run();
  // Once the app is ready, Init answers yes without another check and without waiting for a frame.
  app.Init(Note(answers, "again"));
  EXPECT_THAT(answers, ElementsAre("disabled no", "slow no", "second no", "broken no", "good yes", "again yes"));
  EXPECT_EQ(_push->Checks, 3);
}

TEST_F(CloudTest, MessagesAreOnlyLogged) {
  PushNotificationsWrapper& messages = PushNotificationsWrapper::Instance();
  messages.Init();
  _push->Done(engine::Push::Status::Available);
  Run();
  // Init is called before and after the cloud is ready, and the topic must still be subscribed to
  // just once.
  messages.Init();
  engine::AwaitForeignThread();
  EXPECT_THAT(_push->Topics, ElementsAre("TestSubject"));
  TakeLog();
  engine::PushMessage message;
  message.Data["offer"] = "5";
  _push->Deliver(message);
  engine::AwaitForeignThread();
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("[FirebaseMessage]"), "[FirebaseMessage.Data] offer=>5",
                                     "[FirebaseMessage] FirebaseNotification is null!"));
}

TEST_F(CloudTest, NewPlayersAreMeasured) {
  Configuration::SetEnableFirebaseAnalytic(true);
  // A player counts as new for less than three days. At 2.9 days the whole days give Day_2 in the
  // names; at exactly 3 no session is measured and no instance exists.
  const struct {
    double DaysAgo;
    std::vector<std::string> Events;
  } cases[] = {
      {0, {"SessionDuration_500", "SessionDuration_500_Day_0", "SessionDuration_1000", "SessionDuration_1000_Day_0"}},
      {2.9, {"SessionDuration_500", "SessionDuration_500_Day_2", "SessionDuration_1000", "SessionDuration_1000_Day_2"}},
      {3, {}}};
  for (const auto& each : cases) {
    engine::Settings::SetText("LocalNotificationWrapper_FirstEntrance",
                              (DateTime::Now() - engine::TimeSpan::FromDays(each.DaysAgo)).ToText());
    LocalNotificationWrapper::Instance().Init();
    Vexil::Analytic::SessionDuration::Instance().StartSession();
    Run(2);
    EXPECT_EQ(Vexil::Analytic::SessionDuration::HasInstance(), !each.Events.empty());
    _push->Events.Events.clear();
    // 499 seconds fall just short of the first point. The next 600 bring the total to about 1099,
    // past both 500 and 1000, and the two points give four events.
    engine::Time::Test::RunFrame(499);
    EXPECT_THAT(_push->Events.Events, IsEmpty());
    // A long frame passes two points: one in each frame.
    engine::Time::Test::RunFrame(600);
    Run(6);
    std::vector<std::string> names;
    for (const auto& event : _push->Events.Events) {
      names.push_back(event.Name);
    }
    EXPECT_EQ(names, each.Events) << each.DaysAgo;
  }
}

}  // namespace
