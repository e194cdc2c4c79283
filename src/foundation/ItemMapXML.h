#pragma once

#include "engine/core/Component.h"

// Base of the marks that the authors of maps place.
class ItemMapXML : public engine::Component {
 public:
  int SubType = 0;
  int Value = 0;
  int RespawnDelay = 15000;  // milliseconds

  COMPONENT(ItemMapXML, engine::Component)
  FIELDS(SubType, Value, RespawnDelay)
};
