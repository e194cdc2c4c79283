#pragma once

#include <string>

#include "data/catalogue/WeaponType.h"
#include "foundation/ItemMapXML.h"

// Marks for the server and for tools; the client does nothing with them.

// Where a weapon lies.
class WeaponMapXML : public ItemMapXML {
 public:
  std::string SystemName;
  ::WeaponType WeaponType = ::WeaponType::NONE;

  COMPONENT(WeaponMapXML, ItemMapXML)
  FIELDS(SystemName, WeaponType)
};

// A point on the way of a vehicle.
class VehicleRouteWaypoint : public ItemMapXML {
  COMPONENT(VehicleRouteWaypoint, ItemMapXML)
  FIELDS()
};

// Where the pick-weapon mode may place a weapon.
class DmPickWpnItemMapXML : public ItemMapXML {
  COMPONENT(DmPickWpnItemMapXML, ItemMapXML)
  FIELDS()
};
