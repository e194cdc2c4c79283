#include <filesystem>
#include <fstream>

#include "engine/core/Frame.h"
#include "engine/services/Adverts.h"
#include "engine/services/DesktopDevice.h"
#include "engine/services/ForeignThread.h"
#include "engine/services/GamePlatform.h"
#include "engine/services/Network.h"
#include "engine/services/Push.h"
#include "engine/services/SocialNetwork.h"
#include "engine/services/UserReports.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;

class ServicesTest : public test::EngineTest {
 protected:
  // Takes the way through the player class and its current activity to a manager. It needs a
  // device with an activity, since the class is null without one and would be dereferenced here.
  static std::shared_ptr<NativeObject> Manager(const std::string& getter) {
    const auto activity =
        ObjectOf(NativeBridge::Instance().Class(NativeBridge::PLAYER_CLASS)->Field("currentActivity"));
    return ObjectOf(activity->Call(getter));
  }
};

TEST_F(ServicesTest, DeviceKeepsNotificationsByTheirId) {
  const auto device = NativeBridge::Use<DesktopDevice>();
  const auto manager = Manager("getLocalNotificationsManager");
  const auto text = [](const char* words) { return NativeBridge::Instance().NewText(words); };
  const std::int64_t now = 0;
  // Both rounds use the id 2, so the second replaces the first and one notification with a delay
  // of 90 is left. The delays are spelled as 64-bit because a native value keeps the exact type it
  // is given, and the receiver asks for that type.
  for (const std::int64_t delay : {std::int64_t{60}, std::int64_t{90}}) {
    manager->Call("scheduleSimpleNotification",
                  {2, text("Hello"), text("Come back"), text("GAME"), delay, std::int64_t{604800}, now});
  }
  ASSERT_EQ(device->Notifications.size(), 1);
  EXPECT_EQ(device->Notifications[0].DelaySeconds, 90);
  EXPECT_EQ(device->Notifications[0].Title, "Hello");
  // Returns how many were cancelled.
  EXPECT_EQ(std::get<std::int32_t>(manager->Call("cancelAll")), 1);
  EXPECT_TRUE(device->Notifications.empty());
  EXPECT_THROW(manager->Call("unheardOf"), KeyMissing);
  // The id is given as text instead of a number, which is refused rather than converted.
  EXPECT_THROW(manager->Call("cancelNotification", {std::string("2")}), BadCast);
}

TEST_F(ServicesTest, DeviceCallsBackFromAnotherThread) {
  const auto device = NativeBridge::Use<DesktopDevice>();
  device->AnswersOk = false;
  device->RefusedPermissions = {"camera"};
  std::vector<std::string> heard;
  // Starts as true, so the check at the end also fails if the listener was never called.
  bool wasMain = true;
  const auto listener = std::make_shared<NativeMethods>("listener");
  const auto hear = [&](const std::string& what) {
    // The text is copied into the inner function, which outlives this call. The rest is captured
    // by reference, so the test must not end before the callbacks are through.
    return [&, what](const NativeArguments&) {
      heard.push_back(what);
      wasMain = IsMainThread();
      return NativeValue();
    };
  };
  listener->On("onOKBtnClickedHandler", hear("ok")).On("onNOBtnClickedHandler", hear("no"));
  listener->On("onPermissionRequestResponseReceived", [&](const NativeArguments& a) {
    heard.push_back(TextOf(a[0]) + (std::get<bool>(a[1]) ? " granted" : " refused"));
    return NativeValue();
  });
  // The explicit conversion to the base pointer picks the object type that a native value can
  // hold.
  const NativeValue callback = std::shared_ptr<NativeObject>(listener);

  Manager("getNativeUIManager")->Call("showAskPopup", {"T", "M", "Yes", "No", 7, callback});
  // An information popup has a single button, so it answers ok even though AnswersOk is false.
  Manager("getNativeUIManager")->Call("showInfoPopup", {"T", "M", "Yes", 7, callback});
  const auto permissions = Manager("getPermissionsManager");
  permissions->Call("setPermissionRequestHandler", {callback});
  permissions->Call("requestPermission", {"camera"});
  permissions->Call("requestPermission", {"storage"});
  // The callbacks write to heard without a lock, so it may be read only after this wait. The list
  // below also shows that they come in the order of the calls.
  AwaitForeignThread();
  EXPECT_THAT(heard, ElementsAre("no", "ok", "camera refused", "storage granted"));
  EXPECT_FALSE(wasMain);
}

