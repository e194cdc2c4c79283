/*
 * Takes the network time since the mode's start from the limit in minutes: 10 minutes with 90
 * seconds gone leave 600000 - 90000 = 510000.
 */
#include "battle/hud/scores/BattleClock.h"

#include "battle/core/BattleServerTimeManager.h"
#include "battle/core/modes/BaseGameMode.h"
#include "matchmaking/RoomSettingsResponse.h"

namespace GameUI::Battle::HUD {

std::int64_t MillisecondsLeft(const BaseGameMode& gameMode, const RoomSettingsResponse& roomSettings) {
  return std::int64_t{roomSettings.TimeLimit()} * 60000 -
         BattleServerTimeManager::Since(gameMode.StartTime(), BattleServerTimeManager::NetworkTime());
}

}  // namespace GameUI::Battle::HUD
