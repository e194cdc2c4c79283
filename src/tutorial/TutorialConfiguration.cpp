/*
 * Fills in the settings objects for the training battle from fixed values. The functions don't
 * depend on each other, and the first two build a fresh object on each call.
 */
#include "tutorial/TutorialConfiguration.h"

#include "matchmaking/RoomSettingsResponse.h"
#include "network/realtime/battle/Keys.h"

namespace Tutorial {

using namespace Vexil::Network::Nexar::Battle::DataContract::Config;

ShotAssistConfigDataContract TutorialConfiguration::ShotAssistData() {
  using enum TarskShotAssistKeys;
  // The values are all written as floats, so a whole number such as 50 goes in as 50.f and not as
  // an int.
  return ShotAssistConfigDataContract(engine::Parameters{{MaxAngle, 50.f},
                                                         {MinAngle, 10.f},
                                                         {MinPower, 0.f},
                                                         {MaxPower, 11.f},
                                                         {MinDistance, 30.f},
                                                         {LowAngle, 0.2f},
                                                         {ZoomPower, 11.f}});
}

MotorSettingDataContract TutorialConfiguration::MotorSettings() {
  MotorSettingDataContract motor;
  // These three speeds come from the header's constants, while the other values are set only here.
  motor.Speed = LOCAL_PLAYER_WALK_SPEED;
  motor.CrouchSpeed = LOCAL_PLAYER_CROUCH_SPEED;
  motor.RunSpeed = LOCAL_PLAYER_RUN_SPEED;
  motor.StrafeCoefficient = 1;
  motor.Jump = 1.1f;
  motor.JumpSpread = 6;
  motor.Stunning = 50;
  motor.Acceleration = 200;
  motor.Decceration = 100;
  motor.AirAccelerationCoefficient = 0.1f;
  motor.SprintSpeed = 0;
  return motor;
}

std::shared_ptr<RoomSettingsResponse> TutorialConfiguration::TutorialRoomSettings() {
  return RoomSettingsResponse::CreateRoomSettingsForTutorial();
}

}  // namespace Tutorial
