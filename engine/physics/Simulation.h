#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/physics/Collision.h"

class btCollisionObject;
class btCollisionShape;
class btCompoundShape;
class btDiscreteDynamicsWorld;
class btRigidBody;
class btTypedConstraint;

namespace engine {

class Joint;

// A rigid body while it moves freely.
struct FreeBody {
  FreeBody();
  ~FreeBody();

  std::vector<std::unique_ptr<btCollisionShape>> Parts;
  std::unique_ptr<btCompoundShape> Shape;
  std::unique_ptr<btRigidBody> Body;
  std::vector<Collider*> Colliders;  // one for each part
  Vec3 Middle;                       // the centre of mass, from the object's origin in its own axes
  bool Moved = false;                // by the game, since the last step
};

// Moves free rigid bodies. It holds only them and the colliders that lie near, so that a world without free bodies
// costs nothing.
class Simulation {
 public:
  static Simulation& Shared();

  void Add(RigidBody& body);
  void Remove(RigidBody& body);
  // The body was switched between free and kinematic, or another lasting value changed.
  void Rebuild(RigidBody& body);
  // For those who can't wait for the next step. None while it is kinematic.
  FreeBody* Free(RigidBody& body);

  void Add(Joint& joint);
  void Remove(Joint& joint);
  void Rebuild(Joint& joint) { Release(joint); }

  // A collider left the world, or came, or has another size.
  void Forget(Collider& collider);
  void Reshape(Collider& collider);
  // Its object may hang below another body than before.
  void CheckCarrier(Collider& collider);

  void Step(float seconds);

 private:
  struct Library;
  struct Touch {
    Collision AsFirst;
    Collision AsSecond;
  };
  using Pair = std::pair<std::uint64_t, std::uint64_t>;

  Simulation();
  void Build(RigidBody& body);
  void Release(RigidBody& body);
  void ReleaseOuter(const RigidBody& body);
  void Build(Joint& joint);
  void Release(Joint& joint);
  void FollowConnected(Joint& joint);
  void Release(Collider& collider);
  void WakeNear(const btCollisionObject& object);
  void MoveKinematic();
  void ReleaseResized();
  void Surround();
  void ReadIn();
  void WriteBack();
  void Report();

  std::unique_ptr<Library> _library;
  std::vector<RigidBody*> _bodies;
  std::vector<Joint*> _joints;
  std::vector<Collider*> _fixed;
  std::map<Pair, Touch> _touches;
  int _reportedManifolds = 0;
  bool _writing = false;

  friend class RigidBody;
};

}  // namespace engine
