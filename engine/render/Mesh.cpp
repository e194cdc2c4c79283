/*
 * Loads meshes from files of solids, builds them from parts and lets code replace or derive their
 * vertex data. Files and FromParts both go through MeshBuilder, and Of keeps what it made for
 * later calls. The setters work on the MeshData that the back end shares, and raise its revision
 * to mark a change. Vertices have to be set first, since triangles, normals and weights are fitted
 * to their number, and bounds have to be recalculated or set afterwards.
 */
#include "engine/render/Mesh.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/render/MeshBuilder.h"

namespace engine {

REGISTER(Mesh)

namespace {

// The content of a mesh file: its own parts, and optionally another mesh to start from with pairs
// of old and new colour.
class MeshFile : public DataAsset {
 public:
  std::string Like;
  std::vector<std::vector<Colour>> Colours;
  std::vector<MeshPart> Parts;

  COMPONENT(MeshFile, DataAsset)
  FIELDS(Like, Colours, Parts)
};
REGISTER(MeshFile)

std::vector<MeshPart> ReadParts(const AssetFile& file, int depth = 0) {
  // Bounds the chain of files that are like one another: eight steps are followed and a ninth
  // throws, so a file that names itself ends in an error rather than in endless recursion.
  constexpr int DEEPEST = 8;
  // The reader of data assets knows the short forms of vectors and colours.
  const std::unique_ptr<DataAsset> data =
      TemplateReader::ReadData(R"({"type": "MeshFile", "fields": )" + file.Bytes + "}", file.FullPath);
  const MeshFile& content = static_cast<MeshFile&>(*data);
  if (content.Like.empty()) {
    return content.Parts;
  }
  const std::unique_ptr<AssetFile> base = depth < DEEPEST ? Assets::Read(content.Like, ".mesh") : nullptr;
  if (base == nullptr) {
    throw ParseError("It is like a mesh that is missing, or like itself: " + content.Like);
  }
  std::vector<MeshPart> parts = ReadParts(*base, depth + 1);
  // Each part is changed once at most, by the first pair that matches, so the pairs red to blue
  // and blue to red swap the two. Pairs that don't hold exactly two colours are passed over.
  for (MeshPart& part : parts) {
    const auto change = std::ranges::find_if(content.Colours, [&](const std::vector<Colour>& pair) {
      return pair.size() == 2 && pair.front() == part.Colour;
    });
    if (change != content.Colours.end()) {
      part.Colour = change->back();
    }
  }
  // Added after the recolouring, so the file's own parts keep the colours they state.
  parts.insert(parts.end(), content.Parts.begin(), content.Parts.end());
  return parts;
}

std::unique_ptr<Managed> ReadMesh(const AssetFile& file) {
  MeshBuilder builder;
  for (const MeshPart& part : ReadParts(file)) {
    builder.Add(part);
  }
  return builder.Build();
}

const AssetLoader<Mesh> LOADER(".mesh", ReadMesh);

}  // namespace

Ref<Mesh> Mesh::Create(std::string name) {
  auto mesh = std::make_unique<Mesh>();
  mesh->SetName(std::move(name));
  return Keep(std::move(mesh));
}

Ref<Mesh> Mesh::FromParts(const std::vector<MeshPart>& parts, std::string name) {
  MeshBuilder builder;
  for (const MeshPart& part : parts) {
    builder.Add(part);
  }
  std::unique_ptr<Mesh> mesh = builder.Build();
  mesh->SetName(std::move(name));
  return Keep(std::move(mesh));
}

// Callers with equal arguments get the same mesh, so a change to it shows wherever it is used.
Ref<Mesh> Mesh::Of(engine::Shape shape, const Vec3& size, const Colour& colour) {
  using Key = std::tuple<engine::Shape, float, float, float, std::uint32_t>;
  // Never freed, so the map still exists while other static objects are destroyed. References to
  // its entries stay valid when more are added.
  static auto& made = *new std::map<Key, Ref<Mesh>>();
  Ref<Mesh>& mesh = made[Key(shape, size.x, size.y, size.z, colour.Packed())];
  if (!mesh) {
    MeshPart part;
    part.Shape = shape;
    part.Size = size;
    part.Colour = colour;
    mesh = FromParts({part}, NameOf(shape));
  }
  return mesh;
}

void Mesh::SetVertices(std::vector<Vec3> vertices) {
  // With another count, normals, triangles and the rest no longer fit and are emptied in place, so
  // that holders of the shared data see it too. The revision is carried over and goes on rising;
  // starting again at 1, it could match a number seen before.
  if (vertices.size() != _data->Vertices.size()) {
    const std::uint32_t revision = _data->Revision;
    *_data = {};
    _data->Revision = revision;
  }
  _data->Vertices = std::move(vertices);
  ++_data->Revision;
}

void Mesh::SetTriangles(std::vector<std::uint32_t> triangles) {
  // Checked before anything is stored, so a mesh keeps its old triangles when this throws.
  const auto outside = [this](std::uint32_t index) { return index >= _data->Vertices.size(); };
  if (triangles.size() % 3 != 0 || std::any_of(triangles.begin(), triangles.end(), outside)) {
    throw OutOfRange("The triangles don't fit the mesh's vertices");
  }
  _data->Triangles = std::move(triangles);
  ++_data->Revision;
}

void Mesh::SetNormals(std::vector<Vec3> normals) {
  // A list that is too short is filled up with zero vectors, and one that is too long is cut.
  normals.resize(_data->Vertices.size());
  _data->Normals = std::move(normals);
  ++_data->Revision;
}

void Mesh::SetBoneWeights(std::vector<BoneWeight> weights) {
  weights.resize(_data->Vertices.size());
  _data->Weights = std::move(weights);
  ++_data->Revision;
}

// Bind poses, bone names and blend shapes stay.
void Mesh::Clear() {
  SetVertices({});
  _data->Triangles.clear();
  _bounds = {};
}

void Mesh::RecalculateBounds() {
  if (_data->Vertices.empty()) {
    _bounds = {};
    return;
  }
  // Starts from a vertex rather than from zero, which would stretch the box of a mesh that lies
  // off the origin.
  Vec3 lowest = _data->Vertices.front();
  Vec3 highest = lowest;
  for (const Vec3& v : _data->Vertices) {
    lowest = {std::min(lowest.x, v.x), std::min(lowest.y, v.y), std::min(lowest.z, v.z)};
    highest = {std::max(highest.x, v.x), std::max(highest.y, v.y), std::max(highest.z, v.z)};
  }
  _bounds = Box::FromCorners(lowest, highest);
}

void Mesh::RecalculateNormals() {
  const std::vector<Vec3>& vertices = _data->Vertices;
  const std::vector<std::uint32_t>& triangles = _data->Triangles;
  std::vector<Vec3> normals(vertices.size());
  // The order of the corners decides the side: (-1, 0, -1), (-1, 0, 1), (1, 0, 1) gives (0, 4, 0),
  // so a triangle that is clockwise from above faces up.
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    // Its length is twice the area, so large faces count more.
    const Vec3 normal =
        Cross(vertices[triangles[i + 1]] - vertices[triangles[i]], vertices[triangles[i + 2]] - vertices[triangles[i]]);
    for (std::size_t corner = 0; corner < 3; ++corner) {
      normals[triangles[i + corner]] += normal;
    }
  }
  for (Vec3& normal : normals) {
    normal = normal.Normalised();
  }
  SetNormals(std::move(normals));
}

