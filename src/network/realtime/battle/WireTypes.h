#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Vectors.h"

// Rounds of one weapon.
struct WeaponAmmoData {
  int WpnID = 0;  // in the catalogue
  std::int16_t LoadedAmmo = 0;
  std::int16_t ReservedAmmo = 0;

  std::string ToText() const;
};

// All times are milliseconds of the battle server.
namespace Vexil::Network::Nexar::Battle::DataContract {

struct DirectionData {
  engine::Vec3 Origin;
  engine::Vec3 Rotation;  // degrees

  std::string ToText() const;
};

struct TrajectoryPointData {
  engine::Vec3 Position;
  std::int32_t Timestamp = 0;  // when it is reached

  std::string ToText() const;
};

struct TrajectoryTransformData {
  engine::Vec3 Position;
  std::int32_t Rotation = 0;  // packed by Utils::PackRotation
  std::int32_t Timestamp = 0;

  std::string ToText() const;
};

}  // namespace Vexil::Network::Nexar::Battle::DataContract

namespace Vexil::Network::Nexar::Battle {

// Makes the types that battle messages carry known to the wire: vectors, both kinds of hits, and those above.
void RegisterSerialize();

}  // namespace Vexil::Network::Nexar::Battle
