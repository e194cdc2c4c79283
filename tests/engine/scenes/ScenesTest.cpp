/*
 * Loads small scenes from written files and compares the order of what happens with an expected
 * list. Each scene holds probes that write their life cycle calls into a shared log, to which the
 * fixture's handlers add the scene events. A requested change waits for the end of the frame, so
 * tests ask, Run, and then take the log with Heard, which also empties it for the next step.
 */
#include "engine/scenes/Scenes.h"

#include "tests/support/Support.h"

namespace engine {

namespace {
// Global because the probes are made by the scene loader, so a test has no chance to hand them
// anything.
std::vector<std::string> heard;
std::string nextFromCreated;
}  // namespace

class SceneProbe : public Component {
 public:
  void Say(const std::string& what) { heard.push_back(Owner().Name() + " " + what); }
  Routine Count() {
    // Has no end of its own. The count shows in how many frames the routine was resumed.
    for (;;) {
      co_await NextFrame();
      ++Counted;
    }
  }
  int Counted = 0;

 protected:
  void OnCreated() override {
    Say("created in " + Scene::Active().Name());
    if (!nextFromCreated.empty()) {
      // Emptied by the exchange before loading, so just the first probe asks. Otherwise each probe
      // created later would request the scene again.
      Scenes::Load(std::exchange(nextFromCreated, {}));
    }
  }
  void OnEnabled() override { Say("enabled"); }
  void OnStarted() override { Say("started"); }
  void OnDisabled() override { Say("disabled"); }
  void OnDestroyed() override { Say("destroyed"); }

  COMPONENT(SceneProbe, Component)
  FIELDS()
};
REGISTER(SceneProbe)

namespace {

using namespace testing;

class ScenesTest : public test::EngineTest {
 protected:
  ScenesTest() {
    // The log outlives a test, so entries from an earlier one have to go first.
    heard.clear();
    for (const std::string name : {"First", "Second", "Third"}) {
      // For First this gives the roots AFirst and BFirst with a probe each, and an inactive Off
      // without one.
      WriteAsset("Scenes/" + name + ".scene",
                 R"({"roots":[{"name":"A)" + name + R"(","components":[{"type":"SceneProbe"}]},{"name":"B)" + name +
                     R"(","components":[{"type":"SceneProbe"}]},{"name":"Off","active":false}]})");
    }
    Scenes::OnLoaded().Add(&_owner, "test", [](Scene& scene, LoadMode mode) {
      heard.push_back(scene.Name() + " loaded" + (mode == LoadMode::Additive ? " too" : ""));
    });
    Scenes::OnUnloaded().Add(&_owner, "test", [](Scene& scene) { heard.push_back(scene.Name() + " unloaded"); });
    Scenes::OnActiveChanged().Add(&_owner, "test",
                                  [](Scene& old, Scene& next) { heard.push_back(old.Name() + " -> " + next.Name()); });
  }
  static std::vector<std::string> Heard() { return std::exchange(heard, {}); }

  EventTarget _owner;
};

TEST_F(ScenesTest, AChangeHappensAtTheEndOfTheFrameInItsOrder) {
  Scenes::Load("First");
  Run();
  const Ref<Object> kept = Object::Create("Kept");
  kept->KeepAcrossScenes();
  const Ref<SceneProbe> counter = kept->Add<SceneProbe>();
  counter->StartRoutine(counter->Count());
  // A, B and Off. Kept has left the scene, or there would be four.
  EXPECT_EQ(Scenes::Active().Roots().size(), 3u);
  Run();
  Heard();

  // The lower case finds Second.scene all the same, and the scene then bears the name as it was
  // asked for.
  Scenes::Load("second");
  EXPECT_EQ(Scenes::Active().Name(), "First");
  EXPECT_TRUE(Object::FindByName("AFirst"));
  EXPECT_THAT(Heard(), IsEmpty());
  Run();
  // All objects are disabled before the first is destroyed, and all are created before the first
  // is enabled. Kept has a probe too, so its absence from the list proves that the change left it
  // alone.
  EXPECT_THAT(Heard(), ElementsAre("AFirst disabled", "BFirst disabled", "AFirst destroyed", "BFirst destroyed",
                                   "First unloaded", "First -> second", "ASecond created in second",
                                   "BSecond created in second", "ASecond enabled", "BSecond enabled", "second loaded"));
  Run();
  // Starting waits for the frame after the change.
  EXPECT_THAT(Heard(), ElementsAre("ASecond started", "BSecond started"));
  EXPECT_TRUE(kept);
  // Three Runs since the routine was started: it went on across the change of scene.
  EXPECT_EQ(counter->Counted, 3);
  EXPECT_EQ(Scenes::Loaded().size(), 1u);
}

