/*
 * Holds the settings of a camera shove: a fixed direction or a box to draw one from, and a mask of
 * the weapon types that count.
 */
#pragma once

#include "battle/weapons/WeaponTypeHelper.h"
#include "engine/math/Vectors.h"

struct Vector3Range {
  engine::Vec3 from;
  engine::Vec3 to;
  FIELDS(from, to)

  engine::Vec3 GetRandomVector() const;
};

// Which hits shove the local player's camera, and whereto.
struct FirstLookShotShakeParameter {
  engine::Vec3 shakeDirection;
  Vector3Range range;
  bool IsRandom = false;
  // The initial 0 matches no type.
  WeaponTypeHelper::WeaponTypeMask activateWeaponMask = 0;
  FIELDS(shakeDirection, range, IsRandom, activateWeaponMask)

  bool IsUseForWeaponType(WeaponType type) const;
  engine::Vec3 Direction() const { return IsRandom ? range.GetRandomVector() : shakeDirection; }
};
