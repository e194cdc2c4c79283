/*
 * Turns short text descriptions of shapes into coverage bitmaps of a wanted height. A catalogue,
 * filled from the built-in table at its first use, keeps the shapes by name; DefineShape adds to
 * it and FindShape looks there. DrawShape reads a description into a list of parts and joins their
 * signed distances, in order, at the pixels, which gives soft edges at any size. A shape without a
 * description is drawn from a model instead. In the descriptions y grows upward, so the first row
 * of their bitmaps is the lowest.
 */
#include "engine/ui/Shapes.h"

#include <deque>
#include <map>
#include <sstream>

#include "engine/assets/Assets.h"
#include "engine/math/Vectors.h"
#include "engine/ui/ModelPicture.h"

namespace engine {

// Coordinates may leave the drawing; what lies outside isn't sampled, so Box at -9 to 109 covers
// all of its bitmap. A cut only touches the parts before it: in Coin, the disc of 47 less that of
// 39 leaves a rim, and the disc of 34 added afterwards stays whole until the slot is cut from it.
// Shapes of 128 by 64 are 200 wide.
const std::vector<IconShape>& DefaultShapes() {
  static const std::vector<IconShape> shapes = {
      {"Box", 16, 16, 4, "B -9 -9 109 109 0"},
      {"Rounded", 32, 32, 12, "B 0 0 100 100 28"},
      {"RoundedFrame", 32, 32, 12, "B 0 0 100 100 28 -B 6 6 94 94 22"},
      {"Pill", 48, 48, 23, "C 50 50 50"},
      {"Circle", 64, 64, 0, "C 50 50 49"},
      {"Ring", 64, 64, 0, "C 50 50 49 -C 50 50 40"},
      {"Spinner", 64, 64, 0, "C 50 50 46 -C 50 50 34 -P 3 50 50 110 50 110 110 C 90 52 6"},
      {"ArrowLeft", 64, 64, 0, "L 62 18 34 50 12 L 34 50 62 82 12"},
      {"ArrowRight", 64, 64, 0, "L 38 18 66 50 12 L 66 50 38 82 12"},
      {"ArrowUp", 64, 64, 0, "L 18 38 50 66 12 L 50 66 82 38 12"},
      {"ArrowDown", 64, 64, 0, "L 18 62 50 34 12 L 50 34 82 62 12"},
      {"Play", 64, 64, 0, "P 3 26 12 26 88 86 50"},
      {"Pause", 64, 64, 0, "B 22 14 42 86 3 B 58 14 78 86 3"},
      {"Cross", 64, 64, 0, "L 22 22 78 78 12 L 22 78 78 22 12"},
      {"Tick", 64, 64, 0, "L 18 50 42 26 12 L 42 26 82 74 12"},
      {"Plus", 64, 64, 0, "L 50 18 50 82 12 L 18 50 82 50 12"},
      {"Minus", 64, 64, 0, "L 18 50 82 50 12"},
      {"Coin", 64, 64, 0, "C 50 50 47 -C 50 50 39 C 50 50 34 -B 45 32 55 68 3"},
      {"Gold", 64, 64, 0, "P 4 4 14 14 44 42 44 50 14 P 4 52 14 60 44 88 44 97 14 P 4 26 50 36 80 64 80 74 50"},
      {"Star", 64, 64, 0, "S 50 48 48 20 5"},
      {"Lock", 64, 64, 0,
       "C 50 64 25 -C 50 64 15 B 25 44 35 64 0 B 65 44 75 64 0 B 16 8 84 54 8 -C 50 35 7 -B 47 18 53 35 2"},
      {"Gear", 64, 64, 0, "C 50 50 33 K 50 50 28 42 8 15 -C 50 50 15"},
      {"Person", 64, 64, 0, "C 50 72 20 C 50 12 36 -B -9 -99 109 8 0"},
      {"People", 64, 64, 0, "C 72 70 14 C 72 16 25 -C 36 70 22 -C 36 14 35 C 36 70 17 C 36 14 30 -B -9 -99 109 8 0"},
      {"Clock", 64, 64, 0, "C 50 50 47 -C 50 50 38 L 50 50 50 74 7 L 50 50 66 42 7"},
      {"Heart", 64, 64, 0, "C 30 64 22 C 70 64 22 P 4 13 51 50 10 87 51 50 74"},
      {"Shield", 64, 64, 0, "P 6 50 97 88 84 84 38 50 3 16 38 12 84"},
      {"Trophy", 64, 64, 0,
       "C 24 76 16 -C 24 76 9 C 76 76 16 -C 76 76 9 P 6 24 94 76 94 70 56 56 42 44 42 30 56 B 45 20 55 46 0 "
       "B 28 8 72 22 4"},
      {"Medal", 64, 64, 0, "P 4 26 98 44 98 62 56 44 52 P 4 74 98 56 98 38 56 56 52 C 50 34 30 -S 50 34 18 8 5"},
      {"Flag", 64, 64, 0, "L 22 8 22 92 8 P 5 28 92 86 86 74 66 86 46 28 48"},
      {"Home", 64, 64, 0, "P 3 50 95 96 50 4 50 B 18 8 82 54 3 -B 41 8 59 36 0"},
      {"Mail", 64, 64, 0, "B 6 18 94 82 7 -L 10 76 50 46 6 -L 50 46 90 76 6"},
      {"Chat", 64, 64, 0, "B 6 30 94 90 14 P 3 22 36 22 8 50 36 -C 30 60 7 -C 50 60 7 -C 70 60 7"},
      {"Search", 64, 64, 0, "C 42 58 34 -C 42 58 24 L 66 34 86 14 13"},
      {"Refresh", 64, 64, 0, "C 50 50 40 -C 50 50 29 -P 3 50 50 110 50 110 100 P 3 70 50 100 50 85 72"},
      {"Sound", 64, 64, 0, "P 6 8 36 26 36 50 14 50 86 26 64 8 64 L 64 38 64 62 7 L 80 26 80 74 7"},
      {"Target", 64, 64, 0,
       "C 50 50 36 -C 50 50 28 L 50 4 50 30 7 L 50 70 50 96 7 L 4 50 30 50 7 L 70 50 96 50 7 C 50 50 5"},
      {"Skull", 64, 64, 0,
       "C 50 60 37 B 32 8 68 42 6 -C 35 56 10 -C 65 56 10 -P 3 50 44 43 32 57 32 -L 44 8 44 20 4 -L 56 8 56 20 4"},
      {"Bomb", 64, 64, 0, "C 44 40 35 L 62 62 72 74 13 L 72 74 84 86 6 S 87 88 12 5 6"},
      {"Grenade", 64, 64, 0, "C 46 36 32 B 36 62 56 80 3 L 46 82 70 78 8 L 70 78 80 44 7 C 26 80 11 -C 26 80 6"},
      {"Booster", 64, 64, 0,
       "B 10 14 90 76 8 L 36 76 36 88 7 L 36 88 64 88 7 L 64 88 64 76 7 -B 43 24 57 66 2 -B 29 38 71 52 2"},
      {"Pistol", 128, 64, 0,
       "B 46 58 156 82 4 B 50 50 122 62 2 P 4 50 56 82 56 70 10 38 10 C 96 48 14 -C 96 48 9 B 148 82 153 88 0"},
      {"Rifle", 128, 64, 0,
       "P 4 4 28 4 60 48 64 48 46 B 44 46 120 68 3 B 116 50 160 66 3 B 156 56 197 61 1 P 4 84 50 102 50 112 12 94 10 "
       "P 4 54 48 68 48 62 18 48 18 B 158 60 163 76 1 B 70 66 92 75 2"},
      {"SubmachineGun", 128, 64, 0,
       "L 20 36 20 66 7 L 20 62 62 62 6 B 58 46 140 70 3 B 136 54 164 62 2 P 4 98 48 114 48 114 6 98 6 "
       "P 4 66 48 82 48 76 16 60 16 B 130 68 135 78 1"},
      {"MachineGun", 128, 64, 0,
       "B 28 38 86 76 4 L 40 74 40 90 6 L 40 90 74 90 6 L 74 90 74 74 6 B 8 28 20 66 4 B 14 52 32 64 0 "
       "B 34 4 72 33 4 B 44 30 62 40 0 B 90 34 98 80 2 B 84 50 92 64 0 "
       "B 96 65 198 74 1 B 96 52 198 61 1 B 96 39 198 48 1 B 134 36 141 77 1 B 180 36 190 77 2"},
      {"Shotgun", 128, 64, 0,
       "P 4 4 26 4 56 56 66 56 48 B 52 48 104 68 4 B 100 60 196 67 1 B 100 50 178 57 1 B 118 46 156 61 4 "
       "C 74 46 11 -C 74 46 6"},
      {"SniperRifle", 128, 64, 0,
       "P 4 2 26 2 58 44 62 44 44 B 40 44 120 62 3 B 116 51 199 56 1 B 60 72 118 82 4 B 54 69 70 85 3 B 108 69 122 85 "
       "3 "
       "B 74 60 80 74 0 B 100 60 106 74 0 P 4 50 46 64 46 58 18 44 18 B 82 28 98 46 2"},
      {"Knife", 128, 64, 0, "B 8 40 66 62 8 B 64 30 72 72 3 P 5 70 42 150 42 194 60 180 62 70 62"},
      {"Flamer", 128, 64, 0,
       "B 10 50 90 70 4 L 88 62 140 62 9 B 132 53 150 71 2 P 4 30 52 46 52 40 20 24 20 B 58 24 112 46 10 "
       "P 7 156 62 168 78 174 70 198 76 184 62 192 50 168 48"},
      {"Launcher", 128, 64, 0,
       "B 20 52 160 68 3 P 4 4 44 4 76 24 68 24 52 P 5 156 50 156 70 182 74 198 60 182 46 "
       "P 4 66 54 80 54 74 18 60 18 B 96 30 108 54 3"},
  };
  return shapes;
}

namespace {

// Deques, since adding at the end leaves the elements where they are: ByName holds pointers to the
// shapes and views of the texts. In a vector, growth would move them, and short strings would take
// their characters along.
struct Catalogue {
  std::deque<std::string> Texts;
  std::deque<IconShape> Defined;
  std::map<std::string_view, const IconShape*> ByName;
};

Catalogue& Shapes() {
  static Catalogue catalogue;
  // DefineShape comes through here too, so the built-in shapes are in before a further one can
  // replace them.
  if (catalogue.ByName.empty()) {
    for (const IconShape& shape : DefaultShapes()) {
      catalogue.ByName[shape.Name] = &shape;
    }
  }
  return catalogue;
}

// Distance to the stretch from a to b. The clamp keeps the nearest point between the ends: for a =
// (0, 0), b = (10, 0) and p = (13, 4), part is 1.3, cut to 1, and the result is 5. The lower limit
// of the divisor makes a stretch without length count as a point.
float ToLine(const Vec2& p, const Vec2& a, const Vec2& b) {
  const Vec2 way = b - a;
  const float part = std::clamp(Dot(p - a, way) / std::max(1e-6f, way.SquaredLength()), 0.0f, 1.0f);
  return Distance(p, a + way * part);
}

// The size comes from the nearest side, the sign from counting the sides that a ray to the right
// crosses: an odd number means inside. Starting j at the last corner closes the outline. Without
// corners the result is 1e9, far outside.
float ToPolygon(const Vec2& p, const std::vector<Vec2>& corners) {
  float nearest = 1e9f;
  bool inside = false;
  for (std::size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
    const Vec2& a = corners[i];
    const Vec2& b = corners[j];
    nearest = std::min(nearest, ToLine(p, a, b));
    // The ends must lie on different sides of the ray's height, which leaves out level sides and
    // with them a division by zero. A corner at just that height counts as below for both of its
    // sides, so it isn't crossed twice by mistake.
    if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) {
      inside = !inside;
    }
  }
  return inside ? -nearest : nearest;
}

// Distances to its edge, negative inside.
struct Part {
  char Kind = 0;
  bool Cuts = false;
  std::vector<float> N;
  // Filled for P and S only.
  std::vector<Vec2> Corners;

