#pragma once

#include <vector>

#include "network/realtime/battle/WireTypes.h"

// How a thrown grenade flies. Times are milliseconds of the battle server.
class BattleGrenadeUnitThrowingDataBase {
 public:
  virtual ~BattleGrenadeUnitThrowingDataBase() = default;

  int TimeToBlow = 0;

  int FlightDurationMSec() const { return _flightDurationMSec; }
  int FlightFinishingMSec() const { return _flightFinishingMSec; }
  // In degrees, along the flight; zero without two points.
  virtual engine::Vec3 CalculateRotation() const = 0;

  // From one point of a flight to the next.
  static int PointDurationMSec();
  static engine::Vec3 CalculateRotation(const engine::Vec3& first, const engine::Vec3& last);
  static void CalculateFlightTimes(int pointsCount, int launchTime, int& duration, int& finishing);

 protected:
  void CalculateFlightTimes(int pointsCount, int launchTime) {
    CalculateFlightTimes(pointsCount, launchTime, _flightDurationMSec, _flightFinishingMSec);
  }

 private:
  int _flightDurationMSec = 0;
  int _flightFinishingMSec = 0;
};

template <class Point>
class BattleGrenadeUnitThrowingDataOf : public BattleGrenadeUnitThrowingDataBase {
 public:
  const std::vector<Point>& MoveTrajectory() const { return _moveTrajectory; }
  // Sets the times of the flight too.
  void SetMoveTrajectory(std::vector<Point> points);
  using BattleGrenadeUnitThrowingDataBase::CalculateRotation;
  engine::Vec3 CalculateRotation() const override;

 private:
  std::vector<Point> _moveTrajectory;
};

using BattleGrenadeUnitThrowingData =
    BattleGrenadeUnitThrowingDataOf<Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData>;
using BattleGrenadeUnitThrowingDataWithRotation =
    BattleGrenadeUnitThrowingDataOf<Vexil::Network::Nexar::Battle::DataContract::TrajectoryTransformData>;
