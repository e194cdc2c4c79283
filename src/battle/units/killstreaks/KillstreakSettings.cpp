/*
 * Registers the marker component, which has no fields or behaviour here.
 */
#include "battle/units/killstreaks/KillstreakSettings.h"

REGISTER(KillstreakSettings)
