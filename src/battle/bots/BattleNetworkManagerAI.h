#pragma once

#include "battle/core/BattleNetworkManager.h"

// The link of a room with bots: it also sends in the names of the bots that this client runs.
class BattleNetworkManagerAI : public BattleNetworkManager {
 public:
  using BattleNetworkManager::SendLaunchGrenadeBattleUnit;
  using BattleNetworkManager::SendThrowGrenadeBattleUnit;
  bool SendLaunchGrenadeBattleUnit(std::uint8_t grenadeSlotIndex, std::uint8_t botActorNr);
  bool SendThrowGrenadeBattleUnit(std::int16_t grenadeID, std::uint8_t grenadeSlotIndex,
                                  const BattleGrenadeUnitThrowingDataBase& data,
                                  std::optional<std::uint8_t> botActorNr);
};
