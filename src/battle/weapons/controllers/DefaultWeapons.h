#pragma once

#include "engine/core/Component.h"

// Marks the object of a fighter below which his first weapons hang. The game itself doesn't use it.
class DefaultWeapons : public engine::Component {
  COMPONENT(DefaultWeapons, engine::Component)
  FIELDS()
};
