#pragma once

#include "engine/math/Rectangle.h"

namespace engine {

// Hands what the window reports to the input queue and the application. Nothing without a window.
void PumpSdlEvents();
// Where one writes, in pixels from the bottom left: an input method lists its words beside it.
void PlaceInputMethod(const Rectangle& field);

}  // namespace engine