void Mesh::RecalculateTangents() {
  const std::vector<std::uint32_t>& triangles = _data->Triangles;
  std::vector<Vec3> tangents(_data->Vertices.size());
  // Without texture coordinates the loop doesn't run, and there is no tangent to add up.
  for (std::size_t i = 0; i + 2 < triangles.size() && !_data->Uvs.empty(); i += 3) {
    const std::uint32_t a = triangles[i];
    const std::uint32_t b = triangles[i + 1];
    const std::uint32_t c = triangles[i + 2];
    const Vec2 uvB = _data->Uvs[b] - _data->Uvs[a];
    const Vec2 uvC = _data->Uvs[c] - _data->Uvs[a];
    // Solves for the direction in which u grows. Edges (2, 0, 0) and (0, 0, 2) with uv steps (1,
    // 0) and (0, 1) give an area of 1 and the tangent (2, 0, 0).
    const float area = uvB.x * uvC.y - uvC.x * uvB.y;
    // Such a triangle has no extent in the texture, and dividing by its area would spoil the sums
    // of the corners it shares.
    if (area == 0) {
      continue;
    }
    const Vec3 tangent =
        ((_data->Vertices[b] - _data->Vertices[a]) * uvC.y - (_data->Vertices[c] - _data->Vertices[a]) * uvB.y) / area;
    for (const std::uint32_t corner : {a, b, c}) {
      tangents[corner] += tangent;
    }
  }
  for (Vec3& tangent : tangents) {
    tangent = tangent.Normalised();
  }
  _data->Tangents = std::move(tangents);
}

}  // namespace engine
