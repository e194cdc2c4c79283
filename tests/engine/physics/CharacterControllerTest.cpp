/*
 * Walks a character through small scenes of blocks, ramps and stairs and checks where its feet
 * end, whether it is grounded and what it touched. The first suite runs each scene at three frame
 * rates, so a result that depends on the length of a step shows up as a failure at one of them.
 * Its scenes are built first, then the walker is stepped once per frame with a wanted velocity,
 * and tolerances take up what differs between rates. The second suite has no rate: it mostly moves
 * the controller directly and looks at single contacts, layers and overlaps.
 */
#include <cmath>

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "tests/engine/physics/Blocks.h"
#include "tests/support/Support.h"
#include "tests/support/Walker.h"

using namespace engine;
using test::Block;
using test::Floor;
using test::Walker;

// At several lengths of a frame.
class CharacterControllerTest : public test::EngineTest, public testing::WithParamInterface<int> {
 protected:
  // Seconds per step: the rates 20, 60 and 250 give 0.05, about 0.0167 and 0.004.
  const float _frame = 1.0f / static_cast<float>(GetParam());
  // Metres per second, so a step covers 0.25 m at 20 frames per second but 0.02 m at 250.
  const float _speed = 5;

  // Rises along z from the floor at z = 0.
  static void Ramp(float degrees, bool mesh, float length = 12) {
    // The length is measured along the slope, not along the floor: 12 m at 30 degrees rise 6 m and
    // run about 10.4 m.
    const float radians = degrees * 3.14159265f / 180;
    if (mesh) {
      const Vec3 size(6, length * std::sin(radians), length * std::cos(radians));
      const Ref<Object> object = Object::Create("Wedge");
      // Half the size up and forward, so that the wedge's low edge lies at y = 0, z = 0, as that
      // of the box does.
      object->SetPosition({0, size.y / 2, size.z / 2});
      object->Add<MeshRenderer>()->SetShape(Shape::Wedge, size);
      object->Add<ShapeCollider>();
    } else {
      // A negative pitch lifts the far end. The block is 2 thick, and its centre lies 1 below the
      // slope and half the length along it, all in tilted axes, so the near edge of its top passes
      // through the origin.
      const Quat tilt = Quat::FromAngles(-degrees, 0, 0);
      Block(tilt * Vec3(0, -1, length / 2), {6, 2, length}, tilt);
    }
  }
  // Each stair is a column standing on the floor. Stair i spans z from i * depth to (i + 1) *
  // depth and its top is at (i + 1) * rise, so the first one already stands one rise above the
  // floor.
  static void Stairs(int count, float rise, float depth) {
    for (int i = 0; i < count; ++i) {
      const float height = rise * static_cast<float>(i + 1);
      Block({0, height / 2, depth * (static_cast<float>(i) + 0.5f)}, {4, height, depth});
    }
  }
};
// The rate becomes part of the test's name, such as Rate20. Names must differ, and GoogleTest
// takes no spaces or punctuation in them.
INSTANTIATE_TEST_SUITE_P(At, CharacterControllerTest, testing::Values(20, 60, 250),
                         [](const auto& info) { return "Rate" + std::to_string(info.param); });

TEST_P(CharacterControllerTest, StandsStillOnTheGround) {
  Floor();
  Walker walker({3, 0.5f, 2});
  // Half a metre up and not grounded, so that it has to fall and land before the resting place is
  // taken.
  walker.Grounded = false;
  for (float time = 0; time < 1; time += _frame) {
    walker.Step({}, _frame);
  }
  const Vec3 place = walker.Feet();
  EXPECT_NEAR(place.y, 0, 0.02f);
  // Counted in steps and not in seconds, as creeping adds up per step. All 500 together may shift
  // it by less than a millimetre.
  for (int i = 0; i < 500; ++i) {
    walker.Step({}, _frame);
    ASSERT_TRUE(walker.Grounded);
  }
  EXPECT_LT(Distance(place, walker.Feet()), 1e-3f);
}

