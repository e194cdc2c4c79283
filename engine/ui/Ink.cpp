/*
 * Keeps drawn letters and shapes in one shared picture and hands out their places in it. A request
 * becomes a key; the store answers a known key from its map, else it draws the bitmap, finds room
 * on a shelf and copies the pixels. When room runs out, the picture doubles its height, or is
 * emptied once it has reached the limit. Both change the generation, after which places and Uvs
 * got earlier no longer hold.
 */
#include "engine/ui/Ink.h"

#include "engine/ui/Font.h"
#include "engine/ui/FontFace.h"
#include "engine/ui/Shapes.h"

namespace engine {

namespace {

// Fixed, so that growing appends rows at the end and leaves the pixels before them where they are.
constexpr int WIDTH = 1024;
constexpr int FIRST_HEIGHT = 512;
constexpr int LAST_HEIGHT = 4096;
constexpr int GAP = 1;  // so that neighbours don't shine through

// Pictures stand in shelves: rows as high as their first one.
struct Shelf {
  int Y;
  int Height;
  int Used;
};

struct Key {
  const void* Source;  // a face or a shape
  char32_t Letter;
  int Pixels;
  bool operator==(const Key&) const = default;
};
struct KeyHash {
  std::size_t operator()(const Key& key) const {
    return std::hash<const void*>()(key.Source) ^ (static_cast<std::size_t>(key.Letter) * 2654435761u) ^
           (static_cast<std::size_t>(key.Pixels) << 20);
  }
};

struct Store {
  std::shared_ptr<Image> Picture = std::make_shared<Image>();
  std::vector<Shelf> Shelves;
  std::unordered_map<Key, Ink::Glyph, KeyHash> Glyphs;
  int Top = 0;
  int Generation = 1;

  Store() {
    Picture->Width = WIDTH;
    Picture->Height = FIRST_HEIGHT;
    Picture->Pixels.resize(static_cast<std::size_t>(WIDTH) * FIRST_HEIGHT * 4);
  }

  template <class Draw>
  const Ink::Glyph& Find(const Key& key, Draw draw) {
    const auto found = Glyphs.find(key);
    if (found != Glyphs.end()) {
      return found->second;
    }
    const GlyphBitmap bitmap = draw();
    // An empty glyph is remembered too, so a blank isn't drawn again at each request.
    Ink::Glyph glyph;  // what is larger than the picture can't be shown
    // Strictly smaller, because Place adds the gap: a glyph 4096 high would need 4097 and never
    // find room, however often the picture is emptied.
    if (bitmap.Width > 0 && bitmap.Height > 0 && bitmap.Width < WIDTH && bitmap.Height < LAST_HEIGHT) {
      glyph = {0, 0, bitmap.Width, bitmap.Height, bitmap.Left, bitmap.Bottom, !bitmap.Colours.empty()};
      // Before the glyph enters the map, since making room may clear that map.
      Place(glyph);
      for (int y = 0; y < bitmap.Height; ++y) {
        std::uint8_t* out = Picture->Pixels.data() +
                            (static_cast<std::size_t>(glyph.Y + y) * WIDTH + static_cast<std::size_t>(glyph.X)) * 4;
        const std::size_t first = static_cast<std::size_t>(y) * static_cast<std::size_t>(bitmap.Width);
        for (std::size_t i = first; i < first + static_cast<std::size_t>(bitmap.Width); ++i, out += 4) {
          for (std::size_t colour = 0; colour < 3; ++colour) {
            // White, so that the colour of the quad tints it; the shape itself is in the alpha.
            out[colour] = glyph.HasColours ? bitmap.Colours[i * 3 + colour] : 255;
          }
          out[3] = bitmap.Coverage[i];
        }
      }
      ++Picture->Revision;
    }
    // The reference holds until the store is emptied; further glyphs don't move it.
    return Glyphs.emplace(key, glyph).first->second;
  }

  void Place(Ink::Glyph& glyph) {
    for (Shelf& shelf : Shelves) {
      // A glyph 30 high takes shelves from 30 to 42, so that small ones don't waste high shelves.
      if (shelf.Height >= glyph.Height && shelf.Height <= glyph.Height + glyph.Height / 3 + 2 &&
          shelf.Used + glyph.Width + GAP <= WIDTH) {
        glyph.X = shelf.Used;
        glyph.Y = shelf.Y;
        shelf.Used += glyph.Width + GAP;
        return;
      }
    }
    // May take several steps: a first glyph 1500 high brings the picture from 512 to 2048.
    while (Top + glyph.Height + GAP > Picture->Height) {
      Grow();
    }
    Shelves.push_back({Top, glyph.Height, glyph.Width + GAP});
    glyph.Y = Top;
    Top += glyph.Height + GAP;
  }

  void Grow() {
    ++Generation;
    if (Picture->Height < LAST_HEIGHT) {
      Picture->Height *= 2;
      Picture->Pixels.resize(static_cast<std::size_t>(WIDTH) * static_cast<std::size_t>(Picture->Height) * 4);
      return;
    }
    // Full: everything is drawn anew when it is asked for.
    Glyphs.clear();
    Shelves.clear();
    Top = 0;
    // New glyphs overwrite just their own rectangle, so old pixels would show up in the gaps.
    std::fill(Picture->Pixels.begin(), Picture->Pixels.end(), std::uint8_t{0});
  }
};

Store& Ours() {
  static Store store;
  return store;
}

}  // namespace

const std::shared_ptr<Image>& Ink::Picture() {
  return Ours().Picture;
}

int Ink::Generation() {
  return Ours().Generation;
}

Rectangle Ink::Uv(const Glyph& glyph) {
  // The present height: a glyph at Y 256 lies at 0.5 in a picture of 512 and at 0.25 after it has
  // doubled.
  const float height = static_cast<float>(Ours().Picture->Height);
  return {static_cast<float>(glyph.X) / WIDTH, static_cast<float>(glyph.Y) / height,
          static_cast<float>(glyph.Width) / WIDTH, static_cast<float>(glyph.Height) / height};
}

const Ink::Glyph& Ink::Letter(Font& font, char32_t letter, int pixels) {
  FontFace& face = font.Face();
  return Ours().Find({&face, letter, pixels}, [&] { return face.Draw(letter, pixels); });
}

const Ink::Glyph& Ink::Shape(std::string_view name, int pixels) {
  static const Glyph nothing;
  const auto* shape = FindShape(name);
  // An unknown name gives a glyph without width. Shapes use letter 0, as the pointer already tells
  // them apart.
  return shape == nullptr ? nothing : Ours().Find({shape, 0, pixels}, [&] { return DrawShape(*shape, pixels); });
}

}  // namespace engine
