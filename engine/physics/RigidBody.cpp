/*
 * Keeps a body's lasting state (velocities, goals, settings) and leaves the moving to Simulation,
 * which holds a library body in _free while the body moves freely. The velocity setters write the
 * fields and wake the body; the next step reads them in and writes the result back. A switch to
 * kinematic or frozen rotation goes through Rebuild, as it needs a library body made anew.
 */
#include "engine/physics/RigidBody.h"

#include <btBulletDynamicsCommon.h>

#include "engine/physics/Bullet.h"
#include "engine/physics/Simulation.h"

namespace engine {

REGISTER(RigidBody)

RigidBody::RigidBody() = default;
RigidBody::~RigidBody() {
  Simulation::Shared().Remove(*this);
}

void RigidBody::OnEnabled() {
  Component::OnEnabled();
  WatchPose();
  Simulation::Shared().Add(*this);
}

void RigidBody::OnDisabled() {
  Simulation::Shared().Remove(*this);
  Simulation::Shared().ReleaseOuter(*this);
  Component::OnDisabled();
}

void RigidBody::OnPoseChanged() {
  // _writing is set while WriteBack places the object, so a pose that came from the library is not
  // sent back as a move by the game.
  if (_free != nullptr && !Simulation::Shared()._writing) {
    _free->Moved = true;
  }
}

void RigidBody::SetIsKinematic(bool kinematic) {
  if (_isKinematic != kinematic) {
    _isKinematic = kinematic;
    _velocity = {};
    _angularVelocity = {};
    Simulation::Shared().Rebuild(*this);
  }
}

void RigidBody::WakeUp() {
  if (_free != nullptr) {
    _free->Body->activate(true);
  }
}

bool RigidBody::IsAsleep() const {
  return _free != nullptr && !_free->Body->isActive();
}

void RigidBody::SetFreezeRotation(bool freeze) {
  _freezeRotation = freeze;
  Simulation::Shared().Rebuild(*this);
}

void RigidBody::SetVelocity(const Vec3& velocity) {
  if (!_isKinematic) {
    _velocity = velocity;
    WakeUp();
  }
}

void RigidBody::SetAngularVelocity(const Vec3& velocity) {
  if (!_isKinematic) {
    _angularVelocity = velocity;
    WakeUp();
  }
}

void RigidBody::AddImpulse(const Vec3& impulse) {
  SetVelocity(_velocity + impulse / _mass);
}

void RigidBody::AddOwnImpulse(const Vec3& impulse) {
  AddImpulse(Rotation() * impulse);
}

void RigidBody::AddAngularImpulse(const Vec3& impulse) {
  // The inverse inertia belongs to the library body, so Free builds that at once if it can.
  if (FreeBody* free = Simulation::Shared().Free(*this)) {
    SetAngularVelocity(_angularVelocity + FromBullet(free->Body->getInvInertiaTensorWorld() * ToBullet(impulse)));
  }
}

void RigidBody::AddOwnAngularImpulse(const Vec3& impulse) {
  AddAngularImpulse(Rotation() * impulse);
}

void RigidBody::MoveTo(const Vec3& position) {
  _goal = position;
  _hasGoal = true;
}

void RigidBody::TurnTo(const Quat& rotation) {
  _turnGoal = rotation;
  _hasTurnGoal = true;
}

}  // namespace engine
