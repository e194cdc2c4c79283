/*
 * Turns PNG and JPEG bytes into images of four bytes a pixel with the bottom row first, and makes
 * textures, sprites and render targets around such images. ReadImage picks the decoder, and both
 * decoders pass through SetSize, which refuses unusable sizes before memory is taken. The asset
 * loaders and Texture::FromBytes share this path. Render targets get a size but no bytes here;
 * their pixels are read back from the device.
 */
#include "engine/render/Texture.h"

#include <png.h>

// It wants the standard streams declared first.
#include <cstdio>

#include <jpeglib.h>

#include <csetjmp>

#include "engine/assets/Assets.h"
#include "engine/render/Device.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Sprite.h"

namespace engine {

REGISTER(Texture)
REGISTER(RenderTarget)

namespace {

constexpr std::uint32_t LARGEST = 8192;

void SetSize(Image& image, std::uint32_t width, std::uint32_t height) {
  if (width == 0 || height == 0 || width > LARGEST || height > LARGEST) {
    throw ParseError("A picture has an unusable size");
  }
  image.Width = static_cast<int>(width);
  image.Height = static_cast<int>(height);
  // The std::size_t at the front keeps the product out of 32 bits. The largest picture, 8192 by
  // 8192, takes 268435456 bytes.
  image.Pixels.resize(std::size_t{4} * width * height);
}

void ReadPng(const std::string& bytes, Image& image) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  if (png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()) == 0) {
    throw ParseError(std::string("Bad PNG: ") + png.message);
  }
  // From here on the reader's memory is freed on each way out, also when SetSize throws.
  const std::unique_ptr<png_image, decltype(&png_image_free)> guard(&png, png_image_free);
  png.format = PNG_FORMAT_RGBA;
  // Must come before the rows are read, since it makes the room they are written to.
  SetSize(image, png.width, png.height);
  // A negative stride reads from the bottom row upwards.
  if (png_image_finish_read(&png, nullptr, image.Pixels.data(), -4 * image.Width, nullptr) == 0) {
    throw ParseError(std::string("Bad PNG: ") + png.message);
  }
}

struct JpegErrors {
  jpeg_error_mgr Base;  // first, the library casts back from it
  std::jmp_buf Return;
};

// Nothing with a destructor lives here: errors leave by a jump. Answers false for a broken file.
bool ReadJpegRows(jpeg_decompress_struct& jpeg, JpegErrors& errors, const std::string& bytes, Image& image,
                  std::uint8_t* row) {
  // Set anew in each call, because a jump is valid only while the function that called setjmp
  // still runs. An error in the library comes back here with 1.
  if (setjmp(errors.Return) != 0) {
    return false;
  }
  // The work takes two calls: without a row the header is read and decoding starts, and with one
  // the rows are read. Between them the caller learns the size and allocates, outside the reach of
  // the jump.
  if (row == nullptr) {
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_RGB;
    return jpeg_start_decompress(&jpeg) != 0;
  }
  while (jpeg.output_scanline < jpeg.output_height) {
    // JPEG gives the top row first but the image starts at the bottom: of 3 rows, scanline 0 goes
    // to row 2 and scanline 2 to row 0.
    std::uint8_t* pixel =
        image.Pixels.data() + std::size_t{4} * jpeg.output_width * (jpeg.output_height - 1 - jpeg.output_scanline);
    if (jpeg_read_scanlines(&jpeg, &row, 1) != 1) {
      return false;
    }
    for (JDIMENSION x = 0; x < jpeg.output_width; ++x, pixel += 4) {
      // Three bytes become four, with full alpha, as JPEG has none.
      std::memcpy(pixel, row + std::size_t{3} * x, 3);
      pixel[3] = 255;
    }
  }
  return true;
}

void ReadJpeg(const std::string& bytes, Image& image) {
  JpegErrors errors{};
  jpeg_decompress_struct jpeg{};
  jpeg.err = jpeg_std_error(&errors.Base);
  // The library's own handler would end the process. Base is the first member, so a pointer to it
  // is also one to the whole JpegErrors.
  errors.Base.error_exit = [](j_common_ptr info) { std::longjmp(reinterpret_cast<JpegErrors*>(info->err)->Return, 1); };
  errors.Base.output_message = [](j_common_ptr) {};
  // Made before the decoder is created; the struct starts zeroed, so it can be destroyed even if
  // creation fails early.
  const std::unique_ptr<jpeg_decompress_struct, decltype(&jpeg_destroy_decompress)> guard(&jpeg,
                                                                                          jpeg_destroy_decompress);
  if (!ReadJpegRows(jpeg, errors, bytes, image, nullptr)) {
    throw ParseError("Bad JPEG");
  }
  SetSize(image, jpeg.output_width, jpeg.output_height);
  std::vector<std::uint8_t> row(std::size_t{3} * jpeg.output_width);
  if (!ReadJpegRows(jpeg, errors, bytes, image, row.data())) {
    throw ParseError("Bad JPEG");
  }
}

