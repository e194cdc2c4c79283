/*
 * Checks how queued raw input becomes the state that a game reads in each frame. The tests put
 * finger, mouse, key and text events into InputQueue, advance the engine with Run, and then read
 * phases, keys, axes and texts from Input and TouchKeyboard. Events show only after a Run, so the
 * number of frames between an event and its check is part of what is tested. Several tests queue
 * more than one frame can show and follow how it is spread over the next ones.
 */
#include "engine/input/Input.h"

#include "engine/input/TouchKeyboard.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

class InputTest : public test::EngineTest {
 protected:
  // Input state is static and would leak into the next test. Two frames are needed because a press
  // that is still queued takes one to begin and another to be cancelled.
  ~InputTest() override {
    InputQueue::ReleaseAll();
    Run(2);
  }

  // Gives the phases in the order of Input::Touches, so one ElementsAre checks count, order and
  // phase together. Use ASSERT_THAT before GetTouch(0), which throws when there is no touch.
  static std::vector<TouchPhase> Phases() {
    std::vector<TouchPhase> phases;
    for (const Touch& touch : Input::Touches()) {
      phases.push_back(touch.Phase);
    }
    return phases;
  }
};

using testing::ElementsAre;

TEST_F(InputTest, FingerGoesThroughItsPhases) {
  InputQueue::FingerDown(3, {10, 20});
  EXPECT_EQ(Input::TouchCount(), 0) << "it shows from the next frame on";
  Run();
  ASSERT_THAT(Phases(), ElementsAre(TouchPhase::Began));
  EXPECT_TRUE(Input::PointerDown());
  // Both moves fall into one frame and add up: from (10, 20) over (13, 20) to (15, 21) is a
  // movement of (5, 1).
  InputQueue::FingerMoved(3, {13, 20});
  InputQueue::FingerMoved(3, {15, 21});
  Run();
  ASSERT_THAT(Phases(), ElementsAre(TouchPhase::Moved));
  EXPECT_EQ(Input::GetTouch(0).Movement, Vec2(5, 1));
  EXPECT_EQ(Input::GetTouch(0).FingerId, 3);
  Run();
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Stationary));
  EXPECT_TRUE(Input::PointerHeld());
  InputQueue::FingerUp(3, {15, 21});
  Run();
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
  EXPECT_TRUE(Input::PointerUp());
  // Ended shows for a single frame, then the touch is gone and index 0 is out of range.
  Run();
  EXPECT_EQ(Input::TouchCount(), 0);
  EXPECT_THROW(Input::GetTouch(0), OutOfRange);
}

TEST_F(InputTest, NoPressIsLostBetweenFrames) {
  // A finger shows one phase per frame, so down, up and down again take three frames: Began,
  // Ended, Began. The key that goes down and up at once is likewise down in the first frame and up
  // in the second.
  InputQueue::FingerDown(1, {500, 300});
  InputQueue::FingerUp(1, {500, 300});
  InputQueue::FingerDown(1, {500, 300});
  InputQueue::SetKey(KeyOf('w'), true);
  InputQueue::SetKey(KeyOf('w'), false);
  Run();
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Began));
  EXPECT_TRUE(Input::KeyDown(KeyOf('w')));
  EXPECT_TRUE(Input::KeyHeld(KeyOf('w')));
  Run();
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
  EXPECT_TRUE(Input::KeyUp(KeyOf('w')));
  EXPECT_FALSE(Input::KeyDown(KeyOf('w')));
  Run();
  ASSERT_THAT(Phases(), ElementsAre(TouchPhase::Began));
  // The second press at the same place counts as tap number two.
  EXPECT_EQ(Input::GetTouch(0).Taps, 2);
  EXPECT_FALSE(Input::KeyUp(KeyOf('w')));
}

TEST_F(InputTest, SeveralFingersKeepTheirOrder) {
  InputQueue::FingerDown(1, {10, 10});
  InputQueue::FingerDown(2, {200, 10});
  Run();
  InputQueue::FingerUp(1, {10, 10});
  InputQueue::FingerMoved(2, {210, 10});
  Run();
  // The lifted finger keeps its place in front for its last frame, so finger 2 moves up only
  // afterwards.
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended, TouchPhase::Moved));
  InputQueue::FingerCancelled(2);
  Run();
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Cancelled));
}

TEST_F(InputTest, MouseIsAFingerAndAKey) {
  InputQueue::MouseMoved({50, 60}, {20, 0});
  InputQueue::MouseButton(0, true);
  Run();
  ASSERT_THAT(Phases(), ElementsAre(TouchPhase::Began));
  EXPECT_EQ(Input::GetTouch(0).Position, Vec2(50, 60));
  EXPECT_TRUE(Input::KeyDown(Key::Mouse0));
  // A mouse movement of 20 reads as 1 on the axis, and a frame without movement reads as 0 again.
  EXPECT_FLOAT_EQ(Input::Axis("Mouse X"), 1);
  InputQueue::MouseButton(1, true);
  Run();
  // The one touch is still that of button 0. Button 1 is a key only.
  EXPECT_EQ(Input::TouchCount(), 1);
  EXPECT_TRUE(Input::KeyDown(Key::Mouse1));
  EXPECT_FLOAT_EQ(Input::Axis("Mouse X"), 0);
}

