#pragma once

#include "battle/core/modes/ZonesGameMode.h"

// Two teams fight over zones. The server runs the captures.
class ControlPointGameMode : public ZonesGameMode {
 public:
  using ZonesGameMode::ZonesGameMode;

  void InitializationData(const engine::Table& gameStateData) override;
  void UpdateGameModeData(const engine::Table& data) override;
  // The point's number counts from 1, the progress is in percent. An unknown point is ignored.
  void SetPointState(int point, ControlPointState state, int team, std::uint8_t progress);

 private:
  void SetControlPoint(const engine::Table& record);
};
