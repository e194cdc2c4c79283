/*
 * Turns loose triangles into a walkable mesh with Recast and searches it with Detour. Bake() runs
 * the stages in a fixed order, from a grid of heights to regions, outlines and polygons, and packs
 * the result with the links into a string of bytes. FromBytes() makes a Ground from such bytes.
 * The searches then work on polygon numbers, where 0 means none: Nearest() finds one for a place,
 * and FindPath() joins two of them.
 */
#include "engine/navigation/Ground.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/core/Error.h"

namespace engine {

namespace {

// The header passes polygon numbers as unsigned, without Detour's headers; a Detour built with
// 64-bit references would not fit.
static_assert(sizeof(dtPolyRef) == sizeof(unsigned));
static_assert(sizeof(Vec3) == 3 * sizeof(float));

// A link starts and ends where the mesh lies within this distance.
constexpr float LINK_REACH = 0.6f;
constexpr int SEARCH_NODES = 2048;
constexpr unsigned short WALKABLE = 1;

template <class T, void (*Free)(T*)>
struct Freed {
  void operator()(T* data) const { Free(data); }
};
// Ties a library object to its free function, so that the earlier stages are freed too when
// Check() throws in a later one.
template <class T, void (*Free)(T*)>
using Held = std::unique_ptr<T, Freed<T, Free>>;

void Check(bool done, const char* stage) {
  if (!done) {
    throw InvalidOperation(std::string("No navigation mesh: ") + stage);
  }
}

}  // namespace

std::string Ground::Bake(const std::vector<Vec3>& triangles, const std::vector<Link>& links, const Measures& measures) {
  if (triangles.empty()) {
    return {};
  }
  rcContext context(false);
  rcConfig config{};
  config.cs = measures.CellSize;
  config.ch = measures.CellHeight;
  // Recast wants a slope strictly below the limit; the margin lets a ramp of exactly 45 degrees
  // count.
  config.walkableSlopeAngle = measures.Slope + 0.1f;
  // In cells from here on. With the default measures, 1.8 / 0.05 gives a height of 36, 0.3 / 0.05
  // a climb of 6, and 0.4 / 0.15 = 2.67 a radius of 3. The 0.01 keeps a rounding error in the
  // division from costing or adding a whole cell.
  config.walkableHeight = static_cast<int>(std::ceil(measures.Height / config.ch));
  config.walkableClimb = static_cast<int>(std::floor(measures.Climb / config.ch + 0.01f));
  config.walkableRadius = static_cast<int>(std::ceil(measures.Radius / config.cs - 0.01f));
  config.maxEdgeLen = static_cast<int>(12 / config.cs);
  config.maxSimplificationError = 1.2f;
  config.minRegionArea = 60;
  config.mergeRegionArea = 400;
  config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
  const float* corners = &triangles.front().x;
  const int cornerCount = static_cast<int>(triangles.size());
  rcCalcBounds(corners, cornerCount, config.bmin, config.bmax);
  rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
  // Comes before the heightfield, whose memory grows with width times height. With cells of 0.15
  // m, 5000 of them reach 750 m.
  Check(std::max(config.width, config.height) <= WIDEST, "what it stands on lies too far apart");

  std::vector<int> indices(triangles.size());
  for (std::size_t i = 0; i < indices.size(); ++i) {
    indices[i] = static_cast<int>(i);
  }
  const int triangleCount = cornerCount / 3;
  // Starts as zero, which is Recast's unwalkable area; the marking sets only the triangles that
  // are flat enough.
  std::vector<unsigned char> areas(static_cast<std::size_t>(triangleCount));
  rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, corners, cornerCount, indices.data(), triangleCount,
                          areas.data());

