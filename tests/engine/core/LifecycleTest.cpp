/*
 * Checks in which order components are created, enabled, started, run, disabled and destroyed, and
 * what happens when a callback interferes. Recorder notes each callback in the shared list heard
 * and then calls OnHeard, through which a test acts at a chosen moment. Heard returns the list and
 * empties it, often just to drop what the preparation caused. Whole lists are compared, so a
 * callback that is missing, doubled or out of place makes a test fail.
 */
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/reflect/CallList.h"
#include "tests/support/Support.h"

namespace {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;

// Writes down every callback as "name:callback".
class Recorder : public Component {
 public:
  // Called after the note is written, so the list holds the callback even if this throws or
  // destroys the owner.
  std::function<void(Recorder&, const std::string&)> OnHeard;
  Ref<Object> _friend;
  int _number = 7;

  void Note(const std::string& what) {
    heard.push_back(Name() + ":" + what);
    if (OnHeard) {
      OnHeard(*this, what);
    }
  }
  void Click() { Note("click"); }
  void Stop() { Note("stop"); }
  void Take(int value) { Note("take" + std::to_string(value)); }

 protected:
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnStarted() override { Note("started"); }
  void OnPhysicsStep() override { Note("physics"); }
  void OnFrame() override { Note("frame"); }
  void OnAfterFrame() override { Note("after"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroyed() override { Note("destroyed"); }

  // The names listed below are known at run time: Clone carries the fields over, and CallByName
  // finds the methods.
  COMPONENT(Recorder, Component)
  FIELDS(_friend, _number)
  METHODS(Click, Stop, Take)
};
REGISTER(Recorder)

// The program may end in the middle of a battle. What the game owns then ends after the engine's own objects.
struct Latecomer {
  // Set by a single test, so the destructor does nothing in a run without it.
  bool IsThere = false;
  // Destructors of globals run after main has returned. Creating, ending at once and ending later
  // must all still work then, the last with no frame to come that would finish it.
  ~Latecomer() {
    if (IsThere) {
      const Ref<Object> object = Object::Create("late");
      object->Add<Recorder>();
      DestroyNow(object);
      Destroy(Object::Create("later"));
    }
  }
} latecomer;

class LifecycleTest : public test::EngineTest {
 protected:
  LifecycleTest() { heard.clear(); }
  static std::vector<std::string> Heard() { return std::exchange(heard, {}); }

  // parent(Recorder) with children a and b, all inactive below it.
  Ref<Object> Family() {
    const Ref<Object> parent = Object::Create("parent");
    // Turned off before anything is added, so that no callback runs until a test activates the
    // whole family.
    parent->SetActive(false);
    parent->Add<Recorder>();
    Object::CreateChild(parent, "a")->Add<Recorder>();
    Object::CreateChild(parent, "b")->Add<Recorder>();
    return parent;
  }
};

TEST_F(LifecycleTest, ActivationCreatesAllThenEnablesAllAndStartsNothing) {
  const Ref<Object> parent = Family();
  EXPECT_THAT(Heard(), IsEmpty());

  // All three are created before the first is enabled, so OnEnabled can count on the others having
  // been created. Starting waits for the next frame.
  parent->SetActive(true);
  EXPECT_THAT(Heard(),
              ElementsAre("parent:created", "a:created", "b:created", "parent:enabled", "a:enabled", "b:enabled"));

  // The copy of an active object is activated at once, in the same order.
  const Ref<Object> copy = Clone(parent);
  EXPECT_THAT(Heard(), ElementsAre("parent(Clone):created", "a:created", "b:created", "parent(Clone):enabled",
                                   "a:enabled", "b:enabled"));

  // Disables the copy right away, but its end waits for the frame. The notes of the disabling are
  // dropped here.
  Destroy(copy);
  Heard();
  Run();
  // The copy is gone before it ever started.
  EXPECT_THAT(Heard(), ElementsAre("parent:started", "a:started", "b:started", "parent:physics", "a:physics",
                                   "b:physics", "parent:frame", "a:frame", "b:frame", "parent:after", "a:after",
                                   "b:after", "parent(Clone):destroyed", "a:destroyed", "b:destroyed"));

  // Switching off and on again repeats neither created nor started.
  parent->SetActive(false);
  parent->SetActive(true);
  EXPECT_THAT(Heard(),
              ElementsAre("parent:disabled", "a:disabled", "b:disabled", "parent:enabled", "a:enabled", "b:enabled"));
}

TEST_F(LifecycleTest, CallbacksMayTurnOffMoveOrEndWhatIsBeingActivated) {
  const Ref<Object> parent = Family();
  // This runs in the middle of the activation, after the parent was created and before its
  // children. One child is turned off and the other destroyed before their turn, so neither gets a
  // single callback, not even "destroyed".
  parent->Get<Recorder>()->OnHeard = [](Recorder& self, const std::string& what) {
    if (what == "created") {
      self.Owner().Child("a")->SetActive(false);
      DestroyNow(self.Owner().Child("b"));
    }
  };
  parent->SetActive(true);
  EXPECT_THAT(Heard(), ElementsAre("parent:created", "parent:enabled"));
  EXPECT_EQ(parent->ChildCount(), 1);

  parent->Get<Recorder>()->OnHeard = [](Recorder& self, const std::string& what) {
    if (what == "frame") {
      // The object ends during its own frame callback. The second frame must no longer find it.
      Destroy(&self.Owner());
    }
  };
  Run(2);
  EXPECT_FALSE(parent);
  EXPECT_EQ(Heard().back(), "parent:destroyed");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LifecycleTest, DestroyedObjectsReadAsNoneAtOnceAndAreGoneAfterTheFrame) {
  const Ref<Object> parent = Family();
  parent->SetActive(true);
  const Ref<Object> child = parent->Child("a");
  const Ref<Recorder> recorder = child->Get<Recorder>();
  Heard();

  // Disabling happens at once, the rest at the end of the frame. Until then the references already
  // read as none, though the object can still be used through them.
  Destroy(child);
  EXPECT_THAT(Heard(), ElementsAre("a:disabled"));
  EXPECT_FALSE(child);
  EXPECT_FALSE(recorder);
  EXPECT_EQ(recorder, nullptr);
  EXPECT_FALSE(parent->Child("a"));
  // Of the three recorders, those of the parent and of b are left.
  EXPECT_THAT(Object::FindAll<Recorder>(), testing::SizeIs(2));
  // Still there for whoever holds it.
  EXPECT_EQ(parent->ChildCount(), 2);
  EXPECT_EQ(recorder->_number, 7);
  EXPECT_EQ(child->Name(), "a");
  // A second Destroy, on the object or on its component, must not lead to a second "destroyed".
  Destroy(child);
  Destroy(recorder);

  Heard();
  Run();
  EXPECT_EQ(std::count(heard.begin(), heard.end(), "a:destroyed"), 1);
  EXPECT_EQ(parent->ChildCount(), 1);
  // Once the frame is over the object has really gone, and using the reference throws.
  EXPECT_THROW(recorder->Click(), NullReference);

  Heard();
  const Ref<Object> other = parent->Child("b");
  // Does not wait for the frame: both callbacks run and the parent loses the child before the call
  // returns.
  DestroyNow(other);
  EXPECT_THAT(Heard(), ElementsAre("b:disabled", "b:destroyed"));
  EXPECT_EQ(parent->ChildCount(), 0);
  EXPECT_THROW(other->Name(), NullReference);
  EXPECT_THROW(Ref<Object>()->Name(), NullReference);
}

TEST_F(LifecycleTest, OfSeveralTimedEndsTheEarliestCounts) {
  const Ref<Object> object = Object::Create("timed");
  Destroy(object, 10);
  // The earlier end wins, although the later one was asked for first. After 0.06 s the object is
  // there, after 0.12 s it is not.
  Destroy(object, 0.1f);
  RunSeconds(0.06f);
  EXPECT_TRUE(object);
  RunSeconds(0.06f);
  EXPECT_FALSE(object);
  // Goes past the 10 s of the first request, which must find nothing left to do and cause no
  // error.
  RunSeconds(11);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(LifecycleTest, CopiesPointIntoThemselvesAndKeepPresentValues) {
  const Ref<Object> parent = Object::Create("parent");
  const Ref<Recorder> recorder = parent->Add<Recorder>();
  const Ref<Object> outside = Object::Create("outside");
  // Points to a child of what is copied, so the copy has to point to its own child and not to this
  // one.
  recorder->_friend = Object::CreateChild(parent, "inside");
  recorder->_number = 42;
  parent->SetLocalPosition({1, 2, 3});

  // Copying a component copies its whole object with the children. The second argument becomes the
  // parent, and the local position is kept.
  const Ref<Recorder> copy = Clone(recorder, outside);
  EXPECT_EQ(copy->_number, 42);
  EXPECT_EQ(copy->_friend, copy->Owner().Child("inside"));
  EXPECT_EQ(copy->Owner().LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(copy->Owner().ScenePath(), "outside/parent(Clone)");

  // What lies outside the copied object is not copied, so both point to the same object.
  recorder->_friend = outside;
  EXPECT_EQ(Clone(recorder)->_friend, outside);
  // A quarter turn about y takes forward from the z axis to the x axis.
  EXPECT_EQ(Clone(recorder, {5, 0, 0}, Quat::FromAngles(0, 90, 0))->Owner().Forward(), Vec3(1, 0, 0));
}

TEST_F(LifecycleTest, FailingCallbacksAreLoggedAndTheOthersGoOn) {
  const Ref<Object> parent = Family();
  // The parent's frame callback comes first and throws. The callback of b, the last of the three,
  // must run all the same, and the error is logged once.
  parent->Get<Recorder>()->OnHeard = [](Recorder&, const std::string& what) {
    if (what == "frame") {
      throw InvalidOperation("broken");
    }
  };
  parent->SetActive(true);
  Run();
  EXPECT_EQ(std::count(heard.begin(), heard.end(), "b:frame"), 1);
  EXPECT_THAT(TakeErrors(), ElementsAre("InvalidOperation: broken"));
}

TEST_F(LifecycleTest, OneFrameRunsInItsOrder) {
  const Ref<Recorder> recorder = Object::Create("x")->Add<Recorder>();
  for (const auto& [stage, name] : std::map<Frame::Stage, std::string>{{Frame::Stage::Queue, "queue"},
                                                                       {Frame::Stage::Simulate, "simulate"},
                                                                       {Frame::Stage::Input, "input"},
                                                                       {Frame::Stage::Animate, "animate"},
                                                                       {Frame::Stage::Constraints, "constraints"},
                                                                       {Frame::Stage::Layout, "layout"},
                                                                       {Frame::Stage::Render, "render"},
                                                                       {Frame::Stage::SceneChange, "change"}}) {
    // The hook runs long after this loop and its map have gone, so it needs a copy of the name.
    Frame::AddHook(stage, [name = name] { heard.push_back(name); });
  }
  recorder->OnHeard = [](Recorder& self, const std::string& what) {
    if (what == "created" || what == "enabled") {
      return;
    }
    if (what == "started") {
      struct Waits {
        // Waits twice: it goes on after the physics of this frame, and then again after rendering.
        static Routine All() {
          co_await NextPhysicsStep();
          heard.push_back("routine after physics");
          co_await EndOfFrame();
          heard.push_back("routine at the end");
        }
        static Routine Next() {
          co_await NextFrame();
          heard.push_back("routine");
        }
      };
      self.StartRoutine(Waits::All());
      self.StartRoutine(Waits::Next());
    }
  };
  // Posted work runs before all else in the next frame.
  PostToMainThread([] { heard.push_back("posted"); });
  Heard();
  Run();
  // "routine" is missing here, since NextFrame was asked for in this very frame and means the one
  // after it.
  EXPECT_THAT(Heard(), ElementsAre("posted", "queue", "x:started", "x:physics", "simulate", "routine after physics",
                                   "input", "x:frame", "animate", "x:after", "constraints", "layout", "render",
                                   "routine at the end", "change"));
  // In a frame without a physics step, neither the physics callback nor the simulate stage runs.
  // The routine that waited for the next frame goes on right after the frame callbacks, and
  // nothing is started twice.
  Time::Test::RunFrame(0.05f, 0);
  EXPECT_THAT(Heard(), ElementsAre("queue", "input", "x:frame", "routine", "animate", "x:after", "constraints",
                                   "layout", "render", "change"));
}

TEST_F(LifecycleTest, MethodsAreCalledByNameOnEveryComponentThatHasThem) {
  const Ref<Object> object = Object::Create("x");
  object->Add<Recorder>();
  object->Add<Recorder>();
  Heard();
  // The argument is given as text and becomes the int that Take expects. Both recorders are
  // called, hence two notes.
  EXPECT_TRUE(CallByName(object, "Take", "12"));
  EXPECT_THAT(Heard(), ElementsAre("x:take12", "x:take12"));
  EXPECT_FALSE(CallByName(object, "Missing"));

  CallList calls;
  calls.Add(object->Get<Recorder>(), "Click");
  // Gone after the first call, so the second has only the click.
  calls.AddOnce(&*object, [] { heard.push_back("once"); });
  calls();
  calls();
  EXPECT_THAT(Heard(), ElementsAre("x:click", "once", "x:click"));

  object->Get<Recorder>()->CallLater("Click", 0.05f);
  // A call that is waiting runs even if its object has been turned off in the meantime.
  object->SetActive(false);
  Heard();
  RunSeconds(0.1f);
  EXPECT_THAT(Heard(), ElementsAre("x:click"));
}

TEST_F(LifecycleTest, LaterCallsRunInTheirOrderAndMayCancelOrRepeatThemselves) {
  const Ref<Recorder> recorder = Object::Create("x")->Add<Recorder>();
  int clicks = 0;
  // The first two clicks ask for another one and take back the waiting stop. The third does
  // neither, as 3 < 3 is false.
  recorder->OnHeard = [&](Recorder& self, const std::string& what) {
    if (what == "click" && ++clicks < 3) {
      self.CallLater("Click", 0);
      self.CancelCalls("Stop");
    }
  };
  recorder->CallLater("Stop", 0.2f);
  recorder->CallLater("Click", 0.1f);
  // This one frame passes both times. Click is due at 0.1 s and runs before Stop at 0.2 s, though
  // it was added later, and so can still cancel it. The new click has a delay of 0 but waits for
  // the next frame, or clicks would be 3 already.
  Time::Test::RunFrame(0.3f, 0);
  EXPECT_EQ(clicks, 1);
  Run(3);
  EXPECT_EQ(clicks, 3);
  EXPECT_EQ(std::count(heard.begin(), heard.end(), "x:stop"), 0);
}

TEST_F(LifecycleTest, LastsUntilTheVeryEndOfTheProgram) {
  // The rest happens in the destructor of latecomer, when the tests are over.
  latecomer.IsThere = true;
  Destroy(Object::Create());
}

TEST_F(LifecycleTest, MovingBelowAnInactiveParentDisablesAndMovingOutEnables) {
  const Ref<Object> off = Object::Create("off");
  off->SetActive(false);
  const Ref<Object> parent = Family();
  parent->SetActive(true);
  Heard();
  // The family is disabled because of its new parent. Its own flag stays on, which the check after
  // this one relies on.
  parent->SetParent(off);
  EXPECT_THAT(Heard(), ElementsAre("parent:disabled", "a:disabled", "b:disabled"));
  EXPECT_TRUE(parent->ActiveSelf());
  // Out from under the inactive parent only its own flag counts, and that was never off.
  parent->Child("a")->SetParent(nullptr);
  EXPECT_THAT(Heard(), ElementsAre("a:enabled"));
}

TEST_F(LifecycleTest, WhatIsBeingDestroyedCannotBeBroughtBack) {
  const Ref<Object> parent = Family();
  parent->SetActive(true);
  // A plain reference, because a Ref would read as none after Destroy.
  Object& child = *parent->Child("a");
  // Tries to switch everything back on from within its own disabling. If any of it worked, the
  // list would hold more than the one "a:disabled".
  child.Get<Recorder>()->OnHeard = [](Recorder& self, const std::string& what) {
    if (what == "disabled") {
      self.Owner().SetActive(false);
      self.Owner().SetActive(true);
      self.SetEnabled(true);
    }
  };
  Heard();
  Destroy(&child);
  // Neither a new parent nor keeping it across scenes saves it: after the frame it is destroyed
  // and the old parent has one child left.
  child.SetParent(nullptr);
  child.KeepAcrossScenes();
  EXPECT_THAT(Heard(), ElementsAre("a:disabled"));
  Run();
  EXPECT_THAT(heard, testing::Contains("a:destroyed"));
  EXPECT_EQ(parent->ChildCount(), 1);

  // Nor what hangs below it, nor a component alone.
  const Ref<Recorder> recorder = Object::Create("x")->Add<Recorder>();
  recorder->OnHeard = [](Recorder& self, const std::string& what) {
    if (what == "disabled") {
      self.SetEnabled(true);
    }
  };
  Heard();
  // Only the component ends here; its object x stays.
  Destroy(recorder);
  Object& other = *parent->Child("b");
  Destroy(parent);
  // The child ends with its parent and cannot leave it any more.
  other.SetParent(nullptr);
  EXPECT_THAT(Heard(), ElementsAre("x:disabled", "parent:disabled", "b:disabled"));
  Run();
  // The root that is left is x, which lost nothing but its recorder.
  EXPECT_THAT(Scene::Active().Roots(), testing::SizeIs(1));
}

}  // namespace
