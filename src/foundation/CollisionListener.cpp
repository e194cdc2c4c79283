/*
 * Registers the component that passes collisions on with the engine.
 */
#include "foundation/CollisionListener.h"

REGISTER(CollisionListener)
