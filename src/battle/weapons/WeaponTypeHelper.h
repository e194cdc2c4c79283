#pragma once

#include "data/catalogue/WeaponType.h"

namespace WeaponTypeHelper {

constexpr bool IsCloseCombatWeapon(WeaponType type) {
  return type == WeaponType::ONE_HANDED_COLD_ARMS || type == WeaponType::TWO_HANDED_COLD_ARMS;
}

// What shoots bullets from the hand.
constexpr bool IsGun(WeaponType type) {
  using enum WeaponType;
  return type == HAND_GUN || type == MACHINE_GUN || type == GATLING_GUN || type == SHOT_GUN ||
         type == SUB_MACHINE_GUN || type == SNIPER_RIFLE;
}

// A set of weapon types, one bit for each.
using WeaponTypeMask = int;

// 0 for the types that no mask can name.
constexpr WeaponTypeMask MaskOf(WeaponType type) {
  if (type == WeaponType::TURRET_MACHINE_GUN) {
    return 1 << 18;
  }
  return type == WeaponType::NONE || type > WeaponType::HAND_GUN_SHIELD ? 0 : 1 << (static_cast<int>(type) - 1);
}

}  // namespace WeaponTypeHelper
