/*
 * Checks tweens by running a known number of frames and comparing the value on the widget or
 * object. The expected numbers follow from frames of 0.02 seconds: five of them make 0.1. Start,
 * direction, delay, curve, style and clock are changed between runs, as is the moment at which a
 * tween tells that it has finished.
 */
#include "engine/ui/Tween.h"

#include "tests/engine/ui/Screen.h"

namespace engine {

namespace {

class TweenTest : public test::ScreenTest {
 protected:
  // Box is declared before Object_ and so is made first, which the second initialiser needs.
  TweenTest() : Box(Add<Widget>("Box", 0, 0, 10, 10)), Object_(Box->Owner()) {}
  Ref<Widget> Box;
  Ref<Object> Object_;
};

TEST_F(TweenTest, RunsFromThePresentValueAndDisablesItselfBeforeItTells) {
  Box->SetAlpha(0.5f);
  const Ref<AlphaTween> tween = Tween::Begin<AlphaTween>(Object_, 0.1f, 1.0f);
  EXPECT_EQ(tween->From(), 0.5f);
  int finished = 0;
  int once = 0;
  tween->OnFinished.Add(&*tween, "lasting", [&] {
    EXPECT_FALSE(tween->Enabled());
    if (++finished == 1) {
      // The replay starts inside the event, so the tween must be disabled before it tells;
      // disabling it afterwards would undo this call.
      tween->PlayReverse();  // a handler replays it
    }
  });
  tween->OnFinished.AddOnce(&*tween, [&] { ++once; });
  Run(3);
  // Three frames are 0.6 of the run, and 0.5 + 0.6 * 0.5 = 0.8.
  EXPECT_NEAR(Box->Alpha(), 0.8f, 0.001f);
  Run(2);
  EXPECT_EQ(Box->Alpha(), 1);
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(tween->Enabled());
  Run(6);
  EXPECT_NEAR(Box->Alpha(), 0.5f, 0.001f);
  EXPECT_EQ(finished, 2);
  EXPECT_EQ(once, 1);
  // The object keeps one tween of a kind, and Begin takes it up again.
  EXPECT_EQ(Tween::Begin<AlphaTween>(Object_, 1, 0.0f), tween);
}

TEST_F(TweenTest, TheCurveDelayAndResets) {
  const Ref<PositionTween> tween = Object_->Add<PositionTween>();
  tween->SetTo({100, 0, 0});
  tween->SetDuration(0.2f);
  tween->SetDelay(0.1f);
  tween->SetCurve(Curve::Straight(0, 0, 1, 2));  // beyond the end
  tween->PlayForward();
  tween->ResetToStart();
  // These five frames are used up by the delay.
  Run(5);
  EXPECT_NEAR(Object_->LocalPosition().x, 0, 0.01f);
  Run(5);
  EXPECT_NEAR(Object_->LocalPosition().x, 100, 0.1f);  // half of the way, twice as far
  EXPECT_NEAR(tween->Factor(), 0.5f, 0.001f);

  tween->SetTo({200, 0, 0});  // changes the data, not the run
  EXPECT_NEAR(tween->Factor(), 0.5f, 0.001f);
  tween->Stop();
  Run(5);
  EXPECT_NEAR(Object_->LocalPosition().x, 100, 0.1f);
  tween->PlayReverse();
  tween->ResetToDirectionStart();
  EXPECT_EQ(tween->Factor(), 1);
  // The end is now 200 and the curve gives 2 there, hence 400.
  EXPECT_NEAR(Object_->LocalPosition().x, 400, 0.1f);
  tween->ResetToStart();
  EXPECT_TRUE(tween->IsForward());
  Run(4);
  EXPECT_EQ(Object_->LocalPosition().x, 0) << "it waits anew";
}

TEST_F(TweenTest, StylesAndClocks) {
  const Ref<ScaleTween> tween = Object_->Add<ScaleTween>();
  tween->SetFrom({});
  tween->SetTo({1, 1, 1});
  tween->SetDuration(0.1f);
  tween->SetStyle(TweenStyle::PingPong);
  Run(7);
  // Seven frames are 1.4 runs, so it is 0.4 into the way back. Five more make 2.4, forward again.
  EXPECT_NEAR(Object_->LocalScale().x, 0.6f, 0.001f);
  Run(5);
  EXPECT_NEAR(Object_->LocalScale().x, 0.4f, 0.001f);
  tween->SetStyle(TweenStyle::Loop);
  tween->ResetToStart();
  Run(6);
  EXPECT_NEAR(Object_->LocalScale().x, 0.2f, 0.001f);

  tween->SetClock(TweenClock::PhysicsStep);
  tween->ResetToStart();
  // The frame lasts a second, but just its two physics steps of 0.02 count: 0.04 of 0.1.
  Time::Test::RunFrame(1, 2);
  EXPECT_NEAR(tween->Factor(), 0.4f, 0.001f);
  Time::Test::RunFrame(0, 0);
  EXPECT_NEAR(tween->Factor(), 0.4f, 0.001f);
}

TEST_F(TweenTest, SamplingTellsOnlyWhenItIsFinished) {
  const Ref<RotationTween> tween = Object_->Add<RotationTween>();
  tween->SetTo({0, 0, 90});
  int finished = 0;
  tween->OnFinished.Add(&*tween, "count", [&] { ++finished; });
  tween->Stop();
  // Sampling sets the value and stays silent unless the second argument asks it to tell.
  tween->Sample(1);
  EXPECT_NEAR(Object_->LocalAngles().z, 90, 0.01f);
  EXPECT_EQ(finished, 0);
  tween->Sample(1, true);
  EXPECT_EQ(finished, 1);
}

}  // namespace

}  // namespace engine