TEST_P(CharacterControllerTest, ClimbsAndDescendsStairsAtFullPace) {
  Floor();
  Stairs(10, 0.25f, 0.3f);
  // The stairs end at z = 10 * 0.3 = 3 and y = 10 * 0.25 = 2.5. This landing goes on from there at
  // the same height, up to z = 13.
  Block({0, 1.25f, 3 + 5}, {4, 2.5f, 10});
  Walker walker({0, 0, -2});
  float highest = 0;
  // 1.6 s at 5 m/s are 8 m, from z = -2 over all the stairs to about z = 6 on the landing. The
  // second loop walks the same way back.
  for (float time = 0; time < 1.6f; time += _frame) {
    const float before = walker.Feet().z;
    walker.Step({0, 0, _speed}, _frame);
    EXPECT_TRUE(walker.Grounded);
    // Each single frame must make half its way or more, 0.125 of 0.25 m at 20 frames per second. A
    // stop at one stair would vanish in an average over the whole walk.
    EXPECT_GT(walker.Feet().z - before, _speed * _frame * 0.5f) << "held up at z = " << before;
    EXPECT_GT(walker.Feet().y, highest - 0.02f);
    highest = std::max(highest, walker.Feet().y);
  }
  EXPECT_NEAR(walker.Feet().y, 2.5f, 0.02f);
  for (float time = 0; time < 1.6f; time += _frame) {
    const float before = walker.Feet().y;
    walker.Step({0, 0, -_speed}, _frame);
    EXPECT_TRUE(walker.Grounded);
    // Going down, a frame may not lift it by more than 2 cm, as a hop at an edge would.
    EXPECT_LT(walker.Feet().y, before + 0.02f);
  }
  EXPECT_NEAR(walker.Feet().y, 0, 0.02f);
}

TEST_P(CharacterControllerTest, AStepTooHighIsAWall) {
  Floor();
  // The front is at z = 1 and 0.4 high, against the 0.25 of the stairs that are climbed.
  Block({0, 0.2f, 2}, {4, 0.4f, 2});
  Walker walker({0, 0, 0});
  for (float time = 0; time < 1; time += _frame) {
    walker.Step({0, 0, _speed}, _frame);
  }
  EXPECT_NEAR(walker.Feet().y, 0, 0.02f);
  // The front at z = 1 less the walker's radius of 0.3. Unhindered it would have come to z = 5.
  EXPECT_NEAR(walker.Feet().z, 0.7f, 0.05f);
}

TEST_P(CharacterControllerTest, ClimbsSlopesUpToTheLimit) {
  for (const bool mesh : {false, true}) {
    // 45 degrees is the steepest that must be climbed. 50 lies close above it, to show that the
    // limit is sharp.
    for (const float degrees : {15.0f, 35.0f, 45.0f, 50.0f, 60.0f, 80.0f}) {
      SCOPED_TRACE(std::to_string(degrees) + (mesh ? " wedge" : " box"));
      Floor();
      Ramp(degrees, mesh);
      Walker walker({0, 0, -1});
      bool grounded = true;
      for (float time = 0; time < 1; time += _frame) {
        walker.Step({0, 0, _speed}, _frame);
        // Gathers over every frame both up and down, so one frame in the air fails the case at the
        // end.
        grounded = grounded && walker.Grounded;
      }
      const float rise = std::tan(degrees * 3.14159265f / 180);
      if (degrees <= 45) {
        // The pace holds along the floor and not along the slope: from z = -1 one second leads to
        // z = 4 at any angle that is climbed. At 45 degrees the feet are then about 4 m up.
        EXPECT_NEAR(walker.Feet().z, 4, 0.3f);
        EXPECT_NEAR(walker.Feet().y, walker.Feet().z * rise, 0.25f);
        EXPECT_TRUE(grounded);
      } else {
        // Too steep counts as a wall, so it stays at the foot of the slope instead of creeping up.
        EXPECT_LT(walker.Feet().y, 0.1f);
      }
      // And down again without leaving the ground.
      for (float time = 0; time < 1; time += _frame) {
        walker.Step({0, 0, -_speed}, _frame);
        grounded = grounded && walker.Grounded;
      }
      EXPECT_NEAR(walker.Feet().y, 0, 0.02f);
      EXPECT_TRUE(grounded);
      // Clears the floor and the ramp away, or the next angle would be walked on top of this one.
      for (Object* root : AllRoots()) {
        DestroyNow(Ref<Object>(root));
      }
    }
  }
}

