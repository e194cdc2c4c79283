/*
 * Registers the map mark components, which add no behaviour here.
 */
#include "battle/core/markup/MapMarkup.h"

REGISTER(WeaponMapXML)
REGISTER(VehicleRouteWaypoint)
REGISTER(DmPickWpnItemMapXML)
