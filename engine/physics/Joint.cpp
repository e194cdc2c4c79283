/*
 * Keeps a joint registered with the shared simulation while it is enabled, and records its rest
 * pose when it is created or connected. Changing the anchor or limits rebuilds it around the same
 * rest pose.
 */
#include "engine/physics/Joint.h"

#include <BulletDynamics/ConstraintSolver/btTypedConstraint.h>

#include "engine/physics/Simulation.h"

namespace engine {

REGISTER(Joint)

Joint::Joint() = default;
Joint::~Joint() {
  Simulation::Shared().Remove(*this);
}

void Joint::OnCreated() {
  Component::OnCreated();
  KeepRest();
}

void Joint::OnEnabled() {
  Component::OnEnabled();
  Simulation::Shared().Add(*this);
}

void Joint::OnDisabled() {
  Simulation::Shared().Remove(*this);
  Component::OnDisabled();
}

void Joint::KeepRest() {
  const Object& own = Owner();
  _restPosition = own.Position();
  _restRotation = own.Rotation();
  if (_connectedBody) {
    // Subtracting the body's position must come before turning back by its rotation. An unrotated
    // body at (5, 0, 0) and an owner at (5, 2, 0) give (0, 2, 0).
    const Quat back = _connectedBody->Rotation().Inverse();
    _restPosition = back * (_restPosition - _connectedBody->Position());
    _restRotation = back * _restRotation;
  }
}

void Joint::SetConnectedBody(const Ref<RigidBody>& body) {
  _connectedBody = body;
  KeepRest();
  Simulation::Shared().Rebuild(*this);
}

void Joint::SetAnchor(const Vec3& anchor) {
  _anchor = anchor;
  Simulation::Shared().Rebuild(*this);
}

void Joint::SetLimits(float lowTwist, float highTwist, float swing, float swing2) {
  _lowTwist = lowTwist;
  _highTwist = highTwist;
  _swing = swing;
  _swing2 = swing2;
  Simulation::Shared().Rebuild(*this);
}

}  // namespace engine
