/*
 * Checks curved paths from the bottom up: the Bezier formulas, the points whose tangents move
 * along with them, the spline that joins such points, and the agent that travels on it. Progress
 * runs from 0 to 1 over the whole path and is shared out evenly among the segments, whatever their
 * length. A loop has one segment more than an open path, so the same progress means another place.
 */
#include "foundation/Spline.h"

#include "battle/units/CopterWaypoint.h"
#include "foundation/BezierSampler.h"
#include "foundation/SplineAgent.h"
#include "tests/support/Support.h"

namespace {

using engine::Vec3;
using testing::ElementsAre;

class SplineTest : public test::EngineTest {
 protected:
  // Three points with tangents on the straight lines between them.
  engine::Ref<Spline> Path = Spline::createSpline(
      {{{0, 0, 0}, {0, 0, -1}, {0, 0, 1}}, {{0, 0, 3}, {0, 0, 2}, {1, 0, 3}}, {{3, 0, 3}, {2, 0, 3}, {3, 0, 2}}});
};

TEST_F(SplineTest, AnOpenPathEndsAtItsLastPoint) {
  EXPECT_EQ(Path->Sample(0), Vec3());
  // Two segments take half of the progress each, so 0.25 is the middle of the first, between (0,
  // 0, 0) and (0, 0, 3).
  EXPECT_EQ(Path->Sample(0.25f), Vec3(0, 0, 1.5f));
  EXPECT_EQ(Path->Sample(0.5f), Vec3(0, 0, 3));
  EXPECT_EQ(Path->Sample(1), Vec3(3, 0, 3));
  // A spline without points gives the origin instead of failing.
  EXPECT_EQ(Spline::createSpline({})->Sample(0.5f), Vec3());
}

TEST_F(SplineTest, ALoopLeadsBackToItsFirstPoint) {
  Path->IsLoop = true;
  EXPECT_EQ(Path->Sample(1), Vec3());
  EXPECT_EQ(Path->Sample(0.5f), Vec3(1.5f, 0, 3));
  // With three segments 5/6 is the middle of the closing one. It leaves by the last point's right
  // tangent and arrives by the first point's left one.
  EXPECT_EQ(Path->Sample(5.0f / 6), BezierSampler::cubeBezier3({3, 0, 3}, {3, 0, 2}, {0, 0, -1}, {}, 0.5f));
}

TEST_F(SplineTest, AnAgentTravelsAndLooksAhead) {
  const engine::Ref<SplineAgent> agent = engine::Object::Create()->Add<SplineAgent>();
  // Without a spline the update must simply do nothing.
  agent->UpdateAgent();
  agent->spline = Path;
  agent->sampleSpeedMult = 0.3f;
  agent->UseDirection = true;
  agent->currentProgress = 0.9f;
  const auto update = [&] {
    engine::Time::Test::RunFrame(1, 0);
    agent->UpdateAgent();
  };
  // One second at 0.3 would lead from 0.9 to 1.2; an open path stops at 1.
  update();
  EXPECT_EQ(agent->currentProgress, 1);
  update();
  EXPECT_EQ(agent->CurrentPosition(), Vec3(3, 0, 3));
  EXPECT_NEAR(agent->CurrentRotation().Angles().y, 90, 0.1f);
  // At the end there is nothing ahead to look at, so the agent keeps its last rotation.
  update();
  EXPECT_NEAR(agent->CurrentRotation().Angles().y, 90, 0.1f);

  Path->IsLoop = true;
  agent->currentProgress = 0.9f;
  // The agent takes over the looping from its spline, and 1.2 wraps round to 0.2.
  update();
  EXPECT_TRUE(agent->RepeatProgress);
  EXPECT_NEAR(agent->currentProgress, 0.2f, 1e-5f);
}

TEST_F(SplineTest, BezierCurvesKeepToTheirPoints) {
  const Vec3 a(1, 0, 0);
  const Vec3 b(0, 4, 0);
  const Vec3 c(0, 0, 8);
  EXPECT_EQ(BezierSampler::cubeBezier3(a, b, c, {9, 9, 9}, 0), a);
  EXPECT_EQ(BezierSampler::cubeBezier3(a, b, c, {9, 9, 9}, 1), Vec3(9, 9, 9));
  // The control point comes last here: a quarter of a, a quarter of b and half of c give (0.25, 1,
  // 4).
  EXPECT_EQ(BezierSampler::cubeBezier2(a, b, c, 0.5f), Vec3(0.25f, 1, 4));
  // Here the control point is in the middle, unlike above. Four points are taken at 0, 0.25, 0.5
  // and 0.75, so the end point isn't among them.
  EXPECT_THAT(BezierSampler::GetBezier2Points({}, {1, 0, 0}, {2, 0, 0}, 4),
              ElementsAre(Vec3(), Vec3(0.5f, 0, 0), Vec3(1, 0, 0), Vec3(1.5f, 0, 0)));
  EXPECT_EQ(BezierSampler::GetBezier3Points(a, b, c, a, 3).size(), 3u);

  const std::vector<Vec3> path{{0, 0, 0}, {1, 1, 0}, {2, 5, 0}, {3, 1, 0}, {4, 0, 0}};
  EXPECT_EQ(BezierSampler::GetHigherVector(path), Vec3(2, 5, 0));
  // The curve is made to pass through the highest point at its middle. p1 is the control point,
  // hence the swapped arguments. Two points are too few and give an empty curve.
  const Bezier2 curve = BezierSampler::PointsToBezier2(path);
  EXPECT_EQ(BezierSampler::cubeBezier2(curve.p0, curve.p2, curve.p1, 0.5f), Vec3(2, 5, 0));
  EXPECT_EQ(BezierSampler::PointsToBezier2({a, b}).p2, Vec3());
}

TEST_F(SplineTest, TangentsFollowTheirPoint) {
  std::vector<CurvedPoint> points{CurvedPoint(Vec3())};
  EXPECT_EQ(points[0].leftTangent.position(), Vec3(-0.5f, 0, 0));
  // A copy must move its own tangents and leave those of the original alone, so the link between
  // position and tangents can't simply be copied along.
  points.push_back(points[0]);
  points[1].position.SetPosition({1, 0, 0});
  EXPECT_EQ(points[1].leftTangent.position(), Vec3(0.5f, 0, 0));
  EXPECT_EQ(points[1].rightTangent.position(), Vec3(1.5f, 0, 0));
  EXPECT_EQ(points[0].rightTangent.position(), Vec3(0.5f, 0, 0));

  // Tangents given explicitly stay where they are when the point moves.
  CurvedPoint fixed({}, {-1, 0, 0}, {1, 0, 0});
  fixed.position.SetPosition({5, 0, 0});
  EXPECT_EQ(fixed.leftTangent.position(), Vec3(-1, 0, 0));
}

}  // namespace
