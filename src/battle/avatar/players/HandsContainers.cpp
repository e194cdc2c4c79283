/*
 * Registers the hands containers and the player marker as engine components.
 */
#include "battle/avatar/players/HandsContainers.h"

REGISTER(FirstLookBattlePlayerHandsContainer)
REGISTER(ThirdLookBattlePlayerHandsContainer)
REGISTER(PlayerController)
