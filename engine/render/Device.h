#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Colour.h"
#include "engine/math/Projection.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"

namespace engine {

struct Batch;
class Material;

// One thing to draw: a mesh at its place, or a batch.
struct DrawItem {
  std::shared_ptr<MeshData> Mesh;
  std::shared_ptr<Batch> Triangles;
  Matrix Place;
  // In the list's bones; no bones = the mesh stands at its place.
  std::uint32_t FirstBone = 0;
  std::uint32_t BoneCount = 0;
  Material* Paint = nullptr;  // none = the default look
  Colour Tint = Colour::White();
  bool CastsShadow = false;
  bool Additive = false;  // brightens what lies behind
  bool Seen = true;       // or only its shadow
  // Drawn after what is solid, the farthest first.
  bool Transparent = false;
  float Distance = 0;
};

// Whether something shows through.
bool IsTransparent(const Material* paint, const Colour& tint);
// The box along the world's axes that holds one in an object's space.
Box BoxInWorld(const Box& box, const Matrix& place);

// A white disc with a soft rim.
const std::shared_ptr<Image>& SoftDisc();

// What one camera draws in one frame.
struct DrawList {
  std::vector<DrawItem> Items;
  std::vector<Matrix> Bones;
};

struct LampLight {
  Vec3 Position;
  Colour Shine;
  float Range = 0;
};

// Where a camera stands, and what the air is like.
struct View {
  Matrix Eye;  // camera to world
  Projection Lens;
  ClearMode Clear = ClearMode::Sky;
  Colour Background;
  std::shared_ptr<Image> Target;  // none = the screen
  float Blur = 0;

  Vec3 SunDirection;  // towards the ground
  Colour SunShine;
  std::array<LampLight, 4> Lamps;
  Colour SkyTop, SkyHorizon, Ground, AmbientTop, AmbientBottom;
  float FogStart = 0;
  float FogEnd = 0;
};

// A back end that turns lists into pixels. The plain one does nothing: all else about drawing works without it.
class Device {
 public:
  virtual ~Device() = default;
  virtual bool Draws() const { return false; }
  virtual void Draw(const View&, const DrawList&) {}
  // Shows the finished frame.
  virtual void Present() {}
  // A part of a target, or of the screen for none; black where nothing was drawn.
  virtual std::vector<std::uint8_t> Read(const std::shared_ptr<Image>& target, int x, int y, int width, int height);
  virtual void Release(const std::shared_ptr<Image>&) {}

  static Device& Current();
  static void Use(std::unique_ptr<Device> device);
};

}  // namespace engine
