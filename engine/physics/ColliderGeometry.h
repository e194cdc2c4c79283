#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Rotation.h"

class btCollisionShape;
class btConvexShape;

namespace engine {

class Mesh;

// A sphere or an upright capsule without its radius: a point, or a segment of this half length.
struct CapsuleAxis {
  Vec3 Centre;
  float Half = 0;
};

// The shortest way from a surface to a axis. Negative when the axis lies inside.
struct Separation {
  float Distance = 0;
  Vec3 Normal;  // towards the axis
  Vec3 Point;   // on the surface
};

// Where something that moves meets a surface.
struct Impact {
  float Distance = 0;
  Vec3 Normal;
  Vec3 Point;
  bool Touching = false;  // they touched or overlapped from the start
};

// The place and geometry of a collider in the world, and the distances that all queries are made of. Basic shapes are
// exact, without the margins that a simulation needs.
class ColliderGeometry {
 public:
  ColliderGeometry();
  ~ColliderGeometry();
  ColliderGeometry(ColliderGeometry&&) noexcept;
  ColliderGeometry& operator=(ColliderGeometry&&) noexcept;

  void SetBox(const Vec3& centre, const Quat& rotation, const Vec3& half);
  void SetSphere(const Vec3& centre, float radius);
  // The half length is that of the inner segment, along y.
  void SetCapsule(const Vec3& centre, const Quat& rotation, float half, float radius);
  // Keeps its triangles while mesh and scale stay the same.
  void SetMesh(const Vec3& origin, const Quat& rotation, const Vec3& scale, const Mesh& mesh);

  const Box& Bounds() const { return _bounds; }
  const Vec3& Centre() const { return _centre; }
  const Quat& Rotation() const { return _rotation; }
  // Counts the changes of its size, those by rounding left out: a shape made before the last one is outdated.
  int Revision() const { return _revision; }

  // None when it starts inside or touching, also for a mesh.
  std::optional<Impact> Raycast(const Vec3& origin, const Vec3& direction, float length) const;
  std::optional<Impact> SphereCast(const Vec3& origin, float radius, const Vec3& direction, float length) const;

  // For bodies that are stopped also by what they touch, unless they move away from it. Comes to rest at the radius.
  std::optional<Impact> Sweep(const CapsuleAxis& axis, float radius, const Vec3& direction, float length) const;
  // All ways shorter than the reach: one for a basic shape, one for each near triangle that faces the axis.
  void Separations(const CapsuleAxis& axis, float reach, std::vector<Separation>& separations) const;
  bool Overlaps(const ColliderGeometry& other) const;

  // Three corners for each triangle.
  std::vector<Vec3> Surface() const;
  // The same geometry for the simulation, around its own centre. A solid one may move freely.
  std::unique_ptr<btCollisionShape> NewShape(bool solid) const;

 private:
  enum class Kind { None, Box, Sphere, Capsule, Mesh };
  struct Triangles;

  static constexpr float UNREACHED = 1e30f;

  // The radius around the convex axis.
  float Rounding() const { return _kind == Kind::Sphere || _kind == Kind::Capsule ? _radius : 0; }
  Vec3 ToLocal(const Vec3& vector) const { return {Dot(vector, _x), Dot(vector, _y), Dot(vector, _z)}; }
  Vec3 ToWorld(const Vec3& local) const { return _x * local.x + _y * local.y + _z * local.z; }
  void SetPose(const Vec3& centre, const Quat& rotation);
  void NoteSize();
  void SetReach(const Vec3& reach) { _bounds = {_centre, reach}; }

  std::optional<Impact> RayToSphere(const Vec3& centre, float radius, const Vec3& origin, const Vec3& direction,
                                    float length) const;
  std::optional<Impact> RayToCapsule(float radius, const Vec3& origin, const Vec3& direction, float length) const;
  std::optional<Impact> RayToBox(const Vec3& half, const Vec3& origin, const Vec3& direction, float length) const;
  std::optional<Impact> RayToMesh(const Vec3& origin, const Vec3& direction, float length) const;
  std::optional<Impact> SphereToMesh(const CapsuleAxis& axis, float radius, const Vec3& direction, float length,
                                     bool fromOutside) const;
  Separation SeparationFrom(const CapsuleAxis& axis) const;

  Kind _kind = Kind::None;
  Vec3 _centre;
  Quat _rotation;
  Vec3 _x{1, 0, 0};
  Vec3 _y{0, 1, 0};
  Vec3 _z{0, 0, 1};
  Vec3 _half;
  float _radius = 0;
  int _upright = -1;  // the axis of a box that stands upright
  Box _bounds;
  std::unique_ptr<btConvexShape> _convex;
  std::shared_ptr<Triangles> _triangles;  // also held by the shapes made of them
  Vec3 _notedSize;
  int _revision = 0;
};

}  // namespace engine
