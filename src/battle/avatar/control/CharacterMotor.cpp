/*
 * Moves a character by working out a velocity in each step and handing it to the character
 * controller. UpdateFunction applies input, gravity and jumping, and explosions in that order,
 * follows a moving platform, then moves; the contacts of that move report the ground and the
 * platform through OnControllerContact. From them it decides whether he stands, and remembers his
 * place on the platform for the next step. OnPhysicsStep separately measures the platform's speed,
 * which he may take along when he leaves it.
 */
#include "battle/avatar/control/CharacterMotor.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Collision.h"
#include "engine/physics/RigidBody.h"
#include "engine/text/Format.h"

REGISTER(CharacterMotor)
REGISTER(CharacterPusher)

using engine::Time;
using engine::Vec3;

namespace {

// A contact whose normal rises more than this carries.
constexpr float LEAST_GROUND_NORMAL = 0.01f;
constexpr float STEEPEST_TAGGED_GROUND = 70;
// A press so many seconds before the landing still jumps.
constexpr float JUMP_PRESS_MEMORY = 0.2f;

Vec3 Flat(const Vec3& v) {
  return {v.x, 0, v.z};
}

}  // namespace

std::string CharacterMotorMovement::ToText() const {
  return Format(
      "maxForwardSpeed={0}, maxSidewaysSpeed={1}, maxBackwardsSpeed={2}, maxGroundAcceleration={3}, "
      "maxGroundDecceration={4}, maxAirAcceleration={5}, maxAirDecceration={6}",
      maxForwardSpeed, maxSidewaysSpeed, maxBackwardsSpeed, maxGroundAcceleration, maxGroundDecceration,
      maxAirAcceleration, maxAirDecceration);
}

engine::CharacterController& CharacterMotor::Controller() {
  // Looked up at the first use and kept.
  if (!_controller) {
    _controller = Get<engine::CharacterController>();
  }
  return *_controller;
}

void CharacterMotor::Reset() {
  _movement.velocity = _movement.frameVelocity = _inputMoveDirection = Vec3::Zero();
  // Else he would be drawn along by what he stood on before he was put elsewhere.
  _platform.activePlatform = nullptr;
  engine::Input::ResetAxes();
}

void CharacterMotor::SetExplosionForce(const Vec3& explosionSourcePosition, float power) {
  // Only the direction counts, not the distance. A later call replaces a push that is still
  // waiting.
  _explosionForce = (Owner().Position() - explosionSourcePosition).Normalised() * power * _explosionSpeed;
}

void CharacterMotor::UpdateFunction() {
  // Explosions come last because gravity on the ground caps the upward speed at 0, which would
  // swallow their lift.
  const Vec3 velocity = ApplyExplosionForces(ApplyGravityAndJumping(ApplyInputVelocityChange(_movement.velocity)));
  if (MoveWithPlatform()) {
    FollowPlatform();
  }

  // Pressed down, he stays on stairs and slopes that fall away under him.
  Vec3 offset = velocity * Time::Frame();
  // At least the horizontal way of this frame, which is enough to follow a slope of 45 degrees
  // down, and at least a step's height.
  const float pushDown = std::max(Flat(offset).Length(), Controller().StepOffset());
  if (_grounded) {
    offset.y -= pushDown;
  }
  // Cleared right before the move, so that what is read afterwards comes from the contacts of this
  // move alone.
  _platform.hitPlatform = nullptr;
  _groundNormal = Vec3::Zero();
  _movement.collisionFlags = Controller().Move(offset);
  _movement.lastHitPoint = _movement.hitPoint;
  _lastGroundNormal = _groundNormal;

  // The matrix is taken here, within a frame, so newPlatform tells the next physics step not to
  // measure a speed from it.
  if (_platform.enabled && _platform.hitPlatform && _platform.hitPlatform != _platform.activePlatform) {
    _platform.activePlatform = _platform.hitPlatform;
    _platform.lastMatrix = _platform.activePlatform->LocalToWorld();
    _platform.newPlatform = true;
  }
  // Stored without the push down, which would otherwise grow into falling speed. UpdateGroundState
  // may still add the platform's speed, so it has to follow.
  _movement.velocity = velocity;
  UpdateGroundState(pushDown);
  if (MoveWithPlatform()) {
    RememberPlaceOnPlatform();
  }
}

