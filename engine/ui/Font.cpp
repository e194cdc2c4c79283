/*
 * Measures and draws letters through FreeType, and turns to another face for letters that a face
 * lacks or has only as outlines where coloured emoji exist. A Font opens its face at first use,
 * from a table that all fonts share by file name. Widths are found for a size of 1 and kept for
 * each letter; Font multiplies them by the size asked for. Measuring and drawing take the same
 * path: invisible letters end it, then Substitute may pass the letter on, and only then the face's
 * own file is read.
 */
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
constexpr const char* EMOJI = "noto/NotoColorEmoji.ttf";
constexpr const char* SYMBOLS = "ancient-scripts/Symbola_hint.ttf";  // what both others lack
constexpr float SYMBOL_SIZE = 1.3f;                                  // beside letters they would look small
constexpr char32_t FIRST_EMOJI = 0x2600;  // from here on the family has only outlines, if any

// The size counts only at the first opening of a file; later calls get the same face whatever they
// pass. A file that can't be read stays in the table too and isn't tried again. Substitute hands
// out bare pointers, which hold because the table keeps its faces.
std::shared_ptr<FontFace> OpenFace(const std::string& file, float size = 1) {
  static std::unordered_map<std::string, std::shared_ptr<FontFace>> open;
  std::shared_ptr<FontFace>& face = open[file];
  if (face == nullptr) {
    face = std::make_shared<FontFace>(FOLDER + file);
    face->Size = size;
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
  // All that the fonts have without ink or width, and the skins and flags of emoji, which they don't put together.
  static constexpr std::pair<char32_t, char32_t> SIGNS[] = {
      {0x200B, 0x200F}, {0x2028, 0x202E},   {0x2060, 0x206F},   {0xFE00, 0xFE0F},   {0xFEFF, 0xFEFF},
      {0xFFF9, 0xFFFC}, {0x1D159, 0x1D159}, {0x1D173, 0x1D17A}, {0x1F3FB, 0x1F3FF}, {0xE0000, 0xE0FFF}};
  // The ranges rise, so letters below the first of them need only these three tests and no search.
  if (letter < SIGNS[0].first) {
    return letter == '\r' || letter == '\0' || letter == 0x034F;
  }
  return std::ranges::any_of(SIGNS,
                             [letter](const auto& sign) { return letter >= sign.first && letter <= sign.second; });
}

bool IsBlank(char32_t letter) {
  return letter == ' ' || letter == 0xA0 || (letter >= 0x2000 && letter <= 0x200A) || letter == 0x202F ||
         letter == 0x205F || letter == 0x2800;
}

struct FontFace::Library {
  FT_Library Handle = nullptr;
  FT_Face Face = nullptr;

  // It holds pictures of one size, not outlines.
  bool IsOfPictures() const { return Face != nullptr && !FT_IS_SCALABLE(Face) && Face->num_fixed_sizes > 0; }
  GlyphBitmap DrawPicture(char32_t letter, int pixels) const;

  // The face goes before the library that it came from. Either is null when opening it failed.
  ~Library() {
    if (Face != nullptr) {
      FT_Done_Face(Face);
    }
    if (Handle != nullptr) {
      FT_Done_FreeType(Handle);
    }
  }
};

// Each pixel is the mean of those that it covers.
GlyphBitmap FontFace::Library::DrawPicture(char32_t letter, int pixels) const {
  GlyphBitmap result;
  // The first stored size serves every request. A picture that isn't blue, green, red and alpha
  // gives an empty bitmap.
  if (FT_Select_Size(Face, 0) != 0 || FT_Load_Char(Face, letter, FT_LOAD_RENDER | FT_LOAD_COLOR) != 0 ||
      Face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) {
    return result;
  }
  const FT_Bitmap& drawn = Face->glyph->bitmap;
  // How many stored pixels fall to one drawn pixel; y_ppem counts in 64ths. A stored size of 100
  // with 20 wanted gives 5, so a picture 120 wide becomes 24 wide.
  const float step = static_cast<float>(Face->available_sizes[0].y_ppem) / 64 / static_cast<float>(pixels);
  const auto shrunk = [step](auto length) { return static_cast<int>(std::lround(static_cast<float>(length) / step)); };
  result.Width = std::max(1, shrunk(drawn.width));
  result.Height = std::max(1, shrunk(drawn.rows));
  result.Left = shrunk(Face->glyph->bitmap_left);
  // bitmap_top is the height of the upper edge above the baseline.
  result.Bottom = shrunk(Face->glyph->bitmap_top) - result.Height;
  // The stored pixels for one drawn pixel, without the end. Shrinking leaves no gap and no
  // overlap: 10 into 4 gives 0 to 2, 2 to 5, 5 to 7 and 7 to 10. When enlarging, a part still has
  // one pixel, so the mean has something to divide by.
  const auto part = [](int index, int count, unsigned length) {
    const auto first = static_cast<unsigned>(index) * length / static_cast<unsigned>(count);
    const auto end = static_cast<unsigned>(index + 1) * length / static_cast<unsigned>(count);
    return std::pair(first, std::max(first + 1, end));
  };
  for (int row = result.Height - 1; row >= 0; --row) {
    const auto [top, bottom] = part(row, result.Height, drawn.rows);
    for (int column = 0; column < result.Width; ++column) {
      const auto [left, right] = part(column, result.Width, drawn.width);
      std::array<unsigned, 4> sum{};  // blue, green and red, which were multiplied by the alpha that follows
      for (unsigned y = top; y < bottom; ++y) {
        const std::uint8_t* line = drawn.buffer + static_cast<std::ptrdiff_t>(y) * drawn.pitch;
        for (unsigned i = left * 4; i < right * 4; ++i) {
          sum[i % 4] += line[i];
        }
      }
      // Dividing by the alpha gives back the full colour: red 128 at alpha 128 becomes 255. A
      // clear pixel has the sum 0, and 1 stands in for it as the divisor.
      const unsigned alpha = std::max(1u, sum[3]);
      for (const unsigned colour : {sum[2], sum[1], sum[0]}) {
        result.Colours.push_back(static_cast<std::uint8_t>(std::min(255u, colour * 255 / alpha)));
      }
      result.Coverage.push_back(static_cast<std::uint8_t>(sum[3] / ((bottom - top) * (right - left))));
    }
  }
  return result;
}

FontFace::FontFace(const std::string& file) {
  auto library = std::make_shared<Library>();
  // A face of pictures may do without an em size, any other can't be measured without one. After a
  // failure Loaded stays null, and ascent and line height keep their defaults.
  if (FT_Init_FreeType(&library->Handle) != 0 || FT_New_Face(library->Handle, file.c_str(), 0, &library->Face) != 0 ||
      (library->Face->units_per_EM == 0 && !library->IsOfPictures())) {
    Log::Error("The font file can't be read: " + file);
    return;
  }
  if (const float em = library->Face->units_per_EM; em > 0) {
    Ascent = static_cast<float>(library->Face->ascender) / em;
    LineHeight = static_cast<float>(library->Face->height) / em;
  }
  Loaded = std::move(library);
}

FontFace::~FontFace() = default;

FontFace* FontFace::Substitute(char32_t letter) const {
  const auto has = [letter](const FontFace& face) {
    return face.Loaded != nullptr && FT_Get_Char_Index(face.Loaded->Face, letter) != 0;
  };
  if (has(*this) && (letter < FIRST_EMOJI || Loaded->IsOfPictures())) {
    return nullptr;
  }
  if (const std::shared_ptr<FontFace> emoji = OpenFace(EMOJI); emoji.get() != this && has(*emoji)) {
    return emoji.get();
  }
  const std::shared_ptr<FontFace> symbols = OpenFace(SYMBOLS, SYMBOL_SIZE);
  // Symbols serve only what this face lacks; an outline of its own is preferred to one from there.
  // The face that is chosen finds no substitute for the same letter in turn, so Advance and Draw
  // pass it on once at most.
  return symbols.get() != this && !has(*this) && has(*symbols) ? symbols.get() : nullptr;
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
    // The kept width already holds the other face's Size, so it must not be applied again when the
    // letter is found here.
    return Advances.emplace(letter, other->Advance(letter) * other->Size).first->second;
  }
  // Stays when there is no file or the glyph can't be loaded, and is kept like a measured width.
  float advance = 0.6f;
  if (Loaded != nullptr && Loaded->IsOfPictures()) {
    const FT_Bitmap_Size& drawn = Loaded->Face->available_sizes[0];
    advance = static_cast<float>(drawn.width) * 64 / static_cast<float>(drawn.y_ppem);
  } else if (Loaded != nullptr && FT_Load_Char(Loaded->Face, letter, FT_LOAD_NO_SCALE) == 0) {
    // Unscaled metrics are in font units, so the em turns them into a width for a size of 1: 1229
    // of 2048 is 0.6.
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
    // The pixels grow by the same factor as the width in Advance, so ink and room match: 20 pixels
    // become 26 at a Size of 1.3.
    return other->Draw(letter, static_cast<int>(std::lround(static_cast<float>(pixels) * other->Size)));
  }
  if (Loaded != nullptr && Loaded->IsOfPictures()) {
    return Loaded->DrawPicture(letter, pixels);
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
    // Rows may be padded, so the pitch leads from one to the next while only Width bytes are
    // copied.
    const std::uint8_t* line = glyph->bitmap.buffer + row * glyph->bitmap.pitch;
    result.Coverage.insert(result.Coverage.end(), line, line + result.Width);
  }
  return result;
}

Font::Font() = default;
Font::~Font() = default;

// Once the face is open, a change of _file has no effect.
FontFace& Font::Face() {
  if (_face == nullptr) {
    _face = OpenFace(FAMILY + _file);
  }
  return *_face;
}

float Font::Advance(char32_t letter, int size) {
  return Face().Advance(letter) * static_cast<float>(size);
}

// Rounded up to whole units: 1.17 at size 20 is 23.4 and becomes 24.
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
