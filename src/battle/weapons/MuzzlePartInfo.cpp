/*
 * Registers the muzzle component, whose fields are declared in the header.
 */
#include "battle/weapons/MuzzlePartInfo.h"

REGISTER(MuzzlePartInfo)
