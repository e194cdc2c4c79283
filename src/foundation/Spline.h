#pragma once

#include <vector>

#include "foundation/CurvedPoint.h"
#include "foundation/ItemMapXML.h"

struct CopterWaypoint;

// A smooth path through points.
class Spline : public ItemMapXML {
 public:
  // On a new object of its own.
  static engine::Ref<Spline> createSpline(const std::vector<CopterWaypoint>& serverWaypointData);

  // The last point leads back to the first one.
  bool IsLoop = false;
  std::vector<CurvedPoint> points;

  // 0 = the first point, 1 = the end.
  engine::Vec3 Sample(float progress) const;

  COMPONENT(Spline, ItemMapXML)
  FIELDS(IsLoop)
};
