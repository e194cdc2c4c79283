#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"

namespace engine {

struct FontFace;

// A typeface. Measures don't depend on the display; glyphs are drawn at the size at which they are seen.
class Font : public DataAsset {
 public:
  Font();
  // A file of the DejaVu family.
  explicit Font(std::string file) : _file(std::move(file)) {}
  ~Font() override;

  // In UI units at a size.
  float Advance(char32_t letter, int size);
  float LineHeight(int size);
  float Ascent(int size);

  static Ref<Font> Default();
  static Ref<Font> Bold();

 private:
  friend class Ink;
  FontFace& Face();

  std::string _file = "DejaVuSans.ttf";
  std::shared_ptr<FontFace> _face;

  COMPONENT(Font, DataAsset)
  FIELDS(FIELD_AS(_file, "File"))
};

}  // namespace engine
