/*
 * Checks how the bomb is shown and timed: the progress of planting or defusing, the view in the
 * player's hands, and the bomb lying in the world with its beeps and its flight when thrown. The
 * timer is driven by hand with clock values, the views by running frames of engine time.
 */
#include "battle/avatar/appearance/SkinType.h"
#include "battle/core/bomb/BombProcessors.h"
#include "battle/core/bomb/BombViewController.h"
#include "battle/core/bomb/ThirdLookBombViewController.h"
#include "battle/weapons/flight/TrajectoryInfo.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "tests/support/Support.h"

namespace {

using engine::Vec3;

class BombViewsTest : public test::EngineTest, public engine::EventTarget {
 protected:
  static engine::Ref<BombViewController> InHands() {
    return engine::Clone(engine::Assets::Load<BombViewController>("Weapons/FirstLookPrefabs/Bomb"));
  }
};

TEST_F(BombViewsTest, ATimerCompletesOnceAndGoesOnReporting) {
  BasefirstLookDefuseProcessor timer;
  std::vector<float> progress;
  timer.OnProgressUpdate.Add(this, "test", [&](float share) { progress.push_back(share); });
  int completions = 0;
  // The start is in ticks and the duration in milliseconds, at 10,000 ticks each. 5000
  // milliseconds are 50,000,000 ticks, so 25,001,000 - 1000 gives a share of 0.5.
  timer.Launch(1000, 5000, [&] { ++completions; });
  EXPECT_TRUE(timer.Process(25'001'000));
  EXPECT_FALSE(timer.Process(50'001'000));
  // Past its end the timer still reports, with a share above 1, but does not complete again.
  EXPECT_FALSE(timer.Process(75'001'000));
  EXPECT_THAT(progress, testing::ElementsAre(0.5f, 1, 1.5f));
  timer.Launch(0, 0, [&] { ++completions; });
  // After Abort even a duration of 0 must not complete, so the count stays at 1.
  timer.Abort();
  timer.Process(1);
  EXPECT_EQ(completions, 1);
}

TEST_F(BombViewsTest, TheHandsComeBackAfterTheBombIsPutAway) {
  const auto view = InHands();
  BaseFirstLookDeployProcessor plant(view);
  for (const bool isAnimated : {true, true, false}) {
    view->Animator()->SetEnabled(isAnimated);
    plant.OnSetProcessor();
    RunSeconds(1);
    int handedOver = 0;
    plant.OnChangeProcessor([&] { ++handedOver; });
    // With an animator the callback waits until the bomb has been put away; without one it has to
    // come at once, since no animation would ever end.
    EXPECT_EQ(handedOver, isAnimated ? 0 : 1);
    RunSeconds(1);
    EXPECT_EQ(handedOver, 1);
    EXPECT_FALSE(view->Owner().ActiveSelf());
  }
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(BombViewsTest, APlantedBombBeepsFasterAndFasterWhateverTheFrames) {
  std::vector<float> beeps;
  engine::Audio::OnPlayed().Add(this, "test", [&](auto&, auto&, float) { beeps.push_back(engine::Time::Now()); });
  const auto bomb = ThirdLookBombViewController::Load();
  bomb->LayDown({});
  // The shortest gap between beeps is 0.05 seconds, barely more than the longer of these frames,
  // and the count must not change with the frame length.
  for (const float frame : {0.02f, 0.045f}) {
    SCOPED_TRACE(frame);
    beeps.clear();
    const float begin = engine::Time::Now();
    bomb->PlayBeepSound(60);
    // Replaces the beeping of 60 seconds just begun. If both went on, there would be more than 38
    // beeps.
    bomb->PlayBeepSound(10);
    while (engine::Time::Now() < begin + 12) {
      engine::Time::Test::RunFrame(frame);
    }
    ASSERT_EQ(beeps.size(), 38u);
    EXPECT_NEAR(beeps[0] - begin, 0.5, 0.05);
    EXPECT_NEAR(beeps[1] - begin, 1, 0.05);
    EXPECT_NEAR(beeps[36] - begin, 9.95, 0.05);
    EXPECT_NEAR(beeps[37] - begin, 10, 0.05);
  }

  bomb->PlayBeepSound(10);
  bomb->StopBeepSound();
  RunSeconds(2);
  EXPECT_EQ(beeps.size(), 38u);
}

TEST_F(BombViewsTest, AThrownBombLandsAfterASecondUnlessItIsPickedUp) {
  TrajectoryInfo flight;
  for (const float x : {0.0f, 4.0f, 8.0f, 9.0f}) {
    flight.AddKey({{x, 0, 0}, {}});
  }
  const auto bomb = ThirdLookBombViewController::Load();
  bomb->LayDown({});
  bomb->MoveByTrajectory(flight);
  RunSeconds(0.26f);
  // The keys are spread over time, not over distance: at an even speed the bomb would be at 9 *
  // 0.26 = 2.3, but it is already near the second key.
  EXPECT_NEAR(bomb->Owner().Position().x, 4, 0.5);
  RunSeconds(0.8f);
  EXPECT_EQ(bomb->Owner().Position(), Vec3(9, 0, 0));

  bomb->MoveByTrajectory(flight);
  // Laying the bomb down ends the flight; otherwise the next frames would carry it off again.
  bomb->LayDown({0, 0, 5});
  RunSeconds(0.5f);
  EXPECT_EQ(bomb->Owner().Position(), Vec3(0, 0, 5));
}

}  // namespace
