/*
 * Checks what components hear when the app loses focus, pauses or quits, and how the log hides
 * secrets, keeps its file and treats its listeners. Host writes its callbacks into the shared list
 * heard, which the fixture empties before each test. The tests of the log compare what TakeLog and
 * TakeErrors return, or read the file itself.
 */
#include "engine/core/App.h"

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/LogOutput.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

std::vector<std::string> heard;

class Host : public Component {
 protected:
  void OnPaused(bool paused) override { heard.push_back(paused ? "paused" : "resumed"); }
  void OnFocused(bool focused) override { heard.push_back(focused ? "focused" : "unfocused"); }
  // The flag must be set before the components are told. If it were not, the wrong order would
  // show up in the list.
  void OnQuit() override { heard.push_back(App::IsQuitting() ? "quit" : "too early"); }
  void OnDestroyed() override { heard.push_back("destroyed"); }
  COMPONENT(Host, Component)
  FIELDS()
};
REGISTER(Host)

class AppTest : public test::EngineTest {
 protected:
  AppTest() { heard.clear(); }
};

TEST_F(AppTest, ComponentsHearOfTheBackgroundAndOfTheEnd) {
  Object::Create("host")->Add<Host>();
  App::SetFocused(false);
  EXPECT_FALSE(App::IsPaused());
  App::SetPaused(true);
  // Pausing what is paused already tells nobody, so "paused" is heard once.
  App::SetPaused(true);
  App::SetPaused(false);
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("unfocused", "paused", "resumed"));

  App::Quit();
  // Quit is only a request. The next frame carries it out, and the component hears of it then.
  EXPECT_FALSE(App::IsQuitting());
  Run();
  EXPECT_TRUE(App::HasQuit());
  EXPECT_THAT(heard, ElementsAre("quit"));
}

TEST_F(AppTest, SecretsNeverReachTheLog) {
  // The names stay readable and only their values are hidden. A value ends at & in an address and
  // at the closing quote in JSON, where \" still belongs to it. "request=5" stays, though it
  // begins with "req".
  Log::HideValuesOf({"req", "regtoken"});
  App::SetDeviceId("0123456789abcdef");
  const struct {
    const char* Line;
    const char* Shown;
  } cases[] = {
      {"http://x/?a=1&req=abc&b=2", "http://x/?a=1&req=***&b=2"},
      {R"({"regtoken": "a b\"c", "n": 1})", R"({"regtoken": "***", "n": 1})"},
      {"regtoken: abc, request=5", "regtoken: ***, request=5"},
      {"device 0123456789abcdef <b>bold</b>", "device *** <b>bold</b>"},
  };
  for (const auto& [line, shown] : cases) {
    Log::Info(line);
    EXPECT_THAT(TakeLog(), ElementsAre(shown));
  }
  // The text of an exception takes another way into the log and must be covered as well.
  Guarded([] { throw InvalidOperation("req=abc"); });
  EXPECT_THAT(TakeErrors(), ElementsAre("InvalidOperation: req=***"));
}

TEST_F(AppTest, TheFileOfTheLogOutlivesAFullDiskAndBeginsAnewWhenItIsLong) {
  const std::string file = Folder() + "client.log";
  const auto read = [](const std::string& path) {
    std::ifstream stream(path);
    return std::string(std::istreambuf_iterator<char>(stream), {});
  };
  LogOutput::UseFile(file, false);
  Log::Info("before");
  // No file may grow any more, as if the disk were full.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  // The limit is the present size, so the very next byte fails. Only the soft limit changes, as a
  // lowered hard limit could not be raised again without special rights.
  const rlimit full{std::filesystem::file_size(file), usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  Log::Info("meanwhile");
  setrlimit(RLIMIT_FSIZE, &usual);
  Log::Info("after");
  EXPECT_THAT(read(file), testing::AllOf(HasSubstr("before\n"), HasSubstr("after\n")));

  // Twenty of these are 20 MiB, while the file must stay below 10 MiB, so it has to be moved to
  // ".old" on the way.
  const std::string megabyte(1 << 20, '.');
  for (int i = 0; i < 20; ++i) {
    Log::Info(megabyte);
  }
  Log::Info("last");
  EXPECT_THAT(read(file + ".old"), HasSubstr("after\n"));
  EXPECT_THAT(read(file), testing::AllOf(HasSubstr("last\n"), Not(HasSubstr("after"))));
  EXPECT_LT(std::filesystem::file_size(file), 10u << 20);
  // Only the owner may read and write the file, also after it was begun anew.
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST_F(AppTest, AFailingListenerOfTheLogStopsNobody) {
  EventTarget owner;
  // Logging in here must not call the listener again without end, and its exception must not reach
  // whoever logs. Neither shows up in what TakeLog returns.
  Log::OnMessage().Add(&owner, "fails", [](const std::string& text, const std::string&, LogType) {
    Log::Info("heard " + text);
    throw InvalidOperation("in the listener");
  });
  EXPECT_FALSE(Guarded([] { throw InvalidOperation("first"); }));
  Log::Info("second");
  EXPECT_THAT(TakeLog(), ElementsAre("InvalidOperation: first", "second"));
}

TEST_F(AppTest, ListenersOfTheLogHearOneLineAtATime) {
  const EventTarget listener;
  std::atomic<int> inside = 0;
  std::atomic<int> meetings = 0;
  Log::OnMessage().Add(&listener, "test", [&](const std::string&, const std::string&, LogType) {
    // Adds the number of calls that are already inside: 0 when alone, 1 when the other thread is
    // in the middle of one. The sleep makes such a meeting likely if nothing prevents it.
    meetings += inside++;
    std::this_thread::sleep_for(std::chrono::microseconds(200));
    --inside;
  });
  const auto write = [] {
    for (int i = 0; i < 50; ++i) {
      Log::Info("line");
    }
  };
  std::thread other(write);
  write();
  other.join();
  EXPECT_EQ(meetings, 0);
  // Two threads with 50 lines each, none of them lost.
  EXPECT_EQ(TakeLog().size(), 100u);
}

}  // namespace
