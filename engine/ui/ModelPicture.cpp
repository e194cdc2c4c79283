/*
 * Draws a model into an RGBA image on the processor, with its own small rasteriser. Collector
 * walks the object tree and gathers turned and lit triangles, FitInto moves them into the space of
 * the samples, and Canvas fills them against a depth buffer. Draw then averages the samples to
 * pixels and lays a pale rim around the shape. The view is parallel, along positive z, and z is
 * never scaled, as only its order matters.
 */
#include "engine/ui/ModelPicture.h"

#include <cmath>
#include <limits>

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"

namespace engine {

namespace {

constexpr int SAMPLES = 2;   // along each side of a pixel
constexpr float MARGIN = 3;  // pixels
// Also marks a sample that nothing covers. Pixel compares with it exactly, which works because
// Clear writes this very value.
constexpr float FAR_AWAY = std::numeric_limits<float>::max();
constexpr Colour EDGE{0.78f, 0.85f, 0.94f, 0.55f};

struct Triangle {
  std::array<Vec3, 3> Corners;
  std::array<Vec2, 3> Uvs;
  Colour Tint;
  // Not owned: the texture must keep its pixels until the triangle has been filled.
  const Image* Pattern = nullptr;
};

Colour ColourAt(const std::uint8_t* bytes) {
  return Colour::FromBytes(bytes[0], bytes[1], bytes[2]);
}

Colour ColourAt(const Image& image, const Vec2& uv) {
  const auto wrap = [](float part, int length) {
    // The image repeats outside 0 to 1: 1.25 and -0.75 both become 0.25, which is pixel 16 of 64.
    // A tiny negative part can round up to 1, hence the limit at the last pixel.
    return std::min(static_cast<int>((part - std::floor(part)) * static_cast<float>(length)), length - 1);
  };
  const int pixel = wrap(uv.y, image.Height) * image.Width + wrap(uv.x, image.Width);
  return ColourAt(&image.Pixels[static_cast<std::size_t>(pixel) * 4]);
}

// Gathers the triangles that face the viewer, turned and lit.
class Collector {
 public:
  explicit Collector(const ModelPicture& picture) : _picture(picture), _turn(Quat::FromAngles(picture.Angles)) {}

  // Only children are asked whether they are active, so the model handed to Draw appears even if
  // it is switched off itself. On an object with both renderers the rigid one wins.
  void Add(const Object& object) {
    if (const Ref<MeshRenderer> rigid = object.Get<MeshRenderer>()) {
      Add(*rigid, rigid->SharedMesh(), rigid->Colour(), {});
    } else if (const Ref<SkinnedRenderer> skinned = object.Get<SkinnedRenderer>()) {
      Add(*skinned, skinned->SharedMesh(), skinned->Colour(), skinned->Pose());
    }
    for (const std::unique_ptr<Object>& child : object.Children()) {
      if (child->ActiveSelf()) {
        Add(*child);
      }
    }
  }

  std::vector<Triangle> Triangles;

 private:
  void Add(const Renderer& renderer, const Ref<Mesh>& mesh, Colour tint, const std::vector<Matrix>& pose) {
    if (!mesh || !renderer.Enabled()) {
      return;
    }
    Ref<Texture> pattern;
    // The coat takes the place of the material's texture and colour alike. An empty Coated is
    // found in any name, so the coat then goes on all renderers.
    if (_picture.Coat && renderer.Name().find(_picture.Coated) != std::string::npos) {
      pattern = _picture.Coat;
    } else if (const Ref<Material> material = renderer.SharedMaterial()) {
      pattern = material->MainTexture();
      tint = tint * material->MainColour();
    }
    const MeshData& data = *mesh->Data();
    for (std::size_t first = 0; first < data.Triangles.size(); first += 3) {
      Triangle triangle{.Corners{}, .Uvs{}, .Tint = tint, .Pattern = pattern ? pattern->Pixels().get() : nullptr};
      for (std::size_t corner = 0; corner < 3; ++corner) {
        const std::uint32_t vertex = data.Triangles[first + corner];
        // A vertex follows only the first of its bones, without blending. One without weights gets
        // an index just past the pose, and a rigid mesh has an empty pose; both fall back to the
        // matrix of the owner.
        const std::size_t bone =
            vertex < data.Weights.size() ? static_cast<std::size_t>(data.Weights[vertex].Bones[0]) : pose.size();
        const Matrix& place = bone < pose.size() ? pose[bone] : renderer.Owner().LocalToWorld();
        triangle.Corners[corner] = _turn * place.Point(data.Vertices[vertex]);
        triangle.Uvs[corner] = vertex < data.Uvs.size() ? data.Uvs[vertex] : Vec2();
      }
      // The first corner's colour tints the whole triangle.
      if (const std::uint32_t vertex = data.Triangles[first]; vertex < data.Colours.size()) {
        triangle.Tint = tint * ColourAt(reinterpret_cast<const std::uint8_t*>(&data.Colours[vertex]));
      }
      const auto& [a, b, c] = triangle.Corners;
      // Negative z faces the viewer. The strict test also drops triangles without area, which have
      // no normal, and those seen edge-on, for which Fill would divide by 0.
      if (const Vec3 normal = Cross(b - a, c - a); normal.z < 0) {
        triangle.Tint = Lit(triangle.Tint, normal / std::sqrt(Dot(normal, normal)));
        Triangles.push_back(triangle);
      }
    }
  }

