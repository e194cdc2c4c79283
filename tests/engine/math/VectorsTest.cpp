/*
 * Checks angles, steps towards a goal, turns and projections of vectors. Most goals are compared
 * exactly, since callers can then test for arrival with equality; tolerances appear where
 * trigonometry rounds.
 */
#include "engine/math/Vectors.h"

#include <gtest/gtest.h>

#include "engine/math/Scalars.h"

namespace engine {
namespace {

TEST(Vectors, AnglesBetween) {
  EXPECT_NEAR(AngleBetween(Vec3(1, 0, 0), Vec3(0, 5, 0)), 90, 1e-4f);
  EXPECT_NEAR(AngleBetween(Vec3(1, 0, 0), Vec3(-3, 0, 0)), 180, 1e-4f);
  // A zero vector has no direction, and the angle to it counts as 0.
  EXPECT_EQ(AngleBetween(Vec3(1, 2, 3), Vec3()), 0);
  EXPECT_NEAR(AngleBetween(Vec2(1, 0), Vec2(1, -1)), 45, 1e-4f);
  EXPECT_NEAR(SignedAngle(Vec3::Forward(), Vec3::Right(), Vec3::Up()), 90, 1e-4f);
  EXPECT_NEAR(SignedAngle(Vec3::Right(), Vec3::Forward(), Vec3::Up()), -90, 1e-4f);
}

TEST(Vectors, MovesLandExactlyOnTheGoal) {
  const Vec3 goal(0.1f, 0.7f, -3.3f);
  Vec3 place(5, 5, 5);
  for (int i = 0; i < 200; ++i) {
    // The way is about 10.6 long and 200 steps cover 20, so the later steps also show that it
    // stays on the goal.
    place = MoveTowards(place, goal, 0.1f);
  }
  EXPECT_EQ(place.x, goal.x);
  EXPECT_EQ(place.y, goal.y);
  EXPECT_EQ(place.z, goal.z);
  EXPECT_EQ(MoveTowards(Vec2(0, 0), Vec2(10, 0), 4), Vec2(4, 0));
  EXPECT_EQ(MoveTowards(Vec2(3, 3), Vec2(3, 3), 0), Vec2(3, 3));
}

TEST(Vectors, TurnsKeepOrBlendTheLength) {
  const Vec3 a(2, 0, 0);
  const Vec3 b(0, 4, 0);
  // Direction and length blend separately: half of the right angle, and 3 between 2 and 4.
  EXPECT_EQ(SphericalBlend(a, b, 0.5f), Vec3(1, 1, 0).Normalised() * 3);
  EXPECT_EQ(TurnTowards(a, b, PI / 4, 0), Vec3(1, 1, 0).Normalised() * 2);
  // The third argument limits the turn in radians, the fourth the change of length: the turn is
  // completed, but the length gets from 2 to 3 only.
  EXPECT_EQ(TurnTowards(a, b, 10, 1), Vec3(0, 3, 0));
  EXPECT_EQ(TurnTowards(a, b, 10, 10), b);
  // Opposite directions have no shortest way, yet some way is taken.
  EXPECT_NEAR(AngleBetween(a, TurnTowards(a, -a, 0.5f, 0)), 0.5f * DEGREES, 0.01f);
  EXPECT_NEAR(SphericalBlend(a, -a, 0.5f).Length(), 2, 1e-4f);
}

TEST(Vectors, Parts) {
  EXPECT_EQ(Reflect({1, -1, 0}, {0, 1, 0}), Vec3(1, 1, 0));
  EXPECT_EQ(ProjectOnto({3, 4, 0}, {10, 0, 0}), Vec3(3, 0, 0));
  EXPECT_EQ(ProjectOnPlane({3, 4, 0}, {10, 0, 0}), Vec3(0, 4, 0));
  EXPECT_EQ(ProjectOnPlane({3, 4, 0}, {}), Vec3(3, 4, 0));
  EXPECT_EQ(ClampLength(Vec3(0, 3, 4), 10), Vec3(0, 3, 4));
  EXPECT_EQ(ClampLength(Vec3(0, 3, 4), 1), Vec3(0, 0.6f, 0.8f));
  // Such a short vector gives zero instead of a blown-up direction.
  EXPECT_EQ(Vec3(1e-6f, 0, 0).Normalised().x, 0);
}

}  // namespace
}  // namespace engine
