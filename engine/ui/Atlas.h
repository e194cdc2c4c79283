#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/OrderedMap.h"
#include "engine/math/Colour.h"
#include "engine/render/Texture.h"

namespace engine {

// One picture of an atlas: its place in pixels from the bottom left, and the borders that keep their size when it is
// drawn sliced.
struct AtlasSprite {
  std::string Name;
  int X = 0;
  int Y = 0;
  int Width = 0;
  int Height = 0;
  int BorderLeft = 0;
  int BorderRight = 0;
  int BorderBottom = 0;
  int BorderTop = 0;
  // In the default atlas: the shape that it shows; "" = that of its name.
  std::string Shape;
  // Multiplies the widget's colour.
  Colour Tint{1, 1, 1, 1};
  // A shape of its own, as engine/ui/Shapes.h tells it, with its size and the border on all sides.
  std::string Drawing;
  Vec2 Size{64, 64};
  int Border = 0;
  // Or the outline of a model, of that size: the star at the end of the name stands for the star in its path.
  std::string Model;
  FIELDS(Name, X, Y, Width, Height, BorderLeft, BorderRight, BorderBottom, BorderTop, Shape, Tint, Drawing, Size,
         Border, Model)
};

// Named pictures that share a texture.
class Atlas : public DataAsset {
 public:
  // None for an unknown name.
  AtlasSprite* Sprite(std::string_view name);
  OrderedMap<std::string, AtlasSprite>& Sprites();
  std::shared_ptr<Image> Picture() const;
  // The part of the picture that a sprite covers when it is drawn so many pixels high.
  Rectangle Uv(const AtlasSprite& sprite, float pixels) const;

  // Plain shapes and icons drawn by code, for all who have no atlas of their own. The data assets "Atlases/*"
  // without a texture give them further shapes and names; one that ends with "*" stands for all that begin so.
  static Ref<Atlas> Default();

 private:
  void AddShape(const std::string& name, std::string_view shape, const Colour& tint);

  Ref<Texture> _texture;  // none = the default shapes
  std::vector<AtlasSprite> _list;
  OrderedMap<std::string, AtlasSprite> _sprites;  // by name, made from the list
  std::vector<AtlasSprite> _families;             // of the default atlas, by the beginning of the name

  COMPONENT(Atlas, DataAsset)
  FIELDS(FIELD_AS(_texture, "Texture"), FIELD_AS(_list, "Sprites"))
};

}  // namespace engine