TEST_P(CharacterControllerTest, SlidesAlongWallsAndStopsInCorners) {
  Floor();
  Block({3, 1, 0}, {1, 4, 40});
  Walker walker({2, 0, -5});
  for (float time = 0; time < 1; time += _frame) {
    // 0.7 is about the cosine of 45 degrees, so it heads slantwise into the wall with 3.5 m/s
    // along each axis.
    walker.Step({_speed * 0.7f, 0, _speed * 0.7f}, _frame);
  }
  // The wall's face is at x = 3 - 0.5 = 2.5, and the radius of 0.3 leaves 2.2. Along z it keeps
  // its full 3.5 m, from -5 to -1.5.
  EXPECT_NEAR(walker.Feet().x, 2.2f, 0.03f);
  EXPECT_NEAR(walker.Feet().z, -5 + _speed * 0.7f, 0.2f);
  EXPECT_TRUE(Has(walker.Flags, CollisionFlags::Sides));

  // Square, pointed and blunt corners.
  for (const float turn : {0.0f, 30.0f, -40.0f}) {
    // Closes the way along the wall. Turned about y, it meets the wall at a right, a sharp or a
    // wide angle.
    const Ref<Object> end = Block({0, 1, 8}, {30, 4, 1}, Quat::FromAngles(0, turn, 0))->Owner();
    for (float time = 0; time < 4; time += _frame) {
      walker.Step({_speed * 0.7f, 0, _speed * 0.7f}, _frame);
    }
    const Vec3 place = walker.Feet();
    // It still pushes into the corner for 20 steps. Trembling between the two faces would show as
    // a distance here.
    for (int i = 0; i < 20; ++i) {
      walker.Step({_speed * 0.7f, 0, _speed * 0.7f}, _frame);
    }
    EXPECT_LT(Distance(place, walker.Feet()), 0.01f);
    EXPECT_LT(place.x, 2.21f);
    EXPECT_NEAR(place.y, 0, 0.02f);
    // The old end goes before the walker is set back, so that each corner is entered from the same
    // place with one end wall standing.
    DestroyNow(end);
    walker.Object->SetPosition({0, 0, 0});
  }
}

TEST_P(CharacterControllerTest, FitsUnderLowCeilingsAndDoors) {
  Floor();
  // Higher by less than a step.
  Block({0, 2.9f, 3}, {4, 2, 2});
  // The ceiling's underside is at 2.9 - 1 = 1.9, over z = 2 to 4. This stair reaches to z = 3 and
  // leaves 1.86 under the first half, so stepping up must not press the head into the ceiling.
  Stairs(1, 0.04f, 3);
  Walker walker({0, 0, -1});
  for (float time = 0; time < 1.6f; time += _frame) {
    walker.Step({0, 0, _speed}, _frame);
    ASSERT_GT(walker.Feet().y, -0.01f);
    ASSERT_LT(walker.Feet().y, 0.1f);
  }
  EXPECT_NEAR(walker.Feet().z, 7, 0.4f);
  // Too low by a little.
  Block({0, 2.7f, 12}, {4, 2, 2});
  for (float time = 0; time < 2; time += _frame) {
    walker.Step({0, 0, _speed}, _frame);
  }
  EXPECT_LT(walker.Feet().z, 11);
  EXPECT_NEAR(walker.Feet().y, 0, 0.02f);
  // Where a slope runs into a ceiling.
  Ramp(30, true);
  // The underside is at 3, and the earlier blocks still stand. Feet at 1.3 would leave 1.7 m,
  // which was too low for it just above.
  Block({0, 3.5f, 4}, {20, 1, 20});
  walker.Object->SetPosition({0, 0, -2});
  for (float time = 0; time < 2; time += _frame) {
    walker.Step({1, 0, _speed}, _frame);
    ASSERT_GT(walker.Feet().y, -0.01f);
    ASSERT_LT(walker.Feet().y, 1.3f);
  }
}

