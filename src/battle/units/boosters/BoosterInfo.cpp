/*
 * Registers BoosterInfo, a component that only carries a booster type.
 */
#include "battle/units/boosters/BoosterInfo.h"

REGISTER(BoosterInfo)
