#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/physics/RigidBody.h"

class btTypedConstraint;

namespace engine {

// Holds its object's rigid body to another one at a point and limits how far it turns there: the joints of a rag-doll.
// The pose in which they were created or connected is the middle of the limits.
class Joint : public Component {
 public:
  Joint();
  ~Joint() override;

  // None holds it to the world.
  Ref<RigidBody> ConnectedBody() const { return _connectedBody; }
  void SetConnectedBody(const Ref<RigidBody>& body);
  // Where they are held together, in the space of this object.
  void SetAnchor(const Vec3& anchor);
  // Degrees: about the twist axis from low to high, and to either side about the two others.
  void SetLimits(float lowTwist, float highTwist, float swing, float swing2);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Simulation;
  void KeepRest();

  std::unique_ptr<btTypedConstraint> _link;  // while the simulation holds them
  // This object as seen from the connected one.
  Vec3 _restPosition;
  Quat _restRotation;

  Ref<RigidBody> _connectedBody;
  Vec3 _anchor;
  Vec3 _axis = Vec3::Right();
  Vec3 _swingAxis = Vec3::Up();
  float _lowTwist = -20;
  float _highTwist = 70;
  float _swing = 40;
  float _swing2 = 40;

  COMPONENT(Joint, Component)
  FIELDS(FIELD_AS(_connectedBody, "ConnectedBody"), FIELD_AS(_anchor, "Anchor"), FIELD_AS(_axis, "Axis"),
         FIELD_AS(_swingAxis, "SwingAxis"), FIELD_AS(_lowTwist, "LowTwist"), FIELD_AS(_highTwist, "HighTwist"),
         FIELD_AS(_swing, "Swing"), FIELD_AS(_swing2, "Swing2"))
};

}  // namespace engine
