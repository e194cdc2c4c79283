#pragma once

#include <cmath>

#include "engine/reflect/Fields.h"

namespace engine {

// 32-bit floats throughout; every step of a calculation is rounded.
struct Vec2 {
  float x = 0;
  float y = 0;
  FIELDS(x, y)

  constexpr Vec2() = default;
  constexpr Vec2(float px, float py) : x(px), y(py) {}

  constexpr Vec2 operator+(const Vec2& o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(const Vec2& o) const { return {x - o.x, y - o.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
  Vec2& operator+=(const Vec2& o) { return *this = *this + o; }
  Vec2& operator-=(const Vec2& o) { return *this = *this - o; }
  Vec2& operator*=(float f) { return *this = *this * f; }
  friend constexpr Vec2 operator*(float f, const Vec2& v) { return v * f; }

  float Length() const { return std::sqrt(SquaredLength()); }
  constexpr float SquaredLength() const { return x * x + y * y; }
  Vec2 Normalised() const {
    const float length = Length();
    return length < 1e-5f ? Vec2() : *this / length;
  }
  // Nearly the same place: the squared distance is below 1e-10.
  constexpr bool operator==(const Vec2& o) const { return (*this - o).SquaredLength() < 1e-10f; }
};

// Left-handed: x right, y up, z forward.
struct Vec3 {
  float x = 0;
  float y = 0;
  float z = 0;
  FIELDS(x, y, z)

  constexpr Vec3() = default;
  constexpr Vec3(float px, float py, float pz) : x(px), y(py), z(pz) {}
  constexpr Vec3(const Vec2& v) : x(v.x), y(v.y) {}
  constexpr operator Vec2() const { return {x, y}; }

  static constexpr Vec3 Zero() { return {}; }
  static constexpr Vec3 One() { return {1, 1, 1}; }
  static constexpr Vec3 Right() { return {1, 0, 0}; }
  static constexpr Vec3 Up() { return {0, 1, 0}; }
  static constexpr Vec3 Forward() { return {0, 0, 1}; }

  constexpr Vec3 operator+(const Vec3& o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vec3 operator-(const Vec3& o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
  Vec3& operator+=(const Vec3& o) { return *this = *this + o; }
  Vec3& operator-=(const Vec3& o) { return *this = *this - o; }
  Vec3& operator*=(float f) { return *this = *this * f; }
  friend constexpr Vec3 operator*(float f, const Vec3& v) { return v * f; }
  // Component by component.
  constexpr Vec3 Scaled(const Vec3& o) const { return {x * o.x, y * o.y, z * o.z}; }

  float Length() const { return std::sqrt(SquaredLength()); }
  constexpr float SquaredLength() const { return x * x + y * y + z * z; }
  // Shorter than 1e-5 gives zero.
  Vec3 Normalised() const {
    const float length = Length();
    return length < 1e-5f ? Vec3() : *this / length;
  }
  // Nearly the same place: the squared distance is below 1e-10.
  constexpr bool operator==(const Vec3& o) const { return (*this - o).SquaredLength() < 1e-10f; }
};

constexpr float Dot(const Vec2& a, const Vec2& b) {
  return a.x * b.x + a.y * b.y;
}
constexpr float Dot(const Vec3& a, const Vec3& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vec3 Cross(const Vec3& a, const Vec3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(const Vec2& a, const Vec2& b) {
  return (a - b).Length();
}
inline float Distance(const Vec3& a, const Vec3& b) {
  return (a - b).Length();
}

Vec3 Reflect(const Vec3& direction, const Vec3& normal);
// Degrees, 0 to 180.
float AngleBetween(const Vec3& a, const Vec3& b);
float AngleBetween(const Vec2& a, const Vec2& b);
// Degrees, -180 to 180, positive when b lies clockwise of a as seen along the axis from its tip.
float SignedAngle(const Vec3& a, const Vec3& b, const Vec3& axis);
Vec3 SphericalBlend(const Vec3& a, const Vec3& b, float factor);
// At most the given angle and change of length at a time.
Vec3 TurnTowards(const Vec3& from, const Vec3& to, float radians, float lengthStep);
// Lands exactly on the goal.
Vec2 MoveTowards(const Vec2& from, const Vec2& to, float step);
Vec3 MoveTowards(const Vec3& from, const Vec3& to, float step);
Vec2 ClampLength(const Vec2& v, float longest);
Vec3 ClampLength(const Vec3& v, float longest);
// The part of the vector that lies along the direction, or in the plane with this normal.
Vec3 ProjectOnto(const Vec3& v, const Vec3& direction);
Vec3 ProjectOnPlane(const Vec3& v, const Vec3& normal);

}  // namespace engine
