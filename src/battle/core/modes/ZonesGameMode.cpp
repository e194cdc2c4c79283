/*
 * Places control points on the map and finds the one nearest to a position.
 */
#include "battle/core/modes/ZonesGameMode.h"

#include <algorithm>

void ZonesGameMode::SpawnControlPoint(const engine::Vec3& position, float radius) {
  // The first point gets number 1. A failed placing adds nothing, so its number goes to the next.
  if (const PointRef point = ControlPoint::Place(_parent, position, radius, PointsCount() + 1)) {
    _points.push_back(point);
    OnNewPointHasBeenSpawnedEvent(point, PointsCount());
  }
}

std::pair<int, ZonesGameMode::PointRef> ZonesGameMode::GetClosestPoint(const engine::Vec3& position) const {
  const auto nearest = std::ranges::min_element(_points, {}, [&position](const PointRef& point) {
    // Squares keep the order: distances 3 and 4 compare as 9 and 16.
    return (point->Owner().Position() - position).SquaredLength();
  });
  if (nearest == _points.end()) {
    return {-1, nullptr};
  }
  return {static_cast<int>(nearest - _points.begin()), *nearest};
}
