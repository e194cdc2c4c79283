#pragma once

#include <memory>

#include "engine/core/Object.h"

namespace engine {

struct FreeBody;

// Moves its object with all colliders on and below it, up to the next rigid body. A kinematic one is moved by the game
// alone, through its object's pose or MoveTo.
class RigidBody : public Component {
 public:
  RigidBody();
  ~RigidBody() override;

  bool IsKinematic() const { return _isKinematic; }
  void SetIsKinematic(bool kinematic);
  void WakeUp();
  bool IsAsleep() const;

  float Mass() const { return _mass; }
  Vec3 Velocity() const { return _velocity; }
  void SetVelocity(const Vec3& velocity);
  // Radians per second about each axis.
  Vec3 AngularVelocity() const { return _angularVelocity; }
  void SetAngularVelocity(const Vec3& velocity);

  // Kilograms x metres per second, in the world's axes or in the body's own.
  void AddImpulse(const Vec3& impulse);
  void AddOwnImpulse(const Vec3& impulse);
  void AddAngularImpulse(const Vec3& impulse);
  void AddOwnAngularImpulse(const Vec3& impulse);

  // At once.
  Vec3 Position() const { return Owner().Position(); }
  void SetPosition(const Vec3& position) { Owner().SetPosition(position); }
  Quat Rotation() const { return Owner().Rotation(); }
  void SetRotation(const Quat& rotation) { Owner().SetRotation(rotation); }
  // By the next physics step.
  void MoveTo(const Vec3& position);
  void TurnTo(const Quat& rotation);

  bool FreezeRotation() const { return _freezeRotation; }
  void SetFreezeRotation(bool freeze);
  // How fast it leaves what it was put into, in metres per second.
  float MaxPushOutSpeed() const { return _maxPushOutSpeed; }
  void SetMaxPushOutSpeed(float speed) { _maxPushOutSpeed = speed; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPoseChanged() override;

 private:
  friend class Simulation;

  std::unique_ptr<FreeBody> _free;  // while the simulation moves it
  Vec3 _velocity;
  Vec3 _angularVelocity;
  Vec3 _goal;
  Quat _turnGoal;
  bool _hasGoal = false;
  bool _hasTurnGoal = false;

  bool _isKinematic = false;
  bool _useGravity = true;
  bool _freezeRotation = false;
  float _mass = 1;
  float _drag = 0;
  float _angularDrag = 0.05f;
  float _maxPushOutSpeed = 10;

  COMPONENT(RigidBody, Component)
  FIELDS(FIELD_AS(_isKinematic, "IsKinematic"), FIELD_AS(_useGravity, "UseGravity"),
         FIELD_AS(_freezeRotation, "FreezeRotation"), FIELD_AS(_mass, "Mass"), FIELD_AS(_drag, "Drag"),
         FIELD_AS(_angularDrag, "AngularDrag"), FIELD_AS(_maxPushOutSpeed, "MaxPushOutSpeed"))
};

}  // namespace engine
