/*
 * Drives the wrappers and proxies around the Android plugins against a desktop device that records
 * what reaches it. Where a test needs a plugin manager of its own, Offer puts a NotingManager
 * behind a getter of the activity. The proxy hands that manager a listener, and Report calls the
 * listener from a foreign thread, as a plugin would. What the listener hears is held back for the
 * main thread, so frames must run before a test looks at _heard.
 */
#include "engine/core/App.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/ForeignThread.h"
#include "engine/text/Format.h"
#include "platform/android/VibrationControllerWrapper.h"
#include "platform/android/huawei/HuaweiGameProxies.h"
#include "platform/android/huawei/HuaweiRewardAdsManagerProxy.h"
#include "platform/notifications/LocalNotificationWrapper.h"
#include "platform/reports/RateUsManager.h"
#include "tests/support/Support.h"

namespace {

using engine::DateTime;
using engine::NativeArguments;
using engine::TimeSpan;
using LocalNotifications::NotificationType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Vexil::ADS::ADSType;
using namespace AndroidNativePlugins;
using namespace AndroidNativePlugins::Huawei;

// A part of the plugin that notes each call, agrees to it, and keeps the listener that it is given.
struct NotingManager : engine::NativeObject {
  engine::NativeValue Call(const std::string& method, const NativeArguments& arguments) override {
    std::string call = method;
    for (const engine::NativeValue& value : arguments) {
      // The two widths of number are different types to a plugin, so the note keeps them apart: a
      // 64-bit 5000000000 is written 5000000000L, a 32-bit 7 just 7.
      const auto* small = std::get_if<std::int32_t>(&value);
      const auto* large = std::get_if<std::int64_t>(&value);
      call += " " + (small ? std::to_string(*small) : large ? std::to_string(*large) + "L" : engine::TextOf(value));
    }
    // The prefix covers both setListener and setListeners. The listener must be the first
    // argument, and the note is cut back to the method name because an object has no text worth
    // comparing.
    if (method.starts_with("setListener")) {
      Listener = engine::ObjectOf(arguments.at(0));
      call = method;
    }
    Calls.push_back(call);
    return true;
  }
  engine::NativeValue Field(const std::string&) override { return {}; }
  // A listener must have been set before this is called. The job takes copies of the method and
  // arguments, and the wait lets the foreign call finish before the test goes on.
  void Report(const std::string& method, NativeArguments arguments) {
    engine::RunOnForeignThread([=, this] { Listener->Call(method, arguments); });
    engine::AwaitForeignThread();
  }

  std::vector<std::string> Calls;
  std::shared_ptr<engine::NativeObject> Listener;
};

class AndroidPluginTest : public test::EngineTest {
 protected:
  NotingManager& Offer(const std::string& getter) {
    const auto manager = std::make_shared<NotingManager>();
    // The lambda shares ownership of the manager, so the returned reference stays good for as long
    // as the activity keeps the getter.
    _device->Activity->On(getter,
                          [manager](const NativeArguments&) { return std::shared_ptr<engine::NativeObject>(manager); });
    return *manager;
  }
  static void SetClock(int hour, int minute) {
    // With the zone at 0 local time equals UTC, so the hours written in the tests need no
    // conversion.
    engine::Time::Test::SetZone(0);
    engine::Time::Test::SetUtcNow(DateTime(2024, 3, 10, hour, minute).Ticks());
  }
  void RunJobs() { Run(80); }

