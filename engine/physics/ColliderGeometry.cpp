/*
 * Keeps one collider's form in the world and answers rays, casts, sweeps, distances and overlaps
 * against it. A Set method has to come first: it stores pose, kind and bounds, and rebuilds the
 * costly parts only when the size or mesh has changed. Balls and capsules are kept as a point or a
 * segment plus a radius, which is added to the results. Sweeps approach a form by repeated
 * distance queries, while meshes are searched through a tree of triangles in the collider's own
 * axes. Normals of the results point away from the form.
 */
#include "engine/physics/ColliderGeometry.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <array>
#include <cmath>

#include "engine/physics/Bullet.h"
#include "engine/render/Mesh.h"

namespace engine {

namespace {

// Nearer than this is touching.
constexpr float TOUCH = 1e-4f;
// What closes in by less per metre moves along a surface. Sweeps slide, so theirs must cover rounding.
constexpr float CAST_PARALLEL = 1e-6f;
constexpr float SWEEP_PARALLEL = 1e-4f;

// The shortest way between a spine and a convex shape, by the library.
Separation GapToConvex(const CapsuleAxis& spine, const btConvexShape& shape, const Vec3& centre, const Quat& rotation) {
  // A capsule without radius is a bare segment. Callers take their radius off the distance
  // afterwards.
  const btCapsuleShape segment(0, spine.Half * 2);
  // The spine stands at the origin, which keeps the numbers small and precise.
  const btTransform there(ToBullet(rotation), ToBullet(centre - spine.Centre));
  btGjkEpaSolver2::sResults found;
  // The search needs a direction to start from, and a zero vector is none.
  const btVector3 guess = there.getOrigin().fuzzyZero() ? btVector3(0, 1, 0) : -there.getOrigin();
  const btTransform here = btTransform::getIdentity();
  // At nearly no distance the normal would be mostly rounding, so such cases go on to the
  // penetration search.
  if (btGjkEpaSolver2::Distance(&segment, here, &shape, there, guess, found) && found.distance > 1e-6f) {
    return {found.distance, FromBullet(found.normal), spine.Centre + FromBullet(found.witnesses[1])};
  }
  // Reports the depth as a negative distance, which LeaveOverlaps needs in order to find the
  // deepest overlap.
  if (btGjkEpaSolver2::Penetration(&segment, here, &shape, there, guess, found, false)) {
    return {found.distance, FromBullet(found.normal), spine.Centre + FromBullet(found.witnesses[1])};
  }
  // Neither search gave an answer: it counts as touching from above.
  return {0, Vec3::Up(), spine.Centre};
}

// Moves the spine until it comes as near as the radius. The surface lies behind the plane of the shortest way, so the
// spine can always go as far as that plane.
template <class Nearest>
std::optional<Impact> Advance(Nearest nearest, CapsuleAxis spine, float radius, const Vec3& direction, float length,
                              float parallel) {
  // The direction must have length one, so that distances along it are metres.
  const Vec3 start = spine.Centre;
  float gone = 0;
  for (int i = 0; i < 32; ++i) {
    const Separation gap = nearest(spine);
    // How much of each metre goes straight towards the surface. Moving along it or away from it is
    // no hit, even while touching.
    const float closing = -Dot(direction, gap.Normal);
    if (closing <= parallel) {
      return std::nullopt;
    }
    const float free = gap.Distance - radius;
    if (free <= TOUCH) {
      // The last value tells that it was this near before it moved at all.
      return Impact{gone, gap.Normal, gap.Point, i == 0};
    }
    // With 0.3 left to the plane and half of each metre closing in, the spine can go 0.6.
    gone += free / closing;
    if (gone > length) {
      return std::nullopt;
    }
    spine.Centre = start + direction * gone;
  }
  // A way that hasn't settled after 32 steps counts as a miss.
  return std::nullopt;
}

// Lets a lambda serve as the library's callback. The numbers of part and triangle are dropped.
template <class F>
struct ForTriangles : btTriangleCallback {
  explicit ForTriangles(F function) : Function(function) {}
  void processTriangle(btVector3* corners, int, int) override { Function(corners); }
  F Function;
};

// By more than the rounding that turning an object puts into its scale.
bool Differ(const Vec3& a, const Vec3& b) {
  // Compares squares, so the limit is about 0.00003 of the length: a scale of length 10 must
  // change by more than about 0.0003.
  return (a - b).SquaredLength() > 1e-9f * a.SquaredLength();
}

// The library's shape only points at its triangles; this one keeps them.
class MeshShape : public btBvhTriangleMeshShape {
 public:
  MeshShape(btStridingMeshInterface* triangles, std::shared_ptr<const void> holder)
      : btBvhTriangleMeshShape(triangles, true), _holder(std::move(holder)) {}