TEST_P(CharacterControllerTest, JumpsFallsAndLands) {
  Floor();
  // The top is at 1, too high to step onto, so it is reached by the jump of 1.1 or not at all.
  // After half a second the walker is at z = 2.5, over the block's 1 to 3.
  Block({0, 0.5f, 2}, {4, 1, 2});
  Walker walker({0, 0, 0});
  walker.Jump(1.1f);
  float highest = 0;
  for (float time = 0; time < 0.5f; time += _frame) {
    walker.Step({0, 0, _speed}, _frame);
    highest = std::max(highest, walker.Feet().y);
  }
  EXPECT_GT(highest, 1);
  EXPECT_NEAR(walker.Feet().y, 1, 0.02f);
  EXPECT_TRUE(walker.Grounded);
  for (float time = 0; time < 1; time += _frame) {
    walker.Step({0, 0, _speed}, _frame);
  }
  EXPECT_NEAR(walker.Feet().y, 0, 0.02f);

  // Down a shaft along its walls, from high up, at full speed.
  Walker faller({-20, 40, 0});
  // The near face is at x = -18.7 - 1 = -19.7, just the radius away from the faller, and reaches
  // from y = -1 to 41, above the start.
  Block({-18.7f, 20, 0}, {2, 42, 4});
  faller.Grounded = false;
  int held = 0;
  for (float time = 0; time < 5; time += _frame) {
    const float before = faller.Feet().y;
    faller.Step({_speed, 0, 0}, _frame);
    // Counts the frames above 1 m in which it fell by less than 0.1 mm, that is, was caught by the
    // wall it presses against.
    held += before > 1 && before - faller.Feet().y < 1e-4f ? 1 : 0;
  }
  EXPECT_EQ(held, 0);
  EXPECT_NEAR(faller.Feet().y, 0, 0.02f);
}

// Between two blocks, and between two slopes on which it could not stand.
TEST_P(CharacterControllerTest, StandsWhereItIsWedged) {
  Floor();
  // Upright blocks first, then leaning ones 20 m further on, out of reach of the first pair.
  for (const auto& [x, lean] : {std::pair(0.0f, 0.0f), {20.0f, 8.0f}}) {
    SCOPED_TRACE(lean);
    // Each inner face is 1.29 - 1 = 0.29 from the middle, a gap of 0.58 for a walker 0.6 wide.
    // With a lean of 8 degrees the tops tip apart, and it sinks into a V whose sides are 82
    // degrees steep.
    Block({x - 1.29f, 1, 0}, {2, 2, 4}, Quat::FromAngles(0, 0, lean));
    Block({x + 1.29f, 1, 0}, {2, 2, 4}, Quat::FromAngles(0, 0, -lean));
    Walker walker({x, 3, 0});
    walker.Grounded = false;
    for (float time = 0; time < 1; time += _frame) {
      walker.Step({}, _frame);
    }
    EXPECT_GT(walker.Feet().y, lean == 0 ? 1.5f : 0.9f);
    EXPECT_TRUE(walker.Grounded);
    // It has to be able to leave: the jump lifts it out, and 1.5 m to the side it comes down on a
    // block's top at about 2.
    walker.Jump(1.1f);
    for (float time = 0; time < 1; time += _frame) {
      walker.Step({1.5f, 0, 0}, _frame);
    }
    EXPECT_NEAR(walker.Feet().y, 2, 0.05f);
  }
}

TEST_P(CharacterControllerTest, RidesAndIsPushedByPlatforms) {
  Floor();
  // Its top is at -0.4 + 0.5 = 0.1, where the walker starts.
  const Ref<Object> lift = Block({0, -0.4f, 0}, {3, 1, 3})->Owner();
  Walker walker({0, 0.1f, 0});
  for (float time = 0; time < 2; time += _frame) {
    // The lift moves before the walker does, so each step has to make up for a floor that has
    // already risen into the feet or sunk away from them.
    lift->Move({0, 1.5f * _frame, 0});
    walker.Step({}, _frame);
    ASSERT_TRUE(walker.Grounded);
    ASSERT_NEAR(walker.Feet().y, lift->Position().y + 0.5f, 0.03f);
  }
  for (float time = 0; time < 2; time += _frame) {
    lift->Move({0, -1.5f * _frame, 0});
    walker.Step({}, _frame);
    ASSERT_TRUE(walker.Grounded);
    // Where the lift's top sinks below the floor, the floor at 0 carries the walker.
    ASSERT_NEAR(walker.Feet().y, std::max(0.0f, lift->Position().y + 0.5f), 0.03f);
  }
  // A wall that comes along.
  const Ref<Object> wall = Block({-2, 1, 0}, {1, 2, 4})->Owner();
  for (float time = 0; time < 2; time += _frame) {
    wall->Move({2 * _frame, 0, 0});
    walker.Step({}, _frame);
  }
  // Half the wall's thickness, 0.5, and the radius, 0.3. The wall ends at about x = 2, so the
  // walker has been pushed past the lift's edge at 1.5.
  EXPECT_NEAR(walker.Feet().x, wall->Position().x + 0.8f, 0.05f);
  // Wide enough for both the lift's top at 0.1 and the floor at 0.
  EXPECT_NEAR(walker.Feet().y, 0.1f, 0.12f);
}

