#pragma once

#include <cstdint>

#include "battle/hud/BattleTypes.h"

namespace GameUI::Battle::HUD {

// Until the room's time limit; negative beyond it.
std::int64_t MillisecondsLeft(const BaseGameMode& gameMode, const RoomSettingsResponse& roomSettings);

}  // namespace GameUI::Battle::HUD
