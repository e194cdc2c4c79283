#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Rotation.h"
#include "engine/render/Texture.h"

namespace engine {

class Material;

// Triangles in world space that share a picture and a material: how widgets, particles, lines and texts reach a camera.
struct Batch {
  struct Vertex {
    Vec3 Position;
    Vec2 Uv;
    std::uint32_t Colour;  // 0xAABBGGRR
  };
  std::vector<Vertex> Vertices;
  std::vector<std::uint32_t> Indices;
  std::shared_ptr<Image> Picture;  // none = white
  Ref<Material> Paint;             // none = plain, with alpha
  int Layer = 0;
  // Lower first; batches of one order keep that of their submission.
  int Order = 0;
  bool TestDepth = false;
  // In world space: only what lies inside is drawn, the edge fades over the softness.
  bool Clipped = false;
  Matrix ClipFrame;
  Rectangle ClipArea;
  Vec2 ClipSoftness;
  // Grows when the vertices change, so that a back end keeps its buffers.
  std::uint32_t Revision = 1;
};

// The batches that cameras draw until they are taken off again.
class Batches {
 public:
  static void Add(const std::shared_ptr<Batch>& batch);
  static void Remove(const std::shared_ptr<Batch>& batch);
  static const std::vector<std::shared_ptr<Batch>>& All();
};

}  // namespace engine
