#pragma once

#include <string>

#include "engine/render/Texture.h"

namespace engine {

// A texture that cameras draw into, with a depth buffer of 24 bits.
class RenderTarget : public Texture {
 public:
  static Ref<RenderTarget> Create(int width, int height, std::string name = {});
  // Copies a part of what was drawn into a texture of at least that size, at its bottom left corner. Without a graphics
  // device it is black. The texture's Apply() makes it show.
  void Read(const Rectangle& area, Texture& to) const;
  // Frees the memory on the graphics card until the next drawing.
  void Release();

 private:
  COMPONENT(RenderTarget, Texture)
  FIELDS()
};

}  // namespace engine
