#pragma once

#include "battle/units/ShotTarget.h"
#include "data/catalogue/WeaponType.h"

// One shot of a battle unit's weapon.
struct BattleUnitShotData {
  engine::Vec3 ShotOrigin;
  engine::Vec3 HitPoint;
  engine::Vec3 HitNormal;
  ::WeaponType WeaponType = ::WeaponType::NONE;
  BattleUnitShotTarget ShotTarget;  // nothing by default
};