TEST_F(ScenesTest, TheLastRequestWinsAlsoOverAHeldOne) {
  Scenes::Load("First");
  Scenes::Load("Second");
  Run();
  EXPECT_EQ(Scenes::Active().Name(), "Second");

  const auto held = Scenes::LoadAsync("Third");
  held->SetAllowActivation(false);
  Run(3);
  // A held load stops at 0.9; the rest stands for the activation it waits for.
  EXPECT_FLOAT_EQ(held->Progress(), 0.9f);
  EXPECT_EQ(Scenes::Active().Name(), "Second");
  Heard();
  Scenes::Load("First");
  // Permission comes too late, since the request for First has replaced this load. It is not
  // carried out afterwards and doesn't report itself done.
  held->SetAllowActivation(true);
  Run(3);
  EXPECT_FALSE(held->Done());
  EXPECT_EQ(Scenes::Active().Name(), "First");
  EXPECT_THAT(Heard(), Not(Contains(HasSubstr("Third"))));

  const auto allowed = Scenes::LoadAsync("Third");
  allowed->SetAllowActivation(false);
  Run();
  allowed->SetAllowActivation(true);
  Run();
  EXPECT_TRUE(allowed->Done());
  EXPECT_EQ(Scenes::Active().Name(), "Third");
}

TEST_F(ScenesTest, ASceneMayAskForTheNextWhileItOpens) {
  nextFromCreated = "Second";
  Scenes::Load("First");
  // The request made while First is being created doesn't interrupt it. First opens fully, and
  // Second follows at the end of the next frame.
  Run();
  EXPECT_EQ(Scenes::Active().Name(), "First");
  Run();
  EXPECT_EQ(Scenes::Active().Name(), "Second");
}

TEST_F(ScenesTest, AnAddedSceneLeavesTheActiveOne) {
  Scenes::Load("First");
  Run();
  Heard();
  Scenes::Load("Second", LoadMode::Additive);
  Run();
  EXPECT_EQ(Scenes::Active().Name(), "First");
  EXPECT_EQ(Scenes::Loaded().size(), 2u);
  EXPECT_THAT(Heard(), AllOf(testing::Contains("Second loaded too"), Not(testing::Contains(HasSubstr("unloaded")))));
  Scenes::Load("Third");
  Run();
  // A plain load closes all loaded scenes, the added one included, but the active one changes just
  // once.
  EXPECT_THAT(Heard(), IsSupersetOf({"First unloaded", "Second unloaded", "First -> Third"}));
  EXPECT_EQ(Scenes::Loaded().size(), 1u);
}

TEST_F(ScenesTest, UnknownAndBrokenScenesLeaveTheOldOne) {
  WriteAsset("Scenes/Broken.scene", "{\"roots\":[{]}");
  Scenes::Load("First");
  Run();
  // Empties the error list, so that each round below sees its own message alone.
  TakeErrors();
  EXPECT_FALSE(Scenes::Exists("Nowhere"));
  // The last name leads to a scene file that exists, but by a path out of the folder, and has to
  // be refused like the others.
  for (const std::string name : {"Nowhere", "Broken", "../Scenes/Second"}) {
    const auto operation = Scenes::LoadAsync(name);
    Run();
    // A failed load ends as well, so that whoever waits for it doesn't wait forever.
    EXPECT_TRUE(operation->Done());
    EXPECT_EQ(Scenes::Active().Name(), "First");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(name)));
  }
}

}  // namespace
}  // namespace engine
