/*
 * Registers the component; its getters only read the flags.
 */
#include "battle/presentation/cameras/SoldierCameraExtension.h"

REGISTER(SoldierCameraExtension)
