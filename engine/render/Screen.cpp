/*
 * Opens and closes the window or offscreen context that the game is drawn in, and takes pictures
 * of it. Open_() holds the context and kind says what was opened; Open and Close change both
 * together with the current device. Capture reads the screen's pixels, Thumbnail shrinks them and
 * packs them as a PNG in memory, and SavePng writes a given image to a file.
 */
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

png_image HeaderOf(const Image& image) {
  return {.version = PNG_IMAGE_VERSION,
          .width = static_cast<png_uint_32>(image.Width),
          .height = static_cast<png_uint_32>(image.Height),
          .format = PNG_FORMAT_RGBA};
}

// Each new pixel is the mean of a square of old ones.
Image Shrunk(const Image& image, int side) {
  Image small{.Width = std::max(image.Width / side, 1), .Height = std::max(image.Height / side, 1)};
  for (int place = 0; place < 4 * small.Width * small.Height; ++place) {
    // place counts bytes, four to a pixel: with a small width of 10 and a side of 3, place 57 is
    // channel 1 of pixel 14, in column 4 and row 1, whose square begins at 12, 3.
    const int left = place / 4 % small.Width * side;
    const int bottom = place / 4 / small.Width * side;
    int sum = 0;
    for (int within = 0; within < side * side; ++within) {
      const int x = std::min(left + within % side, image.Width - 1);
      const int y = std::min(bottom + within / side, image.Height - 1);
      sum += image.Pixels[4 * (y * image.Width + x) + place % 4];
    }
    small.Pixels.push_back(static_cast<std::uint8_t>(sum / (side * side)));
  }
  return small;
}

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
    // Set last, so that it stays None if the context or the device fails.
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

std::string Screen::Thumbnail(int maxWidth, int maxHeight) {
  const std::shared_ptr<Image> whole = Capture();
  // A division that rounds up, where the tighter direction decides: 1920 x 1080 within 320 x 200
  // gives 1 + max(5, 5) = 6, so a picture of 320 x 180.
  const Image image = Shrunk(*whole, 1 + std::max((whole->Width - 1) / maxWidth, (whole->Height - 1) / maxHeight));
  png_image png = HeaderOf(image);
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string bytes(size, '\0');
  // The negative row stride tells libpng that the bottom row comes first in memory.
  const bool isWritten =
      png_image_write_to_memory(&png, bytes.data(), &size, 0, image.Pixels.data(), -4 * image.Width, nullptr) != 0;
  // size has come down from the upper bound to the bytes really written; a failure gives an empty
  // string.
  bytes.resize(isWritten ? size : 0);
  return bytes;
}

void Screen::SavePng(const Image& image, const std::string& file) {
  png_image png = HeaderOf(image);
  if (png_image_write_to_file(&png, file.c_str(), 0, image.Pixels.data(), -4 * image.Width, nullptr) == 0) {
    throw Error("The picture can't be written to " + file + ": " + png.message);
  }
}

}  // namespace engine
