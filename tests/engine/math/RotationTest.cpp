/*
 * Checks the rotations and matrices of the engine, and with them its conventions: angles are in
 * degrees, x is right, y is up and z is forward. Most checks turn a vector or a rotation there and
 * back and compare within a small tolerance, since different numbers can stand for the same
 * rotation.
 */
#include "engine/math/Rotation.h"

#include <gtest/gtest.h>

#include "engine/math/Scalars.h"

namespace engine {
namespace {

// Compares by distance and knows nothing of angles: 359.999 and 0 are far apart here, so expected
// angles must be chosen away from that edge or read back exactly wrapped.
void ExpectNear(const Vec3& a, const Vec3& b, float tolerance = 1e-5f) {
  EXPECT_LT(Distance(a, b), tolerance) << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " "
                                       << b.z;
}

TEST(Rotation, DirectionsOfTurns) {
  // Positive yaw turns to the right, positive pitch looks down and positive roll lifts the right
  // side.
  ExpectNear(Quat::FromAngles(0, 90, 0) * Vec3::Forward(), {1, 0, 0});
  ExpectNear(Quat::FromAngles(90, 0, 0) * Vec3::Forward(), {0, -1, 0});
  ExpectNear(Quat::FromAngles(0, 0, 90) * Vec3::Right(), {0, 1, 0});
  // Roll first, then pitch, then yaw.
  ExpectNear(Quat::FromAngles(90, 90, 90) * Vec3::Right(), {1, 0, 0});
  const Vec3 v(1, 2, 3);
  // The rightmost factor acts first, so this product is roll, pitch, yaw.
  const Quat inOrder =
      Quat::AboutAxis(Vec3::Up(), 30) * Quat::AboutAxis(Vec3::Right(), 20) * Quat::AboutAxis(Vec3::Forward(), 10);
  ExpectNear(Quat::FromAngles(20, 30, 10) * v, inOrder * v);
}

TEST(Rotation, AnglesReadBackAsTheSameRotationAndNeverNegative) {
  for (int pitch = -180; pitch <= 360; pitch += 15) {
    for (int yaw = -180; yaw <= 540; yaw += 15) {
      for (int roll = -180; roll <= 360; roll += 45) {
        // The steps of 15 degrees hit a pitch of 90 exactly, where yaw and roll turn about the
        // same axis. The small offsets test the places just beside it.
        for (const float off : {0.0f, 0.001f, -0.3f}) {
          const Quat rotation = Quat::FromAngles(static_cast<float>(pitch) + off, static_cast<float>(yaw) - off,
                                                 static_cast<float>(roll) + off);
          const Vec3 angles = rotation.Angles();
          for (const float angle : {angles.x, angles.y, angles.z}) {
            ASSERT_GE(angle, 0);
            // Adding 360 to a tiny negative angle rounds to 360 in a float, which must still be
            // wrapped to 0.
            ASSERT_LT(angle, 360);
          }
          // Different triples can mean the same rotation, so the rotations are compared and not
          // the angles.
          ASSERT_LT(AngleBetween(rotation, Quat::FromAngles(angles)), 0.001f)
              << pitch << " " << yaw << " " << roll << " " << off;
        }
      }
    }
  }
}

TEST(Rotation, WrittenAnglesReadBackWrapped) {
  struct {
    Vec3 Written, Read;
  } const cases[] = {
      {{0, 0, 0}, {0, 0, 0}},         {{-30, 370, -90}, {330, 10, 270}}, {{90, 30, 0}, {90, 30, 0}},
      {{-90, 200, 0}, {270, 200, 0}}, {{89.9f, 45, 0}, {89.9f, 45, 0}},  {{-1e-6f, -1e-6f, -1e-6f}, {0, 0, 0}},
      {{120, 0, 0}, {60, 180, 180}},
  };
  // A pitch beyond 90 comes back as an equal rotation with a smaller pitch: (120, 0, 0) reads as
  // (60, 180, 180).
  for (const auto& [written, read] : cases) {
    ExpectNear(Quat::FromAngles(written).Angles(), read, 0.002f);
  }
  // With the hint, a pitch beyond 90 keeps its triple too, unless the rotation has moved on.
  const Quat steep = Quat::FromAngles(120, 0, -10);
  ExpectNear(steep.AnglesNear({120, 0, -10}), {120, 0, 350});
  // A difference of 0.01 degrees already counts, so the hint's 10 must not be returned.
  ExpectNear(Quat::FromAngles(0, 10.01f, 0).AnglesNear({0, 10, 0}), {0, 10.01f, 0}, 0.001f);
}

TEST(Rotation, LookAlong) {
  EXPECT_EQ(Quat::LookAlong({}), Quat());
  for (const Vec3& direction : {Vec3(1, 2, 3), Vec3(-4, -1, 0.5f), Vec3(0, 0, -2), Vec3(0, 5, 0), Vec3(0, -1, 0)}) {
    const Quat look = Quat::LookAlong(direction);
    ExpectNear(look * Vec3::Forward(), direction.Normalised());
    // Right stays level and up never points below the horizon, so the look has no roll. This must
    // hold for straight up and down too, where the direction alone leaves the turn open.
    EXPECT_NEAR((look * Vec3::Right()).y, 0, 1e-5f);
    EXPECT_GE((look * Vec3::Up()).y, -1e-5f);
  }
  ExpectNear(Quat::LookAlong({0, 1, 0}, {0, 0, -1}) * Vec3::Up(), {0, 0, -1});
}

TEST(Rotation, BetweenDirections) {
  // The list has opposite directions, for which no single axis is given, nearly equal ones, and
  // lengths other than 1.
  const Vec3 directions[] = {{0, 0, 1}, {0, 0, -1}, {0, 3, 0}, {0, -1, 0}, {1, 2, 3}, {-1, -2, -3}, {1, 2, 3.001f}};
  for (const Vec3& from : directions) {
    for (const Vec3& to : directions) {
      const Quat turn = Quat::Between(from, to);
      ExpectNear(turn * from.Normalised(), to.Normalised());
      // The turn must also be the shortest, without any extra twist about the direction.
      EXPECT_NEAR(AngleBetween(turn, Quat()), AngleBetween(from, to), 0.01f);
    }
  }
}

TEST(Rotation, BlendsGoTheShortWay) {
  const Quat a = Quat::FromAngles(0, 350, 0);
  const Quat b = Quat::FromAngles(0, 30, 0);
  // Flipping all four signs gives the same rotation, but a blend that ignores this would go the
  // long way round.
  const Quat turned(-b.x, -b.y, -b.z, -b.w);
  EXPECT_EQ(b, turned);
  for (const Quat& goal : {b, turned}) {
    // The short way from 350 to 30 is 40 degrees: half of it ends at 10, a step of 15 at 5, and a
    // step of 50 stops at the goal.
    ExpectNear(Lerp(a, goal, 0.5f).Angles(), {0, 10, 0}, 0.001f);
    ExpectNear(TurnTowards(a, goal, 15).Angles(), {0, 5, 0}, 0.001f);
    ExpectNear(TurnTowards(a, goal, 50).Angles(), {0, 30, 0}, 0.001f);
  }
  EXPECT_NEAR(AngleBetween(a, b), 40, 0.001f);
  // The cosine of so small an angle rounds to 1 in a float, so an arccosine of it would give 0.
  EXPECT_NEAR(AngleBetween(Quat(), Quat::FromAngles(0, 0.01f, 0)), 0.01f, 1e-5f);
}

TEST(Matrix, PoseAndInverse) {
  const Matrix pose = Matrix::Pose({1, 2, 3}, Quat::FromAngles(0, 90, 0), {2, 3, 4});
  // Scale comes first, then the turn, then the move: (0, 0, 1) becomes (0, 0, 4), then (4, 0, 0),
  // then (5, 2, 3).
  ExpectNear(pose.Point({0, 0, 1}), {5, 2, 3});
  const Matrix nested = pose * Matrix::Pose({-4, 0, 1}, Quat::FromAngles(20, 40, 60), {0.001f, 1, 5});
  const Vec3 point(0.5f, -2, 7);
  ExpectNear(nested.Inverse().Point(nested.Point(point)), point, 0.01f);
}

TEST(Matrix, InverseOfFlatTransformsLosesOnlyWhatIsFlat) {
  const Quat turned = Quat::FromAngles(10, 20, 30);
  const Vec3 origin(1, 2, 3);
  // The y scale is 0, so the 9 can't be recovered and reads as 0, while 2 / 2 and 4 / 4 still give
  // 1.
  ExpectNear(Matrix::Pose(origin, turned, {2, 0, 4}).Inverse().Point(origin + turned * Vec3(2, 9, 4)), {1, 0, 1});
  ExpectNear(Matrix::Pose(origin, turned, {0, 3, 0}).Inverse().Point(origin + turned * Vec3(2, 3, 4)), {0, 1, 0});
  ExpectNear(Matrix::Pose(origin, turned, {}).Inverse().Point({7, 8, 9}), {});
  // Turned inside a flat parent, no axis is zero, yet the place on the plane is found again.
  const Matrix nested = Matrix::Pose({}, {}, {1, 0, 1}) * Matrix::Pose({}, turned, {1, 1, 1});
  const Vec3 onPlane(3, 0, -2);
  // Many points land on the same place of the plane, so the check is that the one found leads back
  // there.
  ExpectNear(nested.Point(nested.Inverse().Point(onPlane)), onPlane);
}

}  // namespace
}  // namespace engine
