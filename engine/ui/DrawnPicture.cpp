// A texture made of the default atlas's sprites, in a file ".picture":
//
//   {"size": [256, 128], "top": "Raised", "bottom": "Night", "layers": [
//     {"sprite": "Rifle", "colour": "Text", "height": 100, "at": [0, 4]}]}
//
// Without "top" the ground is clear. A layer may have a "drawing" of its own, as wide as the picture. Or it shows
// a "model", written as a template; ModelPicture tells the other keys:
//
//   {"model": {"template": "Blocks/Wood"}, "angles": [0, 30, 0], "zoom": 2, "focus": [0, 0.25],
//    "coat": "Textures/Moss", "coated": "lid"}
//
// A file ".album" stands for a folder of them. The first entry whose name fits is drawn; a star stands for any letters,
// a "$" in a layer for the name that was asked for, and "$*" for the letters of the star. Size and ground of the album
// hold where an entry has none. An entry that is a text names the picture that is drawn in its place: "*_big": "$*".
//
//   {"size": [256, 96], "pictures": {"*_Sup": {"layers": [{"sprite": "$", "colour": "Gold"}]}, "*": ...}}

#include <fnmatch.h>

#include "engine/assets/Assets.h"
#include "engine/assets/KnownKeys.h"
#include "engine/assets/Missing.h"
#include "engine/assets/Styles.h"
#include "engine/assets/Template.h"
#include "engine/render/Sprite.h"
#include "engine/text/Texts.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/ModelPicture.h"
#include "engine/ui/Shapes.h"

namespace engine {

namespace {

constexpr int LARGEST = 2048;

Colour ReadColour(const JsonNode& node, const Colour& otherwise) {
  const std::optional<Colour> colour = node.IsNull() ? otherwise : Styles::FindColour(node.ToText());
  if (!colour) {
    throw KeyMissing("there is no colour " + node.Write());
  }
  return *colour;
}

int ReadLength(const JsonNode& node, int otherwise) {
  return node.IsNull() ? otherwise : std::clamp(node.ToInt(), 1, LARGEST);
}

void Store(Image& image, int x, int y, const Colour& colour) {
  std::uint8_t* pixel = &image.Pixels[static_cast<std::size_t>(y * image.Width + x) * 4];
  for (const float part : {colour.r, colour.g, colour.b, colour.a}) {
    *pixel++ = static_cast<std::uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f);
  }
}

void Blend(Image& image, int x, int y, const Colour& colour) {
  if (x < 0 || y < 0 || x >= image.Width || y >= image.Height || colour.a <= 0) {
    return;
  }
  std::uint8_t* pixel = &image.Pixels[static_cast<std::size_t>(y * image.Width + x) * 4];
  const Colour below = Colour::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
  const float alpha = colour.a + below.a * (1 - colour.a);
  const Colour mixed = Lerp(below, colour, colour.a / alpha).WithAlpha(alpha);
  Store(image, x, y, mixed);
}

void DrawModel(Image& image, const JsonNode& layer) {
  ExpectOnly({"model", "angles", "zoom", "focus", "coat", "coated"}, layer);
  const auto number = [&layer](const char* key, int index) { return layer.Has(key) ? layer[key][index].ToFloat() : 0; };
  const ModelPicture picture{.Angles = {number("angles", 0), number("angles", 1), number("angles", 2)},
                             .Zoom = layer.Has("zoom") ? layer["zoom"].ToFloat() : 1,
                             .Focus = {number("focus", 0), number("focus", 1)},
                             .Coat = layer.Has("coat") ? Assets::Load<Texture>(layer["coat"].ToText()) : nullptr,
                             .Coated = layer.Has("coated") ? layer["coated"].ToText() : ""};
  const std::unique_ptr<Object> model = TemplateReader::ReadTemplate(layer["model"].Write(), "the model of a picture");
  if (model == nullptr) {
    throw KeyMissing("there is no model " + layer["model"].Write());
  }
  const Image drawn = picture.Draw(*model, image.Width, image.Height);
  for (int i = 0; i < image.Width * image.Height; ++i) {
    const std::uint8_t* pixel = &drawn.Pixels[static_cast<std::size_t>(i) * 4];
    Blend(image, i % image.Width, i / image.Width, Colour::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]));
  }
}