// Through a heap of tilted boxes, wedges, balls and pillars between walls.
TEST_P(CharacterControllerTest, NeverLeavesAClutteredRoom) {
  Floor();
  for (const float side : {-1.0f, 1.0f}) {
    // The inner faces are at 10.5 - 0.5 = 10, so the walker's middle can reach 9.7. The limit of
    // 9.75 below leaves 5 cm.
    Block({side * 10.5f, 5, 0}, {1, 12, 22});
    Block({0, 5, side * 10.5f}, {22, 12, 1});
  }
  // Seeded by the rate: each rate has its own room, and a failure can be repeated.
  Random::Generator random(static_cast<std::uint64_t>(GetParam()));
  const auto number = [&](double low, double high) { return static_cast<float>(low + (high - low) * random.Double()); };
  for (int i = 0; i < 70; ++i) {
    const Vec3 place(number(-10, 10), number(-0.5, 1), number(-10, 10));
    const Vec3 size(number(0.2, 3), number(0.2, 2), number(0.2, 3));
    const Quat turn = Quat::FromAngles(i % 3 == 0 ? number(-40, 40) : 0, number(0, 360), 0);
    if (i % 4 == 3) {
      const Ref<Object> object = Object::Create("Shape");
      object->SetPose(place, turn);
      constexpr Shape SHAPES[] = {Shape::Wedge, Shape::Cylinder, Shape::Sphere};
      // Every fourth thing is no plain box, and i / 4 % 3 takes these in turn: 3 is a wedge, 7 a
      // cylinder, 11 a sphere, 15 a wedge again.
      object->Add<MeshRenderer>()->SetShape(SHAPES[i / 4 % 3], Vec3::One() * size.x);
      object->Add<ShapeCollider>();
    } else {
      Block(place, size, turn);
    }
  }
  Walker walker({0, 4, 0});
  walker.Grounded = false;
  Vec3 way;
  float travelled = 0;
  for (int i = 0; i < 12000; ++i) {
    // A new direction every 40 steps, and at every fifth of these a jump if it stands.
    if (i % 40 == 0) {
      way = Quat::FromAngles(0, number(0, 360), 0) * Vec3(0, 0, _speed);
      if (walker.Grounded && i % 200 == 0) {
        walker.Jump(1.1f);
      }
    }
    const Vec3 before = walker.Feet();
    walker.Step(way, _frame);
    const Vec3 feet = walker.Feet();
    travelled += Distance(before, feet);
    ASSERT_GT(feet.y, -0.02f) << "after " << i << " at " << before.x << " " << before.y << " " << before.z;
    ASSERT_LT(std::max(std::abs(feet.x), std::abs(feet.z)), 9.75f) << i;
    ASSERT_LT(feet.y, 6) << i;
  }
  // Without this a walker stuck at its start would pass. At 20 frames per second it has to cover
  // 1200 m.
  EXPECT_GT(travelled, 12000 * _speed * _frame * 0.4f);
}

class ControllerContactTest : public test::EngineTest {};

