/*
 * Tests items whose time is counted down by the shared DurationManager, which reports them through
 * OnTick about once a second and through OnEnd when the time is up. The fixture listens to both
 * and keeps texts in Heard and exact seconds in Left. The last test leaves the manager out and
 * checks that a Duration stays exact over a very long run.
 */
#include "profile/DurationManager.h"

#include "engine/text/Format.h"
#include "tests/support/Support.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Timer : public IItemWithDuration {
 public:
  explicit Timer(int hash, float seconds) : _hash(hash) { SetDuration(::Duration(seconds)); }
  int HashForDurationManager() const override { return _hash; }

 private:
  int _hash;
};
// Adds nothing but a class of its own, because the manager tells items apart by class as well as
// by hash.
class OtherTimer : public Timer {
  using Timer::Timer;
};

class DurationManagerTest : public test::EngineTest, public engine::EventTarget {
 public:
  void Tick(const DurationManager::Item& item) {
    Left.push_back(item->Duration()->TotalSecLeft());
    Heard.push_back(Format("{0} {1:0}", item->HashForDurationManager(), item->Duration()->TotalSecLeft()));
  }
  void End(const DurationManager::Item& item) { Heard.push_back(Format("{0} ends", item->HashForDurationManager())); }

 protected:
  DurationManagerTest() {
    Manager.OnTick.Add(this, &DurationManagerTest::Tick);
    Manager.OnEnd.Add(this, &DurationManagerTest::End);
    Manager.Init();
  }
  std::vector<std::string> Take() { return std::exchange(Heard, {}); }

  DurationManager& Manager = DurationManager::Instance();
  std::vector<std::string> Heard;
  std::vector<float> Left;
};

TEST_F(DurationManagerTest, CountsDownEachSecondUntilTheEnd) {
  ASSERT_TRUE(Manager.Add(std::make_shared<Timer>(1, 2.5f)));
  RunSeconds(2.2f);
  EXPECT_EQ(Take().size(), 2u);
  RunSeconds(1);
  EXPECT_THAT(Take(), ElementsAre(testing::StartsWith("1 "), "1 ends"));
  // The 2.5 seconds are seen at 1.5, 0.5 and -0.5: the last tick comes after the time is up, just
  // before the end is told.
  EXPECT_THAT(Left, testing::Pointwise(testing::FloatNear(0.1f), {1.5f, 0.5f, -0.5f}));
  RunSeconds(2);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(DurationManagerTest, TakesOneItemOfEachClassAndHash) {
  const auto timer = std::make_shared<Timer>(1, 5.0f);
  EXPECT_TRUE(Manager.Add(timer));
  EXPECT_FALSE(Manager.Add(std::make_shared<Timer>(1, 9.0f)));
  EXPECT_TRUE(Manager.Add(std::make_shared<OtherTimer>(1, 9.0f)));
  // An item whose time is already up is refused, and so is a null one.
  EXPECT_FALSE(Manager.Add(std::make_shared<Timer>(2, 0.0f)));
  EXPECT_FALSE(Manager.Add(nullptr));
  EXPECT_TRUE(Manager.Remove(timer));
  EXPECT_FALSE(Manager.Remove(timer));
  // After its removal the timer may be added again, but a second Add of the same item must fail.
  // Clean then drops what is registered, so no tick follows.
  EXPECT_FALSE(Manager.Add(timer) && Manager.Add(timer));
  Manager.Clean();
  RunSeconds(2);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(DurationManagerTest, ALostCountdownIsLoggedAndForgotten) {
  const auto timer = std::make_shared<Timer>(1, 5.0f);
  Manager.Add(timer);
  // The item loses its duration while it is registered. One error in three seconds shows that it
  // is dropped at once and not tried again.
  timer->SetDuration(std::nullopt);
  RunSeconds(3);
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(DurationManagerTest, ADelayedCountdownStartsWhenItIsRegistered) {
  const auto timer = std::make_shared<Timer>(1, 0.0f);
  // The delayed countdown does not run before Add, so the five seconds that pass first leave all
  // 10 in place.
  timer->SetDuration(Duration(10, true));
  RunSeconds(5);
  Manager.Add(timer);
  EXPECT_EQ(timer->Duration()->TotalSecLeft(), 10);
}

// Each recalculation comes a frame late, as on a device. Two of the games have been on for days.
TEST(DurationTest, AMonthIsCountedDownToTheSecond) {
  constexpr double DAY = 24 * 60 * 60;
  for (const double start : {0.0, 3 * DAY, 25 * DAY}) {
    double now = start;
    engine::Time::Test::SetNow(now);
    Duration month(30 * DAY);
    while (now < start + DAY) {
      // Each step is a second and about one frame at 60 a second. Counting it as a whole second
      // would lose some 1,400 seconds in a day, far beyond the 2 allowed.
      engine::Time::Test::SetNow(now += 1.0167);
      month.Calc();
    }
    EXPECT_NEAR(month.TotalSecLeft(), 29 * DAY, 2) << start;
  }
}

}  // namespace
