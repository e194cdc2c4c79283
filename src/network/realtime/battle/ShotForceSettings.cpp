/*
 * Loads the push forces by weapon from a table and answers lookups, scaling the force for a player
 * in the air.
 */
#include "network/realtime/battle/ShotForceSettings.h"

#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

ShotForceSettings::ShotForceSettings(const engine::Table& table) {
  using Key = Vexil::Network::Nexar::Battle::Keys::ShotForce;
  const Vexil::Network::Nexar::Battle::RecordReader from(this, table);
  from.Optional(Key::AirMultiplier, _airMultiplier);
  if (const engine::Table* forces = from.Find<engine::Table>(Key::Forces)) {
    for (const auto& [weapon, force] : *forces) {
      _forces[static_cast<WeaponType>(weapon.Get<std::uint8_t>())] = force.Get<float>();
    }
  }
}

float ShotForceSettings::GetShotForce(WeaponType weapon, bool isInAir) const {
  const auto force = _forces.find(weapon);
  if (force == _forces.end()) {
    return 0;
  }
  // With a force of 10 and a multiplier of 0.5 this gives 5 in the air and 10 on the ground. An
  // unset multiplier is 0 and cancels the push in the air.
  return isInAir ? force->second * _airMultiplier : force->second;
}
