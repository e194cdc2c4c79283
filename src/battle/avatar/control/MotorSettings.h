#pragma once

#include <optional>

#include "network/realtime/battle/ShotForceSettings.h"

namespace Vexil::Network::Nexar::Battle::DataContract::Config {
struct MotorSettingDataContract;
}

// How one player moves. Metres and seconds.
struct MotorSettings {
  using Data = Vexil::Network::Nexar::Battle::DataContract::Config::MotorSettingDataContract;

  MotorSettings() = default;
  // Also hands the data's spread of shots in a jump to the configuration.
  explicit MotorSettings(const Data& data);

  float GroundAcceleration = 360;
  float GroundDecceration = 100;
  float AirAcceleration = 36;
  float AirDecceration = 10;
  float JumpHeight = 2;
  float StrafeCoefficient = 1;
  float Jump = -1;  // a height
  float Speed = -1;
  float CrouchSpeed = -1;
  float RunSpeed = -1;
  float SprintSpeed = -1;
  int Stunning = -1;

  // What is absent stays.
  void UpdateSpeed(std::optional<float> speed, std::optional<float> crouchSpeed, std::optional<float> runSpeed,
                   std::optional<float> sprintSpeed);
};

// How the local player moves, and how hits push him. A copy shares nothing with its source.
class SoldierControlSettings {
 public:
  SoldierControlSettings(const ::MotorSettings::Data& data, ::ShotForceSettings shotForce);

  const ::MotorSettings& MotorSettings() const { return _motorSettings; }
  const ::ShotForceSettings& ShotForceSettings() const { return _shotForceSettings; }
  void UpdateSpeed(std::optional<float> speed, std::optional<float> crouchSpeed, std::optional<float> runSpeed,
                   std::optional<float> sprintSpeed);
  float GetSpeed(bool walk, bool crouch) const;

 private:
  ::MotorSettings _motorSettings;
  ::ShotForceSettings _shotForceSettings;
};