void CharacterMotor::UpdateGroundState(float pushDown) {
  const bool isCarried = _groundNormal.y > LEAST_GROUND_NORMAL;
  // He walked off an edge. The push down found no ground, so it is taken back, and he starts to
  // fall from the height he walked at. A jump has already cleared _grounded and doesn't come here.
  if (_grounded && !isCarried) {
    _grounded = false;
    _movement.velocity += TakePlatformVelocity();
    if (std::isnan(pushDown)) {
      engine::Log::Error("pushdownOffset is NAN!");
    } else {
      Owner().Move(Vec3::Up() * pushDown);
    }
  } else if (!_grounded && isCarried) {
    _grounded = true;
    _jumping.jumping = false;
  }
}

// ---- walking

Vec3 CharacterMotor::ApplyInputVelocityChange(Vec3 velocity) {
  if (!_canControl) {
    _inputMoveDirection = Vec3::Zero();
  }
  Vec3 desired = DesiredHorizontalVelocity();
  if (_platform.enabled && _platform.movementTransfer == MovementTransferOnJump::PermaTransfer) {
    desired = Flat(desired + _movement.frameVelocity);
  }
  if (_grounded) {
    // Turns the wish along the ground and keeps its length. With the normal (-0.6, 0.8, 0), a wish
    // of (10, 0, 0) becomes (8, 6, 0).
    desired = Cross(Cross(Vec3::Up(), desired), _groundNormal).Normalised() * desired.Length();
  } else {
    // Only the horizontal part is steered in the air; ApplyGravityAndJumping takes the vertical
    // speed from the last step again.
    velocity.y = 0;
  }

  const bool speedsUp = desired.SquaredLength() >= velocity.SquaredLength();
  const float limit = _grounded ? (speedsUp ? _movement.maxGroundDecceration : _movement.maxGroundAcceleration)
                                : (speedsUp ? _movement.maxAirDecceration : _movement.maxAirAcceleration);
  // Without control in the air he keeps his horizontal speed. Otherwise it changes by at most
  // limit times the frame: 30 at 0.02 seconds allows 0.6, so reaching 10 from rest takes a third
  // of a second.
  if (_grounded || _canControl) {
    velocity = MoveTowards(velocity, desired, limit * Time::Frame());
  }
  if (_grounded) {
    // The upward part is dropped on the ground; the downward part stays, so that he follows a
    // falling slope.
    velocity.y = std::min(velocity.y, 0.0f);
  }
  return velocity;
}

Vec3 CharacterMotor::DesiredHorizontalVelocity() const {
  const Vec3 local = Owner().DirectionToLocal(_inputMoveDirection);
  float speed = MaxSpeedInDirection(local);
  // Below a hundredth of the full speed the direction of movement says too little about a climb.
  if (_movement.clampSpeedOnSlopes && _grounded && _movement.velocity.SquaredLength() > speed * speed * 0.0001f) {
    const float climb = std::asin(std::clamp(_movement.velocity.Normalised().y, -1.0f, 1.0f)) * engine::DEGREES;
    const float slope = std::acos(std::clamp(_groundNormal.y, -1.0f, 1.0f)) * engine::DEGREES;
    // The angle he climbs at can't exceed that of the ground: moving up at 50 degrees on a slope
    // of 30 counts as 30. The curve can only lower the speed.
    speed = std::max(0.0f, std::min(speed, _movement.maxSpeedOnSlope.Evaluate(std::clamp(climb, -slope, slope))));
  }
  return Owner().DirectionToWorld(local * speed);
}

// On an ellipse with the sideways speed across and the forward or backward speed along.
float CharacterMotor::MaxSpeedInDirection(const Vec3& local) const {
  const float across = _movement.maxSidewaysSpeed;
  const float along = local.z > 0 ? _movement.maxForwardSpeed : _movement.maxBackwardsSpeed;
  const Vec3 direction = Flat(local).Normalised();
  if (across == 0 || along == 0) {
    // The ellipse is a line: he gets ahead only along it.
    constexpr float STRAIGHT = 0.999f;
    return std::abs(direction.z) > STRAIGHT ? along : std::abs(direction.x) > STRAIGHT ? across : 0;
  }
  // Squeezes the ellipse to a circle, takes the direction there and stretches it back. With 10
  // across and 5 along, the ratio is 0.5 and an exact diagonal gives about 6.3.
  const float ratio = along / across;
  const Vec3 onCircle = Vec3(direction.x, 0, direction.z / ratio).Normalised();
  return Vec3(onCircle.x, 0, onCircle.z * ratio).Length() * across;
}