  const Held<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
  Check(rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax, config.cs,
                            config.ch) &&
            rcRasterizeTriangles(&context, corners, cornerCount, indices.data(), areas.data(), triangleCount, *solid,
                                 config.walkableClimb),
        "heights");
  // The order matters: this filter makes low obstacles walkable again, and after the ledge filter
  // it would undo what that one has closed.
  rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
  rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
  rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);

  const Held<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
  // Eroding by the radius keeps the mesh away from walls, so that an agent can be treated as a
  // point. The regions grow from the distance field, which must come first.
  Check(rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open) &&
            rcErodeWalkableArea(&context, config.walkableRadius, *open) && rcBuildDistanceField(&context, *open) &&
            rcBuildRegions(&context, *open, 0, config.minRegionArea, config.mergeRegionArea),
        "regions");
  const Held<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
  const Held<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
  const Held<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
  Check(rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *contours) &&
            rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons) &&
            rcBuildPolyMeshDetail(&context, *polygons, *open, config.cs * 6, config.ch * 2, *detail),
        "polygons");
  // Detour refuses a mesh without polygons, so without this return Check() would throw below where
  // there is merely no ground.
  if (polygons->npolys == 0) {
    return {};
  }
  // Recast leaves the flags at 0, and a default dtQueryFilter passes over polygons without a flag.
  std::fill_n(polygons->flags, polygons->npolys, WALKABLE);

  std::vector<Vec3> linkEnds;
  std::vector<float> linkReaches(links.size(), LINK_REACH);
  std::vector<unsigned short> linkFlags(links.size(), WALKABLE);
  std::vector<unsigned char> linkAreas(links.size(), RC_WALKABLE_AREA);
  std::vector<unsigned char> linkWays;
  std::vector<unsigned> linkTypes;
  // Detour reads these arrays side by side: link i has its ends at 2i and 2i + 1, and its other
  // values at i. The type travels as the user ID.
  for (const Link& link : links) {
    linkEnds.insert(linkEnds.end(), {link.Start, link.End});
    linkWays.push_back(link.BothWays ? DT_OFFMESH_CON_BIDIR : 0);
    linkTypes.push_back(static_cast<unsigned>(link.Type));
  }

  dtNavMeshCreateParams made{};
  made.verts = polygons->verts;
  made.vertCount = polygons->nverts;
  made.polys = polygons->polys;
  made.polyAreas = polygons->areas;
  made.polyFlags = polygons->flags;
  made.polyCount = polygons->npolys;
  made.nvp = polygons->nvp;
  made.detailMeshes = detail->meshes;
  made.detailVerts = detail->verts;
  made.detailVertsCount = detail->nverts;
  made.detailTris = detail->tris;
  made.detailTriCount = detail->ntris;
  made.offMeshConCount = static_cast<int>(links.size());
  made.offMeshConVerts = links.empty() ? nullptr : &linkEnds.front().x;
  made.offMeshConRad = linkReaches.data();
  made.offMeshConFlags = linkFlags.data();
  made.offMeshConAreas = linkAreas.data();
  made.offMeshConDir = linkWays.data();
  made.offMeshConUserID = linkTypes.data();
  made.walkableHeight = measures.Height;
  made.walkableRadius = measures.Radius;
  made.walkableClimb = measures.Climb;
  made.cs = config.cs;
  made.ch = config.ch;
  made.buildBvTree = true;
  std::copy_n(polygons->bmin, 3, made.bmin);
  std::copy_n(polygons->bmax, 3, made.bmax);
  unsigned char* data = nullptr;
  int size = 0;
  Check(dtCreateNavMeshData(&made, &data, &size), "data");
  std::string bytes(reinterpret_cast<const char*>(data), static_cast<std::size_t>(size));
  dtFree(data);
  return bytes;
}

Ground::Ground()
    : _mesh(std::make_unique<dtNavMesh>()),
      _query(std::make_unique<dtNavMeshQuery>()),
      _filter(std::make_unique<dtQueryFilter>()) {}
Ground::~Ground() = default;

std::shared_ptr<Ground> Ground::FromBytes(const std::string& bytes) {
  // Also catches the empty string that Bake() gives for no ground. The library reads a header from
  // the bytes, so there must be room for one.
  if (bytes.size() < sizeof(dtMeshHeader)) {
    return nullptr;
  }
  std::shared_ptr<Ground> ground(new Ground);
  // The mesh keeps its bytes, and frees them.
  auto* data = static_cast<unsigned char*>(dtAlloc(bytes.size(), DT_ALLOC_PERM));
  std::memcpy(data, bytes.data(), bytes.size());
  // After a failed init() the mesh does not own the bytes, so they are freed here.
  if (dtStatusFailed(ground->_mesh->init(data, static_cast<int>(bytes.size()), DT_TILE_FREE_DATA))) {
    dtFree(data);
    return nullptr;
  }
  return dtStatusFailed(ground->_query->init(ground->_mesh.get(), SEARCH_NODES)) ? nullptr : ground;
}

unsigned Ground::Nearest(const Vec3& place, const Vec3& reach, Vec3& point) const {
  dtPolyRef polygon = 0;
  _query->findNearestPoly(&place.x, &reach.x, _filter.get(), &polygon, &point.x);
  return polygon;
}

// Not on its edge: who stands exactly between two polygons is off the mesh for the library, which puts him elsewhere.
Vec3 Ground::NearestInside(unsigned polygon, const Vec3& place) const {
  constexpr float INSIDE = 0.01f;
  Vec3 nearest;
  _query->closestPointOnPoly(polygon, &place.x, &nearest.x, nullptr);
  const dtMeshTile* tile = nullptr;
  const dtPoly* corners = nullptr;
  // This call does not check the number, so it must belong to this mesh, as those of a found path
  // do.
  _mesh->getTileAndPolyByRefUnsafe(polygon, &tile, &corners);
  Vec3 centre;
  dtCalcPolyCenter(&centre.x, corners->verts, corners->vertCount, tile->verts);
  // Polygons are convex, so a small step towards the centre leads inside.
  return MoveTowards(nearest, centre, INSIDE);
}

int Ground::FindPath(unsigned first, const Vec3& start, unsigned last, Vec3& end, std::span<unsigned> polygons) const {
  int count = 0;
  _query->findPath(first, last, &start.x, &end.x, _filter.get(), polygons.data(), &count,
                   static_cast<int>(polygons.size()));
  // A link whose start is the nearest place leads away from it: the path ends on the ground before it.
  if (count > 1 && _mesh->getOffMeshConnectionByRef(polygons[static_cast<std::size_t>(count - 1)]) != nullptr) {
    --count;
  }
  // Holds for a goal out of reach, and after a link was dropped: for A, B, link with the link as
  // the last, the count falls from 3 to 2, B is not the last, and the end moves onto B.
  if (count > 0 && polygons[static_cast<std::size_t>(count - 1)] != last) {
    end = NearestInside(polygons[static_cast<std::size_t>(count - 1)], end);
  }
  return count;
}

}  // namespace engine
