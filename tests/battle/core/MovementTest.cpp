/*
 * Checks how a unit's pose is worked out from timed samples, along with the clock, the angle
 * blending, the table format and the lag figure around it. The fixture plays the unit: an
 * interpolator is started on it, gets samples, and hands back a pose on each update, which the
 * test then reads. Several cases place their times around the point where the clock wraps, since
 * there a later moment has the smaller number.
 */
#include "battle/core/movement/Lagometer.h"
#include "battle/core/movement/NetworkDev.h"
#include "battle/core/movement/NetworkInterpolators.h"
#include "battle/core/movement/NetworkTransform.h"
#include "network/realtime/battle/Keys.h"
#include "tests/battle/core/BattleClock.h"
#include "tests/support/Support.h"

namespace {

using engine::Vec3;
using Clock = BattleServerTimeManager;

class MovementTest : public test::EngineTest, public engine::EventTarget, public IInterpolatedUnit {
 protected:
  template <class T>
  engine::Ref<INetworkInterpolator> Start() {
    const engine::Ref<INetworkInterpolator> interpolator = engine::Object::Create()->Add<T>();
    interpolator->Init(this);
    interpolator->StartReceiving({-1, 0, 0}, {});
    return interpolator;
  }
  // Units are drawn 400 ms in the past.
  void ShowTime(const engine::Ref<INetworkInterpolator>& interpolator, int time, bool force = false) {
    _clock.Set(time + 400);
    interpolator->UpdateInterpolator(force);
  }
  void ProcessInterpolationResults(const Vec3& position, const Vec3& rotation) override {
    _x = position.x;
    _yaw = rotation.y;
  }

