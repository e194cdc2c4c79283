/*
 * Registers the component, which only marks a camera and does nothing.
 */
#include "battle/presentation/cameras/MouseLook.h"

REGISTER(MouseLook)
