#pragma once

#include "engine/core/Component.h"

// Marks the camera of a map that shows it before the first spawn and after a death.
class MouseLook : public engine::Component {
  COMPONENT(MouseLook, engine::Component)
  FIELDS()
};