TEST_F(ControllerContactTest, ContactsBearTheDirectionOfTheirPassAndDownComesLast) {
  const Ref<BoxCollider> floor = Floor();
  const Ref<BoxCollider> wall = Block({1, 1, 0}, {1, 2, 4});
  const Ref<BoxCollider> ceiling = Block({0, 2.4f, 0}, {1, 1, 1});
  Walker walker({0, 0, 0});
  // The wall's face at x = 0.5 stops it after 0.2 of the 0.4 m. The sideways pass runs before the
  // one downwards, so the wall comes first and the floor last.
  walker.Controller->Move({0.4f, -0.3f, 0});
  ASSERT_EQ(walker.Contacts().size(), 2u);
  EXPECT_EQ(walker.Contacts()[0].Collider, wall);
  EXPECT_EQ(walker.Contacts()[0].Direction, Vec3(1, 0, 0));
  EXPECT_EQ(walker.Contacts()[0].Normal, Vec3(-1, 0, 0));
  EXPECT_EQ(walker.Contacts()[1].Collider, floor);
  EXPECT_EQ(walker.Contacts()[1].Direction, Vec3(0, -1, 0));
  EXPECT_NEAR(walker.Contacts()[1].Point.y, 0, 1e-3f);

  walker.Step({}, 0.02f);
  // Upwards the order turns round: the ceiling, its underside at 1.9, is met before the wall.
  EXPECT_EQ(walker.Controller->Move({0.4f, 0.5f, 0}), CollisionFlags::Above | CollisionFlags::Sides);
  ASSERT_EQ(walker.Contacts().size(), 3u);
  EXPECT_EQ(walker.Contacts()[1].Collider, ceiling);
  EXPECT_EQ(walker.Contacts()[1].Direction, Vec3(0, 1, 0));
  EXPECT_EQ(walker.Contacts()[2].Direction, Vec3(1, 0, 0));
}

TEST_F(ControllerContactTest, WhatItMeetsIsDecidedByLayersAndTriggers) {
  Physics::SetCollides(9, 0);
  Floor();
  // Everything up to z = 4 must let the walker through, each for a reason of its own: its layer,
  // being a trigger, being ignored by this controller. The block made a child of the walker must
  // not hold it either.
  Block({0, 1, 2}, {4, 2, 0.2f})->Owner().SetLayer(9);
  Block({0, 1, 3}, {4, 2, 0.2f})->SetIsTrigger(true);
  const Ref<BoxCollider> ignored = Block({0, 1, 4}, {4, 2, 0.2f});
  Walker walker({0, 0, 0});
  walker.Controller->IgnoreCollision(ignored);
  Block({0, 1, 0}, {1, 1, 1})->Owner().SetParent(walker.Object);
  Block({0, 1, 6}, {4, 2, 0.2f});
  walker.Controller->Move({0, 0, 20});
  // The first block that counts has its face at 6 - 0.1 = 5.9, less the radius of 0.3. One move of
  // 20 m must not jump over a block 0.2 thick.
  EXPECT_NEAR(walker.Feet().z, 5.6f, 0.02f);
  // Its capsule is a collider as others are.
  EXPECT_EQ(Physics::Raycast({0, 0.2f, 4.5f}, {0, 0, 1}).Collider, walker.Controller);
  walker.Controller->SetEnabled(false);
  walker.Controller->Move({0, 0, -20});
  EXPECT_NEAR(walker.Feet().z, 5.6f, 0.02f);
  walker.Controller->SetEnabled(true);
  // One component that is no number voids the whole move, so z stays as well.
  walker.Controller->Move({0, std::nanf(""), -20});
  EXPECT_NEAR(walker.Feet().z, 5.6f, 0.02f);
}

TEST_F(ControllerContactTest, NobodyIsPushedThroughAWall) {
  test::Floor();
  // The face is at x = 0.72 - 0.2 = 0.52, which leaves 2 cm beside a player of radius 0.5.
  test::Block({0.72f, 2, 0}, {0.4f, 4, 10});
  test::Walker player({0, 0.01f, 0}, 1.8f, 0.5f);
  // Stands almost in the same place and takes no steps, so the player alone must get out, and the
  // shortest way leads into the wall.
  const test::Walker intruder({-0.05f, 0.01f, 0}, 1.8f, 0.5f);
  for (int i = 0; i < 20; ++i) {
    player.Step({}, 0.02f);
    ASSERT_LT(player.Feet().x, 0.03f);
  }
  for (int i = 0; i < 50; ++i) {
    player.Step({0, 0, 3}, 0.02f);
  }
  EXPECT_GT(player.Feet().z, 2) << "and he isn't stuck between the two";
}
