/*
 * Checks the state machine that drives the bots, from reading its JSON to running it. A controller
 * is built by hand or read from text, and DoInstance gives a runtime copy with parameter values of
 * its own. Each update tests the links of the current state, may follow one, and then updates the
 * state it ends in. A handler on the layer writes down what it hears as a short text, which most
 * tests compare step by step. The last test goes through the minds the game ships with.
 */
#include "battle/bots/state_machine/AIControllerAsset.h"
#include "battle/bots/state_machine/AIStateMachineController.h"
#include "tests/support/Support.h"

namespace {

using namespace BattlePlayerAI;
using Lines = std::vector<std::string>;

// Keeps the calls in the order they come: "-A +B B " means that A was left, B entered and B
// updated, here all within one step.
class Diary : public IAIStateBehaviour {
 public:
  void OnEnterState(RuntimeAIController&, const StateInfo& info) override { Note("+", info); }
  void OnExitState(RuntimeAIController&, const StateInfo& info) override { Note("-", info); }
  void OnUpdateState(RuntimeAIController&, const StateInfo& info, float time) override {
    Note("", info);
    Time = time;
  }

  std::string Text;
  float Time = 0;

 private:
  void Note(const char* sign, const StateInfo& info) { Text += sign + std::string(info.StateName) + " "; }
};

class StateMachineTest : public test::EngineTest {
 protected:
  // A way is a list of the state it leaves, the state it leads to and, optionally, its conditions.
  // All machines read here share the four parameters and start in A.
  static std::shared_ptr<RuntimeAIController> Read(const std::string& ways) {
    return AIControllerAsset::Read(R"({"parameters": {"Bool": "Flag", "Int": "Count", "Float": "Way", "Trigger": "Go"},
                                       "layers": [{"name": "Main", "entry": "A", "ways": [)" +
                                   ways + "]}]}")
        ->Controller()
        .DoInstance();
  }
  // The handler is added only after Initialize, and the first state shows up in the diary without
  // a "+". The frame that is run here does not update the machine, as nothing has it attached yet.
  void Start(std::shared_ptr<RuntimeAIController> mind) {
    Mind = std::move(mind);
    Mind->Initialize();
    Mind->AddLayerHandler(0, Heard);
    Run();
  }
  std::string Step() {
    Mind->UpdateStateMachine();
    // Emptied on each reading, so a text covers just the one step.
    return std::exchange(Heard->Text, "");
  }

  std::shared_ptr<RuntimeAIController> Mind;
  std::shared_ptr<Diary> Heard = std::make_shared<Diary>();
};

TEST_F(StateMachineTest, ConditionsCompareEachKindOfParameter) {
  // Conditions separated by spaces must all hold, and no condition at all always holds. Both
  // comparisons of floats are strict: with Way at 1.5, neither ">1.5" nor "<1.5" is true.
  const std::pair<const char*, bool> cases[] = {
      {"", true},         {"Flag", true},      {"!Flag", false},       {"Go", false},      {"!Go", true},
      {"Count=3", true},  {"Count!=3", false}, {"Count=2", false},     {"Way>1.5", false}, {"Way>1.4", true},
      {"Way<1.5", false}, {"Way<1.6", true},   {"Flag Count=2", false}};
  for (const auto& [conditions, holds] : cases) {
    // Each case needs a new machine, because one that has moved to B would no longer test the way
    // out of A.
    Start(Read(std::string(R"(["A", "B", ")") + conditions + "\"]"));
    Mind->SetBool("Flag", true);
    Mind->SetInt("Count", 3);
    Mind->SetFloat("Way", 1.5f);
    EXPECT_EQ(Step(), holds ? "-A +B B " : "A ") << conditions;
  }
}

// Loading still succeeds; the mistake is only logged. The way from "any" does not count as a way
// out of Atack, while End is spared by its link to itself.
TEST_F(StateMachineTest, AMisspeltStateIsToldWhereABotWouldStandForGood) {
  WriteAsset("Minds/Odd.mind", R"({"parameters": {"Trigger": "Dead"}, "layers": [{"name": "Main", "entry": "Chase",
      "ways": [["any", "Chase", "Dead"], ["Chase", "Atack"], ["Attack", "End"], ["End", "End", "Dead"]]}]})");
  EXPECT_TRUE(engine::Assets::Load<AIControllerAsset>("Minds/Odd"));
  EXPECT_THAT(TakeLog(), testing::ElementsAre(
                             testing::EndsWith("Minds/Odd.mind: no way leaves the state Atack of the layer Main")));
}

