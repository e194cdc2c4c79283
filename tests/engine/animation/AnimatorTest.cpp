/*
 * Runs animators on small clips and graphs and checks the states they report, the angles and
 * places of the bones, and the calls made by state behaviours and clip events. The fixture writes
 * the assets first, and Make builds an inactive model from them, because activation is what enters
 * the first state. Tests then activate the model and step it with Run, at 0.02 s a frame, on which
 * the frame counts rest. Recorders append to one shared list, and Heard empties it while reading,
 * so each check sees what came since the last one.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/AnimationJob.h"
#include "engine/assets/Assets.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Global because the animator creates the state recorders from the graph, which leaves a test no
// chance to hand them a list. It outlives a test, so the fixture clears it.
std::vector<std::string> heard;

// Writes down what it hears as "name:moment".
class StateRecorder : public StateBehaviour {
 public:
  // Set by a test in code. It isn't among the FIELDS, so a graph can't name it.
  std::function<void(Animator&)> OnLeaving;

  void OnEnter(Animator&, const StateInfo&, int) override { heard.push_back(_label + ":enter"); }
  void OnUpdate(Animator&, const StateInfo&, int) override { heard.push_back(_label + ":update"); }
  void OnExit(Animator& animator, const StateInfo&, int) override {
    // Written down before the callback runs, as that may deactivate the object in the middle of
    // the step.
    heard.push_back(_label + ":exit");
    if (OnLeaving) {
      OnLeaving(animator);
    }
  }
  const std::string& Label() const { return _label; }

 private:
  std::string _label;
  // Listing _label under FIELDS lets a graph set it by that name; an unlisted name such as "label"
  // is refused when the graph is read.
  COMPONENT(StateRecorder, StateBehaviour)
  FIELDS(_label)
};
REGISTER(StateRecorder)

class CallRecorder : public Component {
 public:
  void Say(const std::string& text) { heard.push_back(text); }
  // Say is listed under METHODS so that the events of a clip can call it by name.
  COMPONENT(CallRecorder, Component)
  FIELDS()
  METHODS(Say)
};
REGISTER(CallRecorder)

// Asks the animator while it is itself being enabled, which may be before the animator is.
class EarlyAsker : public Component {
 public:
  // Stays -1 until the component has been enabled; 0 would mean that the animator had no clip to
  // tell of.
  float LengthAtEnabling = -1;

 protected:
  void OnEnabled() override {
    // Asking has to be enough to start the animator, and the Rate set afterwards must outlast the
    // animator's own enabling.
    const StateInfo now = Get<Animator>()->Current(0);
    LengthAtEnabling = now.Clips.empty() ? 0 : now.Clips.front()->Length();
    Get<Animator>()->SetFloat("Rate", 2);
  }
  COMPONENT(EarlyAsker, Component)
  FIELDS()
};
REGISTER(EarlyAsker)

// The bone turns about x: 10 at rest, 40 at the end of Draw, 80 at the end of Hit.
const char* const CLIPS = R"({
  "poses": {"Rest": {"Arm": [10, 0, 0]}, "Up": {"Arm": [40, 0, 0]}, "High": {"Arm": [80, 0, 0]},
            "Leg": {"LLeg": [0, 30, 0], "Hips": {"at": [1, 2, 3]}}},
  "clips": {"Draw": {"keys": [[0, "Rest"], [0.4, "Up"]], "events": [[0, "Say", "begin"], [0.4, "Say", "end"]]},
            "Hit": {"keys": [[0, "Rest"], [0.2, "High"]]},
            "Idle": {"loop": true, "keys": [[0, "Rest"], [1, "Rest"]], "events": [[0.5, "Say", "half"]]},
            "Walk": {"loop": true, "keys": [[0, "Leg"], [0.5, "~Leg"], [1, "Leg"]]},
            "WalkArmed": {"like": "Walk", "over": "Up"},
            "*.Wave": {"loop": true, "keys": [[0, "Up"], [0.6, "Up"]]},
            "Big*.Wave": {"loop": true, "keys": [[0, "High"], [2, "High"]]}}})";

// On Base, Draw and Hit go on to Idle when their clip ends, as "rest" says, and the trigger leads
// to Hit from any state in 0.04 s, two frames. Arms moves only the bone Arm and has weight 0, so
// it doesn't show until a test raises it. The text that a star stands for is kept on the way from
// *.Wave to *.Leave.
const char* const GRAPH = R"({
  "clips": ["Test"],
  "parameters": {"Hit": "trigger", "Aiming": false, "Rate": 1},
  "layers": [
    {"name": "Base", "entry": "Draw", "rest": "Idle",
     "states": {"Draw": {"speed": "Rate", "behaviours": {"StateRecorder": {"_label": "draw"}}},
                "Hit": {"behaviours": {"StateRecorder": {"_label": "hit"}}}, "Idle": {}},
     "ways": [["any", "Hit", "Hit", 0.04]]},
    {"name": "Arms", "weight": 0, "entry": "None", "bones": ["Arm"],
     "states": {"None": {"clips": []}, "*.Wave": {}, "*.Leave": {"clips": ["Hit"]}, "Scrub": {"clips": ["Hit"]}},
     "ways": [["*.Wave", "*.Leave", "Aiming", 0]]}]})";

class AnimatorTest : public test::EngineTest {
 protected:
  AnimatorTest() {
    heard.clear();
    WriteAsset("Test.clips", CLIPS);
    WriteAsset("Test.graph", GRAPH);
  }

  // Inactive, so that a test says when it starts.
  Ref<Animator> Make(const std::string& graph = "Test") {
    _object = Object::Create("model");
    _object->SetActive(false);
    // The names have to match those in the poses. LLeg and RLeg are a pair, which mirrored poses
    // swap.
    Object::CreateChild(_object, "Arm");
    const Ref<Object> hips = Object::CreateChild(_object, "Hips");
    Object::CreateChild(hips, "LLeg");
    Object::CreateChild(hips, "RLeg");
    _object->Add<CallRecorder>();
    const Ref<Animator> animator = _object->Add<Animator>();
    animator->SetGraph(Assets::Load<AnimatorGraph>(graph));
    return animator;
  }
  float ArmAngle() const { return _object->Child("Arm")->LocalAngles().x; }
  static std::vector<std::string> Heard() { return std::exchange(heard, {}); }

  Ref<Object> _object;
};

TEST_F(AnimatorTest, ActivationEntersAtOnceAndDeactivationForgetsWithoutExit) {
  const Ref<Animator> animator = Make();
  animator->SetFloat("Rate", 5);  // nothing while inactive
  EXPECT_TRUE(animator->Current(0).Clips.empty());

  _object->SetActive(true);
  EXPECT_TRUE(animator->Current(0).Is("Draw"));
  // A state answers to its short name and to the one with its layer in front.
  EXPECT_TRUE(animator->Current(0).Is("Base.Draw"));
  ASSERT_EQ(animator->Current(0).Clips.size(), 1u);
  EXPECT_FLOAT_EQ(animator->Current(0).Clips.front()->Length(), 0.4f);
  // The 5 set while inactive was dropped; this is the default from the graph.
  EXPECT_EQ(animator->GetFloat("Rate"), 1);
  // 30 frames are 0.6 s, enough to pass the 0.4 s of Draw and arrive in Idle.
  Run(30);
  EXPECT_TRUE(animator->Current(0).Is("Idle"));
  animator->SetBool("Aiming", true);
  animator->SetLayerWeight(1, 1);
  Heard();

  _object->SetActive(false);
  EXPECT_THAT(Heard(), IsEmpty());
  _object->SetActive(true);
  EXPECT_TRUE(animator->Current(0).Is("Draw"));
  // Activation starts from the graph again: parameters, layer weights and states all return to
  // their first values.
  EXPECT_FALSE(animator->GetBool("Aiming"));
  EXPECT_EQ(animator->LayerWeight(1), 0);

  // Also when the component was already disabled; alone that only halts it.
  Run(30);
  animator->SetEnabled(false);
  Run(5);
  EXPECT_TRUE(animator->Current(0).Is("Idle"));
  _object->SetActive(false);
  _object->SetActive(true);
  EXPECT_TRUE(animator->Current(0).Is("Draw"));
}

TEST_F(AnimatorTest, RebindingInMidPoseKeepsHowTheBonesRest) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  // Had Rebind taken the pose it found for the bones' rest, the angle would drift away from 10 in
  // a later round.
  for (int i = 0; i < 3; ++i) {
    Run(30);
    EXPECT_NEAR(ArmAngle(), 10, 0.01);
    animator->Rebind();
    EXPECT_TRUE(animator->Current(0).Is("Draw"));
  }
}

TEST_F(AnimatorTest, OthersMayAskAndSetBeforeItIsEnabled) {
  const Ref<Object> object = Object::Create();
  object->SetActive(false);
  // Added before the animator, so that it can be enabled first.
  const Ref<EarlyAsker> asker = object->Add<EarlyAsker>();
  const Ref<Animator> animator = object->Add<Animator>();
  animator->SetGraph(Assets::Load<AnimatorGraph>("Test"));
  object->SetActive(true);
  EXPECT_FLOAT_EQ(asker->LengthAtEnabling, 0.4f);
  EXPECT_EQ(animator->GetFloat("Rate"), 2);
}

TEST_F(AnimatorTest, EachStepAStateHearsOneOfEnterUpdateAndExit) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  // Keeps the clips' own "begin" and "end" out of the list, which leaves the behaviours' calls
  // alone.
  animator->SetFireEvents(false);
  // Draw is already the current state, but its enter is called only with the first step.
  EXPECT_THAT(Heard(), IsEmpty());
  Run(3);
  EXPECT_THAT(Heard(), ElementsAre("draw:enter", "draw:update", "draw:update"));
  animator->SetTrigger("Hit");
  Run(1);
  EXPECT_TRUE(animator->Current(0).Is("Draw"));
  EXPECT_TRUE(animator->Next(0).Is("Hit"));
  // The step that begins a transition still updates the old state and enters the new one.
  EXPECT_THAT(Heard(), ElementsAre("draw:update", "hit:enter"));
  Run(2);
  // The blend of 0.04 s takes two steps: in the first both states are updated, in the second Draw
  // leaves and Hit goes on.
  EXPECT_THAT(Heard(), ElementsAre("draw:update", "hit:update", "draw:exit", "hit:update"));
  EXPECT_TRUE(animator->Current(0).Is("Hit"));
  EXPECT_TRUE(animator->Next(0).Clips.empty());
  EXPECT_FALSE(animator->GetBool("Hit")) << "A transition uses its trigger up";

  // The way out at the clip's end: 0.2 s after the state began. It can be seen for a frame.
  Run(8);
  EXPECT_FALSE(animator->Next(0).Is("Idle"));
  Heard();
  Run(1);
  EXPECT_TRUE(animator->Next(0).Is("Idle"));
  ASSERT_EQ(animator->Next(0).Clips.size(), 1u);
  Run(1);
  EXPECT_TRUE(animator->Current(0).Is("Idle"));
  // One call for each of the two frames: an update while Idle is next, then the exit. Idle has no
  // recorder, so its enter isn't seen.
  EXPECT_THAT(Heard(), ElementsAre("hit:update", "hit:exit"));
}

TEST_F(AnimatorTest, AWayOutIsTakenInTheMiddleOfABlend) {
  WriteAsset("Slow.graph", R"({"clips": ["Test"], "parameters": {"Hit": "trigger", "High": false}, "layers": [
      {"name": "Base", "entry": "Idle", "rest": "Idle",
       "states": {"Idle": {}, "Hit": {},
                  "BigOne.Wave": {"behaviours": {"StateRecorder": {"_label": "wave"}}}},
       "ways": [["any", "Hit", "Hit", 0.1], ["Idle", "BigOne.Wave", "High", 0.4], ["BigOne.Wave", "Idle", "!High", 0.4]]}]})");
  const Ref<Animator> animator = Make("Slow");
  _object->SetActive(true);
  // The shortest blend, 0.1 s or five frames, may cross all 70 degrees between Rest and High,
  // which makes 14 a frame. A limit of 15 lets that pass but shows a sudden switch.
  const auto expectNoJump = [&](int frames) {
    for (float last = ArmAngle(); frames > 0; --frames, last = ArmAngle()) {
      Run();
      EXPECT_NEAR(ArmAngle(), last, 15);
    }
  };
  expectNoJump(1);
  // A blend takes 0.4 s, 20 frames, but turns back after five, so each turn begins in the middle
  // of the one before.
  for (int turn = 0; turn < 4; ++turn) {
    animator->SetBool("High", turn % 2 == 0);
    expectNoJump(5);
    EXPECT_TRUE(animator->Next(0).Is(turn % 2 == 0 ? "BigOne.Wave" : "Idle"));
  }
  animator->SetBool("High", true);
  expectNoJump(10);
  animator->SetTrigger("Hit");
  expectNoJump(1);
  EXPECT_TRUE(animator->Next(0).Is("Hit"));
  expectNoJump(8);
  EXPECT_TRUE(animator->Current(0).Is("Hit"));
  const std::vector<std::string> all = Heard();
  // The wave is entered in turns 0 and 2 and once more before the hit. Each time it must also hear
  // its exit, even though no blend was completed.
  EXPECT_EQ(std::ranges::count(all, "wave:enter"), 3);
  EXPECT_EQ(std::ranges::count(all, "wave:exit"), 3);
}

TEST_F(AnimatorTest, BehavioursLastAndMayDeactivateTheObject) {
  const Ref<Animator> animator = Make();
  // The behaviours exist before the first activation and stand in the order of the graph: draw,
  // then hit.
  const std::vector<Ref<StateRecorder>> behaviours = animator->Behaviours<StateRecorder>();
  ASSERT_EQ(behaviours.size(), 2u);
  EXPECT_EQ(behaviours[0]->Label(), "draw");
  // Deactivates the object from within the animator's own step, which must end without calling the
  // exit again.
  behaviours[0]->OnLeaving = [](Animator& left) { left.Owner().SetActive(false); };
  _object->SetActive(true);
  Run(30);
  EXPECT_FALSE(_object->ActiveSelf());
  EXPECT_EQ(std::count(heard.begin(), heard.end(), "draw:exit"), 1);
  _object->SetActive(true);
  // A new activation keeps the behaviours, so what a test has set on them stays. A clone gets its
  // own.
  EXPECT_EQ(animator->Behaviours<StateRecorder>()[0], behaviours[0]);

  const Ref<Animator> copy = Clone(animator);
  EXPECT_NE(copy->Behaviours<StateRecorder>()[0], behaviours[0]);
  EXPECT_TRUE(copy->Current(0).Is("Draw"));
}

TEST_F(AnimatorTest, SpeedParameterSetsHowLongAStateLasts) {
  const Ref<Animator> animator = Make();
  // Draw lasts 0.4 s: at rate 1 that is 20 frames, at rate 4 it is 0.1 s or 5 frames.
  for (const auto& [rate, frames] : {std::pair(1.0f, 20), std::pair(4.0f, 5)}) {
    _object->SetActive(true);
    // Has to follow the activation, since an inactive animator drops the value.
    animator->SetFloat("Rate", rate);
    Run(frames);
    EXPECT_TRUE(animator->Next(0).Clips.empty()) << rate;
    Run(2);
    // Two frames later the way out has either just begun or already ended; both will do.
    EXPECT_TRUE(animator->Next(0).Is("Idle") || animator->Current(0).Is("Idle")) << rate;
    _object->SetActive(false);
  }
}

TEST_F(AnimatorTest, ClipsCallMethodsOfTheObjectOnceInPassing) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  _object->Add<CallRecorder>();  // every component that has the method
  // Behaviours write "name:moment", while the texts from the clips have no colon, which tells them
  // apart.
  const auto calls = [] {
    std::vector<std::string> result;
    for (std::string& text : Heard()) {
      if (text.find(':') == std::string::npos) {
        result.push_back(text);
      }
    }
    return result;
  };
  Run(10);
  // The event at time 0 fires too, once for each of the two recorders.
  EXPECT_THAT(calls(), ElementsAre("begin", "begin"));
  Run(20);
  EXPECT_THAT(calls(), ElementsAre("end", "end"));
  RunSeconds(2);
  // Idle lasts a second and says "half" once in each round: two rounds with two recorders make
  // four calls.
  EXPECT_EQ(calls().size(), 4u) << "Twice in two rounds";
  animator->SetFireEvents(false);
  RunSeconds(2);
  EXPECT_THAT(calls(), IsEmpty());
}

TEST_F(AnimatorTest, PlayingEachFrameWithATimeScrubs) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  animator->SetLayerWeight(1, 1);
  // Play takes the hash of a name as well as the name itself, as other tests show.
  const int state = Animator::Hash("Scrub");
  float last = 0;
  // Times are shares of the clip: 0 is the arm at 10 and 1 is the arm at 80. The repeated 1 checks
  // that a clip stays at its end when it is played there again.
  for (const float time : {0.0f, 0.25f, 0.5f, 1.0f, 1.0f}) {
    animator->Play(state, 1, time);
    Run();
    EXPECT_FLOAT_EQ(animator->Current(1).Time, time);
    EXPECT_GE(ArmAngle(), last);
    last = ArmAngle();
  }
  EXPECT_NEAR(last, 80, 0.01);
  // Playing the state that already runs must be able to take it back to its start.
  animator->Play(state, 1, 0);
  Run();
  EXPECT_NEAR(ArmAngle(), 10, 0.01);
}

TEST_F(AnimatorTest, LayersCoverTheirBonesByWeight) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  Run(40);
  EXPECT_NEAR(ArmAngle(), 10, 0.01);
  animator->Play("Box.Wave");  // found on the second layer
  Run();
  // The wave plays, but with weight 0 the arm keeps the 10 that the Base layer gives it.
  EXPECT_NEAR(ArmAngle(), 10, 0.01);
  animator->SetLayerWeight(1, 0.5f);
  Run();
  // Halfway from the 10 of Base to the 40 of the wave: 10 + 0.5 * 30.
  EXPECT_NEAR(ArmAngle(), 25, 0.01);
  animator->SetLayerWeight(1, 1);
  Run();
  EXPECT_NEAR(ArmAngle(), 40, 0.01);
  // The 0.5 is a share of the present clip's 0.6 s, so the fade takes 0.3 s. None has no clips, so
  // the arm sinks back to what Base gives.
  animator->CrossFade("None", 0.5f, 1);
  Run();
  EXPECT_NEAR(ArmAngle(), 40, 0.01);
  RunSeconds(0.14f);
  // Seven frames of 0.02 s are 0.14 / 0.3 of the fade, and 40 - 30 * 0.14 / 0.3 is 26.
  EXPECT_NEAR(ArmAngle(), 26, 0.01) << "Half of 0.3 s has passed";
  RunSeconds(0.3f);
  EXPECT_NEAR(ArmAngle(), 10, 0.01);
}

TEST_F(AnimatorTest, AStarStandsForAnyName) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  // BigOne.Wave fits both "*.Wave" and "Big*.Wave" and must get the closer one with its 2 s;
  // Small.Wave fits only the first.
  for (const auto& [name, length] : {std::pair("Small.Wave", 0.6f), std::pair("BigOne.Wave", 2.0f)}) {
    animator->Play(name, 1);
    Run();
    EXPECT_TRUE(animator->Current(1).Is(name));
    EXPECT_FLOAT_EQ(animator->Current(1).Clips.front()->Length(), length);
  }
  animator->SetBool("Aiming", true);
  Run();
  // The star keeps its text over the transition, so the wave of BigOne leads to the leave of
  // BigOne.
  EXPECT_TRUE(animator->Next(1).Is("BigOne.Leave"));
}

TEST_F(AnimatorTest, ClipsMirrorAndPlaceBones) {
  WriteAsset("Walk.graph",
             R"({"clips": ["Test"], "layers": [{"name": "Base", "entry": "Walk", "states": {"Walk": {}}}]})");
  Make("Walk");
  _object->SetActive(true);
  const Ref<Object> hips = _object->Child("Hips");
  Run();
  EXPECT_NEAR(hips->Child("LLeg")->LocalAngles().y, 30, 0.01);
  EXPECT_EQ(hips->LocalPosition(), Vec3(1, 2, 3));
  RunSeconds(0.5f);
  // Half a second on, the key "~Leg" applies: the left leg's 30 goes to the right leg as -30, read
  // as 330, and the x of the hips changes its sign.
  EXPECT_NEAR(hips->Child("RLeg")->LocalAngles().y, 330, 0.01);
  EXPECT_EQ(hips->LocalPosition(), Vec3(-1, 2, 3));
}

TEST_F(AnimatorTest, AClipMayBeAnotherOneWithAPoseOverIt) {
  WriteAsset("Armed.graph",
             R"({"clips": ["Test"], "layers": [{"name": "Base", "entry": "WalkArmed", "states": {"WalkArmed": {}}}]})");
  Make("Armed");
  _object->SetActive(true);
  RunSeconds(0.52f);
  // The legs still follow Walk and its mirrored key at 0.5 s, while the arm, which Walk doesn't
  // move, comes from the pose Up.
  EXPECT_NEAR(_object->Child("Hips")->Child("RLeg")->LocalAngles().y, 330, 0.01);
  EXPECT_NEAR(ArmAngle(), 40, 0.01);
}

TEST_F(AnimatorTest, UnknownNamesWarnAndChangeNothing) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  // Empties the log, so that just the two warnings below are in it.
  TakeLog();
  animator->SetFloat("Nothing", 1);
  animator->Play("Nowhere");
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("no parameter 'Nothing'"), HasSubstr("no state 'Nowhere'")));
  Run();
  EXPECT_TRUE(animator->Current(0).Is("Draw"));
}

TEST_F(AnimatorTest, BlendsWeighClipsByTheirPlacesAndFollowFlagsSmoothly) {
  WriteAsset("Blend.graph", R"({"clips": ["Test"], "parameters": {"Turn": 0, "Raise": false}, "layers": [
      {"name": "Base", "entry": "Mix", "states": {"Mix": {"blend": ["Turn", "Raise"],
        "clips": {"Low.Wave": [0, 0], "BigOne.Wave": [1, 0], "Idle": [0, 1]}}}}]})");
  const Ref<Animator> animator = Make("Blend");
  _object->SetActive(true);
  // Turn moves along the first axis from Low.Wave with 40 to BigOne.Wave with 80, so 0.5 gives the
  // mean, 60. A number takes effect within one frame.
  for (const auto& [turn, angle] : {std::pair(0.0f, 40.0f), std::pair(0.5f, 60.0f), std::pair(1.0f, 80.0f)}) {
    animator->SetFloat("Turn", turn);
    Run();
    EXPECT_NEAR(ArmAngle(), angle, 0.1) << turn;
  }
  animator->SetFloat("Turn", 0);
  // A flag counts as 0 or 1 on its axis and gets there gradually: after 0.08 s the arm is still
  // between 40 and 10, and after 0.18 s it is at Idle's 10.
  animator->SetBool("Raise", true);
  RunSeconds(0.08f);
  EXPECT_GT(ArmAngle(), 11);
  EXPECT_LT(ArmAngle(), 39);
  RunSeconds(0.1f);
  EXPECT_NEAR(ArmAngle(), 10, 0.1);
}

TEST_F(AnimatorTest, ALongClipThatHardlyCountsSlowsNoBlendDown) {
  WriteAsset("Pace.graph", R"({"clips": ["Test"], "parameters": {"Turn": 0}, "layers": [{"name": "Base", "entry": "Mix",
      "states": {"Mix": {"blend": ["Turn"], "clips": {"BigOne.Wave": [0], "Low.Wave": [1]}}}}]})");
  const Ref<Animator> animator = Make("Pace");
  _object->SetActive(true);
  animator->SetFloat("Turn", 0.5f);
  Run();
  const float start = animator->Current(0).Time;
  RunSeconds(1);
  // The speeds are averaged, not the lengths: half of 0.5 and 1.67 rounds makes 1.08 a second,
  // where the mean length of 1.3 s would give 0.77. Time counts on past 1 when a clip loops.
  EXPECT_NEAR(animator->Current(0).Time - start, (1 / 2.0f + 1 / 0.6f) / 2, 0.02) << "rounds in a second";
}

TEST_F(AnimatorTest, DampedParametersApproachTheirValue) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  animator->SetFloat("Rate", 0);
  // A step of no time changes nothing, whatever the damping.
  animator->SetFloat("Rate", 10, 0.5f, 0);
  EXPECT_EQ(animator->GetFloat("Rate"), 0);
  animator->SetFloat("Rate", 10, 0.5f, 0.5f);
  EXPECT_NEAR(animator->GetFloat("Rate"), 9.8, 0.1) << "The damping is how long it takes";
  animator->SetFloat("Rate", 0);
  // 25 steps of 0.02 s are the same 0.5 s as the single step above and must end at the same value.
  for (int step = 0; step < 25; ++step) {
    animator->SetFloat("Rate", 10, 0.5f, 0.02f);
  }
  EXPECT_NEAR(animator->GetFloat("Rate"), 9.8, 0.1) << "in steps of any length";
  // Without damping the value is reached at once.
  animator->SetFloat("Rate", 10, 0, 0.02f);
  EXPECT_EQ(animator->GetFloat("Rate"), 10);
}

TEST_F(AnimatorTest, BrokenFilesAreRefusedWithTheirReason) {
  // Breaks off inside the layer, and each case closes the brackets. Go is declared, so that a way
  // which uses it can fail only by its state.
  const std::string start = R"({"clips": ["Test"], "parameters": {"Go": "trigger"}, "layers": [{"name": "Base", )";
  for (const auto& [graph, reason] : std::vector<std::pair<std::string, std::string>>{
           {"{}", "needs a layer"},
           {R"({"clips": ["Nothing"]})", "no clips 'Nothing'"},
           {R"({"like": "Nothing"})", "no graph 'Nothing'"},
           {start + R"("entry": "Run", "states": {"Idle": {}}}]})", "no state 'Run'"},
           {start + R"("entry": "Idle", "rest": "Run", "states": {"Idle": {}}}]})", "no state 'Run'"},
           {start + R"("entry": "Idle", "states": {"Idle": {}}, "ways": [["Idle", "Run", "Go"]]}]})", "no state 'Run'"},
           {start + R"("entry": "Idle", "states": {"Idle": {"speed": "Fast"}}}]})", "no parameter 'Fast'"},
           {start + R"("entry": "Idle", "states": {"Idle": {"behaviours": {"StateRecorder": {"label": "a"}}}}}]})",
            "no field 'label'"}}) {
    try {
      AnimatorGraph::Read(graph);
      // Reached only if Read accepted the graph. A plain EXPECT_THROW couldn't compare the
      // message.
      ADD_FAILURE() << graph;
    } catch (const ParseError& error) {
      EXPECT_THAT(error.Message(), HasSubstr(reason));
    }
  }
  EXPECT_THROW(ClipLibrary::Read(R"({"clips": {"A": {"keys": [[0, "Missing"]]}}})"), ParseError);
  EXPECT_THROW(ClipLibrary::Read(R"({"clips": {"A": {"keys": []}}})"), ParseError);
}

struct LiftJob {
  JointHandle joint;
  SceneHandle target;
  float sum = 0;
  float seen = 0;
  // Called for each sampled frame. The angle is read before it is overwritten, so seen holds what
  // the clips gave.
  void ProcessAnimation(const SampledPose& stream) {
    sum += stream.FrameTime();
    seen = joint.Rotation(stream).Angles().x;
    joint.SetRotation(stream, target.Rotation(stream));
  }
};

TEST_F(AnimatorTest, JobsCorrectTheSampledPoseWhileTheyLive) {
  const Ref<Animator> animator = Make();
  _object->SetActive(true);
  Run(40);
  const Ref<Object> target = Object::Create("target");
  target->SetAngles({70, 0, 0});
  // The job works on its own copy of the LiftJob, so the results are read from Record. The pointer
  // lets the test end the job's life while the animator runs on.
  auto job = std::make_unique<AnimationJob<LiftJob>>(animator,
                                                     LiftJob{JointHandle(_object->Child("Arm")), SceneHandle(target)});
  Run(5);
  // Five frames of 0.02 s.
  EXPECT_NEAR(job->Record.sum, 0.1f, 1e-5);
  EXPECT_NEAR(job->Record.seen, 10, 0.01) << "Each time the fresh pose, not its own last result";
  EXPECT_NEAR(ArmAngle(), 70, 0.01);
  job = nullptr;
  // With the job gone, the next frame shows the sampled 10 again and nothing of the 70.
  Run();
  EXPECT_NEAR(ArmAngle(), 10, 0.01);
}

}  // namespace
