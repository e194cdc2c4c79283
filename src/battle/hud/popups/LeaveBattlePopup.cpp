/*
 * Registers the popup; its handlers and results are in the header.
 */
#include "battle/hud/popups/LeaveBattlePopup.h"

namespace GameUI::Popups {

REGISTER(LeaveBattlePopup)

}  // namespace GameUI::Popups
