#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/FontFace.h"

namespace engine {

// Plain shapes and icons, described by a few lines each and drawn at any size.
struct IconShape {
  std::string_view Name;
  // In UI units; the drawing is 100 high and as wide in proportion.
  int Width;
  int Height;
  // That keeps its size when the shape is stretched.
  int Border;
  // Parts in order, each added, or cut out after a "-": C x y r = disc, B left bottom right top r = box with round
  // corners, L x y x y w = line, P n x y ... = polygon, K x y from to n w = spokes, S x y out in n = star.
  // Without parts it is the outline of the model that it is named after, seen from its right, as large as it fits.
  std::string_view Parts;
};

const std::vector<IconShape>& DefaultShapes();
// A further one; it takes the place of one with the same name.
void DefineShape(const IconShape& shape);
// None for an unknown name.
const IconShape* FindShape(std::string_view name);
GlyphBitmap DrawShape(const IconShape& shape, int pixels);

}  // namespace engine