  test::BattleClock _clock;
  // NAN marks that no pose has come yet, which the tests look for with isnan.
  float _x = NAN;
  float _yaw = NAN;
};

TEST_F(MovementTest, TheBattlesTimeStandsStillWithinAFrame) {
  _clock.Set(5000);
  EXPECT_EQ(Clock::NetworkTime(), 5000);
  _clock.Now = 5007;
  EXPECT_EQ(Clock::NetworkTime(), 5000);
  EXPECT_EQ(Clock::ServerTimestamp(), 5007);
  Run();
  EXPECT_EQ(Clock::NetworkTime(), 5007);
  _clock.Now = 0;
  Run();
  EXPECT_EQ(Clock::NetworkTime(), 5007) << "the link is lost";
  EXPECT_EQ(Clock::ServerTimestamp(), 5007);

  Clock::Instance().StopWork();
  engine::Time::Test::SetTicks(-2);
  // Once the clock is stopped, the time comes from the engine's ticks without their sign bit: -2
  // is 0xFFFFFFFE, which becomes 0x7FFFFFFE.
  EXPECT_EQ(Clock::NetworkTime(), 0x7FFFFFFE);
  EXPECT_EQ(Clock::ServerTimestamp(), 0);
}

TEST_F(MovementTest, APeriodHasAlsoPassedWhenTheClockWraps) {
  EXPECT_FALSE(Clock::HasPassed(100, 1000, 1100));
  EXPECT_TRUE(Clock::HasPassed(100, 1000, 1101));
  // Only 21 ms lie between these two moments, less than the period of 100, and the answer is still
  // yes: a clock that has wrapped counts as a period gone by.
  EXPECT_TRUE(Clock::HasPassed(100, 0x7FFFFFF0, 5));
}

TEST_F(MovementTest, AMomentBeyondTheWrapOfTheClockIsStillToCome) {
  constexpr std::int64_t LAST = test::BattleClock::LAST;
  const struct {
    std::int64_t Moment, Now, Passed;
  } cases[] = {{1000, 1300, 300},        {1300, 1000, -300},       {LAST - 99, 200, 300}, {200, LAST - 99, -300},
               {LAST + 201, 100, -100},  {LAST + 201, LAST, -201},  // worked out here, and not wrapped
               {0, LAST - 99, LAST - 99}};
  // From LAST - 99 to 200 it is 100 ms up to the wrap and 200 after it, so 300. A moment of 0 is
  // the exception: it counts as long ago, though the short way round would make it 100 ms ahead.
  for (const auto& each : cases) {
    EXPECT_EQ(Clock::Since(each.Moment, each.Now), each.Passed) << each.Moment << " " << each.Now;
  }
}

TEST_F(MovementTest, AnglesAreBlendedTheShortWay) {
  // From 350 to 20 the short way is 30 degrees up, and half of it gives 365, which comes back as
  // 5. A result of exactly 360, as in the next line, is left as it is.
  EXPECT_EQ(BlendAngles({350, 20, 10}, {20, 350, 50}, 0.5f), Vec3(5, 5, 30));
  EXPECT_EQ(BlendAngles({350, 0, 0}, {10, 180, 0}, 0.5f), Vec3(360, 90, 0));
}

TEST_F(MovementTest, AFlightFollowsItsSamplesAndThenCatchesUp) {
  for (const auto& interpolator : {Start<NetworkInterpolatorSimple>(), Start<NetworkInterpolatorQuaternion>()}) {
    interpolator->ReceiveTransform({Vec3(0, 0, 0), Vec3(0, 350, 0), 1000});
    interpolator->ReceiveTransform({Vec3(10, 0, 0), Vec3(0, 30, 0), 1100});
    // An all-zero sample between real ones is dropped; otherwise x at 1150 would be 0 instead of
    // 15, half way from 10 to 20. The next sample has a position but no rotation, so the yaw stays
    // at 30.
    interpolator->ReceiveTransform({{}, {}, 1150});
    interpolator->ReceiveTransform({Vec3(20, 0, 0), {}, 1200});
    // The time, then where it is and how it is turned.
    for (const auto& [time, x, yaw] : {std::tuple{900, 0, 350}, {1050, 5, 10}, {1150, 15, 30}, {1200, 16, 30}}) {
      // Before the first sample the unit holds that sample's pose. At the last one it closes a
      // fifth of the gap with each update: from 15 towards 20 gives 16. A forced update goes the
      // whole way.
      ShowTime(interpolator, time);
      EXPECT_NEAR(_x, x, 0.001) << time;
      EXPECT_NEAR(_yaw, yaw, 0.01) << time;
    }
    ShowTime(interpolator, 1200, true);
    EXPECT_EQ(_x, 20);
  }
}

TEST_F(MovementTest, AFlightGoesOnWhenTheClockWraps) {
  const auto interpolator = Start<NetworkInterpolatorSimple>();
  interpolator->ReceiveTransform({Vec3(0, 0, 0), {}, 0x7FFFFFFF - 49});
  interpolator->ReceiveTransform({Vec3(10, 0, 0), {}, 50});
  // The samples are 100 ms apart across the wrap, and 0 lies 50 ms after the first, so x is half
  // of 10.
  ShowTime(interpolator, 0);
  EXPECT_FLOAT_EQ(_x, 5);
  ShowTime(interpolator, -350);  // the samples still lie ahead
  EXPECT_EQ(_x, 0);
}

TEST_F(MovementTest, ASteeredUnitIsSmoothedAndKeepsItsSamplesWhenStopped) {
  const auto steered = Start<NetworkInterpolatorDoubleLerp>();
  const auto flying = Start<NetworkInterpolatorSimple>();
  for (const auto& interpolator : {steered, flying}) {
    interpolator->ReceiveTransform({Vec3(9, 0, 0), {}, 1000});
    interpolator->StopReceiving();
    interpolator->ReceiveTransform({Vec3(500, 0, 0), {}, 800});
    interpolator->StartReceiving({-1, 0, 0}, {});
  }
  // Both write to the same _x, so the one that should give no pose goes first. Stopping emptied
  // its samples, while the steered one kept x = 9 and moves a fifth of the way there from -1, to
  // 1. The sample of 500 came while stopped and counts for neither.
  ShowTime(flying, 900);
  EXPECT_TRUE(std::isnan(_x));
  ShowTime(steered, 900);
  EXPECT_FLOAT_EQ(_x, 1);
}

TEST_F(MovementTest, TheOldestSampleMakesRoom) {
  const auto interpolator = Start<NetworkInterpolatorSimple>();
  for (int i = 0; i <= 50; ++i) {
    interpolator->ReceiveTransform({Vec3(static_cast<float>(i), 0, 0), {}, 1000 + i * 10});
  }
  // Of 51 samples 50 are kept. The one with x = 0 is gone, so the earliest left has x = 1.
  ShowTime(interpolator, 1000);
  EXPECT_EQ(_x, 1);
}

TEST_F(MovementTest, TheRoomsModeDecidesWhatHappensWithoutNewSamples) {
  const auto interpolator = Start<NetworkInterpolatorSimple>();
  interpolator->ReceiveTransform({Vec3(9, 0, 0), {}, 1000});
  NetworkDev::InterpolationMode = NetworkInterpolationMode::SMOOTH_LINEAR_IN;
  ShowTime(interpolator, 2000);
  NetworkDev::InterpolationMode = NetworkInterpolationMode::BEZIER_LINEAR_IN;
  ShowTime(interpolator, 900);
  EXPECT_TRUE(std::isnan(_x));
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Unknown NetworkInterpolationMode")));
}

TEST_F(MovementTest, APoseFromOutsideMustBeFiniteAndOfExactTypes) {
  using Keys = TarskTransformKeys;
  const engine::Table good = NetworkTransform{{1, 2, 3}, {4, 5, 6}, 7}.ToHashtable(false);
  const std::optional<NetworkTransform> pose = NetworkTransform::FromHashtable(good);
  ASSERT_TRUE(pose);
  EXPECT_EQ(pose->Position, Vec3(1, 2, 3));
  // The table carries no roll, so the 6 comes back as 0.
  EXPECT_EQ(pose->Rotation, Vec3(4, 5, 0));
  EXPECT_EQ(pose->TimeStamp, 7);
  const std::pair<Keys, engine::Value> faults[] = {
      {Keys::X, 1.0}, {Keys::Y, NAN}, {Keys::Z, nullptr}, {Keys::RotationY, INFINITY}, {Keys::Timestamp, 7}};
  // Each table has a single fault. The 1.0 and the 7 have the right value but are stored as other
  // types than ToHashtable writes.
  for (const auto& [key, value] : faults) {
    engine::Table bad = good;
    bad[key] = value;
    EXPECT_FALSE(NetworkTransform::FromHashtable(bad)) << bad.ToText();
  }
}

TEST_F(MovementTest, TheLagIsTheShareOfLateMovesFromGoodLinks) {
  Lagometer::Restart();
  for (int i = 0; i < 199; ++i) {
    // Moves that took 250 ms count as late, those of 100 don't, and those with a ping of 160 are
    // left out. 49 late ones of about 200 make 24.5 percent, shown as 25. Later a window with one
    // report is too small for a figure.
    Lagometer::Report(i < 49 ? 250 : 100, 80);
    Lagometer::Report(900, 160);
  }
  EXPECT_EQ(Lagometer::LagValue(), -1);
  RunSeconds(5.1f);
  Lagometer::Report(100, 80);
  EXPECT_EQ(Lagometer::LagValue(), 25);
  RunSeconds(5.1f);
  Lagometer::Report(100, 80);
  EXPECT_EQ(Lagometer::LagValue(), -1);
}

}  // namespace
