/*
 * Moves the local player: fingers or keys become a stick vector in pixels, which decides running
 * and speed, a motor moves a body, and the resulting position goes to the soldier controller. With
 * prediction, that body is a calculator borrowed from CharacterManager, and the player follows its
 * recorded path with a delay; otherwise his own body moves. _motor points at the motor in use.
 * Init comes first, Spawn and Kill reset the motion for each life, and Release gives the
 * calculator back.
 */
#include "battle/avatar/control/MoveController.h"

#include <cmath>
#include <limits>

#include "battle/avatar/control/CharacterMotor.h"
#include "battle/avatar/control/HudControls.h"
#include "battle/avatar/control/SoldierController.h"
#include "battle/avatar/players/CharacterManager.h"
#include "battle/avatar/players/FirstLookBattlePlayer.h"
#include "battle/core/BattleServerTimeManager.h"
#include "battle/hud/input/InputManager.h"
#include "battle/hud/input/TRInput.h"
#include "data/config/Configuration.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"

REGISTER(MoveController)

using engine::Key;
using engine::Vec2;
using engine::Vec3;

namespace {

// Pixels: the shortest push of the stick that counts, and, squared, the dead zone of a stick smaller than that.
constexpr float MIN_MOVE_SPEED = 30;
constexpr float MOVE_CONTROL_RADIUS = 64;

// From the middle of the stick to the first of its fingers.
std::optional<Vec2> StickOfFinger(const InputManager& fingers) {
  for (const auto& [id, finger] : fingers.Touches()) {
    if (HudControls::IsForStick(finger)) {
      // A finger in another phase, such as one just put down, still claims the stick but leaves it
      // centred. The keys are asked when no finger is on the stick at all.
      const engine::TouchPhase phase = finger.Touch().Phase;
      const bool holds = phase == engine::TouchPhase::Moved || phase == engine::TouchPhase::Stationary;
      return holds ? finger.Touch().Position - HudControls::StickCentre() : Vec2();
    }
  }
  return std::nullopt;
}

// A key pushes the stick beyond its rim, so that going forward for long enough is running; but only to the rim while he
// sneaks, which running would end.
Vec2 StickOfKeys(bool sneaks) {
  const auto held = [](Key bound, Key arrow) {
    return engine::Input::KeyHeld(bound) || engine::Input::KeyHeld(arrow) ? 1.0f : 0.0f;
  };
  // Opposite keys cancel out, and a bound key held together with its arrow counts once.
  const Vec2 direction(held(TRInput::RightStrafe, Key::Right) - held(TRInput::LeftStrafe, Key::Left),
                       held(TRInput::Forward, Key::Up) - held(TRInput::Backward, Key::Down));
  // With a radius of 100, forward is 130, which UpdateRunning takes as beyond the rim; sneaking
  // gives exactly 100, which it doesn't.
  return direction * (HudControls::StickRadius() + (sneaks ? 0 : MIN_MOVE_SPEED));
}

// Scales pixels to a length of at most 1. With a radius of 100, a push of 50 gives 0.5 and one of
// 130 gives 1. The dead zone below matters when the radius is 8 pixels or less, since longer
// pushes pass it.
Vec3 NormalizeMoveDirection(const Vec3& stick) {
  const float radius = HudControls::StickRadius();
  if (stick.Length() < radius) {
    return stick / radius;
  }
  return stick.SquaredLength() > MOVE_CONTROL_RADIUS ? stick.Normalised() : Vec3::Zero();
}

}  // namespace

// ---- a battle, and a life in it

void MoveController::Init(SoldierController& soldierController) {
  _soldierController = &soldierController;
  _motor = Get<CharacterMotor>();
  _prediction = _motorPrediction;
  if (UseMotorPrediction()) {
    // 0 stands for none; taken at its word it would keep him where he is.
    const float smoothing = Configuration::MotorPredictionSmooth();
    _motorPredictionSmooth = smoothing > 0 ? smoothing : 1;
    _prediction = Configuration::MotorPrediction();
    // This redirects _motor to the calculator, so it has to come before SetUpMotor, which would
    // otherwise set the limits on the wrong one.
    TakeCalculator();
  }
  SetUpMotor();
  SetEnabled(true);
  _runningSetStartTime.reset();
}

void MoveController::TakeCalculator() {
  _calculator = CharacterManager::GetPlayerCalculator(Owner().Parent());
  // The calculator starts where the player stands, so that following it doesn't begin with a leap.
  _calculator->SetPosition(Owner().Position());
  _calculator->SetLocalRotation(Owner().LocalRotation());
  // His own collider, motor and pusher rest while the calculator moves in his place.
  EnableOwnBody(false);
  _motor = _calculator->Get<CharacterMotor>();
}

void MoveController::Release() {
  CharacterManager::ReturnPlayerCalculator(std::exchange(_calculator, nullptr));
  EnableOwnBody(true);
  // The calculator has been returned, so its motor must not be used any longer.
  _motor = Get<CharacterMotor>();
  _soldierController = nullptr;
}

