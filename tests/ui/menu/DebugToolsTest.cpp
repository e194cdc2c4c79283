#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"
#include "tests/support/Support.h"
#include "ui/menu/DebugConsole.h"
#include "ui/menu/DebugLogsCollector.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

using DebugToolsTest = test::EngineTest;

TEST_F(DebugToolsTest, TheLastLinesAreKeptForReports) {
  DebugLogsCollector& collector = DebugLogsCollector::Instance();
  engine::Log::Info("too early");
  collector.Start();
  collector.Start();
  for (int i = 0; i < 151; ++i) {
    engine::Log::Info("line " + std::to_string(i) + ".");
  }
  engine::Log::Warning("a warning");
  const std::string all = collector.GetAsOneString();
  EXPECT_THAT(all, AllOf(HasSubstr("line 1."), HasSubstr("line 150."), Not(HasSubstr("line 0.")),
                         Not(HasSubstr("too early")), Not(HasSubstr("a warning"))));
  EXPECT_LT(all.find("line 1."), all.find("line 2."));
  collector.Dispose();
  engine::Log::Info("too late");
  EXPECT_EQ(collector.GetAsOneString(), "");
}

TEST_F(DebugToolsTest, TheConsoleOpensForWhoKnowsWhereToTap) {
  engine::App::SetScreen(1280, 720);
  DebugConsole::Instance().Init();
  const auto tap = [](float x, float y, int times) {
    for (int i = 0; i < times; ++i) {
      engine::InputQueue::FingerDown(1, {x, y});
      Run(2);
      engine::InputQueue::FingerUp(1, {x, y});
      Run(2);
    }
  };
  tap(10, 710, 3);
  tap(640, 360, 1);
  tap(1270, 710, 2);
  tap(1270, 10, 3);
  EXPECT_FALSE(engine::DebugConsole::IsShown());
  tap(10, 710, 3);
  tap(1270, 710, 2);
  tap(1270, 10, 3);
  EXPECT_TRUE(engine::DebugConsole::IsShown());
  engine::DebugConsole::Show(false);
}

}  // namespace
