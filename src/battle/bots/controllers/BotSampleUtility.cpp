/*
 * Answers questions about the navigation mesh with the engine's nearest ground and its straight
 * ray. Random points are snapped by the same method as given ones, and the search for the freest
 * side compares four rays. Nothing is kept between calls.
 */
#include "battle/bots/controllers/BotSampleUtility.h"

#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"

namespace BattlePlayerAI::Utility::BotSampleUtility {

using engine::Navigation;
using engine::NavigationHit;
using engine::Vec3;

bool ModifyPositionByNavMesh(Vec3& position, float radius) {
  const NavigationHit ground = Navigation::Sample(position, radius);
  if (ground) {
    position = ground.Position;
  }
  return ground.Hit;
}

std::optional<Vec3> RandomPositionOnNavMesh(const Vec3& centre, float radius) {
  Vec3 position = centre + engine::Random::InUnitSphere() * radius;
  return ModifyPositionByNavMesh(position, radius) ? std::optional(position) : std::nullopt;
}

TraceResult TraceObjectSideOnNavMesh(const engine::Object& object, float sampleDistance, const Vec3& traceDirection,
                                     Space relativeTo) {
  // A direction of length 1 is needed, as only then does the target lie sampleDistance away.
  const Vec3 direction = relativeTo == Space::Self ? object.DirectionToWorld(traceDirection) : traceDirection;
  const Vec3 target = object.Position() + direction * sampleDistance;
  const NavigationHit edge = Navigation::Raycast(object.Position(), target);
  return edge ? TraceResult{edge.Position, edge.Distance} : TraceResult{target, sampleDistance};
}

Vec3 GetFreestDirectionPoint4Sides(const engine::Object& object, float tracingDistance, Space tracingSpace) {
  // -1 is below any distance, so the first side replaces it even when the object can't move at
  // all. Ways of 3, 5, 5 and 2 give the second side, left.
  TraceResult freest{object.Position(), -1};
  for (const Vec3& side : {Vec3::Forward(), -Vec3::Right(), Vec3::Right(), -Vec3::Forward()}) {
    const TraceResult trace = TraceObjectSideOnNavMesh(object, tracingDistance, side, tracingSpace);
    if (trace.Distance > freest.Distance) {
      freest = trace;
    }
  }
  return freest.ResultPoint;
}

}  // namespace BattlePlayerAI::Utility::BotSampleUtility
