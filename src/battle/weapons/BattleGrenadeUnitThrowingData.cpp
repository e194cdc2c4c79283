/*
 * Turns a finished list of flight points into the duration and the end of the flight, and into a
 * direction for the whole of it. The points may carry a position alone or a rotation too; the same
 * template serves both, and the shared arithmetic sits in the base class.
 */
#include "battle/weapons/BattleGrenadeUnitThrowingData.h"

#include "data/config/Configuration.h"
#include "engine/core/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Scalars.h"
#include "engine/text/Format.h"

using engine::Vec3;
using namespace Vexil::Network::Nexar::Battle::DataContract;

int BattleGrenadeUnitThrowingDataBase::PointDurationMSec() {
  const int configured = Configuration::GrenadePointsToFlightDurationRatio();
  // Zero or less in the configuration becomes 100, which also keeps callers that divide by this
  // value from dividing by zero.
  return configured < 1 ? 100 : configured;
}

Vec3 BattleGrenadeUnitThrowingDataBase::CalculateRotation(const Vec3& first, const Vec3& last) {
  return engine::Quat::LookAlong(last - first).Angles();
}

void BattleGrenadeUnitThrowingDataBase::CalculateFlightTimes(int pointsCount, int launchTime, int& duration,
                                                             int& finishing) {
  // Multiplied as doubles so that the product can't overflow an int on the way.
  duration = engine::ToInt(static_cast<double>(pointsCount) * PointDurationMSec());
  // A point lasts a full step, the last one included: 12 points of 100 ms from time 5000 end at
  // 6200, one step after the last timestamp of 6100.
  finishing = static_cast<int>(std::int64_t{launchTime} + duration);
}

template <class Point>
void BattleGrenadeUnitThrowingDataOf<Point>::SetMoveTrajectory(std::vector<Point> points) {
  _moveTrajectory = std::move(points);
  // An empty path has no launch time to start from, so the flight times stay as they were.
  if (!_moveTrajectory.empty()) {
    CalculateFlightTimes(static_cast<int>(_moveTrajectory.size()), _moveTrajectory.front().Timestamp);
  }
}

template <class Point>
Vec3 BattleGrenadeUnitThrowingDataOf<Point>::CalculateRotation() const {
  if (_moveTrajectory.size() < 2) {
    engine::Log::Error(
        Format("[BattleGrenadeUnitThrowingData.CalculateRotation] Bad trajectory! Length={0}", _moveTrajectory.size()));
    return {};
  }
  // Straight from the first point to the last; the arc and the bounces between them don't count.
  return CalculateRotation(_moveTrajectory.front().Position, _moveTrajectory.back().Position);
}

// The template bodies are in this source file, so a further point type needs a line here, or its
// users won't link.
template class BattleGrenadeUnitThrowingDataOf<TrajectoryPointData>;
template class BattleGrenadeUnitThrowingDataOf<TrajectoryTransformData>;
