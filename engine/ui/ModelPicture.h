#pragma once

#include <string>

#include "engine/core/Object.h"
#include "engine/render/Texture.h"

namespace engine {

// Draws the meshes on and below an object into a picture, without a camera or a display: seen along z without
// perspective, lit from the upper left, as large as it fits, and with a bright edge that sets it off from any ground.
struct ModelPicture {
  Vec3 Angles;
  // Above 1 it is cut off; the place, in parts of its size from its middle, is then in the middle of the picture.
  float Zoom = 1;
  Vec2 Focus;
  // Worn in place of their material by the renderers whose names hold the text.
  Ref<Texture> Coat;
  std::string Coated;

  // On a clear ground. Inactive objects are left out.
  Image Draw(const Object& model, int width, int height) const;
};

}  // namespace engine
