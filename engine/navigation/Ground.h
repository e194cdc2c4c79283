#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Vectors.h"

class dtNavMesh;
class dtNavMeshQuery;
class dtQueryFilter;

namespace engine {

// A navigation mesh with its searches.
class Ground {
 public:
  // How large and agile those are that walk on it, and how finely it is measured.
  struct Measures {
    float Radius = 0.4f;
    float Height = 1.8f;
    float Climb = 0.3f;
    float Slope = 45;
    float CellSize = 0.15f;
    float CellHeight = 0.05f;
  };
  struct Link {
    Vec3 Start;
    Vec3 End;
    int Type = 0;
    bool BothWays = false;
  };

  // Cells along a side. Seven times as many squares, those of a sky, take 9 GB.
  static constexpr float WIDEST = 5000;

  // Three corners for each triangle. Gives the bytes of a mesh, none when there is nothing to stand on. Throws when
  // they lie too far apart.
  static std::string Bake(const std::vector<Vec3>& triangles, const std::vector<Link>& links, const Measures& measures);
  // None for bytes that are no mesh.
  static std::shared_ptr<Ground> FromBytes(const std::string& bytes);
  ~Ground();

  // That of the scene that came last; none without one.
  static std::shared_ptr<Ground> Active();

  dtNavMesh& Mesh() const { return *_mesh; }
  dtNavMeshQuery& Query() const { return *_query; }
  const dtQueryFilter& Filter() const { return *_filter; }

  // The polygon nearest to a place within a box of this reach, and the point on it; 0 for none.
  unsigned Nearest(const Vec3& place, const Vec3& reach, Vec3& point) const;
  // Fills in the polygons on the way to the last one, and tells how many; 0 for none. Where that one can't be reached,
  // they lead as near to the end as possible, and the end is moved there.
  int FindPath(unsigned first, const Vec3& start, unsigned last, Vec3& end, std::span<unsigned> polygons) const;

 private:
  Ground();
  Vec3 NearestInside(unsigned polygon, const Vec3& place) const;

  std::unique_ptr<dtNavMesh> _mesh;
  std::unique_ptr<dtNavMeshQuery> _query;
  std::unique_ptr<dtQueryFilter> _filter;
};

}  // namespace engine
