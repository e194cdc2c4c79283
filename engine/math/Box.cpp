/*
 * Answers questions about boxes through their lowest and highest corners, which are computed from
 * Centre and Extents at each call. The helpers combine or compare corners axis by axis.
 */
#include "engine/math/Box.h"

#include <algorithm>

namespace engine {

namespace {

Vec3 Lower(const Vec3& a, const Vec3& b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
Vec3 Higher(const Vec3& a, const Vec3& b) {
  return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
bool NoneAbove(const Vec3& a, const Vec3& b) {
  return a.x <= b.x && a.y <= b.y && a.z <= b.z;
}

}  // namespace

void Box::Grow(const Vec3& point) {
  *this = FromCorners(Lower(Lowest(), point), Higher(Highest(), point));
}
void Box::Grow(const Box& other) {
  *this = FromCorners(Lower(Lowest(), other.Lowest()), Higher(Highest(), other.Highest()));
}

bool Box::Contains(const Vec3& point) const {
  return NoneAbove(Lowest(), point) && NoneAbove(point, Highest());
}
bool Box::Overlaps(const Box& other) const {
  // The spans must meet on all three axes; 0..1 and 1..2 meet at 1.
  return NoneAbove(Lowest(), other.Highest()) && NoneAbove(other.Lowest(), Highest());
}

Vec3 Box::ClosestPoint(const Vec3& point) const {
  // Raised to the lowest corner, then cut to the highest: in 0..2, -1 gives 0 and 5 gives 2.
  return Lower(Higher(point, Lowest()), Highest());
}

}  // namespace engine
