#pragma once

#include "engine/render/Device.h"

namespace engine {

// Gathers what each camera sees and hands it to the device.
class Pipeline {
 public:
  // All live cameras, then the finished frame shows.
  static void DrawFrame();
  static void Draw(const Camera& camera);
  // Without the device; what a camera would draw.
  static DrawList Gather(const Camera& camera);
};

}  // namespace engine
