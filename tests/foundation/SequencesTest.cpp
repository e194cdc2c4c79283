/*
 * Drives sequences and optional actions through scripted frames and checks what they call and
 * when. Host runs the waiting parts, while Step and End write to the shared Heard string, so one
 * comparison shows both the number and the order of the calls. PlaySequence does what it can at
 * once, and the frames that Run lets pass do the rest.
 */
#include "engine/render/Camera.h"
#include "foundation/BaseMethodSequence.h"
#include "foundation/OptionalAction.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;

class SequencesTest : public test::EngineTest {
 protected:
  // Any component can host routines.
  engine::Ref<engine::Component> Host = engine::Object::Create()->Add<engine::Camera>();
  std::string Heard;
  std::function<void()> Step = [this] { Heard += "step "; };
  std::function<void()> End = [this] { Heard += "end "; };
};

TEST_F(SequencesTest, FunctionsRunUntilTheySayThatTheyAreDone) {
  int left = 0;
  // The second function counts left down by reference. With left at 3, playing asks once (3 > 0),
  // two frames ask twice more (2, 1) and the next one finds 0 and finishes the step.
  MethodLoopsSequence sequence(Host, Step, End, {[] { return false; }, [&] { return left-- > 0; }});
  left = 3;
  sequence.PlaySequence();
  EXPECT_EQ(Heard, "step ");
  Run(2);
  // Playing again while it still runs is ignored; it must not even ask the function, or the count
  // would run out a frame early.
  sequence.PlaySequence();
  EXPECT_EQ(Heard, "step ");
  Run();
  EXPECT_EQ(Heard, "step step end ");
  EXPECT_FALSE(sequence.IsPlaying());

  left = 3;
  Heard.clear();
  sequence.PlaySequence();
  // With true the sequence starts over, so the first function gives its step a second time.
  // Stopping afterwards calls neither Step nor End.
  sequence.PlaySequence(true);
  EXPECT_EQ(Heard, "step step ");
  sequence.StopSequence();
  Run(5);
  EXPECT_EQ(Heard, "step step ");
}

TEST_F(SequencesTest, OneThatNeverWaitsIsOverAtOnceAndCanPlayAgain) {
  // With nothing to wait for, End is called inside PlaySequence itself, without a frame passing.
  MethodLoopsSequence sequence(Host, Step, End, {});
  sequence.PlaySequence();
  EXPECT_FALSE(sequence.IsPlaying());
  sequence.PlaySequence();
  EXPECT_EQ(Heard, "end end ");
}

engine::Routine WaitFrames(int frames) {
  co_await engine::Frames(frames);
}

TEST_F(SequencesTest, RoutinesAndWaitsFollowEachOther) {
  MethodEnumeratorsSequence routines(Host, Step, End, {WaitFrames(1), WaitFrames(2)});
  routines.PlaySequence();
  Run(2);
  EXPECT_EQ(Heard, "step ");
  Run(2);
  EXPECT_EQ(Heard, "step step end ");

  Heard.clear();
  // The flag lives outside the block because the condition refers to it. The sequence is destroyed
  // while it waits, and opening the flag afterwards must not call Step or End any more.
  bool open = false;
  {
    MethodYieldsSequence waits(Host, Step, End, {std::make_shared<engine::Until>([&] { return open; })});
    waits.PlaySequence();
    Run();
    EXPECT_EQ(Heard, "");
    open = true;
    Run();
    EXPECT_EQ(Heard, "step end ");
    open = false;
    waits.PlaySequence();
  }
  open = true;
  Run();
  EXPECT_EQ(Heard, "step end ");
}

TEST_F(SequencesTest, OptionalActionsFireOnceOrAlways) {
  // The second argument limits the action to one call; a further Execute logs an error and calls
  // nothing.
  OptionalAction once([this] { Heard += "a "; }, true);
  once.Execute();
  once.Execute();
  EXPECT_EQ(Heard, "a ");
  EXPECT_THAT(TakeErrors(), ElementsAre("cant execute this handler"));

  OptionalAction always = [this] { Heard += "b "; };
  // Adding a function changes the action itself and returns it, so no copy is made and both
  // functions run in the order they were added.
  OptionalAction& same = always + [this] { Heard += "c "; };
  EXPECT_EQ(&same, &always);
  always.Execute();
  always.Execute();
  EXPECT_EQ(Heard, "a b c b c ");
  EXPECT_FALSE(OptionalAction().CanExecute());
}

}  // namespace
