#pragma once

#include <span>
#include <vector>

#include "engine/physics/Physics.h"

// Rays as one batch of the physics, finished inside the call.
namespace RaycastUtils {

engine::Hit AsyncRaycast(const engine::Ray& ray, float distance, int layerMask);
// One result for each ray, in their order.
std::vector<engine::Hit> AsyncRaycast(std::span<const engine::Ray> rays, float distance, int layerMask);

}  // namespace RaycastUtils
