#pragma once

#include "engine/core/Life.h"
#include "engine/math/Vectors.h"

namespace engine {

class Collider;
class Object;
class RigidBody;

// Two things touch, at least one of them a free rigid body. As one of the two hears it.
struct Collision {
  Ref<engine::Collider> Own;
  Ref<engine::Collider> Collider;  // the other one
  // The other's rigid body, if any, and the object of it, else that of the collider.
  Ref<engine::RigidBody> Body;
  Ref<engine::Object> Object;
  Vec3 Point;
  Vec3 Normal;  // away from the other
  Vec3 RelativeVelocity;
};

// What a character controller ran into during a move.
struct ControllerContact {
  Ref<engine::Collider> Collider;
  Ref<engine::Object> Object;  // as in Hit
  Vec3 Point;
  Vec3 Normal;
  // Of the pass that met it, not of the whole move: up, sideways or down. Of length 1.
  Vec3 Direction;
  float Distance = 0;  // how far this pass wanted to go
};

}  // namespace engine
