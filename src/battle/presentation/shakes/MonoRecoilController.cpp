/*
 * Registers the base component that recoil controllers derive from.
 */
#include "battle/presentation/shakes/MonoRecoilController.h"

REGISTER(MonoRecoilController)
