/*
 * Drives the motor of the local player frame by frame and checks its speed, jumps, slopes, walls,
 * pushes and platforms, then whole walks on the map Port. Step gives one frame of time and input
 * to the motor and keeps the count of frames in the air and the greatest height; Walk repeats it
 * for a span. PlaceAt creates the motor, so it has to come before the first Step. Each test runs
 * at both frame rates, and its tolerances have to hold for both.
 */
#include "battle/avatar/control/CharacterMotor.h"

#include <cstdlib>

#include "engine/assets/Assets.h"
#include "engine/core/Random.h"
#include "engine/math/Scalars.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenes/Scenes.h"
#include "foundation/GameLayers.h"
#include "tests/support/Support.h"

using namespace engine;

namespace {

constexpr float SPEED = 5;
constexpr float JUMP = 1.1f;

// The real body of the local player, set up as the move controller does; at 20 and at 144 frames a second.
class CharacterMotorTest : public test::EngineTest, public testing::WithParamInterface<int> {
 protected:
  CharacterMotorTest() { GameLayers::SetUp(); }

  void PlaceAt(const Vec3& position) {
    // The motor is cloned once and then reused. What a test changes in it stays, apart from the
    // settings written below.
    if (!_motor) {
      _motor = Clone(Assets::Load<CharacterMotor>("Characters/Fighter_calculator"));
    }
    _motor->Owner().SetPosition(position);
    _motor->Reset();
    CharacterMotorMovement& movement = _motor->Movement();
    movement.maxForwardSpeed = movement.maxBackwardsSpeed = movement.maxSidewaysSpeed = SPEED;
    // Without a limit he has his full speed from the first frame, so the tests can take the way as
    // speed times time.
    movement.maxGroundAcceleration = movement.maxGroundDecceration = movement.maxAirAcceleration =
        movement.maxAirDecceration = std::numeric_limits<float>::max();
    _motor->Jumping().baseHeight = JUMP;
    _motor->Jumping().extraHeight = 0;
    Walk({}, 0.3f);
    // The frames of settling on the ground are not counted as air. The greatest height is kept, so
    // a test that measures it anew clears it itself.
    _framesInAir = 0;
  }
  void StandOnFloor() {
    Block({0, -0.5f, 0}, {100, 1, 100});
    PlaceAt({});
  }
  static Ref<Object> Block(const Vec3& centre, const Vec3& size, const Vec3& angles = {}) {
    const Ref<Object> block = Object::Create("Block");
    block->SetPose(centre, Quat::FromAngles(angles));
    block->Add<BoxCollider>()->SetSize(size);
    return block;
  }

  float FrameLength() const { return 1.0f / static_cast<float>(GetParam()); }
  void Step(const Vec3& direction, bool jump = false) {
    Time::Test::RunFrame(FrameLength(), 0);
    _motor->SetInputMoveDirection(direction);
    _motor->SetInputJump(jump);
    _motor->UpdateFunction();
    _framesInAir += _motor->Grounded() ? 0 : 1;
    _highest = std::max(_highest, Feet().y);
  }
  void Walk(const Vec3& direction, float seconds, bool jump = false) {
    // The span is rounded to whole frames: 0.3 s are 6 frames at 20 and 43 at 144.
    for (int frames = RoundToInt(seconds / FrameLength()); frames > 0; --frames) {
      Step(direction, jump);
    }
  }
  Vec3 Feet() const { return _motor->Owner().Position(); }

