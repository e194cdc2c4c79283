/*
 * Keeps a spline point and its two tangents together by moving the tangents whenever the point
 * reports a change. The link is a callback in position that captures this, so it belongs to one
 * object and copying has to set it up anew.
 */
#include "foundation/CurvedPoint.h"

using engine::Vec3;

CurvedPoint::CurvedPoint(const Vec3& place) {
  position.SetPosition(place);
  UpdateTangentSnapIfNeeded();
  leftTangent.SetPosition(place - Vec3(0.5f, 0, 0));
  rightTangent.SetPosition(place + Vec3(0.5f, 0, 0));
}
CurvedPoint::CurvedPoint(const Vec3& place, const Vec3& left, const Vec3& right) {
  position.SetPosition(place);
  leftTangent.SetPosition(left);
  rightTangent.SetPosition(right);
}
CurvedPoint::CurvedPoint(const CurvedPoint& other) {
  *this = other;
}
CurvedPoint& CurvedPoint::operator=(const CurvedPoint& other) {
  position = other.position;
  leftTangent = other.leftTangent;
  rightTangent = other.rightTangent;
  _snaps = other._snaps;
  if (_snaps) {
    // The copy's own tangents follow it.
    position.OnChangePosition = nullptr;
    // Binds only when the callback is empty, so the reset has to come first. A callback taken over
    // from the other point would move that point's tangents.
    UpdateTangentSnapIfNeeded();
  }
  return *this;
}

void CurvedPoint::UpdateTangentSnapIfNeeded() {
  if (!position.OnChangePosition) {
    _snaps = true;
    position.OnChangePosition = [this](const Vec3& from, const Vec3& to) { OnChangePosition(from, to); };
  }
}
void CurvedPoint::OnChangePosition(const Vec3& oldPosition, const Vec3& newPosition) {
  // A move from x = 1 to x = 4 shifts tangents at 0.5 and 1.5 to 3.5 and 4.5.
  const Vec3 step = newPosition - oldPosition;
  leftTangent.SetPosition(leftTangent.position() + step);
  rightTangent.SetPosition(rightTangent.position() + step);
}