  static Colour Lit(const Colour& colour, const Vec3& normal) {
    // Runs from 0.7 for faces turned away from the light to about 1.45 for those straight towards
    // it. Parts may thus exceed 1; they are cut only when Draw writes the bytes.
    const float light = 0.7f + 0.75f * std::max(Dot(normal, Vec3(-0.35f, 0.75f, -0.56f)), 0.0f);
    // Nothing is quite black.
    const auto lit = [light](float part) { return (0.07f + part) * light; };
    return {lit(colour.r), lit(colour.g), lit(colour.b), 1};
  }

  const ModelPicture& _picture;
  Quat _turn;
};

// The nearest colour of each sample.
struct Canvas {
  void Clear(int width, int height) {
    Width = width;
    Height = height;
    Depths.assign(static_cast<std::size_t>(width * height), FAR_AWAY);
    // Old colours may stay, as Pixel reads a colour only where a depth was written since.
    Colours.resize(Depths.size());
  }

  // Its corners are in samples.
  void Fill(const Triangle& triangle) {
    const auto& [a, b, c] = triangle.Corners;
    // Twice the signed area, negative for the triangles that Collector keeps. The shares below
    // carry the same sign, so dividing makes them positive inside. For a (0, 0), b (0, 4), c (4,
    // 0) it is -16, and sample (1, 1), with its middle at 1.5, gets -6 / -16 = 0.375 for both b
    // and c.
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    // The bounds are cut to the canvas, since a zoom or focus can push corners outside it.
    const int left = std::max(static_cast<int>(std::min({a.x, b.x, c.x})), 0);
    const int right = std::min(static_cast<int>(std::max({a.x, b.x, c.x})), Width - 1);
    const int bottom = std::max(static_cast<int>(std::min({a.y, b.y, c.y})), 0);
    const int top = std::min(static_cast<int>(std::max({a.y, b.y, c.y})), Height - 1);
    for (int y = bottom; y <= top; ++y) {
      for (int x = left; x <= right; ++x) {
        const float dx = static_cast<float>(x) + 0.5f - a.x;
        const float dy = static_cast<float>(y) + 0.5f - a.y;
        const float ofB = (dx * (c.y - a.y) - dy * (c.x - a.x)) / area;
        const float ofC = (dy * (b.x - a.x) - dx * (b.y - a.y)) / area;
        if (ofB >= 0 && ofC >= 0 && ofB + ofC <= 1.0001f) {
          Plot(static_cast<std::size_t>(y * Width + x), triangle, ofB, ofC);
        }
      }
    }
  }

  void Plot(std::size_t sample, const Triangle& triangle, float ofB, float ofC) {
    const float ofA = 1 - ofB - ofC;
    const float depth = triangle.Corners[0].z * ofA + triangle.Corners[1].z * ofB + triangle.Corners[2].z * ofC;
    // At equal depth the triangle filled first stays.
    if (depth < Depths[sample]) {
      Depths[sample] = depth;
      Colours[sample] = triangle.Tint;
      if (triangle.Pattern != nullptr) {
        const Vec2 uv = triangle.Uvs[0] * ofA + triangle.Uvs[1] * ofB + triangle.Uvs[2] * ofC;
        Colours[sample] = triangle.Tint * ColourAt(*triangle.Pattern, uv);
      }
    }
  }

