#include "engine/render/Screen.h"

#include <png.h>

#include "engine/core/App.h"
#include "engine/core/Log.h"
#include "engine/render/Device.h"
#include "engine/render/gl/Context.h"
#include "engine/render/gl/GlDevice.h"

namespace engine {

namespace {

std::unique_ptr<gl::Context>& Open_() {
  static auto& context = *new std::unique_ptr<gl::Context>();
  return context;
}
Screen::Kind kind = Screen::Kind::None;

}  // namespace

Screen::Kind Screen::Open(Kind wanted, int width, int height, const std::string& title) {
  Close();
  App::SetScreen(width, height);
  if (wanted == Kind::None) {
    return kind;
  }
  try {
    Open_() = wanted == Kind::Window ? gl::OpenWindow(width, height, title) : gl::OpenOffscreen();
    Device::Use(std::make_unique<gl::GlDevice>([](int w, int h) { Open_()->Show(w, h); }));
    kind = wanted;
  } catch (const Error& error) {
    Close();
    Log::Warning("Nothing is drawn: " + error.Message());
  }
  return kind;
}

void Screen::Close() {
  // What lies on the graphics card goes before its context.
  Device::Use(nullptr);
  Open_() = nullptr;
  kind = Kind::None;
}

Screen::Kind Screen::Current() {
  return kind;
}

std::shared_ptr<Image> Screen::Capture() {
  auto image = std::make_shared<Image>();
  image->Width = App::ScreenWidth();
  image->Height = App::ScreenHeight();
  image->Pixels = Device::Current().Read(nullptr, 0, 0, image->Width, image->Height);
  for (std::size_t i = 3; i < image->Pixels.size(); i += 4) {
    image->Pixels[i] = 255;
  }
  return image;
}

Ref<Texture> Screen::CaptureTexture() {
  const std::shared_ptr<Image> image = Capture();
  const Ref<Texture> texture = Texture::Create(image->Width, image->Height, "Screen");
  texture->Pixels()->Pixels = image->Pixels;
  texture->Apply();
  return texture;
}

void Screen::SavePng(const Image& image, const std::string& file) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = static_cast<png_uint_32>(image.Width);
  png.height = static_cast<png_uint_32>(image.Height);
  png.format = PNG_FORMAT_RGBA;
  if (png_image_write_to_file(&png, file.c_str(), 0, image.Pixels.data(), -4 * image.Width, nullptr) == 0) {
    throw Error("The picture can't be written to " + file + ": " + png.message);
  }
}

}  // namespace engine
