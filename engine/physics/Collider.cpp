/*
 * Ties collider components to the World, which answers queries, and to the Simulation. A collider
 * enters the World when it is enabled and leaves it when disabled or destroyed; in between, pose
 * and size changes are passed on as notes. Each form implements Describe, which turns its fields
 * and its object's pose and scale into a ColliderGeometry.
 */
#include "engine/physics/Collider.h"

#include "engine/core/Object.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"
#include "engine/physics/World.h"
#include "engine/render/MeshRenderer.h"

namespace engine {

REGISTER(Collider)
REGISTER(BoxCollider)
REGISTER(SphereCollider)
REGISTER(CapsuleCollider)
REGISTER(MeshCollider)
REGISTER(ShapeCollider)

Collider::Collider() : _record(std::make_unique<ColliderRecord>()) {}

Collider::~Collider() {
  World::Shared().Remove(*this);
}

void Collider::OnEnabled() {
  Component::OnEnabled();
  WatchPose();
  World::Shared().Add(*this);
}

void Collider::OnDisabled() {
  // SetIsTrigger and the destructor call Remove too, without asking whether the collider is
  // registered, so Remove has to accept one that isn't.
  World::Shared().Remove(*this);
  Component::OnDisabled();
}

void Collider::OnFieldsSet() {
  Component::OnFieldsSet();
  Refresh();
}

void Collider::OnPoseChanged() {
  World::Shared().NoteMove(*this);
}

// A new pose concerns only the World here, but a new size also needs another shape in the
// Simulation. Setters of sizes must therefore end in this call.
void Collider::Refresh() {
  World::Shared().NoteMove(*this);
  Simulation::Shared().Reshape(*this);
}

void Collider::SetIsTrigger(bool trigger) {
  if (_isTrigger == trigger) {
    return;
  }
  // Has to be read before Remove. A collider that isn't registered just changes its flag and must
  // not be added here.
  const bool live = _record->Leaf != nullptr;
  World::Shared().Remove(*this);
  _isTrigger = trigger;
  if (live) {
    World::Shared().Add(*this);
  }
}

Ref<RigidBody> Collider::Body() const {
  return GetInParents<RigidBody>();
}

// Describes the form anew at each call, so the answer fits the present pose even if the World
// hasn't handled the last move yet.
Box Collider::WorldBounds() const {
  Describe(_record->Geometry);
  return _record->Geometry.Bounds();
}

std::vector<Vec3> Collider::Triangles() const {
  Describe(_record->Geometry);
  return _record->Geometry.Surface();
}

void Collider::IgnoreCollision(const Ref<Collider>& other, bool ignore) {
  // Also drops entries whose collider is gone, and the pair itself, so that ignoring twice leaves
  // one entry.
  std::erase_if(_record->Ignored, [&](const Ref<Collider>& known) { return !known || known == other; });
  if (ignore) {
    _record->Ignored.push_back(other);
  } else {
    // The pair may have been noted from the other side, so lifting it clears both lists.
    std::erase(other->_record->Ignored, Ref<Collider>(this));
  }
}

// ---- the forms

namespace {

Vec3 Positive(const Vec3& v) {
  return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

}  // namespace

// Mirroring doesn't matter to a box: size (1, 2, 1) at scale (2, -1, 1) gives the half size (1, 1,
// 0.5).
void BoxCollider::Describe(ColliderGeometry& geometry) const {
  const Object& owner = Owner();
  geometry.SetBox(owner.PointToWorld(_centre), owner.Rotation(), Positive(_size.Scaled(owner.WorldScale())) * 0.5f);
}
void BoxCollider::SetCentre(const Vec3& centre) {
  _centre = centre;
  Refresh();
}
void BoxCollider::SetSize(const Vec3& size) {
  _size = size;
  Refresh();
}

void SphereCollider::Describe(ColliderGeometry& geometry) const {
  const Object& owner = Owner();
  const Vec3 scale = Positive(owner.WorldScale());
  // A ball can't be stretched, so the largest scale counts: radius 0.5 at scale (1, 3, 2) becomes
  // 1.5.
  geometry.SetSphere(owner.PointToWorld(_centre), _radius * std::max({scale.x, scale.y, scale.z}));
}
void SphereCollider::SetCentre(const Vec3& centre) {
  _centre = centre;
  Refresh();
}
void SphereCollider::SetRadius(float radius) {
  _radius = radius;
  Refresh();
}

void CapsuleCollider::Describe(ColliderGeometry& geometry) const {
  const Object& owner = Owner();
  const Vec3 scale = Positive(owner.WorldScale());
  float radius = _radius;
  float height = _height;
  // The geometry's capsule runs along its own y axis; a quarter turn lays it along x or z. Which
  // way it turns is the same, since both ends are alike.
  Quat turn;
  switch (_direction) {
    case Axis::X:
      radius *= std::max(scale.y, scale.z);
      height *= scale.x;
      turn = Quat::AboutAxis(Vec3::Forward(), 90);
      break;
    case Axis::Y:
      radius *= std::max(scale.x, scale.z);
      height *= scale.y;
      break;
    case Axis::Z:
      radius *= std::max(scale.x, scale.y);
      height *= scale.z;
      turn = Quat::AboutAxis(Vec3::Right(), 90);
      break;
  }
  geometry.SetCapsule(owner.PointToWorld(_centre), owner.Rotation() * turn, std::max(0.0f, height / 2 - radius),
                      radius);
}
void CapsuleCollider::SetCentre(const Vec3& centre) {
  _centre = centre;
  Refresh();
}
void CapsuleCollider::SetRadius(float radius) {
  _radius = radius;
  Refresh();
}
void CapsuleCollider::SetHeight(float height) {
  _height = height;
  Refresh();
}
void CapsuleCollider::SetDirection(Axis direction) {
  _direction = direction;
  Refresh();
}

MeshCollider::MeshCollider() = default;
MeshCollider::~MeshCollider() = default;

void MeshCollider::Describe(ColliderGeometry& geometry) const {
  const Object& owner = Owner();
  Ref<Mesh> mesh = _mesh;
  if (!mesh) {
    if (const Ref<MeshRenderer> shown = Get<MeshRenderer>()) {
      mesh = shown->SharedMesh();
    }
  }
  if (mesh) {
    // The scale keeps its sign, from which SetMesh sees that the triangles are mirrored.
    geometry.SetMesh(owner.Position(), owner.Rotation(), owner.WorldScale(), *mesh);
  }
}
void MeshCollider::SetSharedMesh(const Ref<Mesh>& mesh) {
  _mesh = mesh;
  Refresh();
}

bool ShapeCollider::IsBox() const {
  const Ref<MeshRenderer> shown = Get<MeshRenderer>();
  return shown && shown->Shape() == Shape::Box;
}

void ShapeCollider::Describe(ColliderGeometry& geometry) const {
  const Ref<MeshRenderer> shown = Get<MeshRenderer>();
  if (!shown) {
    return;
  }
  const Object& owner = Owner();
  const Vec3 scale = owner.WorldScale();
  const Vec3 size = Positive(shown->Size().Scaled(scale));
  if (shown->Shape() == Shape::Box) {
    geometry.SetBox(owner.Position(), owner.Rotation(), size * 0.5f);
  } else if (shown->Shape() == Shape::Sphere && size.x == size.y && size.y == size.z) {
    geometry.SetSphere(owner.Position(), size.x / 2);
  } else if (const Ref<Mesh> mesh = shown->SharedMesh()) {
    geometry.SetMesh(owner.Position(), owner.Rotation(), scale, *mesh);
  }
}

}  // namespace engine
