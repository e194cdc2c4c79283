#pragma once

#include <memory>
#include <string>

namespace engine::gl {

// The connection to the graphics card, and where pictures show.
class Context {
 public:
  virtual ~Context() = default;
  // The picture is bound for reading.
  virtual void Show(int width, int height) = 0;
};

// Both throw Error when there is no display, or no OpenGL 3.3.
std::unique_ptr<Context> OpenWindow(int width, int height, const std::string& title);
// Needs no display.
std::unique_ptr<Context> OpenOffscreen();

}  // namespace engine::gl
