#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/OrderedMap.h"
#include "engine/render/Texture.h"

namespace engine {

// One picture of an atlas: its place in pixels, and the borders that keep their size when it is drawn sliced.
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
  // Pixels of the picture for one UI unit of its natural size.
  float Scale = 1;
  FIELDS(Name, X, Y, Width, Height, BorderLeft, BorderRight, BorderBottom, BorderTop, Scale)
};

// Named pictures that share a texture.
class Atlas : public DataAsset {
 public:
  // None for an unknown name.
  AtlasSprite* Sprite(std::string_view name);
  OrderedMap<std::string, AtlasSprite>& Sprites();
  std::shared_ptr<Image> Picture();

  // Plain shapes and icons drawn by code, for all who have no atlas of their own.
  static Ref<Atlas> Default();

 private:
  Ref<Texture> _texture;  // none = the default shapes
  std::vector<AtlasSprite> _list;
  OrderedMap<std::string, AtlasSprite> _sprites;

  COMPONENT(Atlas, DataAsset)
  FIELDS(FIELD_AS(_texture, "Texture"), FIELD_AS(_list, "Sprites"))
};

}  // namespace engine
