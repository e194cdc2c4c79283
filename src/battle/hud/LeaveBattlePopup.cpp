/*
 * Registers LeaveBattlePopup with the engine; its behaviour isn't defined here.
 */
#include "battle/hud/LeaveBattlePopup.h"

namespace GameUI::Popups {

REGISTER(LeaveBattlePopup)

}  // namespace GameUI::Popups
