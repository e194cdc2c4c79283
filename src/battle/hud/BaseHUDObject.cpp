/*
 * Registers the common base component of the HUD's parts.
 */
#include "battle/hud/BaseHUDObject.h"

namespace GameUI::Battle::HUD {

REGISTER(BaseHUDObject)

}  // namespace GameUI::Battle::HUD
