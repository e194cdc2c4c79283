#pragma once

#include <optional>

#include "battle/avatar/players/PlayerMotionState.h"
#include "engine/core/Object.h"
#include "foundation/TimeSpaceCurve.h"

class CharacterMotor;
class SoldierController;

// Turns the movement stick into the input of the character motor, and places the local player.
//
// With prediction the motor moves an unseen body, the calculator, whose position goes to the server; the player follows
// its path a tenth of a second later.
class MoveController : public engine::Component {
 public:
  virtual void Init(SoldierController& soldierController);
  // Gives the calculator back to the pool.
  void Release();
  void Spawn(const engine::Vec3& position);
  void Kill();

  // One of the two, once a frame. They differ in what a stick inside its circle means: a part of the speed, or a speed
  // between that of crouching and the full one.
  void UpdateFunction(bool isControllBlocked, const PlayerMotionState& motionState, float weaponSpeedMultiplier);
  void UpdateFunctionSimple(bool isControllBlocked, const PlayerMotionState& motionState, float weaponSpeedMultiplier);

  void ShotForce(const engine::Vec3& sourcePosition, float force);
  // x is the yaw in degrees.
  void SetOrientation(const engine::Vec3& rotation);
  engine::Vec3 GetPosition() const;

  const engine::Ref<CharacterMotor>& Motor() const { return _motor; }
  bool UseMotorPrediction() const { return _prediction >= 0; }
  const engine::Vec3& InputDirection() const { return _inputDirection; }
  // The body that moves, and the one that the player sees from.
  bool InAir() const { return _inAir; }
  bool InAirLocal() const { return _inAirLocal; }
  bool IsRunning() const { return _isRunning; }
  bool IsMoving() const { return _isMoving; }
  const std::string& ColliderTag() const;

 protected:
  // From the middle of the stick to the finger, in pixels, as x and z.
  virtual engine::Vec3 UpdateMoveDirectionSimple(bool isControllBlocked);
  virtual engine::Vec3 UpdateMoveDirection(bool isControllBlocked);
  virtual bool IsJumpInputActive();
  virtual float UpdateSpeed(float weaponSpeedMultiplier, const PlayerMotionState& motionState);

 private:
  void TakeCalculator();
  void EnableOwnBody(bool enabled);
  void SetUpMotor();
  void UpdateRunning(const engine::Vec3& stick, const PlayerMotionState& motionState);
  void UpdateMotor(const engine::Vec3& direction, float speed);
  void UpdateGUIController(const engine::Vec3& direction);
  void UpdatePosition();

  // Milliseconds that the player lags behind on top of the curve's own; negative: no prediction. The first is what the
  // template wishes, the second what holds in this battle.
  std::int64_t _motorPrediction = 10;
  std::int64_t _prediction = -1;
  // The part of the way to the calculator's path that the player covers in a frame.
  float _motorPredictionSmooth = 0.25f;

  SoldierController* _soldierController = nullptr;
  engine::Ref<CharacterMotor> _motor;
  engine::Ref<engine::Object> _calculator;
  TimeSpaceCurve _timeSpaceCurve;
  std::int64_t _spawnTime = 0;  // the curve's times count from it
  engine::Vec3 _inputDirection;
  engine::Vec3 _avePosition;
  std::optional<float> _runningSetStartTime;
  bool _inAir = false;
  bool _inAirLocal = false;
  bool _isRunning = false;
  bool _isMoving = false;

  COMPONENT(MoveController, engine::Component)
  FIELDS(FIELD_AS(_motorPrediction, "MotorPrediction"))
};
