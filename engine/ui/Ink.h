#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/math/Rectangle.h"
#include "engine/render/Texture.h"

namespace engine {

class Font;

// The one picture that holds the default shapes and all glyphs that were drawn so far: what uses only these is drawn
// at once. Everything is drawn at the size in pixels at which it is seen.
class Ink {
 public:
  struct Glyph {
    // Pixels, from the bottom left of the picture.
    int X = 0;
    int Y = 0;
    int Width = 0;
    int Height = 0;
    // From the pen to the glyph's bottom left corner.
    int Left = 0;
    int Bottom = 0;
    bool HasColours = false;  // of its own
  };

  static const std::shared_ptr<Image>& Picture();
  // Another number: the picture grew or was cleared, and whoever remembers places in it asks again.
  static int Generation();

  // A letter of so many pixels to the em.
  static const Glyph& Letter(Font& font, char32_t letter, int pixels);
  // A default shape, so many pixels high.
  static const Glyph& Shape(std::string_view name, int pixels);
  static Rectangle Uv(const Glyph& glyph);
};

}  // namespace engine