TEST_F(ServicesTest, DeviceCanBeWithoutActivityAndQuitsWhenAskedTo) {
  const auto device = NativeBridge::Use<DesktopDevice>();
  App::SetSdkLevel(30);
  EXPECT_EQ(std::get<std::int32_t>(NativeBridge::Instance().Class(NativeBridge::VERSION_CLASS)->Field("SDK_INT")), 30);
  // Has to come before the activity is taken away. The app quits in the following frame.
  device->Activity->Call("closeApp");
  Run();
  EXPECT_TRUE(App::HasQuit());
  device->Activity = nullptr;
  EXPECT_EQ(NativeBridge::Instance().Class(NativeBridge::PLAYER_CLASS), nullptr);
}

// Writes down advert events in the order they arrive. It subscribes to the instance current at its
// construction, so it has to be made after Adverts::Use.
class Viewer : public EventTarget {
 public:
  Viewer() {
    Adverts& adverts = Adverts::Instance();
    adverts.OnStarted.Add(this, &Viewer::Start);
    adverts.OnFinished.Add(this, &Viewer::Finish);
    adverts.OnError.Add(this, &Viewer::Fail);
  }
  void Start(std::string placement) { Seen.push_back("started " + placement); }
  void Finish(std::string, AdvertResult result) {
    Seen.push_back("result " + std::to_string(static_cast<int>(result)));
  }
  void Fail(std::string message) { Seen.push_back(message); }
  std::vector<std::string> Seen;
};

TEST_F(ServicesTest, AdvertsEndAsTheyAreSet) {
  const auto adverts = Adverts::Use<DesktopAdverts>();
  Viewer viewer;
  EXPECT_FALSE(adverts->IsReady("chest"));
  adverts->Show("chest");
  Run();
  // Showing before Initialise reports an error and still ends with a result, so a caller that
  // waits for OnFinished isn't left hanging.
  EXPECT_THAT(viewer.Seen, ElementsAre("No advert for chest", "result 0"));

  viewer.Seen.clear();
  adverts->Initialise("game", false, false);
  adverts->Result = AdvertResult::Skipped;
  adverts->Show("chest");
  // Nothing may be heard inside Show itself; the events come with the next frame.
  EXPECT_TRUE(viewer.Seen.empty());
  Run();
  adverts->Failure = "broken";
  adverts->Show("chest");
  Run();
  // The skipped advert starts and ends with 1. The failing one never starts, but gives its message
  // and then result 0.
  EXPECT_THAT(viewer.Seen, ElementsAre("started chest", "result 1", "broken", "result 0"));
}

TEST_F(ServicesTest, PlatformAndNetworkRefuseUntilSomebodyIsKnown) {
  std::vector<std::string> answers;
  const auto note = [&answers](const char* what) {
    return [&answers, what](bool good) { answers.push_back(std::string(what) + (good ? " yes" : " no")); };
  };
  const auto platform = GamePlatform::Use<DesktopPlatform>();
  // Nobody is known yet, so the sign-in and what depends on it must be refused, each with an
  // answer of its own.
  platform->Initialise(true, nullptr);
  platform->Authenticate(note("sign-in"));
  platform->ReportScore("kills", 5, note("score"));
  platform->LoadAchievements([&](const auto& list) { answers.push_back(list ? "list" : "no list"); });
  Run();
  platform->Known = PlatformUser{"g1", "Ann"};
  platform->Code = "code";
  platform->Achievements = {{"first"}};
  // Setting Known and Code isn't enough: the code stays empty until a sign-in has succeeded.
  EXPECT_EQ(platform->ServerCode(), "");
  platform->Authenticate(note("sign-in"));
  // Asked in the same frame as the sign-in. It succeeds because the requests are answered in
  // order. The second one fails as no achievement has that name.
  platform->ReportProgress("first", 100, note("first"));
  platform->ReportProgress("second", 100, note("second"));
  Run();
  EXPECT_THAT(answers, ElementsAre("sign-in no", "score no", "no list", "sign-in yes", "first yes", "second no"));
  EXPECT_TRUE(platform->User()->Authenticated);
  EXPECT_EQ(platform->ServerCode(), "code");
  EXPECT_TRUE(platform->Achievements[0].Completed);

  const auto network = SocialNetwork::Use<DesktopNetwork>();
  std::vector<bool> tokens;
  const auto keep = [&tokens](const std::optional<SocialToken>& token) { tokens.push_back(token.has_value()); };
  network->Initialise(nullptr);
  network->LogIn({"email"}, keep);
  Run();
  network->Known = SocialToken{"f1", "token"};
  network->LogIn({"email"}, keep);
  Run();
  EXPECT_THAT(tokens, ElementsAre(false, true));
  // The token was set without permissions; it takes over those asked for at the login.
  EXPECT_THAT(network->Token()->Permissions, ElementsAre("email"));
}

