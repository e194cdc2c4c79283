/*
 * Moves the ghost of a turret and decides whether the turret fits. UpdateTransform() merely stores
 * the wanted pose; OnFrame() applies it, casts a sphere from the player for obstacles and, if the
 * way is free, probes the ground under the feet. The outcome sets the colour, the answer of
 * CanPlace() and the final pose. Init() has to come first, and after Place() the ghost no longer
 * exists.
 */
#include "battle/units/placement/PlacerObject.h"

#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "foundation/GameLayers.h"

using engine::Vec3;

REGISTER(PlacerRaycastPoint)
REGISTER(PlacerObject)
REGISTER(TurretPlacerObject)

namespace {

constexpr int GROUND_MASK =
    GameLayers::AllBut(GameLayers::IGNORE_RAYCAST, GameLayers::IGNORE_MY_PHYSICS, GameLayers::IGNORE_PHYSICS);
// Smoke is left out, so a cloud between the player and the spot doesn't block it.
constexpr int OBSTACLE_MASK = GROUND_MASK & GameLayers::AllBut(GameLayers::SMOKE, GameLayers::WEAPON_CAMERA);
constexpr float OBSTACLE_MARGIN = 0.5f;

}  // namespace

PlacerPointInfo PlacerRaycastPoint::UpdatePlacerPoint(const PlacerRaycastData& raycastData) const {
  // Starts above the point and goes down twice the height, which covers as much below as above:
  // with 0.5 and a point at 10, from 10.5 to 9.5.
  const engine::Hit hit = engine::Physics::Raycast(Owner().Position() + Vec3::Up() * raycastData.availableHeight,
                                                   -Vec3::Up(), 2 * raycastData.availableHeight, raycastData.layerMask);
  return {static_cast<bool>(hit), hit.Point.y, hit.Normal};
}

void PlacerObject::Init(const engine::Ref<engine::Object>& turretModel, const engine::Ref<engine::Object>& initiator) {
  _turretModel = turretModel;
  _initiator = initiator;
  turretModel->SetActive(false);
}

void PlacerObject::UpdateTransform(const Vec3& position, const engine::Quat& rotation) {
  _preferredPosition = position;
  _preferredRotation = rotation;
}

void PlacerObject::NavMeshPreferedPositionModification() {
  // With no mesh within the radius the wanted position stays. The next UpdateTransform()
  // overwrites the change in either case.
  if (const engine::NavigationHit nearest = engine::Navigation::Sample(_preferredPosition, _sampleRadius)) {
    _preferredPosition = nearest.Position;
  }
}

void PlacerObject::OnFrame() {
  if (!_initiator) {
    return;
  }
  // Set before the checks, which then measure at the wanted place. It also undoes the tilt and the
  // height of the last frame.
  Owner().SetPose(_preferredPosition, _preferredRotation);
  const engine::Hit obstacle = FindObstacle();
  // Behind an obstacle the ground isn't tried, and the place counts as bad.
  const std::optional<Ground> ground = obstacle ? std::nullopt : FindGround();
  _canPlace = ground.has_value();
  _placerRenderer->Material()->SetColour(_canPlace ? _enabledPlaceColor : _disabledPlaceColor);
  if (ground) {
    // The tilt is applied after the wanted rotation, so the turret keeps its heading while its up
    // axis follows the slope.
    Owner().SetPose({_preferredPosition.x, ground->Height, _preferredPosition.z},
                    engine::Quat::Between(Vec3::Up(), ground->Normal) * _preferredRotation);
  } else if (obstacle) {
    // In the wall nobody would see that it can't stand there.
    const Vec3 start = _initiator->Position();
    const Vec3 way = _preferredPosition - start;
    // The cast reaches beyond the destination, so the distance is capped: with a way of 3, a hit
    // at 1.2 stops the ghost at 1.2, but one at 3.3 leaves it at 3.
    Owner().SetPosition(start + way.Normalised() * std::min(obstacle.Distance, way.Length()));
  }
}

engine::Hit PlacerObject::FindObstacle() const {
  const engine::Object& destination = *_obstacleCheckRayDestination;
  const Vec3 from = _initiator->Position() + _initiator->DirectionToWorld(_initiatorCastOffset);
  const Vec3 to = destination.Position() + destination.DirectionToWorld(_initiatorCastOffset);
  // The margin also finds what stands just behind the spot: for a distance of 3 the sphere travels
  // 3.5.
  const float length = engine::Distance(_initiator->Position(), destination.Position()) + OBSTACLE_MARGIN;
  return engine::Physics::SphereCast(from, _castRadius, (to - from).Normalised(), length, OBSTACLE_MASK);
}

std::optional<PlacerObject::Ground> PlacerObject::FindGround() const {
  // The ghost's own up axis counts like one more foot, which softens the tilt a little.
  Ground sum{0, Owner().Up()};
  std::optional<float> previousHeight;
  for (const engine::Ref<PlacerRaycastPoint>& point : _raycastPoints) {
    const PlacerPointInfo foot = point->UpdatePlacerPoint({_availableHeight, GROUND_MASK});
    // The first foot is compared with itself, so its step is 0. Later ones are compared with the
    // foot before: with a limit of 0.05, heights of 0, 0.03 and 0.06 pass, although the ends
    // differ by more.
    const float step = std::abs(foot.heightCorrection - previousHeight.value_or(foot.heightCorrection));
    if (!foot.isPlaced || engine::AngleBetween(Vec3::Up(), foot.angleCorrection) > _availableAngle ||
        step > _availableHeightCorrection) {
      return std::nullopt;
    }
    previousHeight = foot.heightCorrection;
    sum.Height += foot.heightCorrection;
    sum.Normal += foot.angleCorrection;
  }
  // A ghost without feet can't be placed, and the division below would be by zero.
  if (_raycastPoints.empty()) {
    return std::nullopt;
  }
  return Ground{sum.Height / static_cast<float>(_raycastPoints.size()), sum.Normal.Normalised()};
}

engine::Ref<engine::Object> PlacerObject::Place() {
  // Kept in a local, since the component and its fields are gone after DestroyNow(). The model is
  // detached first, or it would be destroyed along with its parent.
  const engine::Ref<engine::Object> model = _turretModel;
  model->SetParent(nullptr);
  engine::DestroyNow(Owner());
  return model;
}

void TurretPlacerObject::OnFrame() {
  // Neither ground nor obstacles are checked here.
  if (_initiator) {
    Owner().SetPose(_initiator->Position() + _initiator->Forward(), _initiator->Rotation());
  }
}
