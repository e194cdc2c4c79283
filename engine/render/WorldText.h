#pragma once

#include <memory>
#include <string>

#include "engine/math/Colour.h"
#include "engine/render/Renderer.h"

namespace engine {

class Font;
struct Batch;

// A line of text in the 3D scene, centred at its object and readable from its back: names above heads.
class WorldText : public Renderer {
 public:
  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  engine::Colour Colour() const { return _colour; }
  void SetColour(const engine::Colour& colour);
  // Metres from line to line.
  float Size() const { return _size; }
  void SetSize(float size);
  // Metres, as Size: before the object's own scale.
  float Width() const;

  Box WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  void Lay();

  std::string _text;
  engine::Colour _colour = engine::Colour::White();
  float _size = 0.25f;
  Ref<Font> _font;  // none = the default one
  int _laidFor = -1;
  std::vector<Vec2> _corners;  // of the glyphs, in the object's plane
  std::shared_ptr<Batch> _batch;

  COMPONENT(WorldText, Renderer)
  FIELDS(FIELD_AS(_text, "Text"), FIELD_AS(_colour, "Colour"), FIELD_AS(_size, "Size"), FIELD_AS(_font, "Font"))
};

}  // namespace engine
