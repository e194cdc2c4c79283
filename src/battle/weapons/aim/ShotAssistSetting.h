#pragma once

namespace Vexil::Network::Nexar::Battle::DataContract::Config {
struct ShotAssistConfigDataContract;
}

// How strongly the server lets the aim assist help. Angles are degrees.
struct ShotAssistSetting {
  static ShotAssistSetting FromDataContract(
      const Vexil::Network::Nexar::Battle::DataContract::Config::ShotAssistConfigDataContract& config);

  float MaxAngle = 0;
  float MinAngle = 0;
  float MinPower = 0;
  float MaxPower = 0;
  float MinDistance = 0;
  float LowAngle = 0;
  float ZoomPower = 0;
};