  Ref<CharacterMotor> _motor;
  int _framesInAir = 0;
  float _highest = 0;
};
INSTANTIATE_TEST_SUITE_P(FramesPerSecond, CharacterMotorTest, testing::Values(20, 144),
                         testing::PrintToStringParamName());

TEST_P(CharacterMotorTest, TheSpeedFollowsDirectionAndDeflection) {
  struct Case {
    Vec3 Input;
    float Sideways;
    float Expected;
  };
  StandOnFloor();
  // Between the axes the speed lies on an ellipse with the half axes 5 and 2: at 45 degrees it is
  // 1 / sqrt(0.5 / 25 + 0.5 / 4) = 2.626. A half deflection gives half the speed.
  for (const Case& c : {Case{{0, 0, 1}, 2, 5}, Case{{0, 0, -0.5f}, 2, 2.5f}, Case{{1, 0, 0}, 2, 2},
                        Case{Vec3(1, 0, 1).Normalised(), 2, 2.626f}, Case{{1, 0, 0}, 0, 0}, Case{{0, 0, 1}, 0, 5}}) {
    PlaceAt({});
    // PlaceAt sets the sideways speed back to SPEED, so the value of the case has to come after
    // it.
    _motor->Movement().maxSidewaysSpeed = c.Sideways;
    const Vec3 start = Feet();
    Walk(c.Input, 1);
    EXPECT_NEAR(Distance(Feet(), start), c.Expected, 0.02f) << c.Input.x << " " << c.Input.z << " " << c.Sideways;
    EXPECT_EQ(_framesInAir, 0);
  }
}

TEST_P(CharacterMotorTest, TheDecelerationLimitsSpeedingUpAndTheAccelerationSlowingDown) {
  StandOnFloor();
  _motor->Movement().gravity = 0;
  _motor->Movement().velocity = {};
  // The names work crosswise: a second of input reaches 4 by the deceleration, and a second
  // without input takes off 2 by the acceleration. Both stay below SPEED, so its limit plays no
  // part.
  _motor->Movement().maxGroundDecceration = 4;
  _motor->Movement().maxGroundAcceleration = 2;
  Walk(Vec3::Forward(), 1);
  EXPECT_NEAR(_motor->Movement().velocity.z, 4, 0.2f);
  Walk({}, 1);
  EXPECT_NEAR(_motor->Movement().velocity.z, 2, 0.2f);
}

TEST_P(CharacterMotorTest, AJumpReachesItsHeightAndKeepsItsWayWithoutControl) {
  StandOnFloor();
  Step(Vec3::Forward(), true);
  _motor->SetCanControl(false);
  Walk({}, 0.5f);
  // A fall of 2.25 m in half a second means a gravity of 18, with which a jump of 1.1 m lasts
  // about 0.7 s. He is thus still in the air here and has landed by the next check.
  EXPECT_FLOAT_EQ(_motor->Movement().velocity.z, SPEED);
  Walk({}, 0.5f);
  EXPECT_NEAR(_highest, JUMP, 0.2f);
  EXPECT_TRUE(_motor->Grounded());
  EXPECT_NEAR(Feet().y, 0, 0.05f);
}

TEST_P(CharacterMotorTest, APressShortlyBeforeTheLandingJumpsAndAnOlderOneDoesNot) {
  StandOnFloor();
  // A fall of 2.25 m takes half a second.
  for (const auto& [pressedAfter, jumps] : {std::pair(0.4f, true), std::pair(0.15f, false)}) {
    Walk({}, 1);
    _motor->Owner().SetPosition({0, 2.25f, 0});
    Walk({}, pressedAfter);
    // He lands after 0.5 s with the button held in both cases. A press 0.1 s before that still
    // jumps, one 0.35 s before does not. At 0.75 s the jump is under way, so the ground tells them
    // apart.
    Walk({}, 0.75f - pressedAfter, true);
    EXPECT_EQ(_motor->Grounded(), !jumps) << pressedAfter;
  }
}

TEST_P(CharacterMotorTest, StairsAndRampsAreWalkedUpAndDownWithoutAHop) {
  StandOnFloor();
  // Each block stands on the floor and is 0.25 higher than the one before it, so the eighth ends
  // at 2, level with the landing behind it.
  for (float step = 1; step <= 8; ++step) {
    Block({0, step * 0.125f, 2 + step * 0.35f}, {2, step * 0.25f, 0.35f});
  }
  Block({0, 1, 7}, {2, 2, 4.05f});
  // Tilted by 30 degrees, a length of 4 falls by 4 * 0.5 = 2. The upper face thus leads from the
  // landing near z = 9 down to the floor near z = 12.5.
  Block({0, 0.9134f, 10.68f}, {2, 0.2f, 4}, {30, 0, 0});
  for (const float way : {1.0f, -1.0f}) {
    _highest = 0;
    // 3.5 s are 17.5 m, enough to cross everything and, on the way back, to come down the stairs
    // again.
    Walk(Vec3::Forward() * way, 3.5f);
    EXPECT_NEAR(_highest, 2, 0.1f);
    EXPECT_NEAR(Feet().y, 0, 0.05f);
    EXPECT_TRUE(way > 0 ? Feet().z > 14 : Feet().z < 2) << Feet().z;
  }
  EXPECT_EQ(_framesInAir, 0);
}

TEST_P(CharacterMotorTest, AWallIsSlidAlongAndALedgeIsFallenFromSmoothly) {
  Block({0, -0.5f, 0}, {10, 1, 10})->SetTag("HitZoneWood");
  Block({1.5f, 1, 0}, {1, 2, 10});
  PlaceAt({});
  Walk(Vec3(1, 0, 1).Normalised(), 1);
  EXPECT_NEAR(Feet().z, SPEED * 0.707f, 0.1f);
  // The wall's face is at x = 1, and he stops before it by his own width while the forward part of
  // his speed, 5 * 0.707, is kept whole.
  EXPECT_NEAR(Feet().x, 0.65f, 0.05f);
  EXPECT_EQ(_motor->ColliderTag(), "HitZoneWood");

  float before = Feet().y;
  // The number of frames is bounded so that a motor that never leaves the ground fails the test
  // instead of hanging it.
  for (int frame = 0; frame < 500 && _motor->Grounded(); ++frame) {
    before = Feet().y;
    Step(Vec3::Forward());
  }
  EXPECT_FALSE(_motor->Grounded());
  // The first frame in the air may lower him only a little, even at the longer frame of 20 a
  // second; a built-up falling speed would show as a jerk.
  EXPECT_NEAR(Feet().y, before, 0.06f);
}

TEST_P(CharacterMotorTest, APushFromAboveMovesHimAsideButNotDown) {
  StandOnFloor();
  _motor->SetExplosionForce({-3, 4, 0}, 10);
  Step({});
  // The push starts 5 away, so its direction is (0.6, -0.8, 0). Of the 10, 6 go sideways, while
  // the 8 downwards must be dropped.
  EXPECT_NEAR(_motor->Movement().velocity.x, 6, 0.1f);
  EXPECT_GT(_motor->Movement().velocity.y, -1);
  EXPECT_NEAR(Feet().y, 0, 0.05f);
}

TEST_P(CharacterMotorTest, APlatformCarriesHimUntilHeIsPutElsewhere) {
  const Ref<Object> platform = Block({0, -0.5f, 0}, {4, 1, 4});
  Block({20, -0.5f, 0}, {4, 1, 4});
  PlaceAt({});
  platform->Move({0, 0, 1});
  Step({});
  EXPECT_NEAR(Feet().z, 1, 0.01f);
  // The platform moves once more, but no step follows before he is placed elsewhere. That movement
  // must not be added to his new place.
  platform->Move({0, 0, 1});
  PlaceAt({20, 0, 0});
  EXPECT_NEAR(Feet().z, 0, 0.01f);
}

TEST_P(CharacterMotorTest, WhatLiesLooseInHisWayIsPushed) {
  StandOnFloor();
  const Ref<RigidBody> crate = Block({0, 0.5f, 1.5f}, Vec3::One())->Add<RigidBody>();
  Walk(Vec3::Forward(), 0.3f);
  // The crate is pushed at 2, not at his own speed of 5.
  EXPECT_NEAR(crate->Velocity().z, 2, 0.1f);
}

class MotorOnPortTest : public CharacterMotorTest {
 protected:
  MotorOnPortTest() {
    Scenes::Load("Port");
    Run(2);
    PlaceAt({0, 0.1f, -32});
  }
};
INSTANTIATE_TEST_SUITE_P(FramesPerSecond, MotorOnPortTest, testing::Values(20, 144), testing::PrintToStringParamName());

// MAP_WALK sets the minutes for a thorough run.
TEST_P(MotorOnPortTest, RandomInputEndsInsideTheMap) {
  const char* wanted = std::getenv("MAP_WALK");
  // One minute is the default. A text without a number counts as 0, and then no walk is made.
  const float seconds = 60 * (wanted == nullptr ? 1 : std::strtof(wanted, nullptr));
  const Box map = Box::FromCorners({-28, -2.1f, -36}, {28, 30, 36});
  // The seed is fixed so that a failing walk can be repeated.
  Random::Seed(5);
  int stuck = 0;
  for (float time = 0; time < seconds;) {
    const float length = Random::Range(0.3f, 3.0f);
    const Vec3 start = Feet();
    Walk(Quat::FromAngles(0, Random::Range(0.0f, 360.0f), 0) * Vec3::Forward(), length, Random::Range(0, 4) == 0);
    time += length;
    ASSERT_TRUE(map.Contains(Feet())) << time << " s: " << Feet().x << " " << Feet().y << " " << Feet().z;
    // Only walks in a row count as stuck, and one that gets 0.05 away starts the count anew. A
    // single walk against a wall is thus no failure.
    stuck = Distance(start, Feet()) < 0.05f ? stuck + 1 : 0;
    ASSERT_LT(stuck, 12) << time << " s: " << Feet().x << " " << Feet().y << " " << Feet().z;
  }
}

TEST_P(MotorOnPortTest, HeWalksToTheOtherSideOnTheWayThatBotsTake) {
  NavigationPath path;
  Navigation::FindPath(Feet(), {0, 0, 32}, path);
  ASSERT_EQ(path.Status(), PathStatus::Complete);
  for (const Vec3& corner : path.Corners()) {
    // The height is left out, so a corner counts as reached by its place on the map alone.
    const auto rest = [&] { return Vec3(corner.x - Feet().x, 0, corner.z - Feet().z); };
    // He gets 20 seconds for each corner at either frame rate, and the check below then tells
    // which corner he missed.
    for (int frame = 0; frame < 20 * GetParam() && rest().Length() > 0.3f; ++frame) {
      Step(rest().Normalised());
    }
    ASSERT_LE(rest().Length(), 0.3f) << corner.x << " " << corner.y << " " << corner.z;
  }
}

}  // namespace