  float Distance(const Vec2& p) const {
    switch (Kind) {
      case 'C':
        return engine::Distance(p, {N[0], N[1]}) - N[2];
      case 'B': {
        // The box is shrunk by its radius, measured, and grown again, which rounds the corners.
        // For 0 0 100 100 28 the middle gives x = y = -22 and so -22 - 28 = -50; the corner (100,
        // 100) gives 28 and 28, so 39.6 - 28 = 11.6, outside.
        const Vec2 middle((N[0] + N[2]) / 2, (N[1] + N[3]) / 2);
        const float x = std::abs(p.x - middle.x) - (N[2] - N[0]) / 2 + N[4];
        const float y = std::abs(p.y - middle.y) - (N[3] - N[1]) / 2 + N[4];
        return Vec2(std::max(x, 0.0f), std::max(y, 0.0f)).Length() + std::min(std::max(x, y), 0.0f) - N[4];
      }
      case 'L':
        // Half the width lies on each side, and the ends come out round.
        return ToLine(p, {N[0], N[1]}, {N[2], N[3]}) - N[4] / 2;
      case 'K': {
        float nearest = 1e9f;
        for (int i = 0; i < static_cast<int>(N[4]); ++i) {
          // The first spoke points up and the others follow clockwise; the 8 of Gear stand 45
          // degrees apart.
          const float angle = static_cast<float>(i) * 2 * 3.14159265f / N[4];
          const Vec2 way(std::sin(angle), std::cos(angle));
          const Vec2 from(N[0], N[1]);
          nearest = std::min(nearest, ToLine(p, from + way * N[2], from + way * N[3]) - N[5] / 2);
        }
        return nearest;
      }
      // P and S. An unknown letter has no corners, so its distance of 1e9 neither adds nor cuts
      // anything.
      default:
        return ToPolygon(p, Corners);
    }
  }
};

std::vector<Part> Read(std::string_view text) {
  std::istringstream in{std::string(text)};
  std::vector<Part> parts;
  std::string word;
  while (in >> word) {
    Part part;
    part.Cuts = word[0] == '-';
    if (word == "-") {  // it may also stand alone
      in >> word;
    }
    // The last character is the letter, with or without a sign before it.
    part.Kind = word.back();
    std::size_t count = part.Kind == 'C' ? 3 : part.Kind == 'K' ? 6 : 5;
    if (part.Kind == 'P') {
      in >> count;
      count *= 2;
    }
    // Zeros at first, so numbers missing at the end of the text count as 0.
    part.N.resize(count);
    for (float& number : part.N) {
      in >> number;
    }
    if (part.Kind == 'P') {
      for (std::size_t i = 0; i < count; i += 2) {
        part.Corners.emplace_back(part.N[i], part.N[i + 1]);
      }
    } else if (part.Kind == 'S') {
      // Corners alternate between the outer and the inner radius, from the top clockwise. Star,
      // with 50 48 48 20 5, gets ten of them 36 degrees apart: the first at (50, 96), the second
      // near (61.8, 64.2).
      const int points = 2 * static_cast<int>(part.N[4]);
      for (int i = 0; i < points; ++i) {
        const float angle = static_cast<float>(i) * 2 * 3.14159265f / static_cast<float>(points);
        const float length = part.N[i % 2 == 0 ? 2 : 3];
        part.Corners.emplace_back(part.N[0] + std::sin(angle) * length, part.N[1] + std::cos(angle) * length);
      }
    }
    parts.push_back(std::move(part));
  }
  return parts;
}

void DrawOutline(std::string_view path, GlyphBitmap& result) {
  const Ref<Object> model = Assets::Load<Object>(path);
  if (!model) {
    // A model that can't be loaded gives an empty picture, still with Width times Height values.
    result.Coverage.resize(static_cast<std::size_t>(result.Width) * static_cast<std::size_t>(result.Height));
    return;
  }
  // Small ones are drawn larger, since thin barrels need fine steps.
  const int steps = std::max(1, 96 / result.Height);
  // At a height of 24 there are 4 steps, so 16 fine pixels for each one of the result; from 49 up
  // there is 1.
  const Image image = ModelPicture{.Angles = {0, 90, 0}}.Draw(*model, result.Width * steps, result.Height * steps);
  for (int y = 0; y < result.Height; ++y) {
    for (int x = 0; x < result.Width; ++x) {
      int sum = 0;
      for (int i = 0; i < steps * steps; ++i) {
        // Row and column within the fine picture: with 4 steps, x = 1, y = 2 and i = 6 give row 9,
        // column 6. The fourth byte of each fine pixel is averaged into the coverage.
        const int pixel = (y * steps + i / steps) * image.Width + x * steps + i % steps;
        sum += image.Pixels[static_cast<std::size_t>(pixel) * 4 + 3];
      }
      result.Coverage.push_back(static_cast<std::uint8_t>(sum / (steps * steps)));
    }
  }
}

}  // namespace

