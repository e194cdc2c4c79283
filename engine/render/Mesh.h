#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Box.h"
#include "engine/math/Colour.h"
#include "engine/math/Rotation.h"

namespace engine {

NAMED_ENUM(Shape, Box, Sphere, Capsule, Cylinder, Cone, Plane, Wedge, Mesh)

// The four bones that move a vertex, and how much each does.
struct BoneWeight {
  std::array<int, 4> Bones{};
  std::array<float, 4> Weights{};
};

// A form that a skinned mesh can be pulled into: an offset for each vertex.
struct BlendShape {
  std::string Name;
  std::vector<Vec3> Offsets;
};

// One solid of a mesh that is built from a few lines.
struct MeshPart {
  engine::Shape Shape = engine::Shape::Box;
  Vec3 Position;
  Vec3 Angles;
  Vec3 Size = Vec3::One();
  engine::Colour Colour = engine::Colour::White();
  std::string Bone;  // moves with this object; its place then counts from there
  FIELDS(Shape, Position, Angles, Size, Colour, Bone)
};

// What a mesh consists of, shared with the back end that draws it.
struct MeshData {
  std::vector<Vec3> Vertices;
  std::vector<Vec3> Normals;
  std::vector<Vec3> Tangents;
  std::vector<Vec2> Uvs;
  std::vector<std::uint32_t> Colours;  // 0xAABBGGRR
  // How far a vertex lies from up to four edges of its face: they are drawn as fine bright lines.
  std::vector<std::array<float, 4>> Edges;
  std::vector<BoneWeight> Weights;
  std::vector<std::uint32_t> Triangles;  // three for each, clockwise as seen from the front
  std::uint32_t Revision = 1;
};

// Triangles. From a file "*.mesh" of solids, from code, or one of the basic shapes:
//   {"Parts": [{"Shape": "Box", "Position": {"y": 1}, "Size": {"x": 1, "y": 2, "z": 1}, "Colour": "FF8800", "Bone":
//   "Head"}]}
class Mesh : public Asset {
 public:
  static Ref<Mesh> Create(std::string name = {});
  static Ref<Mesh> FromParts(const std::vector<MeshPart>& parts, std::string name = {});
  // One mesh for each shape, size and colour. A plane lies flat; a wedge rises along z; all stand around their centre.
  static Ref<Mesh> Of(Shape shape, const Vec3& size = Vec3::One(), const Colour& colour = Colour::White());

  const std::vector<Vec3>& Vertices() const { return _data->Vertices; }
  const std::vector<std::uint32_t>& Triangles() const { return _data->Triangles; }
  const std::vector<Vec3>& Normals() const { return _data->Normals; }
  const std::vector<Vec3>& Tangents() const { return _data->Tangents; }
  const std::vector<Vec2>& Uvs() const { return _data->Uvs; }
  // Another number of vertices drops what was known of each.
  void SetVertices(std::vector<Vec3> vertices);
  // Throws OutOfRange for an index without vertex, and for a number that isn't a multiple of 3.
  void SetTriangles(std::vector<std::uint32_t> triangles);
  void SetNormals(std::vector<Vec3> normals);
  void Clear();

  Box Bounds() const { return _bounds; }
  void SetBounds(const Box& bounds) { _bounds = bounds; }
  void RecalculateBounds();
  void RecalculateNormals();
  void RecalculateTangents();

  // For skinned meshes. A bind pose leads from the mesh to the bone as it stood when the mesh was made.
  const std::vector<BoneWeight>& BoneWeights() const { return _data->Weights; }
  void SetBoneWeights(std::vector<BoneWeight> weights);
  const std::vector<Matrix>& BindPoses() const { return _bindPoses; }
  void SetBindPoses(std::vector<Matrix> poses) { _bindPoses = std::move(poses); }
  // The objects that a renderer looks for when it isn't given bones.
  const std::vector<std::string>& BoneNames() const { return _boneNames; }

  const std::vector<BlendShape>& BlendShapes() const { return _blendShapes; }
  void SetBlendShapes(std::vector<BlendShape> shapes) { _blendShapes = std::move(shapes); }

  const std::shared_ptr<MeshData>& Data() const { return _data; }

 private:
  friend class MeshBuilder;
  std::shared_ptr<MeshData> _data = std::make_shared<MeshData>();
  Box _bounds;
  std::vector<Matrix> _bindPoses;
  std::vector<std::string> _boneNames;
  std::vector<BlendShape> _blendShapes;

  COMPONENT(Mesh, Asset)
  FIELDS()
};

}  // namespace engine
