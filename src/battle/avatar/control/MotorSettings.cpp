/*
 * Converts the server's motor data into the numbers that the player's motor works with, and picks
 * the speed for a way of moving. SoldierControlSettings owns one such set beside the shot forces
 * and passes speed changes on to it. Since movement code reads the settings again each frame, a
 * change takes effect without further notice.
 */
#include "battle/avatar/control/MotorSettings.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "network/realtime/battle/StateRecords.h"

// Air values are a share of the ground values: a coefficient of 0.1 with an acceleration of 360
// gives 36. Data without a sprint speed sprints at the running speed. JumpHeight isn't taken from
// the data and keeps its default.
MotorSettings::MotorSettings(const Data& data)
    : GroundAcceleration(data.Acceleration),
      GroundDecceration(data.Decceration),
      AirAcceleration(data.AirAccelerationCoefficient * data.Acceleration),
      AirDecceration(data.AirAccelerationCoefficient * data.Decceration),
      StrafeCoefficient(data.StrafeCoefficient),
      Jump(data.Jump),
      Speed(data.Speed),
      CrouchSpeed(data.CrouchSpeed),
      RunSpeed(data.RunSpeed),
      SprintSpeed(data.SprintSpeed.value_or(data.RunSpeed)),
      Stunning(data.Stunning) {
  Configuration::SetJumpSpread(data.JumpSpread);
}

void MotorSettings::UpdateSpeed(std::optional<float> speed, std::optional<float> crouchSpeed,
                                std::optional<float> runSpeed, std::optional<float> sprintSpeed) {
  Speed = speed.value_or(Speed);
  CrouchSpeed = crouchSpeed.value_or(CrouchSpeed);
  RunSpeed = runSpeed.value_or(RunSpeed);
  SprintSpeed = sprintSpeed.value_or(SprintSpeed);
  engine::Log::Info(
      Format("[MotorSettings.UpdateSpeed] Speed={0} RunSpeed={1} CrouchSpeed={2} SprintSpeed={3} ISpeed={4} "
             "IRunSpeed={5} ICrouchSpeed={6} ISprintSpeed={7}",
             Speed, RunSpeed, CrouchSpeed, SprintSpeed, speed, runSpeed, crouchSpeed, sprintSpeed));
}

SoldierControlSettings::SoldierControlSettings(const ::MotorSettings::Data& data, ::ShotForceSettings shotForce)
    : _motorSettings(data), _shotForceSettings(std::move(shotForce)) {}

void SoldierControlSettings::UpdateSpeed(std::optional<float> speed, std::optional<float> crouchSpeed,
                                         std::optional<float> runSpeed, std::optional<float> sprintSpeed) {
  _motorSettings.UpdateSpeed(speed, crouchSpeed, runSpeed, sprintSpeed);
}

float SoldierControlSettings::GetSpeed(bool walk, bool crouch) const {
  // Crouching wins over walking when both are set.
  return crouch ? _motorSettings.CrouchSpeed : walk ? _motorSettings.Speed : _motorSettings.RunSpeed;
}