// Goes by the first bytes and not by the file's ending, so a JPEG named .png loads too.
std::shared_ptr<Image> ReadImage(const std::string& bytes) {
  auto image = std::make_shared<Image>();
  if (bytes.starts_with("\x89PNG")) {
    ReadPng(bytes, *image);
  } else if (bytes.starts_with("\xFF\xD8")) {
    ReadJpeg(bytes, *image);
  } else {
    throw ParseError("The bytes are neither PNG nor JPEG");
  }
  return image;
}

}  // namespace

// A friend of Texture and Sprite, so that the loaders can put the decoded image straight into
// their private fields.
struct TextureFiles {
  static std::unique_ptr<Managed> ReadTexture(const AssetFile& file) {
    auto texture = std::make_unique<Texture>();
    texture->_image = ReadImage(file.Bytes);
    return texture;
  }
  static std::unique_ptr<Managed> ReadSprite(const AssetFile& file) {
    auto sprite = std::make_unique<Sprite>();
    sprite->_image = ReadImage(file.Bytes);
    return sprite;
  }
};

namespace {

const AssetLoader<Texture> PNG(".png", TextureFiles::ReadTexture);
const AssetLoader<Texture> JPG(".jpg", TextureFiles::ReadTexture);
const AssetLoader<Sprite> PNG_SPRITE(".png", TextureFiles::ReadSprite);
const AssetLoader<Sprite> JPG_SPRITE(".jpg", TextureFiles::ReadSprite);

}  // namespace

Ref<Texture> Texture::Create(int width, int height, std::string name) {
  auto texture = std::make_unique<Texture>();
  // Negative sizes become 0, which SetSize refuses with ParseError. The new pixels are all zero,
  // so the picture starts transparent.
  SetSize(*texture->_image, static_cast<std::uint32_t>(std::max(width, 0)),
          static_cast<std::uint32_t>(std::max(height, 0)));
  texture->SetName(std::move(name));
  return Keep(std::move(texture));
}

Ref<Texture> Texture::FromBytes(const std::string& bytes, std::string name) {
  auto texture = std::make_unique<Texture>();
  texture->_image = ReadImage(bytes);
  texture->SetName(std::move(name));
  return Keep(std::move(texture));
}

Ref<RenderTarget> RenderTarget::Create(int width, int height, std::string name) {
  auto target = std::make_unique<RenderTarget>();
  // Sizes out of range are moved to the nearest usable one here, where Texture::Create throws.
  target->Pixels()->Width = std::clamp(width, 1, static_cast<int>(LARGEST));
  target->Pixels()->Height = std::clamp(height, 1, static_cast<int>(LARGEST));
  target->SetName(std::move(name));
  return Keep(std::move(target));
}

void RenderTarget::Read(const Rectangle& area, Texture& to) const {
  const int x = std::clamp(static_cast<int>(area.x), 0, Width());
  const int y = std::clamp(static_cast<int>(area.y), 0, Height());
  // Held to what is left of the target and to the texture's size: from x = 90 in a target 100
  // wide, a width of 20 becomes 10.
  const int width = std::clamp(static_cast<int>(area.width), 0, std::min(Width() - x, to.Width()));
  const int height = std::clamp(static_cast<int>(area.height), 0, std::min(Height() - y, to.Height()));
  const std::vector<std::uint8_t> pixels = Device::Current().Read(Pixels(), x, y, width, height);
  for (int row = 0; row < height; ++row) {
    const auto length = std::size_t{4} * static_cast<std::size_t>(width);
    // The rows read are packed at the width of the area, while those of the texture keep its own
    // width. The area lands in the texture's bottom left corner, and the caller has to call Apply
    // for it to show.
    std::copy_n(pixels.begin() + static_cast<std::ptrdiff_t>(length) * row, length,
                to.Pixels()->Pixels.begin() + std::ptrdiff_t{4} * to.Width() * row);
  }
}

void RenderTarget::Release() {
  Device::Current().Release(Pixels());
}

}  // namespace engine
