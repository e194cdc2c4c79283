#pragma once

#include <memory>
#include <string>

#include "engine/math/Colour.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {

struct Batch;

// A picture with a size in the world, loaded from the same files as textures.
class Sprite : public Asset {
 public:
  static Ref<Sprite> Create(const Ref<Texture>& texture, float pixelsPerUnit = 100, std::string name = {});

  const std::shared_ptr<Image>& Pixels() const { return _image; }
  int Width() const { return _image->Width; }
  int Height() const { return _image->Height; }
  // Metres.
  Vec2 Size() const;

 private:
  friend struct TextureFiles;
  std::shared_ptr<Image> _image = std::make_shared<Image>();
  float _pixelsPerUnit = 100;

  COMPONENT(Sprite, Asset)
  FIELDS()
};

// Shows a sprite flat in its object's plane, seen from both sides.
class SpriteRenderer : public Renderer {
 public:
  Ref<engine::Sprite> Sprite() const { return _sprite; }
  void SetSprite(const Ref<engine::Sprite>& sprite);
  engine::Colour Colour() const { return _colour; }
  void SetColour(const engine::Colour& colour) { _colour = colour; }

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 protected:
  void OnFieldsSet() override;

 private:
  Ref<engine::Sprite> _sprite;
  engine::Colour _colour = engine::Colour::White();
  std::shared_ptr<Image> _image;  // stays when the sprite is unloaded
  Vec2 _size;
  std::shared_ptr<Batch> _batch;

  COMPONENT(SpriteRenderer, Renderer)
  FIELDS(FIELD_AS(_sprite, "Sprite"), FIELD_AS(_colour, "Colour"))
};

}  // namespace engine
