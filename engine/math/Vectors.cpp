/*
 * Vector geometry: angles, reflection, projection, and limited or blended steps between vectors.
 * SphericalBlend and TurnTowards handle direction and length apart and share Turned for the
 * direction. Normalised gives exactly zero for very short vectors, which is why a squared length
 * of 0 serves as the test for "no direction". Measured angles are degrees, while Turned and
 * TurnTowards take radians.
 */
#include "engine/math/Vectors.h"

#include <algorithm>

#include "engine/math/Scalars.h"

namespace engine {

namespace {

// A unit vector square to this one.
Vec3 AnyNormal(const Vec3& v) {
  const Vec3 level = Cross(Vec3::Up(), v).Normalised();
  // The cross product vanishes when v is vertical, and then Right is square to it.
  return level.SquaredLength() > 0 ? level : Vec3::Right();
}

// The direction a turned towards the direction b by this many radians; both have length 1.
Vec3 Turned(const Vec3& a, const Vec3& b, float radians) {
  const Vec3 aside = ProjectOnPlane(b, a).Normalised();
  // Parallel or opposite directions span no plane, so any normal serves: from forward to backward
  // the turn goes by way of the right.
  const Vec3 normal = aside.SquaredLength() > 0 ? aside : AnyNormal(a);
  return (a * std::cos(radians) + normal * std::sin(radians)).Normalised();
}

template <class V>
V Moved(const V& from, const V& to, float step) {
  const V way = to - from;
  const float distance = way.Length();
  // Testing for 0 first avoids dividing by it. A negative step moves away from the goal.
  return distance == 0 || (step >= 0 && distance <= step) ? to : from + way / distance * step;
}

template <class V>
V Clamped(const V& v, float longest) {
  const float length = v.Length();
  return length > longest ? v / length * longest : v;
}

}  // namespace

Vec3 Reflect(const Vec3& direction, const Vec3& normal) {
  return direction - normal * (2 * Dot(direction, normal));
}

float AngleBetween(const Vec3& a, const Vec3& b) {
  // Unlike an arc cosine this stays accurate near 0 and 180 and needs no unit vectors; a zero
  // vector gives 0.
  return DEGREES * std::atan2(Cross(a, b).Length(), Dot(a, b));
}

float AngleBetween(const Vec2& a, const Vec2& b) {
  return DEGREES * std::atan2(std::abs(a.x * b.y - a.y * b.x), Dot(a, b));
}

float SignedAngle(const Vec3& a, const Vec3& b, const Vec3& axis) {
  return AngleBetween(a, b) * Sign(Dot(axis, Cross(a, b)));
}

Vec3 SphericalBlend(const Vec3& a, const Vec3& b, float factor) {
  const float t = Clamp01(factor);
  const Vec3 from = a.Normalised();
  const Vec3 to = b.Normalised();
  if (from.SquaredLength() == 0 || to.SquaredLength() == 0) {
    return Lerp(a, b, t);
  }
  // Halfway between lengths 2 and 4 at a right angle lies at 45 degrees with length 3; a straight
  // blend would be shorter.
  return Turned(from, to, t * RADIANS * AngleBetween(from, to)) * Lerp(a.Length(), b.Length(), t);
}

Vec3 TurnTowards(const Vec3& from, const Vec3& to, float radians, float lengthStep) {
  const Vec3 a = from.Normalised();
  const Vec3 b = to.Normalised();
  if (a.SquaredLength() == 0 || b.SquaredLength() == 0) {
    return MoveTowards(from, to, lengthStep);
  }
  const float length = MoveTowards(from.Length(), to.Length(), lengthStep);
  const float angle = RADIANS * AngleBetween(a, b);
  if (angle <= radians) {
    // Handing back the goal itself avoids the rounding of normalising and scaling it again.
    return length == to.Length() ? to : b * length;
  }
  // A negative step turns away, up to the opposite direction.
  return Turned(a, b, std::max(radians, angle - PI)) * length;
}

Vec2 MoveTowards(const Vec2& from, const Vec2& to, float step) {
  return Moved(from, to, step);
}
Vec3 MoveTowards(const Vec3& from, const Vec3& to, float step) {
  return Moved(from, to, step);
}

Vec2 ClampLength(const Vec2& v, float longest) {
  return Clamped(v, longest);
}
Vec3 ClampLength(const Vec3& v, float longest) {
  return Clamped(v, longest);
}

Vec3 ProjectOnto(const Vec3& v, const Vec3& direction) {
  const float squared = direction.SquaredLength();
  return squared > 0 ? direction * (Dot(v, direction) / squared) : Vec3();
}
Vec3 ProjectOnPlane(const Vec3& v, const Vec3& normal) {
  return v - ProjectOnto(v, normal);
}

}  // namespace engine