TEST_F(StateMachineTest, ATriggerIsUsedUpByItsFirstTestAndWaitsUntilThen) {
  Start(Read(R"(["A", "B", "Go Flag"], ["A", "C", "Go"], ["A", "D", "Count=1"], ["D", "E", "Flag Go"])"));
  Mind->SetTrigger("Go");
  // The first way tests Go before Flag, which uses the trigger up although the way then fails. The
  // second way, which asks for Go alone, finds it gone.
  EXPECT_EQ(Step(), "A ");
  Mind->SetInt("Count", 1);
  EXPECT_EQ(Step(), "-A +D D ");
  Mind->SetTrigger("Go");
  // This way tests Flag first and stops there, so Go is not touched and still stands when Flag
  // becomes true. The order of conditions in the text therefore matters.
  EXPECT_EQ(Step(), "D ");
  Mind->SetBool("Flag", true);
  EXPECT_EQ(Step(), "-D +E E ");
}

TEST_F(StateMachineTest, OnlyLinksTellTheHandlersAndRestartTheTime) {
  Start(Read(R"(["A", "B", "Flag"], ["B", "C", "Count=1"], ["any", "B", "Go"])"));
  Mind->SetBool("Flag", true);
  EXPECT_EQ(Step(), "-A +B B ");
  EXPECT_EQ(Step(), "B ");
  Mind->SetInt("Count", 1);
  Mind->SetTrigger("Go");
  // Both B to C and "any" to B hold now, and the one from "any" wins although it is listed last.
  // Leading from B to B still counts as leaving and entering, which puts the time back to a single
  // frame.
  EXPECT_EQ(Step(), "-B +B B ");
  EXPECT_FLOAT_EQ(Heard->Time, 0.02f);

  Mind->Reset();
  // Had Flag kept its value, the way to B would be taken at once, so Reset puts the parameters
  // back as well. The handler hears of no change, and the time runs on to 0.04.
  EXPECT_EQ(Step(), "A ");
  EXPECT_FLOAT_EQ(Heard->Time, 0.04f);
  Mind->ForceState("C");
  EXPECT_EQ(Step(), "C ");
  Mind->ForceState("Z");
  EXPECT_EQ(TakeErrors(), Lines{"Forced state does not exist Name:Z"});
  // A layer that is switched off is not updated, so its handlers hear nothing.
  Mind->SetLayerState(0, false);
  EXPECT_EQ(Step(), "");
}

TEST_F(StateMachineTest, AnExitLeadsOverTheLinksOfTheMachineOrBackToItsDefault) {
  AIController built;
  built.AddParameter("Leave", AIParameterKind::Bool);
  AIStateMachine& root = built.AddLayer("Main").LayerStateMachine();
  AIStateMachine& child = root.AddChildStateMachine("Child");
  AIState& outer = root.AddState("Outer");
  AIState& inner = child.AddState("Inner");
  root.DefaultState = &outer;
  child.DefaultState = &inner;
  // This link has no conditions and comes first, so it would always be taken if it were not muted.
  outer.AddLink(outer).IsMuted = true;
  outer.Links.push_back({.DestinationStateMachine = &child});
  inner.Links.push_back({.IsExit = true});

  Start(built.DoInstance());
  // A link to a machine ends in that machine's default state.
  EXPECT_EQ(Step(), "-Outer +Inner Inner ");
  EXPECT_EQ(Mind->GetLayerStateInfo(0).StateFullPath, "MainChild");
  // The child machine has no links of its own yet, so the exit falls back to its default state,
  // which here is Inner again.
  EXPECT_EQ(Step(), "-Inner +Inner Inner ");

  // Added to the controller after the instance was made, and yet the instance follows it: the
  // structure is shared, while the value of Leave set below stays with the instance.
  child.Links.push_back({.DestinationState = &outer, .Conditions = {{"Leave"}}});
  Mind->SetBool("Leave", true);
  EXPECT_EQ(Step(), "-Inner +Outer Outer ");
  EXPECT_FALSE(built.GetBool("Leave"));
  Mind->SetBool("Leave", false);
  EXPECT_EQ(Step(), "-Outer +Inner Inner ");
  // Now that the child has a link, an exit whose links do not hold stays where it is instead of
  // returning to the default.
  EXPECT_EQ(Step(), "Inner ");
  EXPECT_EQ(Mind->GetLayerStateInfo(0).StateMachineName, "Main");
}

