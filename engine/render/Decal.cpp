/*
 * Projects a mark onto nearby meshes and keeps the result as a batch in world space. A refresh
 * only clears a flag; at the end of the frame Project gathers the mesh renderers that overlap the
 * box and have a solid collider, lets handlers strike out colliders, and clips the remaining
 * triangles to the box. Draw then hands the same batch to each camera's list until the next
 * projection replaces it.
 */
#include "engine/render/Decal.h"

#include "engine/physics/Collider.h"
#include "engine/render/Batch.h"
#include "engine/render/Device.h"
#include "engine/render/MeshRenderer.h"

namespace engine {

REGISTER(Decal)

namespace {

// Cuts away what lies beyond one side of the box: where the coordinate times the sign exceeds the half size.
std::vector<Vec3> Cut(const std::vector<Vec3>& polygon, float Vec3::* axis, float sign, float half) {
  std::vector<Vec3> inside;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Vec3& from = polygon[i];
    const Vec3& to = polygon[(i + 1) % polygon.size()];
    // Room left before the side, negative beyond it. With half = 0.5, an edge from 0.3 to 0.9 has
    // a = 0.2 and b = -0.4, so it is cut at 0.2 / 0.6 = 1/3 of its way, which is 0.5. The signs
    // differ there, so a - b cannot be zero.
    const float a = half - from.*axis * sign;
    const float b = half - to.*axis * sign;
    if (a >= 0) {
      inside.push_back(from);
    }
    if ((a >= 0) != (b >= 0)) {
      inside.push_back(from + (to - from) * (a / (a - b)));
    }
  }
  return inside;
}

}  // namespace

void Decal::SetSize(const Vec3& size) {
  _size = size;
  Refresh();
}

void Decal::SetTexture(const Ref<Texture>& texture) {
  _texture = texture;
  Refresh();
}

void Decal::OnEnabled() {
  Renderer::OnEnabled();
  WatchPose();
  // Drops the projection from an earlier time enabled; Draw skips a null batch until OnAfterFrame
  // has made a new one.
  _batch = nullptr;
  Refresh();
}

void Decal::OnAfterFrame() {
  if (!_projected) {
    Project();
  }
}

Box Decal::WorldBounds() const {
  return BoxInWorld({{}, _size * 0.5f}, Owner().LocalToWorld());
}

void Decal::Project() {
  // Set before the handlers run, so a Refresh called from one of them leads to another projection
  // instead of being overwritten.
  _projected = true;
  _batch = std::make_shared<Batch>();
  _batch->TestDepth = true;

  const Box bounds = WorldBounds();
  std::vector<std::pair<Ref<Collider>, MeshRenderer*>> surfaces;
  std::vector<Ref<Collider>> candidates;
  for (Renderer* renderer : Renderer::All()) {
    auto* surface = dynamic_cast<MeshRenderer*>(renderer);
    if (surface == nullptr || !surface->WorldBounds().Overlaps(bounds)) {
      continue;
    }
    const Ref<Collider> collider = surface->GetInParents<Collider>();
    if (collider && collider->ActiveAndEnabled() && !collider->IsTrigger()) {
      surfaces.emplace_back(collider, surface);
      // Several renderers can share one collider in their parents. Handlers see it once, and
      // taking it out excludes all of those renderers below.
      if (std::find(candidates.begin(), candidates.end(), collider) == candidates.end()) {
        candidates.push_back(collider);
      }
    }
  }
  OnCandidates(candidates);

  const Matrix toBox = Owner().WorldToLocal();
  const std::uint32_t colour = _colour.Packed();
  const Vec3 lift = Owner().Forward() * -0.004f;  // off the surface, towards the eye
  for (const auto& [collider, surface] : surfaces) {
    const Ref<Mesh> mesh = surface->SharedMesh();
    if (!mesh || std::find(candidates.begin(), candidates.end(), collider) == candidates.end()) {
      continue;
    }
    const Matrix place = toBox * surface->Owner().LocalToWorld();
    const std::vector<Vec3>& vertices = mesh->Vertices();
    const std::vector<std::uint32_t>& triangles = mesh->Triangles();
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
      std::vector<Vec3> polygon;
      for (std::size_t corner = 0; corner < 3; ++corner) {
        polygon.push_back(place.Point(vertices[triangles[i + corner]]));
      }
      // In the box's space the mark travels along +z, so only triangles whose normal points back
      // towards -z can take it; those seen edge-on are dropped too.
      if (Cross(polygon[1] - polygon[0], polygon[2] - polygon[0]).z >= 0) {
        continue;  // looks away
      }
      for (const float sign : {1.0f, -1.0f}) {
        polygon = Cut(polygon, &Vec3::x, sign, _size.x / 2);
        polygon = Cut(polygon, &Vec3::y, sign, _size.y / 2);
        polygon = Cut(polygon, &Vec3::z, sign, _size.z / 2);
      }
      const auto first = static_cast<std::uint32_t>(_batch->Vertices.size());
      for (std::uint32_t corner = 0; corner < polygon.size(); ++corner) {
        const Vec3& point = polygon[corner];
        // Points are relative to the centre of the box, so with a width of 2 an x of 0.5 becomes u
        // = 0.75.
        _batch->Vertices.push_back(
            {Owner().PointToWorld(point) + lift, {point.x / _size.x + 0.5f, point.y / _size.y + 0.5f}, colour});
        if (corner >= 2) {
          // A fan around the first corner, which works because a clipped triangle stays convex.
          // Fewer than three corners add no indices.
          _batch->Indices.insert(_batch->Indices.end(), {first, first + corner - 1, first + corner});
        }
      }
    }
  }
}

void Decal::Draw(const Camera&, DrawList& list) {
  if (_batch == nullptr || _batch->Indices.empty()) {
    return;
  }
  _batch->Picture = _texture ? _texture->Pixels() : SoftDisc();
  DrawItem& item = list.Items.emplace_back();
  item.Triangles = _batch;
  item.Paint = SharedMaterial().Get();
  item.Transparent = true;
}

}  // namespace engine
