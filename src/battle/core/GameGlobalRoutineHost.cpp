/*
 * Registers the component; its behaviour is all in the header.
 */
#include "battle/core/GameGlobalRoutineHost.h"

REGISTER(GameGlobalRoutineHost)
