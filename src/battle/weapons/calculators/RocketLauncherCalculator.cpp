/*
 * Settles a rocket's whole flight at the moment of firing: start, end point, and the times of
 * launch and landing. The ordinary ways to fire are closed off, so RocketShot is the one entry.
 */
#include "battle/weapons/calculators/RocketLauncherCalculator.h"

#include <algorithm>

#include "battle/presentation/weapon_views/BaseWeaponViewController.h"
#include "battle/weapons/kinds/RocketLauncherWeapon.h"
#include "engine/core/Log.h"
#include "engine/math/Scalars.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "foundation/GameLayers.h"

namespace {

constexpr float WAY_INTO_THE_SKY = 200;
constexpr int SHORTEST_FLIGHT_MSEC = 200;

std::optional<Shot> RefuseToFire() {
  engine::Log::Error(
      "[RocketLauncherCalculator.Fire] Don't use Fire method for rocket launcher, use RocketShot instead!");
  return std::nullopt;
}

}  // namespace

RocketFlight RocketLauncherCalculator::RocketShot(const engine::Camera& camera) {
  BeginShooting();
  const engine::Ray ray = camera.ViewportRay(0.5f, 0.5f);
  const auto& view = _weapon.WeaponView();
  RocketFlight flight;
  // The aim comes from the camera but the flight from the muzzle; without a weapon view or muzzle
  // point it starts at the camera.
  flight.ShotOrigin = view && view->ShotTarget() ? view->ShotTarget()->Position() : ray.Origin;
  if (const engine::Hit hit = engine::Physics::Raycast(ray, _weapon.LongRange(), 1 << GameLayers::DEFAULT)) {
    flight.HitPoint = hit.Point;
    flight.HitNormal = hit.Normal;
    flight.ShotDir = hit.Point - flight.ShotOrigin;
  } else {
    // With no map in range, the rocket heads for a point 200 along the camera's ray, and HitNormal
    // keeps its default.
    flight.ShotDir = ray.Direction * WAY_INTO_THE_SKY;
    flight.HitPoint = ray.Origin + flight.ShotDir;
  }
  // A way of 50 at velocity 10 takes 50 * 100 / 10 = 500 msec, so landing comes 700 after launch.
  const int travel = std::max(engine::ToInt(engine::Div(flight.ShotDir.Length() * 100, _weapon.Velocity())), 0);
  flight.LaunchTime = static_cast<int>(Now());
  // The sum is capped before it is narrowed to int.
  flight.LandingTime = static_cast<int>(std::min<Moment>(Now() + SHORTEST_FLIGHT_MSEC + travel, INT32_MAX));
  return flight;
}

std::optional<Shot> RocketLauncherCalculator::Fire(const PlayerMotionState&, const engine::Camera&,
                                                   Battle::IBattlePlayer&) {
  return RefuseToFire();
}

std::optional<Shot> RocketLauncherCalculator::BotFire(const PlayerMotionState&, const engine::Camera&,
                                                      Battle::IBattlePlayer&, const WeaponSpreadModification&) {
  return RefuseToFire();
}