 private:
  // A share in the Triangles whose arrays the library's shape points into. They live on in a
  // body's shape even when the geometry has moved to a new set.
  std::shared_ptr<const void> _holder;
};

}  // namespace

// The corners have the collider's scale, not its place.
struct ColliderGeometry::Triangles {
  // Only compared, to see whether the mesh is still the same. Revision tells whether its content
  // is.
  const MeshData* Source = nullptr;
  std::uint32_t Revision = 0;
  Vec3 Scale;
  std::vector<Vec3> Corners;
  std::vector<int> Indices;
  // Points into Corners and Indices, which must not change size after this is made. Tree in turn
  // points to Array and, being declared last, is destroyed first.
  std::unique_ptr<btTriangleIndexVertexArray> Array;
  std::unique_ptr<btBvhTriangleMeshShape> Tree;

  template <class F>
  void ForEachIn(const Vec3& lowest, const Vec3& highest, F function) const {
    // The box is in the mesh's own axes and at the collider's scale. Triangles just outside it may
    // come too, so callers test each one themselves.
    ForTriangles<F> callback(function);
    Tree->processAllTriangles(&callback, ToBullet(lowest), ToBullet(highest));
  }
};

ColliderGeometry::ColliderGeometry() = default;
ColliderGeometry::~ColliderGeometry() = default;
ColliderGeometry::ColliderGeometry(ColliderGeometry&&) noexcept = default;
ColliderGeometry& ColliderGeometry::operator=(ColliderGeometry&&) noexcept = default;

// Keeps the box's axes as world directions, so that queries needn't turn them each time.
void ColliderGeometry::SetPose(const Vec3& centre, const Quat& rotation) {
  _centre = centre;
  _rotation = rotation;
  _x = rotation * Vec3::Right();
  _y = rotation * Vec3::Up();
  _z = rotation * Vec3::Forward();
}

void ColliderGeometry::NoteSize() {
  const Vec3 size = _half + Vec3::One() * Rounding();
  // Compared with the size last noted, not with the previous one, so many tiny changes still add
  // up to a new revision. Moving and turning don't raise it.
  if (Differ(size, _notedSize)) {
    _notedSize = size;
    ++_revision;
  }
}

void ColliderGeometry::SetBox(const Vec3& centre, const Quat& rotation, const Vec3& half) {
  SetPose(centre, rotation);
  // Has to be tested before kind and half size are overwritten below.
  if (_kind != Kind::Box || (half - _half).SquaredLength() > 0) {
    _convex = std::make_unique<btBoxShape>(ToBullet(half));
    // The library would otherwise add a margin around the shape and falsify the distances.
    _convex->setMargin(0);
  }
  _kind = Kind::Box;
  _half = half;
  constexpr float UPRIGHT = 0.9999999f;
  // Which of the box's own axes stands vertical, up or down: 0 for x, 1 for y, 2 for z, and -1 for
  // a tilted box. SeparationFrom has a simple way for upright boxes.
  _upright = std::abs(_y.y) > UPRIGHT ? 1 : std::abs(_x.y) > UPRIGHT ? 0 : std::abs(_z.y) > UPRIGHT ? 2 : -1;
  NoteSize();
  // Half the size of the upright box around a turned one: each axis adds its part. A half size of
  // (2, 1, 1) turned by 45 degrees about z reaches 0.707 * 2 + 0.707 * 1 = 2.12 along x.
  SetReach({std::abs(_x.x) * half.x + std::abs(_y.x) * half.y + std::abs(_z.x) * half.z,
            std::abs(_x.y) * half.x + std::abs(_y.y) * half.y + std::abs(_z.y) * half.z,
            std::abs(_x.z) * half.x + std::abs(_y.z) * half.y + std::abs(_z.z) * half.z});
}

void ColliderGeometry::SetSphere(const Vec3& centre, float radius) {
  SetPose(centre, {});
  _kind = Kind::Sphere;
  // The middle is a point; the ball's size lies in the radius alone.
  _half = {};
  _radius = radius;
  NoteSize();
  SetReach(Vec3::One() * radius);
}

void ColliderGeometry::SetCapsule(const Vec3& centre, const Quat& rotation, float half, float radius) {
  SetPose(centre, rotation);
  if (_kind != Kind::Capsule || half != _half.y) {
    // The shape is the bare segment, so a change of radius needs no new one.
    _convex = std::make_unique<btCapsuleShape>(0, half * 2);
  }
  _kind = Kind::Capsule;
  _half = {0, half, 0};
  _radius = radius;
  NoteSize();
  SetReach(Vec3(std::abs(_y.x), std::abs(_y.y), std::abs(_y.z)) * half + Vec3::One() * radius);
}

void ColliderGeometry::SetMesh(const Vec3& origin, const Quat& rotation, const Vec3& scale, const Mesh& mesh) {
  SetPose(origin, rotation);
  const MeshData& data = *mesh.Data();
  // Copying the corners and building the tree is slow, so it happens only for another mesh,
  // changed content or a new scale. A new pose needs neither.
  if (_triangles == nullptr || _triangles->Source != &data || _triangles->Revision != data.Revision ||
      Differ(_triangles->Scale, scale)) {
    ++_revision;
    // A new set instead of changing the old one, because shapes from NewShape may still share
    // that.
    _triangles = std::make_shared<Triangles>();
    Triangles& made = *_triangles;
    made.Source = &data;
    made.Revision = data.Revision;
    made.Scale = scale;
    for (const Vec3& vertex : data.Vertices) {
      made.Corners.push_back(vertex.Scaled(scale));
    }
    made.Indices.assign(data.Triangles.begin(), data.Triangles.end());
    if (scale.x * scale.y * scale.z < 0) {  // mirrored: the front stays outside
      for (std::size_t i = 0; i + 2 < made.Indices.size(); i += 3) {
        // Swapping two corners turns a triangle around. Scale (-1, 1, 1) mirrors once and needs
        // it; (-1, -1, 1) mirrors twice and doesn't.
        std::swap(made.Indices[i], made.Indices[i + 1]);
      }
    }
    if (!made.Indices.empty()) {
      made.Array = std::make_unique<btTriangleIndexVertexArray>(
          static_cast<int>(made.Indices.size() / 3), made.Indices.data(), static_cast<int>(3 * sizeof(int)),
          static_cast<int>(made.Corners.size()), &made.Corners.front().x, static_cast<int>(sizeof(Vec3)));
      made.Tree = std::make_unique<btBvhTriangleMeshShape>(made.Array.get(), true);
      made.Tree->setMargin(0);
    }
  }
  // Without triangles there is no tree. Queries skip the kind None, so they never reach the
  // missing one.
  _kind = _triangles->Tree == nullptr ? Kind::None : Kind::Mesh;
  Vec3 lowest = Vec3::One() * 1e30f;
  Vec3 highest = -lowest;
  for (const Vec3& corner : _triangles->Corners) {
    // Only turns the corner; the origin is added once at the end.
    const Vec3 place = ToWorld(corner);
    lowest = {std::min(lowest.x, place.x), std::min(lowest.y, place.y), std::min(lowest.z, place.z)};
    highest = {std::max(highest.x, place.x), std::max(highest.y, place.y), std::max(highest.z, place.z)};
  }
  _bounds = _kind == Kind::None ? Box{origin, {}} : Box::FromCorners(lowest + origin, highest + origin);
}

// ---- rays

std::optional<Impact> ColliderGeometry::RayToSphere(const Vec3& centre, float radius, const Vec3& origin,
                                                    const Vec3& direction, float length) const {
  // Splits the way to the centre into a part along the ray and one beside it. A centre 5 ahead on
  // the ray with radius 1 gives a hit at 4.
  const Vec3 to = centre - origin;
  const float along = Dot(to, direction);
  const float aside = (to - direction * along).SquaredLength();
  if (along <= 0 || aside > radius * radius) {
    return std::nullopt;
  }
  const float distance = along - std::sqrt(radius * radius - aside);
  // Also drops a ray that starts inside or on the surface, for which the distance is negative or
  // almost zero.
  if (distance < TOUCH || distance > length) {
    return std::nullopt;
  }
  const Vec3 point = origin + direction * distance;
  return Impact{distance, (point - centre).Normalised(), point};
}

std::optional<Impact> ColliderGeometry::RayToCapsule(float radius, const Vec3& origin, const Vec3& direction,
                                                     float length) const {
  const float half = _half.y;
  const Vec3 to = origin - _centre;
  const float height = Dot(to, _y);
  // The distance to the nearest place on the axis. A ray that starts inside or touching hits
  // nothing.
  const float inside = (to - _y * std::clamp(height, -half, half)).Length();
  if (inside <= radius + TOUCH) {
    return std::nullopt;
  }
  std::optional<Impact> nearest;
  // The tube between the ends, seen along the axis.
  const float rise = Dot(direction, _y);
  const Vec3 flat = direction - _y * rise;
  const Vec3 from = to - _y * height;
  // Below one for a slanted ray. Lengths across the axis are divided by it to become lengths along
  // the ray: with 0.64, radius 1 and a ray through the axis, half the way inside the tube is 1.25.
  const float a = flat.SquaredLength();
  if (a > 1e-12f) {
    const float along = -Dot(from, flat) / a;
    const float aside = (from + flat * along).SquaredLength();
    if (aside <= radius * radius) {
      const float distance = along - std::sqrt((radius * radius - aside) / a);
      const float at = height + rise * distance;
      // Beyond the ends the endless tube isn't part of the capsule; the balls there decide.
      if (distance >= 0 && distance <= length && std::abs(at) <= half) {
        const Vec3 point = origin + direction * distance;
        nearest = Impact{distance, (from + flat * distance).Normalised(), point};
      }
    }
  }
  // Each ball is asked only up to the nearest hit so far. The parts of them inside the capsule lie
  // behind its surface and so lose, whichever end comes first.
  for (const float end : {-half, half}) {
    const auto met = RayToSphere(_centre + _y * end, radius, origin, direction, nearest ? nearest->Distance : length);
    if (met) {
      nearest = met;
    }
  }
  return nearest;
}

std::optional<Impact> ColliderGeometry::RayToBox(const Vec3& half, const Vec3& origin, const Vec3& direction,
                                                 float length) const {
  // Takes the box as three pairs of planes. The ray is inside from the last entry until the first
  // exit. With half size 1 and a start at x = -3 going along x, it enters at 2 and leaves at 4.
  const Vec3 from = ToLocal(origin - _centre);
  const Vec3 way = ToLocal(direction);
  const float starts[3] = {from.x, from.y, from.z};
  const float ways[3] = {way.x, way.y, way.z};
  const float halves[3] = {half.x, half.y, half.z};
  float enter = -UNREACHED;
  float leave = length;
  int side = 0;
  for (int i = 0; i < 3; ++i) {
    if (std::abs(ways[i]) < 1e-12f) {
      // Running along this pair of planes, it either stays outside them or they don't limit it.
      if (std::abs(starts[i]) > halves[i]) {
        return std::nullopt;
      }
      continue;
    }
    const float reach = std::copysign(halves[i], ways[i]);
    const float first = (-reach - starts[i]) / ways[i];
    if (first > enter) {
      enter = first;
      side = i;
    }
    leave = std::min(leave, (reach - starts[i]) / ways[i]);
  }
  // An entry behind the start means that the ray began inside, or that the box lies behind it.
  // Leaving begins at the length, so hits that are too far fail here as well.
  if (enter < TOUCH || enter > leave) {
    return std::nullopt;
  }
  const Vec3& axis = side == 0 ? _x : side == 1 ? _y : _z;
  return Impact{enter, ways[side] > 0 ? -axis : axis, origin + direction * enter};
}

std::optional<Impact> ColliderGeometry::RayToMesh(const Vec3& origin, const Vec3& direction, float length) const {
  const Vec3 from = ToLocal(origin - _centre);
  const Vec3 way = ToLocal(direction);
  // No hit can lie beyond the far side of the bounds. This keeps a very long ray from costing the
  // tree its precision.
  float nearest = std::min(length, Distance(origin, _bounds.Centre) + _bounds.Extents.Length());
  Vec3 normal;
  const auto cross = [&](const btVector3* corners) {
    const Vec3 a = FromBullet(corners[0]);
    const Vec3 ab = FromBullet(corners[1]) - a;
    const Vec3 ac = FromBullet(corners[2]) - a;
    // Not of length one: it is normalised only for the hit that wins. It points out of the front.
    const Vec3 face = Cross(ab, ac);
    const float facing = -Dot(way, face);
    if (std::abs(facing) < 1e-12f) {
      return;
    }
    const Vec3 to = from - a;
    const float distance = Dot(to, face) / facing;
    if (distance < 0 || distance > nearest) {
      return;
    }
    // Twice the signed areas that the ray's point makes with the corners. Edges belong to both triangles.
    const Vec3 turn = Cross(to, way) / facing;
    // The shares of the second and third corner in the hit point; the first has the rest. In the
    // middle of the triangle both are one third. Outside it a share is negative or their sum
    // exceeds one.
    const float u = Dot(ac, turn);
    const float v = -Dot(ab, turn);
    constexpr float EDGE = 1e-6f;
    if (u >= -EDGE && v >= -EDGE && u + v <= 1 + EDGE) {
      // Backs are kept here as well, because the test after the search needs to know what came
      // first.
      nearest = distance;
      normal = face;
    }
  };
  ForTriangles callback(cross);
  _triangles->Tree->performRaycast(&callback, ToBullet(from), ToBullet(from + way * nearest));
  // A back first: the ray started inside.
  if (normal.SquaredLength() == 0 || nearest < TOUCH || Dot(normal, way) > 0) {
    return std::nullopt;
  }
  return Impact{nearest, ToWorld(normal / std::sqrt(normal.SquaredLength())), origin + direction * nearest};
}

// The direction must have length one. For each form, a ray that starts inside finds nothing.
std::optional<Impact> ColliderGeometry::Raycast(const Vec3& origin, const Vec3& direction, float length) const {
  switch (_kind) {
    case Kind::Box:
      return RayToBox(_half, origin, direction, length);
    case Kind::Sphere:
      return (origin - _centre).SquaredLength() <= _radius * _radius
                 ? std::nullopt
                 : RayToSphere(_centre, _radius, origin, direction, length);
    case Kind::Capsule:
      return RayToCapsule(_radius, origin, direction, length);
    case Kind::Mesh:
      return RayToMesh(origin, direction, length);
    case Kind::None:
      break;
  }
  return std::nullopt;
}

// ---- distances

Separation ColliderGeometry::SeparationFrom(const CapsuleAxis& spine) const {
  if (_kind == Kind::Sphere) {
    // The place on the vertical spine nearest to the ball's centre. With half 0.5 and a centre 2
    // higher, that is the upper end. Distances below zero are overlaps.
    const float height = std::clamp(_centre.y - spine.Centre.y, -spine.Half, spine.Half);
    const Vec3 way = spine.Centre + Vec3(0, height, 0) - _centre;
    const float length = way.Length();
    const Vec3 normal = length < 1e-6f ? Vec3::Up() : way / length;
    return {length - _radius, normal, _centre + normal * _radius};
  }
  if (_kind == Kind::Capsule) {
    Separation gap;
    // A spine without length is a point, so there the capsule may be tilted.
    if (spine.Half == 0 || std::abs(_y.y) > 0.9999999f) {
      // An upright segment beside another one is a point beside a longer one.
      const float half = _half.y + spine.Half;
      const Vec3 to = spine.Centre - _centre;
      const Vec3 way = to - _y * std::clamp(Dot(to, _y), -half, half);
      gap.Distance = way.Length();
      gap.Normal = gap.Distance < 1e-6f ? Vec3::Right() : way / gap.Distance;
      gap.Point = spine.Centre - way;
      // The nearest place may lie on the added length, so it is brought back onto the real axis.
      gap.Point = _centre + _y * std::clamp(Dot(gap.Point - _centre, _y), -_half.y, _half.y);
    } else {
      gap = GapToConvex(spine, *_convex, _centre, _rotation);
    }
    // So far the distance was to the bare axis; the radius moves it to the surface.
    gap.Distance -= _radius;
    gap.Point += gap.Normal * _radius;
    return gap;
  }
  // Only a spine with length beside a tilted box needs the library. The rest is exact arithmetic.
  if (spine.Half > 0 && _upright < 0) {
    return GapToConvex(spine, *_convex, _centre, _rotation);
  }
  // An upright segment beside an upright box is a point beside a higher one.
  const Vec3 local = ToLocal(spine.Centre - _centre);
  const float places[3] = {local.x, local.y, local.z};
  float halves[3] = {_half.x, _half.y, _half.z};
  // For a mere point the box may be tilted, and then there is no upright index to use.
  if (spine.Half > 0) {
    halves[_upright] += spine.Half;
  }
  float nearest[3];
  float depth = UNREACHED;
  int side = 0;
  for (int i = 0; i < 3; ++i) {
    nearest[i] = std::clamp(places[i], -halves[i], halves[i]);
    // How far it is to the nearest side from within. It drops below zero as soon as the point is
    // outside along one axis.
    if (halves[i] - std::abs(places[i]) < depth) {
      depth = halves[i] - std::abs(places[i]);
      side = i;
    }
  }
  Separation gap;
  const Vec3 way = ToWorld(Vec3(places[0] - nearest[0], places[1] - nearest[1], places[2] - nearest[2]));
  // Inside, the way out is through the nearest side. With half size (1, 1, 1) and a place 0.8
  // along x, the normal is x and the distance -0.2.
  if (depth > 0) {
    const Vec3& axis = side == 0 ? _x : side == 1 ? _y : _z;
    gap.Normal = places[side] < 0 ? -axis : axis;
    gap.Distance = -depth;
    nearest[side] = std::copysign(halves[side], places[side]);
  } else {
    gap.Distance = way.Length();
    const Vec3& axis = side == 0 ? _x : side == 1 ? _y : _z;
    // On the surface the way has no length to give a direction, so the side's axis stands in.
    gap.Normal = gap.Distance < 1e-6f ? (places[side] < 0 ? -axis : axis) : way / gap.Distance;
  }
  if (spine.Half > 0) {
    const float half = _upright == 0 ? _half.x : _upright == 1 ? _half.y : _half.z;
    // Takes off the added height again, so that the point lies on the real box.
    nearest[_upright] = std::clamp(nearest[_upright], -half, half);
  }
  gap.Point = _centre + ToWorld({nearest[0], nearest[1], nearest[2]});
  return gap;
}

// Adds to the list without clearing it, so a caller can collect from many colliders. A mesh can
// add one entry for each triangle in reach, other forms at most one.
void ColliderGeometry::Separations(const CapsuleAxis& spine, float reach, std::vector<Separation>& separations) const {
  if (_kind == Kind::None) {
    return;
  }
  if (_kind != Kind::Mesh) {
    const Separation gap = SeparationFrom(spine);
    if (gap.Distance < reach) {
      separations.push_back(gap);
    }
    return;
  }
  const CapsuleAxis local{ToLocal(spine.Centre - _centre), spine.Half};
  // The vertical spine as seen in the mesh's axes, for the size of the box to search.
  const Vec3 up = ToLocal(Vec3::Up()) * spine.Half;
  const Vec3 around = Vec3(std::abs(up.x), std::abs(up.y), std::abs(up.z)) + Vec3::One() * reach;
  _triangles->ForEachIn(local.Centre - around, local.Centre + around, [&](const btVector3* corners) {
    btTriangleShape triangle(corners[0], corners[1], corners[2]);
    triangle.setMargin(0);
    const Separation gap = GapToConvex(spine, triangle, _centre, _rotation);
    const Vec3 face = ToWorld(
        Cross(FromBullet(corners[1]) - FromBullet(corners[0]), FromBullet(corners[2]) - FromBullet(corners[0])));
    // Triangles act only from their front, so a spine behind one isn't pushed further in.
    if (gap.Distance < reach && Dot(gap.Normal, face) > 0) {
      separations.push_back(gap);
    }
  });
}

// ---- sweeps

std::optional<Impact> ColliderGeometry::SphereToMesh(const CapsuleAxis& spine, float radius, const Vec3& direction,
                                                     float length, bool fromOutside) const {
  // Cut off behind the mesh's bounds, because the search box grows with the length and a very long
  // one would gather needless triangles.
  length = std::min(length, Distance(spine.Centre, _bounds.Centre) + _bounds.Extents.Length() + spine.Half + radius);
  const Vec3 from = ToLocal(spine.Centre - _centre);
  // The box around the start and the end of the way, widened by spine and radius, holds each
  // triangle that can be met.
  const Vec3 to = from + ToLocal(direction) * length;
  const Vec3 up = ToLocal(Vec3::Up()) * spine.Half;
  const Vec3 around = Vec3(std::abs(up.x), std::abs(up.y), std::abs(up.z)) + Vec3::One() * (radius + TOUCH);
  const Vec3 lowest(std::min(from.x, to.x), std::min(from.y, to.y), std::min(from.z, to.z));
  const Vec3 highest(std::max(from.x, to.x), std::max(from.y, to.y), std::max(from.z, to.z));
  std::optional<Impact> nearest;
  // Who meets the back of a triangle first has started inside. At a sharp edge front and back are met together.
  float back = UNREACHED;
  constexpr float TOGETHER = 2e-3f;
  _triangles->ForEachIn(lowest - around, highest + around, [&](const btVector3* corners) {
    btTriangleShape triangle(corners[0], corners[1], corners[2]);
    triangle.setMargin(0);
    const Vec3 face = ToWorld(
        Cross(FromBullet(corners[1]) - FromBullet(corners[0]), FromBullet(corners[2]) - FromBullet(corners[0])));
    // A sweep ignores triangles that it runs along or leaves through, so a capsule that got behind
    // a surface can come out again. Casts need the backs to notice that they began inside.
    if (!fromOutside && Dot(face, direction) >= 0) {
      return;
    }
    const auto gap = [&](const CapsuleAxis& moved) { return GapToConvex(moved, triangle, _centre, _rotation); };
    // Asks only up to the nearest hit so far, which saves steps for triangles further away.
    const auto met = Advance(gap, spine, radius, direction, nearest ? nearest->Distance : length,
                             fromOutside ? CAST_PARALLEL : SWEEP_PARALLEL);
    if (met && Dot(met->Normal, face) > 0) {
      nearest = !nearest || met->Distance < nearest->Distance ? met : nearest;
    } else if (met && fromOutside) {
      back = std::min(back, met->Distance);
    }
    // A spine that moves away from a triangle can still have started at it.
    if (fromOutside && gap(spine).Distance <= radius + TOUCH) {
      // Marked as touching at distance 0, which makes SphereCast report nothing.
      nearest = Impact{0, face, {}, true};
    }
  });
  // A front at 1.000 still counts with a back at 0.999, as at a sharp edge. With a back at 0.9 the
  // cast began inside.
  return nearest && nearest->Distance <= back + TOGETHER ? nearest : std::nullopt;
}

std::optional<Impact> ColliderGeometry::SphereCast(const Vec3& origin, float radius, const Vec3& direction,
                                                   float length) const {
  // A ball that already touches the form at its start finds nothing, unlike in Sweep.
  switch (_kind) {
    case Kind::Sphere: {
      const float reach = _radius + radius + TOUCH;
      if ((origin - _centre).SquaredLength() <= reach * reach) {
        return std::nullopt;
      }
      // Casting a ball is casting its centre against a form that is thicker by its radius: 0.5
      // against a ball of 1 is a ray against 1.5. The point is then moved back to the real
      // surface.
      auto met = RayToSphere(_centre, _radius + radius, origin, direction, length);
      if (met) {
        met->Point = met->Point - met->Normal * radius;
      }
      return met;
    }
    case Kind::Capsule: {
      auto met = RayToCapsule(_radius + radius, origin, direction, length);
      if (met) {
        met->Point = met->Point - met->Normal * radius;
      }
      return met;
    }
    case Kind::Box: {
      // Advance would report such a start as a hit at distance 0.
      if (SeparationFrom({origin}).Distance <= radius + TOUCH) {
        return std::nullopt;
      }
      const auto gap = [this](const CapsuleAxis& spine) { return SeparationFrom(spine); };
      return Advance(gap, {origin}, radius, direction, length, CAST_PARALLEL);
    }
    case Kind::Mesh: {
      const auto met = SphereToMesh({origin}, radius, direction, length, true);
      return met && !met->Touching ? met : std::nullopt;
    }
    case Kind::None:
      break;
  }
  return std::nullopt;
}

std::optional<Impact> ColliderGeometry::Sweep(const CapsuleAxis& spine, float radius, const Vec3& direction,
                                              float length) const {
  if (_kind == Kind::None) {
    return std::nullopt;
  }
  if (_kind == Kind::Mesh) {
    return SphereToMesh(spine, radius, direction, length, false);
  }
  // A start within the radius is a hit at distance 0 if the way leads in, and none if it leads
  // along or out. So a character that touches a wall can still leave it.
  const auto gap = [this](const CapsuleAxis& moved) { return SeparationFrom(moved); };
  return Advance(gap, spine, radius, direction, length, SWEEP_PARALLEL);
}

bool ColliderGeometry::Overlaps(const ColliderGeometry& other) const {
  if (_kind == Kind::None || other._kind == Kind::None || !_bounds.Overlaps(other._bounds)) {
    return false;
  }
  // Exchanges the two so that a mesh stands on this side. Two meshes never overlap here.
  if (other._kind == Kind::Mesh) {
    return _kind != Kind::Mesh && other.Overlaps(*this);
  }
  const btSphereShape point(0);
  const auto convexOf = [&](const ColliderGeometry& geometry) -> const btConvexShape& {
    if (geometry._kind == Kind::Sphere) {
      // Only the middle of a ball takes part; its radius comes in through Rounding below.
      return point;
    }
    return *geometry._convex;
  };
  const btConvexShape& theirs = convexOf(other);
  // Places are taken relative to this form's centre, which keeps the numbers small far from the
  // world's origin.
  const btTransform there(ToBullet(other._rotation), ToBullet(other._centre - _centre));
  const auto near = [&](const btConvexShape& shape, const btTransform& place) {
    btGjkEpaSolver2::sResults found;
    const btVector3 guess = there.getOrigin().fuzzyZero() ? btVector3(0, 1, 0) : there.getOrigin();
    // The library finds no distance when the shapes cross each other, and that is an overlap too.
    return !btGjkEpaSolver2::Distance(&shape, place, &theirs, there, guess, found) ||
           found.distance <= Rounding() + other.Rounding();
  };
  const btTransform here(ToBullet(_rotation), btVector3(0, 0, 0));
  if (_kind != Kind::Mesh) {
    return near(convexOf(*this), here);
  }
  bool overlaps = false;
  const Vec3 centre = ToLocal(other._centre - _centre);
  // The half diagonal of the bounds reaches far enough whichever way the mesh is turned.
  const Vec3 around = Vec3::One() * other._bounds.Extents.Length();
  _triangles->ForEachIn(centre - around, centre + around, [&](const btVector3* corners) {
    btTriangleShape triangle(corners[0], corners[1], corners[2]);
    triangle.setMargin(0);
    overlaps = overlaps || near(triangle, here);
  });
  return overlaps;
}

std::vector<Vec3> ColliderGeometry::Surface() const {
  std::vector<Vec3> corners;
  const auto add = [&](const std::vector<Vec3>& places, const auto& indices) {
    for (const auto index : indices) {
      corners.push_back(_centre + ToWorld(places[static_cast<std::size_t>(index)]));
    }
  };
  if (_kind == Kind::Mesh) {
    add(_triangles->Corners, _triangles->Indices);
  } else if (_kind != Kind::None) {
    const Shape shape = _kind == Kind::Box ? Shape::Box : _kind == Kind::Sphere ? Shape::Sphere : Shape::Capsule;
    // The full outer size is twice this: a capsule with half 0.5 and radius 0.5 becomes (1, 2, 1).
    const Vec3 around = _kind == Kind::Box ? _half : _half + Vec3::One() * _radius;
    const Ref<Mesh> mesh = Mesh::Of(shape, around * 2);
    add(mesh->Vertices(), mesh->Triangles());
  }
  return corners;
}

// Makes a shape that the caller owns, or none for an empty form. Unlike the inner shapes used for
// distances, capsules and balls have their real radius here.
std::unique_ptr<btCollisionShape> ColliderGeometry::NewShape(bool solid) const {
  switch (_kind) {
    case Kind::Box:
      return std::make_unique<btBoxShape>(ToBullet(_half));
    case Kind::Sphere:
      return std::make_unique<btSphereShape>(_radius);
    case Kind::Capsule:
      return std::make_unique<btCapsuleShape>(_radius, _half.y * 2);
    case Kind::Mesh:
      // The library's triangle shape is only for bodies that don't move freely, so a solid one
      // gets the hull around the corners, and hollows are filled.
      if (solid) {
        return std::make_unique<btConvexHullShape>(&_triangles->Corners.front().x,
                                                   static_cast<int>(_triangles->Corners.size()),
                                                   static_cast<int>(sizeof(Vec3)));
      }
      return std::make_unique<MeshShape>(_triangles->Array.get(), _triangles);
    case Kind::None:
      break;
  }
  return nullptr;
}

}  // namespace engine
