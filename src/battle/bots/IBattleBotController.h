#pragma once

#include "battle/core/BattleFwd.h"

// Knows which actors are bots, and which of them this client runs.
class IBattleBotController {
 public:
  virtual ~IBattleBotController() = default;

  virtual bool IsBotPlayer(const BattlePlayerRef& player) const = 0;
  virtual bool IsBotPlayer(int playerID) const = 0;
  virtual bool IsMyBot(int botPlayerID) const = 0;
};