// ---- jumping and falling

Vec3 CharacterMotor::ApplyGravityAndJumping(Vec3 velocity) {
  // A press is dated once, when it begins. StartJump forgets it, so a button that is held gets a
  // new date in the air, which is too old at the landing unless that comes within
  // JUMP_PRESS_MEMORY. Holding it thus doesn't make him hop on and on.
  if (!_inputJump || !_canControl) {
    _jumping.holdingJumpButton = false;
    _jumping.lastButtonDownTime = CharacterMotorJumping::NEVER;
  } else if (_jumping.lastButtonDownTime < 0) {
    _jumping.lastButtonDownTime = Time::Now();
  }

  const float fall = _movement.gravity * Time::Frame();
  if (!_grounded) {
    velocity.y = _movement.velocity.y - fall;
    // While the button is held, gravity is given back along the jump direction. With the default
    // values the speed is about 8.5, so this lasts 2 / 8.5 = 0.24 seconds and adds about 2 metres
    // to a straight jump.
    if (_jumping.jumping && _jumping.holdingJumpButton &&
        Time::Now() < _jumping.lastStartTime + engine::Div(_jumping.extraHeight, JumpSpeed())) {
      velocity += _jumping.jumpDir * fall;
    }
    velocity.y = std::max(velocity.y, -_movement.maxFallSpeed);
    return velocity;
  }

  velocity.y = std::min(0.0f, velocity.y) - fall;
  if (_jumping.enabled && _canControl && Time::Now() - _jumping.lastButtonDownTime < JUMP_PRESS_MEMORY) {
    return StartJump(velocity);
  }
  _jumping.holdingJumpButton = false;
  return velocity;
}

Vec3 CharacterMotor::StartJump(Vec3 velocity) {
  // Cleared at once, so that UpdateFunction doesn't press him down in the very step he jumps.
  _grounded = false;
  _jumping.jumping = true;
  _jumping.lastStartTime = Time::Now();
  _jumping.lastButtonDownTime = CharacterMotorJumping::NEVER;
  _jumping.holdingJumpButton = true;

  // The normal's height is the cosine of the slope: with a limit of 45 degrees, ground whose
  // normal rises 0.71 or less is too steep.
  const bool tooSteep = _groundNormal.y <= std::cos(Controller().SlopeLimit() * engine::RADIANS);
  const Vec3 ground = _groundNormal == Vec3::Zero() ? Vec3::Up() : _groundNormal;
  _jumping.jumpDir = SphericalBlend(Vec3::Up(), ground, tooSteep ? _jumping.steepPerpAmount : _jumping.perpAmount);
  // The old vertical speed is dropped, so falling or running downhill doesn't weaken the jump.
  return Flat(velocity) + _jumping.jumpDir * JumpSpeed() + TakePlatformVelocity();
}

float CharacterMotor::JumpSpeed() const {
  // The speed that rises to baseHeight against gravity, the root of 2gh: for 2 metres and 18 it is
  // the root of 72, about 8.5.
  return std::sqrt(std::max(0.0f, 2 * _jumping.baseHeight * _movement.gravity));
}

Vec3 CharacterMotor::ApplyExplosionForces(Vec3 velocity) {
  // Taken out as it is read, so a push acts in one step only.
  Vec3 push = std::exchange(_explosionForce, Vec3::Zero());
  if (push == Vec3::Zero()) {
    return velocity;
  }
  // On the ground a push into it is cut off, and he counts as airborne, so that the push down
  // doesn't hold him.
  if (std::exchange(_grounded, false)) {
    push.y = std::max(push.y, 0.0f);
  }
  return velocity + push;
}

