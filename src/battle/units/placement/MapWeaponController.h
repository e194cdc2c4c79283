#pragma once

#include <functional>
#include <optional>

#include "engine/core/Life.h"
#include "engine/math/Vectors.h"

class PlacerObject;
class TurretGunView;
namespace engine {
class Object;
}

// Lets the local player choose the spot for a turret, with a ghost that floats in front of him.
class MapWeaponController {
 public:
  // The rotation is in degrees.
  using OnEndPlaceTurret = std::function<void(const std::optional<engine::Vec3>& position,
                                              const std::optional<engine::Vec3>& rotation, bool success)>;

  // A ghost that is still there goes too.
  ~MapWeaponController();

  bool IsPlaceInProgress() const { return static_cast<bool>(_currentFirstLookPlacer); }
  // The initiator is the player's object. A placement that still runs fails first.
  void StartPlaceTurret(const engine::Ref<engine::Object>& initiator, OnEndPlaceTurret onEndPlaceTurretHandler);
  // Once in each physics step.
  void Update(const engine::Ref<engine::Object>& localPlayer);
  bool CanPlaceTurret() const;
  // The model that the ghost carried then waits in its pool for the unit. None, and logged, without a placement.
  engine::Ref<TurretGunView> EndPlaceTurret(bool success);

 private:
  void Report(const std::optional<engine::Vec3>& position, const std::optional<engine::Vec3>& rotation, bool success);

  engine::Ref<PlacerObject> _currentFirstLookPlacer;
  OnEndPlaceTurret _onEndPlaceTurretHandler;
};
