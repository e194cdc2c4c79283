/*
 * Checks colours, boxes, curves and projections against values that can be worked out by hand. A
 * colour goes through its hex and packed forms and back, a box is queried and then grown, and a
 * curve is changed key by key between evaluations. Projected points are compared with the edges of
 * the visible range, and one is sent back through the inverse.
 */
#include <gtest/gtest.h>

#include "engine/math/Box.h"
#include "engine/math/Colour.h"
#include "engine/math/Curve.h"
#include "engine/math/Projection.h"
#include "engine/reflect/TypeInfo.h"

namespace engine {
namespace {

TEST(Colour, HexAndBytes) {
  const Colour orange = Colour::FromBytes(255, 128, 0, 64);
  EXPECT_EQ(orange.HexRgb(), "FF8000");
  EXPECT_EQ(orange.HexRgba(), "FF800040");
  // Red sits in the lowest byte and alpha in the highest: 40 00 80 FF reads as alpha, blue, green,
  // red.
  EXPECT_EQ(orange.Packed(), 0x400080FFu);
  EXPECT_EQ(Colour::FromPacked(0x400080FF), orange);
  EXPECT_EQ(Colour::FromHex("ff800040"), orange);
  EXPECT_EQ(Colour::FromHex("000000"), Colour::Black());
  EXPECT_EQ((Colour::White() * 3).HexRgb(), "FFFFFF");
  // The last one has a valid length of six, but a number parser that accepts signs would take each
  // "+1" for a byte.
  for (const char* bad : {"", "FF80", "GG0000", "FF80004", "FF80004000", "+1+1+1"}) {
    EXPECT_FALSE(Colour::FromHex(bad)) << bad;
  }
}

TEST(Box, TouchingCounts) {
  Box box = Box::FromCorners({0, 0, 0}, {2, 2, 2});
  EXPECT_TRUE(box.Overlaps(Box::FromCorners({2, 2, 2}, {3, 3, 3})));
  EXPECT_FALSE(box.Overlaps(Box::FromCorners({2.1f, 0, 0}, {3, 3, 3})));
  EXPECT_TRUE(box.Contains({2, 0, 1}));
  // Each axis is clamped by itself: 5 goes to 2, 1 stays, -1 goes to 0.
  EXPECT_EQ(box.ClosestPoint({5, 1, -1}), Vec3(2, 1, 0));
  box.Grow(Vec3(-2, 1, 4));
  EXPECT_EQ(box.Lowest(), Vec3(-2, 0, 0));
  EXPECT_EQ(box.Highest(), Vec3(2, 2, 4));
}

TEST(Curve, PassesThroughItsKeysWithTheirSlopes) {
  Curve curve = Curve::Straight(0, 0, 2, 4);
  EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), 1);
  curve.Add({1, 10, 0, 0});
  EXPECT_EQ(curve.Keys.size(), 3u);
  EXPECT_FLOAT_EQ(curve.Evaluate(1), 10);
  // A key at a time that is already taken replaces the old one, so the count stays at three.
  curve.Add({1, 5, 0, 0});
  EXPECT_EQ(curve.Keys.size(), 3u);
  EXPECT_FLOAT_EQ(curve.Evaluate(1), 5);
  EXPECT_EQ(Curve().Evaluate(1), 0);
}

TEST(Curve, BeyondItsKeys) {
  Curve curve = Curve::Straight(1, 0, 3, 2);
  EXPECT_FLOAT_EQ(curve.Evaluate(0), 0);
  EXPECT_FLOAT_EQ(curve.Evaluate(9), 2);
  // The curve is t - 1 between 1 and 3. Before it, 0.5 is mirrored at 1 to 1.5; after it, 3.5
  // loops back by 2 to 1.5. Both give 0.5.
  curve.Before = CurveEnd::PingPong;
  curve.After = CurveEnd::Loop;
  EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), 0.5f);
  // The last key itself still belongs to the curve; looping it would give 0.
  EXPECT_FLOAT_EQ(curve.Evaluate(3), 2);
  EXPECT_FLOAT_EQ(curve.Evaluate(3.5f), 0.5f);
}

TEST(Curve, TemplatesKnowItsFields) {
  const Curve curve;
  std::vector<std::string> names;
  for (const FieldInfo& field : TypeOf<Curve>().Fields(&curve)) {
    names.push_back(field.Name);
  }
  EXPECT_EQ(names, (std::vector<std::string>{"Keys", "Before", "After"}));
}

TEST(Projection, SeenPointsAreWithinOne) {
  const Projection perspective = Projection::Perspective(90, 2, 1, 100);
  EXPECT_LT(Distance(perspective.Point({0, 0, 1}), {0, 0, -1}), 1e-4f);
  // With 90 degrees the half height equals the depth, 10, and the aspect of 2 makes the half width
  // 20, so this point is the upper right corner.
  EXPECT_LT(Distance(perspective.Point({20, 10, 10}), Vec3(1, 1, perspective.Point({0, 0, 10}).z)), 1e-4f);
  EXPECT_NEAR(perspective.Point({0, 0, 100}).z, 1, 1e-4f);
  // At depth zero there is nothing to divide by, and the answer is the zero vector.
  EXPECT_EQ(perspective.Point({1, 1, 0}), Vec3());
  EXPECT_LT(Distance(Projection::Orthographic(5, 2, 0, 10).Point({10, -5, 5}), {1, -1, 0}), 1e-4f);

  const Matrix eye = Matrix::Pose({1, 2, 3}, Quat::FromAngles(10, 20, 0), {1, 1, 1});
  // The right factor acts first: the world is taken into the space of the eye, then projected.
  const Projection view = perspective * eye.Inverse();
  const Vec3 point = eye.Point({1, 2, 5});
  EXPECT_LT(Distance(view.Point(point), perspective.Point({1, 2, 5})), 1e-4f);
  EXPECT_LT(Distance(view.Inverse().Point(view.Point(point)), point), 1e-2f);
}

}  // namespace
}  // namespace engine
