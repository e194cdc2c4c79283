/*
 * Lays out a line of text as one textured quad for each letter and draws it in the scene. Lay
 * measures at a fixed glyph size and keeps the corners in metres in the object's plane; Draw moves
 * them to the world each frame. Glyphs live in a picture shared through Ink, whose generation
 * tells whether the uv coordinates still hold. When it differs from _laidFor, Draw lays the text
 * again.
 */
#include "engine/render/WorldText.h"

#include "engine/render/Batch.h"
#include "engine/render/Device.h"
#include "engine/text/Unicode.h"
#include "engine/ui/Font.h"
#include "engine/ui/Ink.h"

namespace engine {

REGISTER(WorldText)

namespace {

constexpr int PIXELS = 48;  // of the glyphs, whatever the distance

std::u32string LettersOf(std::string_view text) {
  std::u32string letters;
  // NextCodePoint moves place forward past the bytes it has read.
  for (std::size_t place = 0; place < text.size();) {
    letters += NextCodePoint(text, place);
  }
  return letters;
}

Font& FontOr(const Ref<Font>& font) {
  return font ? *font : *Font::Default();
}

}  // namespace

void WorldText::SetText(std::string text) {
  _text = std::move(text);
  Lay();  // at once: new letters may move those that widgets show, and these are brought up to date before cameras draw
}

void WorldText::SetColour(const engine::Colour& colour) {
  _colour = colour;
  // Colours are baked into the vertices, so the layout is marked as stale and Draw makes it anew.
  _laidFor = -1;
}

void WorldText::SetSize(float size) {
  _size = size;
  _laidFor = -1;
}

float WorldText::Width() const {
  float width = 0;
  for (const char32_t letter : LettersOf(_text)) {
    width += FontOr(_font).Advance(letter, PIXELS);
  }
  // From glyph points to metres: advances of 96 at a size of 0.25 make 0.5 metres.
  return width * _size / PIXELS;
}

Box WorldText::WorldBounds() const {
  return BoxInWorld({{}, {Width() / 2, _size / 2, 0}}, Owner().LocalToWorld());
}

void WorldText::Lay() {
  Font& font = FontOr(_font);
  const std::u32string letters = LettersOf(_text);
  // Asked for first: a new letter may move those that are already in the picture.
  for (const char32_t letter : letters) {
    Ink::Letter(font, letter, PIXELS);
  }
  // Taken after all letters were asked for, since asking may change it, and before their places
  // are read.
  _laidFor = Ink::Generation();
  _corners.clear();
  // A new batch and not the old one refilled, as a draw list may still share the old one.
  _batch = std::make_shared<Batch>();
  _batch->TestDepth = true;
  float width = 0;
  for (const char32_t letter : letters) {
    width += font.Advance(letter, PIXELS);
  }
  const float scale = _size / PIXELS;
  // Centres the line both ways. With a line height of 60 and an ascent of 45 the baseline is at
  // -15 and the top at 30.
  Vec2 pen(-width / 2, font.LineHeight(PIXELS) / 2 - font.Ascent(PIXELS));
  for (const char32_t letter : letters) {
    const Ink::Glyph& glyph = Ink::Letter(font, letter, PIXELS);
    const Rectangle uv = Ink::Uv(glyph);
    // Glyphs with colours of their own are tinted white and take only the alpha.
    const std::uint32_t colour = (glyph.HasColours ? engine::Colour(1, 1, 1, _colour.a) : _colour).Packed();
    const Rectangle place{pen.x + static_cast<float>(glyph.Left), pen.y + static_cast<float>(glyph.Bottom),
                          static_cast<float>(glyph.Width), static_cast<float>(glyph.Height)};
    const auto first = static_cast<std::uint32_t>(_corners.size());
    for (const Vec2& corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
      _corners.push_back(Vec2(place.x + corner.x * place.width, place.y + corner.y * place.height) * scale);
      // The position stays empty until Draw fills it from the corner of the same index, so both
      // lists must grow together.
      _batch->Vertices.push_back({{}, {uv.x + corner.x * uv.width, uv.y + corner.y * uv.height}, colour});
    }
    for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) {
      _batch->Indices.push_back(first + corner);
    }
    pen.x += font.Advance(letter, PIXELS);
  }
}

void WorldText::Draw(const Camera&, DrawList& list) {
  if (_text.empty()) {
    return;
  }
  if (_laidFor != Ink::Generation() || _batch == nullptr) {
    Lay();
  }
  const Matrix& place = Owner().LocalToWorld();
  for (std::size_t i = 0; i < _corners.size(); ++i) {
    _batch->Vertices[i].Position = place.Point(Vec3(_corners[i]));
  }
  ++_batch->Revision;
  _batch->Picture = Ink::Picture();
  DrawItem& item = list.Items.emplace_back();
  item.Triangles = _batch;
  item.Paint = SharedMaterial().Get();
  item.Transparent = true;
}

}  // namespace engine
