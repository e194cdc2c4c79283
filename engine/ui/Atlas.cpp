/*
 * Finds sprites by name and tells which part of a picture they cover. An atlas with a texture
 * takes its sprites from its list and measures them in texture pixels; one without has Ink draw
 * its shapes in the size asked for. Default builds the shared atlas of the second kind, whose
 * families stand for whole groups of names and become sprites when first asked for.
 */
#include "engine/ui/Atlas.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/text/Texts.h"
#include "engine/ui/Ink.h"
#include "engine/ui/Shapes.h"
#include "engine/ui/Theme.h"

namespace engine {

REGISTER(Atlas)

namespace {

// Shapes are kept in a few sizes: the next larger one is drawn smaller, never by more than half.
int ShapePixels(float pixels) {
  // The sizes are 24, 48, 96 and 192: 30 pixels take 48, and anything above 192 still gets 192.
  int size = 24;
  while (static_cast<float>(size) < pixels && size < 192) {
    size *= 2;
  }
  return size;
}

}  // namespace

OrderedMap<std::string, AtlasSprite>& Atlas::Sprites() {
  // Filled at the first use; of two entries with the same name the later one wins. AddShape writes
  // to the map directly.
  if (_sprites.empty()) {
    for (const AtlasSprite& sprite : _list) {
      _sprites[sprite.Name] = sprite;
    }
  }
  return _sprites;
}

AtlasSprite* Atlas::Sprite(std::string_view name) {
  OrderedMap<std::string, AtlasSprite>& sprites = Sprites();
  const auto found = sprites.find(std::string(name));
  if (found != sprites.end()) {
    return &found->second;
  }
  // The longest beginning that fits.
  const AtlasSprite* family = nullptr;
  // An exact name goes before a family, and among families of equal length the first one stays.
  for (const AtlasSprite& each : _families) {
    if (name.starts_with(each.Name) && (family == nullptr || each.Name.size() > family->Name.size())) {
      family = &each;
    }
  }
  if (family == nullptr) {
    return nullptr;
  }
  AtlasSprite sprite = *family;
  sprite.Name = name;
  if (!family->Model.empty()) {
    sprite.Shape = ReplaceAll(family->Model, "*", name.substr(family->Name.size()));
    if (!Assets::Has(sprite.Shape)) {
      return nullptr;
    }
    if (FindShape(sprite.Shape) == nullptr) {
      DefineShape({sprite.Shape, sprite.Width, sprite.Height, 0, {}});
    }
  }
  // Kept under its full name, so the next call finds it without the families.
  return &(sprites[std::string(name)] = std::move(sprite));
}

std::shared_ptr<Image> Atlas::Picture() const {
  return _texture ? _texture->Pixels() : Ink::Picture();
}

Rectangle Atlas::Uv(const AtlasSprite& sprite, float pixels) const {
  if (!_texture) {
    const std::string& shape = sprite.Shape.empty() ? sprite.Name : sprite.Shape;
    return Ink::Uv(Ink::Shape(
        shape, sprite.BorderLeft > 0 ? ShapePixels(static_cast<float>(sprite.Height)) : ShapePixels(pixels)));
  }
  // At least 1, so that an empty texture doesn't divide by zero.
  const float width = static_cast<float>(std::max(1, _texture->Width()));
  const float height = static_cast<float>(std::max(1, _texture->Height()));
  return {static_cast<float>(sprite.X) / width, static_cast<float>(sprite.Y) / height,
          static_cast<float>(sprite.Width) / width, static_cast<float>(sprite.Height) / height};
}

void Atlas::AddShape(const std::string& name, std::string_view shape, const Colour& tint) {
  const auto* known = FindShape(shape);
  if (known == nullptr) {
    Log::Error("The sprite " + name + " names a shape that isn't there: " + std::string(shape));
    return;
  }
  AtlasSprite sprite{name, 0, 0, known->Width, known->Height};
  sprite.BorderLeft = sprite.BorderRight = sprite.BorderBottom = sprite.BorderTop = known->Border;
  sprite.Shape = shape;
  sprite.Tint = tint;
  // "Icon*" becomes a family named "Icon"; the star itself isn't kept.
  if (name.ends_with('*')) {
    sprite.Name.pop_back();
    _families.push_back(std::move(sprite));
  } else {
    _sprites[name] = std::move(sprite);
  }
}

Ref<Atlas> Atlas::Default() {
  static Ref<Atlas> atlas;
  if (!atlas) {
    auto made = std::make_unique<Atlas>();
    made->SetName("Default");
    for (const IconShape& shape : DefaultShapes()) {
      made->AddShape(std::string(shape.Name), shape.Name, Colour::White());
    }
    made->AddShape("Plate", "Rounded", Colour::White());
    made->AddShape("Button", "Rounded", Theme::BUTTON);
    made->AddShape("ButtonMain", "Rounded", Theme::ACCENT);
    std::vector<AtlasSprite> sprites;
    for (const Ref<Atlas>& file : Assets::LoadAll<Atlas>("Atlases")) {
      if (!file->_texture) {
        sprites.insert(sprites.end(), file->_list.begin(), file->_list.end());
      }
    }
    // All drawings are defined before any name is added, because AddShape refuses unknown shapes
    // and a sprite may name one that a later asset draws.
    for (AtlasSprite& sprite : sprites) {
      if (!sprite.Drawing.empty()) {
        DefineShape({sprite.Name, static_cast<int>(sprite.Size.x), static_cast<int>(sprite.Size.y), sprite.Border,
                     sprite.Drawing});
        sprite.Shape = sprite.Name;
      }
    }
    for (AtlasSprite& sprite : sprites) {
      if (sprite.Model.empty()) {
        made->AddShape(sprite.Name, sprite.Shape, sprite.Tint);
      } else {
        // The name of a sprite with a model must end with the star, since its last character is
        // dropped unseen. Its shape is only defined once Sprite meets a full name.
        sprite.Name.pop_back();
        sprite.Width = static_cast<int>(sprite.Size.x);
        sprite.Height = static_cast<int>(sprite.Size.y);
        made->_families.push_back(std::move(sprite));
      }
    }
    atlas = Keep(std::move(made));
  }
  return atlas;
}

}  // namespace engine
