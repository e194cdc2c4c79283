#pragma once

#include "battle/core/BattleFwd.h"

// Which physics layers the shots and the grenades of a player can hit.
class IBattlePlayersLayersManager {
 public:
  virtual ~IBattlePlayersLayersManager() = default;

  virtual int GetLayerMask(const BattlePlayerRef& player) const = 0;
  virtual int GetGrenadeLayerMask(const BattlePlayerRef& player) const = 0;
};
