#pragma once

#include <optional>
#include <string>

#include "network/realtime/battle/WireTypes.h"

namespace Vexil::Network::Nexar::Battle::Event {
struct BattleUnitMoveEvent;
}

// Where a battle unit is at a time of the battle server, how it is turned, or both.
struct NetworkTransformData {
  NetworkTransformData() = default;
  NetworkTransformData(const std::optional<engine::Vec3>& position, const std::optional<engine::Vec3>& rotation,
                       int timestamp)
      : Position(position), Rotation(rotation), Timestamp(timestamp) {}
  explicit NetworkTransformData(const Vexil::Network::Nexar::Battle::Event::BattleUnitMoveEvent& move);
  explicit NetworkTransformData(const Vexil::Network::Nexar::Battle::DataContract::TrajectoryPointData& point);
  explicit NetworkTransformData(const Vexil::Network::Nexar::Battle::DataContract::TrajectoryTransformData& point);

  std::optional<engine::Vec3> Position;
  std::optional<engine::Vec3> Rotation;  // degrees
  int Timestamp = 0;

  std::string ToText() const;
};
