#pragma once

#include <functional>
#include <map>

#include "engine/render/Device.h"
#include "engine/render/gl/Program.h"
#include "engine/render/gl/Store.h"

namespace engine::gl {

// Draws with OpenGL 3.3. A context is current when it is made and as long as it lives.
class GlDevice : public Device {
 public:
  // show brings the finished picture, which is bound for reading, to the window.
  explicit GlDevice(std::function<void(int width, int height)> show);
  ~GlDevice() override;

  bool Draws() const override { return true; }
  void Draw(const View& view, const DrawList& list) override;
  void Present() override;
  std::vector<std::uint8_t> Read(const std::shared_ptr<Image>& target, int x, int y, int width, int height) override;
  void Release(const std::shared_ptr<Image>& target) override { _store.Release(target); }

 private:
  struct Frame {
    GLuint Id = 0;
    int Width = 0;
    int Height = 0;
  };

  void ResizeScreen();
  // Binds the picture of the screen for reading, smoothed.
  void Resolve();
  Frame Begin(const View& view);
  void ResizeShadows(int size);
  void DrawShadows(const View& view, const DrawList& list);
  void DrawSky(const View& view);
  void DrawMesh(const View& view, const DrawList& list, const DrawItem& item);
  void DrawBatch(const DrawItem& item);
  void Blur(const Frame& frame, float strength);
  void SetPose(const DrawList& list, const DrawItem& item);
  Program& Find(const std::string& key, const std::function<std::unique_ptr<Program>()>& make);
  Program& MeshProgram(const View& view, const std::string& shader, bool skinned);

  std::function<void(int, int)> _show;
  Store _store;
  std::map<std::string, std::unique_ptr<Program>> _programs;
  // Those whose values for this view are set.
  std::vector<const Program*> _prepared;
  Projection _viewProjection;
  Projection _sunlight;

  int _width = 0;
  int _height = 0;
  GLint _mostSamples = 0;
  int _samples = -1;
  GLuint _screen = 0;  // many samples a pixel
  GLuint _screenColour = 0;
  GLuint _screenDepth = 0;
  std::shared_ptr<Image> _shown = std::make_shared<Image>();
  std::array<std::shared_ptr<Image>, 2> _small;
  GLuint _shadowFrame = 0;
  GLuint _shadowMap = 0;
  int _shadowSize = 0;
  bool _shadows = false;  // in this view
  GLuint _pose = 0;
  GLuint _empty = 0;
};

}  // namespace engine::gl
