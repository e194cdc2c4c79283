/*
 * Draws rows of points as flat bands that turn towards the camera. LineRenderer supplies its
 * stored points and TrailRenderer the places its object has lately passed, which a hook in the
 * Effects stage records for live trails; both share BoundsOf and DrawBand. Each renderer refills
 * one batch for every camera, so a list must be drawn before the same renderer fills the next one.
 */
#include "engine/render/Lines.h"

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/math/Scalars.h"
#include "engine/render/Batch.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/Live.h"

namespace engine {

REGISTER(BandRenderer)
REGISTER(LineRenderer)
REGISTER(TrailRenderer)

namespace {

const FrameHook HOOK(Frame::Stage::Effects, [] {
  for (TrailRenderer* trail : LiveOf<TrailRenderer>()) {
    trail->Follow();
  }
});

}  // namespace

Box BandRenderer::BoundsOf(const std::vector<Vec3>& points) const {
  // Starts at the first point, since starting at the object would stretch the box to it even when
  // the points lie elsewhere.
  Box bounds{points.empty() ? Owner().Position() : points.front(), {}};
  for (const Vec3& point : points) {
    bounds.Grow(point);
  }
  // Grows in all directions, because the side to which the band spreads depends on the camera.
  bounds.Extents += Vec3::One() * (std::max(_startWidth, _endWidth) / 2);
  return bounds;
}

void BandRenderer::DrawBand(const std::vector<Vec3>& points, const Camera& camera, DrawList& list) {
  if (points.size() < 2) {
    return;
  }
  if (_batch == nullptr) {
    _batch = std::make_shared<Batch>();
    _batch->TestDepth = true;
  }
  _batch->Vertices.clear();
  _batch->Indices.clear();
  const Vec3 eye = camera.Owner().Position();
  Vec3 side;
  for (std::size_t i = 0; i < points.size(); ++i) {
    // Runs from 0 at the first point to 1 at the last; the check for two points above keeps the
    // divisor from being zero.
    const float part = static_cast<float>(i) / static_cast<float>(points.size() - 1);
    // Taken between both neighbours, so the band bends evenly at a corner; an end point uses its
    // single neighbour and itself.
    const Vec3 along = points[std::min(i + 1, points.size() - 1)] - points[i == 0 ? 0 : i - 1];
    const Vec3 sight = camera.Orthographic() ? camera.Owner().Forward() : points[i] - eye;
    const Vec3 across = Cross(along, sight).Normalised();
    // Where the band runs straight along the line of sight there is no direction across it, so the
    // side of the previous point is kept.
    side = across.SquaredLength() > 0 ? across : side;
    const Vec3 half = side * (Lerp(_startWidth, _endWidth, part) / 2);
    const std::uint32_t colour = Lerp(_startColour, _endColour, part).Packed();
    const auto next = static_cast<std::uint32_t>(_batch->Vertices.size());
    _batch->Vertices.push_back({points[i] - half, {part, 0}, colour});
    _batch->Vertices.push_back({points[i] + half, {part, 1}, colour});
    if (i > 0) {
      // Two triangles join this pair of vertices to the previous one: for the second point next is
      // 2, giving 0, 1, 2 and 1, 3, 2.
      _batch->Indices.insert(_batch->Indices.end(), {next - 2, next - 1, next, next - 1, next + 1, next});
    }
  }
  ++_batch->Revision;
  const Ref<engine::Material> paint = SharedMaterial();
  const Ref<Texture> picture = paint ? paint->MainTexture() : nullptr;
  _batch->Picture = picture ? picture->Pixels() : nullptr;
  DrawItem& item = list.Items.emplace_back();
  item.Triangles = _batch;
  item.Paint = paint.Get();
  item.Additive = _additive;
  item.Transparent = true;
}

Vec3 LineRenderer::Point(int index) const {
  if (index < 0 || index >= PointCount()) {
    throw OutOfRange("The line has no such point");
  }
  return _points[static_cast<std::size_t>(index)];
}

void LineRenderer::SetPoint(int index, const Vec3& point) {
  // Called for its range check alone, which throws before anything is written.
  Point(index);
  _points[static_cast<std::size_t>(index)] = point;
}

std::vector<Vec3> LineRenderer::WorldPoints() const {
  std::vector<Vec3> points = _points;
  if (!_worldSpace) {
    for (Vec3& point : points) {
      point = Owner().PointToWorld(point);
    }
  }
  return points;
}

Box LineRenderer::WorldBounds() const {
  return BoundsOf(WorldPoints());
}

void LineRenderer::Draw(const Camera& camera, DrawList& list) {
  DrawBand(WorldPoints(), camera, list);
}

void TrailRenderer::OnEnabled() {
  BandRenderer::OnEnabled();
  LiveOf<TrailRenderer>().push_back(this);
}

void TrailRenderer::OnDisabled() {
  std::erase(LiveOf<TrailRenderer>(), this);
  BandRenderer::OnDisabled();
  // Without this, a trail enabled again elsewhere could draw a band from its old places to the new
  // one.
  Clear();
}

void TrailRenderer::Clear() {
  _points.clear();
}

void TrailRenderer::Follow() {
  const float now = Time::Now();
  const Vec3 position = Owner().Position();
  std::erase_if(_points, [&](const Place& place) { return now - place.Time > _length; });
  // Records a place only after a move of at least _step. When the object rests, its old places
  // expire and one fresh place is put in, so the list is not empty after this.
  if (_points.empty() || Distance(_points.back().Position, position) >= _step) {
    _points.push_back({position, now});
  }
}

std::vector<Vec3> TrailRenderer::WorldPoints() const {
  // From where the object is now back to the oldest.
  std::vector<Vec3> points{Owner().Position()};
  for (std::size_t i = _points.size(); i-- > 0;) {
    // Skips a place equal to the last point, often the one just recorded where the object stands,
    // as it would add a segment without length.
    if (!(points.back() == _points[i].Position)) {
      points.push_back(_points[i].Position);
    }
  }
  return points;
}

Box TrailRenderer::WorldBounds() const {
  return BoundsOf(WorldPoints());
}

void TrailRenderer::Draw(const Camera& camera, DrawList& list) {
  DrawBand(WorldPoints(), camera, list);
}

}  // namespace engine
