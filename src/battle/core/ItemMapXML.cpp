/*
 * Does no more than register ItemMapXML.
 */
#include "battle/core/ItemMapXML.h"

REGISTER(ItemMapXML)
