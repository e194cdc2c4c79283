#pragma once

#include <optional>
#include <string>

#include "data/catalogue/Weapon.h"
#include "engine/realtime/Values.h"
#include "network/realtime/battle/WireTypes.h"

// A weapon on the ground, as the battle server tells of it.
struct DroppedWeaponData {
  DroppedWeaponData() = default;
  // A required key that is missing or of another type throws.
  explicit DroppedWeaponData(const engine::Parameters& data);

  std::uint8_t DropID = 0;
  WeaponType WpnType = WeaponType::NONE;
  std::uint8_t WpnSlotIndex = 0;
  int WpnID = 0;                                               // in the catalogue
  engine::OrderedMap<WeaponPart::Type, std::string> WpnParts;  // their system names
  int TimeWhenDropWillDisappear = 0;                           // battle clock
  std::optional<Vexil::Network::Nexar::Battle::DataContract::DirectionData> DropTrajectoryData;

  std::string ToText() const;
};
