#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Rectangle.h"

namespace engine {

// The pixels behind a texture, shared by all that show it: they go on showing it after the asset is unloaded.
struct Image {
  int Width = 0;
  int Height = 0;
  // Four bytes a pixel, rows from the bottom.
  std::vector<std::uint8_t> Pixels;
  // Grows with every change, so that a back end uploads only what is new.
  std::uint32_t Revision = 1;
  bool Smooth = true;
};

// A picture, loaded from PNG or JPEG or made by code.
class Texture : public Asset {
 public:
  static Ref<Texture> Create(int width, int height, std::string name = {});
  // Throws ParseError for bytes that are no picture.
  static Ref<Texture> FromBytes(const std::string& bytes, std::string name = {});

  int Width() const { return _image->Width; }
  int Height() const { return _image->Height; }
  const std::shared_ptr<Image>& Pixels() const { return _image; }
  // Code that writes pixels calls this afterwards.
  void Apply() { ++_image->Revision; }

 private:
  friend struct TextureFiles;
  std::shared_ptr<Image> _image = std::make_shared<Image>();

  COMPONENT(Texture, Asset)
  FIELDS()
};

}  // namespace engine