void MoveController::EnableOwnBody(bool enabled) {
  Get<engine::CharacterController>()->SetEnabled(enabled);
  Get<CharacterMotor>()->SetEnabled(enabled);
  Get<CharacterPusher>()->SetEnabled(enabled);
}

void MoveController::SetUpMotor() {
  // The calculator changes its speed at once: the player, who follows it, is smoothed anyway.
  const auto limit = [this](float value) { return UseMotorPrediction() ? std::numeric_limits<float>::max() : value; };
  const MotorSettings& settings = _soldierController->SoldierControlSettings().MotorSettings();
  CharacterMotorMovement& movement = _motor->Movement();
  movement.maxGroundAcceleration = limit(settings.GroundAcceleration);
  movement.maxGroundDecceration = limit(settings.GroundDecceration);
  movement.maxAirAcceleration = limit(settings.AirAcceleration);
  movement.maxAirDecceration = limit(settings.AirDecceration);
  // These heights last until the first UpdateMotor, which replaces them with Jump and 0.
  _motor->Jumping().baseHeight = _motor->Jumping().extraHeight = settings.JumpHeight;
}

void MoveController::Spawn(const Vec3& position) {
  if (_calculator) {
    _calculator->SetLocalRotation(Owner().LocalRotation());
    _calculator->SetPosition(position);
  }
  // Without this the smoothing would glide him here from the place where he died.
  _avePosition = position;
  // The old path goes as well, or the delayed reading could return places from the last life.
  _timeSpaceCurve = {};
  // Times on the path count from here.
  _spawnTime = BattleServerTimeManager::NetworkTime();
  _inAir = _inAirLocal = false;
  Kill();
}

void MoveController::Kill() {
  // A push from an explosion and a run in progress must not carry over into the next life.
  _motor->SetExplosionForce(Vec3::Zero(), 0);
  _motor->Reset();
  _runningSetStartTime.reset();
  _isRunning = _isMoving = false;
}

// ---- one frame

void MoveController::UpdateFunction(bool isControllBlocked, const PlayerMotionState& motionState,
                                    float weaponSpeedMultiplier) {
  if (!ActiveAndEnabled()) {
    return;
  }
  // The order matters: UpdateRunning sets _isRunning before UpdateSpeed reads it, and
  // UpdatePosition reads where the motor has just moved the body. Running is judged by the stick
  // in pixels, since the scaled direction no longer tells how far beyond the rim it is.
  const Vec3 stick = UpdateMoveDirection(isControllBlocked);
  _inputDirection = NormalizeMoveDirection(stick);
  UpdateRunning(stick, motionState);
  UpdateMotor(_inputDirection, UpdateSpeed(weaponSpeedMultiplier, motionState));
  UpdateGUIController(_inputDirection);
  UpdatePosition();
}

void MoveController::UpdateFunctionSimple(bool isControllBlocked, const PlayerMotionState& motionState,
                                          float weaponSpeedMultiplier) {
  if (!ActiveAndEnabled()) {
    return;
  }
  const Vec3 stick = UpdateMoveDirectionSimple(isControllBlocked);
  // Here the tilt of the stick changes the speed instead of the direction's length. With a
  // crouching speed of 2, a full speed of 6 and the stick halfway out, he moves at 4. A push
  // beyond the rim counts as 1.
  const Vec3 inclination = ClampLength(stick / HudControls::StickRadius(), 1);
  UpdateRunning(stick, motionState);
  const float slowest =
      _soldierController->SoldierControlSettings().MotorSettings().CrouchSpeed * weaponSpeedMultiplier;
  UpdateMotor(stick.Normalised(),
              engine::Lerp(slowest, UpdateSpeed(weaponSpeedMultiplier, motionState), inclination.Length()));
  UpdateGUIController(inclination);
  UpdatePosition();
}

Vec3 MoveController::UpdateMoveDirectionSimple(bool isControllBlocked) {
  // The motor is told in both cases, so control returns with the first unblocked frame.
  _motor->SetCanControl(!isControllBlocked);
  if (isControllBlocked) {
    return Vec3::Zero();
  }
  const bool sneaks = _soldierController->LocalPlayer()->MotionState().Crouch || engine::Input::KeyHeld(Key::LeftShift);
  const Vec2 stick = StickOfFinger(*_soldierController->InputManager()).value_or(StickOfKeys(sneaks));
  // Up on the screen becomes forward, which is z.
  return {stick.x, 0, stick.y};
}

Vec3 MoveController::UpdateMoveDirection(bool isControllBlocked) {
  const Vec3 stick = UpdateMoveDirectionSimple(isControllBlocked);
  // Below a hundredth of a pixel the stick counts as centred. Anything more is stretched to the
  // shortest push: 5 pixels become 30, which is 0.3 at a radius of 100.
  if (stick.SquaredLength() <= 0.0001f) {
    return Vec3::Zero();
  }
  return stick.Length() < MIN_MOVE_SPEED ? stick.Normalised() * MIN_MOVE_SPEED : stick;
}

