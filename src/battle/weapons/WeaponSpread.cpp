/*
 * Reads, scales and measures the spread of a weapon in its four presets. They lie in the order
 * standing, standing with optics, crouching, crouching with optics, and GetSpreadPreset relies on
 * that order for its index.
 */
#include "battle/weapons/WeaponSpread.h"

#include <algorithm>

#include "network/realtime/battle/Keys.h"
#include "network/realtime/battle/RecordReader.h"

WeaponSpread::WeaponSpread(const engine::Table& data) {
  using enum TarskWeaponKeys;
  // In the order of the presets. The other three values of each lie under the next lower keys.
  constexpr std::array MIN_KEYS{WeaponSpreadMinStand, WeaponSpreadMinStandOptics, WeaponSpreadMinCrouch,
                                WeaponSpreadMinCrouchOptics};
  const Vexil::Network::Nexar::Battle::RecordReader from(this, data);
  for (std::size_t i = 0; i < _presets.size(); ++i) {
    const int key = static_cast<int>(MIN_KEYS[i]);
    // Key by key downwards this fills Min, MinMoving, Max and Increase, the order in which
    // WeaponSpreadPreset declares them.
    _presets[i] = {from.Get<float>(key), from.Get<float>(key - 1), from.Get<float>(key - 2), from.Get<float>(key - 3)};
  }
}

WeaponSpread WeaponSpread::DefaultWeaponSpread() {
  WeaponSpread spread;
  spread._presets.fill({0.1f, 0.1f, 0.1f, 0.1f});
  return spread;
}

float WeaponSpread::GetMaxSpread() const {
  return std::ranges::max(_presets, {}, &WeaponSpreadPreset::Max).Max;
}

void WeaponSpread::ApplyMultiplier(float multiplier) {
  // Each call scales the values in place, so calls add up: 2 and then 1.5 leaves three times the
  // spread.
  ApplyMinMultiplier(multiplier);
  ApplyMinMovingMultiplier(multiplier);
  ApplyMaxMultiplier(multiplier);
  ApplyIncreaseMultiplier(multiplier);
}

void WeaponSpread::Multiply(float WeaponSpreadPreset::* value, float multiplier) {
  for (WeaponSpreadPreset& preset : _presets) {
    preset.*value *= multiplier;
  }
}
