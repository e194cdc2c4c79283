#include "engine/ui/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/core/Log.h"
#include "engine/ui/FontFace.h"

namespace engine {

REGISTER(Font)

namespace {

constexpr const char* FOLDER = "/usr/share/fonts/truetype/";
constexpr const char* FAMILY = "dejavu/";
constexpr const char* SYMBOLS = "ancient-scripts/Symbola_hint.ttf";  // what the family lacks: emoji, as outlines
constexpr float SYMBOL_SIZE = 1.3f;                                  // beside letters they would look small

std::shared_ptr<FontFace> OpenFace(const std::string& file) {
  static std::unordered_map<std::string, std::shared_ptr<FontFace>> open;
  std::shared_ptr<FontFace>& face = open[file];
  if (face == nullptr) {
    face = std::make_shared<FontFace>(FOLDER + file);
  }
  return face;
}

Ref<Font> Make(const char* name, std::string file) {
  auto font = std::make_unique<Font>(std::move(file));
  font->SetName(name);
  return Keep(std::move(font));
}

}  // namespace

bool IsInvisible(char32_t letter) {
  const bool joins = (letter >= 0x200B && letter <= 0x200F) || letter == 0x2060 || letter == 0xFEFF;
  const bool asksForAnotherLook = (letter >= 0xFE00 && letter <= 0xFE0F) || (letter >= 0x1F3FB && letter <= 0x1F3FF);
  return joins || asksForAnotherLook || letter == '\r';
}

struct FontFace::Library {
  FT_Library Handle = nullptr;
  FT_Face Face = nullptr;

  ~Library() {
    if (Face != nullptr) {
      FT_Done_Face(Face);
    }
    if (Handle != nullptr) {
      FT_Done_FreeType(Handle);
    }
  }
};

FontFace::FontFace(const std::string& file) {
  auto library = std::make_shared<Library>();
  if (FT_Init_FreeType(&library->Handle) != 0 || FT_New_Face(library->Handle, file.c_str(), 0, &library->Face) != 0 ||
      library->Face->units_per_EM == 0) {
    Log::Error("The font file can't be read: " + file);
    return;
  }
  const float em = library->Face->units_per_EM;
  Ascent = static_cast<float>(library->Face->ascender) / em;
  LineHeight = static_cast<float>(library->Face->height) / em;
  Loaded = std::move(library);
}

FontFace::~FontFace() = default;

FontFace* FontFace::Substitute(char32_t letter) const {
  const auto has = [letter](const FontFace& face) {
    return face.Loaded != nullptr && FT_Get_Char_Index(face.Loaded->Face, letter) != 0;
  };
  if (has(*this)) {
    return nullptr;
  }
  const std::shared_ptr<FontFace> symbols = OpenFace(SYMBOLS);
  return symbols.get() != this && has(*symbols) ? symbols.get() : nullptr;
}

float FontFace::Advance(char32_t letter) {
  if (IsInvisible(letter)) {
    return 0;
  }
  const auto found = Advances.find(letter);
  if (found != Advances.end()) {
    return found->second;
  }
  if (FontFace* const other = Substitute(letter)) {
    return Advances.emplace(letter, other->Advance(letter) * SYMBOL_SIZE).first->second;
  }
  float advance = 0.6f;
  if (Loaded != nullptr && FT_Load_Char(Loaded->Face, letter, FT_LOAD_NO_SCALE) == 0) {
    advance =
        static_cast<float>(Loaded->Face->glyph->metrics.horiAdvance) / static_cast<float>(Loaded->Face->units_per_EM);
  }
  return Advances.emplace(letter, advance).first->second;
}

GlyphBitmap FontFace::Draw(char32_t letter, int pixels) {
  GlyphBitmap result;
  if (IsInvisible(letter)) {
    return result;
  }
  if (FontFace* const other = Substitute(letter)) {
    return other->Draw(letter, static_cast<int>(std::lround(static_cast<float>(pixels) * SYMBOL_SIZE)));
  }
  if (Loaded == nullptr || FT_Set_Pixel_Sizes(Loaded->Face, 0, static_cast<FT_UInt>(std::max(1, pixels))) != 0 ||
      FT_Load_Char(Loaded->Face, letter, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) {
    return result;
  }
  const FT_GlyphSlot glyph = Loaded->Face->glyph;
  result.Width = static_cast<int>(glyph->bitmap.width);
  result.Height = static_cast<int>(glyph->bitmap.rows);
  result.Left = glyph->bitmap_left;
  result.Bottom = glyph->bitmap_top - result.Height;
  result.Coverage.reserve(static_cast<std::size_t>(result.Width) * static_cast<std::size_t>(result.Height));
  for (int row = result.Height - 1; row >= 0; --row) {
    const std::uint8_t* line = glyph->bitmap.buffer + row * glyph->bitmap.pitch;
    result.Coverage.insert(result.Coverage.end(), line, line + result.Width);
  }
  return result;
}

Font::Font() = default;
Font::~Font() = default;

FontFace& Font::Face() {
  if (_face == nullptr) {
    _face = OpenFace(FAMILY + _file);
  }
  return *_face;
}

float Font::Advance(char32_t letter, int size) {
  return Face().Advance(letter) * static_cast<float>(size);
}

float Font::LineHeight(int size) {
  return std::ceil(Face().LineHeight * static_cast<float>(size));
}

float Font::Ascent(int size) {
  return Face().Ascent * static_cast<float>(size);
}

Ref<Font> Font::Default() {
  static Ref<Font> font;
  if (!font) {
    font = Make("Default", "DejaVuSans.ttf");
  }
  return font;
}

Ref<Font> Font::Bold() {
  static Ref<Font> font;
  if (!font) {
    font = Make("Bold", "DejaVuSans-Bold.ttf");
  }
  return font;
}

}  // namespace engine
