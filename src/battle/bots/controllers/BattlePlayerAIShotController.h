#pragma once

// The fire logic of a bot.
class BattlePlayerAIShotController {
 public:
  bool IsBusy() const;
  void SetZoom(bool zoom);
};
