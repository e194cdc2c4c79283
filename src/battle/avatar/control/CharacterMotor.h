#pragma once

#include <limits>

#include "engine/math/Curve.h"
#include "engine/physics/CharacterController.h"

// Metres and seconds.
struct CharacterMotorMovement {
  static constexpr float Gravity = 18;

  float maxForwardSpeed = 10;
  float maxSidewaysSpeed = 10;
  float maxBackwardsSpeed = 10;
  bool clampSpeedOnSlopes = false;
  engine::Curve maxSpeedOnSlope{{{-90, 10}, {0, 10}, {90, 0}}};  // by the slope in degrees
  // Against their names, the decelerations limit speeding up and the accelerations slowing down.
  float maxGroundAcceleration = 30;
  float maxGroundDecceration = 30;
  float maxAirAcceleration = 30;
  float maxAirDecceration = 30;
  float gravity = Gravity;
  float maxFallSpeed = 30;

  engine::CollisionFlags collisionFlags = engine::CollisionFlags::None;
  engine::Vec3 velocity;
  engine::Vec3 frameVelocity;  // what is left of the speed of a platform
  engine::Vec3 hitPoint;
  engine::Vec3 lastHitPoint{std::numeric_limits<float>::infinity(), 0, 0};

  std::string ToText() const;

  FIELDS(maxForwardSpeed, maxSidewaysSpeed, maxBackwardsSpeed, clampSpeedOnSlopes, maxSpeedOnSlope,
         maxGroundAcceleration, maxGroundDecceration, maxAirAcceleration, maxAirDecceration, maxFallSpeed)
};

struct CharacterMotorJumping {
  static constexpr float NEVER = -100;

  bool enabled = true;
  float baseHeight = 2;
  float extraHeight = 2;  // while the button stays down
  // How far a jump leans away from the ground, and from ground that is too steep: 0 = straight up.
  float perpAmount = 0;
  float steepPerpAmount = 0.5f;

  bool jumping = false;
  bool holdingJumpButton = false;
  float lastStartTime = 0;
  float lastButtonDownTime = NEVER;
  engine::Vec3 jumpDir = engine::Vec3::Up();

  FIELDS(enabled, baseHeight, extraHeight, perpAmount, steepPerpAmount)
};

// What one who leaves a platform keeps of its speed: nothing, a first push, all of it, or he stays tied to it.
NAMED_ENUM(MovementTransferOnJump, None, InitTransfer, PermaTransfer, PermaLocked)

struct CharacterMotorMovingPlatform {
  bool enabled = true;
  MovementTransferOnJump movementTransfer = MovementTransferOnJump::PermaTransfer;

  engine::Ref<engine::Object> hitPlatform;
  engine::Ref<engine::Object> activePlatform;
  engine::Vec3 activeLocalPoint;
  engine::Vec3 activeGlobalPoint;
  engine::Quat activeLocalRotation;
  engine::Quat activeGlobalRotation;
  engine::Matrix lastMatrix;
  engine::Vec3 platformVelocity;
  bool newPlatform = false;

  FIELDS(enabled, movementTransfer)
};

// Walks, jumps and falls with the character controller of its object. Whoever steers it sets the input and the speeds,
// and steps it once a frame.
class CharacterMotor : public engine::Component {
 public:
  void UpdateFunction();
  // Stands still.
  void Reset();
  // Pushes it away from the source in the next step; a power of 0 takes a waiting push back.
  void SetExplosionForce(const engine::Vec3& explosionSourcePosition, float power);

  void SetCanControl(bool canControl) { _canControl = canControl; }
  // In the world; shorter than 1 asks for less than the full speed.
  void SetInputMoveDirection(const engine::Vec3& direction) { _inputMoveDirection = direction; }
  void SetInputJump(bool jump) { _inputJump = jump; }
  CharacterMotorMovement& Movement() { return _movement; }
  CharacterMotorJumping& Jumping() { return _jumping; }
  CharacterMotorMovingPlatform& MovingPlatform() { return _platform; }

  bool Grounded() const { return _grounded; }
  const engine::Vec3& GroundNormal() const { return _groundNormal; }
  // Of what it last touched; empty when that was steeper than 70 degrees.
  const std::string& ColliderTag() const { return _colliderTag; }

 protected:
  void OnPhysicsStep() override;
  void OnControllerContact(const engine::ControllerContact& contact) override;

 private:
  engine::CharacterController& Controller();
  engine::Vec3 ApplyInputVelocityChange(engine::Vec3 velocity);
  engine::Vec3 DesiredHorizontalVelocity() const;
  float MaxSpeedInDirection(const engine::Vec3& local) const;
  engine::Vec3 ApplyGravityAndJumping(engine::Vec3 velocity);
  engine::Vec3 StartJump(engine::Vec3 velocity);
  float JumpSpeed() const;
  engine::Vec3 ApplyExplosionForces(engine::Vec3 velocity);
  void UpdateGroundState(float pushDown);
  bool MoveWithPlatform() const;
  void FollowPlatform();
  void RememberPlaceOnPlatform();
  engine::Vec3 TakePlatformVelocity();

  bool _canControl = true;
  engine::Vec3 _inputMoveDirection;
  bool _inputJump = false;
  engine::Vec3 _explosionForce;
  float _explosionSpeed = 1;
  bool _grounded = true;
  engine::Vec3 _groundNormal;
  engine::Vec3 _lastGroundNormal;
  std::string _colliderTag;
  CharacterMotorMovement _movement;
  CharacterMotorJumping _jumping;
  CharacterMotorMovingPlatform _platform;
  engine::Ref<engine::CharacterController> _controller;

  COMPONENT(CharacterMotor, engine::Component)
  FIELDS(FIELD_AS(_explosionSpeed, "explosionSpeed"), FIELD_AS(_movement, "movement"), FIELD_AS(_jumping, "jumping"),
         FIELD_AS(_platform, "movingPlatform"))
};

// Pushes the loose things that the character controller of its object walks into.
class CharacterPusher : public engine::Component {
 protected:
  void OnControllerContact(const engine::ControllerContact& contact) override;

 private:
  float _pushPower = 2;

  COMPONENT(CharacterPusher, engine::Component)
  FIELDS(FIELD_AS(_pushPower, "pushPower"))
};