void CharacterMotor::OnControllerContact(const engine::ControllerContact& contact) {
  if (AngleBetween(contact.Normal, Vec3::Up()) > STEEPEST_TAGGED_GROUND) {
    _colliderTag.clear();
  } else {
    _colliderTag = contact.Object->Tag();
  }

  // The edge of a step carries like its top.
  const Vec3 normal = contact.Collider->IsBox() ? Vec3::Up() : contact.Normal;
  // Of several contacts in one move the flattest wins, and only while he moves down, so walls and
  // ceilings never become ground.
  if (normal.y > 0 && normal.y > _groundNormal.y && contact.Direction.y < 0) {
    // Within about 3 centimetres of the last spot the last normal stays, which keeps it from
    // flickering between the faces of an edge.
    const bool isSameSpot =
        (contact.Point - _movement.lastHitPoint).SquaredLength() <= 0.001f && _lastGroundNormal != Vec3::Zero();
    _groundNormal = isSameSpot ? _lastGroundNormal : normal;
    _platform.hitPlatform = contact.Collider->Owner();
    _movement.hitPoint = contact.Point;
    // On the ground he no longer carries along the speed of a platform he left.
    _movement.frameVelocity = Vec3::Zero();
  }
}

// ---- platforms

bool CharacterMotor::MoveWithPlatform() const {
  return _platform.enabled && _platform.activePlatform &&
         (_grounded || _platform.movementTransfer == MovementTransferOnJump::PermaLocked);
}

void CharacterMotor::FollowPlatform() {
  const engine::Object& platform = *_platform.activePlatform;
  // How far the platform has taken the remembered point since the last step.
  const Vec3 shift = platform.PointToWorld(_platform.activeLocalPoint) - _platform.activeGlobalPoint;
  // Only the turn about the upright axis is passed on, so a tilting platform doesn't tilt him.
  const float yaw =
      (platform.Rotation() * _platform.activeLocalRotation * _platform.activeGlobalRotation.Inverse()).Angles().y;
  if (shift != Vec3::Zero()) {
    Controller().Move(shift);
  }
  if (yaw != 0) {
    Owner().RotateLocal({0, yaw, 0});
  }
}

void CharacterMotor::RememberPlaceOnPlatform() {
  const engine::CharacterController& body = Controller();
  const engine::Object& platform = *_platform.activePlatform;
  // The middle of the capsule's lower round end: with a centre at 1, a height of 2 and a radius of
  // 0.4 it lies 0.4 above his position.
  _platform.activeGlobalPoint =
      Owner().Position() + Vec3::Up() * (body.Centre().y - body.Height() * 0.5f + body.Radius());
  _platform.activeLocalPoint = platform.PointToLocal(_platform.activeGlobalPoint);
  _platform.activeGlobalRotation = Owner().Rotation();
  _platform.activeLocalRotation = platform.Rotation().Inverse() * _platform.activeGlobalRotation;
}

// What he keeps of the platform's speed as he leaves it.
Vec3 CharacterMotor::TakePlatformVelocity() {
  if (!_platform.enabled || (_platform.movementTransfer != MovementTransferOnJump::InitTransfer &&
                             _platform.movementTransfer != MovementTransferOnJump::PermaTransfer)) {
    return Vec3::Zero();
  }
  // Also kept in frameVelocity, which PermaTransfer adds to his wish in each step until he touches
  // ground again.
  return _movement.frameVelocity = _platform.platformVelocity;
}

void CharacterMotor::OnPhysicsStep() {
  if (!_platform.enabled) {
    return;
  }
  if (!_platform.activePlatform) {
    _platform.platformVelocity = Vec3::Zero();
    return;
  }
  const engine::Matrix& matrix = _platform.activePlatform->LocalToWorld();
  // A speed needs two matrices one physics step apart, so the first step on a new platform only
  // stores one. Later, 0.04 metres in a step of 0.02 seconds give a speed of 2.
  if (!_platform.newPlatform) {
    const Vec3& point = _platform.activeLocalPoint;
    _platform.platformVelocity = (matrix.Point(point) - _platform.lastMatrix.Point(point)) / Time::PhysicsStep();
  }
  _platform.lastMatrix = matrix;
  _platform.newPlatform = false;
}

void CharacterPusher::OnControllerContact(const engine::ControllerContact& contact) {
  // What he stands on isn't pushed.
  constexpr float LOWEST_DIRECTION = -0.3f;
  const engine::Ref<engine::RigidBody> body = contact.Collider->Body();
  if (body && !body->IsKinematic() && contact.Direction.y >= LOWEST_DIRECTION) {
    // Replaces the speed of the body instead of adding to it, so repeated contacts don't build it
    // up.
    body->SetVelocity(Flat(contact.Direction) * _pushPower);
  }
}
