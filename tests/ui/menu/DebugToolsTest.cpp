/*
 * Tries out helpers for developers and testers, from the log collector and the hidden console to
 * recorded animations and exported texts. Each test builds what its tool needs on the spot, as
 * objects, log lines or files, and then compares the tool's output or the errors it has logged.
 * The tests have only the engine fixture in common.
 */
#include <filesystem>
#include <fstream>

#include "battle/core/markup/BaseEnterTrigger.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/ui/DebugGui.h"
#include "tests/support/Support.h"
#include "tests/support/Templates.h"
#include "ui/menu/AvailableLanguagesHelper.h"
#include "ui/menu/DebugConsole.h"
#include "ui/menu/DebugLogsCollector.h"
#include "ui/menu/tools/AnimationRecording.h"
#include "ui/menu/tools/FPSDisplay.h"
#include "ui/menu/tools/LanguageLocalisationTransmitter.h"
#include "ui/menu/tools/MapTester.h"
#include "ui/menu/tools/TestComponents.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

using DebugToolsTest = test::EngineTest;

TEST_F(DebugToolsTest, TheLastLinesAreKeptForReports) {
  DebugLogsCollector& collector = DebugLogsCollector::Instance();
  engine::Log::Info("too early");
  collector.Start();
  // The second start must change nothing: if lines were taken twice, the early ones asked for
  // below would be pushed out.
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
  // Dispose also drops the lines collected so far, besides ending the collection.
  EXPECT_EQ(collector.GetAsOneString(), "");
}

TEST_F(DebugToolsTest, TheConsoleOpensForWhoKnowsWhereToTap) {
  engine::App::SetScreen(1280, 720);
  DebugConsole::Instance().Init();
  // The finger stays down for two frames and up for two, so that each tap is seen as one of its
  // own.
  const auto tap = [](float x, float y, int times) {
    for (int i = 0; i < times; ++i) {
      engine::InputQueue::FingerDown(1, {x, y});
      Run(2);
      engine::InputQueue::FingerUp(1, {x, y});
      Run(2);
    }
  };
  tap(10, 710, 3);
  // A tap in the middle spoils the series, so the corners that follow do not open the console. The
  // same taps without it do so below.
  tap(640, 360, 1);
  tap(1270, 710, 2);
  tap(1270, 10, 3);
  EXPECT_FALSE(engine::DebugConsole::IsShown());
  tap(10, 710, 3);
  tap(1270, 710, 2);
  tap(1270, 10, 3);
  EXPECT_TRUE(engine::DebugConsole::IsShown());
  // Closed again so that it does not stay open after the test.
  engine::DebugConsole::Show(false);
}

TEST_F(DebugToolsTest, ThePingLineComesAfterFivePingsAndThenAfterEveryFour) {
  FPSDisplay& display = FPSDisplay::Instance();
  EXPECT_FALSE(display.IsEnabled());
  std::vector<std::string> lines;
  for (int ping = 1; ping <= 9; ++ping) {
    display.AddPing(ping);
    // The ping line is the fourth entry of the row. It is read after each ping to see when it
    // changes.
    lines.push_back(display.FirstRow()[3]);
  }
  EXPECT_EQ(lines[3], "");
  EXPECT_EQ(lines[4], "Ping: 1 2 3 4 5");
  EXPECT_EQ(lines[7], lines[4]);
  // The ping 5 ends the first line and starts the second, which is why four new pings are enough
  // for it.
  EXPECT_EQ(lines[8], "Ping: 5 6 7 8 9");
}

TEST_F(DebugToolsTest, TheFirstLanguagesHaveNumbers) {
  EXPECT_EQ(AvailableLanguagesHelper::GetIndex("Korean"), 8);
  EXPECT_EQ(AvailableLanguagesHelper::GetLanguage(1), "Russian");
  EXPECT_EQ(AvailableLanguagesHelper::GetIndex("Thai"), -1);
  EXPECT_EQ(AvailableLanguagesHelper::GetLanguage(9), std::nullopt);
  // The unknown name and the number past the end each log one error, besides returning -1 and
  // nothing.
  EXPECT_THAT(TakeErrors(), testing::SizeIs(2));
}

