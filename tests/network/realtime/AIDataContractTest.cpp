/*
 * Reads AIDataContract from a table of numbered parameters and checks the resulting fields and
 * exceptions. Whole() builds a complete table afresh for each call, so one test reads it as it is
 * and the other damages a copy one key at a time.
 */
#include "network/realtime/AIDataContract.h"

#include <gtest/gtest.h>

#include "engine/core/Error.h"

namespace {

using engine::Parameters;
using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle::DataContract::AI;

// The argument's type becomes the stored type, and the reader is strict about it. A byte, an int
// and a float range therefore differ even when they hold the same number.
template <class T>
Parameters Range(T start) {
  return {{40, start}, {41, start}, {42, start}, {43, start}};
}

Parameters Whole() {
  return {{1, 1.f},
          {2, 2.f},
          {3, 3.f},
          {4, 4.f},
          {10, 10.f},
          {45, true},
          {22, Range(std::uint8_t{22})},
          {30, Range(30)},
          {31, Range(31.f)},
          {32, Range(32.f)},
          {33, Range(33.f)},
          {34, Range(34.f)},
          {11,
           std::vector<Parameters>{
               {{1, Vec3(1, 2, 3)}, {2, 90.f}, {3, std::uint8_t{1}}, {4, std::uint8_t{2}}},
               {{1, Vec3()}, {2, 0.f}, {3, std::uint8_t{2}}, {4, std::uint8_t{2}}, {5, std::uint8_t{0}}}}},
          {46, Parameters{{1, Parameters{{2, 3}}}}},
          {47, Parameters{{101, 0.5f}}}};
}

TEST(AIDataContractTest, ReadsTheWholeConfiguration) {
  const AIDataContract data(Whole());
  // Keys 1, 2, 3, 4 and 10 hold five different numbers, and 1 + 2 + 3 + 4 + 10 = 20.
  EXPECT_EQ(data.Radar + data.Chase + data.Speed + data.Spread + data.Radius, 20);
  EXPECT_TRUE(data.BotToBotSkill);
  EXPECT_EQ(data.Skill.Start, 22);
  EXPECT_EQ(data.DegradeShotDelay.Max, 30);
  EXPECT_EQ(data.DegradeMaxPower.Min, 34);
  ASSERT_EQ(data.AIPoints->size(), 2);
  EXPECT_EQ(data.AIPoints->front().Position, Vec3(1, 2, 3));
  // The first point has no key 5, so its weight is empty. The second has a zero there, which
  // counts as present.
  EXPECT_FALSE(data.AIPoints->front().Weight);
  EXPECT_EQ(data.AIPoints->back().Weight, 0);
  EXPECT_EQ(data.BehaviourConfig.Get<Parameters>(1).Get<int>(2), 3);
  EXPECT_FALSE(data.MotorConfig.JumpHeight);
  EXPECT_EQ(data.MotorConfig.JumpDuration, 0.5f);
}

TEST(AIDataContractTest, OnlyTheDestinationsMayBeMissingAndNoTypeMayDiffer) {
  for (const auto& [key, value] : Whole()) {
    Parameters damaged = Whole();
    damaged[key] = "text";
    // Replacing the value comes before removing the key, so one copy serves both checks.
    EXPECT_THROW(AIDataContract{damaged}, engine::BadCast) << int{key};
    damaged.Remove(key);
    if (key == 11) {
      EXPECT_FALSE(AIDataContract(damaged).AIPoints);
    } else {
      EXPECT_THROW(AIDataContract{damaged}, engine::KeyMissing) << int{key};
    }
  }
  Parameters damaged = Whole();
  // The damage can also sit one level deeper: key 30 wants ints, and floats of the same value are
  // refused.
  damaged[30] = Range(30.f);
  EXPECT_THROW(AIDataContract{damaged}, engine::BadCast);
}

}  // namespace