TEST_F(InputTest, AButtonThatIsHeldWhenTheFocusGoesClicksNothing) {
  InputQueue::MouseButton(0, true);
  Run();
  InputQueue::ReleaseAll();
  Run();
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Cancelled));
  // Cancelled is no PointerUp, which is what keeps a held button from clicking when the focus
  // goes.
  EXPECT_FALSE(Input::PointerUp() || Input::PointerHeld());
  EXPECT_FALSE(Input::KeyHeld(Key::Mouse0));
  Run();
  EXPECT_EQ(Input::TouchCount(), 0);

  InputQueue::MouseButton(0, true);
  InputQueue::ReleaseAll();  // in the same frame
  // The press still gets its Began in the first frame, and the cancel shows in the second.
  Run(2);
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Cancelled));
  EXPECT_FALSE(Input::KeyHeld(Key::Mouse0));

  // A click that opens another program was one.
  InputQueue::MouseButton(0, true);
  InputQueue::MouseButton(0, false);
  InputQueue::ReleaseAll();
  Run(2);
  // The button was let go before ReleaseAll, so the finger has really ended and isn't cancelled.
  EXPECT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
}

TEST_F(InputTest, ClicksOfOneSlowFrameLandWhereTheMouseWas) {
  for (const Vec2& place : {Vec2(100, 100), Vec2(500, 300)}) {
    InputQueue::MouseMoved(place, {});
    InputQueue::MouseButton(0, true);
    InputQueue::MouseButton(0, false);
  }
  // This last move is queued after both clicks and must not drag them along. Each click takes two
  // frames, Began and Ended, and reports its own place in both.
  InputQueue::MouseMoved({900, 100}, {});
  for (const Vec2& place : {Vec2(100, 100), Vec2(500, 300)}) {
    Run();
    ASSERT_THAT(Phases(), ElementsAre(TouchPhase::Began));
    EXPECT_EQ(Input::GetTouch(0).Position, place);
    Run();
    ASSERT_THAT(Phases(), ElementsAre(TouchPhase::Ended));
    EXPECT_EQ(Input::GetTouch(0).Position, place);
  }
}

TEST_F(InputTest, ResetAxesWaitForANewPress) {
  InputQueue::SetKey(KeyOf('d'), true);
  Run();
  EXPECT_FLOAT_EQ(Input::Axis("Horizontal"), 1);
  Input::ResetAxes();
  EXPECT_FLOAT_EQ(Input::Axis("Horizontal"), 0);
  Run();
  EXPECT_FLOAT_EQ(Input::Axis("Horizontal"), 0);
  // D is still down but stays silent after the reset. If it counted again, 1 and -1 would add up
  // to 0 here.
  InputQueue::SetKey(KeyOf('a'), true);
  Run();
  EXPECT_FLOAT_EQ(Input::Axis("Horizontal"), -1);
}

TEST_F(InputTest, KeyboardTakesTheTextAndTheKeys) {
  const auto first = TouchKeyboard::Open("Jo");
  // Only one keyboard can be open, so the second cancels the first, which keeps its text.
  const auto second = TouchKeyboard::Open("Ab");
  EXPECT_TRUE(first->WasCancelled());
  InputQueue::SetKey(KeyOf('w'), true);
  // Each \b removes a whole visible character: first ж with its two bytes, then the heart together
  // with its variation selector. From "Ab" this leaves "Abw".
  InputQueue::Type("ж\b❤\uFE0F\bw");
  Run();
  EXPECT_EQ(second->Text(), "Abw");
  EXPECT_EQ(first->Text(), "Jo");
  EXPECT_FALSE(Input::KeyDown(KeyOf('w'))) << "who writes doesn't walk";
  InputQueue::Type("\n");
  Run();
  EXPECT_TRUE(second->Done());
  EXPECT_FALSE(second->WasCancelled());
  EXPECT_EQ(TouchKeyboard::Current(), nullptr);
  // W was never let go, so the game sees it as held again once the keyboard has closed.
  Run();
  EXPECT_TRUE(Input::KeyHeld(KeyOf('w')));

  // Escape only closes the keyboard, not also what stands behind it.
  const auto third = TouchKeyboard::Open("");
  InputQueue::SetKey(Key::Escape, true);
  InputQueue::Type("\x1b");
  Run();
  EXPECT_TRUE(third->WasCancelled());
  EXPECT_FALSE(Input::KeyDown(Key::Escape));

  // Return sends a message of several lines too.
  const auto lines = TouchKeyboard::Open("", KeyboardType::Default, false, true);
  // Here \v breaks the line while \n still finishes the text, so the c after it is dropped.
  InputQueue::Type("a\vb\nc");
  Run();
  EXPECT_EQ(lines->Text(), "a\nb");
  EXPECT_TRUE(lines->Done());
}

// Notes whether the key for walking is held when the game moves its players.
class StepWatch : public Component {
 public:
  bool Walked = false;

 protected:
  // Once true it stays true, so the test can look after several frames without missing a step in
  // between.
  void OnPhysicsStep() override { Walked = Walked || Input::KeyHeld(KeyOf('w')); }
  COMPONENT(StepWatch, Component)
  FIELDS()
};
REGISTER(StepWatch)

TEST_F(InputTest, WhoWritesDoesNotWalk) {
  const Ref<StepWatch> watch = Object::Create("Watch")->Add<StepWatch>();
  Input::SetWriting(true);
  InputQueue::SetKey(KeyOf('w'), true);
  Run(3);
  EXPECT_FALSE(watch->Walked);
  // The key is still down, so walking starts without a new press.
  Input::SetWriting(false);
  Run(2);
  EXPECT_TRUE(watch->Walked);
}

TEST_F(InputTest, ALockedMouseIsAKeyButNoFinger) {
  App::SetCursorLocked(true);
  InputQueue::MouseButton(0, true);
  Run();
  EXPECT_TRUE(Input::KeyHeld(Key::Mouse0));
  EXPECT_EQ(Input::TouchCount(), 0);
}

}  // namespace