TEST_F(ServicesTest, PushAnswersUnlessCancelled) {
  const auto push = Push::Use<DesktopPush>();
  std::vector<std::string> heard;
  std::stop_source cancel;
  const auto check = [&](const char* who, std::stop_token token) {
    // The token lets the caller withdraw. The empty one passed for the first check has no source
    // and can't be stopped.
    push->CheckDependencies([&heard, who](Push::Status) { heard.push_back(who); }, std::move(token));
  };
  check("first", {});
  AwaitForeignThread();
  cancel.request_stop();
  check("cancelled", cancel.get_token());
  // Comes after the cancelled check, so hearing it proves that the thread had got past that one
  // without calling back.
  push->Subscribe("news", [&heard](bool) { heard.push_back("subscribed"); });
  AwaitForeignThread();
  EXPECT_THAT(heard, ElementsAre("first", "subscribed"));
  EXPECT_THAT(push->Topics, ElementsAre("news"));
}

TEST_F(ServicesTest, PingsAnswerAsTheyAreSet) {
  const auto reach = Network::Use<DesktopReach>();
  reach->Now = Reachability::None;
  const auto first = Network::Instance().StartPing("10.0.0.1");
  // Started before its answer is set below. It finds it all the same, as answers are looked up
  // when asked for. The first address gets none and stays at -1.
  const auto second = Network::Instance().StartPing("10.0.0.2");
  EXPECT_FALSE(first->IsDone());
  (*reach->Answers)["10.0.0.2"] = 40;
  EXPECT_EQ(first->Milliseconds(), -1);
  EXPECT_EQ(second->Milliseconds(), 40);
}

TEST_F(ServicesTest, ReportsAreWrittenIntoAFolderAndNowhereElse) {
  UserReports::SetCamera([](int width, int) { return "png of " + std::to_string(width); });
  const auto files = UserReports::Use<ReportFiles>();
  std::shared_ptr<UserReport> report;
  // Taken before Create, so that the report can include the picture.
  files->TakeScreenshot(768, 768);
  files->Create([&report](std::shared_ptr<UserReport> made) { report = std::move(made); });
  Run();
  ASSERT_NE(report, nullptr);
  report->Summary = "It hangs";
  report->Fields = {{"Category", "Bug"}};
  // The name tries to climb out of the report's folder. Its last part alone may be used, which is
  // why logs.txt is looked for inside the folder below.
  report->Attachments = {{"Logs", "../../logs.txt", "text/plain", "line"}};
  bool sent = false;
  files->Send(report, nullptr, [&sent](bool good) { sent = good; });
  Run();
  EXPECT_TRUE(sent);
  const std::filesystem::path folder = files->LastFolder;
  for (const char* file : {"report.txt", "logs.txt", "screen.png"}) {
    using std::filesystem::perms;
    // Compared for equality: the owner may read and write, and nobody else has any right, as
    // reports can hold private data.
    EXPECT_EQ(std::filesystem::status(folder / file).permissions(), perms::owner_read | perms::owner_write) << file;
  }
  std::ifstream stream(folder / "report.txt");
  std::string first;
  std::getline(stream, first);
  EXPECT_EQ(first, "Summary: It hangs");

  files->Reachable = false;
  files->Send(report, nullptr, [&sent](bool good) { sent = good; });
  Run();
  // Sent was true from the first report, so false proves that the callback was called again and
  // told of the failure.
  EXPECT_FALSE(sent);
}

}  // namespace
