/*
 * Packs rays that share one length and layer mask into a single physics batch and returns its
 * hits.
 */
#include "battle/weapons/calculators/RaycastUtils.h"

namespace RaycastUtils {

engine::Hit AsyncRaycast(const engine::Ray& ray, float distance, int layerMask) {
  // A batch of one ray has one result, even for a miss, so front() has an element.
  return AsyncRaycast(std::span(&ray, 1), distance, layerMask).front();
}

std::vector<engine::Hit> AsyncRaycast(std::span<const engine::Ray> rays, float distance, int layerMask) {
  std::vector<engine::RayQuery> queries;
  queries.reserve(rays.size());
  for (const engine::Ray& ray : rays) {
    queries.push_back({ray.Origin, ray.Direction, distance, layerMask});
  }
  return engine::Physics::RaycastBatch(std::move(queries)).Hits();
}

}  // namespace RaycastUtils
