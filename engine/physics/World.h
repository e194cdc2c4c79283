#pragma once

#include <memory>
#include <vector>

#include "engine/core/Object.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderGeometry.h"

class btCollisionObject;
struct btDbvt;
struct btDbvtNode;

namespace engine {

// What the world keeps of a collider.
struct ColliderRecord {
  ColliderRecord();
  ~ColliderRecord();

  ColliderGeometry Geometry;
  btDbvtNode* Leaf = nullptr;  // while it is in the world
  std::size_t MovedAt = 0;     // its place among the moved ones, from 1
  std::vector<Ref<Collider>> Ignored;
  std::vector<std::uint64_t> Inside;  // keys of the colliders in a trigger

  // For the simulation: the free body that it is part of, or else what free bodies near it run into.
  RigidBody* Carrier = nullptr;
  std::unique_ptr<btCollisionShape> Shape;
  std::unique_ptr<btCollisionObject> Fixed;
  int Revision = 0;      // of the geometry when its shape was made
  bool Outdated = true;  // moved since the simulation looked
};

// All live colliders in a tree of their bounds. It follows them lazily: a collider that moves is only noted down, and
// put right by the next query.
class World {
 public:
  static World& Shared();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void NoteMove(Collider& collider);

  // The nearest collider that a ray or sphere meets, or null.
  const Collider* Cast(const Vec3& origin, float radius, const Vec3& direction, float length, int mask, Impact& met);
  // All whose bounds overlap the box, triggers too.
  void FindIn(const Box& box, std::vector<Collider*>& found);
  void CheckTriggers();
  // Puts right what moved. Queries do it by themselves.
  void FollowMoves();

  static ColliderGeometry& GeometryOf(Collider& collider) { return collider._record->Geometry; }
  static ColliderRecord& RecordOf(Collider& collider) { return *collider._record; }
  // By their layers, and unless one ignores the other.
  static bool Collide(const Collider& a, const Collider& b);
  static bool Ignores(const Collider& a, const Collider& b);

 private:
  World();

  std::unique_ptr<btDbvt> _tree;
  std::vector<Collider*> _moved;  // with holes
  int _hierarchy = 0;             // the objects' revision when these were last followed
  std::vector<Collider*> _triggers;
};

// Calls what components declare for physics. What one of them throws stays with it.
class PhysicsCallbacks {
 public:
  static void TriggerEnter(const Ref<Object>& object, Collider& other);
  static void CollisionEnter(const Ref<Object>& object, const Collision& collision);
  static void CollisionStay(const Ref<Object>& object, const Collision& collision);
  static void CollisionExit(const Ref<Object>& object, const Collision& collision);
  static void Contact(const Ref<Object>& object, const ControllerContact& contact);

 private:
  template <class Call>
  static void ForEach(const Ref<Object>& object, Call call);
};

}  // namespace engine