  std::shared_ptr<engine::DesktopDevice> _device = engine::NativeBridge::Use<engine::DesktopDevice>();
  std::vector<std::string> _heard;
};

TEST_F(AndroidPluginTest, WhoLeavesIsRemindedForAWeekAndWhoComesBackIsNot) {
  SetClock(15, 30);
  LocalNotificationWrapper::Instance().Init();
  // The second round shows that coming back left nothing behind: the same seven reminders are
  // planned again, not fourteen.
  for (int round = 0; round < 2; ++round) {
    engine::App::SetPaused(true);
    ASSERT_EQ(_device->Notifications.size(), 7u);
    for (int day = 0; day < 7; ++day) {
      const engine::ScheduledNotification& reminder = _device->Notifications[day];
      EXPECT_EQ(reminder.Id, 2 + day);
      // From 15:30 the first delay of 22.5 hours leads to 14:00 the next day. Each later one adds
      // 25 hours, so the reminders move on by an hour a day and the seventh comes at 20:00. All
      // repeat after 604800 seconds, which is one week.
      EXPECT_EQ(reminder.DelaySeconds, 22 * 3600 + 1800 + day * 25 * 3600);
      EXPECT_EQ(reminder.RepeatSeconds, 604800);
      EXPECT_EQ(reminder.Channel, "GAME_CHANNEL_ID");
    }
    engine::App::SetPaused(false);
    EXPECT_THAT(_device->Notifications, IsEmpty());
  }
}

TEST_F(AndroidPluginTest, NoticesWaitForTheMorning) {
  // The allowed hours passed below are 9 to 22. A notice due at 23:30 moves to 9:00 of the next
  // day and one due at 7:59 to 9:00 of the same day, while 21:30 and 8:15 are kept as they are.
  const struct {
    int NowHour;
    DateTime Due;
    DateTime Comes;
  } cases[] = {{15, {2024, 3, 10, 23, 30}, {2024, 3, 11, 9}},
               {15, {2024, 3, 10, 21, 30}, {2024, 3, 10, 21, 30}},
               {2, {2024, 3, 10, 8, 15}, {2024, 3, 10, 8, 15}},
               {2, {2024, 3, 10, 7, 59}, {2024, 3, 10, 9}},
               {2, {2024, 3, 10, 23, 30}, {2024, 3, 11, 9}}};
  auto& wrapper = LocalNotificationWrapper::Instance();
  for (const auto& [hour, due, comes] : cases) {
    SetClock(hour, 0);
    EXPECT_EQ(wrapper.ScheduleNotification(NotificationType::SupplyIsAvailable, due, {9, 22}, {}, "crate").ToText(),
              comes.ToText());
    // The rounds plan the same type again and again, and the first notice in the list must be the
    // one just planned.
    EXPECT_EQ(_device->Notifications.at(0).DelaySeconds, (comes - DateTime::Now()).WholeSeconds());
    EXPECT_EQ(_device->Notifications.at(0).Picture, "crate");
  }
  // A time one second ago is refused with an error. The list ends empty, so the notice left over
  // from the last case is gone as well.
  wrapper.ScheduleNotification(NotificationType::SupplyIsAvailable, DateTime::Now() - TimeSpan::FromSeconds(1),
                               {9, 22});
  wrapper.ScheduleTextNotification();
  EXPECT_THAT(_device->Notifications, IsEmpty()) << "one is past, the other is for administrators";
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Fire time is not suitable")));
}

TEST_F(AndroidPluginTest, PopupsStoresAndTheVibratorAreReached) {
  AndroidNativeController& controller = AndroidNativeController::Instance();
  // The popup is answered with a refusal, so the second callback gets the id 7 and the first one
  // may be null. The answer comes by way of a foreign thread and then a frame, which is why the
  // test waits for both.
  _device->AnswersOk = false;
  controller.NativeUIProxy().ShowAskPopup("Sure?", "", "Yes", "No", 7, nullptr,
                                          [this](int id) { _heard.push_back(std::to_string(id)); });
  engine::AwaitForeignThread();
  Run();
  EXPECT_THAT(_heard, ElementsAre("7"));
  RateUsManager::Instance().OpenRatePage();
  EXPECT_THAT(_device->StorePages, ElementsAre(engine::App::PackageId()));
  VibrationControllerWrapper::Instance().Vibrate(800, 254);
  EXPECT_EQ(_device->Vibrations.at(0).Amplitude, 254);
  EXPECT_EQ(controller.PackagesManagerProxy().IsGooglePlayServicesAvailable(),
            AndroidPackagesManagerProxy::GooglePlayAvailability::SUCCESS);
}

TEST_F(AndroidPluginTest, WithoutAnActivityEverythingIsRefusedUntilItComes) {
  // The activity is kept aside to be put back later. Without it the proxies log an error and
  // return their failure values, here SERVICE_MISSING and 0.
  const auto activity = std::exchange(_device->Activity, nullptr);
  AndroidNativeController& controller = AndroidNativeController::Instance();
  EXPECT_EQ(controller.PackagesManagerProxy().IsGooglePlayServicesAvailable(),
            AndroidPackagesManagerProxy::GooglePlayAvailability::SERVICE_MISSING);
  EXPECT_EQ(controller.LocalNotificationsProxy().CancelAllNotifications(), 0);
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("(getPackagesManager)] Error! CurrentActivity is null!")));
  HuaweiAuthManagerProxy auth;
  auth.SetListeners({}, {}, {});

  _device->Activity = activity;
  NotingManager& manager = Offer("getHuaweiAuthManager");
  // Drops the errors from the time without an activity, so that the next expectation sees that of
  // SignOut alone.
  TakeErrors();
  // The listeners were set while there was no activity, and its return does not make up for that:
  // SignOut logs an error and calls nothing. The packages proxy needs no listeners and works again
  // at once.
  auth.SignOut();
  EXPECT_THAT(TakeErrors(), ElementsAre("[HuaweiAuthManagerProxy.SignOut] Listeners are not inited yet!"));
  EXPECT_THAT(manager.Calls, IsEmpty());
  EXPECT_TRUE(controller.PackagesManagerProxy().IsAppInstalled("any"));
}

