#pragma once

#include <vector>

#include "engine/math/Vectors.h"

struct Bezier2 {
  engine::Vec3 p0;
  engine::Vec3 p1;  // control point
  engine::Vec3 p2;
};

// Points of smooth curves.
class BezierSampler {
 public:
  // From p0 to p4 with the control points p1 and p3.
  static engine::Vec3 cubeBezier3(const engine::Vec3& p0, const engine::Vec3& p1, const engine::Vec3& p3,
                                  const engine::Vec3& p4, float t);
  // From p0 to p1 with the control point t0.
  static engine::Vec3 cubeBezier2(const engine::Vec3& p0, const engine::Vec3& p1, const engine::Vec3& t0, float t);
  // So many points from the start on; the end is not among them.
  static std::vector<engine::Vec3> GetBezier2Points(const engine::Vec3& p0, const engine::Vec3& p1,
                                                    const engine::Vec3& p2, int iterations);
  static std::vector<engine::Vec3> GetBezier3Points(const engine::Vec3& p0, const engine::Vec3& p1,
                                                    const engine::Vec3& p3, const engine::Vec3& p4, int iterations);
  // The point farthest from the straight line between the ends.
  static engine::Vec3 GetHigherVector(const std::vector<engine::Vec3>& points);
  // The curve that passes through the ends and the farthest point; all zero for less than three points.
  static Bezier2 PointsToBezier2(const std::vector<engine::Vec3>& path);
  // The larger one of each component.
  static engine::Vec3 ExpandBy(const engine::Vec3& current, const engine::Vec3& opposite);
};