  // The mean of the pixel's covered samples, with their share as its alpha.
  Colour Pixel(int x, int y) const {
    Colour sum{0, 0, 0, 0};
    for (int i = 0; i < SAMPLES * SAMPLES; ++i) {
      // Sample 3 of pixel (1, 2) lies in row 2 * 2 + 1 = 5, column 1 * 2 + 1 = 3.
      const auto sample = static_cast<std::size_t>((y * SAMPLES + i / SAMPLES) * Width + x * SAMPLES + i % SAMPLES);
      if (Depths[sample] != FAR_AWAY) {
        sum = {sum.r + Colours[sample].r, sum.g + Colours[sample].g, sum.b + Colours[sample].b, sum.a + 1};
      }
    }
    // Divided by the covered samples only, so the empty ones thin the border without darkening it:
    // three of four covered give an alpha of 0.75.
    return sum.a == 0 ? sum : Colour{sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (SAMPLES * SAMPLES)};
  }

  int Width = 0;
  int Height = 0;
  std::vector<float> Depths;
  std::vector<Colour> Colours;
};

void FitInto(const Canvas& canvas, std::vector<Triangle>& triangles, float zoom, const Vec2& focus) {
  Vec2 low(FAR_AWAY, FAR_AWAY);
  Vec2 high(-FAR_AWAY, -FAR_AWAY);
  for (const Triangle& triangle : triangles) {
    for (const Vec3& corner : triangle.Corners) {
      low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
      high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
  }
  const Vec2 size = high - low;
  const Vec2 room(static_cast<float>(canvas.Width), static_cast<float>(canvas.Height));
  // One scale for both directions keeps the proportions. At 400 by 200 samples the margins leave
  // 388 by 188, so a model of 2 by 1 gets min(194, 188) = 188 at zoom 1.
  const float scale =
      zoom * std::min((room.x - 2 * MARGIN * SAMPLES) / size.x, (room.y - 2 * MARGIN * SAMPLES) / size.y);
  for (Triangle& triangle : triangles) {
    for (Vec3& corner : triangle.Corners) {
      // Focus counts in shares of the model's size: 0 centres it, 0.5 brings its right side to the
      // middle.
      corner.x = (corner.x - low.x - size.x * (0.5f + focus.x)) * scale + room.x / 2;
      corner.y = (corner.y - low.y - size.y * (0.5f + focus.y)) * scale + room.y / 2;
    }
  }
}

}  // namespace

Image ModelPicture::Draw(const Object& model, int width, int height) const {
  Collector collector(*this);
  collector.Add(model);
  // All calls share this canvas, so two must not run at the same time.
  static Canvas canvas;  // megabytes, and a shop draws dozens of pictures in a row
  canvas.Clear(width * SAMPLES, height * SAMPLES);
  FitInto(canvas, collector.Triangles, Zoom, Focus);
  for (const Triangle& triangle : collector.Triangles) {
    canvas.Fill(triangle);
  }
  std::vector<Colour> pixels;
  pixels.reserve(static_cast<std::size_t>(width * height));
  for (int i = 0; i < width * height; ++i) {
    pixels.push_back(canvas.Pixel(i % width, i / width));
  }
  const auto at = [&](int x, int y) -> const Colour& {
    return pixels[static_cast<std::size_t>(std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1))];
  };
  Image image{.Width = width, .Height = height, .Pixels{}};
  image.Pixels.reserve(pixels.size() * 4);
  for (int i = 0; i < width * height; ++i) {
    const int x = i % width;
    const int y = i / width;
    const Colour& own = at(x, y);
    // Neighbours are read from the finished pixels, not from the image being written, so the rim
    // stays one pixel wide. An empty pixel beside a full one gets 0.55.
    const float edge = EDGE.a * std::max({at(x - 1, y).a, at(x + 1, y).a, at(x, y - 1).a, at(x, y + 1).a});
    const float alpha = own.a + edge * (1 - own.a);
    // Own colour over rim: an own alpha of 0.5 beside a full pixel gives 0.5 + 0.55 * 0.5 = 0.775,
    // with the own colour counting 0.5 / 0.775, about 0.65. Where both are 0 the division is
    // skipped.
    const Colour colour = Lerp(EDGE, own, alpha == 0 ? 0 : own.a / alpha);
    for (const float part : {colour.r, colour.g, colour.b, alpha}) {
      image.Pixels.push_back(static_cast<std::uint8_t>(std::min(part, 1.0f) * 255 + 0.5f));
    }
  }
  return image;
}

}  // namespace engine