// Keeps its own copies of both texts, so the caller's may go afterwards. A replaced shape stays in
// Defined, which keeps pointers from an earlier FindShape valid. Its text must stay as well, since
// the map keeps the old key when the name is already there.
void DefineShape(const IconShape& shape) {
  Catalogue& catalogue = Shapes();
  IconShape& kept = catalogue.Defined.emplace_back(shape);
  kept.Name = catalogue.Texts.emplace_back(shape.Name);
  kept.Parts = catalogue.Texts.emplace_back(shape.Parts);
  catalogue.ByName[kept.Name] = &kept;
}

const IconShape* FindShape(std::string_view name) {
  const auto found = Shapes().ByName.find(name);
  return found == Shapes().ByName.end() ? nullptr : found->second;
}

GlyphBitmap DrawShape(const IconShape& shape, int pixels) {
  GlyphBitmap result;
  result.Height = pixels;
  // A shape of 128 by 64 drawn 32 high becomes 64 wide.
  result.Width = pixels * shape.Width / shape.Height;
  if (shape.Parts.empty()) {
    DrawOutline(shape.Name, result);
    return result;
  }
  const std::vector<Part> parts = Read(shape.Parts);
  // Drawing units for each pixel: 1.5625 at a height of 64.
  const float scale = 100 / static_cast<float>(pixels);
  result.Coverage.reserve(static_cast<std::size_t>(result.Width) * static_cast<std::size_t>(result.Height));
  for (int y = 0; y < result.Height; ++y) {
    for (int x = 0; x < result.Width;) {
      const Vec2 point((static_cast<float>(x) + 0.5f) * scale, (static_cast<float>(y) + 0.5f) * scale);
      // Nothing is there yet, so a cut that comes first has no effect.
      float distance = 1e9f;
      for (const Part& part : parts) {
        const float own = part.Distance(point);
        // The smaller distance joins two shapes; the larger one with the sign turned takes the
        // part away.
        distance = part.Cuts ? std::max(distance, -own) : std::min(distance, own);
      }
      // No edge is nearer than that, so all pixels up to there look alike.
      const float pixelsToEdge = std::min(std::abs(distance) / scale, static_cast<float>(result.Width - x));
      // With the edge 5.7 pixels away, 5 are filled; the last of them is still at least 1.7 away,
      // outside the soft band of half a pixel. At least 1, or the loop would stand still near an
      // edge.
      const int alike = std::max(1, static_cast<int>(pixelsToEdge));
      // An edge through the pixel's middle gives 128; a quarter of a pixel further inside gives
      // 191.
      const auto coverage = static_cast<std::uint8_t>(std::clamp(0.5f - distance / scale, 0.0f, 1.0f) * 255 + 0.5f);
      result.Coverage.insert(result.Coverage.end(), static_cast<std::size_t>(alike), coverage);
      x += alike;
    }
  }
  return result;
}

}  // namespace engine