// AddState appends a number to a name already in use, without the space that GetAllowedStateName
// puts before it. Names only need to be unique within one machine, and a recursive search finds
// the outer Idle before the deep one.
TEST_F(StateMachineTest, NamesStayUniqueAndARemovedStateLeavesNoLink) {
  AIStateMachine machine("Root");
  AIState& idle = machine.AddState("Idle");
  EXPECT_EQ(machine.AddState("Idle").Name(), "Idle0");
  EXPECT_EQ(machine.AddState("Idle").Name(), "Idle1");
  EXPECT_EQ(machine.GetAllowedStateName("Idle"), "Idle 0");
  AIStateMachine& deep = machine.AddChildStateMachine("A").AddChildStateMachine("B");
  deep.AddState("Idle");
  idle.AddLink(deep.AddState("Deep"));
  EXPECT_EQ(machine.FindStateRecursive("Idle"), &idle);
  EXPECT_TRUE(machine.StateExist("Deep"));

  deep.RemoveState(IdOfName("Deep"));
  EXPECT_FALSE(machine.StateExist("Deep"));
  // The link belonged to a state of another machine, two levels up, and has to go too, or it would
  // point to a destroyed state. Asking for it by index gives null and logs one error.
  EXPECT_EQ(idle[0], nullptr);
  EXPECT_EQ(TakeErrors().size(), 1);
}

// Neither way has a condition, so each update moves on by exactly one state, which makes the
// updates countable: B after the first, C after the second.
TEST_F(StateMachineTest, TheComponentRunsItUnlessThatIsDoneByHand) {
  const auto runner = engine::Object::Create()->Add<AIStateMachineController>();
  Start(Read(R"(["A", "B"], ["B", "C"])"));
  runner->SetStateMachine(Mind);
  Run();
  EXPECT_EQ(runner->GetCurrentStateInfo(0).StateName, "B");
  runner->SetUpdateType(StateMachineUpdateType::Manual);
  Run();
  EXPECT_EQ(runner->GetCurrentStateInfo(0).StateName, "B");
  runner->Evaluate();
  EXPECT_EQ(runner->GetCurrentStateInfo(0).StateName, "C");
}

TEST_F(StateMachineTest, WhatIsMissingIsRefusedOrLogged) {
  // In turn: an unknown name, a comparison on a Bool, equality on a Float, an order on an Int, and
  // a value that is no number.
  for (const char* conditions : {"Flog", "Flag=1", "Way=1", "Count>1", "Count=x"}) {
    EXPECT_THROW(Read(std::string(R"(["A", "B", ")") + conditions + "\"]"), engine::ParseError) << conditions;
  }
  EXPECT_EQ(RuntimeAIController::LoadController("AIStateMachines/Nobody"), nullptr);
  EXPECT_EQ(TakeErrors().size(), 1);
  Start(Read(""));
  // Drops what reading or starting a machine without ways may have logged, so that the comparison
  // below sees only the lines that follow.
  TakeLog();
  Mind->SetFloat("Count", 2);
  // Count exists, but as an Int. Asked for as a Float it gives -1, and setting and getting
  // together leave a single line in the log.
  EXPECT_EQ(Mind->GetFloat("Count"), -1);
  EXPECT_EQ(TakeLog(), Lines{"Float parameter with name Count does not exist "});
}

// A misspelt state would be one of its own, which nothing leads to or out of.
TEST_F(StateMachineTest, EveryStateOfTheBotsMindsCanBeReachedAndLeft) {
  for (const std::string name : {"DefaultAI", "ControlPointAI", "BombModeAI"}) {
    const auto mind = RuntimeAIController::LoadController("AIStateMachines/" + name);
    ASSERT_NE(mind, nullptr) << name;
    EXPECT_EQ(mind->LayersCount(), 2);
    for (const AIStateMachineLayer& layer : mind->Layers()) {
      const std::list<AIState>& states = layer.LayerStateMachine().States();
      for (const AIState& state : states) {
        // A link from the state to itself counts here as well.
        const auto leadsHere = [&state](const AIState& other) { return other.IsLinkedWith(state); };
        // Dead need not be the target of a link from another state, but like the rest it must have
        // a way out.
        EXPECT_TRUE(state.Name() == "Dead" || std::ranges::any_of(states, leadsHere)) << name << state.ToText();
        EXPECT_GT(state.LinksCount(), 0) << name << state.ToText();
      }
    }
  }
}

}  // namespace
