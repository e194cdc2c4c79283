#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

struct GlyphBitmap {
  int Width = 0;
  int Height = 0;
  int Left = 0;
  int Bottom = 0;
  std::vector<std::uint8_t> Coverage;  // rows from the bottom
  // Emoji bring their own: red, green and blue for each pixel. Empty for what is drawn in the text's colour.
  std::vector<std::uint8_t> Colours;
};

// Between letters, without a look of their own; also what only asks for another look of the emoji before it.
bool IsInvisible(char32_t letter);
// Takes room, and shows nothing.
bool IsBlank(char32_t letter);

// One font file, as the font library reads it.
struct FontFace {
  struct Library;

  explicit FontFace(const std::string& file);
  ~FontFace();

  // For a size of 1.
  float Advance(char32_t letter);
  GlyphBitmap Draw(char32_t letter, int pixels);

  // The face that draws the letter in place of this one, which lacks it or has no colours for an emoji; may be none.
  FontFace* Substitute(char32_t letter) const;

  float Size = 1;  // beside the letters of another face
  float Ascent = 0.93f;
  float LineHeight = 1.17f;

  // None when the file is missing: then every letter has a plain width, and nothing is drawn.
  std::shared_ptr<Library> Loaded;
  std::unordered_map<char32_t, float> Advances;
};

}  // namespace engine
