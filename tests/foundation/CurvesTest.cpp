/*
 * Steps animation curves through frames of chosen length, then checks their values, their end and
 * the events of a loop. The last test leaves frame time alone and asks a queue of time-stamped
 * poses for the one due at a given moment.
 */
#include "foundation/AnimationCurves.h"
#include "foundation/TimeSpaceCurve.h"
#include "tests/support/Support.h"

namespace {

using engine::Curve;
using engine::Time;
using engine::Vec3;
using testing::ElementsAre;

class CurvesTest : public test::EngineTest, public engine::EventTarget {
 public:
  void OnLoop() { Heard += "loop "; }
  void OnHalf() { Heard += "half "; }

 protected:
  // Frames as long as the steps.
  static Vec3 Advance(BaseAnimationCurve& curve, float seconds) {
    Time::Test::RunFrame(seconds, 0);
    return curve.ProcessCurve();
  }
  std::string Heard;
};

TEST_F(CurvesTest, ASingleRunEndsExactlyAtItsLength) {
  Vector3AnimationCurve curve;
  // A curve without keys gives zero and does not fail.
  EXPECT_EQ(Advance(curve, 0.1f), Vec3());
  curve.CurveX = Curve::Straight(0, 0, 2, 4);
  // The steps begin at 0, 0.75 and 1.5, short of the length 2, and the last one ends at 2.25. From
  // then on the value stays at the final key, 4.
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(curve.Finished());
    Advance(curve, 0.75f);
  }
  EXPECT_TRUE(curve.Finished());
  EXPECT_EQ(Advance(curve, 0.1f), Vec3(4, 0, 0));
  curve.Reset();
  curve.SetDuration(2);
  // After SetDuration(2), half a second reads the curve at time 1, where it is 2. Unscaled it
  // would be 1.
  EXPECT_EQ(Advance(curve, 0.5f), Vec3(2, 0, 0));
}

TEST_F(CurvesTest, ALoopTellsOfItsEndAndItsMiddle) {
  Vector3AnimationCurve curve;
  curve.Loop = true;
  curve.CurveX = Curve::Straight(0, 0, 1, 1);
  curve.OnLoop.Add(this, &CurvesTest::OnLoop);
  curve.OnHalfLoop.Add(this, &CurvesTest::OnHalf);
  Advance(curve, 0.4f);
  EXPECT_EQ(Heard, "");
  EXPECT_NEAR(Advance(curve, 0.2f).x, 0.6f, 1e-5f);
  EXPECT_EQ(std::exchange(Heard, ""), "half ");
  Advance(curve, 0.3f);
  // The time goes from 0.9 to 1.6 and wraps to 0.6. Only the loop is told, since this step began
  // past the middle.
  EXPECT_NEAR(Advance(curve, 0.7f).x, 0.6f, 1e-5f);
  EXPECT_EQ(std::exchange(Heard, ""), "loop ");

  // A step longer than the whole curve wraps once.
  curve.Reset();
  Advance(curve, 0.2f);
  curve.CurveX.After = engine::CurveEnd::Loop;
  // 0.2 + 2.5 is 2.7, and one wrap leaves 1.7. The curve's own looping then reads that as 0.7.
  EXPECT_NEAR(Advance(curve, 2.5f).x, 0.7f, 1e-5f);
  EXPECT_EQ(Heard, "loop half ");
  EXPECT_FALSE(curve.Finished());
}

TEST_F(CurvesTest, ATargetIsNeverOvershot) {
  TargetAnimationCurve curve;
  // The raw weights are -1, 0.5 and 2 at the times asked below. They are held between 0 and 1, so
  // the ends give From and To exactly.
  curve.Curve = Curve::Straight(0, -1, 1, 2);
  curve.From = {0, 10, 0};
  curve.To = {0, 20, 0};
  EXPECT_EQ(curve.GetValue(0), curve.From);
  EXPECT_EQ(curve.GetValue(0.5f), Vec3(0, 15, 0));
  EXPECT_EQ(curve.GetValue(1), curve.To);
}

TEST_F(CurvesTest, PosesComeOutWhenTheyAreDue) {
  const auto fill = [](std::initializer_list<int> stamps) {
    TimeSpaceCurve curve;
    for (const int stamp : stamps) {
      // TIME_BACK is taken off here because the queue's stamps lie that much later, so the tests
      // can use the plain numbers.
      curve.Push({static_cast<float>(stamp), 0, 0}, {}, stamp > 1000, stamp - TimeSpaceCurve::TIME_BACK);
    }
    return curve;
  };
  TimeSpaceCurve late = fill({900, 950, 1100, 1200});
  EXPECT_EQ(late.GetAveragePosition(), Vec3(1037.5f, 0, 0));
  // With older poses behind it, Pop moves on to the next pose at each call, even for the same
  // time. The last pose is used up at 1300, and the call after that throws.
  EXPECT_EQ(late.Pop(1000).TimeStamp, 1100);
  EXPECT_EQ(late.Pop(1000).TimeStamp, 1200);
  EXPECT_EQ(late.Pop(1300).TimeStamp, 1200);
  EXPECT_THROW(late.Pop(1300), engine::InvalidOperation);

  TimeSpaceCurve early = fill({1100, 1200});
  // Nothing here is older than 1000, so the first pose is handed out again and again and stays in
  // the queue.
  EXPECT_EQ(early.Pop(1000).TimeStamp, 1100);
  EXPECT_EQ(early.Pop(1000).TimeStamp, 1100);
  EXPECT_TRUE(early.Pop(1000).Grounded);
}

}  // namespace
