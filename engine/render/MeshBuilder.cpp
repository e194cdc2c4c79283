/*
 * Turns solids into the vertices and triangles of a single mesh. Add sets the place, colour and
 * bone of the current part, then picks a method for its shape; flat sides go through Face, round
 * ones through Revolve and Disc. All of them end in Vertex, which applies that state and fills
 * each list of the mesh data by one entry, so the lists stay equally long. Build comes last, as it
 * gives the mesh away.
 */
#include "engine/render/MeshBuilder.h"

#include "engine/math/Scalars.h"

namespace engine {

void MeshBuilder::Add(const MeshPart& part) {
  // The scale stays one because the size goes into the corners themselves, so normals are only
  // turned and never skewed by an uneven scale.
  _place = Matrix::Pose(part.Position, Quat::FromAngles(part.Angles), Vec3::One());
  _colour = part.Colour.Packed();
  _bone = -1;
  if (!part.Bone.empty()) {
    std::vector<std::string>& names = _mesh->_boneNames;
    const auto found = std::find(names.begin(), names.end(), part.Bone);
    // The index of a known bone, or the next free one: with two names in the list, a new bone
    // becomes 2 and is then appended there. Names and bind poses grow together, so one index
    // serves both.
    _bone = static_cast<int>(found - names.begin());
    if (found == names.end()) {
      names.push_back(part.Bone);
      _mesh->_bindPoses.emplace_back();  // the part's place already counts from the bone
    }
  }
  switch (part.Shape) {
    case Shape::Box:
      return AddBox(part.Size * 0.5f);
    case Shape::Wedge:
      return AddWedge(part.Size * 0.5f);
    case Shape::Plane: {
      const float x = part.Size.x / 2;
      const float z = part.Size.z / 2;
      return Face(std::array{Vec3(-x, 0, -z), Vec3(-x, 0, z), Vec3(x, 0, z), Vec3(x, 0, -z)});
    }
    // Has no solid of its own, so such a part adds nothing.
    case Shape::Mesh:
      return;
    default:
      return AddRound(part.Shape, part.Size);
  }
}

std::unique_ptr<Mesh> MeshBuilder::Build() {
  // Parts without a bone stay where they are while others move.
  MeshData& data = *_mesh->_data;
  // Vertex adds a weight for every vertex, since a later part may still name a bone. If none did,
  // the mesh isn't skinned and the weights go.
  if (_mesh->_boneNames.empty()) {
    data.Weights.clear();
  }
  _mesh->RecalculateBounds();
  // Leaves the builder without a mesh, so neither Add nor Build may follow.
  return std::move(_mesh);
}

std::uint32_t MeshBuilder::Vertex(const Vec3& position, const Vec3& normal, const Vec2& uv,
                                  const std::array<float, 4>& edges) {
  MeshData& data = *_mesh->_data;
  data.Vertices.push_back(_place.Point(position));
  data.Normals.push_back(_place.Vector(normal).Normalised());
  data.Uvs.push_back(uv);
  data.Colours.push_back(_colour);
  data.Edges.push_back(edges);
  // Without a bone the entry stays all zero, but it must exist to keep the weights in step with
  // the vertices.
  BoneWeight& weight = data.Weights.emplace_back();
  if (_bone >= 0) {
    weight.Bones[0] = _bone;
    weight.Weights[0] = 1;
  }
  return static_cast<std::uint32_t>(data.Vertices.size() - 1);
}

void MeshBuilder::Triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
  std::vector<std::uint32_t>& triangles = _mesh->_data->Triangles;
  triangles.insert(triangles.end(), {a, b, c});
}

