#pragma once

#include "battle/core/movement/NetworkInterpolators.h"
#include "battle/units/BattleUnitBase.h"

// A rocket or a grenade: its whole flight is known at the start, and each client plays it by the battle's clock.
class TrajectoryBattleUnit : public BattleUnitBase, public IInterpolatedUnit {
 public:
  struct FlightPoint {
    engine::Vec3 Position;
    std::optional<engine::Vec3> Rotation;  // only of what spins
    int Timestamp = 0;
  };
  // Never empty.
  using Flight = std::vector<FlightPoint>;

  void ProcessNewPositionAndRotation(const NetworkTransformData&) override {}
  void ProcessInterpolationResults(const engine::Vec3& position, const engine::Vec3& rotation) override;

 protected:
  TrajectoryBattleUnit(const PlayerRef& owner, std::uint8_t unitID, BattleUnitType type, Flight moveTrajectory,
                       IBattleUnitsGameDataProvider& gameDataProvider);

  // Shows the view, which is bound already, at the place that the flight has reached.
  void StartFlight(const engine::Vec3& position, const engine::Vec3& rotation);
  // For the controllable form, which was copied from a remote one that may already fly.
  void TakeOver();
  // The model for the pool; none when there is none.
  engine::Ref<engine::Object> EndFlight();
  // The identity, the position and the length of the flight.
  std::string FlightText() const;

  Flight _moveTrajectory;

 private:
  engine::Ref<INetworkInterpolator> _interpolator;
};
