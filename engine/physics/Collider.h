#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Box.h"

namespace engine {

class Mesh;
class RigidBody;
class ColliderGeometry;
struct ColliderRecord;

// Base of the forms that stop rays and bodies, or notice what enters them.
class Collider : public Component {
 public:
  Collider();
  ~Collider() override;

  // A trigger stops nothing: its object hears OnTriggerEnter from whatever comes in.
  bool IsTrigger() const { return _isTrigger; }
  void SetIsTrigger(bool trigger);
  virtual bool IsBox() const { return false; }
  // The nearest rigid body on the object or above it.
  Ref<RigidBody> Body() const;
  Box WorldBounds() const;
  // Its surface in the world: three corners for each triangle, clockwise as seen from outside.
  std::vector<Vec3> Triangles() const;
  // Neither pushes the other from now on, while both live. Queries still hit them.
  void IgnoreCollision(const Ref<Collider>& other, bool ignore = true);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  void OnPoseChanged() override;

  // Fills in the geometry at the object's present pose.
  virtual void Describe(ColliderGeometry& geometry) const = 0;
  // After a change of size or geometry.
  void Refresh();

 private:
  friend class World;

  std::unique_ptr<ColliderRecord> _record;
  bool _isTrigger = false;

  COMPONENT(Collider, Component)
  FIELDS(FIELD_AS(_isTrigger, "IsTrigger"))
};

class BoxCollider : public Collider {
 public:
  Vec3 Centre() const { return _centre; }
  void SetCentre(const Vec3& centre);
  Vec3 Size() const { return _size; }
  void SetSize(const Vec3& size);
  bool IsBox() const override { return true; }

 private:
  void Describe(ColliderGeometry& geometry) const override;

  Vec3 _centre;
  Vec3 _size = Vec3::One();

  COMPONENT(BoxCollider, Collider)
  FIELDS(FIELD_AS(_centre, "Centre"), FIELD_AS(_size, "Size"))
};

class SphereCollider : public Collider {
 public:
  Vec3 Centre() const { return _centre; }
  void SetCentre(const Vec3& centre);
  float Radius() const { return _radius; }
  void SetRadius(float radius);

 private:
  void Describe(ColliderGeometry& geometry) const override;

  Vec3 _centre;
  float _radius = 0.5f;

  COMPONENT(SphereCollider, Collider)
  FIELDS(FIELD_AS(_centre, "Centre"), FIELD_AS(_radius, "Radius"))
};

NAMED_ENUM(Axis, X, Y, Z)

class CapsuleCollider : public Collider {
 public:
  Vec3 Centre() const { return _centre; }
  void SetCentre(const Vec3& centre);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  // From tip to tip.
  float Height() const { return _height; }
  void SetHeight(float height);
  Axis Direction() const { return _direction; }
  void SetDirection(Axis direction);

 private:
  void Describe(ColliderGeometry& geometry) const override;

  Vec3 _centre;
  float _radius = 0.5f;
  float _height = 2;
  Axis _direction = Axis::Y;

  COMPONENT(CapsuleCollider, Collider)
  FIELDS(FIELD_AS(_centre, "Centre"), FIELD_AS(_radius, "Radius"), FIELD_AS(_height, "Height"),
         FIELD_AS(_direction, "Direction"))
};

// Triangles, solid from their front. For things that don't move by themselves; on a free body its hull counts.
class MeshCollider : public Collider {
 public:
  MeshCollider();
  ~MeshCollider() override;
  // None takes what the object's renderer shows.
  Ref<Mesh> SharedMesh() const { return _mesh; }
  void SetSharedMesh(const Ref<Mesh>& mesh);

 private:
  void Describe(ColliderGeometry& geometry) const override;

  Ref<Mesh> _mesh;

  COMPONENT(MeshCollider, Collider)
  FIELDS(FIELD_AS(_mesh, "Mesh"))
};

// Takes the basic shape and size that its object's MeshRenderer shows: the blocks that maps are built of.
class ShapeCollider : public Collider {
 public:
  bool IsBox() const override;

 private:
  void Describe(ColliderGeometry& geometry) const override;

  COMPONENT(ShapeCollider, Collider)
  FIELDS()
};

}  // namespace engine
