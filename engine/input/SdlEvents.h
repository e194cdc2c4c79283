#pragma once

namespace engine {

// Hands what the window reports to the input queue and the application. Nothing without a window.
void PumpSdlEvents();

}  // namespace engine
