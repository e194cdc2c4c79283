/*
 * Registers a marker component that has no fields or behaviour.
 */
#include "battle/weapons/controllers/DefaultWeapons.h"

REGISTER(DefaultWeapons)
