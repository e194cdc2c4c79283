/*
 * Separates the users of recoil from the way it is computed: they report shots to Shake, advance
 * the result with UpdateController and read it from ShakeRotation.
 */
#pragma once

#include "battle/presentation/shakes/CameraShakeParameters.h"
#include "data/catalogue/WeaponType.h"
#include "engine/core/Component.h"

class ShotController;
class SoldierController;

// Kicks the local player's view at his shots.
class IRecoilController {
 public:
  virtual ~IRecoilController() = default;
  // Degrees.
  virtual engine::Vec3 ShakeRotation() const = 0;
  virtual void Init(SoldierController& soldier, ShotController& shotCtrl) = 0;
  // sp can't be const, since drawing an alternating roll changes its sign.
  virtual void Shake(CameraShakeParameters& sp, WeaponType wt) = 0;
  // After each frame.
  virtual void UpdateController() = 0;
  virtual void Resurrect() = 0;
};

class MonoRecoilController : public engine::Component, public IRecoilController {
  COMPONENT(MonoRecoilController, engine::Component, IRecoilController)
  FIELDS()
};
