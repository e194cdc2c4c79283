#pragma once

#include "battle/weapons/BattleWeapon.h"
#include "network/realtime/battle/WireTypes.h"

// The straight way of one rocket.
struct RocketFlight {
  engine::Vec3 ShotOrigin;
  engine::Vec3 HitPoint;
  engine::Vec3 HitNormal;  // zero in the sky
  engine::Vec3 ShotDir;    // as long as the way
  int LaunchTime = 0;
  int LandingTime = 0;

  // What the special shot carries: the angles of the rocket, and its first and last point.
  engine::Vec3 Rotation() const;
  std::vector<Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData> Trajectory() const;
};

// Fires with RocketShot, never with Fire.
class RocketLauncherWeapon : public BattleWeapon {
 public:
  using BattleWeapon::BattleWeapon;

  float GetOpticsValue() const override { return OpticsOr(1.75f); }
  RocketFlight RocketShot(const PlayerMotionState& motionState, const engine::Camera& camera);

 protected:
  std::unique_ptr<WeaponCalculator> CreateCalculator(const WeaponServices& services) override;
};