TEST_F(DebugToolsTest, TheMapTesterFindsZonesThatCatchNobody) {
  std::vector<engine::Ref<engine::Object>> zones;
  // The two zones share a name, so the tester has to tell them apart by number.
  for (int i = 0; i < 2; ++i) {
    zones.push_back(engine::Object::Create("Zone"));
    zones.back()->Add<engine::BoxCollider>();
    zones.back()->Add<BaseEnterTrigger>();
  }
  const auto tester = engine::Object::Create()->Add<MapTester>();
  tester->InitColliders();
  EXPECT_EQ(engine::Object::FindByName("smertipod")->ChildCount(), 4);
  tester->SelectCollider(2);
  tester->CheckColliders();
  // Just one of the two is reported. The test itself switches no object off; the tester does.
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("[MapTester] Zone 1 is on an inactive object"));
}

TEST_F(DebugToolsTest, AWalkingTargetIsRecorded) {
  const auto root = engine::Object::Create("Root");
  // The recorded path starts below the root, so the target is found as Arm/Hand.
  const auto target = engine::Object::CreateChild(engine::Object::CreateChild(root, "Arm"), "Hand")->Add<TestTarget>();
  OrvelObjectAnimation record(AnimationRecorderHelper::GetTransformPathName(root, target->Owner()), target->Owner());
  target->InitTargetMove({{10, 0, 0}, {0, 0, 0}});
  for (const float time : {1.0f, 2.0f}) {
    RunSeconds(0.96f);
    // The time is given by the caller and not read from the clock, so 0.96 seconds of movement are
    // filed under 1 and then 2.
    record.AddFrame(time);
  }
  EXPECT_EQ(record.PathName(), "Arm/Hand");
  // The first curve follows x. The target is only near its point when the frame is taken, hence
  // the tolerance of 1.
  EXPECT_NEAR(record.Curves()[0].Curve.Evaluate(1), 10, 1);
  EXPECT_NEAR(record.Curves()[0].Curve.Evaluate(2), 0, 1);
}

TEST_F(DebugToolsTest, EachBlendShapeGetsItsCurve) {
  const auto mesh = engine::Mesh::Create();
  mesh->SetBlendShapes({{"Smile", {}}, {"Blink", {}}});
  const auto face = engine::Object::Create("Face")->Add<engine::SkinnedRenderer>();
  face->SetSharedMesh(mesh);
  OrvelBlendShapeAnimation record("Face", face);
  record.AddFrame(0);
  // Index 1 is Blink, the second shape of the mesh, so the curve of Smile must stay at 0.
  face->SetBlendShapeWeight(1, 80);
  record.AddFrame(1);
  ASSERT_EQ(record.Curves().size(), 2u);
  EXPECT_EQ(record.Curves()[1].PropertyName, "blendShape.Blink");
  EXPECT_EQ(record.Curves()[0].Curve.Evaluate(1), 0);
  // Halfway between 0 at time 0 and 80 at time 1 the curve gives 40.
  EXPECT_NEAR(record.Curves()[1].Curve.Evaluate(0.5f), 40, 0.01);
}

TEST_F(DebugToolsTest, TextsOfItemsAreWrittenOutForASpreadsheet) {
  std::filesystem::create_directories(Folder() + "Languages");
  // The key "gun" fits two of the three entries, but only gun_name is expected in the output;
  // gun_price, whose text is just a number, is not.
  std::ofstream(Folder() + "Languages/default.txt")
      << "msgid \"gun_name\"\nmsgstr \"+5%\"\n\nmsgid \"gun_price\"\nmsgstr \"7\"\n\nmsgid \"hat_name\"\nmsgstr "
         "\"Hut\"\n\n";
  // This file ends its lines with \r\n, and no \r may get into the output.
  std::ofstream(Folder() + "Languages/default_eng.txt") << "msgid \"gun_name\"\r\nmsgstr \"Gun\"\r\n\r\n";
  // Format turns doubled braces into single ones and puts the folder in place of {0}.
  std::ofstream(Folder() + "Tool.template") << Format(
      R"({{"LanguageLocalisationTransmitter": {{"NeededKey": "gun", "neededKeysFile": "{0}keys",
          "neededValuesFile": "{0}values", "neededEnglishValuesFile": "{0}english"}}}})",
      Folder());
  engine::Assets::SetRoots({Folder()});
  engine::Clone(engine::Assets::Load<LanguageLocalisationTransmitter>("Tool"));
  Run();
  // The text +5% gets an apostrophe in front, since a spreadsheet would take a leading plus for a
  // formula.
  for (const auto& [file, text] : {std::pair("keys", "gun_name\n"), {"values", "'+5%\n"}, {"english", "Gun\n"}}) {
    std::ifstream stream(Folder() + file);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(stream), {}), text);
  }
}

}  // namespace
