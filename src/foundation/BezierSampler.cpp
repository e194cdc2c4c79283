/*
 * Evaluates quadratic and cubic Bezier curves, samples them into lists of points and fits a
 * quadratic curve to a path. Sampling goes through one helper that feeds an evaluator evenly
 * spaced parameters. Fitting goes the other way: it picks the point farthest from the chord and
 * derives the control point from it. Nothing is kept between calls.
 */
#include "foundation/BezierSampler.h"

#include "engine/core/Error.h"
#include "engine/math/Scalars.h"

using engine::Vec3;

Vec3 BezierSampler::cubeBezier3(const Vec3& p0, const Vec3& p1, const Vec3& p3, const Vec3& p4, float t) {
  // The curve as a polynomial in t, with its coefficients worked out first. At t = 0 only p0 is
  // left, at t = 1 the sum a + b + c + p0 comes down to p4.
  const Vec3 a = -p0 + (p1 - p3) * 3 + p4;
  const Vec3 b = (p0 + p3) * 3 - p1 * 6;
  const Vec3 c = (p1 - p0) * 3;
  return ((a * t + b) * t + c) * t + p0;
}
Vec3 BezierSampler::cubeBezier2(const Vec3& p0, const Vec3& p1, const Vec3& t0, float t) {
  // The three weights add up to 1; for t = 0.5 they are 0.25, 0.5 and 0.25.
  const float rest = 1 - t;
  return p0 * (rest * rest) + t0 * (2 * rest * t) + p1 * (t * t);
}

namespace {
template <class Sample>
std::vector<Vec3> Points(int iterations, Sample sample) {
  std::vector<Vec3> points;
  for (int i = 0; i < iterations; ++i) {
    // Four iterations give t = 0, 0.25, 0.5 and 0.75; zero or a negative number gives an empty
    // list.
    points.push_back(sample(static_cast<float>(i) / static_cast<float>(iterations)));
  }
  return points;
}

// The place in the list of the point that lies farthest from its own part of the chord.
std::size_t FarthestFromChord(const std::vector<Vec3>& points) {
  std::size_t best = 0;
  float bestDistance = 0;
  for (std::size_t i = 1; i < points.size(); ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(points.size());
    const float distance = Distance(points[i], engine::Lerp(points.front(), points.back(), part));
    // Of equal distances the earlier point wins, and index 0 remains when no distance is above
    // zero.
    if (distance > bestDistance) {
      best = i;
      bestDistance = distance;
    }
  }
  return best;
}
}  // namespace

std::vector<Vec3> BezierSampler::GetBezier2Points(const Vec3& p0, const Vec3& p1, const Vec3& p2, int iterations) {
  // The order changes here: p1 is the control point, which cubeBezier2 takes after both ends.
  return Points(iterations, [&](float t) { return cubeBezier2(p0, p2, p1, t); });
}
std::vector<Vec3> BezierSampler::GetBezier3Points(const Vec3& p0, const Vec3& p1, const Vec3& p3, const Vec3& p4,
                                                  int iterations) {
  return Points(iterations, [&](float t) { return cubeBezier3(p0, p1, p3, p4, t); });
}

Vec3 BezierSampler::GetHigherVector(const std::vector<Vec3>& points) {
  if (points.empty()) {
    throw engine::OutOfRange("There are no points to choose from");
  }
  return points[FarthestFromChord(points)];
}
Bezier2 BezierSampler::PointsToBezier2(const std::vector<Vec3>& path) {
  if (path.size() < 3) {
    return {};
  }
  // The middle of the curve lies halfway between the chord's middle and the control point.
  const Vec3 top = GetHigherVector(path);
  // With ends (0, 0) and (4, 0) and the top at (2, 3) the control point becomes (2, 6), and the
  // curve at t = 0.5 is back at (2, 3).
  return {path.front(), top * 2 - (path.front() + path.back()) * 0.5f, path.back()};
}
Vec3 BezierSampler::ExpandBy(const Vec3& current, const Vec3& opposite) {
  return {std::max(current.x, opposite.x), std::max(current.y, opposite.y), std::max(current.z, opposite.z)};
}
