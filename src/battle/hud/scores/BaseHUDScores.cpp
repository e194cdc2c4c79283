#include "battle/hud/scores/BaseHUDScores.h"

namespace GameUI::Battle::HUD {

REGISTER(BaseHUDScores)

}  // namespace GameUI::Battle::HUD