// Takes three or four corners, as there are four texture corners and four edge distances. Each
// face gets vertices of its own, which keeps the edges between faces sharp.
void MeshBuilder::Face(std::span<const Vec3> corners) {
  // Of directions, since the product of the sides of a face of 3 mm is too short to be normalised.
  const Vec3 normal =
      Cross((corners[1] - corners[0]).Normalised(), (corners[2] - corners[0]).Normalised()).Normalised();
  static constexpr std::array<Vec2, 4> UVS{Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)};
  std::uint32_t first = 0;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    std::array<float, 4> edges;
    // A triangle leaves the fourth distance unused, and the far value keeps a line from being
    // drawn for it.
    edges.fill(FAR);
    for (std::size_t e = 0; e < corners.size(); ++e) {
      const Vec3 start = corners[e];
      // Of length one, so that the cross product's length is the distance from the edge's line.
      // The first corner of a square with side 2 gets 0, 2, 2, 0.
      const Vec3 along = (corners[(e + 1) % corners.size()] - start).Normalised();
      edges[e] = Cross(corners[i] - start, along).Length();
    }
    const std::uint32_t vertex = Vertex(corners[i], normal, UVS[i], edges);
    first = i == 0 ? vertex : first;
    // A fan around the first corner: four corners give the triangles 0, 1, 2 and 0, 2, 3. It
    // relies on Vertex numbering the corners one after another.
    if (i >= 2) {
      Triangle(first, vertex - 1, vertex);
    }
  }
}

void MeshBuilder::AddBox(const Vec3& h) {
  // Takes signs and gives the corner on that side. The faces below list their corners clockwise as
  // seen from outside, since Face derives the normal from that order.
  const auto corner = [&h](int x, int y, int z) {
    return Vec3(h.x * static_cast<float>(x), h.y * static_cast<float>(y), h.z * static_cast<float>(z));
  };
  Face(std::array{corner(-1, -1, -1), corner(-1, 1, -1), corner(1, 1, -1), corner(1, -1, -1)});
  Face(std::array{corner(1, -1, 1), corner(1, 1, 1), corner(-1, 1, 1), corner(-1, -1, 1)});
  Face(std::array{corner(-1, -1, 1), corner(-1, 1, 1), corner(-1, 1, -1), corner(-1, -1, -1)});
  Face(std::array{corner(1, -1, -1), corner(1, 1, -1), corner(1, 1, 1), corner(1, -1, 1)});
  Face(std::array{corner(-1, 1, -1), corner(-1, 1, 1), corner(1, 1, 1), corner(1, 1, -1)});
  Face(std::array{corner(-1, -1, 1), corner(-1, -1, -1), corner(1, -1, -1), corner(1, -1, 1)});
}

// The slope climbs from the lower edge at -z to the full height at +z, so there is no upright face
// at the front.
void MeshBuilder::AddWedge(const Vec3& h) {
  const Vec3 frontLeft(-h.x, -h.y, -h.z);
  const Vec3 frontRight(h.x, -h.y, -h.z);
  const Vec3 backLeft(-h.x, -h.y, h.z);
  const Vec3 backRight(h.x, -h.y, h.z);
  const Vec3 topLeft(-h.x, h.y, h.z);
  const Vec3 topRight(h.x, h.y, h.z);
  Face(std::array{frontLeft, topLeft, topRight, frontRight});
  Face(std::array{backRight, topRight, topLeft, backLeft});
  Face(std::array{backLeft, frontLeft, frontRight, backRight});
  Face(std::array{backLeft, topLeft, frontLeft});
  Face(std::array{frontRight, topRight, backRight});
}

void MeshBuilder::Disc(float height, const Vec3& size, bool up) {
  const Vec3 normal(0, up ? 1.0f : -1.0f, 0);
  const float radius = std::min(size.x, size.z) / 2;
  const std::uint32_t centre = Vertex({0, height, 0}, normal, {0.5f, 0.5f}, {radius, FAR, FAR, FAR});
  // The last rim vertex repeats the first one's place, which closes the circle without wrapping
  // the index.
  for (int i = 0; i <= SEGMENTS; ++i) {
    const float angle = 2 * PI * static_cast<float>(i) / SEGMENTS;
    const Vec2 way(std::cos(angle), std::sin(angle));
    const std::uint32_t rim = Vertex({way.x * size.x / 2, height, way.y * size.z / 2}, normal,
                                     {0.5f + way.x / 2, 0.5f + way.y / 2}, {0, FAR, FAR, FAR});
    if (i > 0) {
      // The angle runs from x towards z, so the two sides need opposite orders to face outwards.
      up ? Triangle(centre, rim, rim - 1) : Triangle(centre, rim - 1, rim);
    }
  }
}

