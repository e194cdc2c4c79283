#pragma once

#include <optional>
#include <vector>

#include "engine/core/Object.h"
#include "engine/math/Colour.h"

namespace engine {
class Renderer;
struct Hit;
}  // namespace engine

struct PlacerRaycastData {
  float availableHeight = 0;  // how far above and below the point the ground may lie
  int layerMask = 0;
};

// The ground at one point.
struct PlacerPointInfo {
  bool isPlaced = false;
  float heightCorrection = 0;    // its height in the world
  engine::Vec3 angleCorrection;  // its normal
};

// Where a foot of the turret will stand.
class PlacerRaycastPoint : public engine::Component {
 public:
  PlacerPointInfo UpdatePlacerPoint(const PlacerRaycastData& raycastData) const;

  COMPONENT(PlacerRaycastPoint, engine::Component)
  FIELDS()
};

// The ghost of a turret: it settles onto the ground, and shows by its colour whether the turret can stand there.
class PlacerObject : public engine::Component {
 public:
  // The model is a child of the ghost, and is carried along unseen. The initiator is the player's object.
  void Init(const engine::Ref<engine::Object>& turretModel, const engine::Ref<engine::Object>& initiator);
  // Where it is tried from the next frame on.
  void UpdateTransform(const engine::Vec3& position, const engine::Quat& rotation);
  // Moves that to the nearest point of the navigation mesh.
  void NavMeshPreferedPositionModification();

  bool CanPlace() const { return _canPlace; }
  // Destroys the ghost, and leaves the model in its place.
  engine::Ref<engine::Object> Place();

 protected:
  void OnFrame() override;

 private:
  struct Ground {
    float Height = 0;
    engine::Vec3 Normal;
  };
  // Of the way to it; none when that is free.
  engine::Hit FindObstacle() const;
  // None when a foot finds none, or it is too steep or uneven.
  std::optional<Ground> FindGround() const;

  engine::Colour _enabledPlaceColor{1, 1, 1, 1};
  engine::Colour _disabledPlaceColor{1, 0, 0, 1};
  engine::Ref<engine::Renderer> _placerRenderer;
  // A sphere goes from the player to the destination, both moved by the offset in their own axes.
  float _castRadius = 5;
  engine::Vec3 _initiatorCastOffset;
  engine::Ref<engine::Object> _obstacleCheckRayDestination;
  float _sampleRadius = 1;
  float _availableHeight = 0;
  float _availableAngle = 0;                 // of the slope, in degrees
  float _availableHeightCorrection = 0.05f;  // from one foot to the next
  std::vector<engine::Ref<PlacerRaycastPoint>> _raycastPoints;

  engine::Ref<engine::Object> _turretModel;
  engine::Ref<engine::Object> _initiator;
  engine::Vec3 _preferredPosition;
  engine::Quat _preferredRotation;
  bool _canPlace = false;

  COMPONENT(PlacerObject, engine::Component)
  FIELDS(_enabledPlaceColor, _disabledPlaceColor, _placerRenderer, _castRadius, _initiatorCastOffset,
         _obstacleCheckRayDestination, _sampleRadius, _availableHeight, _availableAngle, _availableHeightCorrection,
         _raycastPoints)
};

// A plainer ghost, which only keeps a step ahead of the player.
// The game itself doesn't use it: PlacerObject does the job.
class TurretPlacerObject : public engine::Component {
 public:
  void Init(const engine::Ref<engine::Object>& initiator) { _initiator = initiator; }

 protected:
  void OnFrame() override;

 private:
  engine::Ref<engine::Object> _initiator;

  COMPONENT(TurretPlacerObject, engine::Component)
  FIELDS()
};
