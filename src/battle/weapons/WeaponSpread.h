#pragma once

#include <array>

#include "engine/realtime/Values.h"

// Degrees.
struct WeaponSpreadPreset {
  float Min = 0;        // of the first shot, standing still
  float MinMoving = 0;  // of the first shot, moving or in the air
  float Max = 0;
  float Increase = 0;  // for each shot of the burst so far
};

// How much worse than a player a bot aims.
struct WeaponSpreadModification {
  static constexpr WeaponSpreadModification NoModify() { return {}; }

  float spreadIncreseMultiplier = 1;
  float minAngleMultiplier = 1;
  float maxAngleMultiplier = 1;
};

// How far a weapon's shots stray, by stance and sight. Each weapon has its own.
class WeaponSpread {
 public:
  WeaponSpread() = default;
  // From a weapon's data; all sixteen values are required.
  explicit WeaponSpread(const engine::Table& data);
  // 0.1 degrees everywhere.
  static WeaponSpread DefaultWeaponSpread();

  WeaponSpreadPreset GetSpreadPreset(bool isCrouch, bool isOptics) const { return _presets[isCrouch * 2 + isOptics]; }
  WeaponSpreadPreset Stand() const { return GetSpreadPreset(false, false); }
  WeaponSpreadPreset StandOptics() const { return GetSpreadPreset(false, true); }
  WeaponSpreadPreset Crouch() const { return GetSpreadPreset(true, false); }
  WeaponSpreadPreset CrouchOptics() const { return GetSpreadPreset(true, true); }
  float GetMaxSpread() const;

  void ApplyMultiplier(float multiplier);
  void ApplyMinMultiplier(float multiplier) { Multiply(&WeaponSpreadPreset::Min, multiplier); }
  void ApplyMinMovingMultiplier(float multiplier) { Multiply(&WeaponSpreadPreset::MinMoving, multiplier); }
  void ApplyMaxMultiplier(float multiplier) { Multiply(&WeaponSpreadPreset::Max, multiplier); }
  void ApplyIncreaseMultiplier(float multiplier) { Multiply(&WeaponSpreadPreset::Increase, multiplier); }

 private:
  void Multiply(float WeaponSpreadPreset::* value, float multiplier);

  std::array<WeaponSpreadPreset, 4> _presets;
};