// Needs at least two rings, from the bottom up, since the texture's height is divided by their
// number less one.
void MeshBuilder::Revolve(const std::vector<Ring>& rings, const Vec3& size) {
  // The lower bound avoids a division by zero for a solid without width. A size of 2 by 4 gives a
  // depth of 2, so a radius of 1 reaches 1 along x and 2 along z.
  const float width = std::max(size.x, 1e-6f);
  const float depth = size.z / width;  // an ellipse as seen from above
  for (std::size_t r = 0; r < rings.size(); ++r) {
    const Ring& ring = rings[r];
    // One vertex more than segments: the first and last share a place but have u 0 and 1, so the
    // texture doesn't run backwards across the seam.
    for (int i = 0; i <= SEGMENTS; ++i) {
      const float part = static_cast<float>(i) / SEGMENTS;
      const Vec2 way(std::cos(2 * PI * part), std::sin(2 * PI * part));
      const std::uint32_t vertex = Vertex({way.x * ring.Radius, ring.Height, way.y * ring.Radius * depth},
                                          {way.x * ring.Normal.x, ring.Normal.y, way.y * ring.Normal.x},
                                          {part, static_cast<float>(r) / static_cast<float>(rings.size() - 1)},
                                          {ring.ToEdge, r == 0 ? 0 : FAR, FAR, FAR});
      if (r > 0 && i > 0) {
        // The same column one ring lower, as each ring has SEGMENTS + 1 vertices. The two
        // triangles fill the square between this column and the one before.
        const std::uint32_t below = vertex - SEGMENTS - 1;
        Triangle(below - 1, vertex - 1, vertex);
        Triangle(below - 1, vertex, below);
      }
    }
  }
}

void MeshBuilder::AddRound(Shape shape, const Vec3& size) {
  const float radius = size.x / 2;
  const float half = size.y / 2;
  std::vector<Ring> rings;
  // The middle ring is needed for the line: with the rims alone the distance would be 0 all the
  // way up, and the whole side would count as edge.
  if (shape == Shape::Cylinder) {
    // The fine line runs along both rims.
    rings = {{radius, -half, {1, 0}, 0}, {radius, 0, {1, 0}, half}, {radius, half, {1, 0}, 0}};
    Disc(-half, size, false);
    Disc(half, size, true);
  } else if (shape == Shape::Cone) {
    // At right angles to the skin: a radius of 3 and a height of 4 give (0.8, 0.6).
    const Vec2 slope = Vec2(size.y, radius).Normalised();
    rings = {{radius, -half, slope, 0}, {0, half, slope, size.y}};
    Disc(-half, size, false);
  } else {
    // A capsule is a sphere whose halves stand apart.
    const float cap = shape == Shape::Capsule ? std::min(radius, half) : half;
    // A capsule of width 1 and height 2 has caps of 0.5 that are moved 0.5 up and down. One that
    // is no higher than wide gets 0 and becomes a plain rounded solid.
    const float apart = shape == Shape::Capsule ? half - cap : 0;
    constexpr int STEPS = 6;
    for (int i = -STEPS; i <= STEPS; ++i) {
      const float angle = PI / 2 * static_cast<float>(i) / STEPS;
      const Vec2 way(std::cos(angle), std::sin(angle));
      // The equator is added twice, at the lower and the upper end, and the stretch between them
      // is the capsule's straight side.
      if (i == 0 && apart > 0) {
        rings.push_back({radius, -apart, {1, 0}});
      }
      rings.push_back({radius * way.x, way.y * cap + (i < 0 ? -apart : apart), way});
    }
  }
  Revolve(rings, size);
}

}  // namespace engine
