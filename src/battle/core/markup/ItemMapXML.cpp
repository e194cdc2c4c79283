/*
 * Registers ItemMapXML as a component and adds no behaviour here.
 */
#include "battle/core/markup/ItemMapXML.h"

REGISTER(ItemMapXML)
