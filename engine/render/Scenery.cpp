/*
 * Joins the meshes below an object into one mesh for each pair of material and shadow setting when
 * it starts. OnStarted picks the parts and sorts them into groups, and Append copies each into its
 * group's mesh, already moved to world space and tinted. Draw then hands out the finished meshes
 * without touching them again.
 */
#include "engine/render/Scenery.h"

#include "engine/render/MeshRenderer.h"

namespace engine {
namespace {

// Only meshes as the builder makes them, with all that a vertex can have.
bool CanBeJoined(const MeshData& mesh) {
  // Append reads normals and colours by vertex index and puts the other arrays end to end, so all
  // must have one length, or the joined arrays would drift apart.
  const std::size_t count = mesh.Vertices.size();
  return mesh.Normals.size() == count && mesh.Uvs.size() == count && mesh.Colours.size() == count &&
         mesh.Edges.size() == count;
}

void Append(MeshData& whole, const MeshData& part, const Matrix& place, const Colour& tint) {
  // Taken before the new vertices go in: after 100 earlier ones, the part's index 2 becomes 102.
  const auto first = static_cast<std::uint32_t>(whole.Vertices.size());
  for (std::size_t i = 0; i < part.Vertices.size(); ++i) {
    const auto byte = [packed = part.Colours[i]](int shift) { return static_cast<std::uint8_t>(packed >> shift); };
    whole.Vertices.push_back(place.Point(part.Vertices[i]));
    whole.Normals.push_back(place.Vector(part.Normals[i]));
    whole.Colours.push_back((Colour::FromBytes(byte(0), byte(8), byte(16), byte(24)) * tint).Packed());
  }
  whole.Uvs.insert(whole.Uvs.end(), part.Uvs.begin(), part.Uvs.end());
  whole.Edges.insert(whole.Edges.end(), part.Edges.begin(), part.Edges.end());
  for (const std::uint32_t index : part.Triangles) {
    whole.Triangles.push_back(first + index);
  }
}

}  // namespace

REGISTER(Scenery)

void Scenery::OnStarted() {
  std::vector<Ref<MeshRenderer>> parts = GetAllInDescendants<MeshRenderer>();
  std::erase_if(parts, [this](const Ref<MeshRenderer>& part) {
    // The joined mesh is drawn under this object's layer, so parts on another layer can't go in.
    return !part->Enabled() || part->Owner().Layer() != Owner().Layer() || !part->SharedMesh() ||
           !CanBeJoined(*part->SharedMesh()->Data()) || IsTransparent(part->SharedMaterial().Get(), part->Colour());
  });
  // The ground and the walls last, since all else hides some of them.
  std::ranges::stable_sort(parts, {}, [](const auto& part) { return part->WorldBounds().Extents.Length(); });
  _bounds = {Owner().Position(), {}};
  for (const Ref<MeshRenderer>& part : parts) {
    const auto fits = [&part](const Group& group) {
      return group.Paint == part->SharedMaterial() && group.CastsShadow == part->_castsShadow;
    };
    const auto known = std::ranges::find_if(_groups, fits);
    Group& group = known != _groups.end() ? *known : _groups.emplace_back(part->SharedMaterial(), part->_castsShadow);
    Append(*group.Mesh, *part->SharedMesh()->Data(), part->Owner().LocalToWorld(), part->Colour());
    part->_isScenery = true;
    _bounds.Grow(part->WorldBounds());
  }
}

void Scenery::Draw(const Camera&, DrawList& list) {
  for (const Group& group : _groups) {
    // Pipeline::Gather gives all these items one distance and sorts stably, so the groups keep the
    // order in which they were made.
    list.Items.push_back({.Mesh = group.Mesh, .Paint = group.Paint.Get(), .CastsShadow = group.CastsShadow});
  }
}

}  // namespace engine
