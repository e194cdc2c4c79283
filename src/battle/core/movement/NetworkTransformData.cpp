/*
 * Brings three wire messages to one shape by handing their fields to the constructor in the
 * header.
 */
#include "battle/core/movement/NetworkTransformData.h"

#include "foundation/Utils.h"
#include "network/realtime/battle/CombatEvents.h"

namespace Wire = Vexil::Network::Nexar::Battle;

NetworkTransformData::NetworkTransformData(const Wire::Event::BattleUnitMoveEvent& move)
    : NetworkTransformData(move.Position, move.Rotation, move.Timestamp) {}

// The empty rotation means that none is known, which differs from a rotation of zero degrees.
NetworkTransformData::NetworkTransformData(const Wire::DataContract::TrajectoryPointData& point)
    : NetworkTransformData(point.Position, {}, point.Timestamp) {}

// The rotation arrives packed and has to be unpacked into degrees first.
NetworkTransformData::NetworkTransformData(const Wire::DataContract::TrajectoryTransformData& point)
    : NetworkTransformData(point.Position, Vexil::Utils::UnpackVector3(point.Rotation), point.Timestamp) {}

std::string NetworkTransformData::ToText() const {
  return Format("[NetworkTransformData] Position={0}, Rotation={1}, Timestamp={2}", Position, Rotation, Timestamp);
}
