#pragma once

#include "foundation/LocalWorldPosition.h"

// One point of a spline with its tangents.
class CurvedPoint {
 public:
  CurvedPoint() = default;
  // The tangents lie half a unit to both sides and follow the point.
  explicit CurvedPoint(const engine::Vec3& place);
  // The tangents stay where they are.
  CurvedPoint(const engine::Vec3& place, const engine::Vec3& left, const engine::Vec3& right);
  CurvedPoint(const CurvedPoint& other);
  CurvedPoint& operator=(const CurvedPoint& other);

  LocalWorldPosition position;
  LocalWorldPosition leftTangent;
  LocalWorldPosition rightTangent;

  // Lets the tangents follow when nobody else listens to the point.
  void UpdateTangentSnapIfNeeded();
  void OnChangePosition(const engine::Vec3& oldPosition, const engine::Vec3& newPosition);

 private:
  bool _snaps = false;
};
