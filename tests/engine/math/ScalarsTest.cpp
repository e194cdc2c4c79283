/*
 * Pins the scalar helpers down by example: wrapping, clamped blends, damped motion, conversion to
 * whole numbers, checked casts and noise. The tests share no state. Within the damping test, a
 * velocity passed by reference carries the motion from one step to the next, so it is set back to
 * zero before a new motion begins.
 */
#include "engine/math/Scalars.h"

#include <gtest/gtest.h>

#include <cstdint>

#include "engine/core/Error.h"

namespace engine {
namespace {

constexpr float NAN_VALUE = std::numeric_limits<float>::quiet_NaN();

TEST(Scalars, Wrapping) {
  EXPECT_FLOAT_EQ(Repeat(7.5f, 3), 1.5f);
  // A negative input is wrapped upwards by one length: -0.5 + 3 = 2.5.
  EXPECT_FLOAT_EQ(Repeat(-0.5f, 3), 2.5f);
  // In float, 360 - 1e-9 rounds to exactly 360, so adding the length alone would leave the range.
  EXPECT_EQ(Repeat(-1e-9f, 360), 0);  // never the length itself
  EXPECT_EQ(Repeat(5, 0), 0);
  // The way back counts down from the length: 4 is one past 3, which gives 3 - 1 = 2.
  EXPECT_FLOAT_EQ(PingPong(4, 3), 2);
  EXPECT_FLOAT_EQ(PingPong(-1, 3), 1);
  // The short way leads over 360: 10 - 350 = -340, and a full turn more makes 20.
  EXPECT_FLOAT_EQ(AngleDifference(350, 10), 20);
  EXPECT_FLOAT_EQ(AngleDifference(10, -10), -20);
  EXPECT_FLOAT_EQ(LerpAngle(350, 10, 0.25f), 355);
}

TEST(Scalars, BlendsAreClamped) {
  EXPECT_EQ(Lerp(2.0f, 4.0f, 3), 4);
  // A weight that is not a number counts as 0, so the blend stays at its start instead of
  // spreading the NaN.
  EXPECT_EQ(Lerp(2.0f, 4.0f, NAN_VALUE), 2);
  EXPECT_EQ(InverseLerp(2, 4, 3), 0.5f);
  EXPECT_EQ(InverseLerp(2, 2, 3), 0);
  EXPECT_EQ(Sign(0), 1);
  EXPECT_TRUE(Approximately(0.1f + 0.2f, 0.3f));
  EXPECT_FALSE(Approximately(1, 1.00001f));
  EXPECT_TRUE(Approximately(0, 0));
}

TEST(Scalars, SmoothDampArrivesWithoutPassingTheGoal) {
  float velocity = 0;
  // A time step of zero must leave both the value and the velocity alone, although the formula may
  // divide by the step.
  EXPECT_EQ(SmoothDamp(1, 5, velocity, 0.3f, NO_LIMIT, 0), 1);
  EXPECT_EQ(velocity, 0);

  float value = 0;
  for (int i = 0; i < 200; ++i) {
    const float next = SmoothDamp(value, 10, velocity, 0.3f, NO_LIMIT, 0.02f);
    ASSERT_GE(next, value);
    ASSERT_LE(next, 10);
    value = next;
  }
  EXPECT_NEAR(value, 10, 1e-3f);

  velocity = 0;
  for (int i = 0; i < 50; ++i) {
    // The start is passed as 0 again in each round while the velocity builds up, so the speed
    // limit is what bounds the step: 20 * 0.02 = 0.4, with one percent for rounding.
    const float next = SmoothDamp(0, 1000, velocity, 0.3f, 20, 0.02f);
    ASSERT_LE(next, 20 * 0.02f * 1.01f);
  }

  velocity = 0;
  float angle = 350;
  for (int i = 0; i < 200; ++i) {
    angle = SmoothDampAngle(angle, 10, velocity, 0.2f, NO_LIMIT, 0.02f);
    // The angle runs on from 350 to about 370 and is not wrapped on the way, hence WrapAngle
    // below.
    ASSERT_GE(angle, 350);
  }
  EXPECT_NEAR(WrapAngle(angle), 10, 0.01f);

  Vec3 speed;
  Vec3 place;
  for (int i = 0; i < 200; ++i) {
    place = SmoothDamp(place, Vec3(1, 2, 3), speed, 0.2f, NO_LIMIT, 0.02f);
  }
  EXPECT_LT(Distance(place, Vec3(1, 2, 3)), 1e-3f);
}

TEST(Scalars, ToWholeNumbers) {
  EXPECT_EQ(RoundEven(2.5f), 2);
  EXPECT_EQ(RoundEven(3.5f), 4);
  EXPECT_EQ(RoundToInt(-2.5), -2);
  EXPECT_EQ(ToInt(-2.9), -2);
  EXPECT_EQ(ToInt(NAN_VALUE), 0);
  EXPECT_EQ(ToInt(1e20), INT32_MAX);
  EXPECT_EQ(ToInt(-std::numeric_limits<double>::infinity()), INT32_MIN);
  EXPECT_EQ(ToLong(1e30), INT64_MAX);
  EXPECT_EQ(CeilToInt(2.1), 3);
  EXPECT_EQ(FloorToInt(-2.1), -3);
  EXPECT_EQ(Div(7, 0, -1), -1);
  EXPECT_EQ(Div(7.0f, 2), 3.5f);
}

TEST(Scalars, CheckedThrowsWhenTheNumberDoesNotFit) {
  EXPECT_EQ(Checked<std::uint8_t>(255), 255);
  // The fraction is cut off before the range is checked: -128.9 becomes -128, which still fits.
  EXPECT_EQ(Checked<std::int8_t>(-128.9), -128);
  EXPECT_EQ(Checked<std::uint8_t>(-0.5f), 0);
  EXPECT_EQ(Checked<std::int64_t>(std::uint64_t{5}), 5);
  EXPECT_EQ(Checked<std::int32_t>(-2147483648.0f), INT32_MIN);
  EXPECT_THROW(Checked<std::uint8_t>(256), Overflow);
  EXPECT_THROW(Checked<std::uint32_t>(-1), Overflow);
  EXPECT_THROW(Checked<std::int32_t>(std::uint32_t{0x80000000}), Overflow);
  // This is 2^31, one more than the largest int32, while -2^31 above is exactly the smallest.
  EXPECT_THROW(Checked<std::int32_t>(2147483648.0f), Overflow);
  EXPECT_THROW(Checked<std::int32_t>(NAN_VALUE), Overflow);
  EXPECT_THROW(Checked<std::uint16_t>(-1.0), Overflow);
}

TEST(Scalars, PerlinNoiseIsSmoothAndVaried) {
  // The noise is zero at this point of whole coordinates, so the walk below keeps y and z at
  // fractions.
  EXPECT_EQ(PerlinNoise(3, -4, 5), 0);
  float lowest = 0;
  float highest = 0;
  float last = PerlinNoise(-20, 0.3f, 0.7f);
  for (int i = 1; i < 4000; ++i) {
    // Walks x from -20 to 19.99 in steps of 0.01, so neighbouring values must lie close together.
    const float value = PerlinNoise(static_cast<float>(i) * 0.01f - 20, 0.3f, 0.7f);
    ASSERT_LT(std::abs(value - last), 0.05f);
    last = value;
    lowest = std::min(lowest, value);
    highest = std::max(highest, value);
  }
  EXPECT_LT(lowest, -0.3f);
  EXPECT_GT(highest, 0.3f);
  EXPECT_GE(lowest, -1.1f);
  EXPECT_LE(highest, 1.1f);
}

}  // namespace
}  // namespace engine