TEST_F(AndroidPluginTest, HuaweiAdvertsReportOnTheMainThreadInTheirOrder) {
  NotingManager& manager = Offer("getHuaweiRewardAdsManager");
  HuaweiRewardAdsManagerProxy adverts;
  // Loading before the listeners are set is refused inside the proxy, which is why the noted calls
  // begin with setListeners.
  EXPECT_FALSE(adverts.LoadRewardAd(ADSType::FreeGold));
  adverts.SetListeners(
      {.RewardAdsFailedToLoad =
           [this](ADSType type, AdsError error) { _heard.push_back(Format("{0} {1}", type, static_cast<int>(error))); },
       .RewardAdsRewarded = [this](ADSType type, const std::string& name,
                                   int amount) { _heard.push_back(Format("{0} {1} {2}", type, name, amount)); }});
  adverts.Init();
  EXPECT_FALSE(adverts.CreateRewardAd(ADSType::FreeGold, ""));
  EXPECT_TRUE(adverts.CreateRewardAd(ADSType::FreeGold, "slot"));
  EXPECT_TRUE(adverts.ShowRewardAd(ADSType::LevelUp));
  // The advert type travels as its number, 5 for FreeGold and 9 for LevelUp. The creation with an
  // empty slot is missing here because the proxy turned it down itself.
  EXPECT_THAT(manager.Calls, ElementsAre("setListeners", "init", "createRewardAd 5 slot", "showRewardAd 9"));

  // The numbers are turned back into types on the way in, and the error 99 comes through
  // unchanged. No handler was given for closing, so that report is passed over and two of the
  // three are heard, in the order they were sent.
  manager.Report("onRewardAdsFailedToLoad", {5, 99});
  manager.Report("onRewardAdsClosed", {9});
  manager.Report("onRewardAdsRewarded", {9, std::string("gold"), 3});
  EXPECT_THAT(_heard, IsEmpty());
  RunJobs();
  EXPECT_THAT(_heard, ElementsAre("FreeGold 99", "LevelUp gold 3"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("LoadRewardAd] Listeners are not"), HasSubstr("adSlotID is null")));
}

TEST_F(AndroidPluginTest, HuaweiGameServicesSpeakThePluginsWords) {
  NotingManager& achievementsManager = Offer("getHuaweiAchievementsManager");
  HuaweiAchievementsManagerProxy achievements;
  achievements.SetListeners({.AchievementGrown = [this](const std::string& id, int steps) {
    _heard.push_back(Format("{0}+{1}", id, steps));
  }});
  EXPECT_TRUE(achievements.Init());
  achievements.GrowAchievement("a", 2);
  achievements.ReachAchievement("b");
  EXPECT_THAT(achievementsManager.Calls,
              ElementsAre("setListener", "init", "growAchievement a 2", "reachAchievement b"));
  achievementsManager.Report("onAchievementGrown", {std::string("a"), 2});

  NotingManager& boardsManager = Offer("getHuaweiLeaderboardsManager");
  HuaweiLeaderboardsManagerProxy boards;
  boards.SetListeners(
      [this](const std::string& id, std::int64_t score) { _heard.push_back(Format("{0}={1}", id, score)); }, {});
  // Five thousand million does not fit into 32 bits, so this score proves that the 64-bit type is
  // kept on the way out and on the way back.
  boards.SubmitScoreWithResult("kills", 5'000'000'000);
  EXPECT_THAT(boardsManager.Calls, ElementsAre("setListener", "submitScoreWithResult kills 5000000000L"));
  boardsManager.Report("onScoreSubmittingSuccess", {std::string("kills"), std::int64_t{5'000'000'000}});

  NotingManager& authManager = Offer("getHuaweiAuthManager");
  HuaweiAuthManagerProxy auth;
  auth.SetListeners([this](const std::string& token, const auto&, const auto&, int) { _heard.push_back(token); }, {},
                    {});
  authManager.Report("onAuthSuccessful", {std::string("t0ken"), std::string("Ann"), std::string("u"), 0});
  RunJobs();
  EXPECT_THAT(_heard, ElementsAre("a+2", "kills=5000000000", "t0ken"));
  // The token must reach the handler but must not appear in the log.
  EXPECT_THAT(TakeLog(), testing::Not(testing::Contains(HasSubstr("t0ken"))));

  NotingManager& analyticsManager = Offer("getHuaweiAnalyticsManager");
  HuaweiAnalyticsProxy analytics;
  engine::AnalyticsValues values;
  // The quotes inside the text have to be escaped in the JSON, while the number stays bare. The
  // keys keep the order in which they were set, so map comes before level.
  values["map"] = std::string("\"Port\"");
  values["level"] = std::int64_t{3};
  // An empty user ID is refused without a call to the manager. An event without values is still
  // sent, with empty text in place of a JSON object.
  EXPECT_FALSE(analytics.SetUserID(""));
  EXPECT_TRUE(analytics.OnEvent("start", values));
  EXPECT_TRUE(analytics.OnEvent("end", {}));
  EXPECT_THAT(analyticsManager.Calls, ElementsAre(R"(onEvent start {"map":"\"Port\"","level":3})", "onEvent end "));
}

}  // namespace
