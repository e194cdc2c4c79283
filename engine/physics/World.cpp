/*
 * Keeps a box for each collider of the world in a tree, and answers casts, box searches and
 * trigger checks from it. NoteMove notes moves and FollowMoves works them off later, at the start
 * of a search, so a collider that moves many times in between is described once. The tree's boxes
 * may be larger than the colliders, which is why Cast and CheckTriggers go on to test the
 * geometry. Simulation is told when colliders come, go or may hang elsewhere, and PhysicsCallbacks
 * passes events to an object's components.
 */
#include "engine/physics/World.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <BulletCollision/CollisionDispatch/btCollisionObject.h>
#include <BulletCollision/CollisionShapes/btCollisionShape.h>

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Simulation.h"

namespace engine {

namespace {

// A little more room than needed, so that small moves leave the tree alone.
constexpr float SLACK = 0.05f;

btDbvtVolume VolumeOf(const Box& box, float slack) {
  const Vec3 reach = box.Extents + Vec3::One() * slack;
  return btDbvtVolume::FromCE(ToBullet(box.Centre), ToBullet(reach));
}

// Where a ray enters a box that is grown by a radius; infinite when it doesn't.
struct BoundsRay {
  BoundsRay(const Vec3& origin, const Vec3& direction, float radius)
      : Origin{origin.x, origin.y, origin.z},
        Radius(radius),
        Inverse{Over(direction.x), Over(direction.y), Over(direction.z)} {}
  // Each axis gives the distances at which the ray passes the box's two planes; the ray is inside
  // between the largest entry and the smallest exit. From x = -5 along +x, a box from -1 to 1 with
  // radius 0.5 is entered at 3.5 and left at 6.5. An origin inside gives 0, as enter starts there,
  // and a box beyond the limit gives UNLIMITED.
  float Enter(const btDbvtVolume& volume, float limit) const {
    float enter = 0;
    float leave = limit;
    for (int i = 0; i < 3; ++i) {
      const float a = (volume.Mins()[i] - Radius - Origin[i]) * Inverse[i];
      const float b = (volume.Maxs()[i] + Radius - Origin[i]) * Inverse[i];
      enter = std::max(enter, std::min(a, b));
      leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave ? enter : UNLIMITED;
  }
  // Large instead of infinite: infinite times zero would be no number.
  static float Over(float x) { return std::abs(x) < 1e-18f ? std::copysign(1e18f, x) : 1 / x; }

  float Origin[3];
  float Radius;
  float Inverse[3];
};

}  // namespace

ColliderRecord::ColliderRecord() = default;
ColliderRecord::~ColliderRecord() = default;

World& World::Shared() {
  // Never freed: colliders may end after everything else.
  static World* world = std::unique_ptr<World>(new World).release();
  return *world;
}

World::World() : _tree(std::make_unique<btDbvt>()) {}

void World::Add(Collider& collider) {
  ColliderRecord& record = *collider._record;
  collider.Describe(record.Geometry);
  record.Outdated = true;
  record.Leaf = _tree->insert(VolumeOf(record.Geometry.Bounds(), 0), &collider);
  _tree->optimizeIncremental(1);
  if (collider.IsTrigger()) {
    _triggers.push_back(&collider);
  }
  Simulation::Shared().Reshape(collider);
}

void World::Remove(Collider& collider) {
  ColliderRecord& record = *collider._record;
  // Without a leaf it is not in the tree, so a second Remove does nothing.
  if (record.Leaf == nullptr) {
    return;
  }
  _tree->remove(record.Leaf);
  record.Leaf = nullptr;
  record.Inside.clear();
  // MovedAt is the place in _moved plus one, with 0 for none: 3 means slot 2. The slot is emptied,
  // not erased, so that the places of the others still hold.
  if (record.MovedAt > 0) {
    _moved[record.MovedAt - 1] = nullptr;
    record.MovedAt = 0;
  }
  std::erase(_triggers, &collider);
  Simulation::Shared().Forget(collider);
}

void World::NoteMove(Collider& collider) {
  ColliderRecord& record = *collider._record;
  if (record.Leaf != nullptr && record.MovedAt == 0) {
    _moved.push_back(&collider);
    record.MovedAt = _moved.size();
  }
}

void World::FollowMoves() {
  if (_moved.empty()) {
    return;
  }
  const int hierarchy = Object::HierarchyRevision();
  const bool mayHangElsewhere = std::exchange(_hierarchy, hierarchy) != hierarchy;
  for (Collider* collider : _moved) {
    if (collider != nullptr) {
      ColliderRecord& record = *collider->_record;
      record.MovedAt = 0;
      record.Outdated = true;
      collider->Describe(record.Geometry);
      btDbvtVolume volume = VolumeOf(record.Geometry.Bounds(), 0);
      // The tree is left alone while the leaf's old volume still holds the new bounds; otherwise
      // the leaf is refitted with SLACK around them.
      _tree->update(record.Leaf, volume, SLACK);
      if (mayHangElsewhere) {
        Simulation::Shared().CheckCarrier(*collider);
      }
    }
  }
  _moved.clear();
}

const Collider* World::Cast(const Vec3& origin, float radius, const Vec3& direction, float length, int mask,
                            Impact& met) {
  FollowMoves();
  const btDbvtNode* root = _tree->m_root;
  if (root == nullptr) {
    return nullptr;
  }
  const BoundsRay way(origin, direction, radius);
  struct Open {
    const btDbvtNode* Node;
    float Enter;
  };
  static thread_local std::vector<Open> open;
  open.clear();
  const float enter = way.Enter(root->volume, length);
  if (enter < UNLIMITED) {
    open.push_back({root, enter});
  }
  const Collider* nearest = nullptr;
  while (!open.empty()) {
    const Open next = open.back();
    open.pop_back();
    // A hit found since this node was put aside may be nearer: after one at 4, a node entered at 6
    // is skipped.
    if (next.Enter > length) {
      continue;
    }
    if (next.Node->isinternal()) {
      const btDbvtNode* const* children = next.Node->childs;
      Open near{children[0], way.Enter(children[0]->volume, length)};
      Open far{children[1], way.Enter(children[1]->volume, length)};
      if (far.Enter < near.Enter) {
        std::swap(near, far);
      }
      if (far.Enter < UNLIMITED) {
        open.push_back(far);
      }
      // Pushed last and so taken first: a hit in the nearer child shortens the way before the
      // farther one is looked at.
      if (near.Enter < UNLIMITED) {
        open.push_back(near);
      }
      continue;
    }
    const Collider& collider = *static_cast<const Collider*>(next.Node->data);
    // A layer is the number of a bit in the mask: layer 3 passes a mask of 8.
    if (collider._isTrigger || (static_cast<unsigned>(mask) >> collider.Owner().Layer() & 1) == 0) {
      continue;
    }
    const ColliderGeometry& geometry = collider._record->Geometry;
    const auto found = radius > 0 ? geometry.SphereCast(origin, radius, direction, length)
                                  : geometry.Raycast(origin, direction, length);
    // The first hit may lie right at the full length; later ones must be nearer, so the first of
    // equals stays. When nothing is hit, met is left as it was.
    if (found && (nearest == nullptr || found->Distance < length)) {
      met = *found;
      length = found->Distance;
      nearest = &collider;
    }
  }
  return nearest;
}

void World::FindIn(const Box& box, std::vector<Collider*>& found) {
  // Adds to the list without clearing it, and finds triggers too, by their boxes alone.
  FollowMoves();
  struct Collect : btDbvt::ICollide {
    explicit Collect(std::vector<Collider*>& list) : Found(list) {}
    void Process(const btDbvtNode* leaf) override { Found.push_back(static_cast<Collider*>(leaf->data)); }
    std::vector<Collider*>& Found;
  };
  Collect collect(found);
  _tree->collideTV(_tree->m_root, VolumeOf(box, 0), collect);
}

bool World::Ignores(const Collider& a, const Collider& b) {
  // One side naming the other is enough.
  const auto lists = [](const Collider& from, const Collider& to) {
    return !from._record->Ignored.empty() &&
           std::ranges::any_of(from._record->Ignored, [&](const Ref<Collider>& other) { return other == &to; });
  };
  return lists(a, b) || lists(b, a);
}

bool World::Collide(const Collider& a, const Collider& b) {
  return Physics::Collides(a.Owner().Layer(), b.Owner().Layer()) && !Ignores(a, b);
}

void World::CheckTriggers() {
  struct Entry {
    Ref<Object> Listener;
    Ref<Collider> Trigger;
    Ref<Collider> Other;
  };
  std::vector<Entry> entries;
  std::vector<Collider*> near;
  std::vector<std::uint64_t> inside;
  for (Collider* trigger : _triggers) {
    near.clear();
    inside.clear();
    // Before the bounds are read, as the trigger itself may have moved.
    FollowMoves();
    ColliderRecord& record = *trigger->_record;
    FindIn(record.Geometry.Bounds(), near);
    for (Collider* other : near) {
      if (!other->_isTrigger && &other->Owner() != &trigger->Owner() && Collide(*trigger, *other) &&
          record.Geometry.Overlaps(other->_record->Geometry)) {
        inside.push_back(other->LifeKey());
        // Inside holds the keys from the last check: with 7 in it, and 7 and 9 found now, 9 alone
        // is entered. What has left drops out by the swap below without a call, and enters anew on
        // its return.
        if (std::ranges::find(record.Inside, other->LifeKey()) == record.Inside.end()) {
          entries.push_back({Ref<Object>(trigger->Owner()), Ref<Collider>(trigger), Ref<Collider>(other)});
        }
      }
    }
    record.Inside.swap(inside);
  }
  // Told after the search is done, since a callback may change _triggers. An earlier one may also
  // have destroyed or disabled what this entry names, hence the tests.
  for (const Entry& entry : entries) {
    if (entry.Trigger && entry.Other && entry.Trigger->ActiveAndEnabled()) {
      PhysicsCallbacks::TriggerEnter(entry.Listener, *entry.Other);
    }
  }
}

// ---- callbacks

template <class Call>
void PhysicsCallbacks::ForEach(const Ref<Object>& object, Call call) {
  if (!object) {
    return;
  }
  // A callback may add, remove or destroy components.
  for (const Ref<Component>& component : object->GetAll<Component>()) {
    // Tested right before its call, as a component called earlier may have destroyed it.
    if (component && component->_created) {
      Guarded([&] { call(*component); });
    }
  }
}

void PhysicsCallbacks::TriggerEnter(const Ref<Object>& object, Collider& other) {
  ForEach(object, [&](Component& component) { component.OnTriggerEnter(other); });
}
void PhysicsCallbacks::CollisionEnter(const Ref<Object>& object, const Collision& collision) {
  ForEach(object, [&](Component& component) { component.OnCollisionEnter(collision); });
}
void PhysicsCallbacks::CollisionStay(const Ref<Object>& object, const Collision& collision) {
  ForEach(object, [&](Component& component) { component.OnCollisionStay(collision); });
}
void PhysicsCallbacks::CollisionExit(const Ref<Object>& object, const Collision& collision) {
  ForEach(object, [&](Component& component) { component.OnCollisionExit(collision); });
}
void PhysicsCallbacks::Contact(const Ref<Object>& object, const ControllerContact& contact) {
  ForEach(object, [&](Component& component) { component.OnControllerContact(contact); });
}

}  // namespace engine
