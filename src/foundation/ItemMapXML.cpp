/*
 * Enters the common base of the map marks in the class registry.
 */
#include "foundation/ItemMapXML.h"

REGISTER(ItemMapXML)
