#pragma once

#include "engine/math/Vectors.h"

namespace engine {

// A rotation. Angles are degrees as (pitch, yaw, roll) about x, y, z: roll first, then pitch, then yaw. Yaw 90 turns
// forward to (1, 0, 0); positive pitch looks down.
struct Quat {
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 1;
  FIELDS(x, y, z, w)

  constexpr Quat() = default;
  constexpr Quat(float px, float py, float pz, float pw) : x(px), y(py), z(pz), w(pw) {}

  static Quat FromAngles(const Vec3& degrees);
  static Quat FromAngles(float pitch, float yaw, float roll) { return FromAngles(Vec3(pitch, yaw, roll)); }
  static Quat AboutAxis(const Vec3& axis, float degrees);
  // A direction of length zero gives the identity.
  static Quat LookAlong(const Vec3& direction, const Vec3& up = Vec3::Up());
  // The shortest turn from one direction to the other.
  static Quat Between(const Vec3& from, const Vec3& to);

  // Always in [0, 360): rotations travel to other clients in 9 bits for each angle.
  Vec3 Angles() const;
  // As above, but the given triple when it means this rotation.
  Vec3 AnglesNear(const Vec3& hint) const;

  Quat Inverse() const;
  Quat Normalised() const;
  // First the right one, then the left one.
  Quat operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
  }
  Vec3 operator*(const Vec3& v) const {
    const Vec3 u(x, y, z);
    const Vec3 t = Cross(u, v) * 2.0f;
    return v + t * w + Cross(u, t);
  }
  // The same rotation, also with all signs turned.
  bool operator==(const Quat& o) const;
};

constexpr float Dot(const Quat& a, const Quat& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
// Degrees, 0 to 180.
float AngleBetween(const Quat& a, const Quat& b);
// Normalised linear blend, the short way; the factor is clamped.
Quat Lerp(const Quat& a, const Quat& b, float factor);
Quat TurnTowards(const Quat& from, const Quat& to, float degrees);

// An affine transform: three columns of axes and a place.
struct Matrix {
  Vec3 AxisX{1, 0, 0};
  Vec3 AxisY{0, 1, 0};
  Vec3 AxisZ{0, 0, 1};
  Vec3 Origin;

  static Matrix Pose(const Vec3& position, const Quat& rotation, const Vec3& scale);
  Vec3 Point(const Vec3& p) const { return Vector(p) + Origin; }
  Vec3 Vector(const Vec3& v) const { return AxisX * v.x + AxisY * v.y + AxisZ * v.z; }
  Matrix operator*(const Matrix& o) const {
    return {Vector(o.AxisX), Vector(o.AxisY), Vector(o.AxisZ), Point(o.Origin)};
  }
  // A flat transform (a scale of zero) has no inverse: the lost axes give zero.
  Matrix Inverse() const;
};

}  // namespace engine
