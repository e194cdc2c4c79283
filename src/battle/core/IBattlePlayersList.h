#pragma once

#include <vector>

#include "battle/core/BattleFwd.h"

// The players of a battle, by their actor numbers.
class IBattlePlayersList {
 public:
  virtual ~IBattlePlayersList() = default;

  // The local player, once there is one, then the remote ones in the order in which they came.
  virtual std::vector<BattlePlayerRef> Players() const = 0;
  // None for an unknown number.
  virtual BattlePlayerRef GetPlayer(std::uint8_t actorID) const = 0;
  virtual bool ContainsThirdLookPlayer(std::uint8_t actorID) const = 0;
  virtual int ThirdLookPlayersCount() const = 0;

  bool TryGetPlayer(std::uint8_t actorID, BattlePlayerRef& player) const {
    player = GetPlayer(actorID);
    return static_cast<bool>(player);
  }
};
