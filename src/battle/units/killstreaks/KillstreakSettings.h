#pragma once

#include "engine/core/Component.h"

// Marks the root of a killstreak's model as one that can be used as it is.
class KillstreakSettings : public engine::Component {
  COMPONENT(KillstreakSettings, engine::Component)
  FIELDS()
};
