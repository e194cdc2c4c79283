/*
 * Registers the component FirstLookBattlePlayer, whose header holds the rest of it.
 */
#include "battle/avatar/FirstLookBattlePlayer.h"

REGISTER(FirstLookBattlePlayer)