void DrawLayer(Image& image, const JsonNode& layer) {
  if (layer.Has("model")) {
    return DrawModel(image, layer);
  }
  ExpectOnly({"sprite", "drawing", "colour", "height", "at"}, layer);
  Colour colour = ReadColour(layer["colour"], Colour::White());
  GlyphBitmap bitmap;
  if (layer.Has("drawing")) {
    bitmap = DrawShape({{}, image.Width, image.Height, 0, layer["drawing"].ToText()}, image.Height);
  } else if (const AtlasSprite* sprite = Atlas::Default()->Sprite(layer["sprite"].ToText())) {
    const int largest = std::min(image.Height, image.Width * sprite->Height / sprite->Width);
    bitmap = DrawShape(*FindShape(sprite->Shape), ReadLength(layer["height"], largest));
    colour = colour * sprite->Tint;
  } else {
    throw KeyMissing("there is no sprite " + layer["sprite"].Write());
  }
  const int left = (image.Width - bitmap.Width) / 2 + (layer.Has("at") ? layer["at"][0].ToInt() : 0);
  const int bottom = (image.Height - bitmap.Height) / 2 + (layer.Has("at") ? layer["at"][1].ToInt() : 0);
  for (int i = 0; const std::uint8_t coverage : bitmap.Coverage) {
    Blend(image, left + i % bitmap.Width, bottom + i / bitmap.Width, colour.WithAlpha(colour.a * coverage / 255));
    ++i;
  }
}

std::unique_ptr<Managed> Draw(const JsonNode& node, const JsonNode& album) {
  ExpectOnly({"size", "top", "bottom", "layers"}, node);
  const auto setting = [&](const char* key) { return node.Has(key) ? node[key] : album[key]; };
  auto texture = std::make_unique<Texture>();
  Image& image = *texture->Pixels();
  image.Width = ReadLength(setting("size")[0], 128);
  image.Height = ReadLength(setting("size")[1], 128);
  image.Pixels.resize(static_cast<std::size_t>(image.Width * image.Height) * 4);
  const Colour top = ReadColour(setting("top"), {0, 0, 0, 0});
  const Colour bottom = ReadColour(setting("bottom"), top);
  for (int y = 0; y < image.Height; ++y) {
    const Colour ground = Lerp(bottom, top, static_cast<float>(y) / static_cast<float>(image.Height));
    for (int x = 0; x < image.Width; ++x) {
      // Clear pixels have the ground's colour too: it shows at the edges of an enlarged layer.
      Store(image, x, y, ground);
    }
  }
  for (const JsonNode& layer : node["layers"].Items()) {
    DrawLayer(image, layer);
  }
  return texture;
}

std::unique_ptr<Managed> ReadPicture(const AssetFile& file) {
  const JsonNode node = JsonNode::Parse(file.Bytes);
  return Draw(node, node);
}

// With the name in its places; null when none fits.
JsonNode FindEntry(const JsonNode& album, const std::string& name) {
  for (const auto& [pattern, entry] : album["pictures"].Members()) {
    if (fnmatch(pattern.c_str(), name.c_str(), FNM_CASEFOLD) == 0) {
      const std::size_t star = std::min(pattern.find('*'), name.size());
      const std::string letters = name.substr(star, name.size() + 1 - pattern.size());
      return JsonNode::Parse(ReplaceAll(ReplaceAll(entry.Write(), "$*", letters), "$", name));
    }
  }
  return {};
}

std::unique_ptr<Managed> ReadFromAlbum(const AssetFile& file) {
  const JsonNode album = JsonNode::Parse(file.Bytes);
  ExpectOnly({"size", "top", "bottom", "pictures"}, album);
  JsonNode entry = FindEntry(album, file.Path.substr(file.Path.rfind('/') + 1));
  if (entry.IsText()) {
    entry = FindEntry(album, entry.ToText());
  }
  if (entry.IsNull() || entry.IsText()) {
    Missing::Report("asset", file.Path);
    return nullptr;
  }
  return Draw(entry, album);
}

std::unique_ptr<Managed> ReadSprite(const AssetFile& file) {
  auto sprite = std::make_unique<Sprite>();
  *sprite->Pixels() = *static_cast<Texture&>(*ReadPicture(file)).Pixels();
  return sprite;
}

const AssetLoader<Texture> LOADER(".picture", ReadPicture);
const AssetLoader<Texture> ALBUM_LOADER(".album", ReadFromAlbum);
const AssetLoader<Sprite> SPRITE_LOADER(".picture", ReadSprite);

}  // namespace

}  // namespace engine
