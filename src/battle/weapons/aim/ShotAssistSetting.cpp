/*
 * Turns the server's shot assist record into the setting used here.
 */
#include "battle/weapons/aim/ShotAssistSetting.h"

#include "network/realtime/battle/StateRecords.h"

ShotAssistSetting ShotAssistSetting::FromDataContract(
    const Vexil::Network::Nexar::Battle::DataContract::Config::ShotAssistConfigDataContract& config) {
  // The values go by position and are all floats, so a swapped pair would still compile.
  return {config.MaxAngle,    config.MinAngle, config.MinPower, config.MaxPower,
          config.MinDistance, config.LowAngle, config.ZoomPower};
}
