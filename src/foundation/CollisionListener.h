/*
 * Turns the three collision callbacks of the engine into public events, so that other code can
 * react to an object's collisions without being a component on it. Each override hands on the
 * owner first and then the collision as it came.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/physics/Collision.h"

// Passes the collisions of its object on. The game itself doesn't use it.
class CollisionListener : public engine::Component {
 public:
  engine::Event<engine::Object&, const engine::Collision&> OnEnter;
  engine::Event<engine::Object&, const engine::Collision&> OnStay;
  engine::Event<engine::Object&, const engine::Collision&> OnExit;

 protected:
  void OnCollisionEnter(const engine::Collision& collision) override { OnEnter(Owner(), collision); }
  void OnCollisionStay(const engine::Collision& collision) override { OnStay(Owner(), collision); }
  void OnCollisionExit(const engine::Collision& collision) override { OnExit(Owner(), collision); }

  COMPONENT(CollisionListener, engine::Component)
  FIELDS()
};
