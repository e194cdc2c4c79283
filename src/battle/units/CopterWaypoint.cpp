/*
 * Reads a helicopter waypoint from a server table, accepting it only when all three vectors are
 * there, and prints it for logs.
 */
#include "battle/units/CopterWaypoint.h"

#include "foundation/Utils.h"
#include "network/realtime/battle/Keys.h"

std::optional<CopterWaypoint> CopterWaypoint::TryToCreate(const engine::Parameters& data) {
  using Key = MapParametrKeys;
  for (const Key key : {Key::PositionV3, Key::LeftTangentV3, Key::RightTangentV3}) {
    // Presence is tested before type, so At is asked only for a key that exists. Passing this loop
    // for all three keys is what the Get calls below rely on.
    if (!data.Has(key) || !data.At(key).Is<engine::Vec3>()) {
      return std::nullopt;
    }
  }
  return CopterWaypoint{data.Get<engine::Vec3>(Key::PositionV3), data.Get<engine::Vec3>(Key::LeftTangentV3),
                        data.Get<engine::Vec3>(Key::RightTangentV3)};
}

std::string CopterWaypoint::ToText() const {
  const auto precisely = Vexil::Utils::Vector3ToStringPrecisely;
  return Format("[CopterWaypoint] Position={0}, LeftTangent={1}, RightTangent={2}", precisely(Position),
                precisely(LeftTangent), precisely(RightTangent));
}
