/*
 * Builds a spline from waypoints and finds places on it. Sample spreads the progress evenly over
 * the segments between neighbouring points, whatever their length, and hands the two ends and
 * their facing tangents to the Bezier sampler.
 */
#include "foundation/Spline.h"

#include "battle/units/CopterWaypoint.h"
#include "engine/math/Scalars.h"
#include "foundation/BezierSampler.h"

REGISTER(Spline)

engine::Ref<Spline> Spline::createSpline(const std::vector<CopterWaypoint>& serverWaypointData) {
  const engine::Ref<Spline> spline = engine::Object::Create("Spline")->Add<Spline>();
  for (const CopterWaypoint& waypoint : serverWaypointData) {
    CurvedPoint point(waypoint.Position, waypoint.LeftTangent, waypoint.RightTangent);
    point.position.localPosition = waypoint.Position;
    point.leftTangent.localPosition = waypoint.LeftTangent;
    point.rightTangent.localPosition = waypoint.RightTangent;
    spline->points.push_back(std::move(point));
  }
  return spline;
}

engine::Vec3 Spline::Sample(float progress) const {
  const int count = static_cast<int>(points.size());
  if (count < 1) {
    return {};
  }
  // The whole part picks the segment, the fraction the place in it. Four open points at 0.5 give
  // 1.5, halfway from point 1 to point 2; looped they give 2, the start of the segment from 2 to
  // 3.
  const float place = static_cast<float>(IsLoop ? count : count - 1) * progress;
  const auto point = [&](int index) -> const CurvedPoint& {
    const int wrapped = IsLoop ? (index % count + count) % count : std::clamp(index, 0, count - 1);
    return points[static_cast<std::size_t>(wrapped)];
  };
  const CurvedPoint& from = point(engine::FloorToInt(place));
  const CurvedPoint& to = point(engine::FloorToInt(place) + 1);
  return BezierSampler::cubeBezier3(from.position.localPosition, from.rightTangent.localPosition,
                                    to.leftTangent.localPosition, to.position.localPosition, std::fmod(place, 1.0f));
}
