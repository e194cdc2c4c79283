/*
 * Answers questions about the active ground: the nearest point, a straight line along it, and a
 * path. Each call asks for the ground anew and holds it by shared pointer while it works. Places
 * are first put on the mesh with Nearest(); where that fails there is no point and no path, and a
 * ray counts as stopped at its start.
 */
#include "engine/navigation/Navigation.h"

#include <DetourNavMeshQuery.h>

#include <array>

#include "engine/navigation/Ground.h"

namespace engine {

namespace {

// How far the ends of a path or a ray may lie from the mesh.
constexpr Vec3 REACH(1, 2, 1);
constexpr int LONGEST = 512;

}  // namespace

float NavigationPath::Length() const {
  float length = 0;
  for (std::size_t i = 1; i < _corners.size(); ++i) {
    length += Distance(_corners[i - 1], _corners[i]);
  }
  return length;
}

void NavigationPath::Clear() {
  _status = PathStatus::Invalid;
  _corners.clear();
  _polygons.clear();
}

NavigationHit Navigation::Sample(const Vec3& position, float radius) {
  NavigationHit hit;
  const std::shared_ptr<Ground> ground = Ground::Active();
  if (ground != nullptr && ground->Nearest(position, Vec3::One() * radius, hit.Position) != 0) {
    hit.Distance = Distance(position, hit.Position);
    // The search covers a box, whose corners lie beyond the radius: for radius 1, a point (0.8, 0,
    // 0.8) away is at 1.13 and no hit.
    hit.Hit = hit.Distance <= radius;
  }
  return hit.Hit ? hit : NavigationHit{};
}

NavigationHit Navigation::Raycast(const Vec3& from, const Vec3& to) {
  NavigationHit hit;
  hit.Position = to;
  hit.Distance = Distance(from, to);
  Vec3 start;
  const std::shared_ptr<Ground> ground = Ground::Active();
  const dtPolyRef first = ground == nullptr ? 0 : ground->Nearest(from, REACH, start);
  if (first == 0) {
    return {true, from, 0};
  }
  dtRaycastHit found{};
  std::array<dtPolyRef, LONGEST> passed;
  found.path = passed.data();
  found.maxPath = LONGEST;
  ground->Query().raycast(first, &start.x, &to.x, &ground->Filter(), 0, &found);
  // The share of the way to the edge: 0.25 of 8 m puts the hit 2 m from the start. Without an edge
  // Detour gives the largest float.
  if (found.t < 1) {
    hit.Hit = true;
    hit.Position = start + (to - start) * found.t;
  }
  if (found.pathCount > 0) {
    float height = hit.Position.y;
    const dtPolyRef last = passed[static_cast<std::size_t>(found.pathCount - 1)];
    // The ray ignores heights, so the height comes from the polygon it ended in; if that fails,
    // the old one stays.
    if (dtStatusSucceed(ground->Query().getPolyHeight(last, &hit.Position.x, &height))) {
      hit.Position.y = height;
    }
  }
  hit.Distance = Distance(from, hit.Position);
  return hit;
}

bool Navigation::FindPath(const Vec3& from, const Vec3& to, NavigationPath& path) {
  path.Clear();
  const std::shared_ptr<Ground> ground = Ground::Active();
  if (ground == nullptr) {
    return false;
  }
  Vec3 start;
  Vec3 end;
  const dtPolyRef first = ground->Nearest(from, REACH, start);
  const dtPolyRef last = ground->Nearest(to, REACH, end);
  if (first == 0 || last == 0) {
    return false;
  }
  std::array<dtPolyRef, LONGEST> polygons;
  const int count = ground->FindPath(first, start, last, end, polygons);
  if (count == 0) {
    return false;
  }
  path._polygons.assign(polygons.begin(), polygons.begin() + count);
  path._status = path._polygons.back() == last ? PathStatus::Complete : PathStatus::Partial;
  // Room for the library to write into, cut to the real number afterwards. The vector keeps its
  // memory, so a reused path need not allocate again.
  path._corners.resize(LONGEST);
  int corners = 0;
  ground->Query().findStraightPath(&start.x, &end.x, polygons.data(), count, &path._corners.front().x, nullptr, nullptr,
                                   &corners, LONGEST);
  path._corners.resize(static_cast<std::size_t>(corners));
  return true;
}

}  // namespace engine
