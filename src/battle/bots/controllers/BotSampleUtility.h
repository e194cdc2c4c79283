#pragma once

#include <optional>

#include "engine/math/Vectors.h"

namespace engine {
class Object;
}

namespace BattlePlayerAI::Utility {

enum class Space { World, Self };

struct TraceResult {
  engine::Vec3 ResultPoint;
  float Distance = 0;
};

// Feels the navigation mesh.
namespace BotSampleUtility {

// Moves the position onto the mesh. False, and it stays, when there is none within the radius.
bool ModifyPositionByNavMesh(engine::Vec3& position, float radius);
// Drawn from the sphere, then moved onto the mesh by at most its radius.
std::optional<engine::Vec3> RandomPositionOnNavMesh(const engine::Vec3& centre, float radius);

// How far the object could walk straight on.
TraceResult TraceObjectSideOnNavMesh(const engine::Object& object, float sampleDistance,
                                     const engine::Vec3& traceDirection, Space relativeTo);
// The end of the longest of those ways: forward, left, right, back; the first among equal ones.
engine::Vec3 GetFreestDirectionPoint4Sides(const engine::Object& object, float tracingDistance, Space tracingSpace);

}  // namespace BotSampleUtility

}  // namespace BattlePlayerAI::Utility