void MoveController::UpdateRunning(const Vec3& stick, const PlayerMotionState& motionState) {
  // Running needs a push beyond the rim and within 45 degrees of straight ahead.
  const bool wantsToRun = stick.z > HudControls::StickRadius() && stick.z >= std::abs(stick.x) && !motionState.Aim &&
                          !motionState.Shooting && !motionState.InAirLocal;
  if (!wantsToRun) {
    // Any interruption starts the delay over again.
    _runningSetStartTime.reset();
  } else if (!_runningSetStartTime) {
    _runningSetStartTime = engine::Time::Now();
  }
  // The start time is read after wantsToRun has been tested, and then it has a value, set above at
  // the latest.
  _isRunning = wantsToRun && engine::Time::Now() - *_runningSetStartTime > Configuration::RunOnDelay();
  _isMoving = stick != Vec3::Zero();
}

float MoveController::UpdateSpeed(float weaponSpeedMultiplier, const PlayerMotionState& motionState) {
  // Crouching, walking and being stunned all share the crouching speed. Otherwise running or
  // aiming takes the running speed, and the rest takes the plain one.
  const bool isSlow = motionState.Crouch || motionState.Walk || motionState.Stunned;
  return _soldierController->SoldierControlSettings().GetSpeed(!_isRunning && !motionState.Aim, isSlow) *
         weaponSpeedMultiplier;
}

bool MoveController::IsJumpInputActive() {
  const bool jumps = HudControls::IsJumpPressed();
  // A jump also stands him up by letting go of the crouch button.
  if (jumps && _soldierController->LocalPlayer()->MotionState().Crouch) {
    HudControls::ReleaseCrouch();
  }
  return jumps;
}

void MoveController::UpdateMotor(const Vec3& direction, float speed) {
  const MotorSettings& settings = _soldierController->SoldierControlSettings().MotorSettings();
  // The direction is in the player's own axes, so his rotation turns it into the world's.
  _motor->SetInputMoveDirection(Owner().Rotation() * direction);
  _motor->Owner().SetRotation(Owner().Rotation());
  // The button is asked first, so crouching ends even when the jump is refused. _inAirLocal still
  // comes from the previous frame, as UpdatePosition runs later; with prediction it describes the
  // delayed body.
  _motor->SetInputJump(IsJumpInputActive() && !_inAirLocal && !_motor->ColliderTag().empty());

  CharacterMotorMovement& movement = _motor->Movement();
  movement.maxForwardSpeed = movement.maxBackwardsSpeed = speed;
  movement.maxSidewaysSpeed = speed * settings.StrafeCoefficient;
  _motor->Jumping().baseHeight = settings.Jump;
  _motor->Jumping().extraHeight = 0;
  // The motor steps here, after its inputs and limits for this frame are in place.
  _motor->UpdateFunction();
}

void MoveController::UpdateGUIController(const Vec3& direction) {
  const MotorSettings& settings = _soldierController->SoldierControlSettings().MotorSettings();
  // While he runs, the marker goes past the rim, to 1.5 straight ahead, unless running is no
  // faster or slower than his plain speed.
  const float stretch = _isRunning && settings.RunSpeed != settings.Speed ? 1.5f : 1;
  HudControls::SetStickMarker({direction.x, direction.z * stretch});
}

void MoveController::UpdatePosition() {
  const engine::Object& body = _motor->Owner();
  _inAir = !_motor->Grounded();
  if (UseMotorPrediction()) {
    // The battle's clock may wrap, and he would stand still from then on.
    const std::int64_t now = BattleServerTimeManager::Since(_spawnTime, BattleServerTimeManager::NetworkTime());
    _timeSpaceCurve.Push(body.Position(), body.LocalAngles(), !_inAir, now);
    // With a prediction of 100 and 5000 since the spawn, he is shown as the body was at 4900.
    // Whether he is in the air is read from that same moment, while _inAir tells the body's
    // present state.
    const TimeSpaceTransform earlier = _timeSpaceCurve.Pop(now - _prediction);
    _inAirLocal = !earlier.Grounded;
    // A smoothing of 1 puts him there at once; 0.5 covers half of the remaining way each frame.
    _avePosition = engine::Lerp(_avePosition, earlier.Position, _motorPredictionSmooth);
  } else {
    _inAirLocal = _inAir;
    _avePosition = body.Position();
  }
  _soldierController->SetPosition(_avePosition);
}

// ---- for others

void MoveController::ShotForce(const Vec3& sourcePosition, float force) {
  // The push goes to the motor in use, so with prediction he feels it after the delay.
  _motor->SetExplosionForce(sourcePosition, force);
}

void MoveController::SetOrientation(const Vec3& rotation) {
  if (_calculator) {
    // The yaw comes in x, as the look keeps it, and turns the calculator about its y axis. The
    // pitch is left out, so the body stays upright.
    _calculator->SetLocalAngles({0, rotation.x, 0});
  }
}

Vec3 MoveController::GetPosition() const {
  // With a calculator this is the undelayed position, ahead of the one where the player is shown.
  return _calculator ? _calculator->Position() : Owner().Position();
}

const std::string& MoveController::ColliderTag() const {
  return _motor->ColliderTag();
}
