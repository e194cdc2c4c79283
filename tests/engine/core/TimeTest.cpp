/*
 * Checks how the clocks move, first over a real pause and then with values set by hand. Time::Test
 * replaces the real clock, and one RunFrame moves all of its clocks together.
 */
#include "engine/core/Time.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/Component.h"
#include "engine/core/Frame.h"

namespace {

using namespace engine;

class StepCounter : public Component {
 public:
  int Steps = 0;
  float Length = 0;
  float Unscaled = 0;

 protected:
  void OnPhysicsStep() override {
    ++Steps;
    // Inside a physics step Frame gives the step's length, while UnscaledFrame still gives the
    // whole frame's.
    Length = Time::Frame();
    Unscaled = Time::UnscaledFrame();
  }
  COMPONENT(StepCounter, Component)
  FIELDS()
};
REGISTER(StepCounter)

// On the real clock: what passes in the background counts, yet the frame after it is a short one.
TEST(TimeTest, ALongPauseMakesNoLongFrame) {
  const Ref<StepCounter> counter = Object::Create("x")->Add<StepCounter>();
  Frame::Run();
  const float before = Time::Now();
  counter->Steps = 0;
  std::this_thread::sleep_for(std::chrono::milliseconds(600));
  Frame::Run();
  EXPECT_GE(Time::Now() - before, 0.6f);
  EXPECT_FLOAT_EQ(Time::Frame(), 0.33f);
  // The pause is cut to 0.33 seconds, and 0.33 / 0.02 = 16.5 makes 16 whole steps.
  EXPECT_EQ(counter->Steps, 16);
  EXPECT_FLOAT_EQ(counter->Length, 0.02f);
  EXPECT_FLOAT_EQ(counter->Unscaled, 0.33f);
}

TEST(TimeTest, ATestMovesAllClocksByItself) {
  Time::Test::SetUtcNow(1'000'000'000);
  Time::Test::SetZone(-36'000'000'000);
  Time::Test::SetTicks(2'147'483'600);
  Time::Test::SetNow(100);
  Time::Test::RunFrame(0.5f, 0);
  // Half a second is 5,000,000 units here but 500 in Ticks: 2,147,483,600 + 500 passes the 32-bit
  // limit, and less 2^32 it is -2,147,483,196.
  EXPECT_EQ(Time::UtcNow(), 1'005'000'000);
  EXPECT_EQ(Time::LocalNow(), -34'995'000'000);
  EXPECT_EQ(Time::Ticks(), -2'147'483'196);  // wrapped
  EXPECT_FLOAT_EQ(Time::Now(), 100.5f);
  EXPECT_FLOAT_EQ(Time::RealNow(), 100.5f);
  EXPECT_FLOAT_EQ(Time::Frame(), 0.5f);
}

}  // namespace
