#include "battle/units/CopterWaypoint.h"

#include "foundation/Utils.h"

std::optional<CopterWaypoint> CopterWaypoint::TryToCreate(const engine::Parameters& data) {
  for (const int key : {0, 1, 2}) {
    if (!data.Has(key) || !data.At(key).Is<engine::Vec3>()) {
      return std::nullopt;
    }
  }
  return CopterWaypoint{data.Get<engine::Vec3>(0), data.Get<engine::Vec3>(1), data.Get<engine::Vec3>(2)};
}

std::string CopterWaypoint::ToText() const {
  const auto precisely = Vexil::Utils::Vector3ToStringPrecisely;
  return Format("[CopterWaypoint] Position={0}, LeftTangent={1}, RightTangent={2}", precisely(Position),
                precisely(LeftTangent), precisely(RightTangent));
}
