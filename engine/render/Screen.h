#pragma once

#include <memory>
#include <string>

#include "engine/render/Texture.h"

namespace engine {

// The window, or a picture in memory that stands for it, and what is drawn there. Without it nothing is drawn and all
// else goes on.
class Screen {
 public:
  enum class Kind {
    None,       // no pixels
    Offscreen,  // drawn into memory, no display needed
    Window,
  };
  // Falls back to None, with one line in the log. Answers what it became.
  static Kind Open(Kind kind, int width, int height, const std::string& title);
  static void Close();
  static Kind Current();

  // What the last frame showed; black without pixels.
  static std::shared_ptr<Image> Capture();
  // The same as the bytes of a PNG that is at most so wide and so high.
  static std::string Thumbnail(int maxWidth, int maxHeight);
  // Throws Error when the file can't be written.
  static void SavePng(const Image& image, const std::string& file);
};

}  // namespace engine
