/*
 * Plays back a flight whose points are all known in advance. StartFlight loads them into the
 * model's interpolator, the interpolator calls ProcessInterpolationResults, and
 * SetPositionAndRotation moves the model. EndFlight stops this and hands the model to the caller.
 */
#include "battle/units/kinds/TrajectoryBattleUnit.h"

#include "battle/units/BattleUnitViewBase.h"
#include "engine/text/Format.h"

TrajectoryBattleUnit::TrajectoryBattleUnit(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type,
                                           Flight moveTrajectory, IBattleUnitsGameDataProvider& gameDataProvider)
    : BattleUnitBase(owner, unitID, type, gameDataProvider), _moveTrajectory(std::move(moveTrajectory)) {}

void TrajectoryBattleUnit::ProcessInterpolationResults(const engine::Vec3& position, const engine::Vec3& rotation) {
  SetPositionAndRotation(position, rotation);
}

void TrajectoryBattleUnit::StartFlight(const engine::Vec3& position, const engine::Vec3& rotation) {
  engine::Object& model = BattleUnitView()->Owner();
  model.SetPose(position, engine::Quat::FromAngles(rotation));
  _interpolator = model.Get<INetworkInterpolator>();
  // The model may come from an earlier flight, and EndFlight doesn't clean its interpolator, so
  // old points are cleared before new ones arrive.
  _interpolator->Clean();
  _interpolator->Init(this);
  _interpolator->StartReceiving(position, model.Angles());
  for (const FlightPoint& point : _moveTrajectory) {
    _interpolator->ReceiveTransform({point.Position, point.Rotation, point.Timestamp});
  }
  // Runs before the model is activated, so it isn't shown ahead of its first interpolated pose.
  _interpolator->UpdateInterpolator(true);
  model.SetActive(true);
}

void TrajectoryBattleUnit::TakeOver() {
  // Null if the copied unit had no flight running.
  if (_interpolator) {
    _interpolator->Init(this);
  }
}

engine::Ref<engine::Object> TrajectoryBattleUnit::EndFlight() {
  if (const engine::Ref<INetworkInterpolator> interpolator = std::exchange(_interpolator, nullptr)) {
    interpolator->StopReceiving();
  }
  return ReleaseView();
}

std::string TrajectoryBattleUnit::FlightText() const {
  return Format("{0}, Pos={1}, MT.Length={2}", IdentityText(), CurrentPosition(), _moveTrajectory.size());
}
