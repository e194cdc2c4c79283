/*
 * Has the rocket's calculator work out a flight, and turns that flight into the angles and timed
 * points to send.
 */
#include "battle/weapons/kinds/RocketLauncherWeapon.h"

#include "battle/weapons/calculators/RocketLauncherCalculator.h"
#include "engine/math/Rotation.h"

engine::Vec3 RocketFlight::Rotation() const {
  return engine::Quat::LookAlong(HitPoint - ShotOrigin).Angles();
}

std::vector<Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData> RocketFlight::Trajectory() const {
  // Two points are enough, since the way between them is straight.
  return {{ShotOrigin, LaunchTime}, {HitPoint, LandingTime}};
}

std::unique_ptr<WeaponCalculator> RocketLauncherWeapon::CreateCalculator(const WeaponServices& services) {
  return std::make_unique<RocketLauncherCalculator>(*this, services);
}

RocketFlight RocketLauncherWeapon::RocketShot(const PlayerMotionState&, const engine::Camera& camera) {
  // The cast relies on CreateCalculator above. The motion state plays no part in a rocket's shot.
  return static_cast<RocketLauncherCalculator&>(Calculator()).RocketShot(camera);
}
