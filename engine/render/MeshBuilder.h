#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/render/Mesh.h"

namespace engine {

// Puts solids together to one mesh.
class MeshBuilder {
 public:
  void Add(const MeshPart& part);
  std::unique_ptr<Mesh> Build();

 private:
  // A flat face, clockwise as seen from the front.
  void Face(std::span<const Vec3> corners);
  // The outline of a round solid: distance from its axis, height, and the slope of its skin.
  struct Ring {
    float Radius;
    float Height;
    Vec2 Normal;
    float ToEdge = FAR;
  };
  void Revolve(const std::vector<Ring>& rings, const Vec3& size);
  void Disc(float height, const Vec3& size, bool up);
  void AddBox(const Vec3& half);
  void AddWedge(const Vec3& half);
  void AddRound(Shape shape, const Vec3& size);
  std::uint32_t Vertex(const Vec3& position, const Vec3& normal, const Vec2& uv, const std::array<float, 4>& edges);
  void Triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c);

  static constexpr float FAR = 1000;
  static constexpr int SEGMENTS = 20;

  std::unique_ptr<Mesh> _mesh = std::make_unique<Mesh>();
  // Of the part that is added now.
  Matrix _place;
  std::uint32_t _colour = 0;
  int _bone = -1;
};

}  // namespace engine
